/*
 * Steps recording actions by hand and checks the order in which the manager steps, stops, releases
 * and pauses them. Each Recorder writes to the shared list events when it is stepped, stopped and
 * destroyed, so one list shows both the calls and the lifetimes. The helper run() hands an action
 * over to the manager and keeps no reference, so a "gone" entry marks the moment the manager let
 * go. The helper frame() empties the list, makes one step and returns what was written during it.
 */
#include "engine/actions/ActionManager.h"

#include "engine/actions/InstantActions.h"
#include "engine/actions/Sequence.h"
#include "tests/engine/actions/ActionFixture.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// An endless action that writes down its steps and its end, and can do something of its own then.
class Recorder : public Action {
public:
    // The list is held by reference and the destructor still writes to it, so it must outlive the
    // action.
    Recorder(std::string name, Events& events) : _name(std::move(name)), _events(events) {}
    // The name is written before atEnd is called, so whatever atEnd removes appears later in the
    // list.
    ~Recorder() override {
        _events.push_back(_name + " gone");
        atEnd();
    }

    bool isDone() const override { return done; }
    void step(float) override {
        _events.push_back(_name);
        inStep();
    }
    void stop() override { _events.push_back(_name + " stopped"); }

    // Called after the step has been noted, so its effects follow the action's own name.
    std::function<void()> inStep = [] {};
    std::function<void()> atEnd = [] {};
    // Read by isDone(). A test sets it after run(), and the action still gets one step before it
    // ends.
    bool done = false;

private:
    std::string _name;
    Events& _events;
};

// atEnd has no default here, and calling an empty std::function throws, so set it before the node
// can die.
struct MortalNode : Node {
    ~MortalNode() override { atEnd(); }
    std::function<void()> atEnd;
};

class ActionManagerTest : public ActionFixture {
protected:
    /// Only the manager holds the new action.
    Recorder* run(
        const std::string& name, Node* target, std::function<void()> inStep = [] {}) {
        // The new action starts with one reference, and the manager takes its own. Releasing ours
        // leaves the manager as owner, so the returned pointer is good just as long as the manager
        // keeps the action.
        auto* action = new Recorder(name, events);
        action->inStep = std::move(inStep);
        manager->addAction(action, target, false);
        action->release();
        return action;
    }
    // Clearing first drops what was written between frames, such as the "gone" of an action
    // stopped by hand.
    Events frame() {
        events.clear();
        step(0.1f);
        return events;
    }

    // It never enters a scene. Its actions run all the same, because run() passes false to
    // addAction instead of going through runAction().
    Node* other = Node::create();
};

TEST_F(ActionManagerTest, StepsNodesAndTheirActionsInTheOrderTheyCame) {
    // Nodes take turns in the order of their first action, so "3" on the first node comes before
    // "2".
    run("1", node);
    run("2", other);
    run("3", node);
    EXPECT_THAT(frame(), ElementsAre("1", "3", "2"));
    EXPECT_EQ(manager->getNumberOfRunningActions(), 3);
    EXPECT_EQ(manager->getNumberOfRunningActionsInTarget(node), 2);
}

TEST_F(ActionManagerTest, StopsAndDropsWhatIsDone) {
    run("1", node)->done = true;
    run("2", node);
    EXPECT_THAT(frame(), ElementsAre("1", "1 stopped", "1 gone", "2"));
    EXPECT_THAT(frame(), ElementsAre("2"));
}

TEST_F(ActionManagerTest, KeepsAnActionThatRemovesItselfUntilItsStepEnds) {
    // Captured by reference, since the pointer is known only once run() has returned, well before
    // the first step.
    Recorder* self = nullptr;
    self = run("1", node, [&] {
        node->stopAction(self);
        events.push_back("1 ends");
    });
    run("2", node);
    // "1 ends" before "1 gone" proves that the action outlives its own removal until inStep
    // returns. There is no "1 stopped", as removal does not call stop().
    EXPECT_THAT(frame(), ElementsAre("1", "1 ends", "1 gone", "2"));

    run("3", node, [&] {
        node->stopAllActions();
        events.push_back("3 ends");
    });
    run("4", node);
    // "2" has had its step already, "4" never gets one, and "3" itself goes last, when its step is
    // over.
    EXPECT_THAT(frame(), ElementsAre("2", "3", "4 gone", "2 gone", "3 ends", "3 gone"));
    EXPECT_EQ(manager->getNumberOfRunningActions(), 0);
}

TEST_F(ActionManagerTest, StepsWhatIsAddedInAStepUnlessItsTurnIsOver) {
    run("1", other);
    // The action removes itself by its tag at the end, so these additions happen in one frame
    // only. The turn of the node before is over, so its new action waits for the next frame, while
    // those on this node and on a new node are still reached.
    run("2", node, [this] {
        run("to a node before", other);
        run("to this node", node);
        run("to a new node", Node::create())->done = true;
        manager->removeActionByTag(2, node);
    })->setTag(2);
    EXPECT_THAT(frame(), ElementsAre("1", "2", "2 gone", "to this node", "to a new node",
                                     "to a new node stopped", "to a new node gone"));
    EXPECT_THAT(frame(), ElementsAre("1", "to a node before", "to this node"));
}

TEST_F(ActionManagerTest, MayBeCalledFromTheEndOfNodesAndActions) {
    auto* mortal = new MortalNode;
    run("1", mortal);
    run("2", node);
    run("3", other);
    // The manager holds the last reference to mortal. Letting go of it in the frame destroys it,
    // and its end takes "2" from the next node before that node's turn.
    mortal->atEnd = [this] { node->stopAllActions(); };
    mortal->release();
    EXPECT_THAT(frame(), ElementsAre("1", "1 gone", "2 gone", "3"));

    // The plus signs turn the lambdas into function pointers, so that the list has a single
    // element type.
    for (void (*remove)(Node*) :
         {+[](Node* n) { n->stopAllActions(); }, +[](Node* n) { n->stopActionByTag(1); },
          +[](Node* n) { n->stopAllActionsByTag(1); }}) {
        for (int i = 0; i < 2; ++i) {
            Recorder* action = run("last", node);
            action->setTag(1);
            // Ending one action removes the rest while the outer removal is still at work. Even
            // stopActionByTag, which picks one action, therefore leaves none.
            action->atEnd = [this] { node->stopAllActions(); };
        }
        remove(node);
        EXPECT_EQ(node->getNumberOfRunningActions(), 0);
    }
}

TEST_F(ActionManagerTest, LetsGoOfANodeThatNobodyElseHolds) {
    auto* mortal = new MortalNode;
    mortal->atEnd = [this] { events.push_back("node gone"); };
    node->addChild(mortal);
    mortal->release();
    const auto called = [this] { events.push_back("called"); };
    // After RemoveSelf the parent no longer holds the node, yet the next part of the sequence must
    // still run.
    mortal->runAction(Sequence::create(RemoveSelf::create(), CallFunc::create(called), nullptr));
    {
        // The node lives until this pool closes, so the frame's own list ends with "called" and
        // "node gone" follows after the block.
        AutoreleasePool pool;
        EXPECT_THAT(frame(), ElementsAre("called"));
    }
    EXPECT_THAT(events, ElementsAre("called", "node gone"));

    // It never entered a scene, so its action waits.
    mortal = new MortalNode;
    // The manager lets go of a node that nobody else holds even while its actions wait, and
    // "called" is never written.
    mortal->atEnd = [this] { events.push_back("node gone"); };
    mortal->runAction(CallFunc::create(called));
    mortal->release();
    EXPECT_THAT(frame(), ElementsAre("node gone"));
}

TEST_F(ActionManagerTest, FindsAndRemovesByTagAndFlags) {
    const auto add = [this](const std::string& name, int tag, unsigned int flags) {
        Recorder* action = run(name, node);
        action->setTag(tag);
        action->setFlags(flags);
        return action;
    };
    Recorder* first = add("1", 5, 1);
    add("2", 5, 2);
    add("3", 6, 3);
    add("4", 5, 4);
    EXPECT_EQ(node->getActionByTag(5), first);
    EXPECT_EQ(node->getActionByTag(7), nullptr);
    EXPECT_EQ(node->getNumberOfRunningActionsByTag(5), 3);

    node->stopActionByTag(5);
    EXPECT_THAT(frame(), ElementsAre("2", "3", "4"));
    // No flags match nothing, and the null node does no harm.
    manager->removeActionsByFlags(0, nullptr);
    // The mask is 9. Flags 3 share bit 1 with it and go, while 2 and 4 share none and stay.
    node->stopActionsByFlags(1 | 8);
    EXPECT_THAT(frame(), ElementsAre("2", "4"));
    node->stopAllActionsByTag(5);
    EXPECT_THAT(frame(), IsEmpty());
}

TEST_F(ActionManagerTest, PausesNodes) {
    run("1", node);
    run("2", other);
    manager->pauseTarget(other);
    // The result leaves out nodes that were paused before, so resuming it wakes the first node and
    // not the other.
    const Vector<Node*> paused = manager->pauseAllRunningActions();
    EXPECT_THAT(frame(), IsEmpty());
    manager->resumeTargets(paused);
    EXPECT_THAT(frame(), ElementsAre("1"));
    manager->resumeTarget(other);
    EXPECT_THAT(frame(), ElementsAre("1", "2"));
}

using ActionManagerDeathTest = ActionManagerTest;

TEST_F(ActionManagerDeathTest, RefusesWhatCannotBeMeant) {
    // EXPECT_DEATH runs its statement in a child process, so each line begins with the action
    // still running once on the node.
    Action* action = run("1", node);
    EXPECT_DEATH(manager->addAction(nullptr, node, false), "Assertion");
    EXPECT_DEATH(manager->addAction(action, nullptr, false), "Assertion");
    EXPECT_DEATH(manager->addAction(action, node, false), "Assertion");
    EXPECT_DEATH(manager->removeAllActionsByTag(Action::INVALID_TAG, node), "Assertion");
}

} // namespace
