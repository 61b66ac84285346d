/*
 * Turns Bullet's overlap bookkeeping into trigger events. Bullet calls the two overrides when a
 * pair of bounding boxes begins or ceases to overlap, also while an object is being inserted or
 * removed. They only queue an event with the world, because Bullet is still at work.
 */
#include "engine/physics3d/btCollider.h"

#include "engine/physics3d/Physics3DCollider.h"
#include "engine/physics3d/Physics3DWorld.h"

namespace engine {

void btCollider::addOverlappingObjectInternal(btBroadphaseProxy* otherProxy, btBroadphaseProxy* ownProxy) {
    // The base class ignores an object that it already has, so only a grown count means a new
    // overlap.
    const int known = getNumOverlappingObjects();
    btGhostObject::addOverlappingObjectInternal(otherProxy, ownProxy);
    if (getNumOverlappingObjects() > known)
        report(otherProxy, true);
}

void btCollider::removeOverlappingObjectInternal(btBroadphaseProxy* otherProxy, btDispatcher* dispatcher,
                                                 btBroadphaseProxy* ownProxy) {
    // Likewise, removing an unknown object leaves the count as it was and reports nothing.
    const int known = getNumOverlappingObjects();
    btGhostObject::removeOverlappingObjectInternal(otherProxy, dispatcher, ownProxy);
    if (getNumOverlappingObjects() < known)
        report(otherProxy, false);
}

Physics3DObject* btCollider::getPhysicsObject(const btCollisionObject* object) const {
    const Physics3DWorld* world = _collider->getPhysicsWorld();
    return world ? world->getPhysicsObject(object) : nullptr;
}

void btCollider::report(const btBroadphaseProxy* otherProxy, bool entered) {
    Physics3DWorld* world = _collider->getPhysicsWorld();
    // A collider without a world, or one that is no trigger, keeps its overlaps but queues no
    // event.
    if (world && _collider->isTrigger())
        world->addTriggerEvent(_collider, static_cast<btCollisionObject*>(otherProxy->m_clientObject),
                               entered);
}

} // namespace engine
