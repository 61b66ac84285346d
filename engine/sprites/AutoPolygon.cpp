/*
 * Turns the visible part of a picture into a triangle mesh with texture coordinates.
 * generateTriangles passes an outline from stage to stage: trace walks around the solid pixels,
 * reduce drops points, expand grows the outline and clips it to the rectangle, triangulate builds
 * the mesh and calculateUV fills in where it lies on the picture. Pixels count downwards from the
 * top of the picture, while outlines are in points and count upwards from the lower left corner of
 * the rectangle. Clipping and triangulation work in whole numbers, so outlines are converted on
 * the way in and clipped ones back again.
 */
#include "engine/sprites/AutoPolygon.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/images/PixelFormat.h"
#include "engine/scene/Node.h"
#include "engine/sprites/Triangulation.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <stack>
#include <utility>
#include <vector>

namespace engine {

namespace {

using Outline = AutoPolygon::Outline;

constexpr float UNITS_PER_POINT = 10; // of the whole numbers that polygons are clipped in
constexpr std::size_t MIN_POINTS = 3;
// Indices are unsigned shorts, so 65535 is the highest vertex that a triangle can name.
constexpr std::size_t MAX_VERTICES = 65536;

/// The part of a picture that is looked at, in pixels.
struct Area {
    const Image& image;
    int left, top, right, bottom;
    int threshold;

    // The bounds are tested first, so a corner on the edge of the area reads no pixel outside it
    // and sees transparent space there. That keeps the walk inside, provided the area itself lies
    // within the picture. The fourth of the four bytes of a pixel is its alpha, which has to
    // exceed the threshold: at 255 nothing is solid.
    bool isSolid(int x, int y) const {
        return x >= left && x < right && y >= top && y < bottom &&
               image.getData()[(static_cast<std::size_t>(y) * image.getWidth() + x) * 4 + 3] > threshold;
    }
};

/// A corner between pixels, or a step from one to the next.
struct Corner {
    int x, y;
    bool operator==(const Corner&) const = default;
};

/// The lower left corner of the first solid pixel.
bool findStart(const Area& area, Corner& start) {
    // Rows are searched from the top and from the left, so nothing above the pixel found or
    // directly left of it is solid. The end of the walk in marchSquare relies on this.
    for (int y = area.top; y < area.bottom; ++y)
        for (int x = area.left; x < area.right; ++x)
            if (area.isSolid(x, y)) {
                start = {x, y + 1};
                return true;
            }
    return false;
}

/// Walks around the solid pixels, which stay on the left hand. The outline is in points, from the lower left
/// corner of the area.
Outline marchSquare(const Area& area, float scaleFactor) {
    // A single pixel at 0, 0 starts at corner (0, 1). The sums 2, 1, 4 and 8 then lead right, up,
    // left and down, back to the start. With a scale of 1 and the bottom at 1, the outline is (1,
    // 0), (1, 1), (0, 1), (0, 0), which is counterclockwise with y upwards.
    Corner start{};
    if (!findStart(area, start)) {
        log("image is all transparent!");
        return {};
    }

    // By the solid pixels around a corner: 1 upper left, 2 upper right, 4 lower left, 8 lower right.
    constexpr Corner UP{0, -1}, DOWN{0, 1}, LEFT{-1, 0}, RIGHT{1, 0}, NONE{0, 0};
    constexpr Corner steps[] = {NONE, UP, RIGHT, RIGHT, LEFT, UP, RIGHT, RIGHT,
                                DOWN, UP, DOWN,  DOWN,  LEFT, UP, LEFT,  NONE};
    Outline outline;
    Corner corner = start;
    Corner previous = DOWN; // the walk ends as it begins, coming down beside the first solid pixel
    do {
        const auto [x, y] = corner;
        const int around = area.isSolid(x - 1, y - 1) | area.isSolid(x, y - 1) << 1 |
                           area.isSolid(x - 1, y) << 2 | area.isSolid(x, y) << 3;
        Corner step = steps[around];
        // Where two pixels touch by their corners only, a turn to the right leads over to the other one.
        if (around == 6 || around == 9)
            step = {-previous.y, previous.x};
        corner = {x + step.x, y + step.y};
        // Another step in the same direction makes the last point a mere part of a straight line,
        // so it is replaced. The outline is still empty if the very first step goes down, like the
        // assumed previous one.
        if (step == previous && !outline.empty())
            outline.pop_back();
        outline.push_back(Vec2(corner.x - area.left, area.bottom - corner.y) / scaleFactor);
        // The start can be passed twice where two pixels touch there by their corners. Only the
        // arrival from above closes the outline, hence the test of the direction as well.
        previous = step;
    } while (corner != start || previous != DOWN);
    return outline;
}

float perpendicularDistance(const Vec2& point, const Vec2& from, const Vec2& to) {
    const Vec2 line = to - from;
    const float length = line.length();
    // The cross product is the area of the parallelogram, and dividing by its base gives the
    // height: from (0, 0) to (4, 0), the point (1, 3) gives 12 / 4 = 3. Where both ends coincide
    // there is no line, and the plain distance is used.
    return length > 0 ? std::abs(line.cross(point - from)) / length : from.distance(point);
}

/// Leaves out points that lie closer than epsilon to the line between those that stay.
Outline rdp(const Outline& points, float epsilon) {
    // Needs at least one point, and an epsilon that is not negative: with a negative one, a part
    // without a farthest point would be split at its own first point and come back forever.
    // limitEpsilon sees to that. The stack of index ranges replaces recursion, so long outlines do
    // not use up the call stack.
    std::vector<bool> kept(points.size());
    kept.front() = kept.back() = true;
    std::stack<std::pair<std::size_t, std::size_t>> parts;
    parts.emplace(0, points.size() - 1);
    while (!parts.empty()) {
        const auto [first, last] = parts.top();
        parts.pop();
        std::size_t farthest = first;
        float distance = 0;
        for (std::size_t i = first + 1; i < last; ++i) {
            const float d = perpendicularDistance(points[i], points[first], points[last]);
            if (d > distance) {
                distance = d;
                farthest = i;
            }
        }
        if (distance > epsilon) {
            kept[farthest] = true;
            parts.emplace(first, farthest);
            parts.emplace(farthest, last);
        }
    }
    Outline result;
    for (std::size_t i = 0; i < points.size(); ++i)
        if (kept[i])
            result.push_back(points[i]);
    return result;
}

// The cast cuts off what is finer than a tenth of a point: 1.25 becomes 12 units, and toPoints
// makes 1.2 of it. Number and order of the points stay the same, which triangulate depends on.
ClipperLib::Path toUnits(const Outline& points) {
    ClipperLib::Path path;
    for (const Vec2& point : points)
        path.emplace_back(static_cast<ClipperLib::cInt>(point.x * UNITS_PER_POINT),
                          static_cast<ClipperLib::cInt>(point.y * UNITS_PER_POINT));
    return path;
}

Outline toPoints(const ClipperLib::Path& path) {
    Outline points;
    for (const ClipperLib::IntPoint& point : path)
        points.emplace_back(point.X / UNITS_PER_POINT, point.Y / UNITS_PER_POINT);
    return points;
}

// The result points into the tree, which has to outlive it. It is null for an empty tree.
const ClipperLib::Path* firstOuterContour(const ClipperLib::PolyTree& tree) {
    const ClipperLib::PolyNode* node = tree.GetFirst();
    while (node && node->IsHole())
        node = node->GetNext();
    return node ? &node->Contour : nullptr;
}

} // namespace

PolygonInfo AutoPolygon::generatePolygon(const std::string& filename, const Rect& rect, float epsilon,
                                         int threshold) {
    return AutoPolygon(filename).generateTriangles(rect, epsilon, threshold);
}

AutoPolygon::AutoPolygon(const std::string& filename)
    : _filename(filename), _scaleFactor(Director::getInstance()->getContentScaleFactor()) {
    // Loading has to come first, because hasPixels asks for the format that it sets. A picture of
    // another format is only logged; trace then returns an empty outline, and so generateTriangles
    // an empty mesh.
    if (!_image.initWithImageFile(filename) || !hasPixels())
        log("unsupported format, currently only supports rgba8888");
}

bool AutoPolygon::hasPixels() const {
    return _image.getPixelFormat() == backend::PixelFormat::RGBA8888;
}

PolygonInfo AutoPolygon::generateTriangles(const Rect& rect, float epsilon, int threshold) const {
    const Rect pixels = getRealRect(rect);
    const Outline outline = trace(pixels, threshold);
    if (outline.empty())
        return {};

    // Reducing may cut corners by up to epsilon, so growing comes after it to make up for that.
    // The coordinates are written into the vertices of the finished mesh.
    PolygonInfo polygon = triangulate(expand(reduce(outline, pixels, epsilon), pixels, epsilon));
    calculateUV(pixels, polygon.getTriangles().verts, polygon.getVertCount());
    polygon.setFilename(_filename);
    polygon.setRect(pixels);
    return polygon;
}

Rect AutoPolygon::getRealRect(const Rect& rect) const {
    return rect.equals(Rect::ZERO) ? Rect(0, 0, _image.getWidth(), _image.getHeight())
                                   : withinPicture(rect * _scaleFactor);
}

// Edges are cut to whole pixels, not the size: a left edge of 1.5 and a width of 1.5 give the
// edges 1 and 3, two pixels wide. A rectangle beside the picture ends up without size.
Rect AutoPolygon::withinPicture(const Rect& rect) const {
    const auto limit = [](float edge, int length) { return std::trunc(clampf(edge, 0, length)); };
    const float left = limit(rect.getMinX(), _image.getWidth());
    const float top = limit(rect.getMinY(), _image.getHeight());
    return {left, top, limit(rect.getMaxX(), _image.getWidth()) - left,
            limit(rect.getMaxY(), _image.getHeight()) - top};
}

float AutoPolygon::limitEpsilon(float epsilon, const Rect& rect) const {
    // Half the shorter side in points is the most: 40 by 20 pixels at a scale of 2 allow 5.
    return clampf(epsilon, 0, std::min(rect.size.width, rect.size.height) / _scaleFactor / 2);
}

Outline AutoPolygon::trace(const Rect& rect, int threshold) const {
    if (!hasPixels())
        return {};
    const Rect pixels = withinPicture(rect);
    return marchSquare({_image, static_cast<int>(pixels.getMinX()), static_cast<int>(pixels.getMinY()),
                        static_cast<int>(pixels.getMaxX()), static_cast<int>(pixels.getMaxY()), threshold},
                       _scaleFactor);
}

Outline AutoPolygon::reduce(const Outline& points, const Rect& rect, float epsilon) const {
    constexpr std::size_t FEW_POINTS = 8;
    if (points.size() < MIN_POINTS) {
        log("AUTOPOLYGON: cannot reduce points for %s that has less than 3 points in input, e: %f",
            _filename.c_str(), epsilon);
        return {};
    }
    if (points.size() <= FEW_POINTS) {
        log("AUTOPOLYGON: cannot reduce points for %s e: %f", _filename.c_str(), epsilon);
        return points;
    }

    epsilon = limitEpsilon(epsilon, rect);
    Outline result = rdp(points, epsilon);
    // The outline began somewhere on a straight line.
    const Vec2 last = result.back();
    // The last point is the corner where the walk began, and rdp keeps both ends. If it lies just
    // above the first, the two are merged: with an epsilon of 4, (0, 2) and (0, 3) become (0, 3).
    if (last.y > result.front().y && last.distance(result.front()) < epsilon * 0.5f) {
        result.front().y = last.y;
        result.pop_back();
    }
    return result.size() < MIN_POINTS ? points : result; // it can be flatter than epsilon
}

Outline AutoPolygon::expand(const Outline& points, const Rect& rect, float epsilon) const {
    if (points.size() < MIN_POINTS) {
        log("AUTOPOLYGON: cannot expand points for %s with less than 3 points, e: %f", _filename.c_str(),
            epsilon);
        return {};
    }

    epsilon = limitEpsilon(epsilon, rect);
    if (epsilon * UNITS_PER_POINT < 0.5f) // not growing, clipping would cut it where it touches itself
        return points;

    ClipperLib::PolyTree grown;
    ClipperLib::ClipperOffset offset(2, 0.25);
    offset.AddPath(toUnits(points), ClipperLib::jtMiter, ClipperLib::etClosedPolygon);
    offset.Execute(grown, epsilon * UNITS_PER_POINT);

    ClipperLib::PolyTree clipped;
    if (const ClipperLib::Path* contour = firstOuterContour(grown)) {
        const auto [width, height] = rect.size / _scaleFactor;
        ClipperLib::Clipper clipper;
        // Keeps the result from touching itself at a vertex, as the triangulation needs a simple
        // outline.
        clipper.StrictlySimple(true);
        clipper.AddPath(*contour, ClipperLib::ptSubject, true);
        clipper.AddPath(toUnits({{0, 0}, {width, 0}, {width, height}, {0, height}}), ClipperLib::ptClip,
                        true);
        clipper.Execute(ClipperLib::ctIntersection, clipped);
    }
    if (const ClipperLib::Path* contour = firstOuterContour(clipped))
        return toPoints(*contour);
    log("AUTOPOLYGON: Clipper failed to expand the points");
    return points;
}

PolygonInfo AutoPolygon::triangulate(const Outline& points) const {
    if (points.size() < MIN_POINTS) {
        log("AUTOPOLYGON: cannot triangulate %s with less than 3 points", _filename.c_str());
        return {};
    }
    if (points.size() > MAX_VERTICES) {
        log("AUTOPOLYGON: %s has an outline of %zu points, which are too many", _filename.c_str(),
            points.size());
        return {};
    }

    std::vector<V3F_C4B_T2F> vertices;
    for (const Vec2& point : points)
        vertices.push_back({{point.x, point.y, 0}, Color4B::WHITE, {}});
    PolygonInfo polygon;
    // One vertex was made for each point in the same order, so the indices of the triangulation
    // fit them. The namespace is spelled out because the method hides the function of that name.
    polygon.setMesh(std::move(vertices), engine::triangulate(toUnits(points)));
    return polygon;
}

void AutoPolygon::calculateUV(const Rect& rect, V3F_C4B_T2F* verts, std::size_t count) const {
    ENGINE_ASSERT(hasPixels(), "please specify width and height for this AutoPolygon instance");
    // Vertices count up from the lower edge and texture rows down from the top, so y is taken from
    // the bottom. With a rectangle at (10, 20) of 30 by 40 pixels, a picture of 100 by 100 and a
    // scale of 2, the vertex (5, 5) gets (20 / 100, (60 - 10) / 100) = (0.2, 0.5).
    for (V3F_C4B_T2F& vertex : std::span(verts, count))
        vertex.texCoord = {(rect.getMinX() + vertex.position.x * _scaleFactor) / _image.getWidth(),
                           (rect.getMaxY() - vertex.position.y * _scaleFactor) / _image.getHeight()};
}

} // namespace engine
