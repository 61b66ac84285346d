/*
 * Checks the free functions that search a tree of nodes by name, tag or pattern, and the one that
 * gives the box around a whole subtree. Each test builds its tree below root through add and then
 * queries it.
 */
#include "engine/scene/NodeSearch.h"

#include "engine/scene/Node.h"
#include "tests/support/HeadlessDirector.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::UnorderedElementsAre;

namespace {

class NodeSearchTest : public testing::Test {
protected:
    Node* add(Node* parent, const std::string& name, int tag) {
        Node* node = Node::create();
        parent->addChild(node, 0, name);
        node->setTag(tag);
        return node;
    }

    HeadlessDirector director;
    Node* root = Node::create();
};

TEST_F(NodeSearchTest, FindsChildrenBeforeGrandchildren) {
    Node* folder = add(root, "folder", 1);
    Node* deep = add(folder, "twin", 2);
    Node* deeper = add(deep, "only", 3);
    // Added last but found first: a direct child wins over "deep", which has the same name and tag
    // one level further down.
    Node* near = add(root, "twin", 2);
    EXPECT_EQ(utils::findChild(root, "twin"), near);
    EXPECT_EQ(utils::findChild(root, 2), near);
    EXPECT_EQ(utils::findChild(root, "only"), deeper);
    EXPECT_EQ(utils::findChild(root, "none"), nullptr);
    add(root, "untagged", Node::INVALID_TAG);
    EXPECT_EQ(utils::findChild(root, Node::INVALID_TAG), nullptr);
    EXPECT_THAT(utils::findChildren(*root, "//twin"), UnorderedElementsAre(deep, near));
}

TEST_F(NodeSearchTest, TheCascadeBoxHoldsWhatIsVisible) {
    EXPECT_TRUE(utils::getCascadeBoundingBox(root).equals(Rect::ZERO));
    Node* child = add(root, "child", 1);
    child->setPosition(5, 5);
    child->setContentSize({10, 10});
    EXPECT_TRUE(utils::getCascadeBoundingBox(root).equals({5, 5, 10, 10}));

    Node* grandchild = add(child, "grandchild", 2);
    grandchild->setPosition(-10, 0);
    grandchild->setContentSize({5, 20});
    // The grandchild spans x -5 to 0 and y 5 to 25 here, the child 5 to 15 on both axes, so the
    // union starts at (-5, 5) and measures 20 x 20.
    EXPECT_TRUE(utils::getCascadeBoundingBox(root).equals({-5, 5, 20, 20}));
    grandchild->setVisible(false);
    EXPECT_TRUE(utils::getCascadeBoundingBox(root).equals({5, 5, 10, 10}));
}

} // namespace
