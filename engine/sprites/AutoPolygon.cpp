#include "engine/sprites/AutoPolygon.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/images/PixelFormat.h"
#include "engine/scene/Node.h"
#include "engine/sprites/Triangulation.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <stack>
#include <utility>
#include <vector>

namespace engine {

namespace {

using Outline = std::vector<Vec2>;

constexpr float UNITS_PER_POINT = 10; // of the whole numbers that polygons are clipped in
constexpr std::size_t MAX_VERTICES = 65536;

/// The part of a picture that is looked at, in pixels.
struct Area {
    const Image& image;
    int left, top, right, bottom;
    int threshold;

    bool isSolid(int x, int y) const {
        return x >= left && x < right && y >= top && y < bottom &&
               image.getData()[(static_cast<std::size_t>(y) * image.getWidth() + x) * 4 + 3] > threshold;
    }
};

/// A corner between pixels, or a step from one to the next.
struct Corner {
    int x, y;
    auto operator<=>(const Corner&) const = default;
};

/// The lower left corner of the first solid pixel.
bool findStart(const Area& area, Corner& start) {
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
Outline trace(const Area& area, float scaleFactor) {
    Corner start{};
    if (!findStart(area, start)) {
        log("image is all transparent!");
        return {};
    }

    // By the solid pixels around a corner: 1 upper left, 2 upper right, 4 lower left, 8 lower right.
    constexpr Corner UP{0, -1}, DOWN{0, 1}, LEFT{-1, 0}, RIGHT{1, 0}, NONE{0, 0};
    constexpr Corner steps[] = {NONE, UP, RIGHT, RIGHT, LEFT, UP, RIGHT, RIGHT,
                                DOWN, UP, DOWN,  DOWN,  LEFT, UP, LEFT,  NONE};
    std::set<Corner> crossings;
    Outline outline;
    Corner corner = start;
    Corner previous = NONE;
    do {
        const auto [x, y] = corner;
        const int around = area.isSolid(x - 1, y - 1) | area.isSolid(x, y - 1) << 1 |
                           area.isSolid(x - 1, y) << 2 | area.isSolid(x, y) << 3;
        Corner step = steps[around];
        // Where two pixels touch by their corners only, the walk comes by twice.
        if ((around == 6 || around == 9) && !crossings.insert(corner).second)
            step = {-step.x, -step.y};
        corner = {x + step.x, y + step.y};
        if (step == previous)
            outline.pop_back();
        outline.push_back(Vec2(corner.x - area.left, area.bottom - corner.y) / scaleFactor);
        previous = step;
    } while (corner != start);
    return outline;
}

float perpendicularDistance(const Vec2& point, const Vec2& from, const Vec2& to) {
    const Vec2 line = to - from;
    const float length = line.length();
    return length > 0 ? std::abs(line.cross(point - from)) / length : from.distance(point);
}

/// Leaves out points that lie closer than epsilon to the line between those that stay.
Outline simplify(const Outline& points, float epsilon) {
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

Outline reduce(const Outline& points, float epsilon) {
    constexpr std::size_t fewPoints = 8;
    if (points.size() <= fewPoints)
        return points;
    Outline result = simplify(points, epsilon);
    // The outline began somewhere on a straight line.
    const Vec2 last = result.back();
    if (last.y > result.front().y && last.distance(result.front()) < epsilon * 0.5f) {
        result.front().y = last.y;
        result.pop_back();
    }
    return result;
}

const ClipperLib::Path* firstOuterContour(const ClipperLib::PolyTree& tree) {
    const ClipperLib::PolyNode* node = tree.GetFirst();
    while (node && node->IsHole())
        node = node->GetNext();
    return node ? &node->Contour : nullptr;
}

/// Moves the outline outwards, but not out of the area.
ClipperLib::Path expand(const Outline& points, const Size& area, float epsilon) {
    const auto toUnits = [](float x, float y) {
        return ClipperLib::IntPoint(static_cast<ClipperLib::cInt>(x * UNITS_PER_POINT),
                                    static_cast<ClipperLib::cInt>(y * UNITS_PER_POINT));
    };
    ClipperLib::Path outline;
    for (const Vec2& point : points)
        outline.push_back(toUnits(point.x, point.y));

    ClipperLib::PolyTree grown;
    ClipperLib::ClipperOffset offset(2, 0.25);
    offset.AddPath(outline, ClipperLib::jtMiter, ClipperLib::etClosedPolygon);
    offset.Execute(grown, epsilon * UNITS_PER_POINT);

    ClipperLib::PolyTree clipped;
    if (const ClipperLib::Path* contour = firstOuterContour(grown)) {
        ClipperLib::Clipper clipper;
        clipper.StrictlySimple(true);
        clipper.AddPath(*contour, ClipperLib::ptSubject, true);
        clipper.AddPath({toUnits(0, 0), toUnits(area.width, 0), toUnits(area.width, area.height),
                         toUnits(0, area.height)},
                        ClipperLib::ptClip, true);
        clipper.Execute(ClipperLib::ctIntersection, clipped);
    }
    if (const ClipperLib::Path* contour = firstOuterContour(clipped))
        return *contour;
    log("AUTOPOLYGON: Clipper failed to expand the points");
    return outline;
}

} // namespace

PolygonInfo AutoPolygon::generatePolygon(const std::string& filename, const Rect& rect, float epsilon,
                                         int threshold) {
    return AutoPolygon(filename).generateTriangles(rect, epsilon, threshold);
}

AutoPolygon::AutoPolygon(const std::string& filename) : _filename(filename) {
    if (!_image.initWithImageFile(filename) || _image.getPixelFormat() != backend::PixelFormat::RGBA8888)
        log("unsupported format, currently only supports rgba8888");
}

PolygonInfo AutoPolygon::generateTriangles(const Rect& rect, float epsilon, int threshold) const {
    if (_image.getPixelFormat() != backend::PixelFormat::RGBA8888)
        return {};

    const float scale = Director::getInstance()->getContentScaleFactor();
    const Rect whole(0, 0, _image.getWidth(), _image.getHeight());
    const Rect wanted = rect.equals(Rect::ZERO) ? whole : rect * scale;
    const Area area{_image,
                    static_cast<int>(std::max(wanted.getMinX(), 0.0f)),
                    static_cast<int>(std::max(wanted.getMinY(), 0.0f)),
                    static_cast<int>(std::min(wanted.getMaxX(), whole.getMaxX())),
                    static_cast<int>(std::min(wanted.getMaxY(), whole.getMaxY())),
                    threshold};
    const Rect pixels(area.left, area.top, area.right - area.left, area.bottom - area.top);

    const Outline outline = trace(area, scale);
    if (outline.empty())
        return {};
    const Size size = pixels.size / scale;
    epsilon = clampf(epsilon, 0, std::min(size.width, size.height) / 2);
    const ClipperLib::Path contour = expand(reduce(outline, epsilon), size, epsilon);
    if (contour.size() > MAX_VERTICES) {
        log("AUTOPOLYGON: %s has an outline of %zu points, which are too many", _filename.c_str(),
            contour.size());
        return {};
    }

    std::vector<V3F_C4B_T2F> vertices;
    for (const ClipperLib::IntPoint& point : contour) {
        const float x = static_cast<float>(point.X) / UNITS_PER_POINT;
        const float y = static_cast<float>(point.Y) / UNITS_PER_POINT;
        vertices.push_back({{x, y, 0},
                            Color4B::WHITE,
                            {(pixels.getMinX() + x * scale) / whole.size.width,
                             (pixels.getMaxY() - y * scale) / whole.size.height}});
    }
    PolygonInfo polygon;
    polygon.setMesh(std::move(vertices), triangulate(contour));
    polygon.setFilename(_filename);
    polygon.setRect(pixels);
    return polygon;
}

} // namespace engine
