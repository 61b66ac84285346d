#pragma once

#include "engine/math/Size.h"

namespace engine {

/// A rectangle along the axes. Its edges belong to it.
class Rect {
public:
    static const Rect ZERO;

    constexpr Rect() = default;
    constexpr Rect(float x, float y, float width, float height) : origin(x, y), size(width, height) {}
    constexpr Rect(const Vec2& origin, const Size& size) : origin(origin), size(size) {}

    void setRect(float x, float y, float width, float height) { *this = {x, y, width, height}; }

    constexpr float getMinX() const { return origin.x; }
    constexpr float getMidX() const { return origin.x + size.width / 2; }
    constexpr float getMaxX() const { return origin.x + size.width; }
    constexpr float getMinY() const { return origin.y; }
    constexpr float getMidY() const { return origin.y + size.height / 2; }
    constexpr float getMaxY() const { return origin.y + size.height; }

    bool equals(const Rect& r) const { return origin.equals(r.origin) && size.equals(r.size); }
    bool containsPoint(const Vec2& p) const;
    /// True as well for rectangles that only touch.
    bool intersectsRect(const Rect& r) const;
    bool intersectsCircle(const Vec2& center, float radius) const;

    /// Grows to hold another rectangle too. Both are taken as they are, also when a size is negative.
    void merge(const Rect& r);
    /// The smallest rectangle around both, with the edges of negative sizes put in order.
    Rect unionWithRect(const Rect& r) const;

    constexpr Rect operator*(float f) const { return {origin * f, size * f}; }
    Rect operator/(float f) const { return {origin / f, size / f}; }

    Vec2 origin;
    Size size;
};

inline constexpr Rect Rect::ZERO{};

} // namespace engine
