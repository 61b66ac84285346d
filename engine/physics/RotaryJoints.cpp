/*
 * Builds the joints that act on the angle between two bodies. A construct method merely stores its
 * numbers in a new joint and hands that to finishConstruct with the bodies. The Chipmunk
 * constraint is made separately, in createConstraints, from the stored numbers, and the result of
 * addConstraint tells whether that worked.
 */
#include "engine/physics/RotaryJoints.h"

#include "engine/physics/PhysicsBody.h"

namespace engine {

PhysicsJointRotarySpring* PhysicsJointRotarySpring::construct(PhysicsBody* a, PhysicsBody* b, float stiffness,
                                                              float damping) {
    return finishConstruct(new PhysicsJointRotarySpring(stiffness, damping), a, b);
}

bool PhysicsJointRotarySpring::createConstraints() {
    // Chipmunk measures A against B, and the other way round the clock.
    const cpFloat restAngle =
        (getBodyB()->getRotation() - getBodyA()->getRotation()) * PhysicsHelper::RADIANS_PER_DEGREE;
    return addConstraint(cpDampedRotarySpringNew(cpBodyA(), cpBodyB(), restAngle, _stiffness, _damping));
}

PhysicsJointRotaryLimit* PhysicsJointRotaryLimit::construct(PhysicsBody* a, PhysicsBody* b) {
    return construct(a, b, 0, 0);
}

PhysicsJointRotaryLimit* PhysicsJointRotaryLimit::construct(PhysicsBody* a, PhysicsBody* b, float min,
                                                            float max) {
    return finishConstruct(new PhysicsJointRotaryLimit(min, max), a, b);
}

bool PhysicsJointRotaryLimit::createConstraints() {
    return addConstraint(cpRotaryLimitJointNew(cpBodyA(), cpBodyB(), _min, _max));
}

PhysicsJointRatchet* PhysicsJointRatchet::construct(PhysicsBody* a, PhysicsBody* b, float phase,
                                                    float ratchet) {
    return finishConstruct(new PhysicsJointRatchet(phase, ratchet), a, b);
}

bool PhysicsJointRatchet::createConstraints() {
    return addConstraint(cpRatchetJointNew(cpBodyA(), cpBodyB(), _phase, _ratchet));
}

PhysicsJointGear* PhysicsJointGear::construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratio) {
    return finishConstruct(new PhysicsJointGear(phase, ratio), a, b);
}

bool PhysicsJointGear::createConstraints() {
    // Chipmunk holds A's angle at B's angle times the ratio, plus the phase: with ratio 2 and
    // phase 0, half a radian of B means one radian of A.
    return addConstraint(cpGearJointNew(cpBodyA(), cpBodyB(), _phase, _ratio));
}

PhysicsJointMotor* PhysicsJointMotor::construct(PhysicsBody* a, PhysicsBody* b, float rate) {
    return finishConstruct(new PhysicsJointMotor(rate), a, b);
}

bool PhysicsJointMotor::createConstraints() {
    // The rate is A's angular velocity less B's, so with a rate of 2 and B at rest, A is driven to
    // 2 radians per second.
    return addConstraint(cpSimpleMotorNew(cpBodyA(), cpBodyB(), _rate));
}

} // namespace engine
