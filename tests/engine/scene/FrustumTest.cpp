/*
 * Checks the geometry behind culling: on which side of a plane a point lies, and whether a box is
 * outside the view. The identity matrix makes the view a cube from -1 to 1, so the limits can be
 * worked out by hand.
 */
#include "engine/scene/Frustum.h"

#include "engine/math/AABB.h"
#include "engine/math/Mat4.h"
#include "engine/math/OBB.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Plane, tellsSidesAndDistances) {
    // Three ways to give the plane z = 2. The normals of length 2 must be brought to length 1, and
    // the distance 4 with them, to 2.
    const Plane planes[] = {{{0, 0, 2}, {1, 0, 2}, {0, 1, 2}}, {{0, 0, 2}, 4.0f}, {{0, 0, 2}, {1, 1, 2}}};
    for (const Plane& plane : planes) {
        EXPECT_EQ(plane.getNormal(), Vec3::UNIT_Z);
        EXPECT_EQ(plane.dist2Plane({0, 0, 7}), 5);
        EXPECT_EQ(plane.getSide({0, 0, 7}), PlaneSide::IN_FRONT);
        EXPECT_EQ(plane.getSide({3, 4, 2}), PlaneSide::ON_PLANE);
        EXPECT_EQ(plane.getSide({0, 0, 1}), PlaneSide::BEHIND);
    }
}

TEST(Frustum, cullsBoxesOutsideTheView) {
    Frustum frustum;
    const AABB far{{2, 2, 2}, {3, 3, 3}};
    // Until it is initialised, a frustum culls nothing.
    EXPECT_FALSE(frustum.isOutOfFrustum(far));
    frustum.initFrustum(Mat4::IDENTITY); // sees the cube from -1 to 1

    EXPECT_TRUE(frustum.isOutOfFrustum(far));
    // Reaches far out, but its corner at 0.5 is inside the view.
    EXPECT_FALSE(frustum.isOutOfFrustum(AABB{{0.5f, 0.5f, 0.5f}, {3, 3, 3}}));
    for (const Vec3& side : {Vec3(1, 0, 0), Vec3(0, 1, 0), Vec3(0, 0, 1)}) {
        for (const float sign : {1.0f, -1.0f}) {
            // The box reaches 1 from its centre. At distance 2 it starts exactly at the face of
            // the view, which still counts as visible.
            const auto boxAt = [&](float distance) {
                const Vec3 centre = side * (sign * distance);
                return AABB{centre - Vec3::ONE, centre + Vec3::ONE};
            };
            EXPECT_FALSE(frustum.isOutOfFrustum(boxAt(2))); // touches
            EXPECT_TRUE(frustum.isOutOfFrustum(boxAt(2.01f)));

            // Turned about z, the box reaches 0.6 + 0.8 = 1.4 along x and y but 1 along z. It
            // leaves the view beyond 2.4 or 2, so 1.9 and 2.5 fit all directions.
            const auto turnedBoxAt = [&](float distance) {
                return OBB{
                    side * (sign * distance), {0.6f, 0.8f, 0}, {-0.8f, 0.6f, 0}, Vec3::UNIT_Z, Vec3::ONE};
            };
            EXPECT_FALSE(frustum.isOutOfFrustum(turnedBoxAt(1.9f)));
            EXPECT_TRUE(frustum.isOutOfFrustum(turnedBoxAt(2.5f)));
        }
    }
}
