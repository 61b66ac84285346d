#include "engine/sprites/Triangulation.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace engine {

namespace {

using ClipperLib::cInt;
using ClipperLib::IntPoint;

/// Positive when the way from a over b to c turns left.
cInt turn(const IntPoint& a, const IntPoint& b, const IntPoint& c) {
    return (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
}

/// The ring is a part of the polygon that runs counter-clockwise.
void cutCorners(const ClipperLib::Path& polygon, std::vector<unsigned short> ring,
                std::vector<unsigned short>& triangles) {
    // A corner can be cut off when no other one lies in its triangle. Every polygon has such corners.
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
}

} // namespace

std::vector<unsigned short> triangulate(const ClipperLib::Path& polygon) {
    std::vector<unsigned short> corners(polygon.size());
    std::iota(corners.begin(), corners.end(), 0);
    double area = ClipperLib::Area(polygon);
    if (area < 0) {
        std::reverse(corners.begin(), corners.end());
        area = -area;
    }

    std::vector<unsigned short> triangles;
    std::vector<unsigned short> ring;
    for (const unsigned short corner : corners) {
        const auto visited = std::find_if(ring.begin(), ring.end(), [&](unsigned short other) {
            return polygon[other] == polygon[corner];
        });
        ClipperLib::Path part;
        for (auto other = visited; other != ring.end(); ++other)
            part.push_back(polygon[*other]);
        // Where the polygon touches itself, it falls into two parts, unless one of them is a hole.
        if (const double partArea = ClipperLib::Area(part); partArea > 0 && partArea < area) {
            cutCorners(polygon, {visited, ring.end()}, triangles);
            ring.erase(visited, ring.end());
            area -= partArea;
        }
        ring.push_back(corner);
    }
    cutCorners(polygon, std::move(ring), triangles);
    return triangles;
}

} // namespace engine
