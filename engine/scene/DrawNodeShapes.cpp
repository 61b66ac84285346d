/*
 * Turns shapes into vertices for the three batches of a DrawNode. Outlines and curves go through
 * addLines, and filled polygons and circles through addFan; both take a function that yields the
 * point for an index, so curves need no temporary array. Dots, thick segments and polygon borders
 * write their triangles directly, because they need texture coordinates that tell how far a corner
 * lies from the middle. A shape for which reserve finds no room is left out whole, since the count
 * rises only after all its vertices are written.
 */
#include "engine/actions/PointArray.h"
#include "engine/scene/DrawNode.h"

#include <cmath>

namespace engine {

namespace {

constexpr float FULL_CIRCLE = 6.2831855f;

/// Turns left by a quarter.
Vec2 perpendicular(const Vec2& v) {
    return {-v.y, v.x};
}

Tex2F texCoord(const Vec2& v) {
    return {v.x, v.y};
}

/// The points of an ellipse, the first of them at the angle.
auto ellipse(const Vec2& center, float radius, float angle, unsigned int segments, float scaleX,
             float scaleY) {
    // With 0 segments this step is useless, so callers must not ask for a point then. Index
    // segments is a full turn, back at the first point but for rounding.
    const float step = FULL_CIRCLE / static_cast<float>(segments);
    return [=](std::int64_t i) {
        const float a = static_cast<float>(i) * step + angle;
        return Vec2(radius * std::cos(a) * scaleX + center.x, radius * std::sin(a) * scaleY + center.y);
    };
}

} // namespace

// Points

void DrawNode::drawPoint(const Vec2& position, float pointSize, const Color4F& color) {
    drawPoints(&position, 1, pointSize, color);
}

void DrawNode::drawPoints(const Vec2* positions, unsigned int numberOfPoints, const Color4F& color) {
    drawPoints(positions, numberOfPoints, 1, color);
}

void DrawNode::drawPoints(const Vec2* positions, unsigned int numberOfPoints, float pointSize,
                          const Color4F& color) {
    // With no points, nothing is reserved and positions is never read.
    Vertex* vertex = numberOfPoints > 0 ? reserve(_points, numberOfPoints) : nullptr;
    if (!vertex)
        return;
    const Color4B bytes(color);
    for (unsigned int i = 0; i < numberOfPoints; ++i)
        *vertex++ = {positions[i], bytes, {pointSize, 0}};
    _points.count += numberOfPoints;
}

// Lines

/// Joins points that are asked for in order, once each.
template <class PointAt>
void DrawNode::addLines(std::int64_t points, bool closed, const Color4F& color, PointAt pointAt) {
    // An open chain of 4 points has 3 lines, a closed one 4. No points, or a single open one, give
    // no line, and pointAt isn't called.
    const std::int64_t lines = closed ? points : points - 1;
    Vertex* vertex = lines > 0 ? reserve(_lines, 2 * lines) : nullptr;
    if (!vertex)
        return;
    const Color4B bytes(color);
    const Vec2 first = pointAt(0);
    Vec2 from = first;
    for (std::int64_t i = 1; i <= lines; ++i) {
        // Only the closing line of a closed chain gets to i == points; it returns to the stored
        // first point.
        const Vec2 to = i < points ? pointAt(i) : first;
        *vertex++ = {from, bytes, {}};
        *vertex++ = {to, bytes, {}};
        from = to;
    }
    _lines.count += 2 * lines;
}

void DrawNode::drawLine(const Vec2& origin, const Vec2& destination, const Color4F& color) {
    // Goes through the open chain: 2 points make 1 line.
    const Vec2 points[] = {origin, destination};
    drawPoly(points, 2, false, color);
}

void DrawNode::drawRect(const Vec2& origin, const Vec2& destination, const Color4F& color) {
    // The corners run round the rectangle, so that the chain follows its sides and not its
    // diagonals.
    drawRect(origin, {destination.x, origin.y}, destination, {origin.x, destination.y}, color);
}

void DrawNode::drawRect(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Vec2& p4,
                        const Color4F& color) {
    const Vec2 points[] = {p1, p2, p3, p4};
    drawPoly(points, 4, true, color);
}

void DrawNode::drawPoly(const Vec2* points, unsigned int numberOfPoints, bool closePolygon,
                        const Color4F& color) {
    addLines(numberOfPoints, closePolygon, color, [points](std::int64_t i) { return points[i]; });
}

void DrawNode::drawCircle(const Vec2& center, float radius, float angle, unsigned int segments,
                          bool drawLineToCenter, float scaleX, float scaleY, const Color4F& color) {
    if (segments == 0)
        return;
    const auto rim = ellipse(center, radius, angle, segments, scaleX, scaleY);
    // The rim includes the point after a full turn. For 4 segments it has 5 points, and the
    // closing line has practically no length. With the centre as a sixth point, the last two lines
    // run from the rim to the centre and back to the first point.
    const std::int64_t rimPoints = std::int64_t{segments} + 1;
    addLines(drawLineToCenter ? rimPoints + 1 : rimPoints, true, color,
             [&](std::int64_t i) { return i < rimPoints ? rim(i) : center; });
}

void DrawNode::drawCircle(const Vec2& center, float radius, float angle, unsigned int segments,
                          bool drawLineToCenter, const Color4F& color) {
    drawCircle(center, radius, angle, segments, drawLineToCenter, 1, 1, color);
}

void DrawNode::drawQuadBezier(const Vec2& origin, const Vec2& control, const Vec2& destination,
                              unsigned int segments, const Color4F& color) {
    // The same curve with one control point more.
    drawCubicBezier(origin, (origin + control * 2) / 3, (destination + control * 2) / 3, destination,
                    segments, color);
}

void DrawNode::drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2,
                               const Vec2& destination, unsigned int segments, const Color4F& color) {
    // 10 segments need 11 points. With 0 segments there are none, which also avoids the division
    // by zero below.
    addLines(segments > 0 ? std::int64_t{segments} + 1 : 0, false, color, [&](std::int64_t i) {
        // Ends exactly on the destination, free of rounding.
        if (i == segments)
            return destination;
        // The weights of the four points add up to 1: at t = 0.5 they are 1/8, 3/8, 3/8 and 1/8.
        const float t = static_cast<float>(i) / static_cast<float>(segments);
        const float s = 1 - t;
        return origin * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) +
               destination * (t * t * t);
    });
}

void DrawNode::drawCardinalSpline(PointArray* config, float tension, unsigned int segments,
                                  const Color4F& color) {
    const std::int64_t points = config->count();
    if (points == 0 || segments == 0)
        return;
    addLines(std::int64_t{segments} + 1, false, color, [&](std::int64_t i) {
        // These values serve the last point, i == segments: the final control point's section at
        // its end.
        std::int64_t p = points - 1;
        float t = 1;
        if (i < segments) {
            // Spreads the segments evenly over the control points. With 4 control points and 8
            // segments, i = 3 gives a place of 1.5, so p = 1 and t = 0.5, halfway through the
            // section that begins at point 1.
            const float place =
                static_cast<float>(i) / static_cast<float>(segments) * static_cast<float>(points);
            p = static_cast<std::int64_t>(place);
            t = place - static_cast<float>(p);
        }
        const auto at = [config](std::int64_t index) { return config->getControlPointAtIndex(index); };
        // The indexes reach from -1 to one past the count, so this relies on
        // getControlPointAtIndex accepting indexes outside the array.
        return cardinalSplineAt(at(p - 1), at(p), at(p + 1), at(p + 2), tension, t);
    });
}

void DrawNode::drawCatmullRom(PointArray* points, unsigned int segments, const Color4F& color) {
    drawCardinalSpline(points, 0.5f, segments, color);
}

// Filled shapes

template <class PointAt>
void DrawNode::addFan(std::int64_t points, const Color4F& color, PointAt pointAt) {
    // All triangles share the first point: 5 points give 0-1-2, 0-2-3 and 0-3-4, which is 9
    // vertices. This fills convex outlines properly; a hollow one can be covered outside its edge.
    // Fewer than 3 points draw nothing.
    const std::int64_t triangles = points - 2;
    Vertex* vertex = triangles > 0 ? reserve(_triangles, 3 * triangles) : nullptr;
    if (!vertex)
        return;
    const Color4B bytes(color);
    const Vec2 first = pointAt(0);
    Vec2 from = pointAt(1);
    for (std::int64_t i = 2; i < points; ++i) {
        const Vec2 to = pointAt(i);
        // The empty texture coordinates have length 0, so nothing of these triangles is cut away.
        for (const Vec2& corner : {first, from, to})
            *vertex++ = {corner, bytes, {}};
        from = to;
    }
    _triangles.count += 3 * triangles;
}

void DrawNode::drawTriangle(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Color4F& color) {
    const Vec2 points[] = {p1, p2, p3};
    drawSolidPoly(points, 3, color);
}

void DrawNode::drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color) {
    const Vec2 points[] = {origin, {destination.x, origin.y}, destination, {origin.x, destination.y}};
    drawSolidPoly(points, 4, color);
}

void DrawNode::drawSolidPoly(const Vec2* points, unsigned int numberOfPoints, const Color4F& color) {
    addFan(numberOfPoints, color, [points](std::int64_t i) { return points[i]; });
}

void DrawNode::drawSolidCircle(const Vec2& center, float radius, float angle, unsigned int segments,
                               float scaleX, float scaleY, const Color4F& color) {
    // Fewer than 3 segments draw nothing, and addFan returns before it asks for a point, which
    // covers 0 as well.
    addFan(segments, color, ellipse(center, radius, angle, segments, scaleX, scaleY));
}

void DrawNode::drawSolidCircle(const Vec2& center, float radius, float angle, unsigned int segments,
                               const Color4F& color) {
    drawSolidCircle(center, radius, angle, segments, 1, 1, color);
}

void DrawNode::drawDot(const Vec2& position, float radius, const Color4F& color) {
    Vertex* vertex = reserve(_triangles, 6);
    if (!vertex)
        return;
    const Color4B bytes(color);
    // The corners of a square around the disc, in units of the radius. As texture coordinates they
    // reach a length of 1 at the middle of each side and about 1.41 at the corners, so cutting
    // beyond 1 leaves the disc.
    const Vec2 a(-1, -1), b(-1, 1), c(1, 1), d(1, -1);
    for (const Vec2& corner : {a, b, c, a, c, d})
        *vertex++ = {position + corner * radius, bytes, texCoord(corner)};
    _triangles.count += 6;
}

void DrawNode::drawSegment(const Vec2& from, const Vec2& to, float radius, const Color4F& color) {
    Vertex* vertex = reserve(_triangles, 18);
    if (!vertex)
        return;
    const Color4B bytes(color);
    // A unit vector across the segment. From (0, 0) to (10, 0) it is (0, 1), and t is (-1, 0).
    const Vec2 n = perpendicular(to - from).getNormalized();
    const Vec2 t = perpendicular(n); // points back, from the end to the start

    // Two squares whose outer corners are cut round, and the body between them.
    struct Corner {
        const Vec2& center;
        Vec2 offset;
    };
    // c0 to c3 form the cap at the end, and c4 to c7 the one at the start. For a segment from (0,
    // 0) to (10, 0) with radius 2, c0 is (12, -2) and c7 is (-2, 2).
    const Corner c0{to, -(n + t)}, c1{to, n - t}, c2{to, -n}, c3{to, n};
    const Corner c4{from, -n}, c5{from, n}, c6{from, t - n}, c7{from, n + t};
    // Six triangles: two for the end cap, two for the body, two for the start cap. Across the body
    // the coordinates run between -n and n, never longer than 1, so it stays whole.
    for (const Corner& corner : {c0, c1, c2, c3, c1, c2, c3, c4, c2, c3, c4, c5, c6, c4, c5, c6, c7, c5})
        *vertex++ = {corner.center + corner.offset * radius, bytes, texCoord(corner.offset)};
    _triangles.count += 18;
}

void DrawNode::drawPolygon(const Vec2* verts, int count, const Color4F& fillColor, float borderWidth,
                           const Color4F& borderColor) {
    ENGINE_ASSERT(count >= 0, "invalid count value");
    // The fill goes into the batch before the border, which is thus drawn over it.
    drawSolidPoly(verts, count, fillColor);
    if (count < 3 || borderColor.a <= 0 || borderWidth <= 0)
        return;

    // Each edge gets a strip of two triangles.
    Vertex* vertex = reserve(_triangles, std::int64_t{6} * count);
    if (!vertex)
        return;
    const Color4B bytes(borderColor);
    const auto normalFrom = [=](int i) { // of the edge that begins at a vertex
        return perpendicular(verts[(i + 1) % count] - verts[i]).getNormalized();
    };
    // The offset at a corner that lies at distance 1 from both edges, so that neighbouring strips
    // meet. For the unit normals (1, 0) and (0, 1) it is (1, 1); for two equal normals it is that
    // normal.
    const auto miter = [](const Vec2& e, const Vec2& f) { return (e + f) / (e.dot(f) + 1); };

    Vec2 normal = normalFrom(0);
    // Vertex 0 lies between the closing edge and the first one.
    Vec2 offset = miter(normalFrom(count - 1), normal) * borderWidth;
    for (int i = 0; i < count; ++i) {
        const int j = (i + 1) % count;
        const Vec2 nextNormal = normalFrom(j);
        const Vec2 nextOffset = miter(normal, nextNormal) * borderWidth;
        // The strip reaches equally far to both sides, so the winding of the polygon doesn't
        // matter, although it decides which side the normals face.
        const Vertex inner0{verts[i] - offset, bytes, texCoord(-normal)};
        const Vertex inner1{verts[j] - nextOffset, bytes, texCoord(-normal)};
        const Vertex outer0{verts[i] + offset, bytes, texCoord(normal)};
        const Vertex outer1{verts[j] + nextOffset, bytes, texCoord(normal)};
        for (const Vertex& corner : {inner0, inner1, outer1, inner0, outer0, outer1})
            *vertex++ = corner;
        // The next edge begins with the offset this one ended with, so the strips share their
        // corners.
        normal = nextNormal;
        offset = nextOffset;
    }
    _triangles.count += std::int64_t{6} * count;
}

} // namespace engine
