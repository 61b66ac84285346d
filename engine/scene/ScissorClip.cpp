/*
 * Clips drawing by queuing one command before a node's own commands and one after them. Begin and
 * end change no scissor state themselves; apply and restore do so when the renderer reaches the
 * commands. Both commands point back to this object, so it has to live until then, and a second
 * begin before that would overwrite the first rectangle.
 */
#include "engine/scene/ScissorClip.h"

#include "engine/director/Director.h"
#include "engine/renderer/Renderer.h"
#include "engine/window/GLView.h"

#include <algorithm>

namespace engine {

namespace {

Rect toRect(const ScissorRect& pixels) {
    return {pixels.x, pixels.y, pixels.width, pixels.height};
}

void setScissorInPixels(Renderer* renderer, const Rect& rect) {
    renderer->setScissorRect(rect.origin.x, rect.origin.y, rect.size.width, rect.size.height);
}

} // namespace

void ScissorClip::begin(Renderer* renderer, const Rect& rect, float globalZOrder) {
    _rect = rect;
    _applyCommand.init(globalZOrder);
    _applyCommand.func = [this, renderer] { apply(renderer); };
    renderer->addCommand(&_applyCommand);
}

// Takes the Z order that begin was given, so that both commands are sorted into the same place
// around the node's drawing.
void ScissorClip::end(Renderer* renderer) {
    _restoreCommand.init(_applyCommand.getGlobalOrder());
    _restoreCommand.func = [this, renderer] { restore(renderer); };
    renderer->addCommand(&_restoreCommand);
}

// Spans of 0 to 10 and 6 to 20 give 6 with a width of 4; 0 to 10 and 15 to 20 would give -5, which
// becomes 0.
Rect ScissorClip::intersection(const Rect& a, const Rect& b) {
    const float left = std::max(a.getMinX(), b.getMinX());
    const float bottom = std::max(a.getMinY(), b.getMinY());
    const float right = std::min(a.getMaxX(), b.getMaxX());
    const float top = std::min(a.getMaxY(), b.getMaxY());
    return {left, bottom, std::max(right - left, 0.0f), std::max(top - bottom, 0.0f)};
}

void ScissorClip::apply(Renderer* renderer) {
    // Read only now, when the commands of an enclosing clip have run, and before the lines below
    // overwrite it.
    _enclosed = renderer->getScissorTest();
    _enclosingPixels = renderer->getScissorRect();

    if (GLView* view = Director::getInstance()->getOpenGLView())
        view->setScissorInPoints(_rect.origin.x, _rect.origin.y, _rect.size.width, _rect.size.height);
    else
        setScissorInPixels(renderer, _rect); // without a window, a point is a pixel
    // The view has turned points into pixels by now, so the result is read back and cut in the
    // unit of the enclosing clip.
    if (_enclosed)
        setScissorInPixels(renderer,
                           intersection(toRect(renderer->getScissorRect()), toRect(_enclosingPixels)));
    renderer->setScissorTest(true);
}

void ScissorClip::restore(Renderer* renderer) const {
    setScissorInPixels(renderer, toRect(_enclosingPixels));
    renderer->setScissorTest(_enclosed);
}

} // namespace engine
