/*
 * Supplies the parts of the plane vector that need roots, angles or checks, and the tests on lines
 * and segments. The line tests share compareLines, which sorts two lines into one case by exact
 * cross products. isLineIntersect then finds the position of the meeting point along each line,
 * and the segment tests and getIntersectPoint build on that or on the overlap of intervals.
 */
#include "engine/math/Vec2.h"

#include "engine/base/Assert.h"
#include "engine/math/Normalize.h"
#include "engine/math/Tolerances.h"

#include <algorithm>
#include <cmath>

namespace engine {

void Vec2::set(const float* array) {
    ENGINE_ASSERT(array, "");
    *this = {array[0], array[1]};
}

bool Vec2::equals(const Vec2& v) const {
    // The tolerance does not grow with the values: floats from 1 upwards lie at least this far
    // apart, so there they must be equal.
    return std::abs(x - v.x) < MATH_FLOAT_EPSILON && std::abs(y - v.y) < MATH_FLOAT_EPSILON;
}

bool Vec2::fuzzyEquals(const Vec2& v, float tolerance) const {
    return x - tolerance <= v.x && v.x <= x + tolerance && y - tolerance <= v.y && v.y <= y + tolerance;
}

float Vec2::length() const {
    return std::sqrt(lengthSquared());
}

float Vec2::angle(const Vec2& a, const Vec2& b) {
    // The absolute value drops the direction of the turn. With a zero vector both products are 0,
    // and the bias makes the angle pi / 2.
    return std::atan2(std::abs(a.cross(b)) + MATH_ANGLE_BIAS, a.dot(b));
}

float Vec2::getAngle(const Vec2& v) const {
    const Vec2 from = getNormalized();
    const Vec2 to = v.getNormalized();
    // Cross is the sine and dot the cosine of the turn: from (1, 0) to (0, 1) they are 1 and 0,
    // which gives pi / 2.
    const float angle = std::atan2(from.cross(to), from.dot(to));
    return std::abs(angle) < MATH_FLOAT_EPSILON ? 0 : angle;
}

void Vec2::add(const Vec2& a, const Vec2& b, Vec2* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = a + b;
}

void Vec2::subtract(const Vec2& a, const Vec2& b, Vec2* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = a - b;
}

void Vec2::normalize() {
    engine::normalize(*this, MATH_TINY_LENGTH);
}

Vec2 Vec2::getNormalized() const {
    Vec2 copy = *this;
    copy.normalize();
    return copy;
}

void Vec2::clamp(const Vec2& min, const Vec2& max) {
    clamp(*this, min, max, this);
}

void Vec2::clamp(const Vec2& v, const Vec2& min, const Vec2& max, Vec2* dst) {
    ENGINE_ASSERT(dst, "");
    // std::clamp is undefined when the lower bound exceeds the upper one.
    ENGINE_ASSERT(!(min.x > max.x || min.y > max.y), "");
    *dst = {std::clamp(v.x, min.x, max.x), std::clamp(v.y, min.y, max.y)};
}

Vec2 Vec2::forAngle(float angle) {
    return {std::cos(angle), std::sin(angle)};
}

void Vec2::rotate(const Vec2& point, float angle) {
    *this = rotateByAngle(point, angle);
}

Vec2 Vec2::rotateByAngle(const Vec2& pivot, float angle) const {
    // Turns the offset from the pivot: (2, 1) around (1, 1) by pi / 2 has the offset (1, 0), which
    // becomes (0, 1) and lands on (1, 2).
    return pivot + (*this - pivot).rotate(forAngle(angle));
}

namespace {

enum class Lines { UNDEFINED, CROSSING, PARALLEL, THE_SAME };

Lines compareLines(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D) {
    // Two equal points give no direction, so such input is neither crossing, parallel nor the same
    // line.
    if (A == B || C == D)
        return Lines::UNDEFINED;
    if (crossProduct2Vector(A, B, C, D) != 0)
        return Lines::CROSSING;
    // For parallel lines it is enough that A lies on CD or C on AB; either product may be the one
    // that comes out as exactly 0.
    const bool same = crossProduct2Vector(C, D, C, A) == 0 || crossProduct2Vector(A, B, C, A) == 0;
    return same ? Lines::THE_SAME : Lines::PARALLEL;
}

} // namespace

bool Vec2::isLineIntersect(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D, float* S, float* T) {
    if (compareLines(A, B, C, D) != Lines::CROSSING)
        return false;
    // Not 0 here, as CROSSING requires. For A (0, 0), B (4, 0), C (1, -1) and D (1, 1) it is 8, S
    // is 2 / 8 and T is 4 / 8, and both lead to (1, 0).
    const float denominator = crossProduct2Vector(A, B, C, D);
    if (S)
        *S = crossProduct2Vector(C, D, C, A) / denominator;
    if (T)
        *T = crossProduct2Vector(A, B, C, A) / denominator;
    return true;
}

bool Vec2::isLineParallel(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D) {
    return compareLines(A, B, C, D) == Lines::PARALLEL;
}

bool Vec2::isLineOverlap(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D) {
    return compareLines(A, B, C, D) == Lines::THE_SAME;
}

bool Vec2::isSegmentOverlap(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D, Vec2* S, Vec2* E) {
    // Both axes have to overlap. On a vertical line x always does, so y decides.
    return isLineOverlap(A, B, C, D) && isOneDimensionSegmentOverlap(A.x, B.x, C.x, D.x, &S->x, &E->x) &&
           isOneDimensionSegmentOverlap(A.y, B.y, C.y, D.y, &S->y, &E->y);
}

bool Vec2::isSegmentIntersect(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D) {
    float S;
    float T;
    // S and T are set only on success, so the call must stay first. The bounds include 0 and 1, so
    // touching ends count.
    return isLineIntersect(A, B, C, D, &S, &T) && S >= 0 && S <= 1 && T >= 0 && T <= 1;
}

Vec2 Vec2::getIntersectPoint(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D) {
    float S;
    // Lines can also meet at the origin itself; only isLineIntersect tells that from no meeting.
    return isLineIntersect(A, B, C, D, &S) ? A + (B - A) * S : ZERO;
}

bool isOneDimensionSegmentOverlap(float A, float B, float C, float D, float* S, float* E) {
    // The ends may come in either order: 5 to 1 and 3 to 8 share 3 to 5. Intervals that meet in
    // one point still count.
    const float start = std::max(std::min(A, B), std::min(C, D));
    const float end = std::min(std::max(A, B), std::max(C, D));
    if (start > end)
        return false;
    if (S)
        *S = start;
    if (E)
        *E = end;
    return true;
}

} // namespace engine
