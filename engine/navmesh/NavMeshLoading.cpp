/*
 * Loads a navigation mesh in a fixed order: the off-mesh connections, the mesh and its tile cache,
 * the tiles, and then the crowd and the query that work on the mesh. A step that fails ends the
 * loading with false, except for a single tile, which is passed over.
 */
#include "engine/navmesh/NavMesh.h"

#include "engine/files/FileUtils.h"
#include "engine/navmesh/TileCacheSet.h"

#include <algorithm>

namespace engine {

NavMesh* NavMesh::create(const std::string& navFilePath, const std::string& geomFilePath) {
    auto* navMesh = new NavMesh;
    return finishCreate(navMesh, navMesh->initWithFilePath(navFilePath, geomFilePath));
}

bool NavMesh::initWithFilePath(const std::string& navFilePath, const std::string& geomFilePath) {
    _navFilePath = navFilePath;
    _geomFilePath = geomFilePath;
    return read();
}

bool NavMesh::read() {
    // _meshProcess points to _geomData and is called while tiles are built, so the connections
    // have to be there first.
    return loadGeomFile() && loadNavMeshFile();
}

bool NavMesh::loadGeomFile() {
    Data file;
    if (FileUtils::getInstance()->getContents(_geomFilePath, &file) != FileUtils::Status::Success)
        return false;
    _geomData = readGeomData(file.getBytes(), file.getBytes() + file.getSize());
    return true;
}

bool NavMesh::loadNavMeshFile() {
    constexpr int QUERY_NODES = 2048;
    const Data file = FileUtils::getInstance()->getDataFromFile(_navFilePath);
    const auto set = TileCacheSet::parse({file.getBytes(), static_cast<std::size_t>(file.getSize())});
    if (!set)
        return false;

    const dtTileCacheParams& params = set->header.cacheParams;
    if (dtStatusFailed(_mesh.init(&set->header.meshParams)) ||
        dtStatusFailed(_tileCache.init(&params, &_allocator, &_compressor, &_meshProcess)))
        return false;
    for (const auto tile : set->tiles)
        addTile(tile);

    // A walkable radius of 0 with cells of 0.3 gives 0.3.
    const float maxAgentRadius = std::max(params.walkableRadius, params.cs); // the crowd aborts on 0
    if (!_crowd.init(MAX_AGENTS, maxAgentRadius, &_mesh) || dtStatusFailed(_query.init(&_mesh, QUERY_NODES)))
        return false;
    // The slots start as null, as many as the crowd and the tile cache can hold.
    _agents.resize(MAX_AGENTS);
    _obstacles.resize(params.maxObstacles);
    return true;
}

/// A tile that is refused or cannot be built leaves a hole in the mesh.
void NavMesh::addTile(std::span<const unsigned char> tile) {
    // The cache keeps the tile beyond the life of the file's data and releases it with dtFree,
    // hence a copy from dtAlloc.
    auto* data = static_cast<unsigned char*>(dtAlloc(tile.size(), DT_ALLOC_PERM));
    if (!data)
        return;
    std::ranges::copy(tile, data);
    dtCompressedTileRef reference = 0;
    // The cache owns the copy only if it accepts it.
    if (dtStatusFailed(_tileCache.addTile(data, tile.size(), DT_COMPRESSEDTILE_FREE_DATA, &reference)))
        dtFree(data);
    else
        _tileCache.buildNavMeshTile(reference, &_mesh);
}

} // namespace engine
