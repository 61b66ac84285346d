/*
 * Finds the last scale that is not longer than the range, in whole seconds, and returns the
 * divisions at the same index.
 */
#include "analyser/views/plot/TimeDivisions.h"

#include "analyser/state/AppState.h"

#include <algorithm>

unsigned getTimeDivisions(std::int64_t displayTimeRange) {
    const auto& scales = AppState::DISPLAY_TIME_RANGE_SCALES;
    // The search skips the first scale, so a range shorter than that still gets index 0.
    const auto longer = std::upper_bound(scales.begin() + 1, scales.end(), displayTimeRange / 1000);
    return AppState::DISPLAY_TIME_RANGE_SCALES_DIVISIONS[longer - scales.begin() - 1];
}
