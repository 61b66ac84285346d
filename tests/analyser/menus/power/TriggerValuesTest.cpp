/*
 * Checks how trigger times and levels are spread over the picker's wheels and put together again.
 * A set of rows holds sign, whole number, hundredths and unit, and levels are stored in dBm even
 * when the wheels show watts.
 */
#include "analyser/menus/power/TriggerValues.h"

#include "analyser/state/LevelTexts.h"

#include <gtest/gtest.h>

#include <utility>

TEST(TriggerValues, ATimeTakesTheSmallestUnitThatHoldsIt) {
    // The units are ns, μs, ms and s. 99.99 ns still fit the first, but 100 ns become 0.10 μs; 150
    // s are held at 99.99 s.
    const std::pair<float, Picker::Rows> cases[] = {
        {0.0f, {1, 0, 0, 0}},    {9e-12f, {1, 0, 0, 0}}, {99.99e-9f, {1, 99, 99, 0}}, {1e-7f, {1, 0, 10, 1}},
        {-0.005f, {0, 5, 0, 2}}, {0.1f, {1, 0, 10, 3}},  {150.0f, {1, 99, 99, 3}}};
    for (const auto& [seconds, rows] : cases)
        EXPECT_EQ(getTimeWheels().toRows(seconds), rows) << seconds;
    EXPECT_FLOAT_EQ(getTimeWheels().toValue({1, 12, 50, 0}), 12.5e-9f);
    EXPECT_FLOAT_EQ(getTimeWheels().toValue({0, 1, 0, 1}), -1e-6f);
}

TEST(TriggerValues, ALevelInWattsIsStoredInDbm) {
    const NumberWheels& wheels = getLevelWheels(CommonSettings::UNITS_WATT);
    EXPECT_EQ(getLevelText(0, CommonSettings::UNITS_WATT), "1.00 mW");
    // The units are nW, μW, mW and W, and the sign has just row 0. 0 dBm are 1 mW, 30 dBm are 1 W,
    // and -53 dBm are 5.01 nW.
    EXPECT_EQ(wheels.toRows(0), (Picker::Rows{0, 1, 0, 2}));
    EXPECT_EQ(wheels.toRows(30), (Picker::Rows{0, 1, 0, 3}));
    EXPECT_EQ(wheels.toRows(-53), (Picker::Rows{0, 5, 1, 0}));
    EXPECT_NEAR(wheels.toValue({0, 2, 50, 3}), 33.98f, 0.005f);
}

TEST(TriggerValues, NoWattsAtAllKeepTheLevel) {
    float level = 0;
    // Zero watts have no finite level in dBm, so the picker hands back the -7 that it was opened
    // with.
    getLevelWheels(CommonSettings::UNITS_WATT)
        .makePicker(-7, [&](float dBm) { level = dBm; })
        .commit({0, 0, 0, 1});
    EXPECT_EQ(level, -7);
}
