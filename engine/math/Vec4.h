/*
 * Defines the four-float counterpart of Vec3, with every component taking part in lengths and dot
 * products. Sums and differences go through the static functions that write to a dst, and the
 * two-point constructor, set() and the distances are built on subtract(). Scaling has an operator
 * of its own, and the constants are defined after the class, once its type is complete.
 */
#pragma once

namespace engine {

/// A homogeneous vector, aligned so that it moves as one SSE register.
class alignas(16) Vec4 {
public:
    static const Vec4 ZERO;
    static const Vec4 ONE;
    static const Vec4 UNIT_X;
    static const Vec4 UNIT_Y;
    static const Vec4 UNIT_Z;
    static const Vec4 UNIT_W;

    constexpr Vec4() = default;
    constexpr Vec4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    explicit Vec4(const float* array) { set(array); }
    // The difference p2 - p1, w included: two points that both have w = 1 give a direction with w
    // = 0.
    Vec4(const Vec4& p1, const Vec4& p2) { set(p1, p2); }
    /// From 0xRRGGBBAA.
    static Vec4 fromColor(unsigned int color);

    void set(float newX, float newY, float newZ, float newW) { *this = {newX, newY, newZ, newW}; }
    void set(const float* array);
    void set(const Vec4& p1, const Vec4& p2) { subtract(p2, p1, this); }
    void set(const Vec4& v) { *this = v; }

    // Exact tests without a tolerance: -0 counts as zero, but 1e-20 does not.
    constexpr bool isZero() const { return x == 0 && y == 0 && z == 0 && w == 0; }
    constexpr bool isOne() const { return x == 1 && y == 1 && z == 1 && w == 1; }

    constexpr float lengthSquared() const { return dot(*this); }
    float length() const;
    // The temporary is v - *this, so a difference in w adds to the distance as well.
    float distance(const Vec4& v) const { return Vec4(*this, v).length(); }
    float distanceSquared(const Vec4& v) const { return Vec4(*this, v).lengthSquared(); }
    constexpr float dot(const Vec4& v) const { return x * v.x + y * v.y + z * v.z + w * v.w; }
    static constexpr float dot(const Vec4& a, const Vec4& b) { return a.dot(b); }
    /// The angle between two vectors, from 0 to pi.
    static float angle(const Vec4& a, const Vec4& b);

    // The vector is both operand and destination, which works because the static form builds the
    // whole sum before it stores it.
    void add(const Vec4& v) { add(*this, v, this); }
    static void add(const Vec4& a, const Vec4& b, Vec4* dst);
    void subtract(const Vec4& v) { subtract(*this, v, this); }
    static void subtract(const Vec4& a, const Vec4& b, Vec4* dst);
    void scale(float s) { *this = *this * s; }
    void negate() { *this = {-x, -y, -z, -w}; }
    /// Vectors too short to have a direction stay as they are.
    void normalize();
    Vec4 getNormalized() const;
    void clamp(const Vec4& min, const Vec4& max);
    static void clamp(const Vec4& v, const Vec4& min, const Vec4& max, Vec4* dst);

    constexpr Vec4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }

    // The order matches the four-float array that set() reads and the arguments of the
    // constructor, which the braced results all over the class depend on.
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;
};

inline constexpr Vec4 Vec4::ZERO(0, 0, 0, 0);
inline constexpr Vec4 Vec4::ONE(1, 1, 1, 1);
inline constexpr Vec4 Vec4::UNIT_X(1, 0, 0, 0);
inline constexpr Vec4 Vec4::UNIT_Y(0, 1, 0, 0);
inline constexpr Vec4 Vec4::UNIT_Z(0, 0, 1, 0);
inline constexpr Vec4 Vec4::UNIT_W(0, 0, 0, 1);

} // namespace engine
