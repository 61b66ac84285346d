/*
 * Checks a node with two lists of children: the ordinary ones, and protected ones that serve as
 * its building blocks. The ordinary functions must not find or remove a block, while visits and
 * the calls for entering and leaving reach both lists. The helpers add and protect put a Probe
 * into one list or the other, and both kinds write to the same events, which shows how the lists
 * are interleaved.
 */
#include "engine/scene/ProtectedNode.h"
#include "tests/engine/scene/Probe.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

class ProtectedNodeTest : public NodeFixture {
protected:
    Probe* add(const std::string& name, int localZOrder = 0) {
        Probe* child = Probe::create(name, events, localZOrder);
        node->addChild(child);
        return child;
    }
    Probe* protect(const std::string& name, int localZOrder = 0) {
        Probe* child = Probe::create(name, events, localZOrder);
        node->addProtectedChild(child);
        return child;
    }

    ProtectedNode* node = ProtectedNode::create();
};

TEST_F(ProtectedNodeTest, HidesItsBuildingBlocks) {
    add("child");
    Probe* block = protect("block");
    block->setTag(4);
    EXPECT_EQ(node->getChildrenCount(), 1);
    EXPECT_EQ(node->getChildByTag(4), nullptr);
    EXPECT_EQ(node->getProtectedChildByTag(4), block);

    node->removeAllChildren();
    // Removing all children is meant for the ordinary list, so the block keeps its parent.
    EXPECT_EQ(block->getParent(), node);
    node->removeProtectedChildByTag(4, true);
    EXPECT_EQ(block->getParent(), nullptr);
}

TEST_F(ProtectedNodeTest, DrawsBothListsAroundItself) {
    Probe* block = protect("block 0");
    protect("block -1", -1);
    add("child 0");
    add("child -1", -1);
    node->visit(nullptr, Mat4::IDENTITY, 0);
    // Blocks lie closer to the node than children do: children below zero, blocks below zero, the
    // other blocks, and then the other children.
    EXPECT_THAT(events, ElementsAre("child -1 draw", "block -1 draw", "block 0 draw", "child 0 draw"));

    events.clear();
    // "block 0" now has -1 as well, and the later of two equals goes behind the other. Its name
    // and place in the list therefore stay the same, but it is now drawn in the part below zero.
    node->reorderProtectedChild(block, -1);
    node->visit(nullptr, Mat4::IDENTITY, 0);
    EXPECT_THAT(events, ElementsAre("child -1 draw", "block -1 draw", "block 0 draw", "child 0 draw"));
}

TEST_F(ProtectedNodeTest, TellsBothLists) {
    protect("block");
    add("child");
    node->onEnter();
    node->onEnterTransitionDidFinish();
    // Added after both steps of entering, so the block gets the two calls at once.
    protect("late");
    EXPECT_THAT(events, ElementsAre("child enter", "block enter", "child entered", "block entered",
                                    "late enter", "late entered"));

    events.clear();
    node->onExitTransitionDidStart();
    node->onExit();
    node->cleanup();
    EXPECT_THAT(events,
                ElementsAre("child exiting", "block exiting", "late exiting", "child exit", "block exit",
                            "late exit", "child cleanup", "block cleanup", "late cleanup"));
}

TEST_F(ProtectedNodeTest, EntersWhatIsAddedMeanwhileOnce) {
    // The child enters first and adds the block before the node has come to its protected list.
    // The block must not enter a second time when that list's turn comes.
    add("child")->then = [this](const std::string&) { protect("block"); };
    node->onEnter();
    EXPECT_THAT(events, ElementsAre("child enter", "block enter"));
    node->onExit();
}

TEST_F(ProtectedNodeTest, BuildingBlocksLookLikeTheNode) {
    node->setGlobalZOrder(5);
    Node* block = protect("block");
    Node* child = add("child");
    // A block takes over the global order when it is added and follows later changes, while an
    // ordinary child keeps its own 0.
    EXPECT_EQ(block->getGlobalZOrder(), 5);
    node->setGlobalZOrder(7);
    EXPECT_EQ(block->getGlobalZOrder(), 7);
    EXPECT_EQ(child->getGlobalZOrder(), 0);

    node->setOpacity(128);
    node->setColor({0, 255, 128});
    // No cascade has been switched on, yet the block shows the node's opacity and colour. The
    // ordinary child stays opaque and white.
    EXPECT_EQ(block->getDisplayedOpacity(), 128);
    EXPECT_EQ(block->getDisplayedColor(), Color3B(0, 255, 128));
    EXPECT_EQ(child->getDisplayedOpacity(), 255);
    EXPECT_EQ(child->getDisplayedColor(), Color3B::WHITE);

    node->setCameraMask(4, true);
    EXPECT_EQ(block->getCameraMask(), 4);
}

} // namespace
