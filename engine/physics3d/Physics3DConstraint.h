#pragma once

#include "engine/base/Ref.h"

#include <BulletDynamics/ConstraintSolver/btTypedConstraint.h>

#include <memory>

namespace engine {

class Physics3DRigidBody;
class Physics3DWorld;

/// Owns a constraint of Bullet's between two bodies, or between a body and the world. The bodies hold the
/// constraint, not the other way round. It acts only while its bodies are in its world.
class Physics3DConstraint : public Ref {
public:
    /// The bodies are those that the constraint was made for. Null without a constraint or a first body.
    static Physics3DConstraint* create(std::unique_ptr<btTypedConstraint> constraint,
                                       Physics3DRigidBody* bodyA, Physics3DRigidBody* bodyB = nullptr);

    btTypedConstraint* getbtContraint() const { return _constraint.get(); }
    /// Null once the body has died.
    Physics3DRigidBody* getBodyA() const { return _bodyA.lock().get(); }
    Physics3DRigidBody* getBodyB() const { return _bodyB.lock().get(); }

protected:
    Physics3DConstraint(std::unique_ptr<btTypedConstraint> constraint, Physics3DRigidBody* bodyA,
                        Physics3DRigidBody* bodyB);

private:
    friend class Physics3DRigidBody;
    friend class Physics3DWorld;

    bool hasBodiesIn(const Physics3DWorld* world) const;
    /// Leaves its world and the lists of its bodies, which may be the end of it.
    void dissolve();

    std::unique_ptr<btTypedConstraint> _constraint;
    std::weak_ptr<Physics3DRigidBody> _bodyA;
    std::weak_ptr<Physics3DRigidBody> _bodyB;
    bool _joinsTwoBodies;

    Physics3DWorld* _world = nullptr;
    bool _disablesCollisions = false;
    bool _simulated = false;
};

} // namespace engine
