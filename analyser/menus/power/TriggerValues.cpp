#include "analyser/menus/power/TriggerValues.h"

#include "analyser/state/AppState.h"
#include "analyser/state/LevelTexts.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

struct Unit {
    float perBaseUnit;
    float largestValue; // in the base unit; what is larger takes the next unit
};

constexpr Unit TIME_UNITS[] = {{1e9f, 9.999e-8f}, {1e6f, 9.999e-5f}, {1e3f, 0.09999f}, {1.0f, INFINITY}};
constexpr Unit WATT_UNITS[] = {{1e3f, 0.09999f}, {1.0f, INFINITY}};

// What is smaller shows as 00.00
constexpr float SMALLEST_TIME = 1e-11f;
constexpr float SMALLEST_WATTS = 1e-5f;

Picker::Rows getRows(float value, std::span<const Unit> units, float smallest) {
    unsigned unit = 0;
    while (std::fabs(value) > units[unit].largestValue)
        ++unit;
    Picker::Rows rows = NumberWheels::getRows(value * units[unit].perBaseUnit, unit);
    if (std::fabs(value) < smallest)
        rows[NumberWheels::WHOLE] = rows[NumberWheels::HUNDREDTHS] = 0;
    return rows;
}

float getValue(const Picker::Rows& rows, std::span<const Unit> units) {
    return NumberWheels::getNumber(rows) / units[rows[NumberWheels::UNIT]].perBaseUnit;
}

} // namespace

std::string getTimeText(float seconds) {
    return AppState::getStringWithEngrUnitsFromFloatWithPrecision(seconds, 2) + "s";
}

const NumberWheels& getTimeWheels() {
    static const NumberWheels wheels{
        {"-", "+"},
        ".",
        {"ns", "\u03BCs", "ms", "s"},
        [](float seconds) { return getRows(seconds, TIME_UNITS, SMALLEST_TIME); },
        [](const Picker::Rows& rows) { return getValue(rows, TIME_UNITS); }};
    return wheels;
}

const NumberWheels& getLevelWheels(CommonSettings::Units units) {
    static const NumberWheels dBmWheels{{"-", "+"},
                                        ".",
                                        {"dBm"},
                                        [](float dBm) { return NumberWheels::getRows(dBm); },
                                        NumberWheels::getNumber};
    // The one sign stands in the row that means minus elsewhere.
    static const NumberWheels wattWheels{{"+"},
                                         ".",
                                         {"mW", "W"},
                                         [](float dBm) { return getRowsForWatts(toWatts(dBm)); },
                                         [](const Picker::Rows& rows) {
                                             return AppState::mW2dBm(std::fabs(getValue(rows, WATT_UNITS)) *
                                                                     1000.0f);
                                         }};
    return units == CommonSettings::UNITS_DBM ? dBmWheels : wattWheels;
}

Picker::Rows getRowsForWatts(float watts) {
    Picker::Rows rows = getRows(std::max(watts, 0.0f), WATT_UNITS, SMALLEST_WATTS);
    rows[NumberWheels::SIGN] = 0;
    return rows;
}
