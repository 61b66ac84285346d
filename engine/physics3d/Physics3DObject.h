#pragma once

#include "engine/base/Held.h"
#include "engine/math/Mat4.h"
#include "engine/physics3d/Physics3DShape.h"

#include <BulletCollision/CollisionDispatch/btCollisionObject.h>

#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Physics3DObject;
class Physics3DWorld;

/// Where two objects touch after a step. Both are told with the same record.
struct Physics3DCollisionInfo {
    struct CollisionPoint {
        Vec3 localPointA;
        Vec3 worldPointA;
        Vec3 localPointB;
        Vec3 worldPointB;
        Vec3 worldNormalB;
    };

    Physics3DObject* objectA = nullptr;
    Physics3DObject* objectB = nullptr;
    std::vector<CollisionPoint> points;
};

/// What lives in a 3D world: a rigid body or a collider.
class Physics3DObject : public Ref {
public:
    enum Physics3DObjType { OBJTYPE_NONE, OBJTYPE_RIGID_BODY, OBJTYPE_COLLIDER };
    using CollisionCallback = std::function<void(const Physics3DCollisionInfo&)>;

    virtual Physics3DObjType getObjType() const { return _type; }
    virtual Mat4 getWorldTransform() const = 0;

    /// The world that it is in or was in last, as long as that world lives.
    Physics3DWorld* getPhysicsWorld() const { return _world.lock().get(); }
    /// Takes it out of another world that it is in.
    void setPhysicsWorld(Physics3DWorld* world);

    const CollisionCallback& getCollisionCallback() const { return _collisionCallback; }
    void setCollisionCallback(CollisionCallback callback);
    bool needCollisionCallback() const { return _collisionCallback != nullptr; }

    /// Null for an object that is neither a body nor a collider; the properties below are not for those.
    btCollisionObject* getCollisionObject() const { return _collisionObject.get(); }

    float getFriction() const { return _collisionObject->getFriction(); }
    void setFriction(float friction) { _collisionObject->setFriction(friction); }
    float getRollingFriction() const { return _collisionObject->getRollingFriction(); }
    void setRollingFriction(float friction) { _collisionObject->setRollingFriction(friction); }
    float getRestitution() const { return _collisionObject->getRestitution(); }
    void setRestitution(float restitution) { _collisionObject->setRestitution(restitution); }
    float getHitFraction() const { return _collisionObject->getHitFraction(); }
    void setHitFraction(float fraction) { _collisionObject->setHitFraction(fraction); }
    float getCcdMotionThreshold() const { return _collisionObject->getCcdMotionThreshold(); }
    void setCcdMotionThreshold(float threshold) { _collisionObject->setCcdMotionThreshold(threshold); }
    float getCcdSweptSphereRadius() const { return _collisionObject->getCcdSweptSphereRadius(); }
    void setCcdSweptSphereRadius(float radius) { _collisionObject->setCcdSweptSphereRadius(radius); }

    bool isIn(const Physics3DWorld* world) const { return _listed && getPhysicsWorld() == world; }

protected:
    Physics3DObject() = default;

    void adopt(Physics3DObjType type, std::unique_ptr<btCollisionObject> object, Physics3DShape* shape);
    bool hasCollisionFlag(int flag) const;
    void setCollisionFlag(int flag, bool set);

private:
    friend class Physics3DWorld; // lists it

    Physics3DObjType _type = OBJTYPE_NONE;
    Held<Physics3DShape> _shape;
    std::unique_ptr<btCollisionObject> _collisionObject;
    std::weak_ptr<Physics3DWorld> _world;
    bool _listed = false;
    CollisionCallback _collisionCallback;
};

} // namespace engine
