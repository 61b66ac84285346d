#pragma once

#include <BulletCollision/CollisionDispatch/btGhostObject.h>

namespace engine {

class Physics3DCollider;
class Physics3DObject;

/// The ghost object of a collider. It tells the world of the overlaps that begin and end.
class btCollider : public btGhostObject {
public:
    explicit btCollider(Physics3DCollider* collider) : _collider(collider) {}

    void addOverlappingObjectInternal(btBroadphaseProxy* otherProxy, btBroadphaseProxy* ownProxy) override;
    void removeOverlappingObjectInternal(btBroadphaseProxy* otherProxy, btDispatcher* dispatcher,
                                         btBroadphaseProxy* ownProxy) override;

    /// Null when the collider's world has no such object.
    Physics3DObject* getPhysicsObject(const btCollisionObject* object) const;

private:
    void report(const btBroadphaseProxy* otherProxy, bool entered);

    Physics3DCollider* _collider;
};

} // namespace engine
