/*
 * Gives the scene's mesh as a NavMesh, or null if it is none.
 */
#include "engine/navmesh/NavMesh.h"
#include "engine/scene/Scene.h"

namespace engine {

NavMesh* Scene::getNavMesh() const {
    return dynamic_cast<NavMesh*>(_navMesh);
}

} // namespace engine
