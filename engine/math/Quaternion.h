#pragma once

namespace engine {

class Mat4;
class Vec3;

/// A rotation in space: the sine of half its angle along the axis in x, y and z, the cosine in w.
class Quaternion {
public:
    static const Quaternion ZERO;
    static const Quaternion& identity();
    static const Quaternion& zero() { return ZERO; }

    constexpr Quaternion() = default;
    constexpr Quaternion(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    explicit Quaternion(const float* array) { set(array); }
    /// The identity when the matrix is too flat to hold a rotation.
    explicit Quaternion(const Mat4& m) { set(m); }
    Quaternion(const Vec3& axis, float angle) { set(axis, angle); }

    void set(float newX, float newY, float newZ, float newW) { *this = {newX, newY, newZ, newW}; }
    void set(const float* array);
    void set(const Mat4& m) { createFromRotationMatrix(m, this); }
    void set(const Vec3& axis, float angle) { createFromAxisAngle(axis, angle, this); }
    void set(const Quaternion& q) { *this = q; }
    void setIdentity() { *this = {}; }

    constexpr bool operator==(const Quaternion& q) const = default;
    constexpr bool isIdentity() const { return *this == Quaternion(); }
    constexpr bool isZero() const { return *this == ZERO; }

    /// Leaves dst alone when the matrix is too flat to hold a rotation.
    static void createFromRotationMatrix(const Mat4& m, Quaternion* dst);
    static void createFromAxisAngle(const Vec3& axis, float angle, Quaternion* dst);

    void conjugate() { *this = getConjugated(); }
    constexpr Quaternion getConjugated() const { return {-x, -y, -z, w}; }
    /// False, and nothing changed, when the quaternion is nearly zero.
    bool inverse();
    Quaternion getInversed() const;
    /// The product rotates by the right operand first.
    void multiply(const Quaternion& q) { multiply(*this, q, this); }
    static void multiply(const Quaternion& q1, const Quaternion& q2, Quaternion* dst);
    void normalize();
    Quaternion getNormalized() const;
    /// Returns the angle.
    float toAxisAngle(Vec3* axis) const;

    /// Component by component; the result is not normalised.
    static void lerp(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* dst);
    /// Along the shorter arc, by a polynomial close to the true sine.
    static void slerp(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* dst);
    static void slerp(float q1x, float q1y, float q1z, float q1w, float q2x, float q2y, float q2z, float q2w,
                      float t, float* dstx, float* dsty, float* dstz, float* dstw);
    /// A smooth curve from q1 to q2, bent towards s1 and s2.
    static void squad(const Quaternion& q1, const Quaternion& q2, const Quaternion& s1, const Quaternion& s2,
                      float t, Quaternion* dst);
    /// Along the arc as it is, even when it is the longer one.
    static void slerpForSquad(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* dst);

    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;
};

inline constexpr Quaternion Quaternion::ZERO(0, 0, 0, 0);

} // namespace engine
