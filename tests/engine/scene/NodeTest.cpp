/*
 * Checks how a node keeps, sorts, finds and removes its children, and which calls reach them as
 * the tree enters and leaves. Probe nodes below root append a string to the shared events list for
 * each call, so the expectations cover the order of the calls as well. As root has no parent, a
 * test that lets it enter does so by hand and has to exit it again before the pool releases it.
 */
#include "engine/base/Log.h"
#include "engine/scene/Scene.h"
#include "tests/engine/scene/Probe.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class NodeTest : public NodeFixture {
protected:
    Probe* add(Node* parent, const std::string& name, int localZOrder = 0) {
        Probe* child = Probe::create(name, events, localZOrder);
        parent->addChild(child);
        return child;
    }

    // Takes a root through both steps of entering, which a parent would otherwise pass on to it.
    static void enter(Node* root) {
        root->onEnter();
        root->onEnterTransitionDidFinish();
    }

    static Events names(const Vector<Node*>& nodes) {
        Events result;
        for (const Node* node : nodes)
            result.push_back(node->getName());
        return result;
    }

    Node* root = Node::create();
};

TEST_F(NodeTest, KeepsChildrenInTheirOrder) {
    Probe* top = add(root, "top", 1);
    add(root, "bottom", -1);
    Probe* first = add(root, "first");
    add(root, "second");
    // Adding does not sort: until sortAllChildren runs, the list is in the order of the addChild
    // calls.
    EXPECT_THAT(names(root->getChildren()), ElementsAre("top", "bottom", "first", "second"));

    root->sortAllChildren();
    EXPECT_THAT(names(root->getChildren()), ElementsAre("bottom", "first", "second", "top"));

    // Giving a child the order that it already has still moves it behind its equals, so "first"
    // ends up after "second". In the same way "top" joins "bottom" at -1 and comes after it.
    root->reorderChild(first, 0);
    top->setLocalZOrder(-1);
    root->sortAllChildren();
    EXPECT_THAT(names(root->getChildren()), ElementsAre("bottom", "top", "second", "first"));
}

TEST_F(NodeTest, AddsWithTagOrNameAndKeepsTheOther) {
    Node* child = Node::create();
    child->setName("own");
    child->setTag(7);
    // Sets the order while there is no parent, and addChild without an order must then keep the 3.
    child->_setLocalZOrder(3);

    root->addChild(child);
    EXPECT_EQ(child->getLocalZOrder(), 3);
    EXPECT_EQ(child->getParent(), root);
    root->removeChild(child, true);
    EXPECT_EQ(child->getParent(), nullptr);

    // Passing a tag leaves the name alone, and passing a name further down leaves the tag alone: 8
    // still finds the child after it has been renamed to "given".
    root->addChild(child, 1, 8);
    EXPECT_EQ(root->getChildByTag(8), child);
    EXPECT_EQ(root->getChildByName("own"), child);
    child->removeFromParent();

    root->addChild(child, 2, "given");
    EXPECT_EQ(child->getLocalZOrder(), 2);
    EXPECT_EQ(root->getChildByTag(8), child);
    EXPECT_EQ(root->getChildByName("own"), nullptr);
    EXPECT_EQ(root->getChildByName("given"), child);
}

TEST_F(NodeTest, ReportsAChildThatIsNotThere) {
    add(root, "child");
    std::string lines;
    // The listener writes into a local string, so it has to be taken away before that string goes
    // out of scope.
    setLogListener([&](const char* line) { lines += line; });
    root->removeChildByTag(5, true);
    root->removeChildByName("other", true);
    setLogListener(nullptr);
    EXPECT_THAT(lines, HasSubstr("removeChildByTag(tag = 5): child not found!"));
    EXPECT_THAT(lines, HasSubstr("removeChildByName(name = other): child not found!"));
    EXPECT_EQ(root->getChildrenCount(), 1);
}

using NodeDeathTest = NodeTest;

TEST_F(NodeDeathTest, RefusesChildrenThatCannotBe) {
    Node* child = add(root, "child");
    Node* grandchild = add(child, "grandchild");
    // Refused are null, a node that already has a parent, an ancestor, which would close a cycle,
    // and the node itself. A death test runs its statement in a process of its own, so the tree
    // here stays as it was for the next line.
    EXPECT_DEATH(root->addChild(nullptr), "Assertion");
    EXPECT_DEATH(root->addChild(grandchild), "Assertion");
    EXPECT_DEATH(grandchild->addChild(root), "Assertion");
    EXPECT_DEATH(root->addChild(root), "Assertion");
}

TEST_F(NodeDeathTest, MustExitBeforeItGoes) {
    const auto forget = [] {
        // The pool holds the one reference to the node, so leaving the lambda destroys a node that
        // has entered and not exited.
        AutoreleasePool pool;
        Node::create()->onEnter();
    };
    EXPECT_DEATH(forget(), "Assertion");
}

TEST_F(NodeTest, FindsByPattern) {
    for (const char* row : {"row", "row2"}) {
        Node* parent = add(root, row);
        for (const char* cell : {"cell1", "cell2", "cells"})
            add(parent, cell);
    }

    // A pattern has to match the whole name: "ro" finds nothing although "row" begins with it, and
    // "row." needs a fourth character, so it finds row2 alone. A leading "//" searches at any
    // depth. With "/.." at the end, the nodes named before it are found one level down, not their
    // parents. A broken expression such as "[" finds nothing.
    const struct {
        const char* pattern;
        Events found;
    } cases[] = {
        {"row", {"row"}},
        {"row.", {"row2"}},
        {"ro", {}},
        {"row/cell[0-9]", {"row/cell1", "row/cell2"}},
        {"//cell1", {"row/cell1", "row2/cell1"}},
        {"//row/cells", {"row/cells"}},
        {"cells/..", {"row/cells", "row2/cells"}},
        {"//", {}},
        {"//..", {}},
        {"[", {}},
    };
    for (const auto& [pattern, expected] : cases) {
        Events found;
        root->enumerateChildren(pattern, [&](Node* node) {
            const std::string& parent = node->getParent()->getName();
            // The root has no name, so its direct children are listed without a prefix.
            found.push_back(parent.empty() ? node->getName() : parent + "/" + node->getName());
            // Returning false goes on with the search, true ends it.
            return false;
        });
        EXPECT_EQ(found, expected) << pattern;
    }

    int calls = 0;
    root->enumerateChildren("//cell.", [&](Node* node) {
        // The callback takes nodes out of the list that is being searched. It stops at the second
        // call, so cell1 and cell2 of the first row go and "cells" stays.
        node->removeFromParent();
        return ++calls == 2;
    });
    EXPECT_EQ(calls, 2);
    EXPECT_THAT(names(root->getChildByName("row")->getChildren()), ElementsAre("cells"));
}

TEST_F(NodeTest, TellsChildrenOfARunningNode) {
    const int before = Node::getAttachedNodeCount();
    Probe* child = add(root, "child");
    add(child, "grandchild");
    EXPECT_THAT(events, IsEmpty());

    int counted = 0;
    // Called when the root is counted as attached and its children are not yet, hence before + 1.
    root->setOnEnterCallback([&] { counted = Node::getAttachedNodeCount(); });
    enter(root);
    EXPECT_EQ(counted, before + 1) << "itself";
    // Probe writes an event down after Node has handled it, and Node passes it on to the children
    // meanwhile, so the deepest node comes first.
    EXPECT_THAT(events,
                ElementsAre("grandchild enter", "child enter", "grandchild entered", "child entered"));
    EXPECT_EQ(Node::getAttachedNodeCount(), before + 3);

    events.clear();
    // The root has finished entering, so a child that is added now gets both calls at once.
    add(root, "late");
    EXPECT_THAT(events, ElementsAre("late enter", "late entered"));

    events.clear();
    // Passing false leaves out the cleanup, so the list ends with the exits.
    root->removeChild(child, false);
    EXPECT_THAT(events, ElementsAre("grandchild exiting", "child exiting", "grandchild exit", "child exit"));
    EXPECT_FALSE(child->isRunning());

    events.clear();
    // No "late exiting" appears: the root is told to exit directly, and by the time the child is
    // removed it no longer runs.
    root->onExit();
    root->removeAllChildren();
    EXPECT_THAT(events, ElementsAre("late exit", "late cleanup"));
    EXPECT_EQ(Node::getAttachedNodeCount(), before);
}

TEST_F(NodeTest, ChildrenMayChangeTheListWhileTheyEnter) {
    Probe* first = add(root, "first");
    Probe* second = add(root, "second");
    add(root, "third");
    // Changes the list on both sides of the current position. "third" has not entered yet, so it
    // gets a cleanup and no exit, while "fourth" enters exactly once although it joins in the
    // middle of the round.
    second->then = [&](const std::string& event) {
        if (event != "enter")
            return;
        first->removeFromParent();
        root->getChildByName("third")->removeFromParent();
        add(root, "fourth");
    };
    enter(root);
    EXPECT_THAT(events,
                ElementsAre("first enter", "second enter", "first exiting", "first exit", "first cleanup",
                            "third cleanup", "fourth enter", "second entered", "fourth entered"));
    root->onExit();
}

TEST_F(NodeTest, ChildrenMayChangeTheListWhileTheyLeave) {
    Probe* first = add(root, "first");
    add(root, "second");
    Node* third = add(root, "third");
    // This node never enters, so "third" gets no enter event when it moves here.
    Node* elsewhere = Node::create();
    enter(root);
    events.clear();
    // Runs while removeAllChildren is busy with "first". "third" moves away without a cleanup and
    // must not be removed from its new parent, and "fourth" arrives too late to be removed, so it
    // stays with the root.
    first->then = [&](const std::string& event) {
        if (event != "exit")
            return;
        third->removeFromParentAndCleanup(false);
        elsewhere->addChild(third);
        add(root, "fourth");
    };
    root->removeAllChildren();
    EXPECT_THAT(events, ElementsAre("first exiting", "first exit", "third exiting", "third exit",
                                    "fourth enter", "fourth entered", "first cleanup", "second exiting",
                                    "second exit", "second cleanup"));
    EXPECT_THAT(names(root->getChildren()), ElementsAre("fourth"));
    EXPECT_EQ(third->getParent(), elsewhere);
    root->onExit();
}

TEST_F(NodeTest, KnowsItsScene) {
    Scene* scene = Scene::create();
    scene->addChild(root);
    Node* child = add(root, "child");
    EXPECT_EQ(child->getScene(), scene);
    // The search looks for a scene above the node, so a scene does not find itself.
    EXPECT_EQ(scene->getScene(), nullptr);
    root->removeFromParent();
    EXPECT_EQ(child->getScene(), nullptr);
}

} // namespace
