/*
 * Builds, multiplies, inverts and blends rotations held as four floats. The interpolations differ
 * in cost and path: lerp mixes components, slerp follows the shorter arc with a series instead of
 * trigonometric calls, and slerpForSquad keeps the arc as given, for the three blends of squad.
 * They end in a weighted sum of two quaternions, apart from the cases that copy an end. The slerps
 * expect inputs of length 1, since they take the dot product as a cosine.
 */
#include "engine/math/Quaternion.h"

#include "engine/base/Assert.h"
#include "engine/math/Mat4.h"
#include "engine/math/Normalize.h"
#include "engine/math/Tolerances.h"
#include "engine/math/Vec3.h"
#include "engine/math/Vec4.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

float dot(const Quaternion& a, const Quaternion& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

Quaternion weighted(const Quaternion& a, float weightA, const Quaternion& b, float weightB) {
    return {a.x * weightA + b.x * weightB, a.y * weightA + b.y * weightB, a.z * weightA + b.z * weightB,
            a.w * weightA + b.w * weightB};
}

} // namespace

const Quaternion& Quaternion::identity() {
    static const Quaternion identity;
    return identity;
}

void Quaternion::set(const float* array) {
    ENGINE_ASSERT(array, "");
    *this = {array[0], array[1], array[2], array[3]};
}

void Quaternion::createFromRotationMatrix(const Mat4& m, Quaternion* dst) {
    m.getRotation(dst);
}

void Quaternion::createFromAxisAngle(const Vec3& axis, float angle, Quaternion* dst) {
    ENGINE_ASSERT(dst, "");
    const float half = angle * 0.5f;
    const Vec3 v = axis.getNormalized() * std::sin(half);
    *dst = {v.x, v.y, v.z, std::cos(half)};
}

bool Quaternion::inverse() {
    // This is the squared length, so the limit of 1e-6 turns away lengths below about 0.001.
    const float n = dot(*this, *this);
    if (n < MATH_SMALL)
        return false;
    // The conjugate over the squared length inverts at any length: w = 2 alone gives 2 / 4 = 0.5.
    const float k = 1 / n;
    *this = {-x * k, -y * k, -z * k, w * k};
    return true;
}

Quaternion Quaternion::getInversed() const {
    Quaternion copy = *this;
    // The result is ignored, so a nearly zero quaternion comes back as a plain copy.
    copy.inverse();
    return copy;
}

// The four components are complete before dst is assigned, so dst may be q1 or q2, as in the
// member multiply.
void Quaternion::multiply(const Quaternion& q1, const Quaternion& q2, Quaternion* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = {q1.w * q2.x + q1.x * q2.w + q1.y * q2.z - q1.z * q2.y,
            q1.w * q2.y - q1.x * q2.z + q1.y * q2.w + q1.z * q2.x,
            q1.w * q2.z + q1.x * q2.y - q1.y * q2.x + q1.z * q2.w,
            q1.w * q2.w - q1.x * q2.x - q1.y * q2.y - q1.z * q2.z};
}

void Quaternion::normalize() {
    Vec4 v(x, y, z, w);
    engine::normalize(v, MATH_SMALL);
    *this = {v.x, v.y, v.z, v.w};
}

Quaternion Quaternion::getNormalized() const {
    Quaternion copy = *this;
    copy.normalize();
    return copy;
}

float Quaternion::toAxisAngle(Vec3* axis) const {
    ENGINE_ASSERT(axis, "");
    // The arc cosine below needs a w that is a true cosine, hence the copy of length 1. The
    // returned angle lies between 0 and 2 pi.
    const Quaternion q = getNormalized();
    axis->set(q.x, q.y, q.z);
    axis->normalize();
    // Rounding can leave w a little above 1.
    return 2 * std::acos(std::clamp(q.w, -1.0f, 1.0f));
}

void Quaternion::lerp(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* dst) {
    ENGINE_ASSERT(dst, "");
    ENGINE_ASSERT(t >= 0 && t <= 1, "");
    if (t == 0)
        *dst = q1;
    else if (t == 1)
        *dst = q2;
    else
        *dst = weighted(q1, 1 - t, q2, t);
}

namespace {

/// sin(u * angle) / sin(angle), as a series in 1 - cos(angle).
float sineRatio(float u, float vers) {
    // Evaluated from the innermost term outwards. The factor squared - 1 makes the result exactly
    // 1 at u = 1, and the leading u makes it 0 at u = 0.
    const float squared = u * u;
    float r = -1.0f / 630 + (squared - 16) * (1.0f / 22680 * vers);
    r = 1.0f / 30 + r * (squared - 9) * vers;
    r = -1.0f / 3 + r * (squared - 4) * vers;
    return u * (1 + r * (squared - 1) * vers);
}

} // namespace

void Quaternion::slerp(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* dst) {
    ENGINE_ASSERT(dst, "");
    ENGINE_ASSERT(t >= 0 && t <= 1, "");
    // Ends are copied exactly, with their own sign and without the rescaling at the bottom.
    if (t == 0 || q1 == q2) {
        *dst = q1;
        return;
    }
    if (t == 1) {
        *dst = q2;
        return;
    }

    const float cosTheta = dot(q1, q2);
    // q and -q are the same rotation. Turning q1 around when the dot product is negative keeps the
    // arc within 90 degrees, and each half within 45.
    const float sign = cosTheta >= 0 ? 1 : -1;

    // The arc is cut in halves, where the series holds well: the way goes from its middle to the nearer end.
    const float halfY = 1 + sign * cosTheta;
    // A quadratic first guess at 1 / sqrt(2 * halfY) for halfY from 1 to 2, which one Newton step
    // then refines. At halfY = 2 the guess is about 0.4983 and the step brings it to about
    // 0.49999.
    float h = 1.09f - (0.476537f - 0.0903321f * halfY) * halfY;
    h = (1.5f - halfY * h * h) * h; // 1 / sqrt(2 * halfY)
    // halfY * h is the cosine of half the arc, so this is what sineRatio expects for one half.
    const float vers = 1 - halfY * h;

    // 0 in the middle of the arc and 1 at either end: t = 0.25 and t = 0.75 both give 0.5.
    const float fromMiddle = std::abs(2 * t - 1);
    // The middle of the arc is (sign * q1 + q2) * h, so its share goes to both quaternions; the
    // nearer one also gets the share of the end.
    const float middle = sineRatio(1 - fromMiddle, vers) * h;
    const float end = sineRatio(fromMiddle, vers);
    const float weight1 = sign * (t < 0.5f ? middle + end : middle);
    const float weight2 = t < 0.5f ? middle : middle + end;

    // One step towards length 1 without a square root: a squared length of 1.02 gives the factor
    // 0.99.
    const Quaternion q = weighted(q1, weight1, q2, weight2);
    *dst = weighted(q, 1.5f - 0.5f * dot(q, q), ZERO, 0);
}

void Quaternion::slerp(float q1x, float q1y, float q1z, float q1w, float q2x, float q2y, float q2z, float q2w,
                       float t, float* dstx, float* dsty, float* dstz, float* dstw) {
    ENGINE_ASSERT(dstx && dsty && dstz && dstw, "");
    Quaternion q;
    slerp({q1x, q1y, q1z, q1w}, {q2x, q2y, q2z, q2w}, t, &q);
    *dstx = q.x;
    *dsty = q.y;
    *dstz = q.z;
    *dstw = q.w;
}

void Quaternion::squad(const Quaternion& q1, const Quaternion& q2, const Quaternion& s1, const Quaternion& s2,
                       float t, Quaternion* dst) {
    ENGINE_ASSERT(t >= 0 && t <= 1, "");
    Quaternion q;
    Quaternion s;
    slerpForSquad(q1, q2, t, &q);
    slerpForSquad(s1, s2, t, &s);
    // The weight is 0 at t = 0 and t = 1 and peaks at 0.5 halfway, so the curve starts at q1, ends
    // at q2 and leans towards s1 and s2 only in between.
    slerpForSquad(q, s, 2 * t * (1 - t), dst);
}

void Quaternion::slerpForSquad(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* dst) {
    ENGINE_ASSERT(dst, "");
    const float cosine = dot(q1, q2);
    const float sine = std::sqrt(1 - cosine * cosine);
    // Rounding can push the cosine past 1, where the root is not a number and would slip through
    // the second test. A tiny sine would spoil the divisions below.
    if (std::abs(cosine) >= 1 || sine <= 1e-5f) {
        *dst = q1;
        return;
    }
    const float omega = std::acos(cosine);
    *dst = weighted(q1, std::sin((1 - t) * omega) / sine, q2, std::sin(t * omega) / sine);
}

} // namespace engine
