/*
 * Does the vector work that needs a square root, an assertion or the shared math helpers; plain
 * arithmetic stays inline in the header. angle() builds on cross(), length() and dot(), and
 * getNormalized() runs normalize() on a copy. Functions with a dst parameter need it non-null.
 */
#include "engine/math/Vec3.h"

#include "engine/base/Assert.h"
#include "engine/math/MathUtil.h"
#include "engine/math/Normalize.h"
#include "engine/math/Tolerances.h"

#include <algorithm>
#include <cmath>

namespace engine {

// 0xFF8000 gives (255, 128, 0) / 255, about (1, 0.5, 0). Bits above the low 24 are dropped.
Vec3 Vec3::fromColor(unsigned int color) {
    return Vec3(color >> 16 & 0xFF, color >> 8 & 0xFF, color & 0xFF) / 255;
}

void Vec3::set(const float* array) {
    ENGINE_ASSERT(array, "");
    *this = {array[0], array[1], array[2]};
}

float Vec3::length() const {
    return std::sqrt(lengthSquared());
}

float Vec3::angle(const Vec3& a, const Vec3& b) {
    Vec3 normal;
    cross(a, b, &normal);
    // The two arguments are |a||b|sin and |a||b|cos, so the lengths cancel and neither vector has
    // to be normalized: (1, 0, 0) and (0, 2, 0) give 2 and 0, hence pi/2.
    return std::atan2(normal.length() + MATH_ANGLE_BIAS, a.dot(b));
}

void Vec3::add(const Vec3& a, const Vec3& b, Vec3* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = a + b;
}

void Vec3::subtract(const Vec3& a, const Vec3& b, Vec3* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = a - b;
}

void Vec3::normalize() {
    engine::normalize(*this, MATH_TINY_LENGTH);
}

Vec3 Vec3::getNormalized() const {
    Vec3 copy = *this;
    copy.normalize();
    return copy;
}

void Vec3::clamp(const Vec3& min, const Vec3& max) {
    clamp(*this, min, max, this);
}

void Vec3::clamp(const Vec3& v, const Vec3& min, const Vec3& max, Vec3* dst) {
    ENGINE_ASSERT(dst, "");
    // std::clamp is undefined when a lower bound exceeds its upper one; equal bounds are fine.
    ENGINE_ASSERT(!(min.x > max.x || min.y > max.y || min.z > max.z), "");
    *dst = {std::clamp(v.x, min.x, max.x), std::clamp(v.y, min.y, max.y), std::clamp(v.z, min.z, max.z)};
}

void Vec3::cross(const Vec3& a, const Vec3& b, Vec3* dst) {
    ENGINE_ASSERT(dst, "");
    MathUtil::crossVec3(&a.x, &b.x, &dst->x);
}

void Vec3::smooth(const Vec3& target, float elapsedTime, float responseTime) {
    // Keeps 0 / 0 out when both times are zero. With 0.1 elapsed and a response time of 0.3 the
    // step is 0.1 / 0.4, a quarter of the gap.
    if (elapsedTime > 0)
        *this += (target - *this) * (elapsedTime / (elapsedTime + responseTime));
}

} // namespace engine
