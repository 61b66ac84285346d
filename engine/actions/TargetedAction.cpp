#include "engine/actions/TargetedAction.h"

#include "engine/base/Assert.h"
#include "engine/scene/Node.h"

namespace engine {

TargetedAction* TargetedAction::create(Node* target, FiniteTimeAction* action) {
    auto* targeted = new TargetedAction;
    return finishCreate(targeted, targeted->initWithTarget(target, action));
}

bool TargetedAction::initWithTarget(Node* target, FiniteTimeAction* action) {
    ENGINE_ASSERT(action != nullptr, "");
    _forcedTarget = target;
    _action = action;
    return initWithDuration(action->getDuration());
}

TargetedAction::~TargetedAction() = default;

TargetedAction* TargetedAction::clone() const {
    return create(_forcedTarget, _action->clone());
}

TargetedAction* TargetedAction::reverse() const {
    return create(_forcedTarget, _action->reverse());
}

void TargetedAction::setForcedTarget(Node* target) {
    _forcedTarget = target;
}

void TargetedAction::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _action->startWithTarget(_forcedTarget);
}

void TargetedAction::stop() {
    _action->stop();
    ActionInterval::stop();
}

void TargetedAction::update(float t) {
    updateInner(_action, t);
}

} // namespace engine
