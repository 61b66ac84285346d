/*
 * Defines a small value type of three floats on which positions, directions and vertex data are
 * built. The operators return new vectors, and the changing members assign such a result back to
 * *this, so an argument may be the vector itself. Much of it is constexpr, which lets the
 * constants at the end be built at compile time.
 */
#pragma once

namespace engine {

/// A position, a direction or a scale in space.
class Vec3 {
public:
    // Only declared here, because the class is still incomplete at this point and cannot yet hold
    // constexpr objects of its own type; the definitions follow the class.
    static const Vec3 ZERO;
    static const Vec3 ONE;
    static const Vec3 UNIT_X;
    static const Vec3 UNIT_Y;
    static const Vec3 UNIT_Z;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z) : x(x), y(y), z(z) {}
    explicit Vec3(const float* array) { set(array); }
    // The vector that leads from p1 to p2, so the order matters: (1, 1, 1) and (3, 1, 1) give (2,
    // 0, 0).
    constexpr Vec3(const Vec3& p1, const Vec3& p2) : Vec3(p2 - p1) {}
    /// From 0xRRGGBB.
    static Vec3 fromColor(unsigned int color);

    void set(float newX, float newY, float newZ) { *this = {newX, newY, newZ}; }
    void set(const float* array);
    void set(const Vec3& p1, const Vec3& p2) { *this = p2 - p1; }
    void setZero() { *this = {}; }

    // Compares exactly, without a tolerance: 0 equals -0, and a vector holding a NaN differs even
    // from itself.
    constexpr bool operator==(const Vec3& v) const = default;

    constexpr float lengthSquared() const { return dot(*this); }
    float length() const;
    float distance(const Vec3& v) const { return (v - *this).length(); }
    // Saves the square root when distances are only compared. From the origin to (1, 2, 2) it is
    // 9, where distance() gives 3.
    constexpr float distanceSquared(const Vec3& v) const { return (v - *this).lengthSquared(); }
    constexpr float dot(const Vec3& v) const { return x * v.x + y * v.y + z * v.z; }
    static constexpr float dot(const Vec3& a, const Vec3& b) { return a.dot(b); }
    /// The angle between two vectors, from 0 to pi.
    static float angle(const Vec3& a, const Vec3& b);

    void add(const Vec3& v) { *this = *this + v; }
    static void add(const Vec3& a, const Vec3& b, Vec3* dst);
    void subtract(const Vec3& v) { *this = *this - v; }
    static void subtract(const Vec3& a, const Vec3& b, Vec3* dst);
    void scale(float s) { *this = *this * s; }
    void negate() { *this = -*this; }
    /// Vectors too short to have a direction stay as they are.
    void normalize();
    Vec3 getNormalized() const;
    void clamp(const Vec3& min, const Vec3& max);
    static void clamp(const Vec3& v, const Vec3& min, const Vec3& max, Vec3* dst);
    // Here dst is also the first operand, so the static cross() has to work when its output
    // overlaps an input.
    void cross(const Vec3& v) { cross(*this, v, this); }
    static void cross(const Vec3& a, const Vec3& b, Vec3* dst);
    /// Moves towards the target, half of the way when elapsedTime equals responseTime.
    void smooth(const Vec3& target, float elapsedTime, float responseTime);

    constexpr Vec3 operator+(const Vec3& v) const { return {x + v.x, y + v.y, z + v.z}; }
    constexpr Vec3 operator-(const Vec3& v) const { return {x - v.x, y - v.y, z - v.z}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    // s is not tested; the caller rules out zero.
    constexpr Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
    Vec3& operator+=(const Vec3& v) { return *this = *this + v; }

    // Keep these three adjacent and in this order: cross() passes the address of x for the whole
    // vector, and the 24-byte vertex in Vertex.h leaves no room for another field.
    float x = 0;
    float y = 0;
    float z = 0;
};

inline constexpr Vec3 Vec3::ZERO(0, 0, 0);
inline constexpr Vec3 Vec3::ONE(1, 1, 1);
inline constexpr Vec3 Vec3::UNIT_X(1, 0, 0);
inline constexpr Vec3 Vec3::UNIT_Y(0, 1, 0);
inline constexpr Vec3 Vec3::UNIT_Z(0, 0, 1);

} // namespace engine
