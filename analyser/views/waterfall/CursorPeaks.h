#pragma once

#include "analyser/state/Histories.h"
#include "analyser/views/plot/PeakList.h"

#include <algorithm>
#include <cstdint>

// The strongest levels along the cursors of a waterfall, of those that reach a threshold. Callers hold
// SPECTRUM_DATA.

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
    const PeakList& find(const SpectrumHistory<float, N>& history, std::size_t bin, float threshold) {
        const auto& sweeps = history.entries;
        const Question question{bin, threshold};
        std::size_t unseen = history.getEndNumber() - _endNumber;
        const auto isPruned = [&](const PeakData& peak) {
            return peak.index >= 0 && static_cast<std::size_t>(peak.index) + unseen >= sweeps.size();
        };
        PeakList known = _peaks;
        if (question != _question || _endNumber < history.firstNumber ||
            std::any_of(known.begin(), known.end(), isPruned)) {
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
        _endNumber = history.getEndNumber();
        return _peaks;
    }

private:
    struct Question {
        std::size_t bin = 0;
        float threshold = NAN; // equal to none

        bool operator==(const Question&) const = default;
    };

    Question _question;
    PeakList _peaks;
    std::uint64_t _endNumber = 0; // of the history when it was searched last
};
