/*
 * Checks conversion and comparison between the byte and float colours, including values that
 * cannot be represented exactly.
 */
#include "engine/math/Color.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Color, floatsAreCutToBytes) {
    EXPECT_EQ(Color4B(Color4F::ORANGE), Color4B(255, 127, 0, 255));
    // Floats are neither rounded nor clamped: 1.5 * 255 = 382 wraps to 126, -25 wraps to 231, and
    // 254.7 is cut to 254.
    EXPECT_EQ(Color3B(Color4F(1.5f, -0.1f, 0.999f, 1)), Color3B(126, 231, 254));
    for (int i = 0; i < 256; ++i) {
        const auto byte = static_cast<std::uint8_t>(i);
        const Color4B color(byte, 0, byte, byte);
        EXPECT_EQ(Color4B(Color4F(color)), color);
    }
}

TEST(Color, comparesBetweenKinds) {
    EXPECT_TRUE(Color3B::WHITE == Color4F::WHITE);
    // A colour without alpha counts as opaque.
    EXPECT_TRUE(Color3B::WHITE != Color4F(1, 1, 1, 0.5f));
    EXPECT_TRUE(Color4B(10, 20, 30, 255) == Color3B(10, 20, 30));
    EXPECT_TRUE(Color3B(10, 20, 30) != Color4B(10, 20, 30, 254));

    const Color4F half(0.5f, 0.5f, 0.5f, 1);
    // In bytes 0.5 is cut to 127 and matches; as a float, 127 / 255 is about 0.498 and does not.
    // The order of the operands decides which comparison is made.
    EXPECT_TRUE(half != Color4B(127, 127, 127, 255));
    EXPECT_TRUE(Color4B(127, 127, 127, 255) == half);
    EXPECT_TRUE(half == Color3B(127, 127, 127));
    EXPECT_TRUE(Color3B(127, 127, 127) != half);
}
