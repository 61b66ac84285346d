/*
 * Keeps the latest moves of a touch with the time each one took, and derives an average speed from
 * them.
 */
#include "engine/ui/scrolling/TouchSamples.h"

#include "engine/base/SteadyClock.h"

namespace engine::ui {

namespace {

constexpr std::size_t MAX_SAMPLES = 5;

} // namespace

void TouchSamples::restart() {
    _samples.clear();
    _previousTime = SteadyClock::now();
}

void TouchSamples::add(const Vec2& displacement) {
    // The oldest move gives way, so a slow beginning does not weigh on the speed at release.
    if (_samples.size() == MAX_SAMPLES)
        _samples.erase(_samples.begin());
    const std::chrono::milliseconds now = SteadyClock::now();
    _samples.push_back({displacement, now - _previousTime});
    _previousTime = now;
}

// Moves of 20 and 30 points in 10 and 15 milliseconds give 50 / 0.025 = 2000 points a second.
Vec2 TouchSamples::getVelocity(float timeLimit) const {
    Sample total{};
    for (const Sample& sample : _samples) {
        total.displacement += sample.displacement;
        total.duration += sample.duration;
    }
    const float seconds = std::chrono::duration<float>(total.duration).count();
    return seconds > 0 && seconds < timeLimit ? total.displacement / seconds : Vec2::ZERO;
}

} // namespace engine::ui
