/*
 * Provides the running scene, the helpers and the matchers that the physics tests share. A stage
 * enters its scene on construction, and tests add bodies and listeners to it and then step it by
 * hand, so that time advances only by whole frames. The director has to exist before a stage and
 * outlive it, which the fixture ensures by the order of its base classes.
 */
#pragma once

#include "engine/base/AutoreleasePool.h"
#include "engine/events/EventDispatcher.h"
#include "engine/physics/EventListenerPhysicsContact.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"

#include <gmock/gmock.h>

namespace engine {

// Lets a failed expectation print the coordinates of a point.
inline void PrintTo(const Vec2& point, std::ostream* out) {
    *out << "(" << point.x << ", " << point.y << ")";
}

MATCHER_P3(IsNear, x, y, tolerance, "") {
    return arg.fuzzyEquals(Vec2(x, y), tolerance);
}

inline auto IsAt(float x, float y) {
    return IsNear(x, y, 0.001f);
}

/// A scene with only the 2D world.
class FlatScene : public Scene {
public:
    FlatScene() { createPhysicsWorld(); }
};

/// A running scene with a world. The pool holds what a test has made as well, until it is cleared.
struct Stage {
    static constexpr float FRAME = 1 / 60.0f;
    static constexpr float RADIUS = 10;
    static constexpr PhysicsMaterial CLAY{1, 0, 0.5f};

    Stage() { scene->onEnter(); }
    ~Stage() {
        end();
        // The listeners are registered by fixed priority and not tied to a node, so they are
        // removed by name. This also takes those of any other stage still alive.
        Director::getInstance()->getEventDispatcher()->removeCustomEventListeners(PHYSICSCONTACT_EVENT_NAME);
    }

    // May be called early by a test, and again by the destructor: the scene pointer is null by
    // then, so only the pool is cleared. The world pointer must not be used afterwards.
    void end() {
        clearPool();
        if (scene && scene->isRunning())
            scene->onExit();
        if (scene)
            std::exchange(scene, nullptr)->release();
    }
    static void clearPool() { PoolManager::getInstance()->getCurrentPool()->clear(); }

    /// Puts a body on a new node, and has it report all its contacts.
    PhysicsBody* add(PhysicsBody* body, const Vec2& position, Node* parent = nullptr) {
        body->setContactTestBitmask(PhysicsShape::ALL_CATEGORIES);
        Node* node = Node::create();
        node->setPosition(position);
        node->addComponent(body);
        (parent ? parent : scene)->addChild(node);
        return body;
    }
    PhysicsBody* addBall(const Vec2& position) {
        return add(PhysicsBody::createCircle(RADIUS, CLAY), position);
    }
    /// Its top is at y = 0.
    PhysicsBody* addGround() { return add(PhysicsBody::createEdgeBox(Size(2000, 100), CLAY, 1), {0, -51}); }

    template <class Listener>
    Listener* listen(Listener* listener, int priority = 1) {
        // The listener needs a callback when it is registered, but callers assign theirs only to
        // the returned pointer. A separate callback set before this call is replaced.
        listener->contactSeparateCallback = [](PhysicsContact&) {};
        scene->getEventDispatcher()->addEventListenerWithFixedPriority(listener, priority);
        return listener;
    }
    EventListenerPhysicsContact* listen(int priority = 1) {
        return listen(EventListenerPhysicsContact::create(), priority);
    }

    void run(int frames) {
        for (int i = 0; i < frames; ++i)
            scene->stepPhysicsAndNavigation(FRAME);
    }
    static Vec2 placeOf(const PhysicsBody* body) { return body->getNode()->getPosition(); }
    static bool isSimulated(const PhysicsBody* body) { return cpBodyGetSpace(body->getCPBody()); }

    Scene* scene = new FlatScene;
    // Must stay declared after the scene, from which it is initialised.
    PhysicsWorld* world = scene->getPhysicsWorld();
};

struct WithDirector {
    HeadlessDirector director;
};

class PhysicsFixture : public testing::Test, protected WithDirector, protected Stage {};

} // namespace engine
