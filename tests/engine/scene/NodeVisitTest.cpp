/*
 * Checks what a visit passes down the tree: the order of drawing, the transform and dirty flags,
 * the choice by camera mask, and changes to the tree in the middle of it. The helper visit clears
 * the events, visits root and returns what was written down, so each call stands for one frame.
 * The last tests deal with the colour and opacity that children show, which follow at once without
 * a visit.
 */
#include "engine/math/AffineTransform.h"
#include "engine/scene/Camera.h"
#include "tests/engine/scene/Probe.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class NodeVisitTest : public NodeFixture {
protected:
    Probe* add(Node* parent, const std::string& name, int localZOrder = 0) {
        Probe* child = Probe::create(name, events, localZOrder);
        parent->addChild(child);
        return child;
    }

    // By default the parent has nothing to report, so flags that a child sees come from root or
    // from the child itself.
    Events visit(std::uint32_t parentFlags = 0, const Mat4& parentTransform = Mat4::IDENTITY) {
        events.clear();
        root->visit(nullptr, parentTransform, parentFlags);
        return events;
    }

    Probe* root = Probe::create("root", events);
};

TEST_F(NodeVisitTest, DrawsInLocalZOrder) {
    add(root, "top", 3);
    Node* middle = add(root, "middle");
    add(root, "lowest", -2);
    add(root, "low", -1);
    add(middle, "inner");
    // Children below zero come before their parent and the others after it, each with its whole
    // subtree: "inner" is drawn before "top".
    EXPECT_THAT(visit(),
                ElementsAre("lowest draw", "low draw", "root draw", "middle draw", "inner draw", "top draw"));

    // Hiding a node takes its subtree along, so "inner" is gone too.
    middle->setVisible(false);
    EXPECT_THAT(visit(), ElementsAre("lowest draw", "low draw", "root draw", "top draw"));
}

TEST_F(NodeVisitTest, PassesOnWhatHasChanged) {
    Probe* child = add(root, "child");
    // The first visit uses up the flags that new nodes start with, so that the second can show an
    // unchanged tree.
    visit();
    visit();
    EXPECT_EQ(child->drawnFlags, 0u);

    root->setPosition(10, 20);
    visit();
    EXPECT_EQ(child->drawnFlags, Node::FLAGS_TRANSFORM_DIRTY);
    EXPECT_EQ(PointApplyTransform({1, 1}, child->drawnWith), Vec2(11, 21));

    root->setContentSize({5, 5});
    visit();
    EXPECT_EQ(child->drawnFlags, Node::FLAGS_TRANSFORM_DIRTY | Node::FLAGS_CONTENT_SIZE_DIRTY);

    Mat4 moved;
    Mat4::createTranslation(100, 0, 0, &moved);
    // Flags from above go down to the child along with the matrix: (1, 1) moves by root's (10, 20)
    // and then by 100 along x.
    visit(Node::FLAGS_TRANSFORM_DIRTY | Node::FLAGS_RENDER_AS_3D, moved);
    EXPECT_EQ(child->drawnFlags, Node::FLAGS_TRANSFORM_DIRTY | Node::FLAGS_RENDER_AS_3D);
    EXPECT_EQ(PointApplyTransform({1, 1}, child->drawnWith), Vec2(111, 21));
}

TEST_F(NodeVisitTest, ACameraSeesOnlyItsNodes) {
    Node* child = add(root, "child");
    // Passing false changes root alone. It is no longer seen, yet the visit still goes on to its
    // child.
    root->setCameraMask(2, false);
    child->setPosition(1, 1);
    Camera::_visitingCamera = Camera::createOrthographic(10, 10, -1, 1);
    const Events seen = visit();
    root->setCameraMask(2, true);
    const Events unseen = visit();
    // The camera is a static that would still be set in later tests, so it is reset before the
    // results are checked.
    Camera::_visitingCamera = nullptr;
    EXPECT_THAT(seen, ElementsAre("child draw"));
    EXPECT_THAT(unseen, IsEmpty());
    EXPECT_THAT(visit(), ElementsAre("root draw", "child draw"));
}

TEST_F(NodeVisitTest, NodesMayChangeTheTreeWhileTheyDraw) {
    Probe* first = add(root, "first");
    Probe* second = add(root, "second");
    add(root, "third");
    // Removes a sibling drawn before, one still to come and finally the node itself. "third" must
    // not be drawn any more, and "fourth" waits for the next visit.
    second->then = [&](const std::string& event) {
        if (event != "draw")
            return;
        first->removeFromParent();
        root->getChildByName("third")->removeFromParent();
        add(root, "fourth");
        second->removeFromParent();
    };
    EXPECT_THAT(visit(), ElementsAre("root draw", "first draw", "second draw", "first cleanup",
                                     "third cleanup", "second cleanup"));
    EXPECT_THAT(visit(), ElementsAre("root draw", "fourth draw"));
}

TEST_F(NodeVisitTest, OpacityAndColorCascadeWhenAskedTo) {
    Node* child = add(root, "child");
    Node* grandchild = add(child, "grandchild");
    child->setOpacity(100);
    child->setColor({100, 200, 255});
    root->setOpacity(128);
    root->setColor({255, 128, 0});
    EXPECT_EQ(child->getDisplayedOpacity(), 100);
    EXPECT_EQ(child->getDisplayedColor(), Color3B(100, 200, 255));

    root->setCascadeOpacityEnabled(true);
    root->setCascadeColorEnabled(true);
    // 100 * 128 / 255 is 50 after rounding down. The colours are multiplied channel by channel in
    // the same way: 200 * 128 / 255 gives 100, and 255 * 0 gives 0.
    EXPECT_EQ(child->getDisplayedOpacity(), 50);
    EXPECT_EQ(child->getDisplayedColor(), Color3B(100, 100, 0));
    EXPECT_EQ(child->getOpacity(), 100);
    // The cascade goes one level for each node that asks for it. The child has not asked yet, so
    // the grandchild stays at 255.
    EXPECT_EQ(grandchild->getDisplayedOpacity(), 255);

    child->setCascadeOpacityEnabled(true);
    EXPECT_EQ(grandchild->getDisplayedOpacity(), 50);
    EXPECT_EQ(add(child, "late")->getDisplayedOpacity(), 50);

    root->setCascadeOpacityEnabled(false);
    root->setCascadeColorEnabled(false);
    EXPECT_EQ(child->getDisplayedOpacity(), 100);
    // The child still cascades, so the grandchild now follows the child's own 100 instead of the
    // 50.
    EXPECT_EQ(grandchild->getDisplayedOpacity(), 100);
    EXPECT_EQ(child->getDisplayedColor(), Color3B(100, 200, 255));
}

TEST_F(NodeVisitTest, ANewChildLeavesItsSiblingsAlone) {
    struct Sibling : Node {
        void updateColor() override { ++updates; }
        int updates = 0;
    };
    auto* sibling = finishCreate(new Sibling, true);
    root->addChild(sibling);
    root->setCascadeColorEnabled(true);
    root->setCascadeOpacityEnabled(true);
    root->setColor(Color3B::RED);
    // The calls above may have updated the sibling, so the count starts afresh just before the one
    // that matters.
    sibling->updates = 0;
    EXPECT_EQ(add(root, "new")->getDisplayedColor(), Color3B::RED);
    EXPECT_EQ(sibling->updates, 0);
}

} // namespace
