/*
 * Describes each kind of measurement by a row of a table, with the key of its name and the
 * quantity that decides how its value is written. The kind itself is the index of the row, so the
 * rows must keep the order of the enum. Callers check a kind with isMeasurement first, because the
 * other two functions index the table unchecked.
 */
#include "analyser/views/power/MeasurementTexts.h"

#include "analyser/state/LevelTexts.h"

#include <cmath>

namespace {

// NONE marks the kinds that are named but get no value; they show NO_VALUE whatever is passed in.
enum class Quantity { NONE, TIME, FREQUENCY, PERCENT, LEVEL, LEVEL_DIFFERENCE };

struct Measurement {
    const char* nameKey;
    Quantity quantity;
    bool needsCycle = false; // without a value, the signal is too slow for the time scale
};

using enum Quantity;

/// In the order of PowerSettings::MeasureType.
constexpr Measurement MEASUREMENTS[] = {
    {"POWER_MEASURE_DISPLAY_PERIOD", TIME, true},
    {"POWER_MEASURE_DISPLAY_FREQUENCY", FREQUENCY, true},
    {"POWER_MEASURE_DISPLAY_DELAY", NONE},
    {"POWER_MEASURE_DISPLAY_RISE_TIME", TIME},
    {"POWER_MEASURE_DISPLAY_FALL_TIME", TIME},
    {"POWER_MEASURE_DISPLAY_POS_DUTY_CYCLE", PERCENT, true},
    {"POWER_MEASURE_DISPLAY_NEG_DUTY_CYCLE", PERCENT, true},
    {"POWER_MEASURE_DISPLAY_POS_PULSE_WIDTH", TIME, true},
    {"POWER_MEASURE_DISPLAY_NEG_PULSE_WIDTH", TIME, true},
    {"POWER_MEASURE_DISPLAY_BURST_WIDTH", NONE},
    {"POWER_MEASURE_DISPLAY_PHASE", NONE},
    {"POWER_MEASURE_DISPLAY_POS_OVERSHOOT", NONE},
    {"POWER_MEASURE_DISPLAY_NEG_OVERSHOOT", NONE},
    {"POWER_MEASURE_DISPLAY_PEAK_TO_PEAK", LEVEL_DIFFERENCE},
    {"POWER_MEASURE_DISPLAY_AMPLITUDE", NONE},
    {"POWER_MEASURE_DISPLAY_HIGH", NONE},
    {"POWER_MEASURE_DISPLAY_LOW", NONE},
    {"POWER_MEASURE_DISPLAY_MAX", LEVEL},
    {"POWER_MEASURE_DISPLAY_MIN", LEVEL},
    {"POWER_MEASURE_DISPLAY_MEAN", LEVEL},
    {"POWER_MEASURE_DISPLAY_CYCLE_MEAN", LEVEL, true},
    {"POWER_MEASURE_DISPLAY_RMS", LEVEL},
    {"POWER_MEASURE_DISPLAY_CYCLE_RMS", LEVEL, true},
};
// Catches a row too many or too few, but not two rows in the wrong order.
static_assert(std::size(MEASUREMENTS) == std::tuple_size_v<decltype(PowerMeasureData::values)>);

constexpr unsigned DECIMALS = 2;
constexpr const char* NO_VALUE = "--";

std::string withPrefix(float value, const char* unit) {
    return AppState::getStringWithEngrUnitsFromFloatWithPrecision(value, DECIMALS) + unit;
}

} // namespace

bool isMeasurement(PowerSettings::MeasureType kind) {
    return kind < std::size(MEASUREMENTS);
}

std::string getMeasurementName(PowerSettings::MeasureType kind) {
    return AppState::getLocalizedString(MEASUREMENTS[kind].nameKey) + ":";
}

std::string getMeasurementText(PowerSettings::MeasureType kind, float value, float attenuation,
                               CommonSettings::Units units) {
    const Measurement& measurement = MEASUREMENTS[kind];
    // Comes before the choice by quantity, so that NaN is not formatted as a number. A missing
    // period says that the frequency is low, while a missing rise time is just "--".
    if (std::isnan(value))
        return measurement.needsCycle ? AppState::getLocalizedString("POWER_MEASURE_DISPLAY_LOW_FREQUENCY")
                                      : NO_VALUE;
    switch (measurement.quantity) {
    case TIME:
        return withPrefix(value, "s");
    case FREQUENCY:
        return withPrefix(value, "Hz");
    case PERCENT:
        return AppState::getStringFromFloatWithPrecision(value, DECIMALS) + " %";
    case LEVEL:
        // A level of -30 acquired behind an attenuation of 20 is shown as -10, in the chosen
        // units.
        return getLevelText(value + attenuation, units);
    case LEVEL_DIFFERENCE:
        // The attenuation shifts both levels alike and cancels out: -10 and -40 are 30 dB apart
        // with or without it.
        return AppState::getStringFromFloatWithPrecision(value, DECIMALS) + "dB";
    case NONE:
        break;
    }
    return NO_VALUE;
}
