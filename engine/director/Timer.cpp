#include "engine/director/Timer.h"

namespace engine {

void Timer::setupTimerWithInterval(float seconds, unsigned int repeat, float delay) {
    _elapsed = NOT_STARTED;
    _interval = seconds;
    _delay = delay;
    _delayPending = delay > 0;
    _repeat = repeat;
    _runForever = repeat == REPEAT_FOREVER;
    _timesFired = 0;
}

void Timer::update(float dt) {
    if (_elapsed == NOT_STARTED) {
        _elapsed = 0;
        _timesFired = 0;
        return;
    }
    _elapsed += dt;

    if (_delayPending) {
        if (_elapsed < _delay)
            return;
        _delayPending = false;
        if (!fire(_delay))
            return;
    }

    const float step = _interval > 0 ? _interval : _elapsed;
    while (_elapsed >= step) {
        const float before = _elapsed;
        // A step too small to change the time would never use it up.
        if (!fire(step) || _elapsed <= 0 || _elapsed == before)
            return;
    }
}

bool Timer::fire(float dt) {
    ++_timesFired;
    _elapsed -= dt; // before the action, which may set the timer up anew
    trigger(dt);
    if (_aborted || _elapsed == NOT_STARTED)
        return false;
    if (isExhausted()) {
        cancel();
        return false;
    }
    return true;
}

} // namespace engine
