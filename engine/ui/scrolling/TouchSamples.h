#pragma once

#include "engine/math/Vec2.h"

#include <chrono>
#include <vector>

namespace engine::ui {

/// The last few moves of a touch, which tell how fast it was when it ended.
class TouchSamples {
public:
    void restart();
    void add(const Vec2& displacement);
    /// In points a second; zero when the moves took no time, or as many seconds as the limit or more.
    Vec2 getVelocity(float timeLimit) const;

private:
    struct Sample {
        Vec2 displacement;
        std::chrono::milliseconds duration;
    };

    std::vector<Sample> _samples;
    std::chrono::milliseconds _previousTime{};
};

} // namespace engine::ui
