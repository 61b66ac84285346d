#include "engine/actions/Speed.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"

namespace engine {

Speed* Speed::create(ActionInterval* action, float speed) {
    auto* result = new Speed;
    return finishCreate(result, result->initWithAction(action, speed));
}

bool Speed::initWithAction(ActionInterval* action, float speed) {
    ENGINE_ASSERT(action != nullptr, "action must not be NULL");
    _innerAction = action;
    _speed = speed;
    return true;
}

Speed* Speed::clone() const {
    return _innerAction ? create(_innerAction->clone(), _speed) : nullptr;
}

Speed* Speed::reverse() const {
    return _innerAction ? create(_innerAction->reverse(), _speed) : nullptr;
}

bool Speed::isDone() const {
    return !_innerAction || _innerAction->isDone();
}

void Speed::startWithTarget(Node* target) {
    if (!target || !_innerAction) {
        log("Speed::startWithTarget error: target(%p) or _innerAction(%p) is nullptr!",
            static_cast<void*>(target), static_cast<void*>(getInnerAction()));
        return;
    }
    Action::startWithTarget(target);
    _innerAction->startWithTarget(target);
}

void Speed::stop() {
    if (_innerAction)
        _innerAction->stop();
    Action::stop();
}

void Speed::step(float dt) {
    if (_innerAction)
        _innerAction->step(dt * _speed);
}

} // namespace engine
