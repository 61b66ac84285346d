#pragma once

#include "engine/director/Timer.h"

namespace engine {

/// Calls a function of the script engine. Its entry in the scheduler ends it, never the timer itself.
class TimerScriptHandler : public Timer {
public:
    bool initWithScriptHandler(int handler, float seconds);

    void trigger(float dt) override;
    void cancel() override {}

private:
    int _scriptHandler = 0;
};

} // namespace engine
