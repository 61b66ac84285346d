#pragma once

#include "analyser/state/ChannelGuide.h"

#include <random>
#include <vector>

/// Seconds until everything repeats.
constexpr float DURATION = 240.0f;

/// A slow wander between -1 and 1 that is back where it began after DURATION. Every number has its own.
float wander(float time, unsigned number);

/// Something that sends. Frequencies are in MHz.
struct Transmitter {
    /// How the power spreads over the width.
    enum Shape { OFDM, DSSS, CARRIER };

    Shape shape;
    float centre;
    float width;
    float level;          // dBm where it is strongest
    float load;           // share of the time in which it sends
    float burst = 0.002f; // seconds on end
    float from = 0.0f;    // it is there only in this part of the time
    float until = DURATION;
};

/// Short bursts of one device, each on another channel.
struct Hopper {
    FrequencyRange range;
    float channelWidth;
    float level;
    float burstsPerSweep;
};

struct Air {
    std::vector<Transmitter> transmitters;
    std::vector<Hopper> hoppers;
};

/// A receiver that runs over a band again and again. In each bin it meets only what is being sent right then.
class Receiver {
public:
    Receiver(FrequencyRange band, unsigned bins, float sweepPeriod)
        : _band(band), _bins(bins), _sweepPeriod(sweepPeriod) {}

    /// Levels in dBm.
    std::vector<float> sweep(const Air& air, float time);

private:
    void add(std::vector<float>& levels, const Transmitter& transmitter, float time, unsigned number);
    void add(std::vector<float>& levels, const Hopper& hopper);
    float getFrequency(unsigned bin) const;

    const FrequencyRange _band;
    const unsigned _bins;
    const float _sweepPeriod; // seconds
    std::mt19937 _random;
};
