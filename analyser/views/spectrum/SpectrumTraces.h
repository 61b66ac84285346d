#pragma once

#include "analyser/state/Histories.h"
#include "analyser/state/Settings.h"
#include "analyser/views/plot/PeakList.h"

#include <algorithm>
#include <array>
#include <span>
#include <vector>

/// How the traces follow the sweeps. Times are in seconds.
struct TraceTiming {
    float sweepPeriod;
    float decayHold;
    float decayRate; // dB in each pass
    float averagePeriod;

    /// How many of the sweeps at hand fall into a time; at least one.
    std::size_t countSweeps(float time, std::size_t available) const;
};

PeakList findPeaks(std::span<const float> levels);

/// The traces of a record in the order of their wave types, which is also that of its peak lists.
template <class Data>
auto getTraces(Data& data) {
    return std::array{&data.rawTrace, &data.decayTrace, &data.averageTrace, &data.maxHoldTrace,
                      &data.minHoldTrace};
}

/// Moves the traces that have a memory on by one pass. The history is not empty.
template <std::size_t N>
void advanceTraces(const SpectrumHistory<float, N>& history, const TraceTiming& timing,
                   SpectrumData<float, N>& data) {
    const auto newest = history.entries.rbegin();
    for (std::size_t bin = 0; bin < N; ++bin) {
        data.maxHoldTrace[bin] = std::max(data.maxHoldTrace[bin], data.rawTrace[bin]);
        data.minHoldTrace[bin] = std::min(data.minHoldTrace[bin], data.rawTrace[bin]);
        data.decayTrace[bin] -= timing.decayRate;
    }

    const std::size_t held = timing.countSweeps(timing.decayHold, history.entries.size());
    std::for_each_n(newest, held, [&data](const auto& sweep) {
        for (std::size_t bin = 0; bin < N; ++bin)
            data.decayTrace[bin] = std::max(data.decayTrace[bin], sweep.values[bin]);
    });

    const std::size_t averaged = timing.countSweeps(timing.averagePeriod, history.entries.size());
    std::array<float, N> sums{};
    std::for_each_n(newest, averaged, [&sums](const auto& sweep) {
        for (std::size_t bin = 0; bin < N; ++bin)
            sums[bin] += sweep.values[bin];
    });
    for (std::size_t bin = 0; bin < N; ++bin)
        data.averageTrace[bin] = sums[bin] / static_cast<float>(averaged);
}

/// Brings the traces and their peaks up to date when the history has changed.
template <std::size_t N>
void deriveTraces(SpectrumHistory<float, N>& history, const TraceTiming& timing,
                  SpectrumData<float, N>& data) {
    if (!history.hasNewData)
        return;
    history.hasNewData = false;
    data.hasNewData = true;
    if (history.entries.empty()) {
        data.binCount = 0;
        return;
    }

    const std::size_t bins = std::min(history.getBinCount(), N);
    const auto traces = getTraces(data);
    data.rawTrace = history.entries.back().values;
    if (data.binCount < bins) { // they have no past in some bins, or in all
        for (auto* trace : traces)
            *trace = history.entries.back().values;
    } else {
        advanceTraces(history, timing, data);
    }
    data.binCount = static_cast<std::uint32_t>(bins);
    for (std::size_t kind = 0; kind < traces.size(); ++kind)
        data.peaks[kind] = findPeaks(std::span(*traces[kind]).first(bins));
}

/// A view's own copy of the traces of a band, raw to minimum hold.
struct SpectrumTraces {
    static constexpr std::size_t KINDS = SpectrumSettings::KINDS;

    /// What lies under a vertical cursor.
    struct Reading {
        std::size_t bin;
        std::array<float, KINDS> levels;
    };

    template <std::size_t N>
    void copyFrom(const SpectrumData<float, N>& data) {
        const auto traces = getTraces(data);
        for (std::size_t kind = 0; kind < KINDS; ++kind)
            levels[kind].assign(traces[kind]->begin(), traces[kind]->begin() + data.binCount);
        peaks = data.peaks;
    }

    std::size_t getBinCount() const { return levels[0].size(); }
    /// At a fraction of the way from the first bin to the last, between its two neighbours. NaN without bins.
    Reading read(float fraction) const;

    std::array<std::vector<float>, KINDS> levels;
    std::array<PeakList, KINDS> peaks;
};
