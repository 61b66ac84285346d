/*
 * Sets what the renderer sorts a command by. Depth is measured from the visiting camera for 3D
 * commands, while others get 0.
 */
#include "engine/renderer/RenderCommand.h"

#include "engine/scene/Camera.h"
#include "engine/scene/Node.h"

namespace engine {

void RenderCommand::init(float globalZOrder, const Mat4& modelViewTransform, unsigned int flags) {
    _globalOrder = globalZOrder;
    _is3D = (flags & Node::FLAGS_RENDER_AS_3D) != 0;
    if (!_is3D)
        _depth = 0;
    else if (const Camera* camera = Camera::getVisitingCamera())
        _depth = camera->getDepthInView(modelViewTransform);
}

} // namespace engine
