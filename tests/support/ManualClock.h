#pragma once

#include "engine/base/SteadyClock.h"

namespace engine {

/// While it lives, the steady clock moves only when it is told to.
class ManualClock {
public:
    ManualClock() {
        SteadyClock::setSource([this] { return _now; });
    }
    ~ManualClock() { SteadyClock::setSource({}); }
    ManualClock(const ManualClock&) = delete;
    ManualClock& operator=(const ManualClock&) = delete;

    void advance(std::chrono::milliseconds time) { _now += time; }

private:
    std::chrono::milliseconds _now{};
};

} // namespace engine
