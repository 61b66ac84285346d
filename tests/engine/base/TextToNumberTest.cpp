/*
 * Checks that parsing keeps seven decimals, cutting the rest without rounding, still applies an
 * exponent behind the dropped digits, and gives 0 where no number starts.
 */
#include "engine/base/TextToNumber.h"

#include <gtest/gtest.h>

#include <string>

using namespace engine;

TEST(TextToNumber, readsSevenDecimalsAndTheExponentBehindThem) {
    const struct {
        const char* text;
        double number;
    } cases[] = {
        {nullptr, 0},
        {"", 0},
        {"abc", 0},
        {" -12 apples", -12},
        {"0.123456789", 0.1234567},
        {"0.1234567", 0.1234567},
        {"1.23456789e5", 1.2345678e5},
        {"1.5, 2.123456789", 1.5},
        {"1.", 1},
    };
    for (const auto& c : cases)
        EXPECT_EQ(utils::atof(c.text), c.number) << (c.text ? c.text : "null");
    // Only the first 255 characters are read: 254 blanks and the "1".
    EXPECT_EQ(utils::atof((std::string(254, ' ') + "12").c_str()), 1);
}
