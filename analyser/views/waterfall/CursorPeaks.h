#pragma once

#include "analyser/state/Histories.h"
#include "analyser/views/plot/PeakList.h"

#include <algorithm>
#include <cstdint>

// The strongest levels along the cursors of a waterfall, of those that reach a threshold. Callers hold data
// mutex 1.

/// Along a horizontal cursor: among the sweeps from one time up to another, and the first sweep after them. A
/// peak's index is its bin.
template <std::size_t N>
PeakList findPeaksInRow(const SpectrumHistory<float, N>& history, std::int64_t from, std::int64_t to,
                        float threshold) {
    auto sweep = history.findFirstFrom(from);
    auto end = history.findFirstFrom(to);
    if (sweep != end && end != history.entries.end())
        ++end;
    const std::size_t bins = std::min(history.getBinCount(), N);
    PeakList peaks;
    for (; sweep < end; ++sweep) {
        // A row can hold minutes of sweeps, of which few have anything to add.
        if (sweep->maximum < threshold || sweep->maximum <= peaks.back().value)
            continue;
        for (std::size_t bin = 0; bin < bins; ++bin) {
            if (sweep->values[bin] >= threshold)
                insertPeak(peaks, bin, sweep->values[bin]);
        }
    }
    return peaks;
}

/// Along a vertical cursor: among all sweeps. They can be hours, so it keeps its finds and looks only at the
/// new sweeps while it can.
class BinPeaks {
public:
    /// A peak's index is the age of its sweep, with 0 the newest.
    template <std::size_t N>
    const PeakList& find(const SpectrumGroup<N>& group, std::size_t bin, float threshold) {
        const auto& sweeps = group.history.entries;
        const auto countFrom = [&](std::int64_t time) {
            return static_cast<std::size_t>(sweeps.end() - group.history.findFirstFrom(time));
        };
        const Question question{bin, threshold, group.reloadCount};
        const std::size_t fromNewest = countFrom(_newestTime);
        const bool isAllNew = fromNewest == sweeps.size(); // or may be: what was seen is pruned
        std::size_t unseen = fromNewest - _seenAtNewestTime;
        const auto isPruned = [&](const PeakData& peak) {
            return peak.index >= 0 && static_cast<std::size_t>(peak.index) + unseen >= sweeps.size();
        };
        PeakList known = _peaks;
        if (question != _question || isAllNew || std::any_of(known.begin(), known.end(), isPruned)) {
            known = {};
            unseen = sweeps.size();
        }

        _peaks = {};
        auto sweep = sweeps.rbegin();
        for (std::size_t age = 0; age < unseen; ++age, ++sweep) {
            if (sweep->values[bin] >= threshold)
                insertPeak(_peaks, age, sweep->values[bin]);
        }
        for (const PeakData& peak : getStrongest(known, known.size()))
            insertPeak(_peaks, static_cast<std::size_t>(peak.index) + unseen, peak.value);

        _question = question;
        _newestTime = sweeps.empty() ? 0 : static_cast<std::int64_t>(sweeps.back().timestamp);
        _seenAtNewestTime = countFrom(_newestTime);
        return _peaks;
    }

private:
    struct Question {
        std::size_t bin = 0;
        float threshold = NAN; // equal to none
        std::uint32_t reloadCount = 0;

        bool operator==(const Question&) const = default;
    };

    Question _question;
    PeakList _peaks;
    std::int64_t _newestTime = 0;
    std::size_t _seenAtNewestTime = 0; // several sweeps can share a millisecond
};
