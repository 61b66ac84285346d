/*
 * Sorts the contact events that arrive under one shared event name and calls the callback for the
 * phase at hand. For each event, onEvent() looks at the phase, and the virtual hitTest() decides
 * whether the two shapes concern this listener. Begin and pre-solve send an answer back through
 * the contact's result; post-solve and separate only inform. The derived listeners change nothing
 * but hitTest(), and compare the bodies or shapes they were given by address alone.
 */
#include "engine/physics/EventListenerPhysicsContact.h"

#include "engine/base/Assert.h"
#include "engine/base/CallIfSet.h"
#include "engine/physics/PhysicsShape.h"

namespace engine {

namespace {

// Chipmunk may report the two sides of a contact in either order, so (A, B) matches (B, A) as
// well. Both must be found: (A, A) does not match (A, B).
bool isSamePair(const void* a, const void* b, const void* c, const void* d) {
    return (a == c && b == d) || (a == d && b == c);
}

} // namespace

EventListenerPhysicsContact* EventListenerPhysicsContact::create() {
    auto* listener = new EventListenerPhysicsContact;
    return finishCreate(listener, listener->init());
}

bool EventListenerPhysicsContact::init() {
    // The lambda holds a bare this, so it must not be called once the listener is gone.
    return EventListenerCustom::init(PHYSICSCONTACT_EVENT_NAME,
                                     [this](EventCustom* event) { onEvent(event); });
}

bool EventListenerPhysicsContact::checkAvailable() {
    ENGINE_ASSERT(contactBeginCallback || contactPreSolveCallback || contactPostSolveCallback ||
                      contactSeparateCallback,
                  "Invalid PhysicsContactListener.");
    return true;
}

void EventListenerPhysicsContact::onEvent(EventCustom* event) {
    // A custom event of the same name can be of another type; the cast gives null for it and it is
    // ignored.
    auto* contact = dynamic_cast<PhysicsContact*>(event);
    if (!contact)
        return;
    switch (contact->getEventCode()) {
    case PhysicsContact::EventCode::BEGIN:
        // The result is set even if this listener has no callback or the contact is not its
        // concern; the answer is then true.
        contact->setResult(answerBegin(*contact));
        break;
    case PhysicsContact::EventCode::PRESOLVE:
        contact->setResult(answerPreSolve(*contact));
        break;
    case PhysicsContact::EventCode::POSTSOLVE:
        // The callback is tested first, so hitTest() is not asked in vain.
        if (contactPostSolveCallback && concerns(*contact))
            callIfSet(contactPostSolveCallback, *contact, PhysicsContactPostSolve(contact->getContactInfo()));
        break;
    case PhysicsContact::EventCode::SEPARATE:
        if (contactSeparateCallback && concerns(*contact))
            callIfSet(contactSeparateCallback, *contact);
        break;
    case PhysicsContact::EventCode::NONE:
        break;
    }
}

bool EventListenerPhysicsContact::answerBegin(PhysicsContact& contact) {
    if (!contactBeginCallback || !concerns(contact))
        return true;
    // Done only once a callback is sure to be called, and before it, so that the callback finds
    // the contact data ready.
    contact.generateContactData();
    return callIfSet(contactBeginCallback, contact);
}

bool EventListenerPhysicsContact::answerPreSolve(PhysicsContact& contact) {
    if (!contactPreSolveCallback || !concerns(contact))
        return true;
    // Lives only until this method returns, so the callback must not keep a reference to it.
    PhysicsContactPreSolve solve(contact.getContactInfo());
    contact.generateContactData();
    return callIfSet(contactPreSolveCallback, contact, solve);
}

EventListenerPhysicsContactWithBodies* EventListenerPhysicsContactWithBodies::create(PhysicsBody* bodyA,
                                                                                     PhysicsBody* bodyB) {
    auto* listener = new EventListenerPhysicsContactWithBodies(bodyA, bodyB);
    return finishCreate(listener, listener->init());
}

bool EventListenerPhysicsContactWithBodies::hitTest(PhysicsShape* shapeA, PhysicsShape* shapeB) {
    // Bodies are compared and not shapes, so a contact between any shape of the one and any shape
    // of the other counts.
    return isSamePair(shapeA->getBody(), shapeB->getBody(), _a, _b);
}

EventListenerPhysicsContactWithShapes* EventListenerPhysicsContactWithShapes::create(PhysicsShape* shapeA,
                                                                                     PhysicsShape* shapeB) {
    auto* listener = new EventListenerPhysicsContactWithShapes(shapeA, shapeB);
    return finishCreate(listener, listener->init());
}

bool EventListenerPhysicsContactWithShapes::hitTest(PhysicsShape* shapeA, PhysicsShape* shapeB) {
    return isSamePair(shapeA, shapeB, _a, _b);
}

EventListenerPhysicsContactWithGroup* EventListenerPhysicsContactWithGroup::create(int group) {
    auto* listener = new EventListenerPhysicsContactWithGroup(group);
    return finishCreate(listener, listener->init());
}

bool EventListenerPhysicsContactWithGroup::hitTest(PhysicsShape* shapeA, PhysicsShape* shapeB) {
    // One side is enough: for group 3, shapes of groups 3 and 7 match, those of 5 and 7 do not.
    return shapeA->getGroup() == _group || shapeB->getGroup() == _group;
}

} // namespace engine
