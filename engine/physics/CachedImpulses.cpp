/*
 * Zeroes the impulses that Chipmunk keeps in contacts and joints from step to step. A velocity
 * update hands its body to forgetIfLighter(), which compares mass and moment with those of the
 * call before and, after a large loss, clears everything on the body for several calls in a row.
 * The work on a joint is done by forget(), which can also be called for one constraint alone.
 */
#include "engine/physics/CachedImpulses.h"

#include <chipmunk/chipmunk_structs.h>

namespace engine {

namespace {

/// The solver soon corrects what a smaller loss leaves over.
constexpr cpFloat HARMLESS_FACTOR = 2;

// The cast holds only if isOfKind was asked of this same constraint. Empty braces zero a number
// and a vector alike, so one helper serves both.
template <class Joint, class Impulse>
void clearIf(bool isOfKind, cpConstraint* constraint, Impulse Joint::*impulse) {
    if (isOfKind)
        reinterpret_cast<Joint*>(constraint)->*impulse = {};
}

void forgetContact(cpBody*, cpArbiter* arbiter, void*) {
    for (int i = 0; i < arbiter->count; ++i)
        arbiter->contacts[i].jnAcc = arbiter->contacts[i].jtAcc = 0;
}

void forgetConstraint(cpBody*, cpConstraint* constraint, void*) {
    CachedImpulses::forget(constraint);
}

} // namespace

void CachedImpulses::forgetIfLighter(cpBody* body) {
    // A contact that has ended keeps its impulses for some steps, in which it may begin again.
    if (body->m * HARMLESS_FACTOR < _lastMass || body->i * HARMLESS_FACTOR < _lastMoment)
        _stepsToForget = cpSpaceGetCollisionPersistence(body->space);
    // Recorded at each call, so only the loss since the last one counts: with a factor of 2, a
    // fall from 10 to 4 clears (8 < 10), one from 10 to 5 does not.
    _lastMass = body->m;
    _lastMoment = body->i;
    if (_stepsToForget == 0)
        return;
    --_stepsToForget;
    cpBodyEachArbiter(body, forgetContact, nullptr);
    cpBodyEachConstraint(body, forgetConstraint, nullptr);
}

void CachedImpulses::forget(cpConstraint* constraint) {
    // Springs keep none.
    clearIf(cpConstraintIsPinJoint(constraint), constraint, &cpPinJoint::jnAcc);
    clearIf(cpConstraintIsSlideJoint(constraint), constraint, &cpSlideJoint::jnAcc);
    clearIf(cpConstraintIsPivotJoint(constraint), constraint, &cpPivotJoint::jAcc);
    clearIf(cpConstraintIsGrooveJoint(constraint), constraint, &cpGrooveJoint::jAcc);
    clearIf(cpConstraintIsRotaryLimitJoint(constraint), constraint, &cpRotaryLimitJoint::jAcc);
    clearIf(cpConstraintIsRatchetJoint(constraint), constraint, &cpRatchetJoint::jAcc);
    clearIf(cpConstraintIsGearJoint(constraint), constraint, &cpGearJoint::jAcc);
    clearIf(cpConstraintIsSimpleMotor(constraint), constraint, &cpSimpleMotor::jAcc);
}

} // namespace engine
