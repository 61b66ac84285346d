#include "engine/actions/Spawn.h"

#include "engine/actions/Sequence.h"
#include "engine/base/Assert.h"
#include "engine/base/Log.h"

#include <algorithm>

namespace engine {

namespace {

FiniteTimeAction* lengthened(FiniteTimeAction* action, float duration) {
    const float missing = duration - action->getDuration();
    return missing > 0 ? Sequence::createWithTwoActions(action, DelayTime::create(missing)) : action;
}

} // namespace

Spawn* Spawn::create(const Vector<FiniteTimeAction*>& actions) {
    auto* spawn = new Spawn;
    return finishCreate(spawn, spawn->init(actions));
}

Spawn* Spawn::createWithTwoActions(FiniteTimeAction* one, FiniteTimeAction* two) {
    auto* spawn = new Spawn;
    return finishCreate(spawn, spawn->initWithTwoActions(one, two));
}

bool Spawn::initWithTwoActions(FiniteTimeAction* one, FiniteTimeAction* two) {
    ENGINE_ASSERT(one != nullptr, "action1 can't be nullptr!");
    ENGINE_ASSERT(two != nullptr, "action2 can't be nullptr!");
    const float duration = std::max(one->getDuration(), two->getDuration());
    _one = lengthened(one, duration);
    _two = lengthened(two, duration);
    return initWithDuration(duration);
}

Spawn* Spawn::clone() const {
    return createWithTwoActions(_one->clone(), _two->clone());
}

Spawn* Spawn::reverse() const {
    return createWithTwoActions(_one->reverse(), _two->reverse());
}

void Spawn::startWithTarget(Node* target) {
    if (!target) {
        log("Spawn::startWithTarget error: target is nullptr!");
        return;
    }
    ActionInterval::startWithTarget(target);
    _one->startWithTarget(target);
    _two->startWithTarget(target);
}

void Spawn::stop() {
    _one->stop();
    _two->stop();
    ActionInterval::stop();
}

void Spawn::update(float t) {
    updateInner(_one, t);
    updateInner(_two, t);
}

} // namespace engine
