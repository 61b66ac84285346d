/*
 * Compares the texts made from measured values with a table of expected ones, and walks through
 * the measurement names to find duplicates.
 */
#include "analyser/views/power/MeasurementTexts.h"

#include "analyser/state/AppState.h"

#include <gtest/gtest.h>

#include <set>

namespace {

TEST(MeasurementTexts, EachKindHasItsUnitAndOnlyLevelsTheAttenuation) {
    using enum PowerSettings::MeasureType;
    constexpr auto WATT = CommonSettings::UNITS_WATT;
    const std::string tooSlow = AppState::getLocalizedString("POWER_MEASURE_DISPLAY_LOW_FREQUENCY");
    // The attenuation of 20 turns a level of -10 into 10 dBm, which is 10 mW. A peak-to-peak value
    // is a difference, so neither the attenuation nor the choice of watts changes it. Where the
    // value is NAN, period and cycle RMS give the low-frequency text, but the rise time gives
    // dashes.
    const struct {
        PowerSettings::MeasureType kind;
        float value;
        std::string text;
        CommonSettings::Units units = CommonSettings::UNITS_DBM;
    } cases[] = {{MEASURE_PERIOD, 0.0015f, "1.50 ms"},
                 {MEASURE_FREQUENCY, 12000, "12.00 kHz"},
                 {MEASURE_NEG_DUTY_CYCLE, 0.5f, "0.50 %"},
                 {MEASURE_MAX, -10, "10.00dBm"},
                 {MEASURE_MAX, -10, "10.00 mW", WATT},
                 {MEASURE_PEAK_TO_PEAK, 10, "10.00dB"},
                 {MEASURE_PEAK_TO_PEAK, 10, "10.00dB", WATT},
                 {MEASURE_RISE_TIME, NAN, "--"},
                 {MEASURE_PERIOD, NAN, tooSlow},
                 {MEASURE_CYCLE_RMS, NAN, tooSlow},
                 {MEASURE_PHASE, 1, "--"}};
    for (const auto& c : cases)
        EXPECT_EQ(getMeasurementText(c.kind, c.value, 20, c.units), c.text) << int{c.kind};
}

TEST(MeasurementTexts, NoTwoKindsShareAName) {
    std::set<std::string> names;
    // The walk ends at the first number that is no measurement, so a gap in the numbering would
    // leave the kinds after it unchecked.
    for (int kind = 0; isMeasurement(PowerSettings::MeasureType(kind)); ++kind)
        EXPECT_TRUE(names.insert(getMeasurementName(PowerSettings::MeasureType(kind))).second) << kind;
}

} // namespace
