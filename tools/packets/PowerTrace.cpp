#include "tools/packets/PowerTrace.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

/// A transmission; times in microseconds from the trigger on.
struct Burst {
    float from;
    float until;
    float level;  // dBm
    float ripple; // dB by which its envelope varies
    float ramp;   // time it takes to rise and fall
};

std::vector<Burst> makeBursts(Signal signal, std::mt19937& random) {
    std::uniform_real_distribution<float> chance(0.0f, 1.0f);
    switch (signal) {
    case Signal::Wifi: {
        // A frame, the pause before its acknowledgement, the acknowledgement, and whoever comes next.
        constexpr float SYMBOL = 4.0f;
        const float frame = 20 + SYMBOL * std::floor(1 + 5 * chance(random));
        const float acknowledgement = frame + 10;
        const float next = acknowledgement + 28 + 28 + 9 * std::floor(3 * chance(random));
        return {{0, frame, -14, 1.6f, 0.2f},
                {acknowledgement, acknowledgement + 28, -19, 1.4f, 0.2f},
                {next, next + 200, -15, 1.6f, 0.2f}};
    }
    case Signal::Dect:
        return {{0, 417, -16, 0.15f, 4.0f}}; // constant envelope, gentle ramp
    case Signal::Dsss:
        return {{0, 600, -12, 0.9f, 1.0f}};
    case Signal::None:
        break;
    }
    return {};
}

} // namespace

std::vector<float> tracePower(Signal signal, unsigned points, float before, float length,
                              std::mt19937& random) {
    constexpr float NOISE = -38.8f;
    std::normal_distribution<float> normal(0.0f, 1.0f);
    const std::vector<Burst> bursts = makeBursts(signal, random);
    std::vector<float> trace(points);
    for (unsigned i = 0; i < points; ++i) {
        const float time = length * static_cast<float>(i) / static_cast<float>(points) - before;
        trace[i] = NOISE + 0.3f * normal(random);
        for (const Burst& burst : bursts) {
            // The trigger is met early on the slope.
            const float inside = std::min(time - burst.from, burst.until - time) / burst.ramp + 0.2f;
            if (inside <= 0)
                continue;
            const float envelope = std::sin(std::min(inside, 1.0f) * std::numbers::pi_v<float> / 2);
            const float level = burst.level + 20 * std::log10(envelope) + burst.ripple * normal(random);
            trace[i] = std::max(trace[i], level);
        }
    }
    return trace;
}
