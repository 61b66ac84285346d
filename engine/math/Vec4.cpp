/*
 * Does the four-component work that needs a square root, an assertion or the shared normalize(). w
 * is treated like the other components throughout, in sums, limits and lengths alike. The static
 * functions finish their result before storing it in dst, which the member forms rely on when they
 * pass this as both input and output.
 */
#include "engine/math/Vec4.h"

#include "engine/base/Assert.h"
#include "engine/math/Normalize.h"
#include "engine/math/Tolerances.h"

#include <algorithm>
#include <cmath>

namespace engine {

// Red lands in x and alpha in w: 0xFF000080 gives (1, 0, 0, 0.502). The top byte needs no mask,
// since the shift of an unsigned value fills with zeros.
Vec4 Vec4::fromColor(unsigned int color) {
    return {(color >> 24) / 255.0f, (color >> 16 & 0xFF) / 255.0f, (color >> 8 & 0xFF) / 255.0f,
            (color & 0xFF) / 255.0f};
}

// Reads four floats one at a time, so the array need not share the 16-byte alignment of the class.
void Vec4::set(const float* array) {
    ENGINE_ASSERT(array, "");
    *this = {array[0], array[1], array[2], array[3]};
}

float Vec4::length() const {
    return std::sqrt(lengthSquared());
}

float Vec4::angle(const Vec4& a, const Vec4& b) {
    // These three are the vector part of the quaternion product conjugate(a) * b, whose scalar
    // part is a.dot(b). Their length is |a||b|sin of the angle, so atan2 works without unit
    // vectors: UNIT_X and UNIT_W give dx = -1 and a dot of 0, hence pi/2.
    const float dx = a.w * b.x - a.x * b.w - a.y * b.z + a.z * b.y;
    const float dy = a.w * b.y - a.y * b.w - a.z * b.x + a.x * b.z;
    const float dz = a.w * b.z - a.z * b.w - a.x * b.y + a.y * b.x;
    return std::atan2(std::sqrt(dx * dx + dy * dy + dz * dz) + MATH_ANGLE_BIAS, a.dot(b));
}

void Vec4::add(const Vec4& a, const Vec4& b, Vec4* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}

void Vec4::subtract(const Vec4& a, const Vec4& b, Vec4* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
}

void Vec4::normalize() {
    engine::normalize(*this, MATH_TINY_LENGTH);
}

Vec4 Vec4::getNormalized() const {
    Vec4 copy = *this;
    copy.normalize();
    return copy;
}

void Vec4::clamp(const Vec4& min, const Vec4& max) {
    clamp(*this, min, max, this);
}

void Vec4::clamp(const Vec4& v, const Vec4& min, const Vec4& max, Vec4* dst) {
    ENGINE_ASSERT(dst, "");
    // std::clamp is undefined for a lower bound above its upper one, so all four pairs are checked
    // first.
    ENGINE_ASSERT(!(min.x > max.x || min.y > max.y || min.z > max.z || min.w > max.w), "");
    *dst = {std::clamp(v.x, min.x, max.x), std::clamp(v.y, min.y, max.y), std::clamp(v.z, min.z, max.z),
            std::clamp(v.w, min.w, max.w)};
}

} // namespace engine
