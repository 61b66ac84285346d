#include "analyser/acquisition/PowerMeasurements.h"

#include "analyser/state/AppState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using Settings = PowerSettings;

struct Expected {
    Settings::MeasureType type;
    float value;
};

void expectMeasured(const std::vector<float>& samples, const std::vector<Expected>& expected) {
    PowerMeasureData result;
    setPowerMeasureDataFromData(&result, samples, 0.5f);
    for (const auto& [type, value] : expected)
        EXPECT_THAT(result.values[type], testing::NanSensitiveFloatEq(value)) << int{type};
}

TEST(PowerMeasurements, MeasuresAWave) {
    // Up over two samples, down over one: -40 -40 -40 -20 0 0 0 0 -40 -40 ...
    const float meanPower = AppState::mW2dBm((3 * 1e-4f + 1e-2f + 4) / 8);
    std::vector<float> samples;
    for (int cycle = 0; cycle < 5; ++cycle)
        samples.insert(samples.end(), {-40, -40, -40, -20, 0, 0, 0, 0});
    expectMeasured(samples, {{Settings::MEASURE_MIN, -40},
                             {Settings::MEASURE_MAX, 0},
                             {Settings::MEASURE_PEAK_TO_PEAK, 40},
                             {Settings::MEASURE_MEAN, -17.5f},
                             {Settings::MEASURE_RMS, meanPower},
                             {Settings::MEASURE_PERIOD, 4},
                             {Settings::MEASURE_FREQUENCY, 0.25f},
                             {Settings::MEASURE_CYCLE_MEAN, -17.5f},
                             {Settings::MEASURE_CYCLE_RMS, meanPower},
                             {Settings::MEASURE_RISE_TIME, 0.5f},
                             {Settings::MEASURE_FALL_TIME, 0.5f},
                             {Settings::MEASURE_POS_DUTY_CYCLE, 50},
                             {Settings::MEASURE_NEG_DUTY_CYCLE, 50},
                             {Settings::MEASURE_POS_PULSE_WIDTH, 2},
                             {Settings::MEASURE_NEG_PULSE_WIDTH, 2},
                             {Settings::MEASURE_BURST_WIDTH, NAN}});
}

TEST(PowerMeasurements, LeavesOutWhatASteadySignalLacks) {
    expectMeasured({-30, -30, -30}, {{Settings::MEASURE_MIN, -30},
                                     {Settings::MEASURE_MEAN, -30},
                                     {Settings::MEASURE_RMS, -30},
                                     {Settings::MEASURE_PEAK_TO_PEAK, 0},
                                     {Settings::MEASURE_PERIOD, NAN},
                                     {Settings::MEASURE_FREQUENCY, NAN},
                                     {Settings::MEASURE_CYCLE_RMS, NAN},
                                     {Settings::MEASURE_RISE_TIME, NAN},
                                     {Settings::MEASURE_FALL_TIME, NAN},
                                     {Settings::MEASURE_POS_DUTY_CYCLE, NAN},
                                     {Settings::MEASURE_NEG_PULSE_WIDTH, NAN}});
    // One step down shows its edge and nothing of a cycle.
    expectMeasured({0, 0, -40, -40}, {{Settings::MEASURE_FALL_TIME, 0.5f},
                                      {Settings::MEASURE_RISE_TIME, NAN},
                                      {Settings::MEASURE_PERIOD, NAN},
                                      {Settings::MEASURE_POS_DUTY_CYCLE, NAN}});
}

TEST(PowerMeasurements, NeedsSamplesAndTime) {
    PowerMeasureData result;
    result.values[Settings::MEASURE_MAX] = 7;
    setPowerMeasureDataFromData(&result, {}, 1);
    setPowerMeasureDataFromData(&result, {1, 2}, 0);
    setPowerMeasureDataFromData(&result, {1, 2}, NAN);
    EXPECT_EQ(result.values[Settings::MEASURE_MAX], 7);
}

} // namespace
