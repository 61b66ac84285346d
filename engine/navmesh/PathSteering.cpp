/*
 * Reads and edits corridors in arrays that the caller owns, and keeps no state between calls.
 * getSteerTarget picks the next corner from the few that Detour finds along the straightened path.
 * The two fixup functions change the array in place, so the caller must go on with the length they
 * return.
 */
#include "engine/navmesh/PathSteering.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

namespace {

bool isNeighbour(const dtMeshTile& tile, const dtPoly& polygon, dtPolyRef other) {
    constexpr int MAX_NEIGHBOURS = 16;
    int seen = 0;
    // Links without a polygon are passed over and do not count towards the limit.
    for (unsigned int i = polygon.firstLink; i != DT_NULL_LINK && seen < MAX_NEIGHBOURS;
         i = tile.links[i].next) {
        if (tile.links[i].ref == 0)
            continue;
        if (tile.links[i].ref == other)
            return true;
        ++seen;
    }
    return false;
}

} // namespace

bool inRange(const float* a, const float* b, float r, float h) {
    const float dx = b[0] - a[0];
    const float dz = b[2] - a[2];
    return dx * dx + dz * dz < r * r && std::abs(b[1] - a[1]) < h;
}

bool getSteerTarget(const dtNavMeshQuery* query, const float* start, const float* end,
                    float minTargetDistance, const dtPolyRef* corridor, int length, float* steerPosition,
                    unsigned char& steerFlags, dtPolyRef& steerPolygon, float* outCorners,
                    int* outCornerCount) {
    // Large enough that in practice only the distance along the ground decides.
    constexpr float ANY_HEIGHT = 1000;
    float corners[MAX_STEER_CORNERS * 3];
    unsigned char flags[MAX_STEER_CORNERS];
    dtPolyRef polygons[MAX_STEER_CORNERS];
    int count = 0;
    query->findStraightPath(start, end, corridor, length, corners, flags, polygons, &count,
                            MAX_STEER_CORNERS);
    // The corners are handed out even if all of them are already reached and the result is false.
    // Without corners, the outputs keep their old values.
    if (count > 0 && outCorners && outCornerCount) {
        std::copy_n(corners, count * 3, outCorners);
        *outCornerCount = count;
    }

    for (int i = 0; i < count; ++i) {
        const float* corner = &corners[i * 3];
        // A connection is taken even when it is underfoot, since it still has to be crossed.
        if (!(flags[i] & DT_STRAIGHTPATH_OFFMESH_CONNECTION) &&
            inRange(corner, start, minTargetDistance, ANY_HEIGHT))
            continue;
        std::ranges::copy(std::initializer_list<float>{corner[0], start[1], corner[2]}, steerPosition);
        steerFlags = flags[i];
        steerPolygon = polygons[i];
        return true;
    }
    return false;
}

int fixupCorridor(dtPolyRef* corridor, int length, int capacity, const dtPolyRef* visited, int visitedCount) {
    const dtPolyRef* visitedEnd = visited + visitedCount;
    // Searching from the back finds the furthest shared polygon, so as much as possible of the old
    // front goes. With corridor A B C D and visited A B E, the shared one is B, and the result is
    // E B C D.
    for (int furthest = length - 1; furthest >= 0; --furthest) {
        const dtPolyRef* common = std::find(visited, visitedEnd, corridor[furthest]);
        if (common == visitedEnd)
            continue;
        // If space is short, the latest visited polygons win, and the far end of the corridor is
        // cut off.
        const int required = std::min<int>(visitedEnd - common, capacity);
        const int kept = std::min(length - furthest - 1, capacity - required);
        // The tail must move before the front is overwritten, and the two ranges may overlap.
        std::memmove(corridor + required, corridor + furthest + 1, kept * sizeof(dtPolyRef));
        std::reverse_copy(visitedEnd - required, visitedEnd, corridor);
        return required + kept;
    }
    return length;
}

int fixupShortcuts(dtPolyRef* corridor, int length, const dtNavMeshQuery* query) {
    constexpr int LOOK_AHEAD = 6;
    const dtMeshTile* tile = nullptr;
    const dtPoly* first = nullptr;
    if (length < 3 ||
        dtStatusFailed(query->getAttachedNavMesh()->getTileAndPolyByRef(corridor[0], &tile, &first)))
        return length;

    // Tries the longest cut first, and stops before index 1, which follows the first polygon
    // anyway. If in A B C D E the polygon D borders on A, the result is A D E.
    for (int cut = std::min(LOOK_AHEAD, length) - 1; cut > 1; --cut)
        if (isNeighbour(*tile, *first, corridor[cut]))
            return std::copy(corridor + cut, corridor + length, corridor + 1) - corridor;
    return length;
}

} // namespace engine
