/*
 * Checks which events a component gets from its node, in which order, and what may change while
 * they are delivered. Test components write each event to a list, and a hook lets a test add or
 * remove nodes and components in the middle of one. Nodes are entered and left by hand and frames
 * come straight from the scheduler, so nothing is drawn. Where lifetime matters, an inner
 * autorelease pool fixes the moment at which objects go.
 */
#include "engine/scene/Component.h"
#include "engine/director/Scheduler.h"
#include "tests/engine/scene/Probe.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

// Records each event as its name and the event, such as "a enter".
class TestComponent : public Component {
public:
    static TestComponent* create(const std::string& name, Events& events) {
        auto* component = new TestComponent(events);
        component->setName(name);
        return finishCreate(component, component->init());
    }

    void onAdd() override { happened("add"); }
    void onRemove() override { happened("remove"); }
    void onEnter() override { happened("enter"); }
    void onExit() override { happened("exit"); }
    void update(float) override { happened("update"); }

    // Runs inside the event, after it was recorded.
    std::function<void(const std::string&)> then;

private:
    explicit TestComponent(Events& events) : _events(events) {}

    // Records first, so whatever the hook sets off is listed after its cause: "a update" stands
    // before the "a exit" that it leads to.
    void happened(const std::string& event) {
        _events.push_back(getName() + " " + event);
        if (then)
            then(event);
    }

    // Only a reference: the list has to outlive the component, which still reports "remove" when
    // its node goes.
    Events& _events;
};

class ComponentTest : public NodeFixture {
protected:
    void nextFrame() {
        // Leaves only the events of this one frame for the checks.
        events.clear();
        director->getScheduler()->update(0.1f);
    }

    Node* node = Node::create();
};

TEST_F(ComponentTest, HearsOfItsNode) {
    TestComponent* component = TestComponent::create("a", events);
    EXPECT_TRUE(node->addComponent(component));
    EXPECT_EQ(component->getOwner(), node);
    EXPECT_EQ(node->getComponent("a"), component);
    nextFrame();
    // A node that has not entered gets no updates; the "add" from before was cleared by
    // nextFrame().
    EXPECT_THAT(events, IsEmpty());

    node->onEnter();
    EXPECT_THAT(events, ElementsAre("a enter"));
    component->setEnabled(false);
    nextFrame();
    // Being disabled does not keep the component from being updated.
    EXPECT_THAT(events, ElementsAre("a update"));

    events.clear();
    node->onExit();
    // Set after the exit, so it runs for the removal only. By then the node must no longer find
    // the component.
    component->then = [&](const std::string&) { EXPECT_EQ(node->getComponent("a"), nullptr); };
    EXPECT_TRUE(node->removeComponent("a"));
    EXPECT_FALSE(node->removeComponent("a"));
    EXPECT_THAT(events, ElementsAre("a exit", "a remove"));
    EXPECT_EQ(component->getOwner(), nullptr);
}

TEST_F(ComponentTest, ComponentsMayComeAndGoWhileTheyAreUpdated) {
    // Whichever comes first removes the other.
    const auto removeOther = [&](const std::string& other) {
        // Copies the name, because the returned function is called long after removeOther() has
        // returned.
        return [this, other](const std::string& event) {
            // removeComponent() is true only while the other is there, so "new" is added once.
            if (event == "update" && node->removeComponent(other))
                node->addComponent(TestComponent::create("new", events));
        };
    };
    for (const char* name : {"a", "b"}) {
        TestComponent* component = TestComponent::create(name, events);
        component->then = removeOther(*name == 'a' ? "b" : "a");
        node->addComponent(component);
    }
    node->onEnter();
    nextFrame();
    // The order of updates is left open, hence two results. In both, the removed component is no
    // longer updated and the new one is not updated yet in this frame.
    EXPECT_THAT(events, testing::AnyOf(ElementsAre("a update", "b remove", "new add"),
                                       ElementsAre("b update", "a remove", "new add")));
    node->onExit();
}

TEST_F(ComponentTest, KeepsItsOwnerWhileItIsUpdated) {
    {
        // When this pool ends, the parent alone keeps the child alive.
        AutoreleasePool pool;
        Node* child = Node::create();
        node->addChild(child);
        TestComponent* component = TestComponent::create("a", events);
        // Takes away the last lasting reference to the owner in the middle of the update of its
        // component.
        component->then = [component](const std::string& event) {
            if (event == "update")
                component->getOwner()->removeFromParent();
        };
        child->addComponent(component);
    }
    node->onEnter();
    {
        // Shows when the owner goes: it must survive the frame, and "a remove" may follow only
        // when this pool ends.
        AutoreleasePool pool;
        nextFrame();
        EXPECT_THAT(events, ElementsAre("a update", "a exit"));
    }
    EXPECT_THAT(events, ElementsAre("a update", "a exit", "a remove"));
    node->onExit();
}

TEST_F(ComponentTest, GoesWithItsNode) {
    {
        AutoreleasePool pool;
        Node* owner = Node::create();
        owner->addComponent(TestComponent::create("a", events));
        owner->addComponent(TestComponent::create("b", events));
        // Drops the two "add" events, so that only what the end of the pool causes remains.
        events.clear();
    }
    EXPECT_THAT(events, UnorderedElementsAre("a remove", "b remove"));
}

using ComponentDeathTest = ComponentTest;

TEST_F(ComponentDeathTest, HasANameOfItsOwnAndOneOwner) {
    TestComponent* component = TestComponent::create("a", events);
    node->addComponent(component);
    EXPECT_DEATH(node->addComponent(TestComponent::create("a", events)), "Assertion");
    // A death test runs its statement in a child process, so the component still belongs to the
    // first node here.
    EXPECT_DEATH(Node::create()->addComponent(component), "Assertion");
}

} // namespace
