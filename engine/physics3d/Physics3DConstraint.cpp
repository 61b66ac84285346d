/*
 * Ties a Bullet constraint to the bodies it joins through weak links, which yield null once a body
 * has died. hasBodiesIn() tells whether the bodies it needs are in a given world, and dissolve()
 * takes it out of its world and off the lists of its bodies.
 */
#include "engine/physics3d/Physics3DConstraint.h"

#include "engine/physics3d/Physics3DRigidBody.h"
#include "engine/physics3d/Physics3DWorld.h"

namespace engine {

Physics3DConstraint* Physics3DConstraint::create(std::unique_ptr<btTypedConstraint> constraint,
                                                 Physics3DRigidBody* bodyA, Physics3DRigidBody* bodyB) {
    if (!constraint || !bodyA)
        return nullptr;
    return finishCreate(new Physics3DConstraint(std::move(constraint), bodyA, bodyB), true);
}

Physics3DConstraint::Physics3DConstraint(std::unique_ptr<btTypedConstraint> constraint,
                                         Physics3DRigidBody* bodyA, Physics3DRigidBody* bodyB)
    : _constraint(std::move(constraint)), _bodyA(bodyA->_links.link()), _joinsTwoBodies(bodyB != nullptr) {
    if (bodyB)
        _bodyB = bodyB->_links.link();
}

bool Physics3DConstraint::hasBodiesIn(const Physics3DWorld* world) const {
    const auto isInside = [world](const Physics3DRigidBody* body) { return body && body->isIn(world); };
    // A second body that has died counts as missing, not as a joint to the world, because
    // _joinsTwoBodies remembers it.
    return isInside(getBodyA()) && (!_joinsTwoBodies || isInside(getBodyB()));
}

void Physics3DConstraint::dissolve() {
    // The lists may hold the last references, and the constraint must not end inside the loop.
    const Held<Physics3DConstraint> held(this);
    if (_world)
        _world->forgetConstraint(this);
    for (Physics3DRigidBody* body : {getBodyA(), getBodyB()})
        if (body)
            body->removeConstraint(this);
}

} // namespace engine
