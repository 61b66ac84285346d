/*
 * Asks the renderer whether a node is visible, but only when the remembered answer may have become
 * outdated.
 */
#include "engine/sprites/Visibility.h"

#include "engine/renderer/Renderer.h"
#include "engine/scene/Camera.h"

namespace engine {

bool Visibility::check(const Renderer& renderer, const Mat4& transform, const Size& size,
                       std::uint32_t flags) {
    const Camera* camera = Camera::getVisitingCamera();
    // Without a visiting camera, or with one other than the default, the test runs at each call.
    const bool unmoved = camera && camera == Camera::getDefaultCamera() &&
                         !camera->isViewProjectionUpdated() && !(flags & Node::FLAGS_TRANSFORM_DIRTY);
    if (!unmoved)
        _insideBounds = renderer.checkVisibility(transform, size);
    return _insideBounds;
}

} // namespace engine
