/*
 * Computes oscilloscope-style values from one trace of dBm samples. The extremes come first, since
 * the edge levels and the middle level derive from them. The crossings of the middle level are
 * then found once and shared by the cycle and the pulse measurements. What a trace cannot provide
 * keeps the value that clear() gave it, except the edge times, which become NaN.
 */
#include "analyser/acquisition/PowerMeasurements.h"

#include "analyser/state/AppState.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

namespace {

using Samples = std::span<const float>;

float getMean(Samples samples) {
    double sum = 0;
    for (const float sample : samples)
        sum += sample;
    return static_cast<float>(sum / static_cast<double>(samples.size()));
}

/// In milliwatts.
float getMeanPower(Samples samples) {
    // Averaged as power, not as dBm, because dBm is logarithmic: 0 and -20 dBm are 1 and 0.01 mW,
    // whose mean 0.505 mW is about -3 dBm, while the plain mean is -10.
    double sum = 0;
    for (const float sample : samples)
        sum += AppState::dBm2mW(sample);
    return static_cast<float>(sum / static_cast<double>(samples.size()));
}

/// Samples from where the first edge leaves a level to where it reaches another; NaN when none does.
float findEdge(Samples samples, float from, float to) {
    // The sign turns the comparison round for a falling edge, so one search serves both
    // directions.
    const float direction = to > from ? 1.0f : -1.0f;
    const auto hasReached = [=](float sample, float level) { return direction * (sample - level) >= 0; };
    // Looks for a sample that has reached the first level right after one that had not, so a trace
    // that begins beyond the level must first come back. For 0, 2, 5, 8, 10 with levels 1 and 9,
    // start is 1 and end is 4, which gives 3. In a flat trace both levels are equal, start runs to
    // the end and the result is NaN.
    std::size_t start = 1;
    while (start < samples.size() &&
           (hasReached(samples[start - 1], from) || !hasReached(samples[start], from)))
        ++start;
    for (std::size_t end = start + 1; end < samples.size(); ++end) {
        if (hasReached(samples[end], to))
            return static_cast<float>(end - start);
    }
    return NAN;
}

/// Where the signal crosses a level, up and down in turn.
std::vector<std::size_t> findCrossings(Samples samples, float level) {
    // An entry is the index of the first sample on the new side, and a sample equal to the level
    // counts as below. For 0, 8, 9, 5, 2, 7 and level 5 the crossings are 1, 3 and 5.
    std::vector<std::size_t> crossings;
    for (std::size_t i = 1; i < samples.size(); ++i) {
        if ((samples[i - 1] <= level) != (samples[i] <= level))
            crossings.push_back(i);
    }
    return crossings;
}

using Values = std::array<float, 23>; // by PowerSettings::MeasureType

/// From every second crossing to the next.
void measureCycles(Samples samples, const std::vector<std::size_t>& crossings, float secondsPerSample,
                   Values& values) {
    // Three crossings are the least that enclose a whole cycle; from here on count ends up at
    // least 1.
    if (crossings.size() < 3)
        return;
    float meanSum = 0;
    float powerSum = 0;
    float count = 0;
    for (std::size_t end = 2; end < crossings.size(); end += 2) {
        const std::size_t start = crossings[end - 2];
        const Samples cycle = samples.subspan(start + 1, crossings[end] - start);
        meanSum += getMean(cycle);
        powerSum += getMeanPower(cycle);
        ++count;
    }
    // Period and frequency come from the first cycle alone, while the means weigh all whole cycles
    // equally. Crossings strictly increase, so the period is above 0.
    const float period = static_cast<float>(crossings[2] - crossings[0]) * secondsPerSample;
    values[PowerSettings::MEASURE_PERIOD] = period;
    values[PowerSettings::MEASURE_FREQUENCY] = 1 / period;
    values[PowerSettings::MEASURE_CYCLE_MEAN] = meanSum / count;
    values[PowerSettings::MEASURE_CYCLE_RMS] = AppState::mW2dBm(powerSum / count);
}

/// From the first way up to the next, or to the end.
void measurePulse(Samples samples, const std::vector<std::size_t>& crossings, float level,
                  float secondsPerSample, Values& values) {
    // Crossings alternate, so if the first one goes down, the second goes up.
    const std::size_t up = !crossings.empty() && samples[crossings[0]] <= level ? 1 : 0;
    if (up >= crossings.size())
        return;
    // With samples 0, 8, 9, 5, 2, 7 and level 5 the window runs from index 1 up to 5. Two of its
    // four samples lie above the level, a duty cycle of 50 %.
    const std::size_t end = up + 2 < crossings.size() ? crossings[up + 2] : samples.size();
    const Samples window = samples.subspan(crossings[up], end - crossings[up]);
    const auto count = static_cast<float>(window.size());
    const auto above = static_cast<float>(std::ranges::count_if(window, [=](float x) { return x > level; }));
    values[PowerSettings::MEASURE_POS_DUTY_CYCLE] = above / count * 100;
    values[PowerSettings::MEASURE_NEG_DUTY_CYCLE] = (1 - above / count) * 100;
    values[PowerSettings::MEASURE_POS_PULSE_WIDTH] = above * secondsPerSample;
    values[PowerSettings::MEASURE_NEG_PULSE_WIDTH] = (count - above) * secondsPerSample;
}

} // namespace

void setPowerMeasureDataFromData(PowerMeasureData* result, const std::vector<float>& samples,
                                 float secondsPerSample) {
    // Written as a negation so that NaN is refused too. The result then keeps its earlier values.
    if (!result || samples.empty() || !(secondsPerSample > 0))
        return;
    result->clear();
    Values& values = result->values;

    const auto [minimum, maximum] = std::minmax_element(samples.begin(), samples.end());
    const float range = *maximum - *minimum;
    values[PowerSettings::MEASURE_MIN] = *minimum;
    values[PowerSettings::MEASURE_MAX] = *maximum;
    values[PowerSettings::MEASURE_PEAK_TO_PEAK] = range;
    values[PowerSettings::MEASURE_MEAN] = getMean(samples);
    values[PowerSettings::MEASURE_RMS] = AppState::mW2dBm(getMeanPower(samples));

    // For a trace from -60 to -20 dBm the edge levels are -56 and -24, and the middle is -40.
    const float low = *minimum + 0.1f * range;
    const float high = *minimum + 0.9f * range;
    values[PowerSettings::MEASURE_RISE_TIME] = findEdge(samples, low, high) * secondsPerSample;
    values[PowerSettings::MEASURE_FALL_TIME] = findEdge(samples, high, low) * secondsPerSample;

    const float middle = (*minimum + *maximum) / 2;
    const std::vector<std::size_t> crossings = findCrossings(samples, middle);
    measureCycles(samples, crossings, secondsPerSample, values);
    measurePulse(samples, crossings, middle, secondsPerSample, values);
}
