/*
 * Checks the 4 x 4 matrix: its storage, the order of multiplication, its factory functions,
 * inversion and decomposition. Small helpers send a point through a matrix and compare within a
 * tolerance, since rotations are rarely exact in floats. Most tests therefore describe what a
 * matrix does to chosen points, and look at its raw elements only where layout or exact values
 * matter.
 */
#include "engine/math/Mat4.h"

#include "engine/math/Quaternion.h"
#include "engine/math/Vec4.h"

#include <gmock/gmock.h>

#include <cstdint>
#include <numbers>
#include <vector>

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

namespace {

constexpr float PI = std::numbers::pi_v<float>;

Vec3 apply(const Mat4& m, const Vec3& point) {
    Vec3 result;
    m.transformPoint(point, &result);
    return result;
}

/// Where a projection puts an eye-space point, after the division by w.
Vec3 project(const Mat4& projection, const Vec3& point) {
    // With w = 1 the point takes part in translation. The projection changes w, so dividing by it
    // gives the final position.
    Vec4 v(point.x, point.y, point.z, 1);
    projection.transformVector(&v);
    return Vec3(v.x, v.y, v.z) / v.w;
}

// A mismatch is recorded without ending the calling test, so later checks still run.
void expectNear(const Vec3& actual, const Vec3& expected) {
    EXPECT_LT(actual.distance(expected), 1e-5f)
        << actual.x << ' ' << actual.y << ' ' << actual.z << " is not " << expected.x << ' ' << expected.y
        << ' ' << expected.z;
}

// Points are scaled first, then rotated, then moved. The three scales differ, so a swapped axis is
// noticed.
Mat4 placed() {
    Mat4 m;
    m.translate(1, 2, 3);
    m.rotate({1, 1, 0}, 0.7f);
    m.scale(2, 3, 4);
    return m;
}

} // namespace

TEST(Mat4, storesColumnsAndTakesRows) {
    const Mat4 m(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16);
    // The arguments are read row by row but stored column by column: 2, from the first row and
    // second column, lands at index 4. The array constructor keeps the stored order.
    EXPECT_THAT(m.m, ElementsAre(1, 5, 9, 13, 2, 6, 10, 14, 3, 7, 11, 15, 4, 8, 12, 16));
    EXPECT_THAT(Mat4(m.m).m, testing::ElementsAreArray(m.m));
}

TEST(Mat4, keepsItsAlignmentInContainers) {
    // The single chars would push the members that follow off a 16-byte boundary if the types did
    // not demand it themselves.
    struct Record {
        char small;
        Mat4 matrix;
        char another;
        Vec4 vector;
    };
    // Several lengths give allocations of different sizes, so one that happens to be aligned is
    // not enough to pass.
    for (std::size_t size = 1; size < 20; ++size) {
        const std::vector<Record> records(size);
        EXPECT_EQ(reinterpret_cast<std::uintptr_t>(&records.back().matrix) % 16, 0u);
        EXPECT_EQ(reinterpret_cast<std::uintptr_t>(&records.back().vector) % 16, 0u);
    }
}

TEST(Mat4, appliesTheRightOperandFirst) {
    Mat4 moveAndTurn;
    moveAndTurn.translate(10, 0, 0);
    moveAndTurn.rotateZ(PI / 2);
    // The point is turned to (0, 1, 0) first and moved afterwards. Below, the move comes first:
    // (11, 0, 0) turns into (0, 11, 0).
    expectNear(apply(moveAndTurn, {1, 0, 0}), {10, 1, 0});

    Mat4 move;
    Mat4 turn;
    Mat4::createTranslation(10, 0, 0, &move);
    Mat4::createRotationZ(PI / 2, &turn);
    expectNear(apply(turn * move, {1, 0, 0}), {0, 11, 0});

    Vec3 direction(4, 5, 6);
    // A direction has w = 0, so translation leaves it alone.
    move.transformVector(&direction);
    EXPECT_EQ(direction, Vec3(4, 5, 6));
}

TEST(Mat4, turnsCounterClockwiseAboutEachAxis) {
    const struct {
        void (*create)(float, Mat4*);
        Vec3 axis, from, to;
    } cases[] = {
        {Mat4::createRotationX, Vec3::UNIT_X, Vec3::UNIT_Y, Vec3::UNIT_Z},
        {Mat4::createRotationY, Vec3::UNIT_Y, Vec3::UNIT_Z, Vec3::UNIT_X},
        {Mat4::createRotationZ, Vec3::UNIT_Z, Vec3::UNIT_X, Vec3::UNIT_Y},
    };
    for (const auto& c : cases) {
        Mat4 m;
        c.create(PI / 2, &m);
        expectNear(apply(m, c.from), c.to);
        // The axis is three times too long, so the function has to normalise it.
        Mat4::createRotation(c.axis * 3, PI / 2, &m);
        expectNear(apply(m, c.from), c.to);
        Mat4::createRotation(Quaternion(c.axis, PI / 2), &m);
        expectNear(apply(m, c.from), c.to);
    }
}

TEST(Mat4, invertsWhatIsNotSingular) {
    Mat4 general(2, -1, 0.5f, 3, 7, 4, -6, 1, 0, 8, 2, -2, 5, -3, 9, 0.25f);
    EXPECT_THAT((general * general.getInversed()).m, Pointwise(FloatNear(1e-5f), Mat4::IDENTITY.m));

    Mat4 flat;
    Mat4::createScale(1, 0, 1, &flat);
    // A singular matrix is reported by the return value and keeps its elements.
    EXPECT_FALSE(flat.inverse());
    EXPECT_THAT(flat.m, ElementsAre(1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1));
}

TEST(Mat4, recognisesTheIdentityByItsBytes) {
    Mat4 m;
    EXPECT_TRUE(m.isIdentity());
    // -0.0f equals 0.0f as a number but has another sign bit, so only a comparison of bytes tells
    // them apart.
    m.m[1] = -0.0f;
    EXPECT_FALSE(m.isIdentity());
    m.setIdentity();
    // One negation turns every zero into -0.0f; the second brings back the exact bytes.
    m.negate();
    m.negate();
    EXPECT_TRUE(m.isIdentity());
}

TEST(Mat4, projectsDepthFromZeroToOne) {
    Mat4 m;
    Mat4::createPerspective(60, 1.5f, 10, 1000, &m);
    expectNear(project(m, {0, 0, -10}), {0, 0, 0});
    // Half of 60 degrees has the tangent 1 / sqrt(3), so at distance 1000 the view reaches 577.35
    // upwards, and 1.5 times that sideways.
    const float halfHeight = 1000 / std::numbers::sqrt3_v<float>;
    expectNear(project(m, {halfHeight * 1.5f, halfHeight, -1000}), {1, 1, 1});

    Mat4::createOrthographicOffCenter(0, 800, 0, 600, -1024, 1024, &m);
    // The view looks along negative z, so z = 1024 is the near plane. Depth is (1024 - z) / 2048,
    // which gives 0.5 at z = 0.
    expectNear(project(m, {0, 0, 1024}), {-1, -1, 0});
    expectNear(project(m, {800, 600, -1024}), {1, 1, 1});
    expectNear(project(m, {400, 300, 0}), {0, 0, 0.5f});

    // Half of these angles has a tangent of zero or none at all. The output must then stay as it
    // was.
    for (const float impossible : {0.0f, 180.0f, 360.0f}) {
        Mat4 untouched;
        Mat4::createPerspective(impossible, 1, 1, 2, &untouched);
        EXPECT_TRUE(untouched.isIdentity());
    }
}

TEST(Mat4, looksAtATarget) {
    Mat4 m;
    Mat4::createLookAt({5, 2, 3}, {5, 2, -7}, {0, 9, 0}, &m);
    // The eye becomes the origin and the target lies 10 ahead on negative z. The up vector need
    // not have length 1.
    expectNear(apply(m, {5, 2, 3}), {0, 0, 0});
    expectNear(apply(m, {5, 2, -7}), {0, 0, -10});
    expectNear(apply(m, {6, 4, 3}), {1, 2, 0});
}

TEST(Mat4, turnsBillboardsTowardsTheCamera) {
    Mat4 m;
    Mat4::createBillboard({1, 2, 3}, {11, 2, 3}, Vec3::UNIT_Y, &m);
    EXPECT_THAT(m.m, Pointwise(FloatNear(1e-6f), {0.f, 0.f, 1.f, 1.f, 0.f, 1.f, 0.f, 2.f, -1.f, 0.f, 0.f, 3.f,
                                                  0.f, 0.f, 0.f, 1.f}));
    // With object and camera in one place there is no direction to face, and the earlier result in
    // m is replaced by the identity.
    Mat4::createBillboard({}, {}, Vec3::UNIT_Y, &m);
    EXPECT_TRUE(m.isIdentity());
}

TEST(Mat4, splitsIntoScaleRotationAndTranslation) {
    Vec3 scale;
    Quaternion rotation;
    Vec3 translation;
    ASSERT_TRUE(placed().decompose(&scale, &rotation, &translation));
    expectNear(scale, {2, 3, 4});
    expectNear(translation, {1, 2, 3});
    Mat4 again;
    // The parts must be applied in the same order as in placed() to give the same matrix.
    again.translate(translation);
    again.rotate(rotation);
    again.scale(scale);
    EXPECT_THAT(again.m, Pointwise(FloatNear(1e-5f), placed().m));

    Mat4 mirror;
    Mat4::createScale(-1, 1, 1, &mirror);
    mirror.getScale(&scale);
    // A mirroring matrix cannot be a pure rotation, so one scale must be negative. It is always z
    // that carries the sign, whichever axis was mirrored.
    EXPECT_EQ(scale, Vec3(1, 1, -1));

    Mat4 flat;
    Mat4::createScale(0, 1, 1, &flat);
    // No rotation can be recovered from a zero scale, so the call fails, yet the scale is still
    // filled in. Parts that are not wanted may be null.
    EXPECT_FALSE(flat.decompose(&scale, &rotation, nullptr));
    EXPECT_EQ(scale, Vec3(0, 1, 1));
}

TEST(Mat4, givesItsAxes) {
    Mat4 m;
    Mat4::createRotationY(PI / 2, &m);
    Vec3 v;
    m.getForwardVector(&v);
    // Forward is negative z. The quarter turn about y takes z to x, so forward ends up at negative
    // x, and right at negative z.
    expectNear(v, {-1, 0, 0});
    m.getRightVector(&v);
    expectNear(v, {0, 0, -1});
    m.getDownVector(&v);
    expectNear(v, {0, -1, 0});
}
