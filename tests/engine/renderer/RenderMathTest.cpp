/*
 * Checks rounding up to powers of two, the matrix that adjusts depth, and the matrix for normals.
 */
#include "engine/renderer/RenderMath.h"

#include "engine/math/Mat4.h"
#include "engine/math/Vec3.h"
#include "engine/math/Vec4.h"

#include <gtest/gtest.h>

#include <limits>

using namespace engine;

TEST(RenderMathTest, NextPowerOfTwo) {
    // Zero and negative numbers give 0. The largest int rounds up to 2^31, which needs the
    // unsigned result.
    const struct {
        int x;
        unsigned int power;
    } cases[] = {
        {-5, 0}, {0, 0}, {1, 1}, {3, 4}, {64, 64}, {65, 128}, {std::numeric_limits<int>::max(), 1u << 31}};
    for (const auto& [x, power] : cases)
        EXPECT_EQ(nextPOT(x), power) << x;
}

TEST(RenderMathTest, DepthIsHalvedAndMoved) {
    // With w = 2, depths of -1 and 1 after division become 0 and 1.
    Vec4 nearPoint(0, 0, -2, 2);
    utils::getAdjustMatrix().transformVector(&nearPoint);
    EXPECT_EQ(nearPoint.z, 0);
    Vec4 farPoint(0, 0, 2, 2);
    utils::getAdjustMatrix().transformVector(&farPoint);
    EXPECT_EQ(farPoint.z, 2);
}

TEST(RenderMathTest, NormalsStayUprightOnAStretchedSurface) {
    Mat4 transform;
    Mat4::createTranslation(7, 8, 9, &transform);
    transform.rotateZ(0.3f);
    // The uneven scale matters: moved like points, (1, 1) and (1, -1) become (1, 5) and (1, -5),
    // whose product is -24 and not 0.
    transform.scale(1, 5, 2);
    Vec3 along(1, 1, 0);
    transform.transformVector(&along);
    const std::vector<float> m = utils::getNormalMat3OfMat4(transform);
    // (1, -1, 0) stood upright on (1, 1, 0).
    const Vec3 normal(m[0] - m[3], m[1] - m[4], m[2] - m[5]);
    EXPECT_NEAR(normal.dot(along), 0, 1e-6f);
}
