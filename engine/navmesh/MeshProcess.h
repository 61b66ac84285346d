#pragma once

#include <recastnavigation/DetourTileCache.h>

namespace engine {

struct GeomData;

/// Finishes each tile that is built: marks its ground as walkable and offers it the off-mesh connections.
class MeshProcess : public dtTileCacheMeshProcess {
public:
    explicit MeshProcess(const GeomData* geomData) : _geomData(geomData) {}

    void process(dtNavMeshCreateParams* params, unsigned char* polyAreas, unsigned short* polyFlags) override;

private:
    const GeomData* _geomData;
};

} // namespace engine
