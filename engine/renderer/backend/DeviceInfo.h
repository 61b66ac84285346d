/*
 * Offers a common view of the GPU's identity, features and limits. An implementation answers the
 * queries through virtual functions, whereas the limits are plain fields that it has to fill in
 * for the getters to read.
 */
#pragma once

#include <cstdint>

namespace engine::backend {

enum class FeatureType : std::uint32_t {
    ETC1,
    S3TC,
    AMD_COMPRESSED_ATC,
    PVRTC,
    IMG_FORMAT_BGRA8888,
    DISCARD_FRAMEBUFFER,
    PACKED_DEPTH_STENCIL,
    VAO,
    MAPBUFFER,
    DEPTH24,
    ASTC,
};

/// What the GPU is and what it can do.
class DeviceInfo {
public:
    // Device deletes its info through this base type, so the destructor has to be virtual.
    virtual ~DeviceInfo() = default;

    virtual bool init() = 0;
    virtual const char* getVendor() const = 0;
    virtual const char* getRenderer() const = 0;
    virtual const char* getVersion() const = 0;
    virtual const char* getExtension() const = 0;
    virtual bool checkForFeatureSupported(FeatureType feature) = 0;

    int getMaxTextureSize() const { return _maxTextureSize; }
    int getMaxAttributes() const { return _maxAttributes; }
    int getMaxTextureUnits() const { return _maxTextureUnits; }
    int getMaxSamplesAllowed() const { return _maxSamplesAllowed; }

protected:
    // Zero means that no limit has been stored yet.
    int _maxAttributes = 0;
    int _maxTextureSize = 0;
    int _maxTextureUnits = 0;
    int _maxSamplesAllowed = 0;
};

} // namespace engine::backend
