#pragma once

#include "engine/math/Vec3.h"

namespace engine {

enum class PlaneSide { ON_PLANE, IN_FRONT, BEHIND };

/// An oriented plane: the points p with dot(normal, p) equal to the distance.
class Plane {
public:
    Plane() = default;
    /// Seen from the front, the points run counter-clockwise.
    Plane(const Vec3& p1, const Vec3& p2, const Vec3& p3) { initPlane(p1, p2, p3); }
    Plane(const Vec3& normal, float dist) { initPlane(normal, dist); }
    Plane(const Vec3& normal, const Vec3& point) { initPlane(normal, point); }

    void initPlane(const Vec3& p1, const Vec3& p2, const Vec3& p3);
    /// Scales both by the length of the normal, which must not be 0.
    void initPlane(const Vec3& normal, float dist);
    void initPlane(const Vec3& normal, const Vec3& point);

    const Vec3& getNormal() const { return _normal; }
    /// Positive in front of the plane.
    float dist2Plane(const Vec3& p) const { return _normal.dot(p) - _dist; }
    PlaneSide getSide(const Vec3& p) const;

private:
    Vec3 _normal = Vec3::UNIT_Z;
    float _dist = 0;
};

} // namespace engine
