#pragma once

#include "analyser/state/Histories.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <span>

/// Of equal levels the one that came first stays in front. NaN is no level.
inline void insertPeak(PeakList& peaks, std::size_t index, float level) {
    // An empty entry holds NaN, which no level is below.
    const auto isOutdone = [level](const PeakData& peak) { return !(level <= peak.value); };
    if (std::isnan(level) || !isOutdone(peaks.back()))
        return;
    const auto place = std::find_if(peaks.begin(), peaks.end(), isOutdone);
    std::shift_right(place, peaks.end(), 1);
    place->set(static_cast<std::int32_t>(index), level);
}

/// At most so many, and no empty entries.
inline std::span<const PeakData> getStrongest(const PeakList& peaks, std::size_t count) {
    const auto end = std::find_if(peaks.begin(), peaks.begin() + std::min(count, peaks.size()),
                                  [](const PeakData& peak) { return peak.index < 0; });
    return {peaks.begin(), end};
}
