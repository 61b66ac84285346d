#pragma once

#include "engine/physics3d/Physics3DObject.h"
#include "engine/physics3d/btCollider.h"

namespace engine {

struct Physics3DColliderDes {
    Physics3DShape* shape = nullptr;
    bool trigger = false;
    float friction = 0.5f;
    float rollingFriction = 0;
    float restitution = 0;
    float hitFraction = 1;
    float ccdSweptSphereRadius = 0;
    float ccdMotionThreshold = 0;
};

/// A volume that only its node moves. As a trigger it lets objects through, and reports those whose bounding
/// box begins or ceases to overlap its own.
class Physics3DCollider : public Physics3DObject {
public:
    using TriggerCallback = std::function<void(Physics3DObject* other)>;

    /// Null without a shape.
    static Physics3DCollider* create(const Physics3DColliderDes* description);
    bool init(const Physics3DColliderDes* description);

    btCollider* getGhostObject() const { return static_cast<btCollider*>(getCollisionObject()); }
    Mat4 getWorldTransform() const override;

    bool isTrigger() const { return hasCollisionFlag(btCollisionObject::CF_NO_CONTACT_RESPONSE); }
    void setTrigger(bool trigger) { setCollisionFlag(btCollisionObject::CF_NO_CONTACT_RESPONSE, trigger); }

    /// Called after a step and after an object has left the world. They may change the world.
    TriggerCallback triggerEnterCallback;
    TriggerCallback triggerExitCallback;

protected:
    Physics3DCollider() = default;
};

} // namespace engine
