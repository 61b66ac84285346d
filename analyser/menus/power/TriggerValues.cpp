/*
 * Times and levels are turned into the rows of a picker's wheels and back. A value is scaled to
 * the smallest unit whose range holds it, and the unit's index goes into the rows, so that the way
 * back divides by the same factor. The wheels are built at their first use and shared by reference
 * from then on.
 */
#include "analyser/menus/power/TriggerValues.h"

#include "analyser/state/AppState.h"
#include "analyser/state/LevelTexts.h"

#include <algorithm>
#include <cmath>

namespace {

struct Unit {
    float perBaseUnit;
    float largestValue; // in the base unit; what is larger takes the next unit
};

/// Of seconds and of watts: nano, micro, milli and none.
constexpr Unit UNITS[] = {{1e9f, 9.999e-8f}, {1e6f, 9.999e-5f}, {1e3f, 0.09999f}, {1.0f, INFINITY}};

Picker::Rows getRows(float value) {
    constexpr float SMALLEST = 1e-11f; // what is smaller shows as 00.00
    unsigned unit = 0;
    // 0.00025 s passes the first two limits and stops at milli, as 0.25. The infinite last limit
    // ends the search.
    while (std::fabs(value) > UNITS[unit].largestValue)
        ++unit;
    Picker::Rows rows = NumberWheels::getRows(value * UNITS[unit].perBaseUnit, unit);
    if (std::fabs(value) < SMALLEST)
        rows[NumberWheels::WHOLE] = rows[NumberWheels::HUNDREDTHS] = 0;
    return rows;
}

float getValue(const Picker::Rows& rows) {
    return NumberWheels::getNumber(rows) / UNITS[rows[NumberWheels::UNIT]].perBaseUnit;
}

} // namespace

std::string getTimeText(float seconds) {
    return AppState::getStringWithEngrUnitsFromFloatWithPrecision(seconds, 2) + "s";
}

const NumberWheels& getTimeWheels() {
    // The labels stand in the order of UNITS, since a unit's row is its index there.
    static const NumberWheels wheels{{"-", "+"}, ".", {"ns", "\u03BCs", "ms", "s"}, getRows, getValue};
    return wheels;
}

// In watts, 10 dBm becomes 0.01 W and shows as 10.00 mW. On the way back fabs drops the sign, and
// the factor 1000 gives mW2dBm its milliwatts.
const NumberWheels& getLevelWheels(CommonSettings::Units units) {
    static const NumberWheels dBmWheels{{"-", "+"},
                                        ".",
                                        {"dBm"},
                                        [](float dBm) { return NumberWheels::getRows(dBm); },
                                        NumberWheels::getNumber};
    // The one sign stands in the row that means minus elsewhere.
    static const NumberWheels wattWheels{
        {"+"},
        ".",
        {"nW", "\u03BCW", "mW", "W"},
        [](float dBm) { return getRowsForWatts(toWatts(dBm)); },
        [](const Picker::Rows& rows) { return AppState::mW2dBm(std::fabs(getValue(rows)) * 1000.0f); }};
    return units == CommonSettings::UNITS_DBM ? dBmWheels : wattWheels;
}

Picker::Rows getRowsForWatts(float watts) {
    Picker::Rows rows = getRows(std::max(watts, 0.0f));
    // A wheel with a single sign has no second row to select.
    rows[NumberWheels::SIGN] = 0;
    return rows;
}
