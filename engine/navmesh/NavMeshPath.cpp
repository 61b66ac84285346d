/*
 * Turns a start and an end into ground points about STEP_LENGTH apart, with the corners between
 * them. findPath puts a PathWalk on the stack; it asks Detour for a corridor of polygons and then
 * moves _position from corner to corner, cutting off the front of the corridor as it goes. The
 * walk stops at the target, when the corridor runs out or when MAX_POINTS are noted. The points
 * are appended, so what the vector already holds stays in front of them.
 */
#include "engine/navmesh/NavMesh.h"

#include "engine/navmesh/DetourPoint.h"
#include "engine/navmesh/PathSteering.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <span>

namespace engine {

namespace {

// A start or end with no polygon in this box around it gives no path, and no points.
constexpr Vec3 SEARCH_HALF_EXTENTS(2, 4, 2);
constexpr int MAX_CORRIDOR = 256;
constexpr int MAX_POINTS = 2048;
constexpr float STEP_LENGTH = 0.5f;
constexpr float ARRIVAL_DISTANCE = 0.01f;

/// Walks a path from corner to corner, and notes where it treads.
class PathWalk {
public:
    PathWalk(const dtNavMeshQuery& query, std::vector<Vec3>& points) : _query(query), _points(points) {}

    void walk(const Vec3& start, const Vec3& end) {
        if (!findCorridor(start, end))
            return;
        note(_position);
        // The corridor can be empty here although the last corner was passed, namely when an
        // off-mesh connection was its last polygon.
        while (_length > 0 && _noted < MAX_POINTS && walkToCorner())
            note(_position);
    }

private:
    dtPolyRef polygonNear(const Vec3& point) const {
        dtPolyRef polygon = 0;
        _query.findNearestPoly(floats(point), floats(SEARCH_HALF_EXTENTS), &_filter, &polygon, nullptr);
        return polygon;
    }

    Vec3 closestPoint(dtPolyRef polygon, const Vec3& point) const {
        // Set beforehand, so that a polygon that Detour refuses gives back the point itself.
        Vec3 closest = point;
        _query.closestPointOnPoly(polygon, floats(point), floats(closest), nullptr);
        return closest;
    }

    bool findCorridor(const Vec3& start, const Vec3& end) {
        const dtPolyRef first = polygonNear(start);
        _query.findPath(first, polygonNear(end), floats(start), floats(end), &_filter, _corridor, &_length,
                        MAX_CORRIDOR);
        if (_length == 0)
            return false;
        _position = closestPoint(first, start);
        // When the end cannot be reached, Detour's corridor stops at the polygon it found nearest
        // to it, and the walk then ends at the point of that polygon closest to the end.
        _target = closestPoint(_corridor[_length - 1], end);
        return true;
    }

    /// The way to the next corner is straight. False when the walk is over.
    bool walkToCorner() {
        Vec3 corner;
        unsigned char flags = 0;
        dtPolyRef polygon = 0; // the one that the way enters there
        // Where tiles meet, several corners may be underfoot; what follows is seen from the next polygon.
        while (!getSteerTarget(&_query, floats(_position), floats(_target), ARRIVAL_DISTANCE, _corridor,
                               _length, floats(corner), flags, polygon)) {
            dropPolygons(1);
            if (_length == 0)
                return false;
        }

        // The polygons under the way, up to the one that begins at the corner. The search starts
        // at the second entry, so the span holds at least one polygon, which onGround needs. If
        // the polygon is not in the corridor, the span is the whole of it.
        const std::span below(_corridor, std::find(_corridor + 1, _corridor + _length, polygon));
        const Vec3 way = corner - _position;
        const float distance = way.length();
        // The corner itself is left to the code below and to walk. A distance of 1.2 gives points
        // at 0.5 and 1.0; a distance of 1.0 gives just 0.5, since a second one would fall on the
        // corner.
        for (float walked = STEP_LENGTH; walked + ARRIVAL_DISTANCE < distance && _noted < MAX_POINTS;
             walked += STEP_LENGTH)
            note(onGround(_position + way * (walked / distance), below));

        if (flags & DT_STRAIGHTPATH_END) {
            note(_target);
            return false;
        }
        if (flags & DT_STRAIGHTPATH_OFFMESH_CONNECTION) {
            crossConnection(polygon);
            return true;
        }
        // Cuts the corridor so that it begins at the corner's polygon: A B C D with corner polygon
        // C becomes C D. This has to come before standAt, which takes the height from the first
        // polygon.
        _length = fixupCorridor(_corridor, _length, MAX_CORRIDOR, &polygon, 1);
        standAt(corner);
        return true;
    }

    /// From the front of the corridor.
    void dropPolygons(int count) {
        // A count that reaches the length or goes beyond it leaves the corridor empty.
        _length = std::shift_left(_corridor, _corridor + _length, count) - _corridor;
    }

    Vec3 onGround(const Vec3& point, std::span<const dtPolyRef> polygons) const {
        const auto closest = [&](dtPolyRef polygon) { return closestPoint(polygon, point); };
        const auto gap = [&](const Vec3& ground) {
            return std::hypot(ground.x - point.x, ground.z - point.z);
        };
        // The way is level, so a point may hang above or below the ground. The polygon whose
        // closest point is least shifted sideways is the one beneath it, and gives the height.
        return std::ranges::min(polygons | std::views::transform(closest), {}, gap);
    }

    void standAt(const Vec3& point) {
        _position = point;
        // On the very edge of a polygon Detour may find no height.
        if (_length > 0 && dtStatusFailed(_query.getPolyHeight(_corridor[0], floats(point), &_position.y)))
            _position.y = closestPoint(_corridor[0], point).y;
    }

    void crossConnection(dtPolyRef connection) {
        dtPolyRef previous = 0;
        dtPolyRef polygon = _corridor[0];
        int passed = 0;
        // Goes on until polygon is the connection and previous the one before it. For A B X C with
        // connection X, it ends with previous B and passed 3, and the corridor becomes C.
        while (passed < _length && polygon != connection)
            previous = std::exchange(polygon, _corridor[passed++]);
        dropPolygons(passed);

        Vec3 start, end;
        // Detour needs the previous polygon to tell in which direction the connection is crossed,
        // and so which end is the start.
        if (dtStatusFailed(_query.getAttachedNavMesh()->getOffMeshConnectionPolyEndPoints(
                previous, polygon, floats(start), floats(end))))
            return;
        note(start);
        // Makes the count even, so that the far end, which walk notes next, gets an even index
        // within this walk. Read two by two, the points then never pair the start of a connection
        // with its end.
        if (_noted % 2 == 1)
            note(start);
        standAt(end);
    }

    void note(const Vec3& point) {
        if (_noted < MAX_POINTS) {
            _points.push_back(point);
            ++_noted;
        }
    }

    const dtNavMeshQuery& _query;
    const dtQueryFilter _filter;
    std::vector<Vec3>& _points;
    int _noted = 0;
    // Only the first _length entries count. The front one is where _position stands.
    dtPolyRef _corridor[MAX_CORRIDOR];
    int _length = 0;
    Vec3 _position;
    Vec3 _target;
};

} // namespace

void NavMesh::findPath(const Vec3& start, const Vec3& end, std::vector<Vec3>& pathPoints) {
    PathWalk(_query, pathPoints).walk(start, end);
}

} // namespace engine
