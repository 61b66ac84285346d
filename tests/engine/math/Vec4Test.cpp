/*
 * Checks RGBA colours and normalizing, zero included.
 */
#include "engine/math/Vec4.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Vec4, readsColours) {
    EXPECT_EQ(Vec4::fromColor(0xFF000000).dot({1, 10, 100, 1000}), 1);
    // Each weight marks a channel: blue and alpha give 100 + 1000.
    EXPECT_EQ(Vec4::fromColor(0x0000FFFF).dot({1, 10, 100, 1000}), 1100);
}

TEST(Vec4, leavesAZeroVectorWhenNormalizing) {
    EXPECT_TRUE(Vec4().getNormalized().isZero());
    EXPECT_FLOAT_EQ(Vec4(1, -2, 3, 4).getNormalized().length(), 1);
}
