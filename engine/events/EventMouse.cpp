/*
 * Keeps the cursor's points as given and converts them through the Director at each read, so the
 * delta is a difference of converted points.
 */
#include "engine/events/EventMouse.h"

#include "engine/director/Director.h"

namespace engine {

void EventMouse::setCursorPosition(float x, float y) {
    _cursorX = x;
    _cursorY = y;
    // Has to come before _point is overwritten, or the delta would be zero.
    _prevPoint = _point;
    _point = {x, y};
    if (!_startCaptured) {
        _startCaptured = true;
        _startPoint = _point;
    }
}

Vec2 EventMouse::getLocation() const {
    return Director::getInstance()->convertToGL(_point);
}

Vec2 EventMouse::getPreviousLocation() const {
    return Director::getInstance()->convertToGL(_prevPoint);
}

Vec2 EventMouse::getStartLocation() const {
    return Director::getInstance()->convertToGL(_startPoint);
}

Vec2 EventMouse::getDelta() const {
    return getLocation() - getPreviousLocation();
}

} // namespace engine
