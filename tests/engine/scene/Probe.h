#pragma once

#include "engine/base/AutoreleasePool.h"
#include "engine/scene/Node.h"
#include "tests/support/HeadlessDirector.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

namespace engine {

using Events = std::vector<std::string>;

/// A node that writes down what it is told, and can do something of its own then.
class Probe : public Node {
public:
    static Probe* create(const std::string& name, Events& events, int localZOrder = 0) {
        auto* probe = new Probe(events);
        probe->setName(name);
        probe->_setLocalZOrder(localZOrder);
        return finishCreate(probe, true);
    }

    void onEnter() override {
        Node::onEnter();
        happened("enter");
    }
    void onEnterTransitionDidFinish() override {
        Node::onEnterTransitionDidFinish();
        happened("entered");
    }
    void onExitTransitionDidStart() override {
        Node::onExitTransitionDidStart();
        happened("exiting");
    }
    void onExit() override {
        Node::onExit();
        happened("exit");
    }
    void cleanup() override {
        Node::cleanup();
        happened("cleanup");
    }
    using Node::draw;
    void draw(Renderer*, const Mat4& transform, std::uint32_t flags) override {
        drawnWith = transform;
        drawnFlags = flags;
        happened("draw");
    }

    /// Called with the name of each event.
    std::function<void(const std::string&)> then;
    Mat4 drawnWith;
    std::uint32_t drawnFlags = 0;

private:
    explicit Probe(Events& events) : _events(events) {}

    void happened(const std::string& event) {
        _events.push_back(getName() + " " + event);
        if (then)
            then(event);
    }

    Events& _events;
};

/// Gives each test a director of its own, and lets go of what the test has made.
class NodeFixture : public testing::Test {
protected:
    ~NodeFixture() override { PoolManager::getInstance()->getCurrentPool()->clear(); }

    Events events;
    HeadlessDirector director;
};

} // namespace engine
