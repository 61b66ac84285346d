/*
 * Turns Chipmunk's collision callbacks into contact events for the scene and decides which pairs
 * push each other. The static functions recover the world from the space and the contact from the
 * arbiter, then hand over to the world's methods. At the beginning of a contact, bodies, joints,
 * groups and masks settle whether the pair collides and whether listeners hear of it. That second
 * answer stays in the contact and governs its later events, until separation deletes it.
 */
#include "engine/events/EventDispatcher.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Scene.h"

namespace engine {

/// Chipmunk's collision handler. The arbiter of a pair owns its contact from begin to separate.
class PhysicsWorldCallback {
public:
    static cpBool collisionBeginCallbackFunc(cpArbiter* arbiter, cpSpace* space, void*) {
        CP_ARBITER_GET_SHAPES(arbiter, a, b);
        auto* shapeA = static_cast<PhysicsShape*>(cpShapeGetUserData(a));
        auto* shapeB = static_cast<PhysicsShape*>(cpShapeGetUserData(b));
        // PhysicsShape::addShape() puts this pointer there, so a Chipmunk shape placed in the
        // space by any other route would fail here.
        ENGINE_ASSERT(shapeA != nullptr && shapeB != nullptr, "shapeA != nullptr && shapeB != nullptr");
        PhysicsContact* contact = PhysicsContact::construct(shapeA, shapeB);
        contact->setContactInfo(arbiter);
        // Stored even if the pair is then rejected, because Chipmunk still reports the separation,
        // where the contact is fetched and deleted.
        cpArbiterSetUserData(arbiter, contact);
        return PhysicsWorld::of(space)->collisionBeginCallback(*contact);
    }
    static cpBool collisionPreSolveCallbackFunc(cpArbiter* arbiter, cpSpace* space, void*) {
        return PhysicsWorld::of(space)->collisionPreSolveCallback(*contactOf(arbiter));
    }
    static void collisionPostSolveCallbackFunc(cpArbiter* arbiter, cpSpace* space, void*) {
        PhysicsWorld::of(space)->collisionPostSolveCallback(*contactOf(arbiter));
    }
    static void collisionSeparateCallbackFunc(cpArbiter* arbiter, cpSpace* space, void*) {
        // Deletes the contact once the listeners have returned, so none of them may keep a pointer
        // to it.
        const std::unique_ptr<PhysicsContact> contact(contactOf(arbiter));
        PhysicsWorld::of(space)->collisionSeparateCallback(*contact);
    }

private:
    static PhysicsContact* contactOf(const cpArbiter* arbiter) {
        return static_cast<PhysicsContact*>(cpArbiterGetUserData(arbiter));
    }
};

namespace {

// Both directions must match. As the contact-test mask starts at 0, a pair stays silent until both
// shapes have set theirs.
bool wantContactEvents(const PhysicsShape& a, const PhysicsShape& b) {
    return (a.getCategoryBitmask() & b.getContactTestBitmask()) &&
           (b.getCategoryBitmask() & a.getContactTestBitmask());
}

// A shared group overrules the masks: two shapes of group 2 collide even with masks of 0, and two
// of group -2 do not. Groups 1 and 2 differ, so the masks decide: categories 1 and 2 need
// collision masks holding 2 and 1 respectively.
bool mayCollide(const PhysicsShape& a, const PhysicsShape& b) {
    if (a.getGroup() != 0 && a.getGroup() == b.getGroup())
        return a.getGroup() > 0;
    return (a.getCategoryBitmask() & b.getCollisionBitmask()) &&
           (b.getCategoryBitmask() & a.getCollisionBitmask());
}

} // namespace

void PhysicsWorld::listenToCollisions() {
    cpCollisionHandler* handler = cpSpaceAddDefaultCollisionHandler(_space);
    handler->beginFunc = PhysicsWorldCallback::collisionBeginCallbackFunc;
    handler->preSolveFunc = PhysicsWorldCallback::collisionPreSolveCallbackFunc;
    handler->postSolveFunc = PhysicsWorldCallback::collisionPostSolveCallbackFunc;
    handler->separateFunc = PhysicsWorldCallback::collisionSeparateCallbackFunc;
}

bool PhysicsWorld::areKeptApartByJoint(const PhysicsBody* a, const PhysicsBody* b) const {
    return std::ranges::any_of(a->getJoints(), [&](const PhysicsJoint* joint) {
        // A joint still waiting to be added is not in _joints, and so does not yet keep its bodies
        // apart.
        return !joint->isCollisionEnabled() && (joint->getBodyA() == b || joint->getBodyB() == b) &&
               std::ranges::find(_joints, joint) != _joints.end();
    });
}

void PhysicsWorld::dispatch(PhysicsContact& contact, PhysicsContact::EventCode eventCode) {
    // One flag silences all four events of a contact.
    if (!contact.isNotificationEnabled())
        return;
    contact.setEventCode(eventCode);
    contact.setWorld(this);
    _scene->getEventDispatcher()->dispatchEvent(&contact);
}

bool PhysicsWorld::collisionBeginCallback(PhysicsContact& contact) {
    const PhysicsShape& a = *contact.getShapeA();
    const PhysicsShape& b = *contact.getShapeB();
    // Must come first, since the joint check reads the joints of a body that may be null.
    const bool removedInThisStep = !a.getBody() || !b.getBody();
    if (removedInThisStep || areKeptApartByJoint(a.getBody(), b.getBody())) {
        contact.setNotificationEnable(false);
        return false;
    }
    contact.setNotificationEnable(wantContactEvents(a, b));
    // Worked out before the listeners run, so changes they make to groups or masks do not affect
    // this answer. BEGIN is sent even to pairs that pass through each other.
    const bool collide = mayCollide(a, b);
    dispatch(contact, PhysicsContact::EventCode::BEGIN);
    return collide && contact.resetResult();
}

bool PhysicsWorld::collisionPreSolveCallback(PhysicsContact& contact) {
    dispatch(contact, PhysicsContact::EventCode::PRESOLVE);
    // False drops the collision for this step only, whereas false at the beginning drops it until
    // the shapes separate.
    return contact.resetResult();
}

void PhysicsWorld::collisionPostSolveCallback(PhysicsContact& contact) {
    dispatch(contact, PhysicsContact::EventCode::POSTSOLVE);
}

void PhysicsWorld::collisionSeparateCallback(PhysicsContact& contact) {
    dispatch(contact, PhysicsContact::EventCode::SEPARATE);
}

} // namespace engine
