#include "engine/events/Touch.h"

#include "engine/director/Director.h"

namespace engine {

void Touch::setTouchInfo(int id, float x, float y, float force, float maxForce) {
    _id = id;
    _prevPoint = _point;
    _point = {x, y};
    _currentForce = force;
    _maxForce = maxForce;
    if (!_startCaptured) {
        _startCaptured = true;
        _startPoint = _point;
        _prevPoint = _point;
    }
}

Vec2 Touch::getLocation() const {
    return Director::getInstance()->convertToGL(_point);
}

Vec2 Touch::getPreviousLocation() const {
    return Director::getInstance()->convertToGL(_prevPoint);
}

Vec2 Touch::getStartLocation() const {
    return Director::getInstance()->convertToGL(_startPoint);
}

Vec2 Touch::getDelta() const {
    return getLocation() - getPreviousLocation();
}

} // namespace engine
