/*
 * Checks how a layout component moves and sizes its owner when the parent changes. The component
 * holds margins and shares of the parent beside plain lengths, and its edge and flags decide which
 * of them are kept. The tests record these in a parent of 400 x 400, resize the parent and call
 * Helper::doLayout, which applies them down the tree. The expected numbers follow from an owner
 * that covers 50 to 150, with margins of 50 and 250.
 */
#include "engine/ui/layout/LayoutComponent.h"

#include "engine/ui/Helper.h"
#include "tests/engine/ui/WidgetStage.h"

using namespace engine;
using namespace engine::ui;

namespace {

using Horizontal = LayoutComponent::HorizontalEdge;
using Vertical = LayoutComponent::VerticalEdge;

class LayoutComponentTest : public StageTest {
protected:
    LayoutComponentTest() { parent->setContentSize({400, 400}); }

    /// The owner is 100 x 100 about (100, 100).
    LayoutComponent* addOwner(Node* to) {
        Node* node = Node::create();
        node->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
        to->addChild(node);
        LayoutComponent* component = LayoutComponent::bindLayoutComponent(node);
        component->setSize({100, 100});
        component->setPosition({100, 100});
        return component;
    }

    Node* parent = Node::create();
};

TEST_F(LayoutComponentTest, FollowsItsParentByEdgeShareOrStretch) {
    // The values are cast to both edge enums, so their order has to match.
    enum Edge { NONE, LOW, HIGH, CENTER };
    enum Flags { POSITION = 1, PERCENT = 2, STRETCH = 4, PERCENT_ONLY = 8 };
    // Some results in a parent of 800: held at the high edge, the centre is 800 - 250 - 50 = 500.
    // Stretched between both margins, the length is 800 - 50 - 250 = 500 about 300. A share of a
    // quarter gives 200. In a parent of 200 the margins leave less than nothing, so the length
    // stops at 0.
    const struct {
        Edge edge;
        int flags;
        float parentLength, position, length;
    } cases[] = {
        {NONE, 0, 800, 100, 100},
        {NONE, POSITION | PERCENT, 800, 200, 200},
        {NONE, STRETCH, 800, 150, 200},
        {NONE, POSITION | STRETCH | PERCENT_ONLY, 800, 200, 100},
        {LOW, POSITION, 800, 100, 100},
        {LOW, PERCENT, 800, 150, 200},
        {LOW, PERCENT | PERCENT_ONLY, 800, 100, 100},
        {HIGH, 0, 800, 500, 100},
        {HIGH, STRETCH, 800, 450, 200},
        {CENTER, PERCENT, 800, 200, 200},
        {CENTER, STRETCH, 800, 300, 500},
        {CENTER, STRETCH | PERCENT, 800, 200, 200},
        {CENTER, STRETCH, 200, 50, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        // Back to 400 before the owners are added, because their margins and shares are taken from
        // this size.
        parent->setContentSize({400, 400});
        LayoutComponent* x = addOwner(parent);
        x->setPositionPercentXEnabled(c.flags & POSITION);
        x->setHorizontalEdge(static_cast<Horizontal>(c.edge));
        x->setStretchWidthEnabled(c.flags & STRETCH);
        x->setPercentWidthEnabled(c.flags & PERCENT);
        x->setPercentOnlyEnabled(c.flags & PERCENT_ONLY);
        // A second owner repeats the case vertically. Each must keep 100 on the axis that was not
        // configured.
        LayoutComponent* y = addOwner(parent);
        y->setPositionPercentYEnabled(c.flags & POSITION);
        y->setVerticalEdge(static_cast<Vertical>(c.edge));
        y->setStretchHeightEnabled(c.flags & STRETCH);
        y->setPercentHeightEnabled(c.flags & PERCENT);
        y->setPercentOnlyEnabled(c.flags & PERCENT_ONLY);

        parent->setContentSize({c.parentLength, c.parentLength});
        Helper::doLayout(parent);
        EXPECT_EQ(x->getPosition(), Vec2(c.position, 100));
        EXPECT_EQ(Vec2(x->getSize()), Vec2(c.length, 100));
        EXPECT_EQ(y->getPosition(), Vec2(100, c.position));
        EXPECT_EQ(Vec2(y->getSize()), Vec2(100, c.length));
    }
}

TEST_F(LayoutComponentTest, KeepsItsMarginsInStepWithWhatIsSet) {
    LayoutComponent* component = addOwner(parent);
    EXPECT_EQ(LayoutComponent::bindLayoutComponent(component->getOwner()), component);
    component->setAnchorPosition(Vec2::ZERO);
    // The owner stays where it is, so its position becomes that of its lower left corner.
    EXPECT_EQ(component->getPosition(), Vec2(50, 50));

    component->setPercentWidthEnabled(true);
    component->setPercentContentSize({0.5f, 0.5f});
    // Half of 400 is 200 wide, leaving 400 - 50 - 200 = 150. The height is not bound to its share
    // and stays 100.
    EXPECT_EQ(component->getRightMargin(), 150);
    EXPECT_EQ(component->getSizeHeight(), 100);
    component->setPositionPercentYEnabled(true);
    component->setPositionPercentY(0.5f);
    component->setSizeHeight(40);
    EXPECT_EQ(component->getBottomMargin(), 200);
    // The owner now starts at half the height: 400 - 200 - 40 = 160.
    EXPECT_EQ(component->getTopMargin(), 160);

    // In a parent without extent, what is bound to a share of it becomes 0.
    parent->setContentSize(Size::ZERO);
    component->setPosition({7, 7});
    component->setSize({7, 7});
    EXPECT_EQ(component->getPosition(), Vec2(7, 0));
    EXPECT_EQ(Vec2(component->getSize()), Vec2(0, 7));
    EXPECT_EQ(component->getPercentContentSize(), Vec2::ZERO);
}

TEST_F(LayoutComponentTest, ARefreshGoesDownTheTreeUnlessSwitchedOff) {
    LayoutComponent* outer = addOwner(parent);
    LayoutComponent* inner = addOwner(outer->getOwner());
    outer->setUsingPercentContentSize(true);
    inner->setUsingPercentContentSize(true);
    parent->setContentSize({800, 400});

    // This switch is shared by the whole layout system and must be turned on again, or later
    // layouts would do nothing.
    Helper::changeLayoutSystemActiveState(false);
    Helper::doLayout(parent);
    Helper::changeLayoutSystemActiveState(true);
    outer->setActiveEnabled(false);
    Helper::doLayout(parent);
    EXPECT_EQ(outer->getSizeWidth(), 100);

    outer->setActiveEnabled(true);
    Helper::doLayout(parent);
    // The outer owner keeps its quarter of 800, which is 200, and the inner one fills all of it.
    EXPECT_EQ(inner->getSizeWidth(), 200);
}

} // namespace
