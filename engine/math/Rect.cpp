/*
 * Tests and joins rectangles through their edges, which are derived from origin and size. The
 * tests expect sizes that are not negative; only unionWithRect sorts the edges first.
 */
#include "engine/math/Rect.h"

#include <algorithm>
#include <cmath>

namespace engine {

bool Rect::containsPoint(const Vec2& p) const {
    return getMinX() <= p.x && p.x <= getMaxX() && getMinY() <= p.y && p.y <= getMaxY();
}

bool Rect::intersectsRect(const Rect& r) const {
    // They miss each other only if one ends before the other begins on some axis.
    return !(getMaxX() < r.getMinX() || r.getMaxX() < getMinX() || getMaxY() < r.getMinY() ||
             r.getMaxY() < getMinY());
}

bool Rect::intersectsCircle(const Vec2& center, float radius) const {
    const float halfWidth = size.width / 2;
    const float halfHeight = size.height / 2;
    // Symmetry folds the centre into one quadrant, leaving a single corner to check.
    const float dx = std::abs(center.x - getMidX());
    const float dy = std::abs(center.y - getMidY());
    if (dx > radius + halfWidth || dy > radius + halfHeight)
        return false;
    if (dx <= halfWidth || dy <= halfHeight)
        return true;
    // Half sizes of 2 and a centre offset of 5 and 6 leave gaps of 3 and 4, so radius 5 just
    // touches the corner.
    return Vec2(dx - halfWidth, dy - halfHeight).lengthSquared() <= radius * radius;
}

void Rect::merge(const Rect& r) {
    const float minX = std::min(getMinX(), r.getMinX());
    const float minY = std::min(getMinY(), r.getMinY());
    const float maxX = std::max(getMaxX(), r.getMaxX());
    const float maxY = std::max(getMaxY(), r.getMaxY());
    setRect(minX, minY, maxX - minX, maxY - minY);
}

Rect Rect::unionWithRect(const Rect& r) const {
    // Width -3 at x = 5 has the edges 5 and 2, so 2 can become the left one.
    const auto [left, right] = std::minmax({getMinX(), getMaxX(), r.getMinX(), r.getMaxX()});
    const auto [bottom, top] = std::minmax({getMinY(), getMaxY(), r.getMinY(), r.getMaxY()});
    return {left, bottom, right - left, top - bottom};
}

} // namespace engine
