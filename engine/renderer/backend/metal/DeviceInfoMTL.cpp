/*
 * Asks the Metal device which feature set it supports and answers questions about limits and
 * formats from that. The name of the set found doubles as the version string and as the sign that
 * a set was found at all, so init has to run before the answers mean anything.
 */
#include "engine/renderer/backend/metal/DeviceInfoMTL.h"

#include "platform/metal/Device.h"

namespace engine::backend {

namespace {

struct FeatureSet {
    int number;
    const char* name;
};

/// The best first.
constexpr FeatureSet featureSets[] = {
    {10005, "macOS_GPUFamily2_v1"},         {10004, "macOS_GPUFamily1_v4"}, {10003, "macOS_GPUFamily1_v3"},
    {10002, "macOS_ReadWriteTextureTier2"}, {10001, "macOS_GPUFamily1_v2"}, {10000, "macOS_GPUFamily1_v1"},
};

} // namespace

bool DeviceInfoMTL::init() {
    // Stops at the first supported set, so the table's order decides which name is reported.
    for (const FeatureSet& featureSet : featureSets) {
        if (!_mtlDevice.supportsFeatureSet(featureSet.number))
            continue;
        _featureSetName = featureSet.name;
        _maxAttributes = 31;
        _maxSamplesAllowed = 16;
        _maxTextureUnits = 128;
        _maxTextureSize = _mtlDevice.maxTextureSize();
        break;
    }
    return true;
}

const char* DeviceInfoMTL::getRenderer() const {
    return _mtlDevice.name().c_str();
}

bool DeviceInfoMTL::checkForFeatureSupported(FeatureType feature) {
    switch (feature) {
    case FeatureType::S3TC:
        // A first character other than the terminator means that init found a set.
        return *_featureSetName != '\0';
    case FeatureType::IMG_FORMAT_BGRA8888:
        return true;
    case FeatureType::PACKED_DEPTH_STENCIL:
        return _mtlDevice.isDepth24Stencil8PixelFormatSupported();
    default:
        return false;
    }
}

} // namespace engine::backend
