#pragma once

#include "engine/events/EventListenerCustom.h"
#include "engine/physics/PhysicsContact.h"

namespace engine {

class PhysicsBody;

/// Hears the contacts of shapes whose contact-test masks ask for it. Every listener answers the begin and the
/// pre-solve phase, with true unless its callback says otherwise, and the last answer counts.
class EventListenerPhysicsContact : public EventListenerCustom {
public:
    static EventListenerPhysicsContact* create();
    bool checkAvailable() override;
    EventListenerPhysicsContact* clone() override { return withCallbacks(create()); }

    /// Whether a contact concerns this listener.
    virtual bool hitTest(PhysicsShape*, PhysicsShape*) { return true; }
    void onEvent(EventCustom* event);

    /// False lets the shapes pass through each other until they part.
    std::function<bool(PhysicsContact&)> contactBeginCallback;
    /// False lets them pass for this step.
    std::function<bool(PhysicsContact&, PhysicsContactPreSolve&)> contactPreSolveCallback;
    std::function<void(PhysicsContact&, const PhysicsContactPostSolve&)> contactPostSolveCallback;
    std::function<void(PhysicsContact&)> contactSeparateCallback;

protected:
    EventListenerPhysicsContact() = default;
    bool init();

    template <class Listener>
    Listener* withCallbacks(Listener* listener) const {
        if (listener) {
            listener->contactBeginCallback = contactBeginCallback;
            listener->contactPreSolveCallback = contactPreSolveCallback;
            listener->contactPostSolveCallback = contactPostSolveCallback;
            listener->contactSeparateCallback = contactSeparateCallback;
        }
        return listener;
    }

private:
    bool concerns(const PhysicsContact& contact) { return hitTest(contact.getShapeA(), contact.getShapeB()); }
    bool answerBegin(PhysicsContact& contact);
    bool answerPreSolve(PhysicsContact& contact);
};

/// Hears the contacts between two bodies, which it does not hold.
class EventListenerPhysicsContactWithBodies : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithBodies* create(PhysicsBody* bodyA, PhysicsBody* bodyB);
    EventListenerPhysicsContactWithBodies* clone() override { return withCallbacks(create(_a, _b)); }
    bool hitTest(PhysicsShape* shapeA, PhysicsShape* shapeB) override;

private:
    EventListenerPhysicsContactWithBodies(PhysicsBody* a, PhysicsBody* b) : _a(a), _b(b) {}

    PhysicsBody* _a;
    PhysicsBody* _b;
};

/// Hears the contacts between two shapes, which it does not hold.
class EventListenerPhysicsContactWithShapes : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithShapes* create(PhysicsShape* shapeA, PhysicsShape* shapeB);
    EventListenerPhysicsContactWithShapes* clone() override { return withCallbacks(create(_a, _b)); }
    bool hitTest(PhysicsShape* shapeA, PhysicsShape* shapeB) override;

private:
    EventListenerPhysicsContactWithShapes(PhysicsShape* a, PhysicsShape* b) : _a(a), _b(b) {}

    PhysicsShape* _a;
    PhysicsShape* _b;
};

/// Hears the contacts in which at least one shape is of a group.
class EventListenerPhysicsContactWithGroup : public EventListenerPhysicsContact {
public:
    static EventListenerPhysicsContactWithGroup* create(int group);
    EventListenerPhysicsContactWithGroup* clone() override { return withCallbacks(create(_group)); }
    bool hitTest(PhysicsShape* shapeA, PhysicsShape* shapeB) override;

private:
    explicit EventListenerPhysicsContactWithGroup(int group) : _group(group) {}

    int _group;
};

} // namespace engine
