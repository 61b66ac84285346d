#pragma once

#include "engine/navmesh/FastLZCompressor.h"
#include "engine/navmesh/GeomData.h"
#include "engine/navmesh/MeshProcess.h"
#include "engine/navmesh/NavMeshDebugDraw.h"
#include "engine/navmesh/TileCache.h"
#include "engine/navmesh/TileScratch.h"
#include "engine/scene/SceneNavigation.h"

#include <recastnavigation/DetourCrowd.h>

#include <span>
#include <string>
#include <vector>

namespace engine {

class NavMeshAgent;
class NavMeshObstacle;

/// The ground of a scene that can be walked on, with the agents that walk it and the obstacles that are cut
/// out of it. It is loaded from a file of tiles and a text file of off-mesh connections.
class NavMesh : public SceneNavigation {
public:
    static constexpr int MAX_AGENTS = 128;

    static NavMesh* create(const std::string& navFilePath, const std::string& geomFilePath);
    bool initWithFilePath(const std::string& navFilePath, const std::string& geomFilePath);
    ~NavMesh() override;

    /// The components call these when their node enters and leaves. One that finds no free slot stays
    /// outside.
    void addNavMeshAgent(NavMeshAgent* agent);
    void removeNavMeshAgent(NavMeshAgent* agent);
    void addNavMeshObstacle(NavMeshObstacle* obstacle);
    void removeNavMeshObstacle(NavMeshObstacle* obstacle);

    void update(float dt) override;

    /// Appends points along the ground, at every half unit and every corner, up to the end or as near to it
    /// as the ground leads. Appends nothing when either point is far from the mesh.
    void findPath(const Vec3& start, const Vec3& end, std::vector<Vec3>& pathPoints);

    void setDebugDrawEnable(bool enabled) { _debugDrawEnabled = enabled; }
    bool isDebugDrawEnabled() const { return _debugDrawEnabled; }
    void debugDraw(Renderer* renderer) override;

protected:
    NavMesh() = default;

private:
    bool read();
    bool loadGeomFile();
    bool loadNavMeshFile();
    void addTile(std::span<const unsigned char> tile);

    void dtDraw();
    void drawObstacles();
    void drawAgents();
    void drawOffMeshConnections();

    // Each of these uses some of those before it.
    GeomData _geomData;
    TileScratch _allocator;
    FastLZCompressor _compressor;
    MeshProcess _meshProcess{&_geomData};
    dtNavMesh _mesh;
    dtNavMeshQuery _query;
    dtCrowd _crowd;
    TileCache _tileCache;

    // A null is a free slot; the others are retained.
    std::vector<NavMeshAgent*> _agents;
    std::vector<NavMeshObstacle*> _obstacles;

    NavMeshDebugDraw _debugDraw;
    bool _debugDrawEnabled = false;
    std::string _navFilePath;
    std::string _geomFilePath;
};

} // namespace engine
