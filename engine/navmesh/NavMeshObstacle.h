#pragma once

#include "engine/navmesh/NavMeshComponent.h"
#include "engine/navmesh/TileCache.h"

namespace engine {

/// Cuts a cylinder that stands on its node out of the scene's mesh. The tile cache takes only so many changes
/// at a time and rebuilds one tile in an update, so the mesh follows some frames later.
class NavMeshObstacle : public NavMeshComponent {
public:
    static constexpr dtObstacleRef NO_REFERENCE = 0xffffffff;

    static NavMeshObstacle* create(float radius, float height);
    static const std::string& getNavMeshObstacleComponentName();
    bool initWith(float radius, float height);

    float getRadius() const { return _radius; }
    void setRadius(float radius) { _radius = radius; }
    float getHeight() const { return _height; }
    void setHeight(float height) { _height = height; }

    /// The tile cache's name for the cylinder; every change makes a new one. There is none while
    /// the cylinder waits for its turn or stands beside the mesh.
    dtObstacleRef getObstacleRef() const { return _reference; }

    void syncToObstacle();
    void syncToNode();

protected:
    NavMeshObstacle() = default;

private:
    friend class NavMesh;

    void join(NavMesh& navMesh) override;
    void leave(NavMesh& navMesh) override;
    void addTo(TileCache* tileCache);
    void removeFrom(TileCache* tileCache);

    void preUpdate(float dt);
    void postUpdate(float dt);

    const dtTileCacheObstacle* record() const;
    void tryToAdd();

    float _radius = 0;
    float _height = 0;
    TileCache* _tileCache = nullptr;
    dtObstacleRef _reference = NO_REFERENCE;
    /// The cylinder in the tile cache is out of date, and its removal was refused.
    bool _changeRefused = false;
};

} // namespace engine
