/*
 * Calls a member function on a target when the base timer fires, and unschedules itself by that
 * same pair of selector and target.
 */
#include "engine/director/TimerTargetSelector.h"

#include "engine/director/Scheduler.h"

namespace engine {

bool TimerTargetSelector::initWithSelector(Scheduler* scheduler, TimerSelector selector, Ref* target,
                                           float seconds, unsigned int repeat, float delay) {
    _scheduler = scheduler;
    // Not retained, so the target must be unscheduled before it is destroyed.
    _target = target;
    _selector = selector;
    setupTimerWithInterval(seconds, repeat, delay);
    return true;
}

void TimerTargetSelector::trigger(float dt) {
    if (_target && _selector)
        (_target->*_selector)(dt);
}

void TimerTargetSelector::cancel() {
    _scheduler->unschedule(_selector, _target);
}

} // namespace engine
