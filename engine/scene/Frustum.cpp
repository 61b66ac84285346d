/*
 * Takes six planes from a view-projection matrix and tests boxes against them. For each plane a
 * box supplies its corner that lies farthest back against the outward normal; if even that one is
 * in front, the whole box is outside.
 */
#include "engine/scene/Frustum.h"

#include "engine/math/AABB.h"
#include "engine/math/Mat4.h"
#include "engine/math/OBB.h"
#include "engine/scene/Camera.h"

#include <algorithm>

namespace engine {

bool Frustum::initFrustum(const Camera* camera) {
    return initFrustum(camera->getViewProjectionMatrix());
}

bool Frustum::initFrustum(const Mat4& viewProjection) {
    _initialized = true;
    Plane* plane = _planes;
    for (int row = 0; row < 3; ++row) {
        for (const float sign : {1.0f, -1.0f}) {
            // A visible point has x, y and z between -w and w. Row 0 with sign 1 gives w + x >= 0,
            // the left plane; negating the normal makes it face outwards.
            const auto element = [&](int column) {
                return viewProjection.m[4 * column + 3] + sign * viewProjection.m[4 * column + row];
            };
            plane++->initPlane(-Vec3(element(0), element(1), element(2)), element(3));
        }
    }
    return true;
}

template <class NearestCorner>
bool Frustum::isOutOfAnyPlane(NearestCorner nearestCorner) const {
    // With a count of 0, any_of returns false, so nothing is culled. Near and far come last, so 4
    // leaves them out.
    const int count = !_initialized ? 0 : _clipNearFar ? 6 : 4;
    return std::any_of(_planes, _planes + count, [&](const Plane& plane) {
        return plane.getSide(nearestCorner(plane.getNormal())) == PlaneSide::IN_FRONT;
    });
}

bool Frustum::isOutOfFrustum(const AABB& aabb) const {
    return isOutOfAnyPlane([&](const Vec3& normal) {
        return Vec3(normal.x < 0 ? aabb._max.x : aabb._min.x, normal.y < 0 ? aabb._max.y : aabb._min.y,
                    normal.z < 0 ? aabb._max.z : aabb._min.z);
    });
}

bool Frustum::isOutOfFrustum(const OBB& obb) const {
    const Vec3 edges[] = {obb._xAxis * obb._extents.x, obb._yAxis * obb._extents.y,
                          obb._zAxis * obb._extents.z};
    return isOutOfAnyPlane([&](const Vec3& normal) {
        Vec3 corner = obb._center;
        // Steps from the centre against the normal along each axis.
        for (const Vec3& edge : edges)
            corner += normal.dot(edge) > 0 ? -edge : edge;
        return corner;
    });
}

} // namespace engine
