#include "engine/actions/Repeat.h"

#include "engine/actions/ActionInstant.h"
#include "engine/actions/ActionManager.h"
#include "engine/base/Assert.h"
#include "engine/scene/Node.h"

#include <cmath>
#include <limits>

namespace engine {

namespace {

/// The last thing in a repetition can be to remove the action, and all that the next one would need.
bool isRemoved(const Node* target) {
    return target->getActionManager()->isCurrentActionRemoved();
}

} // namespace

Repeat* Repeat::create(FiniteTimeAction* action, unsigned int times) {
    auto* repeat = new Repeat;
    return finishCreate(repeat, repeat->initWithAction(action, times));
}

bool Repeat::initWithAction(FiniteTimeAction* action, unsigned int times) {
    if (!action)
        return false;
    _innerAction = action;
    _times = times;
    _innerIsInstant = dynamic_cast<ActionInstant*>(action) != nullptr;
    return initWithDuration(action->getDuration() * static_cast<float>(times));
}

Repeat* Repeat::clone() const {
    return create(_innerAction->clone(), _times);
}

Repeat* Repeat::reverse() const {
    return create(_innerAction->reverse(), _times);
}

void Repeat::startWithTarget(Node* target) {
    _count = 0;
    // Repetitions that take no time all end at once.
    _share = _innerAction->getDuration() == 0 ? 0 : _innerAction->getDuration() / _duration;
    _nextBoundary = _share;
    ActionInterval::startWithTarget(target);
    _innerAction->startWithTarget(target);
}

void Repeat::stop() {
    _innerAction->stop();
    ActionInterval::stop();
}

void Repeat::update(float t) {
    // Eased time can come back after the end, when the inner action has stopped.
    if (_count == _times && _times != 0)
        return;

    if (t < _nextBoundary) {
        updateInner(_innerAction, std::fmod(t * static_cast<float>(_times), 1.0f));
        return;
    }
    while (t >= _nextBoundary && _count < _times) {
        updateInner(_innerAction, 1);
        ++_count;
        _innerAction->stop();
        if (isRemoved(_target))
            return;
        _innerAction->startWithTarget(_target);
        _nextBoundary = _share * static_cast<float>(_count + 1);
    }
    // The last boundary can lie a little behind 1.
    if (std::abs(t - 1) < std::numeric_limits<float>::epsilon() && _count < _times) {
        updateInner(_innerAction, 1);
        ++_count;
    }
    if (_innerIsInstant)
        return;
    if (_count == _times)
        _innerAction->stop();
    else
        updateInner(_innerAction, (t - (_nextBoundary - _share)) / _share);
}

RepeatForever* RepeatForever::create(ActionInterval* action) {
    auto* repeat = new RepeatForever;
    return finishCreate(repeat, repeat->initWithAction(action));
}

bool RepeatForever::initWithAction(ActionInterval* action) {
    ENGINE_ASSERT(action != nullptr, "action can't be nullptr!");
    _innerAction = action;
    return true;
}

RepeatForever* RepeatForever::clone() const {
    return create(_innerAction->clone());
}

RepeatForever* RepeatForever::reverse() const {
    return create(_innerAction->reverse());
}

void RepeatForever::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _innerAction->startWithTarget(target);
}

void RepeatForever::step(float dt) {
    _innerAction->step(dt);
    const float duration = _innerAction->getDuration();
    if (!_innerAction->isDone() || duration <= 0 || isRemoved(_target))
        return;
    // What the last frame took too much goes into the next repetition.
    float overshoot = _innerAction->getElapsed() - duration;
    if (overshoot > duration)
        overshoot = std::fmod(overshoot, duration);
    _innerAction->startWithTarget(_target);
    _innerAction->step(0);
    _innerAction->step(overshoot);
}

} // namespace engine
