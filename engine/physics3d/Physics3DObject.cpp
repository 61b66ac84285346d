/*
 * Holds what bodies and colliders share: the Bullet object, its shape and flags, and a weak link
 * to a world. The link outlasts the stay in that world, so it takes _listed as well to tell
 * whether the object is inside.
 */
#include "engine/physics3d/Physics3DObject.h"

#include "engine/physics3d/Physics3DWorld.h"

namespace engine {

void Physics3DObject::setPhysicsWorld(Physics3DWorld* world) {
    if (getPhysicsWorld() == world)
        return;
    // The world may hold the last reference, and dropping the object would then end it halfway
    // through.
    const Held<Physics3DObject> held(this);
    Physics3DWorld* former = _listed ? getPhysicsWorld() : nullptr;
    if (former)
        former->dropObject(this);
    _world = world ? world->_links.link() : std::weak_ptr<Physics3DWorld>();
    if (former)
        former->deliverTriggerEvents(); // last, since a callback may put the object back
}

void Physics3DObject::setCollisionCallback(CollisionCallback callback) {
    _collisionCallback = std::move(callback);
    if (Physics3DWorld* world = getPhysicsWorld())
        world->objectsChanged();
}

void Physics3DObject::adopt(Physics3DObjType type, std::unique_ptr<btCollisionObject> object,
                            Physics3DShape* shape) {
    _type = type;
    _collisionObject = std::move(object);
    // Bullet keeps only a pointer to the shape, so the object has to hold it.
    _shape = shape;
}

bool Physics3DObject::hasCollisionFlag(int flag) const {
    return _collisionObject && (_collisionObject->getCollisionFlags() & flag);
}

void Physics3DObject::setCollisionFlag(int flag, bool set) {
    const int flags = _collisionObject->getCollisionFlags();
    _collisionObject->setCollisionFlags(set ? flags | flag : flags & ~flag);
}

} // namespace engine
