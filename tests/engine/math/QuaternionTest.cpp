/*
 * Builds quaternions from known axes and angles and compares what comes back from matrices,
 * products, inverses and interpolation with values worked out by hand. Comparison is by component,
 * so q and -q count as different unless a test allows for the sign. Degenerate input, such as a
 * zero matrix or a tiny quaternion, has a defined result too.
 */
#include "engine/math/Quaternion.h"

#include "engine/math/Mat4.h"
#include "engine/math/Vec3.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace engine;

namespace {

constexpr float PI = std::numbers::pi_v<float>;

void expectNear(const Quaternion& a, const Quaternion& b, float tolerance = 1e-5f) {
    EXPECT_NEAR(a.x, b.x, tolerance);
    EXPECT_NEAR(a.y, b.y, tolerance);
    EXPECT_NEAR(a.z, b.z, tolerance);
    EXPECT_NEAR(a.w, b.w, tolerance);
}

} // namespace

TEST(Quaternion, comesBackFromMatricesAndAxes) {
    // Half turns leave w near 0, and each axis has a formula of its own then.
    for (const Vec3& axis : {Vec3(1, 0.1f, 0.2f), Vec3(0.2f, 1, 0.1f), Vec3(0.1f, 0.2f, 1)}) {
        for (const float angle : {0.5f, 3.0f, PI}) {
            const Quaternion q(axis, angle);
            Mat4 m;
            Mat4::createRotation(q, &m);
            expectNear(Quaternion(m), q, 1e-4f);

            Vec3 foundAxis;
            EXPECT_NEAR(q.toAxisAngle(&foundAxis), angle, 1e-5f);
            // The axes above are not of unit length, so the axis that comes back is compared with
            // the normalized one.
            EXPECT_LT(foundAxis.distance(axis.getNormalized()), 1e-5f);
        }
    }
    // A zero matrix holds no rotation to extract, and identity is the agreed answer.
    EXPECT_TRUE(Quaternion(Mat4::ZERO).isIdentity());
}

TEST(Quaternion, multipliesInPlace) {
    Quaternion q(Vec3::UNIT_Z, PI / 2);
    // Source and destination are the same object here. Two quarter turns about z make the half
    // turn (0, 0, 1, 0).
    q.multiply(q);
    expectNear(q, {0, 0, 1, 0});
    const Quaternion x(Vec3::UNIT_X, PI / 2);
    Quaternion product;
    // The right factor acts first: q takes (0, 1, 0) to (0, -1, 0), then x takes that to (0, 0,
    // -1). The other order would end at (0, 0, 1).
    Quaternion::multiply(x, q, &product);
    Mat4 both;
    Mat4::createRotation(product, &both);
    Vec3 v(0, 1, 0);
    both.transformVector(&v);
    EXPECT_LT(v.distance({0, 0, -1}), 1e-5f);
}

TEST(Quaternion, invertsAndNormalizesUnlessNearlyZero) {
    Quaternion q(1, 2, -3, 4);
    Quaternion product;
    // The squared length is 30, so conjugating alone would not give identity; the inverse has to
    // divide by it.
    Quaternion::multiply(q, q.getInversed(), &product);
    expectNear(product, Quaternion::identity());
    expectNear(Quaternion(0, 0, 0, 2).getNormalized(), Quaternion::identity());

    Quaternion tiny(0, 0, 0, 1e-7f);
    // Below the tolerance, inverse() reports failure and normalize() leaves the value as it was.
    EXPECT_FALSE(tiny.inverse());
    tiny.normalize();
    EXPECT_EQ(tiny, Quaternion(0, 0, 0, 1e-7f));
}

TEST(Quaternion, interpolatesAlongTheArc) {
    const Quaternion start;
    for (const float angle : {0.3f, 1.5f, 3.0f}) {
        const Quaternion end(Vec3::UNIT_Y, angle);
        for (const float t : {0.0f, 0.2f, 0.5f, 0.9f, 1.0f}) {
            const Quaternion expected(Vec3::UNIT_Y, angle * t);
            Quaternion q;
            Quaternion::slerp(start, end, t, &q);
            expectNear(q, expected, 1e-4f);
            Quaternion::slerpForSquad(start, end, t, &q);
            expectNear(q, expected);
            // The opposite quaternion is the same rotation.
            Quaternion::slerp(start, {-end.x, -end.y, -end.z, -end.w}, t, &q);
            // Either sign may come back, hence the absolute value; expected.w is positive because
            // half of each angle stays below a quarter turn.
            EXPECT_NEAR(std::abs(q.w), expected.w, 1e-4f);
        }
    }
    Quaternion q;
    Quaternion::lerp(start, {0, 0, 1, 0}, 0.5f, &q);
    // lerp does not normalize: the result has a length of about 0.71.
    EXPECT_EQ(q, Quaternion(0, 0, 0.5f, 0.5f));
}

TEST(Quaternion, squadPassesThroughItsEnds) {
    const Quaternion a(Vec3::UNIT_X, 0.4f);
    const Quaternion b(Vec3::UNIT_Y, 1);
    const Quaternion bend(Vec3::UNIT_Z, 2);
    Quaternion q;
    Quaternion::squad(a, b, bend, Quaternion(), 0, &q);
    expectNear(q, a);
    Quaternion::squad(a, b, bend, Quaternion(), 1, &q);
    expectNear(q, b);
    // With equal ends and equal bends the inner steps give a and bend, and the outer one mixes
    // them by 2t(1 - t), which is 0.5 here.
    Quaternion::squad(a, a, bend, bend, 0.5f, &q);
    Quaternion half;
    Quaternion::slerpForSquad(a, bend, 0.5f, &half);
    expectNear(q, half);
}
