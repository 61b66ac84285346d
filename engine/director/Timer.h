#pragma once

#include "engine/base/Ref.h"

namespace engine {

class Scheduler;

/// A repeat count that never runs out.
inline constexpr unsigned int REPEAT_FOREVER = 0xFFFFFFFE;

/// Counts the frame's time and performs its action each time an interval has passed. The first update only
/// starts the clock.
class Timer : public Ref {
public:
    /// repeat is the number of times after the first; an interval of 0 or less means every frame.
    void setupTimerWithInterval(float seconds, unsigned int repeat, float delay);
    void update(float dt);

    bool isExhausted() const { return !_runForever && _timesFired > _repeat; }
    /// True once the timer was removed from within its own action.
    bool isAborted() const { return _aborted; }
    void setAborted() { _aborted = true; }

    virtual void trigger(float dt) = 0;
    /// Removes the timer from its scheduler.
    virtual void cancel() = 0;

protected:
    static constexpr float NOT_STARTED = -1.0f;

    Scheduler* _scheduler = nullptr;
    float _elapsed = NOT_STARTED;
    float _interval = 0;

private:
    bool fire(float dt);

    bool _runForever = false;
    bool _delayPending = false;
    bool _aborted = false;
    unsigned int _timesFired = 0;
    unsigned int _repeat = 0;
    float _delay = 0;
};

} // namespace engine
