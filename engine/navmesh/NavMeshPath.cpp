#include "engine/navmesh/NavMesh.h"

#include "engine/navmesh/DetourPoint.h"
#include "engine/navmesh/PathSteering.h"

#include <algorithm>

namespace engine {

namespace {

constexpr Vec3 SEARCH_HALF_EXTENTS(2, 4, 2);
constexpr int MAX_CORRIDOR = 256;
constexpr int MAX_POINTS = 2048;
constexpr int MAX_VISITED = 16;
constexpr float STEP_LENGTH = 0.5f;
constexpr float ARRIVAL_DISTANCE = 0.01f;
constexpr float ARRIVAL_HEIGHT = 1;

/// Walks a path step by step, as an agent would, and notes where it treads.
class PathWalk {
public:
    PathWalk(const dtNavMeshQuery& query, std::vector<Vec3>& points) : _query(query), _points(points) {}

    void walk(const Vec3& start, const Vec3& end) {
        if (!findCorridor(start, end))
            return;
        note(_position);
        while (_length > 0 && _noted < MAX_POINTS && step())
            note(_position);
    }

private:
    dtPolyRef polygonNear(const Vec3& point) const {
        dtPolyRef polygon = 0;
        _query.findNearestPoly(floats(point), floats(SEARCH_HALF_EXTENTS), &_filter, &polygon, nullptr);
        return polygon;
    }

    Vec3 closestPoint(dtPolyRef polygon, const Vec3& point) const {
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
        _target = closestPoint(_corridor[_length - 1], end);
        return true;
    }

    /// False when the walk is over.
    bool step() {
        Vec3 corner;
        unsigned char flags = 0;
        dtPolyRef polygon = 0;
        if (!getSteerTarget(&_query, floats(_position), floats(_target), ARRIVAL_DISTANCE, _corridor, _length,
                            floats(corner), flags, polygon))
            return false;

        const bool stopsThere = flags & (DT_STRAIGHTPATH_END | DT_STRAIGHTPATH_OFFMESH_CONNECTION);
        const Vec3 way = corner - _position;
        const float distance = way.length();
        moveTowards(_position + way * (stopsThere && distance < STEP_LENGTH ? 1 : STEP_LENGTH / distance));

        if (!stopsThere || !inRange(floats(_position), floats(corner), ARRIVAL_DISTANCE, ARRIVAL_HEIGHT))
            return true;
        if (flags & DT_STRAIGHTPATH_END) {
            note(_target);
            return false;
        }
        crossConnection(polygon);
        return true;
    }

    void moveTowards(const Vec3& goal) {
        Vec3 reached = _position;
        dtPolyRef visited[MAX_VISITED];
        int visitedCount = 0;
        _query.moveAlongSurface(_corridor[0], floats(_position), floats(goal), &_filter, floats(reached),
                                visited, &visitedCount, MAX_VISITED);
        _length = fixupCorridor(_corridor, _length, MAX_CORRIDOR, visited, visitedCount);
        _length = fixupShortcuts(_corridor, _length, &_query);
        standAt(reached);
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
        while (passed < _length && polygon != connection)
            previous = std::exchange(polygon, _corridor[passed++]);
        _length = std::shift_left(_corridor, _corridor + _length, passed) - _corridor;

        Vec3 start, end;
        if (dtStatusFailed(_query.getAttachedNavMesh()->getOffMeshConnectionPolyEndPoints(
                previous, polygon, floats(start), floats(end))))
            return;
        note(start);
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
