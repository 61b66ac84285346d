/*
 * Checks that rectangles include their edges, how they meet circles, and how they unite with a
 * rectangle of negative size.
 */
#include "engine/math/Rect.h"

#include <gtest/gtest.h>

using namespace engine;

constexpr Rect SQUARE(0, 0, 10, 10);

TEST(Rect, ownsItsEdges) {
    EXPECT_TRUE(SQUARE.containsPoint({0, 0}));
    EXPECT_TRUE(SQUARE.containsPoint({10, 10}));
    EXPECT_FALSE(SQUARE.containsPoint({10.0001f, 5}));
    EXPECT_TRUE(SQUARE.intersectsRect({10, 0, 5, 5}));
    EXPECT_FALSE(SQUARE.intersectsRect({10.5f, 0, 5, 5}));
    EXPECT_FALSE(SQUARE.intersectsRect({0, -6, 5, 5}));
}

TEST(Rect, meetsCirclesAtEdgesAndCorners) {
    const struct {
        Vec2 centre;
        float radius;
        bool meets;
    } cases[] = {
        {{5, 5}, 1, true},    {{5, 12}, 2.5f, true},  {{5, 12}, 1.5f, false},
        {{15, 15}, 7, false}, {{15, 15}, 7.1f, true},
    };
    // The corner (10, 10) is about 7.07 from (15, 15), so radius 7 misses and 7.1 reaches it. A
    // test against the circle's bounding box would accept both.
    for (const auto& c : cases)
        EXPECT_EQ(SQUARE.intersectsCircle(c.centre, c.radius), c.meets) << c.centre.x << ' ' << c.radius;
}

TEST(Rect, unitesWithAnother) {
    const Rect negative(20, 20, -5, -5);
    EXPECT_TRUE(SQUARE.unionWithRect(negative).equals({0, 0, 20, 20}));
    Rect merged = SQUARE;
    // Unlike unionWithRect, merge takes 20 + -5 = 15 as the far edge.
    merged.merge(negative);
    EXPECT_TRUE(merged.equals({0, 0, 15, 15}));
}

TEST(Size, refusesDivisionByZero) {
    EXPECT_TRUE((Size(4, 6) / 2).equals({2, 3}));
    EXPECT_DEATH((void)(Size(1, 1) / 0), "");
}
