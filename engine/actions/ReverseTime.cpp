#include "engine/actions/ReverseTime.h"

#include "engine/actions/Sequence.h"
#include "engine/base/Assert.h"

namespace engine {

ReverseTime* ReverseTime::create(const FiniteTimeAction* action) {
    auto* reversed = new ReverseTime;
    return finishCreate(reversed, reversed->initWithAction(action->clone()));
}

bool ReverseTime::initWithAction(FiniteTimeAction* action) {
    ENGINE_ASSERT(action != nullptr, "action can't be nullptr!");
    ENGINE_ASSERT(action != _other, "action doesn't equal to _other!");
    _other = action;
    return initWithDuration(action->getDuration());
}

ActionInterval* ReverseTime::reverse() const {
    FiniteTimeAction* forwards = _other->clone();
    auto* interval = dynamic_cast<ActionInterval*>(forwards);
    return interval ? interval : Sequence::create(forwards, nullptr);
}

void ReverseTime::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _other->startWithTarget(target);
}

void ReverseTime::stop() {
    _other->stop();
    ActionInterval::stop();
}

void ReverseTime::update(float t) {
    updateInner(_other, 1 - t);
}

ActionInterval* ReverseTime::otherAsInterval() const {
    auto* interval = dynamic_cast<ActionInterval*>(_other.get());
    ENGINE_ASSERT(interval, "an instant action has no amplitude");
    return interval;
}

} // namespace engine
