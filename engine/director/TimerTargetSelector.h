#pragma once

#include "engine/director/Timer.h"

namespace engine {

/// A member function that takes the seconds passed.
using TimerSelector = void (Ref::*)(float);

/// Calls a member function of an object, which it does not hold.
class TimerTargetSelector : public Timer {
public:
    bool initWithSelector(Scheduler* scheduler, TimerSelector selector, Ref* target, float seconds,
                          unsigned int repeat, float delay);
    TimerSelector getSelector() const { return _selector; }

    void trigger(float dt) override;
    void cancel() override;

private:
    Ref* _target = nullptr;
    TimerSelector _selector = nullptr;
};

} // namespace engine
