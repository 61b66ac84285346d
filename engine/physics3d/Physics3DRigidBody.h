#pragma once

#include "engine/base/Vector.h"
#include "engine/physics3d/Physics3DObject.h"
#include "engine/physics3d/WeakLinks.h"

#include <BulletDynamics/Dynamics/btRigidBody.h>

namespace engine {

class Physics3DConstraint;

struct Physics3DRigidBodyDes {
    /// 0 makes a body that nothing moves.
    float mass = 0;
    /// Counts only for a mass of 0; otherwise the shape computes it.
    Vec3 localInertia;
    Physics3DShape* shape = nullptr;
    Mat4 startTransform;
    bool neverSleep = false;
};

/// A body that falls, collides and can be joined to others.
class Physics3DRigidBody : public Physics3DObject {
public:
    /// Null without a shape.
    static Physics3DRigidBody* create(const Physics3DRigidBodyDes* description);
    bool init(const Physics3DRigidBodyDes* description);
    ~Physics3DRigidBody() override;

    btRigidBody* getRigidBody() const { return static_cast<btRigidBody*>(getCollisionObject()); }
    Mat4 getWorldTransform() const override;

    void setActive(bool active);
    /// A kinematic body is moved by its node alone, and pushes the others.
    void setKinematic(bool kinematic);
    bool isKinematic() const { return hasCollisionFlag(btCollisionObject::CF_KINEMATIC_OBJECT); }

    /// The world keeps this list in step with its constraints.
    void addConstraint(Physics3DConstraint* constraint);
    void removeConstraint(Physics3DConstraint* constraint);
    void removeConstraint(unsigned int idx) { removeConstraint(getConstraint(idx)); }
    Physics3DConstraint* getConstraint(unsigned int idx) const;
    unsigned int getConstraintCount() const { return _constraintList.size(); }

    void applyForce(const Vec3& force, const Vec3& relativePosition);
    void applyCentralForce(const Vec3& force);
    void applyImpulse(const Vec3& impulse, const Vec3& relativePosition);
    void applyCentralImpulse(const Vec3& impulse);
    void applyTorque(const Vec3& torque);
    void applyTorqueImpulse(const Vec3& torque);
    Vec3 getTotalForce() const;
    Vec3 getTotalTorque() const;

    Vec3 getLinearVelocity() const;
    void setLinearVelocity(const Vec3& velocity);
    Vec3 getAngularVelocity() const;
    void setAngularVelocity(const Vec3& velocity);
    Vec3 getLinearFactor() const;
    void setLinearFactor(const Vec3& factor);
    Vec3 getAngularFactor() const;
    void setAngularFactor(const Vec3& factor);
    void setAngularFactor(float factor) { awake()->setAngularFactor(factor); }

    float getLinearDamping() const { return getRigidBody()->getLinearDamping(); }
    float getAngularDamping() const { return getRigidBody()->getAngularDamping(); }
    void setDamping(float linear, float angular) { getRigidBody()->setDamping(linear, angular); }
    void applyDamping(float timeStep) { getRigidBody()->applyDamping(timeStep); }

    Vec3 getGravity() const;
    void setGravity(const Vec3& gravity);
    Vec3 getInvInertiaDiagLocal() const;
    void setInvInertiaDiagLocal(const Vec3& inverseInertia);
    float getInvMass() const { return getRigidBody()->getInvMass(); }
    void setMassProps(float mass, const Vec3& inertia);
    Mat4 getCenterOfMassTransform() const;
    void setCenterOfMassTransform(const Mat4& transform);

protected:
    Physics3DRigidBody();

private:
    friend class Physics3DConstraint;
    friend class Physics3DWorld;

    void dissolveConstraints();
    /// Awake, for Bullet moves no body that sleeps.
    btRigidBody* awake();

    std::unique_ptr<btMotionState> _motionState;
    Vector<Physics3DConstraint*> _constraintList;
    WeakLinks<Physics3DRigidBody> _links{this};
};

} // namespace engine
