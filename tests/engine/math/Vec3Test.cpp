/*
 * Checks Vec3 products that overwrite an operand, smoothing, and colours.
 */
#include "engine/math/Vec3.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace engine;

TEST(Vec3, crossesInPlace) {
    Vec3 v = Vec3::UNIT_X;
    v.cross(Vec3::UNIT_Y);
    EXPECT_EQ(v, Vec3::UNIT_Z);
    // The result overwrites the second operand while it is still being read.
    Vec3::cross(Vec3::UNIT_X, v, &v);
    EXPECT_EQ(v, -Vec3::UNIT_Y);
    EXPECT_FLOAT_EQ(Vec3::angle({2, 0, 0}, {0, 0, 3}), std::numbers::pi_v<float> / 2);
}

TEST(Vec3, smoothsTowardsATarget) {
    Vec3 v(0, 0, 4);
    v.smooth({8, 0, 4}, 0, 1);
    EXPECT_EQ(v, Vec3(0, 0, 4));
    // It covers 1 / (1 + 3) of the distance 8, hence 2; a response time of 0 jumps to the target.
    v.smooth({8, 0, 4}, 1, 3);
    EXPECT_EQ(v, Vec3(2, 0, 4));
    v.smooth({8, 0, 4}, 1, 0);
    EXPECT_EQ(v, Vec3(8, 0, 4));
}

TEST(Vec3, readsColours) {
    EXPECT_EQ(Vec3::fromColor(0xFF8000), Vec3(1, 128 / 255.0f, 0));
}
