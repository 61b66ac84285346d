#pragma once

#include "engine/base/Vector.h"
#include "engine/physics3d/Physics3DCollider.h"
#include "engine/physics3d/WeakLinks.h"
#include "engine/scene/ScenePhysics3D.h"

#include <deque>
#include <memory>
#include <vector>

class btCollisionConfiguration;
class btCollisionDispatcher;
class btConstraintSolver;
class btDiscreteDynamicsWorld;
class btRigidBody;

namespace engine {

class Physics3DComponent;
class Physics3DConstraint;
class Physics3DDebugDrawer;

struct Physics3DWorldDes {
    bool debugDrawEnabled = false;
    Vec3 gravity{0, -9.8f, 0};
};

/// Simulates the 3D objects of a scene and keeps their nodes in step. Callbacks run only when Bullet has
/// returned, so they may add and remove anything.
class Physics3DWorld : public ScenePhysics3D {
public:
    struct HitResult {
        Vec3 position;
        Vec3 normal;
        Physics3DObject* object = nullptr;
    };

    static Physics3DWorld* create(const Physics3DWorldDes* description);
    bool init(const Physics3DWorldDes* description);
    /// Calls no callbacks.
    ~Physics3DWorld() override;

    Vec3 getGravity() const;
    void setGravity(const Vec3& gravity);

    /// Overlaps that begin here are reported by the next step.
    void addPhysics3DObject(Physics3DObject* object);
    /// Overlaps that end here are reported before the call returns.
    void removePhysics3DObject(Physics3DObject* object);
    void removeAllPhysics3DObjects();
    const Vector<Physics3DObject*>& getPhysicsObjects() const { return _objects; }
    Physics3DObject* getPhysicsObject(const btCollisionObject* collisionObject) const;

    void addPhysics3DConstraint(Physics3DConstraint* constraint, bool disableCollisionsBetweenBodies);
    void removePhysics3DConstraint(Physics3DConstraint* constraint);
    void removeAllPhysics3DConstraints();

    void stepSimulate(float dt) override;

    /// Both find the closest hit. A miss makes the result's object null and leaves the rest of it alone.
    bool rayCast(const Vec3& start, const Vec3& end, HitResult* result) const;
    /// The shape has to be convex.
    bool sweepShape(Physics3DShape* shape, const Mat4& start, const Mat4& end, HitResult* result) const;

    void setDebugDrawEnable(bool enabled);
    bool isDebugDrawEnabled() const override;
    void debugDraw(Renderer* renderer) override;

protected:
    Physics3DWorld();

private:
    // These tell the world what has happened to them; its lists are its own.
    friend class btCollider;
    friend class Physics3DComponent;
    friend class Physics3DConstraint;
    friend class Physics3DObject;
    friend class Physics3DRigidBody;

    struct TriggerEvent {
        TriggerEvent(Physics3DCollider* collider, Physics3DObject* other, bool entered)
            : collider(collider), other(other), entered(entered) {}

        Held<Physics3DCollider> collider;
        Held<Physics3DObject> other;
        bool entered;
    };

    /// Before that of the nearest node above, or first of all.
    void addComponent(Physics3DComponent* component);
    void removeComponent(Physics3DComponent* component) { std::erase(_components, component); }
    void addTriggerEvent(Physics3DCollider* collider, const btCollisionObject* other, bool entered) {
        _triggerEvents.emplace_back(collider, getPhysicsObject(other), entered);
    }

    void admitAsDynamic(btRigidBody* body);
    void wakeNeighbours(const btCollisionObject* object);
    void takeOutOfSimulation(Physics3DObject* object);
    void dropObject(Physics3DObject* object);
    void dropAllObjects();
    void objectsChanged() { _collisionCheckStale = _ghostPairCallbackStale = true; }

    void forgetConstraint(Physics3DConstraint* constraint);
    void updateConstraint(Physics3DConstraint* constraint);
    void updateConstraintsOf(const Physics3DObject* object);

    void setGhostPairCallback();
    void forEachComponent(void (Physics3DComponent::*step)());
    void deliverTriggerEvents();
    bool needCollisionChecking();
    void collisionChecking();
    std::vector<Physics3DCollisionInfo> collectCollisions() const;

    template <class Closest>
    bool fillHitResult(const Closest& closest, const btCollisionObject* hit, HitResult* result) const;

    // Each of Bullet's parts uses those before it.
    std::unique_ptr<btCollisionConfiguration> _collisionConfiguration;
    std::unique_ptr<btCollisionDispatcher> _dispatcher;
    btGhostPairCallback _ghostPairCallback;
    std::unique_ptr<btBroadphaseInterface> _broadphase;
    std::unique_ptr<btConstraintSolver> _solver;
    std::unique_ptr<Physics3DDebugDrawer> _debugDrawer;
    std::unique_ptr<btDiscreteDynamicsWorld> _dynamicsWorld;

    Vector<Physics3DObject*> _objects;
    Vector<Physics3DConstraint*> _constraints;
    std::vector<Physics3DComponent*> _components;
    std::deque<TriggerEvent> _triggerEvents;

    bool _collisionCheckNeeded = false;
    bool _collisionCheckStale = false;
    bool _ghostPairCallbackStale = false;
    WeakLinks<Physics3DWorld> _links{this};
};

} // namespace engine
