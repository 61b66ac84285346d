/*
 * Brings planes given by points or by a normal to one form, and tells which side a point lies on.
 */
#include "engine/math/Plane.h"

namespace engine {

void Plane::initPlane(const Vec3& p1, const Vec3& p2, const Vec3& p3) {
    Vec3 normal;
    Vec3::cross(p2 - p1, p3 - p2, &normal);
    initPlane(normal, p1);
}

void Plane::initPlane(const Vec3& normal, float dist) {
    // Normal (0, 0, 2) with distance 6 becomes (0, 0, 1) with 3, the same plane.
    const float k = 1 / normal.length();
    _normal = normal * k;
    _dist = dist * k;
}

void Plane::initPlane(const Vec3& normal, const Vec3& point) {
    _normal = normal.getNormalized();
    _dist = _normal.dot(point);
}

PlaneSide Plane::getSide(const Vec3& p) const {
    const float distance = dist2Plane(p);
    if (distance > 0)
        return PlaneSide::IN_FRONT;
    return distance < 0 ? PlaneSide::BEHIND : PlaneSide::ON_PLANE;
}

} // namespace engine
