#pragma once

#include <recastnavigation/DetourNavMeshQuery.h>

namespace engine {

// The steps of a walk along a corridor, which is the list of polygons that a path leads through.

/// The most corners that getSteerTarget looks ahead, and hands out.
inline constexpr int MAX_STEER_CORNERS = 3;

/// Whether two points are less than r apart along the ground and less than h in height.
bool inRange(const float* a, const float* b, float r, float h);

/// Finds the first corner that is not yet reached, or that starts an off-mesh connection, and gives it the
/// height of the start. False when there is none.
bool getSteerTarget(const dtNavMeshQuery* query, const float* start, const float* end,
                    float minTargetDistance, const dtPolyRef* corridor, int length, float* steerPosition,
                    unsigned char& steerFlags, dtPolyRef& steerPolygon, float* outCorners = nullptr,
                    int* outCornerCount = nullptr);

/// Makes the corridor begin where a move over the visited polygons has ended. Returns its new length.
int fixupCorridor(dtPolyRef* corridor, int length, int capacity, const dtPolyRef* visited, int visitedCount);

/// Cuts out a small loop that comes back to a neighbour of the first polygon, as a move beside the corridor
/// can leave it. Returns the new length.
int fixupShortcuts(dtPolyRef* corridor, int length, const dtNavMeshQuery* query);

} // namespace engine
