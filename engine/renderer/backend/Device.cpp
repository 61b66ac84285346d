/*
 * Creates the shared device on the first getInstance call; its destructor drops the program cache
 * first, then the DeviceInfo it owns.
 */
#include "engine/renderer/backend/Device.h"

#include "engine/renderer/backend/DeviceInfo.h"
#include "engine/renderer/backend/ProgramCache.h"
#include "engine/renderer/backend/metal/DeviceMTL.h"

namespace engine::backend {

Device* Device::_instance = nullptr;

Device* Device::getInstance() {
    if (!_instance)
        _instance = new DeviceMTL;
    return _instance;
}

Device::~Device() {
    ProgramCache::destroyInstance();
    delete _deviceInfo;
}

} // namespace engine::backend
