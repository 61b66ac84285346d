/*
 * Builds joints between two bodies out of Chipmunk constraints. Each construct stores the points
 * and numbers in a new joint and passes it with both bodies to finishConstruct; createConstraints
 * turns the stored values into constraints. What is measured or converted inside createConstraints
 * therefore depends on where the bodies are when it runs, not on where they were at construct.
 */
#include "engine/physics/AnchorJoints.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

float distanceOfAnchors(const PhysicsBody* a, const PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2) {
    // Each anchor is in the space of its own body, so they can be compared only in the world.
    return a->local2World(anchr1).getDistance(b->local2World(anchr2));
}

} // namespace

PhysicsJointFixed* PhysicsJointFixed::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor) {
    return finishConstruct(new PhysicsJointFixed(anchor), a, b);
}

bool PhysicsJointFixed::createConstraints() {
    for (PhysicsBody* body : {getBodyA(), getBodyB()}) {
        if (Node* node = body->getNode()) {
            const Node* parent = node->getParent();
            // A node's position is relative to its parent, while the anchor is a point of the
            // world.
            node->setPosition(parent ? parent->convertToNodeSpace(_anchor) : _anchor);
        }
        // The bodies must be in place before the pivot is made, because Chipmunk works out the
        // anchor in each body from where that body is at that moment.
        body->followNode();
    }
    setCollisionEnable(false);
    // The pivot holds the point together but would let the bodies turn. The gear, with phase 0 and
    // ratio 1, keeps their angles equal, so bodies that start at different angles are turned
    // towards each other. If the pivot cannot be added, no gear is made.
    return addConstraint(cpPivotJointNew(cpBodyA(), cpBodyB(), PhysicsHelper::point2cpv(_anchor))) &&
           addConstraint(cpGearJointNew(cpBodyA(), cpBodyB(), 0, 1));
}

PhysicsJointPin* PhysicsJointPin::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& pivot) {
    // The missing second anchor marks the first as a point of the world.
    return finishConstruct(new PhysicsJointPin(pivot, std::nullopt), a, b);
}

PhysicsJointPin* PhysicsJointPin::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1,
                                            const Vec2& anchr2) {
    return finishConstruct(new PhysicsJointPin(anchr1, anchr2), a, b);
}

bool PhysicsJointPin::createConstraints() {
    const cpVect first = PhysicsHelper::point2cpv(_anchr1);
    // With two anchors, each is local to its body, and the joint pulls them together if they are
    // apart. With one, both bodies are pinned where they are.
    return addConstraint(
        _anchr2 ? cpPivotJointNew2(cpBodyA(), cpBodyB(), first, PhysicsHelper::point2cpv(*_anchr2))
                : cpPivotJointNew(cpBodyA(), cpBodyB(), first));
}

PhysicsJointLimit* PhysicsJointLimit::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1,
                                                const Vec2& anchr2, float min, float max) {
    return finishConstruct(new PhysicsJointLimit(anchr1, anchr2, min, max), a, b);
}

PhysicsJointLimit* PhysicsJointLimit::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1,
                                                const Vec2& anchr2) {
    PhysicsJointLimit* joint = construct(a, b, anchr1, anchr2, 0, 0);
    if (joint) {
        // Brings the bodies to their nodes first, or the rope would be measured from outdated
        // places.
        a->followNode();
        b->followNode();
        // Replaces the 0 given above, and has to be set before createConstraints reads it. Anchors
        // 50 apart get the range 0 to 50, so they may come closer but not drift further apart.
        joint->_max = distanceOfAnchors(a, b, anchr1, anchr2);
    }
    return joint;
}

bool PhysicsJointLimit::createConstraints() {
    return addConstraint(cpSlideJointNew(cpBodyA(), cpBodyB(), PhysicsHelper::point2cpv(_anchr1),
                                         PhysicsHelper::point2cpv(_anchr2), _min, _max));
}

PhysicsJointDistance* PhysicsJointDistance::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1,
                                                      const Vec2& anchr2) {
    return finishConstruct(new PhysicsJointDistance(anchr1, anchr2), a, b);
}

bool PhysicsJointDistance::createConstraints() {
    // Chipmunk itself measures the distance to keep, from the places of the bodies at this moment.
    return addConstraint(cpPinJointNew(cpBodyA(), cpBodyB(), PhysicsHelper::point2cpv(_anchr1),
                                       PhysicsHelper::point2cpv(_anchr2)));
}

PhysicsJointSpring* PhysicsJointSpring::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1,
                                                  const Vec2& anchr2, float stiffness, float damping) {
    return finishConstruct(new PhysicsJointSpring(anchr1, anchr2, stiffness, damping), a, b);
}

bool PhysicsJointSpring::createConstraints() {
    // Measured here rather than in construct, so the spring starts without tension even if the
    // bodies have moved since then.
    const float restLength = distanceOfAnchors(getBodyA(), getBodyB(), _anchr1, _anchr2);
    return addConstraint(cpDampedSpringNew(cpBodyA(), cpBodyB(), PhysicsHelper::point2cpv(_anchr1),
                                           PhysicsHelper::point2cpv(_anchr2), restLength, _stiffness,
                                           _damping));
}

PhysicsJointGroove* PhysicsJointGroove::construct(PhysicsBody* a, PhysicsBody* b, const Vec2& grooveA,
                                                  const Vec2& grooveB, const Vec2& anchr2) {
    return finishConstruct(new PhysicsJointGroove(grooveA, grooveB, anchr2), a, b);
}

bool PhysicsJointGroove::createConstraints() {
    // Both ends of the groove turn and move with body A.
    return addConstraint(cpGrooveJointNew(cpBodyA(), cpBodyB(), PhysicsHelper::point2cpv(_grooveA),
                                          PhysicsHelper::point2cpv(_grooveB),
                                          PhysicsHelper::point2cpv(_anchr2)));
}

} // namespace engine
