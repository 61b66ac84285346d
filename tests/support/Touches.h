#pragma once

#include "engine/director/Director.h"
#include "engine/scene/Node.h"
#include "engine/window/GLView.h"

#include <cstdint>

/// Touches at points of the scene, sent the way the window sends them: through the director's view. Nodes
/// hear them once their scene is running. No frame passes between them.
namespace engine::touches {

using Handler = void (GLView::*)(int, const std::intptr_t[], const float[], const float[]);

inline void send(Handler handler, const Vec2& point, std::intptr_t finger) {
    GLView* view = Director::getInstance()->getOpenGLView();
    const Vec2& origin = view->getViewPortRect().origin;
    const float x = origin.x + point.x * view->getScaleX();
    const float y = origin.y + (view->getDesignResolutionSize().height - point.y) * view->getScaleY();
    (view->*handler)(1, &finger, &x, &y);
}

inline void press(const Vec2& point, std::intptr_t finger = 0) {
    send(&GLView::handleTouchesBegin, point, finger);
}
inline void move(const Vec2& point, std::intptr_t finger = 0) {
    send(&GLView::handleTouchesMove, point, finger);
}
inline void release(const Vec2& point, std::intptr_t finger = 0) {
    send(&GLView::handleTouchesEnd, point, finger);
}
inline void cancel(const Vec2& point, std::intptr_t finger = 0) {
    send(&GLView::handleTouchesCancel, point, finger);
}

/// The middle of the node, in the scene.
inline Vec2 centerOf(const Node* node) {
    return node->convertToWorldSpace(node->getContentSize() * 0.5f);
}

inline void click(const Vec2& point) {
    press(point);
    release(point);
}
inline void click(const Node* node) {
    click(centerOf(node));
}

/// Presses, moves in equal steps and releases.
inline void drag(const Vec2& from, const Vec2& to, int steps = 4) {
    press(from);
    for (int step = 1; step <= steps; ++step)
        move(from + (to - from) * (static_cast<float>(step) / static_cast<float>(steps)));
    release(to);
}

} // namespace engine::touches
