/*
 * Runs a stored function when the base timer fires and has the scheduler drop the timer once its
 * repeats are used up.
 */
#include "engine/director/TimerTargetCallback.h"

#include "engine/director/Scheduler.h"

namespace engine {

bool TimerTargetCallback::initWithCallback(Scheduler* scheduler, const std::function<void(float)>& callback,
                                           void* target, const std::string& key, float seconds,
                                           unsigned int repeat, float delay) {
    _scheduler = scheduler;
    _target = target;
    _callback = callback;
    _key = key;
    setupTimerWithInterval(seconds, repeat, delay);
    return true;
}

void TimerTargetCallback::trigger(float dt) {
    if (_callback)
        _callback(dt);
}

// Timer::fire() calls this after the last repeat. The scheduler finds the timer by key and target
// together.
void TimerTargetCallback::cancel() {
    _scheduler->unschedule(_key, _target);
}

} // namespace engine
