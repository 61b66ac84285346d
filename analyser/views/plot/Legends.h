#pragma once

#include "analyser/views/plot/LevelAxis.h"

#include <cstdint>
#include <string>
#include <vector>

/// A text beside an axis of a plot.
struct Legend {
    std::string text;
    float y; // of its middle

    bool operator==(const Legend&) const = default;
};

/// The heights between which the middle of a legend stays, clear of the plot's edges and the band's
/// frequencies.
struct LegendLimits {
    float lowest;
    float highest;
};

/// From the first multiple of 10 dBm upwards, `step` dB apart. Watts carry their unit, of dBm only the
/// outermost two.
std::vector<Legend> getLevelLegends(const LevelAxis& axis, int step, const LegendLimits& limits,
                                    bool inWatts);
/// With two decimals and the unit.
std::string getExactLevelText(float level, bool inWatts);
/// The ages at the time divisions of a waterfall, from the bottom upwards. The range is in milliseconds.
std::vector<Legend> getAgeLegends(std::int64_t displayTimeRange, float height, const LegendLimits& limits);
