#include "engine/sprites/Triangulation.h"

#include <algorithm>
#include <numeric>

namespace engine {

namespace {

using ClipperLib::cInt;
using ClipperLib::IntPoint;

/// Positive when the way from a over b to c turns left.
cInt turn(const IntPoint& a, const IntPoint& b, const IntPoint& c) {
    return (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
}

} // namespace

std::vector<unsigned short> triangulate(const ClipperLib::Path& polygon) {
    std::vector<unsigned short> ring(polygon.size());
    std::iota(ring.begin(), ring.end(), 0);
    if (!ClipperLib::Orientation(polygon))
        std::reverse(ring.begin(), ring.end());

    // A corner can be cut off when no other one lies in its triangle. Every polygon has such corners.
    std::vector<unsigned short> triangles;
    std::size_t failures = 0;
    for (std::size_t i = 0; ring.size() >= 3 && failures < ring.size();) {
        i %= ring.size();
        const unsigned short before = ring[(i + ring.size() - 1) % ring.size()];
        const unsigned short corner = ring[i];
        const unsigned short after = ring[(i + 1) % ring.size()];
        const IntPoint &a = polygon[before], &b = polygon[corner], &c = polygon[after];
        const cInt area = turn(a, b, c);
        const bool free = area >= 0 && std::none_of(ring.begin(), ring.end(), [&](unsigned short other) {
                              const IntPoint& p = polygon[other];
                              return area > 0 && p != a && p != b && p != c && turn(a, b, p) >= 0 &&
                                     turn(b, c, p) >= 0 && turn(c, a, p) >= 0;
                          });
        if (!free) {
            ++failures;
            ++i;
            continue;
        }
        if (area > 0)
            triangles.insert(triangles.end(), {before, corner, after});
        ring.erase(ring.begin() + static_cast<std::ptrdiff_t>(i));
        failures = 0;
    }
    return triangles;
}

} // namespace engine
