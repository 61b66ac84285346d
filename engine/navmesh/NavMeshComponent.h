#pragma once

#include "engine/math/Mat4.h"
#include "engine/scene/Component.h"

namespace engine {

class NavMesh;

/// What agents and obstacles share: they are part of the scene's mesh while their node is in the scene, and
/// they and the node follow each other.
class NavMeshComponent : public Component {
public:
    enum SyncFlag { SYNC_NONE, SYNC_NODE_TO_MESH, SYNC_MESH_TO_NODE, SYNC_BOTH };

    SyncFlag getSyncFlag() const { return _syncFlag; }
    void setSyncFlag(SyncFlag flag) { _syncFlag = flag; }

    /// The mesh in which it has a slot, or null.
    NavMesh* getNavMesh() const { return _navMesh; }

    void onEnter() override;
    void onExit() override;
    void onRemove() override;

protected:
    NavMeshComponent() = default;

    virtual void join(NavMesh& navMesh) = 0;
    virtual void leave(NavMesh& navMesh) = 0;

    Vec3 ownerPositionInWorld() const;
    /// From the world into the space in which the owner has its position.
    Mat4 worldToParent() const;
    void placeOwner(const Vec3& positionInWorld);

private:
    friend class NavMesh;

    SyncFlag _syncFlag = SYNC_BOTH;
    NavMesh* _navMesh = nullptr;
};

} // namespace engine
