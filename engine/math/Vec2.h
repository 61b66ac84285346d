#pragma once

namespace engine {

/// A point, an offset or a direction in the plane.
class Vec2 {
public:
    static const Vec2 ZERO;
    static const Vec2 ONE;
    static const Vec2 UNIT_X;
    static const Vec2 UNIT_Y;
    static const Vec2 ANCHOR_MIDDLE;
    static const Vec2 ANCHOR_BOTTOM_LEFT;
    static const Vec2 ANCHOR_TOP_LEFT;
    static const Vec2 ANCHOR_BOTTOM_RIGHT;
    static const Vec2 ANCHOR_TOP_RIGHT;
    static const Vec2 ANCHOR_MIDDLE_RIGHT;
    static const Vec2 ANCHOR_MIDDLE_LEFT;
    static const Vec2 ANCHOR_MIDDLE_TOP;
    static const Vec2 ANCHOR_MIDDLE_BOTTOM;

    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}

    void set(float newX, float newY) { *this = {newX, newY}; }
    void set(const float* array);
    void setZero() { *this = {}; }

    constexpr bool isZero() const { return x == 0 && y == 0; }
    constexpr bool operator==(const Vec2& v) const = default;
    bool equals(const Vec2& v) const;
    bool fuzzyEquals(const Vec2& v, float tolerance) const;

    constexpr float lengthSquared() const { return dot(*this); }
    float length() const;
    float getLength() const { return length(); }
    float distance(const Vec2& v) const { return (v - *this).length(); }
    float getDistance(const Vec2& v) const { return distance(v); }
    constexpr float dot(const Vec2& v) const { return x * v.x + y * v.y; }
    static constexpr float dot(const Vec2& a, const Vec2& b) { return a.dot(b); }
    constexpr float cross(const Vec2& v) const { return x * v.y - y * v.x; }
    constexpr Vec2 getMidpoint(const Vec2& v) const { return {(x + v.x) / 2, (y + v.y) / 2}; }

    /// The angle between two vectors, from 0 to pi.
    static float angle(const Vec2& a, const Vec2& b);
    /// The angle from this vector to another, positive when that one lies counter-clockwise.
    float getAngle(const Vec2& v) const;

    void add(const Vec2& v) { *this = *this + v; }
    static void add(const Vec2& a, const Vec2& b, Vec2* dst);
    void subtract(const Vec2& v) { *this = *this - v; }
    static void subtract(const Vec2& a, const Vec2& b, Vec2* dst);
    void scale(float s) { *this = *this * s; }
    void negate() { *this = -*this; }
    /// Vectors too short to have a direction stay as they are.
    void normalize();
    Vec2 getNormalized() const;
    void clamp(const Vec2& min, const Vec2& max);
    static void clamp(const Vec2& v, const Vec2& min, const Vec2& max, Vec2* dst);

    constexpr Vec2 operator+(const Vec2& v) const { return {x + v.x, y + v.y}; }
    constexpr Vec2 operator-(const Vec2& v) const { return {x - v.x, y - v.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    Vec2& operator+=(const Vec2& v) { return *this = *this + v; }
    Vec2& operator-=(const Vec2& v) { return *this = *this - v; }

    static Vec2 forAngle(float angle);
    void rotate(const Vec2& point, float angle);
    /// The complex product: the sum of both angles, the product of both lengths.
    constexpr Vec2 rotate(const Vec2& v) const { return {x * v.x - y * v.y, x * v.y + y * v.x}; }
    Vec2 rotateByAngle(const Vec2& pivot, float angle) const;

    /// Where the lines AB and CD meet: at A + S * (B - A) and at C + T * (D - C). S and T may be null.
    static bool isLineIntersect(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D,
                                float* S = nullptr, float* T = nullptr);
    static bool isLineParallel(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D);
    static bool isLineOverlap(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D);
    /// Whether two segments of one line share a stretch, which then runs from S to E.
    static bool isSegmentOverlap(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D, Vec2* S,
                                 Vec2* E);
    static bool isSegmentIntersect(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D);
    /// ZERO when the lines do not meet.
    static Vec2 getIntersectPoint(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D);

    float x = 0;
    float y = 0;
};

inline constexpr Vec2 Vec2::ZERO(0, 0);
inline constexpr Vec2 Vec2::ONE(1, 1);
inline constexpr Vec2 Vec2::UNIT_X(1, 0);
inline constexpr Vec2 Vec2::UNIT_Y(0, 1);
inline constexpr Vec2 Vec2::ANCHOR_MIDDLE(0.5f, 0.5f);
inline constexpr Vec2 Vec2::ANCHOR_BOTTOM_LEFT(0, 0);
inline constexpr Vec2 Vec2::ANCHOR_TOP_LEFT(0, 1);
inline constexpr Vec2 Vec2::ANCHOR_BOTTOM_RIGHT(1, 0);
inline constexpr Vec2 Vec2::ANCHOR_TOP_RIGHT(1, 1);
inline constexpr Vec2 Vec2::ANCHOR_MIDDLE_RIGHT(1, 0.5f);
inline constexpr Vec2 Vec2::ANCHOR_MIDDLE_LEFT(0, 0.5f);
inline constexpr Vec2 Vec2::ANCHOR_MIDDLE_TOP(0.5f, 1);
inline constexpr Vec2 Vec2::ANCHOR_MIDDLE_BOTTOM(0.5f, 0);

/// The cross product of the directions AB and CD.
constexpr float crossProduct2Vector(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D) {
    return (B - A).cross(D - C);
}

/// Whether the intervals AB and CD meet; what they share runs from S to E, each of which may be null.
bool isOneDimensionSegmentOverlap(float A, float B, float C, float D, float* S, float* E);

} // namespace engine
