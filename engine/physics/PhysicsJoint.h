#pragma once

#include "engine/physics/PhysicsHelper.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/physics/WriteCache.h"

#include <functional>
#include <memory>

namespace engine {

class PhysicsBody;
class PhysicsWorld;

/// Ties two bodies together, from the first update of the world that it was added to. Until then a kind's
/// getter may be used only after its setter.
///
/// A joint is not counted: it belongs to its bodies, and dies when one of them dies or leaves the world.
class PhysicsJoint {
public:
    virtual ~PhysicsJoint() = 0;
    PhysicsJoint(const PhysicsJoint&) = delete;
    PhysicsJoint& operator=(const PhysicsJoint&) = delete;

    /// Null when a removed joint has outlived the body.
    PhysicsBody* getBodyA() const;
    PhysicsBody* getBodyB() const;
    PhysicsWorld* getWorld() const { return _world; }

    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }
    /// Whether the two bodies collide with each other.
    bool isCollisionEnabled() const { return _collisionEnabled; }
    void setCollisionEnable(bool enable) { _collisionEnabled = enable; }
    /// A negative force is ignored.
    float getMaxForce() const { return _maxForce; }
    void setMaxForce(float force);

    /// Switching an enabled joint off is removeFormWorld(). Only the world's addJoint brings it back.
    bool isEnabled() const { return _enabled; }
    void setEnable(bool enable);
    /// The joint then belongs to the caller.
    void removeFormWorld();

    const std::vector<cpConstraint*>& getCPConstraints() const { return _constraints; }

protected:
    PhysicsJoint() = default;
    bool init(PhysicsBody* a, PhysicsBody* b);

    /// The usual end of a kind's construct().
    template <class Joint>
    static Joint* finishConstruct(Joint* joint, PhysicsBody* a, PhysicsBody* b) {
        std::unique_ptr<Joint> owned(joint);
        return joint->init(a, b) ? owned.release() : nullptr;
    }

    virtual bool createConstraints() { return false; }
    /// Takes ownership; false for null.
    bool addConstraint(cpConstraint* constraint);
    cpBody* cpBodyA() const { return _cpBodyA.get(); }
    cpBody* cpBodyB() const { return _cpBodyB.get(); }

    /// A property of the first constraint, kept in a slot of the write cache while there is none.
    float read(const Optional<float>& slot, cpFloat (*getter)(const cpConstraint*)) const;
    Vec2 read(const Optional<Vec2>& slot, cpVect (*getter)(const cpConstraint*)) const;
    void write(Optional<float>& slot, void (*setter)(cpConstraint*, cpFloat), float value);
    void write(Optional<Vec2>& slot, void (*setter)(cpConstraint*, cpVect), const Vec2& value);

    WriteCache _writeCache;

private:
    friend class PhysicsWorld;

    bool initJoint();
    /// Runs the task once the constraints exist.
    void delay(const std::function<void()>& task);
    void flushDelayTasks();

    bool hasBodies() const { return getBodyA() && getBodyB(); }
    void joinBodies();
    void leaveBodies();
    /// Keeps the constraints in the world's space for as long as Chipmunk can solve them.
    void placeConstraints();

    std::vector<cpConstraint*> _constraints;
    std::vector<std::function<void()>> _delayTasks;
    std::shared_ptr<cpBody> _cpBodyA;
    std::shared_ptr<cpBody> _cpBodyB;
    PhysicsWorld* _world = nullptr;
    bool _enabled = false;
    bool _collisionEnabled = true;
    bool _destroyMark = false;
    bool _needsInit = true;
    int _tag = 0;
    float _maxForce = PHYSICS_INFINITY;
};

} // namespace engine
