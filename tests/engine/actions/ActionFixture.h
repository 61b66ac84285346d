#pragma once

#include "engine/actions/Action.h"
#include "engine/actions/ActionManager.h"
#include "tests/engine/scene/Probe.h"

namespace engine {

/// A node in a running scene, whose actions are stepped by hand.
class ActionFixture : public NodeFixture {
protected:
    ActionFixture() { adopt(Node::create()); }
    ~ActionFixture() override {
        manager->removeAllActions();
        adopt(nullptr);
    }

    /// Takes another node in the place of the first.
    void adopt(Node* other) {
        if (other) {
            other->retain();
            other->onEnter();
        }
        if (node) {
            node->onExit();
            node->release();
        }
        node = other;
    }

    void step(float dt) { manager->update(dt); }

    /// Runs an action until it has left the node, and returns the number of steps.
    int finish(Action* action, float dt = 0.3f) {
        node->runAction(action);
        int steps = 0;
        while (node->getNumberOfRunningActions() > 0 && steps < 1000) {
            step(dt);
            ++steps;
        }
        return steps;
    }

    ActionManager* manager = director->getActionManager();
    Node* node = nullptr;
};

} // namespace engine
