/*
 * Lets callers steer a body through forces, impulses and velocities, all held by the Chipmunk body
 * with no copy kept here. While Chipmunk integrates, updateVelocity applies gravity and the speed
 * limits, and update() is a separate pass for the body's own damping. A getter therefore reads
 * whatever the last step or setter left.
 */
#include "engine/base/Log.h"
#include "engine/physics/PhysicsBody.h"

namespace engine {

void PhysicsBody::updateVelocity(cpBody* body, cpVect gravity, cpFloat damping, cpFloat dt) {
    auto* self = static_cast<PhysicsBody*>(cpBodyGetUserData(body));
    self->_cachedImpulses.forgetIfLighter(body);
    // A kinematic body keeps the velocity it was given: neither gravity nor the limits below touch
    // it.
    if (cpBodyGetType(body) == CP_BODY_TYPE_KINEMATIC)
        return;
    cpBodyUpdateVelocity(body, self->isGravityEnabled() ? gravity : cpvzero, damping, dt);

    // Chipmunk's setters are slow, since they look at all that the body touches.
    const cpVect velocity = cpBodyGetVelocity(body);
    // Comparing squares spares a root: with a limit of 10, (6, 9) gives 117 > 100 and is shortened
    // to length 10.
    if (const cpFloat limit = self->getVelocityLimit(); cpvlengthsq(velocity) > limit * limit)
        cpBodySetVelocity(body, cpvclamp(velocity, limit));
    const cpFloat spin = cpBodyGetAngularVelocity(body);
    if (const cpFloat limit = self->getAngularVelocityLimit(); cpfabs(spin) > limit)
        cpBodySetAngularVelocity(body, cpfclamp(spin, -limit, limit));
}

void PhysicsBody::update(float delta) {
    // Setting a velocity wakes a body, so one at rest is left out to let it sleep on.
    if ((_linearDamping == 0 && _angularDamping == 0) || !_dynamic || isResting())
        return;
    cpBody* body = getCPBody();
    // The clamp keeps strong damping from reversing the motion: 90 over 1/60 s gives a factor of
    // -0.5, which becomes 0.
    cpBodySetVelocity(body, cpvmult(cpBodyGetVelocity(body), cpfclamp01(1 - delta * _linearDamping)));
    cpBodySetAngularVelocity(body, cpBodyGetAngularVelocity(body) * cpfclamp01(1 - delta * _angularDamping));
}

void PhysicsBody::applyForce(const Vec2& force, const Vec2& offset) {
    // Force and offset are both in the body's own axes, so they turn with it.
    if (_dynamic && _mass.value != PHYSICS_INFINITY)
        cpBodyApplyForceAtLocalPoint(getCPBody(), PhysicsHelper::point2cpv(force),
                                     PhysicsHelper::point2cpv(offset));
}

void PhysicsBody::resetForces() {
    cpBodySetForce(getCPBody(), cpvzero);
}

void PhysicsBody::applyImpulse(const Vec2& impulse, const Vec2& offset) {
    cpBodyApplyImpulseAtLocalPoint(getCPBody(), PhysicsHelper::point2cpv(impulse),
                                   PhysicsHelper::point2cpv(offset));
}

void PhysicsBody::applyTorque(float torque) {
    cpBodySetTorque(getCPBody(), torque);
}

void PhysicsBody::setVelocity(const Vec2& velocity) {
    if (cpBodyGetType(getCPBody()) == CP_BODY_TYPE_STATIC)
        return log("physics warning: you can't set velocity for a static body.");
    cpBodySetVelocity(getCPBody(), PhysicsHelper::point2cpv(velocity));
}

Vec2 PhysicsBody::getVelocity() {
    return PhysicsHelper::cpv2point(cpBodyGetVelocity(getCPBody()));
}

void PhysicsBody::setAngularVelocity(float velocity) {
    if (cpBodyGetType(getCPBody()) == CP_BODY_TYPE_STATIC)
        return log("physics warning: you can't set angular velocity for a static body.");
    cpBodySetAngularVelocity(getCPBody(), velocity);
}

float PhysicsBody::getAngularVelocity() {
    return PhysicsHelper::cpfloat2float(cpBodyGetAngularVelocity(getCPBody()));
}

// The spin counts too: at 2 rad/s, a point 3 units from the centre gains 6 units per second.
Vec2 PhysicsBody::getVelocityAtLocalPoint(const Vec2& point) {
    return PhysicsHelper::cpv2point(
        cpBodyGetVelocityAtLocalPoint(getCPBody(), PhysicsHelper::point2cpv(point)));
}

Vec2 PhysicsBody::getVelocityAtWorldPoint(const Vec2& point) {
    return PhysicsHelper::cpv2point(
        cpBodyGetVelocityAtWorldPoint(getCPBody(), PhysicsHelper::point2cpv(point)));
}

} // namespace engine
