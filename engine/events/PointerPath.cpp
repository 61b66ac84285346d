/*
 * Remembers the first, latest and previous point in view coordinates and converts them through the
 * Director only when asked.
 */
#include "engine/events/PointerPath.h"

#include "engine/director/Director.h"

namespace engine {

void PointerPath::moveTo(const Vec2& point) {
    _prevPoint = _point;
    _point = point;
    if (!_startCaptured) {
        _startCaptured = true;
        _startPoint = point;
    }
}

Vec2 PointerPath::getLocation() const {
    return Director::getInstance()->convertToGL(_point);
}

Vec2 PointerPath::getPreviousLocation() const {
    return Director::getInstance()->convertToGL(_prevPoint);
}

Vec2 PointerPath::getStartLocation() const {
    return Director::getInstance()->convertToGL(_startPoint);
}

// Converts both points before subtracting, so the result follows the scene's axes, not the view's.
Vec2 PointerPath::getDelta() const {
    return getLocation() - getPreviousLocation();
}

} // namespace engine
