/*
 * Checks that a level always maps to a step from 0 to 255, even when thresholds coincide, are
 * reversed or are not numbers.
 */
#include "analyser/views/waterfall/WaterfallPalette.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

TEST(WaterfallPalette, KeepsEveryLevelInsideTheColourMap) {
    // Between -85 and -34, the level -60 gives 25 / 51 * 255 = 125. In the last case the
    // thresholds almost touch, which makes the scale huge, yet the low one must still give 0.
    const struct {
        float low, high, level;
        unsigned step;
    } cases[] = {{-85, -34, -90, 0},
                 {-85, -34, -85, 0},
                 {-85, -34, -60, 125},
                 {-85, -34, -34, 255},
                 {-85, -34, NAN, 0},
                 {-85, -34, INFINITY, 255},
                 {-50, -50, -50, 255},
                 {-50, -60, -55, 0},
                 {-50, NAN, -40, 255},
                 {NAN, -30, -40, 0},
                 {-80.00002f, -80, -80.00002f, 0}};
    for (const auto& [low, high, level, step] : cases) {
        const WaterfallPalette palette{SpectrumSettings::COLOR_FIRE, low, high};
        EXPECT_EQ(palette.getStep(level), step) << level << " between " << low << " and " << high;
    }
}

} // namespace
