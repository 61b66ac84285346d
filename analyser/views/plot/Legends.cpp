/*
 * Computes the texts beside a plot and their heights, without drawing anything. Levels are placed
 * through a LevelAxis and ages by even division of the height; both then pass through holdWithin,
 * which keeps them between the given limits.
 */
#include "analyser/views/plot/Legends.h"

#include "analyser/state/LevelTexts.h"
#include "analyser/views/plot/TimeDivisions.h"

#include <algorithm>

namespace {

std::string getText(float level, bool inWatts, unsigned dBmDecimals, const char* dBmUnit) {
    return inWatts ? getLevelText(level, CommonSettings::UNITS_WATT)
                   : AppState::getStringFromFloatWithPrecision(level, dBmDecimals) + dBmUnit;
}

// Unlike std::clamp this accepts limits that cross, as they can on a low plot; the lowest then
// wins.
float holdWithin(float y, const LegendLimits& limits) {
    return y < limits.lowest ? limits.lowest : std::min(y, limits.highest);
}

} // namespace

std::vector<Legend> getLevelLegends(const LevelAxis& axis, int step, const LegendLimits& limits,
                                    bool inWatts) {
    constexpr float LEAST_RANGE = 0.2f; // dB
    constexpr float MOST_RANGE = 1000;
    const float range = axis.top - axis.bottom;
    if (!axis.isUsable() || range < LEAST_RANGE || range > MOST_RANGE)
        return {};

    // For an axis from -97 to -12 and a step of 10, lowest is -90 and last is 7, so the legends go
    // up to -20. Where -90 would lie below the limits it is left out rather than moved up.
    const double lowest = 10 * std::ceil(axis.bottom / 10.0);
    const int last = static_cast<int>(std::floor((axis.top - lowest) / step));
    const int first = axis.getY(static_cast<float>(lowest)) < limits.lowest ? 1 : 0;
    std::vector<Legend> legends;
    for (int i = first; i <= last; ++i) {
        const auto level = static_cast<float>(lowest + i * step);
        legends.push_back({getText(level, inWatts, 0, i == first || i == last ? " dBm" : ""),
                           holdWithin(axis.getY(level), limits)});
    }
    return legends;
}

std::string getExactLevelText(float level, bool inWatts) {
    return std::isnan(level) ? "" : getText(level, inWatts, 2, " dBm");
}

std::vector<Legend> getAgeLegends(std::int64_t displayTimeRange, float height, const LegendLimits& limits) {
    if (displayTimeRange <= 1000)
        return {};
    const unsigned divisions = getTimeDivisions(displayTimeRange);
    // A range of 60000 ms in 6 divisions gives 10000 each, so the text at i = 1 is for 50 s and
    // the one at i = 5 for 10 s.
    const std::int64_t timePerDivision = displayTimeRange / divisions;
    std::vector<Legend> legends;
    for (unsigned i = 1; i < divisions; ++i) { // the two edges have none
        const float y = static_cast<float>(i) * height / static_cast<float>(divisions);
        legends.push_back({AppState::getTimeDurationString((divisions - i) * timePerDivision / 1000),
                           holdWithin(y, limits)});
    }
    return legends;
}
