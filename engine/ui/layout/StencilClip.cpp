/*
 * Clips by putting commands around the content in the renderer's queue: begin visits the stencil
 * and queues the callback that follows it, and end queues the one that restores the state. Both
 * callbacks capture this, so the clip must outlive the commands it has queued.
 */
#include "engine/ui/layout/StencilClip.h"

#include "engine/renderer/Renderer.h"
#include "engine/scene/DrawNode.h"

#include <iterator>

namespace engine::ui {

namespace {

constexpr float LINE_WIDTH = 2;
constexpr Color4F STENCIL_COLOR(0, 1, 0, 1); // never seen

} // namespace

StencilClip::StencilClip() : _stencil(DrawNode::create(LINE_WIDTH)) {
    _stencil->retain();
    _afterStencilCommand.func = [this] { _state.onAfterDrawStencil(); };
    _restoreCommand.func = [this] { _state.onAfterVisit(); };
}

StencilClip::~StencilClip() {
    // With no parent to pass onExit on to it, a running stencil has to get it here.
    if (_stencil->isRunning())
        _stencil->onExit();
    _stencil->release();
}

void StencilClip::setSize(const Size& size) {
    const Vec2 corners[] = {{0, 0}, {size.width, 0}, {size.width, size.height}, {0, size.height}};
    // Otherwise the polygon of an earlier size would remain beside the new one.
    _stencil->clear();
    _stencil->drawPolygon(corners, std::size(corners), STENCIL_COLOR, 0, STENCIL_COLOR);
}

void StencilClip::begin(Renderer* renderer, const Mat4& transform, std::uint32_t flags) {
    const float globalZOrder = _stencil->getGlobalZOrder();
    _state.onBeforeVisit(globalZOrder);
    _stencil->visit(renderer, transform, flags);
    _afterStencilCommand.init(globalZOrder);
    renderer->addCommand(&_afterStencilCommand);
}

void StencilClip::end(Renderer* renderer) {
    _restoreCommand.init(_stencil->getGlobalZOrder());
    renderer->addCommand(&_restoreCommand);
}

} // namespace engine::ui
