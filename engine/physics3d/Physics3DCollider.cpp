/*
 * Builds a collider from a description: init() makes the Bullet object, gives it the shape and
 * applies the settings, and create() hands the outcome to finishCreate().
 */
#include "engine/physics3d/Physics3DCollider.h"

#include "engine/physics3d/Physics3D.h"

namespace engine {

Physics3DCollider* Physics3DCollider::create(const Physics3DColliderDes* description) {
    auto* collider = new Physics3DCollider;
    return finishCreate(collider, collider->init(description));
}

bool Physics3DCollider::init(const Physics3DColliderDes* description) {
    if (!description->shape)
        return false;
    // Has to come first, since getGhostObject() and the setters below reach through the collision
    // object that adopt() stores.
    adopt(OBJTYPE_COLLIDER, std::make_unique<btCollider>(this), description->shape);
    getGhostObject()->setCollisionShape(description->shape->getbtShape());
    setTrigger(description->trigger);
    setFriction(description->friction);
    setRollingFriction(description->rollingFriction);
    setRestitution(description->restitution);
    setHitFraction(description->hitFraction);
    setCcdSweptSphereRadius(description->ccdSweptSphereRadius);
    setCcdMotionThreshold(description->ccdMotionThreshold);
    return true;
}

Mat4 Physics3DCollider::getWorldTransform() const {
    return convertbtTransformToMat4(getGhostObject()->getWorldTransform());
}

} // namespace engine
