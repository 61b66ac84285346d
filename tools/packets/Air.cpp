/*
 * Makes up the levels that a receiver measures while it sweeps over a band. A sweep starts from a
 * noise floor, then each transmitter and hopper lifts the bins it reaches. A bin keeps the
 * strongest level instead of a sum, so weak signals vanish under strong ones. The random numbers
 * come from one generator with a fixed seed, so the result of a sweep depends on all the sweeps
 * before it.
 */
#include "tools/packets/Air.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr float TURN = 2 * std::numbers::pi_v<float>;

/// dB below the strongest part, at a distance from the centre.
float getSkirt(Transmitter::Shape shape, float width, float distance) {
    switch (shape) {
    case Transmitter::OFDM: {
        // Flat over its subcarriers, then down the steps of the transmit mask.
        const std::pair<float, float> mask[] = {{0.0f, 0.0f},
                                                {width / 2 - 1, 0.0f},
                                                {width / 2 + 1, -20.0f},
                                                {width, -28.0f},
                                                {1.5f * width, -40.0f}};
        // For a width of 20 the corners are at 9, 11, 20 and 30. A distance of 10 is halfway down
        // the first step, at -10 dB.
        for (std::size_t i = 1; i < std::size(mask); ++i) {
            if (distance < mask[i].first)
                return std::lerp(mask[i - 1].second, mask[i].second,
                                 (distance - mask[i - 1].first) / (mask[i].first - mask[i - 1].first));
        }
        return -60.0f;
    }
    case Transmitter::DSSS: {
        // The lobes of the chips, with those at the sides filtered.
        const float x = distance / (width / 2) * TURN / 2;
        // At the centre this would be 0 / 0. At half the width x is pi and the lobe vanishes,
        // where the limit of -40 dB catches the logarithm.
        const float lobe = x < 0.01f ? 1.0f : std::abs(std::sin(x) / x);
        return std::max(20 * std::log10(lobe), -40.0f) - (distance > width / 2 ? 10.0f : 0.0f);
    }
    case Transmitter::CARRIER:
        break;
    }
    // This is 3 dB down at half the width and 48 dB down at the full width.
    const float x = distance / (width / 2);
    return std::max(-3 * std::pow(x, 4.0f), -70.0f);
}

} // namespace

float wander(float time, unsigned number) {
    // Both sines make whole numbers of turns in DURATION, 3 and 11 for number 4, so they end where
    // they began. Their factors add up to 1, which bounds the result.
    const float turns = TURN * time / DURATION;
    const float phase = static_cast<float>(number) * 1.7f;
    return 0.6f * std::sin(static_cast<float>(2 + number % 3) * turns + phase) +
           0.4f * std::sin(static_cast<float>(7 + number % 5) * turns + 2 * phase);
}

float Receiver::getFrequency(unsigned bin) const {
    return _band.low + (_band.high - _band.low) * static_cast<float>(bin) / static_cast<float>(_bins);
}

std::vector<float> Receiver::sweep(const Air& air, float time) {
    constexpr float NOISE = -94.5f;
    std::normal_distribution<float> noise(0.0f, 0.9f);
    std::vector<float> levels(_bins);
    for (unsigned bin = 0; bin < _bins; ++bin) {
        const float ripple = std::sin(TURN * 1.4f * static_cast<float>(bin) / static_cast<float>(_bins));
        levels[bin] = NOISE + 0.8f * wander(time, 0) + 0.7f * ripple + noise(_random);
    }
    for (std::size_t i = 0; i < air.transmitters.size(); ++i)
        add(levels, air.transmitters[i], time, static_cast<unsigned>(i));
    for (const Hopper& hopper : air.hoppers)
        add(levels, hopper);
    return levels;
}

void Receiver::add(std::vector<float>& levels, const Transmitter& transmitter, float time, unsigned number) {
    if (time < transmitter.from || time >= transmitter.until)
        return;
    std::uniform_real_distribution<float> chance(0.0f, 1.0f);
    std::normal_distribution<float> fading(0.0f, 1.2f);
    const float wandering = wander(time, number);
    // Now and then somebody loads something large.
    const float load =
        std::min(transmitter.load * (wandering > 0.75f ? 2.5f : 1.0f + 0.5f * wandering), 0.97f);
    // The bins that the receiver passes during a burst: 0.002 s in a sweep of 0.1 s over 500 bins
    // make 10.
    const float burstBins = std::max(transmitter.burst / _sweepPeriod * static_cast<float>(_bins), 1.0f);
    const float binWidth = (_band.high - _band.low) / static_cast<float>(_bins);

    bool isOn = chance(_random) < load;
    float level = transmitter.level;
    for (unsigned bin = 0; bin < _bins; ++bin) {
        // These chances make the sending share of the bins equal the load on average. A load of
        // 0.2 with 10 burst bins gives mean runs of 12.5 bins on and 50 off.
        const float change = (isOn ? 1 - load : load) / burstBins;
        if (chance(_random) < change) {
            isOn = !isOn;
            // Both ends of the connection are heard, one further away than the other.
            level = transmitter.level + wandering * 2 - (chance(_random) < 0.3f ? 3 + number % 9 : 0);
        }
        if (!isOn)
            continue;
        // Taking at least the width of a bin keeps a narrow carrier visible between two bins: the
        // nearest is at most 3 dB down.
        const float skirt = getSkirt(transmitter.shape, std::max(transmitter.width, binWidth),
                                     std::abs(getFrequency(bin) - transmitter.centre));
        levels[bin] = std::max(levels[bin], level + skirt + fading(_random));
    }
}

void Receiver::add(std::vector<float>& levels, const Hopper& hopper) {
    // A rest narrower than a channel is dropped. The range has to hold at least one channel, or
    // there is none to draw.
    const int channels = static_cast<int>((hopper.range.high - hopper.range.low) / hopper.channelWidth);
    std::uniform_int_distribution<int> channel(0, channels - 1);
    std::normal_distribution<float> fading(0.0f, 2.0f);
    for (int left = std::poisson_distribution<int>(hopper.burstsPerSweep)(_random); left > 0; --left) {
        const float centre =
            hopper.range.low + (static_cast<float>(channel(_random)) + 0.5f) * hopper.channelWidth;
        const float level = hopper.level + fading(_random);
        for (unsigned bin = 0; bin < _bins; ++bin) {
            const float distance = std::abs(getFrequency(bin) - centre);
            // The skirt is at its floor of -70 dB well before this distance, so bins further away
            // can be skipped.
            if (distance < 2 * hopper.channelWidth)
                levels[bin] = std::max(levels[bin],
                                       level + getSkirt(Transmitter::CARRIER, hopper.channelWidth, distance));
        }
    }
}
