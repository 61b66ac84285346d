/*
 * Joins a component to the scene's navigation mesh when its node enters, takes it out on exit or
 * removal, and converts positions between the world and the space of the owner's parent. Agents
 * and obstacles supply join and leave; in a scene without a mesh the component stays outside.
 */
#include "engine/navmesh/NavMeshComponent.h"

#include "engine/scene/Scene.h"

namespace engine {

void NavMeshComponent::onEnter() {
    Component::onEnter();
    const Scene* scene = _owner ? _owner->getScene() : nullptr;
    if (NavMesh* navMesh = scene ? scene->getNavMesh() : nullptr)
        join(*navMesh);
}

void NavMeshComponent::onExit() {
    Component::onExit();
    if (_navMesh)
        leave(*_navMesh);
}

void NavMeshComponent::onRemove() {
    Component::onRemove();
    if (_navMesh)
        leave(*_navMesh);
}

Vec3 NavMeshComponent::ownerPositionInWorld() const {
    ENGINE_ASSERT(_owner, "A component needs a node to be part of a navigation mesh");
    Vec3 position;
    _owner->getNodeToWorldTransform().getTranslation(&position);
    return position;
}

// Without a parent the owner's position is already one in the world, hence the identity.
Mat4 NavMeshComponent::worldToParent() const {
    const Node* parent = _owner ? _owner->getParent() : nullptr;
    return parent ? parent->getWorldToNodeTransform() : Mat4::IDENTITY;
}

void NavMeshComponent::placeOwner(const Vec3& positionInWorld) {
    // The way through the parent and back rounds, which the next frame would take for a move.
    if (positionInWorld == ownerPositionInWorld())
        return;
    Vec3 position;
    worldToParent().transformPoint(positionInWorld, &position);
    _owner->setPosition3D(position);
}

} // namespace engine
