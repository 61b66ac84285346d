/*
 * Checks Vec2 at the borders of its tolerances, the sign of its angles, and its line and segment
 * predicates. The geometry test feeds one table of point quadruples to all the predicates, so each
 * row also shows which answers exclude one another.
 */
#include "engine/math/Vec2.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

using namespace engine;

constexpr float PI = std::numbers::pi_v<float>;

TEST(Vec2, normalizesWhatHasADirection) {
    EXPECT_TRUE(Vec2(3, 4).getNormalized().equals({0.6f, 0.8f}));
    EXPECT_EQ(Vec2().getNormalized(), Vec2::ZERO);
    // The square of 1e-38 underflows to 0 in a float, so the length counts as zero and the vector
    // stays as it is.
    EXPECT_EQ(Vec2(1e-38f, 0).getNormalized(), Vec2(1e-38f, 0));
}

TEST(Vec2, comparesWithTolerances) {
    // The tolerance is exclusive: a difference of 2^-23 is already too much, while 2^-24 passes.
    EXPECT_FALSE(Vec2(0, 0).equals({0x1p-23f, 0}));
    EXPECT_TRUE(Vec2(0, 0).equals({0, 0x1p-24f}));
    // Here the bound is inclusive and applies to each component: both differ by exactly 1. In the
    // next line y differs by 1.1.
    EXPECT_TRUE(Vec2(1, 1).fuzzyEquals({2, 0}, 1));
    EXPECT_FALSE(Vec2(1, 1).fuzzyEquals({1, 2.1f}, 1));
    const Vec2 notANumber(NAN, 0);
    EXPECT_TRUE(notANumber != notANumber);
}

TEST(Vec2, measuresAnglesAndTurns) {
    // getAngle is signed, positive from x towards y, whereas the static angle() gives the size
    // alone.
    EXPECT_FLOAT_EQ(Vec2(2, 0).getAngle({0, 3}), PI / 2);
    EXPECT_FLOAT_EQ(Vec2(0, 1).getAngle({1, 0}), -PI / 2);
    EXPECT_EQ(Vec2(1, 0).getAngle({1, 1e-8f}), 0);
    EXPECT_FLOAT_EQ(Vec2::angle({0, 1}, {1, 0}), PI / 2);
    EXPECT_FLOAT_EQ(Vec2::angle({1, 0}, {-1, 0}), PI);

    Vec2 turned(3, 1);
    // The offset from the pivot (1, 1) is (2, 0); a quarter turn makes it (0, 2), which ends at
    // (1, 3).
    turned.rotate({1, 1}, PI / 2);
    EXPECT_NEAR(turned.distance({1, 3}), 0, 1e-6f);
}

TEST(Vec2, clampsEachComponent) {
    Vec2 v(-5, 5);
    v.clamp({0, 0}, {1, 9});
    EXPECT_EQ(v, Vec2(0, 5));
    // The lower bound must not exceed the upper one in either component; here x runs from 1 to 0.
    EXPECT_DEATH(v.clamp({1, 0}, {0, 1}), "");
}

TEST(Vec2, tellsHowLinesAndSegmentsMeet) {
    // The line predicates extend AB and CD without end, the segment ones stop at the points. Lines
    // that coincide do not count as parallel, and when A equals B every predicate says no.
    const struct {
        const char* name;
        Vec2 A, B, C, D;
        bool linesCross;
        bool linesParallel;
        bool sameLine;
        bool segmentsCross;
        Vec2 point;
        bool segmentsOverlap;
        Vec2 start, end;
    } cases[] = {
        {"crossing", {0, 0}, {1, 1}, {0, 1}, {1, 0}, true, false, false, true, {0.5f, 0.5f}, false, {}, {}},
        {"touching ends", {0, 0}, {1, 0}, {1, 0}, {1, 1}, true, false, false, true, {1, 0}, false, {}, {}},
        {"crossing further on",
         {0, 0},
         {1, 0},
         {2, 1},
         {2, 2},
         true,
         false,
         false,
         false,
         {2, 0},
         false,
         {},
         {}},
        {"parallel", {0, 0}, {1, 0}, {0, 1}, {1, 1}, false, true, false, false, {}, false, {}, {}},
        {"one line, apart", {0, 0}, {1, 0}, {2, 0}, {3, 0}, false, false, true, false, {}, false, {}, {}},
        {"one line, overlapping",
         {0, 0},
         {2, 2},
         {3, 3},
         {1, 1},
         false,
         false,
         true,
         false,
         {},
         true,
         {1, 1},
         {2, 2}},
        {"one line, inside",
         {0, 0},
         {9, 0},
         {3, 0},
         {4, 0},
         false,
         false,
         true,
         false,
         {},
         true,
         {3, 0},
         {4, 0}},
        {"a point, no line", {0, 0}, {0, 0}, {0, 0}, {1, 0}, false, false, false, false, {}, false, {}, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(Vec2::isLineIntersect(c.A, c.B, c.C, c.D), c.linesCross);
        EXPECT_EQ(Vec2::isLineParallel(c.A, c.B, c.C, c.D), c.linesParallel);
        EXPECT_EQ(Vec2::isLineOverlap(c.A, c.B, c.C, c.D), c.sameLine);
        EXPECT_EQ(Vec2::isSegmentIntersect(c.A, c.B, c.C, c.D), c.segmentsCross);
        // The point belongs to the lines, not the segments: "crossing further on" yields (2, 0),
        // past B. Without a single crossing it is zero.
        EXPECT_EQ(Vec2::getIntersectPoint(c.A, c.B, c.C, c.D), c.point);
        Vec2 start;
        Vec2 end;
        EXPECT_EQ(Vec2::isSegmentOverlap(c.A, c.B, c.C, c.D, &start, &end), c.segmentsOverlap);
        if (c.segmentsOverlap) {
            // The shared part runs from its lower end even when CD is given backwards: (3, 3) to
            // (1, 1) still yields (1, 1) to (2, 2).
            EXPECT_EQ(start, c.start);
            EXPECT_EQ(end, c.end);
        }
    }
}
