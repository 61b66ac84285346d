/*
 * Has the device make the frame readable and sets the command's place in the order.
 */
#include "engine/renderer/CaptureScreenCallbackCommand.h"

#include "engine/renderer/backend/Device.h"

namespace engine {

void CaptureScreenCallbackCommand::init(float globalZOrder) {
    backend::Device::getInstance()->setFrameBufferOnly(false);
    _globalOrder = globalZOrder;
}

} // namespace engine
