#pragma once

#include "engine/math/Rect.h"

namespace engine {

class Mat4;

/// A transform of the plane: (x, y) becomes (a * x + c * y + tx, b * x + d * y + ty).
class AffineTransform {
public:
    static const AffineTransform IDENTITY;

    constexpr bool operator==(const AffineTransform& t) const = default;

    float a = 1;
    float b = 0;
    float c = 0;
    float d = 1;
    float tx = 0;
    float ty = 0;
};

inline constexpr AffineTransform AffineTransform::IDENTITY{};
inline constexpr AffineTransform AffineTransformIdentity = AffineTransform::IDENTITY;

constexpr AffineTransform AffineTransformMake(float a, float b, float c, float d, float tx, float ty) {
    return {a, b, c, d, tx, ty};
}
constexpr AffineTransform AffineTransformMakeIdentity() {
    return AffineTransform::IDENTITY;
}

Vec2 PointApplyAffineTransform(const Vec2& point, const AffineTransform& t);
Size SizeApplyAffineTransform(const Size& size, const AffineTransform& t);
/// The bounds of the transformed corners.
Rect RectApplyAffineTransform(const Rect& rect, const AffineTransform& t);

// Each acts before t.
AffineTransform AffineTransformTranslate(const AffineTransform& t, float x, float y);
AffineTransform AffineTransformScale(const AffineTransform& t, float sx, float sy);
AffineTransform AffineTransformRotate(const AffineTransform& t, float angle);

/// Applies t1 first, then t2.
AffineTransform AffineTransformConcat(const AffineTransform& t1, const AffineTransform& t2);
constexpr bool AffineTransformEqualToTransform(const AffineTransform& t1, const AffineTransform& t2) {
    return t1 == t2;
}
/// Not finite when the transform has no inverse.
AffineTransform AffineTransformInvert(const AffineTransform& t);

Vec2 PointApplyTransform(const Vec2& point, const Mat4& transform);
/// The bounds of the transformed corners.
Rect RectApplyTransform(const Rect& rect, const Mat4& transform);
Mat4 TransformConcat(const Mat4& m1, const Mat4& m2);

/// Writes the sixteen elements of a matrix, column by column.
void CGAffineToGL(const AffineTransform& t, float* m);
void GLToCGAffine(const float* m, AffineTransform* t);

} // namespace engine
