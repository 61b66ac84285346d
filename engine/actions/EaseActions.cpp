/*
 * Passes the life of an ease on to the action inside it. The ease takes its duration from that
 * action, starts and stops it along with itself, and sends it a bent time in update(). The inner
 * action must therefore be set by initWithAction() before anything else is called.
 */
#include "engine/actions/EaseActions.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"

namespace engine {

bool ActionEase::initWithAction(ActionInterval* action) {
    ENGINE_ASSERT(action != nullptr, "action couldn't be nullptr!");
    _inner = action;
    return initWithDuration(action->getDuration());
}

void ActionEase::startWithTarget(Node* target) {
    // Without a node neither the ease nor the inner action is started.
    if (!target) {
        log("ActionEase::startWithTarget error: target or _inner is nullptr!");
        return;
    }
    ActionInterval::startWithTarget(target);
    _inner->startWithTarget(target);
}

void ActionEase::stop() {
    _inner->stop();
    ActionInterval::stop();
}

EaseRateAction* EaseRateAction::create(ActionInterval* action, float rate) {
    ENGINE_ASSERT(action != nullptr, "action cannot be nullptr!");
    auto* ease = new EaseRateAction;
    return finishCreate(ease, ease->initWithAction(action, rate));
}

// Only the rate is kept here; the base takes the inner action and its duration.
bool EaseRateAction::initWithAction(ActionInterval* action, float rate) {
    _rate = rate;
    return ActionEase::initWithAction(action);
}

bool EaseElastic::initWithAction(ActionInterval* action, float period) {
    _period = period;
    return ActionEase::initWithAction(action);
}

EaseBezierAction* EaseBezierAction::create(ActionInterval* action) {
    auto* ease = new EaseBezierAction;
    return finishCreate(ease, ease->initWithAction(action));
}

void EaseBezierAction::setBezierParamer(float p0, float p1, float p2, float p3) {
    _p0 = p0;
    _p1 = p1;
    _p2 = p2;
    _p3 = p3;
}

EaseBezierAction* EaseBezierAction::clone() const {
    EaseBezierAction* ease = create(_inner->clone());
    // create() leaves the default values in place, so the four have to be carried over separately.
    ease->setBezierParamer(_p0, _p1, _p2, _p3);
    return ease;
}

EaseBezierAction* EaseBezierAction::reverse() const {
    EaseBezierAction* ease = create(_inner->reverse());
    ease->setBezierParamer(_p3, _p2, _p1, _p0);
    return ease;
}

void EaseBezierAction::update(float t) {
    _inner->update(tweenfunc::bezieratFunction(_p0, _p1, _p2, _p3, t));
}

} // namespace engine
