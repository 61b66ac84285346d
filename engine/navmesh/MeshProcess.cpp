/*
 * Adjusts the polygons of a tile and points its build parameters at the shared connection arrays.
 * Only pointers are set, so the GeomData must stay alive and in place while tiles are built.
 */
#include "engine/navmesh/MeshProcess.h"

#include "engine/navmesh/GeomData.h"

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourTileCacheBuilder.h>

namespace engine {

void MeshProcess::process(dtNavMeshCreateParams* params, unsigned char* polyAreas,
                          unsigned short* polyFlags) {
    constexpr unsigned char GROUND_AREA = 0;
    constexpr unsigned short WALKABLE_FLAG = 1;
    for (int i = 0; i < params->polyCount; ++i) {
        if (polyAreas[i] == DT_TILECACHE_WALKABLE_AREA)
            polyAreas[i] = GROUND_AREA;
        // Tested after the change above, so it covers converted polygons as well as those that had
        // this area already. Others keep their flags.
        if (polyAreas[i] == GROUND_AREA)
            polyFlags[i] = WALKABLE_FLAG;
    }

    params->offMeshConVerts = _geomData->offMeshConVerts;
    params->offMeshConRad = _geomData->offMeshConRads;
    params->offMeshConFlags = _geomData->offMeshConFlags;
    params->offMeshConAreas = _geomData->offMeshConAreas;
    params->offMeshConDir = _geomData->offMeshConDirs;
    params->offMeshConUserID = _geomData->offMeshConIds;
    params->offMeshConCount = _geomData->offMeshConCount;
}

} // namespace engine
