/*
 * Describes the capabilities of one Metal device to the backend, which are filled in by init
 * rather than by the constructor.
 */
#pragma once

#include "engine/renderer/backend/DeviceInfo.h"

namespace metal {
class Device;
}

namespace engine::backend {

class DeviceInfoMTL : public DeviceInfo {
public:
    explicit DeviceInfoMTL(const metal::Device& device) : _mtlDevice(device) {}

    bool init() override;
    const char* getVendor() const override { return ""; }
    const char* getRenderer() const override;
    const char* getVersion() const override { return _featureSetName; }
    const char* getExtension() const override { return ""; }
    bool checkForFeatureSupported(FeatureType feature) override;

private:
    // Not owned: the device has to outlive this object.
    const metal::Device& _mtlDevice;
    // Points at a string literal from the table of sets, so it needs no freeing.
    const char* _featureSetName = ""; ///< stays empty when the device has none of the known sets
};

} // namespace engine::backend
