/*
 * Wraps a Bullet rigid body: init() builds it from a description, and the accessors convert
 * between engine and Bullet types and pass the call on. Forces, impulses and new velocities go
 * through awake(), because they would have no effect on a body that sleeps. The body also lists
 * the constraints that join it, and dissolves them when it dies. The accessors need the Bullet
 * body that a successful init() leaves behind.
 */
#include "engine/physics3d/Physics3DRigidBody.h"

#include "engine/physics3d/Physics3D.h"
#include "engine/physics3d/Physics3DConstraint.h"
#include "engine/physics3d/Physics3DWorld.h"

#include <LinearMath/btDefaultMotionState.h>

namespace engine {

Physics3DRigidBody* Physics3DRigidBody::create(const Physics3DRigidBodyDes* description) {
    auto* body = new Physics3DRigidBody;
    return finishCreate(body, body->init(description));
}

Physics3DRigidBody::Physics3DRigidBody() = default;

bool Physics3DRigidBody::init(const Physics3DRigidBodyDes* description) {
    if (!description->shape)
        return false;
    btCollisionShape* shape = description->shape->getbtShape();
    btVector3 inertia = convertVec3TobtVector3(description->localInertia);
    // Bullet takes a mass of 0 for a static body. For other masses the shape overwrites the
    // inertia from the description.
    if (description->mass != 0)
        shape->calculateLocalInertia(description->mass, inertia);

    // Made before the body, which reads its first transform from the motion state while it is
    // constructed. The body only points to it; _motionState owns it.
    _motionState =
        std::make_unique<btDefaultMotionState>(convertMat4TobtTransform(description->startTransform));
    adopt(OBJTYPE_RIGID_BODY,
          std::make_unique<btRigidBody>(description->mass, _motionState.get(), shape, inertia),
          description->shape);
    if (description->neverSleep)
        getRigidBody()->setActivationState(DISABLE_DEACTIVATION);
    return true;
}

Physics3DRigidBody::~Physics3DRigidBody() {
    // Bullet's constraints refer to their bodies, so they have to leave the world before the
    // Bullet body goes with the base class.
    dissolveConstraints();
}

void Physics3DRigidBody::dissolveConstraints() {
    // The list is moved away first, because dissolve() calls removeConstraint(), which would
    // otherwise change it under the loop.
    const Vector<Physics3DConstraint*> constraints = std::move(_constraintList);
    for (Physics3DConstraint* constraint : constraints)
        constraint->dissolve();
}

Mat4 Physics3DRigidBody::getWorldTransform() const {
    return convertbtTransformToMat4(getRigidBody()->getWorldTransform());
}

void Physics3DRigidBody::setActive(bool active) {
    // Bullet ignores this for a body in DISABLE_DEACTIVATION, so it changes nothing for one that
    // is kinematic or was made with neverSleep.
    if (getRigidBody())
        getRigidBody()->setActivationState(active ? ACTIVE_TAG : WANTS_DEACTIVATION);
}

// A kinematic body must not fall asleep, or Bullet would stop reading its motion state. Switching
// back leaves the body active and free to sleep, even if it was made with neverSleep.
void Physics3DRigidBody::setKinematic(bool kinematic) {
    setCollisionFlag(btCollisionObject::CF_KINEMATIC_OBJECT, kinematic);
    // Only force takes a body out of the state that never sleeps.
    getRigidBody()->forceActivationState(kinematic ? DISABLE_DEACTIVATION : ACTIVE_TAG);
    // getPhysicsWorld() may also return a world that the body has left, hence the second test.
    if (Physics3DWorld* world = getPhysicsWorld(); isIn(world))
        world->admitAsDynamic(getRigidBody());
}

void Physics3DRigidBody::addConstraint(Physics3DConstraint* constraint) {
    // A constraint is listed once however often it is added, so one removal is enough.
    if (!_constraintList.contains(constraint))
        _constraintList.pushBack(constraint);
}

void Physics3DRigidBody::removeConstraint(Physics3DConstraint* constraint) {
    // dissolve() also calls this after the list has been emptied, so an absent constraint is
    // passed over.
    if (_constraintList.contains(constraint))
        _constraintList.eraseObject(constraint);
}

Physics3DConstraint* Physics3DRigidBody::getConstraint(unsigned int idx) const {
    // Valid indices run from 0 to getConstraintCount() - 1; a body without constraints has none.
    ENGINE_ASSERT(idx < _constraintList.size(), "idx < _constraintList.size()");
    return _constraintList.at(idx);
}

btRigidBody* Physics3DRigidBody::awake() {
    // Without its force argument, activate() passes over static and kinematic bodies.
    getRigidBody()->activate();
    return getRigidBody();
}

// The position is an offset from the centre of mass along the world's axes. With factors of 1, a
// force of (0, 0, 1) at (1, 0, 0) adds a torque of (0, -1, 0).
void Physics3DRigidBody::applyForce(const Vec3& force, const Vec3& relativePosition) {
    awake()->applyForce(convertVec3TobtVector3(force), convertVec3TobtVector3(relativePosition));
}

// Forces add up and act over the coming step, whereas an impulse changes the velocity at once.
void Physics3DRigidBody::applyCentralForce(const Vec3& force) {
    awake()->applyCentralForce(convertVec3TobtVector3(force));
}

void Physics3DRigidBody::applyImpulse(const Vec3& impulse, const Vec3& relativePosition) {
    awake()->applyImpulse(convertVec3TobtVector3(impulse), convertVec3TobtVector3(relativePosition));
}

// The velocity changes by the impulse divided by the mass: with a linear factor of 1, an impulse
// of 10 gives a mass of 2 another 5 units per second.
void Physics3DRigidBody::applyCentralImpulse(const Vec3& impulse) {
    awake()->applyCentralImpulse(convertVec3TobtVector3(impulse));
}

void Physics3DRigidBody::applyTorque(const Vec3& torque) {
    awake()->applyTorque(convertVec3TobtVector3(torque));
}

void Physics3DRigidBody::applyTorqueImpulse(const Vec3& torque) {
    awake()->applyTorqueImpulse(convertVec3TobtVector3(torque));
}

Vec3 Physics3DRigidBody::getTotalForce() const {
    return convertbtVector3ToVec3(getRigidBody()->getTotalForce());
}

Vec3 Physics3DRigidBody::getTotalTorque() const {
    return convertbtVector3ToVec3(getRigidBody()->getTotalTorque());
}

Vec3 Physics3DRigidBody::getLinearVelocity() const {
    return convertbtVector3ToVec3(getRigidBody()->getLinearVelocity());
}

void Physics3DRigidBody::setLinearVelocity(const Vec3& velocity) {
    awake()->setLinearVelocity(convertVec3TobtVector3(velocity));
}

Vec3 Physics3DRigidBody::getAngularVelocity() const {
    return convertbtVector3ToVec3(getRigidBody()->getAngularVelocity());
}

void Physics3DRigidBody::setAngularVelocity(const Vec3& velocity) {
    awake()->setAngularVelocity(convertVec3TobtVector3(velocity));
}

Vec3 Physics3DRigidBody::getLinearFactor() const {
    return convertbtVector3ToVec3(getRigidBody()->getLinearFactor());
}

// Scales the effect of forces and impulses along each world axis: (1, 0, 1) keeps them from moving
// the body up or down.
void Physics3DRigidBody::setLinearFactor(const Vec3& factor) {
    awake()->setLinearFactor(convertVec3TobtVector3(factor));
}

Vec3 Physics3DRigidBody::getAngularFactor() const {
    return convertbtVector3ToVec3(getRigidBody()->getAngularFactor());
}

void Physics3DRigidBody::setAngularFactor(const Vec3& factor) {
    awake()->setAngularFactor(convertVec3TobtVector3(factor));
}

Vec3 Physics3DRigidBody::getGravity() const {
    return convertbtVector3ToVec3(getRigidBody()->getGravity());
}

// This is an acceleration, which Bullet multiplies by the mass, so masses of 1 and 10 fall alike.
void Physics3DRigidBody::setGravity(const Vec3& gravity) {
    awake()->setGravity(convertVec3TobtVector3(gravity));
}

Vec3 Physics3DRigidBody::getInvInertiaDiagLocal() const {
    return convertbtVector3ToVec3(getRigidBody()->getInvInertiaDiagLocal());
}

// Takes reciprocals: a moment of inertia of 2 goes in as 0.5, and 0 keeps torque from turning the
// body about that axis. It does not wake the body.
void Physics3DRigidBody::setInvInertiaDiagLocal(const Vec3& inverseInertia) {
    getRigidBody()->setInvInertiaDiagLocal(convertVec3TobtVector3(inverseInertia));
}

// Unlike init(), this does not ask the shape for the inertia, so the caller has to supply one that
// suits the new mass.
void Physics3DRigidBody::setMassProps(float mass, const Vec3& inertia) {
    awake()->setMassProps(mass, convertVec3TobtVector3(inertia));
}

Mat4 Physics3DRigidBody::getCenterOfMassTransform() const {
    return convertbtTransformToMat4(getRigidBody()->getCenterOfMassTransform());
}

// The matrix should hold only rotation and translation, since the conversion leaves a scale in the
// basis.
void Physics3DRigidBody::setCenterOfMassTransform(const Mat4& transform) {
    awake()->setCenterOfMassTransform(convertMat4TobtTransform(transform));
}

} // namespace engine
