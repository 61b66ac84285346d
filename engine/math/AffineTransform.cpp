/*
 * Applies, builds, joins and inverts affine transforms of the plane, and passes them to and from 4
 * x 4 matrices. A point x, y goes to a * x + c * y + tx and b * x + d * y + ty, and the other
 * functions follow from that. Rectangles go by their corners, with the same helper for both kinds
 * of transform.
 */
#include "engine/math/AffineTransform.h"

#include "engine/math/Mat4.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// The result is the upright box around the moved corners, so a turned rectangle may grow: a square
// of side 1 turned by 45 degrees gets a box of side 1.41.
template <class Transform>
Rect boundsOfCorners(const Rect& rect, Transform transform) {
    const Vec2 p1 = transform({rect.getMinX(), rect.getMinY()});
    const Vec2 p2 = transform({rect.getMaxX(), rect.getMinY()});
    const Vec2 p3 = transform({rect.getMinX(), rect.getMaxY()});
    const Vec2 p4 = transform({rect.getMaxX(), rect.getMaxY()});
    // Given a list, minmax returns values and not references, so nothing here refers to the list
    // after it is gone.
    const auto [minX, maxX] = std::minmax({p1.x, p2.x, p3.x, p4.x});
    const auto [minY, maxY] = std::minmax({p1.y, p2.y, p3.y, p4.y});
    return {minX, minY, maxX - minX, maxY - minY};
}

} // namespace

Vec2 PointApplyAffineTransform(const Vec2& point, const AffineTransform& t) {
    const double x = point.x;
    const double y = point.y;
    return {static_cast<float>(t.a * x + t.c * y + t.tx), static_cast<float>(t.b * x + t.d * y + t.ty)};
}

// A size has no place, so the translation is left out. A mirroring transform gives negative sides.
Size SizeApplyAffineTransform(const Size& size, const AffineTransform& t) {
    return PointApplyAffineTransform(size, {t.a, t.b, t.c, t.d, 0, 0});
}

Rect RectApplyAffineTransform(const Rect& rect, const AffineTransform& t) {
    return boundsOfCorners(rect, [&](const Vec2& corner) { return PointApplyAffineTransform(corner, t); });
}

// Moves along the transform's own axes: with a scale of 2, a step of 3 changes tx by 6. Scaling
// and rotating likewise act before t, and so leave tx and ty alone.
AffineTransform AffineTransformTranslate(const AffineTransform& t, float x, float y) {
    return {t.a, t.b, t.c, t.d, t.tx + t.a * x + t.c * y, t.ty + t.b * x + t.d * y};
}

AffineTransform AffineTransformScale(const AffineTransform& t, float sx, float sy) {
    return {t.a * sx, t.b * sx, t.c * sy, t.d * sy, t.tx, t.ty};
}

// The angle is in radians.
AffineTransform AffineTransformRotate(const AffineTransform& t, float angle) {
    const float s = std::sin(angle);
    const float k = std::cos(angle);
    return {t.a * k + t.c * s, t.b * k + t.d * s, t.c * k - t.a * s, t.d * k - t.b * s, t.tx, t.ty};
}

// The result applies t1 first and then t2; swapping them gives another transform in general.
AffineTransform AffineTransformConcat(const AffineTransform& t1, const AffineTransform& t2) {
    return {t1.a * t2.a + t1.b * t2.c,           t1.a * t2.b + t1.b * t2.d,
            t1.c * t2.a + t1.d * t2.c,           t1.c * t2.b + t1.d * t2.d,
            t1.tx * t2.a + t1.ty * t2.c + t2.tx, t1.tx * t2.b + t1.ty * t2.d + t2.ty};
}

// Needs a * d - b * c to differ from 0, as a transform that flattens the plane has no inverse. A
// scale of 2 with tx = 6 gives a scale of 0.5 with tx = -3.
AffineTransform AffineTransformInvert(const AffineTransform& t) {
    const float f = 1 / (t.a * t.d - t.b * t.c);
    return {
        f * t.d, -f * t.b, -f * t.c, f * t.a, f * (t.c * t.ty - t.d * t.tx), f * (t.b * t.tx - t.a * t.ty)};
}

Vec2 PointApplyTransform(const Vec2& point, const Mat4& transform) {
    Vec3 p(point.x, point.y, 0);
    transform.transformPoint(&p);
    return {p.x, p.y};
}

Rect RectApplyTransform(const Rect& rect, const Mat4& transform) {
    return boundsOfCorners(rect, [&](const Vec2& corner) { return PointApplyTransform(corner, transform); });
}

Mat4 TransformConcat(const Mat4& m1, const Mat4& m2) {
    return m1 * m2;
}

void CGAffineToGL(const AffineTransform& t, float* m) {
    // The elements are listed row by row, with tx ending the first row. The target must have room
    // for 16 floats.
    const Mat4 matrix(t.a, t.c, 0, t.tx, t.b, t.d, 0, t.ty, 0, 0, 1, 0, 0, 0, 0, 1);
    std::copy_n(matrix.m, 16, m);
}

// Drops the rest of the matrix, so depth and perspective are lost.
void GLToCGAffine(const float* m, AffineTransform* t) {
    *t = {m[0], m[1], m[4], m[5], m[12], m[13]};
}

} // namespace engine
