/*
 * Checks the conversion between a number and the rows of its wheels for sign, whole part,
 * hundredths and unit. It also checks the picker built on it, which must not round a value that
 * the user leaves alone.
 */
#include "analyser/menus/rows/NumberWheels.h"

#include <gtest/gtest.h>

#include <cmath>
#include <utility>

TEST(NumberWheels, ShowTheNearestHundredthThatTheyHave) {
    // 9.996 rounds up into the whole part and becomes 10.00. What is too large stops at 99.99, and
    // NaN lands there too, with a plus.
    const std::pair<float, Picker::Rows> cases[] = {{12.34f, {1, 12, 34, 0}},  {-3.5f, {0, 3, 50, 0}},
                                                    {-30.56f, {0, 30, 56, 0}}, {0.004f, {1, 0, 0, 0}},
                                                    {9.996f, {1, 10, 0, 0}},   {100.0f, {1, 99, 99, 0}},
                                                    {NAN, {1, 99, 99, 0}},     {-INFINITY, {0, 99, 99, 0}}};
    for (const auto& [number, rows] : cases)
        EXPECT_EQ(NumberWheels::getRows(number), rows) << number;
}

TEST(NumberWheels, EveryNumberThatTheyOfferComesBackToItsRows) {
    // Odd counts get a plus and even ones a minus: 307 stands for +3.07. Zero is left out because
    // a minus before it does not come back.
    for (unsigned hundredths = 1; hundredths < 10000; ++hundredths) {
        const Picker::Rows rows{hundredths % 2, hundredths / 100, hundredths % 100, 0};
        ASSERT_EQ(NumberWheels::getRows(NumberWheels::getNumber(rows)), rows);
    }
    EXPECT_EQ(NumberWheels::getNumber({0, 3, 7, 0}), -3.07f);
    // Rows left out at the end count as zero.
    EXPECT_EQ(NumberWheels::getNumber({1, 3}), 3.0f);
    EXPECT_FALSE(std::signbit(NumberWheels::getNumber({0, 0, 0, 0})));
}

TEST(NumberWheels, LeftAloneTheyDoNotRoundTheSetting) {
    const NumberWheels wheels{{"-", "+"},
                              "",
                              {"dB"},
                              [](float value) { return NumberWheels::getRows(value); },
                              NumberWheels::getNumber};
    float stored = 0;
    const Picker picker = wheels.makePicker(1.2345f, [&](float value) { stored = value; });

    // The preset shows 1.23, but committing it unchanged stores the full 1.2345. Only other rows,
    // such as those for 1.24, are turned into a number.
    picker.commit(picker.preset);
    EXPECT_EQ(stored, 1.2345f);
    picker.commit({1, 1, 24, 0});
    EXPECT_EQ(stored, 1.24f);
}
