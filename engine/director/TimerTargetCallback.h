#pragma once

#include "engine/director/Timer.h"

#include <functional>
#include <string>

namespace engine {

/// Calls a function that its target knows by a key.
class TimerTargetCallback : public Timer {
public:
    bool initWithCallback(Scheduler* scheduler, const std::function<void(float)>& callback, void* target,
                          const std::string& key, float seconds, unsigned int repeat, float delay);
    const std::string& getKey() const { return _key; }

    void trigger(float dt) override;
    void cancel() override;

private:
    void* _target = nullptr;
    std::function<void(float)> _callback;
    std::string _key;
};

} // namespace engine
