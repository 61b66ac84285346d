/*
 * Manages what all kinds of joint share: the ties to two bodies, the Chipmunk constraints and the
 * properties set before those exist. Creation only joins the bodies; initJoint later has the kind
 * create its constraints and puts them into the world's space. Until then setters queue their work
 * through delay(), and flushDelayTasks must run after a successful initJoint, because the queued
 * tasks use the constraints.
 */
#include "engine/physics/PhysicsJoint.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"

#include <cmath>

namespace engine {

namespace {

/// What is left of an error after a second, when 15 % of it are corrected 60 times.
const float ERROR_BIAS = std::pow(0.85f, 60.0f);

PhysicsBody* wrapperOf(const cpBody* body) {
    return body ? static_cast<PhysicsBody*>(cpBodyGetUserData(body)) : nullptr;
}

/// Chipmunk needs a body that the constraint can move, and it can move only those of its own space.
bool isSolvable(cpBody* a, cpBody* b, const cpSpace* space) {
    // Two static or kinematic bodies leave this false, and one dynamic body outside the space
    // rules the pair out even if the other is inside.
    bool movesOne = false;
    for (cpBody* body : {a, b}) {
        if (cpBodyGetType(body) != CP_BODY_TYPE_DYNAMIC)
            continue;
        if (cpBodyGetSpace(body) != space)
            return false;
        movesOne = true;
    }
    return movesOne;
}

} // namespace

bool PhysicsJoint::init(PhysicsBody* a, PhysicsBody* b) {
    ENGINE_ASSERT(a != nullptr && b != nullptr, "the body passed in is nil");
    ENGINE_ASSERT(a != b, "the two bodies are equal");
    // Sharing ownership keeps the Chipmunk bodies alive for the constraints, even if a PhysicsBody
    // goes first.
    _cpBodyA = a->_cpBody;
    _cpBodyB = b->_cpBody;
    joinBodies();
    return true;
}

PhysicsJoint::~PhysicsJoint() {
    leaveBodies();
    // Freeing doesn't take a constraint out of its space, so it has to be out by now.
    for (cpConstraint* constraint : _constraints)
        cpConstraintFree(constraint);
}

PhysicsBody* PhysicsJoint::getBodyA() const {
    return wrapperOf(cpBodyA());
}

PhysicsBody* PhysicsJoint::getBodyB() const {
    return wrapperOf(cpBodyB());
}

void PhysicsJoint::joinBodies() {
    if (!hasBodies())
        return;
    // The search keeps a repeated call from listing the joint twice.
    for (PhysicsBody* body : {getBodyA(), getBodyB()})
        if (std::ranges::find(body->_joints, this) == body->_joints.end())
            body->_joints.push_back(this);
}

void PhysicsJoint::leaveBodies() {
    for (PhysicsBody* body : {getBodyA(), getBodyB()})
        if (body)
            body->removeJoint(this);
}

void PhysicsJoint::setEnable(bool enable) {
    // Acts only on the change from on to off; switching on merely sets the flag.
    if (std::exchange(_enabled, enable) && !enable)
        removeFormWorld();
}

void PhysicsJoint::removeFormWorld() {
    if (_world)
        _world->removeJoint(this, false);
}

// Constraints

bool PhysicsJoint::initJoint() {
    if (!_needsInit)
        return true;
    // On failure the joint still counts as uninitialised, so setters go on queueing.
    if (!createConstraints())
        return false;
    for (cpConstraint* constraint : _constraints) {
        cpConstraintSetMaxForce(constraint, _maxForce);
        cpConstraintSetErrorBias(constraint, ERROR_BIAS);
    }
    placeConstraints();
    _needsInit = false;
    return true;
}

bool PhysicsJoint::addConstraint(cpConstraint* constraint) {
    if (!constraint)
        return false;
    // Lets code that holds only the constraint find its joint.
    cpConstraintSetUserData(constraint, this);
    _constraints.push_back(constraint);
    return true;
}

void PhysicsJoint::placeConstraints() {
    // Null means that the constraints belong in no space. Those already where they should be are
    // left alone, so repeated calls are harmless.
    cpSpace* wanted = _world && isSolvable(cpBodyA(), cpBodyB(), _world->_space) ? _world->_space : nullptr;
    for (cpConstraint* constraint : _constraints) {
        cpSpace* space = cpConstraintGetSpace(constraint);
        if (space && !wanted) {
            cpSpaceRemoveConstraint(space, constraint);
            CachedImpulses::forget(constraint); // its bodies may be lighter when it comes back
        } else if (wanted && !space) {
            cpSpaceAddConstraint(wanted, constraint);
        }
    }
}

// Properties

void PhysicsJoint::delay(const std::function<void()>& task) {
    if (_needsInit)
        _delayTasks.push_back(task);
    else
        task();
}

void PhysicsJoint::flushDelayTasks() {
    // The list is emptied before the tasks run, so a task that queues another doesn't alter the
    // one being walked. They run in the order of the calls, and the last value set wins.
    for (const auto& task : std::exchange(_delayTasks, {}))
        task();
}

void PhysicsJoint::setMaxForce(float force) {
    // Written this way round to refuse NaN as well as negative forces.
    if (!(force >= 0))
        return;
    delay([this, force] {
        _maxForce = force;
        for (cpConstraint* constraint : _constraints)
            cpConstraintSetMaxForce(constraint, force);
    });
}

float PhysicsJoint::read(const Optional<float>& slot, cpFloat (*getter)(const cpConstraint*)) const {
    // Once initialised, the first constraint is asked and the slot no longer matters.
    return _needsInit ? slot.get() : PhysicsHelper::cpfloat2float(getter(_constraints.front()));
}

Vec2 PhysicsJoint::read(const Optional<Vec2>& slot, cpVect (*getter)(const cpConstraint*)) const {
    return _needsInit ? slot.get() : PhysicsHelper::cpv2point(getter(_constraints.front()));
}

void PhysicsJoint::write(Optional<float>& slot, void (*setter)(cpConstraint*, cpFloat), float value) {
    slot.set(value);
    // The value is captured by copy, since the task may run long after this call.
    delay([this, setter, value] { setter(_constraints.front(), value); });
}

void PhysicsJoint::write(Optional<Vec2>& slot, void (*setter)(cpConstraint*, cpVect), const Vec2& value) {
    slot.set(value);
    delay([this, setter, value] { setter(_constraints.front(), PhysicsHelper::point2cpv(value)); });
}

} // namespace engine
