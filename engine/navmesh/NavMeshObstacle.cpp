/*
 * Keeps a cylinder in the tile cache in step with a node. A new position or size is brought in by
 * removing the cylinder and adding another, and the cache may refuse either step. preUpdate
 * therefore tries again at each update, and _changeRefused keeps postUpdate from overwriting the
 * waiting change with the old cylinder.
 */
#include "engine/navmesh/NavMeshObstacle.h"

#include "engine/navmesh/NavMesh.h"

namespace engine {

NavMeshObstacle* NavMeshObstacle::create(float radius, float height) {
    auto* obstacle = new NavMeshObstacle;
    return finishCreate(obstacle, obstacle->initWith(radius, height));
}

const std::string& NavMeshObstacle::getNavMeshObstacleComponentName() {
    static const std::string name = "___NavMeshObstacleComponent___";
    return name;
}

bool NavMeshObstacle::initWith(float radius, float height) {
    _radius = radius;
    _height = height;
    setName(getNavMeshObstacleComponentName());
    return true;
}

void NavMeshObstacle::join(NavMesh& navMesh) {
    navMesh.addNavMeshObstacle(this);
}

void NavMeshObstacle::leave(NavMesh& navMesh) {
    navMesh.removeNavMeshObstacle(this);
}

void NavMeshObstacle::addTo(TileCache* tileCache) {
    _tileCache = tileCache;
    tryToAdd();
}

void NavMeshObstacle::removeFrom(TileCache*) {
    // record() reads _tileCache, so this comes before the pointer is cleared.
    if (record())
        _tileCache->remove(_reference);
    _tileCache = nullptr;
    _reference = NO_REFERENCE;
    _changeRefused = false;
}

const dtTileCacheObstacle* NavMeshObstacle::record() const {
    return _reference == NO_REFERENCE ? nullptr : _tileCache->getObstacleByRef(_reference);
}

void NavMeshObstacle::tryToAdd() {
    _reference = _tileCache->tryToAdd(ownerPositionInWorld(), _radius, _height).value_or(NO_REFERENCE);
}

void NavMeshObstacle::preUpdate(float) {
    // Once the node no longer drives the obstacle, a refused change is given up, and syncToNode
    // may bring the old cylinder's values back.
    if (!record())
        tryToAdd();
    else if (getSyncFlag() & SYNC_NODE_TO_MESH)
        syncToObstacle();
    else
        _changeRefused = false;
}

void NavMeshObstacle::postUpdate(float) {
    if (getSyncFlag() & SYNC_MESH_TO_NODE)
        syncToNode();
}

void NavMeshObstacle::syncToObstacle() {
    if (!record())
        return;
    const dtObstacleCylinder& cylinder = record()->cylinder;
    const bool changed = Vec3(cylinder.pos) != ownerPositionInWorld() || cylinder.radius != _radius ||
                         cylinder.height != _height;
    _changeRefused = changed && !_tileCache->tryToRemove(_reference);
    // If the adding is refused, no record is left; syncToNode then leaves radius and height alone,
    // and the next preUpdate adds the cylinder with them.
    if (changed && !_changeRefused)
        tryToAdd();
}

void NavMeshObstacle::syncToNode() {
    if (!record() || _changeRefused)
        return;
    const dtObstacleCylinder& cylinder = record()->cylinder;
    _radius = cylinder.radius;
    _height = cylinder.height;
    placeOwner(Vec3(cylinder.pos));
}

} // namespace engine
