/*
 * Checks 2D affine transforms: the order in which they combine, their inverse, and their agreement
 * with Mat4. Points, sizes and rectangles are sent through them and compared with results worked
 * out by hand.
 */
#include "engine/math/AffineTransform.h"

#include "engine/math/Mat4.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace engine;

TEST(AffineTransform, concatenatesFromLeftToRight) {
    const AffineTransform move{1, 0, 0, 1, 5, 0};
    const AffineTransform grow{2, 0, 0, 2, 0, 0};
    // The left operand acts first: (1 + 5) * 2 = 12. Swapped, it is 1 * 2 + 5 = 7.
    EXPECT_EQ(PointApplyAffineTransform({1, 0}, AffineTransformConcat(move, grow)), Vec2(12, 0));
    EXPECT_EQ(PointApplyAffineTransform({1, 0}, AffineTransformConcat(grow, move)), Vec2(7, 0));
}

TEST(AffineTransform, composesInTheLocalFrameAndInverts) {
    AffineTransform t = AffineTransformTranslate(AffineTransformIdentity, 10, 20);
    t = AffineTransformRotate(t, std::numbers::pi_v<float> / 2);
    // The step added last acts first: (1, 1) is scaled to (2, 3), turned to (-3, 2) and moved to
    // (7, 22).
    t = AffineTransformScale(t, 2, 3);
    const Vec2 there = PointApplyAffineTransform({1, 1}, t);
    EXPECT_LT(there.distance({7, 22}), 1e-5f);
    EXPECT_LT(PointApplyAffineTransform(there, AffineTransformInvert(t)).distance({1, 1}), 1e-5f);
    // A size ignores the translation and may turn negative.
    EXPECT_LT(Vec2(SizeApplyAffineTransform({1, 1}, t)).distance({-3, 2}), 1e-5f);
}

TEST(AffineTransform, agreesWithMatrices) {
    const AffineTransform t{1, 2, -3, 4, 5, 6};
    Mat4 m;
    CGAffineToGL(t, m.m);
    AffineTransform back;
    GLToCGAffine(m.m, &back);
    EXPECT_TRUE(AffineTransformEqualToTransform(back, t));

    EXPECT_EQ(PointApplyTransform({7, 8}, m), PointApplyAffineTransform({7, 8}, t));
    const Rect bounds = RectApplyAffineTransform({0, 0, 10, 100}, t);
    // The box encloses all four transformed corners: x = x - 3y + 5 runs from -295 to 15, and y =
    // 2x + 4y + 6 from 6 to 426.
    EXPECT_TRUE(bounds.equals({-295, 6, 310, 420}));
    EXPECT_TRUE(RectApplyTransform({0, 0, 10, 100}, m).equals(bounds));
}
