/*
 * Checks where a Layout puts its children as a row, a column or by relations between named
 * widgets, and when it does so. The helpers add widgets of one size with a layout parameter that
 * carries gravity or alignment and margins, and the tests compare positions after a pass. A pass
 * comes either with the director's frame, if one is due, or at once through forceDoLayout.
 * Positions are those of the widgets' anchor points, with y growing upwards, so a widget touching
 * the top of the 200 high layout has its middle at 180.
 */
#include "engine/ui/layout/Layout.h"

#include "engine/ui/layout/LinearLayoutParameter.h"
#include "engine/ui/layout/RelativeLayoutParameter.h"
#include "tests/engine/ui/WidgetStage.h"

using namespace engine;
using namespace engine::ui;

namespace {

using Gravity = LinearLayoutParameter::LinearGravity;
using Align = RelativeLayoutParameter::RelativeAlign;

class LayoutTest : public StageTest {
protected:
    /// 100 x 40, anchored at its middle.
    Widget* add(LayoutParameter* parameter = nullptr, const Margin& margin = {}) {
        Widget* widget = Widget::create();
        widget->setContentSize({100, 40});
        // Without a parameter the margin is dropped, since the parameter is what carries it.
        if (parameter)
            parameter->setMargin(margin);
        widget->setLayoutParameter(parameter);
        layout->addChild(widget);
        return widget;
    }

    Widget* addLinear(Gravity gravity, const Margin& margin) {
        auto* parameter = LinearLayoutParameter::create();
        parameter->setGravity(gravity);
        return add(parameter, margin);
    }

    Widget* addRelative(const std::string& name, Align align, const std::string& target = "",
                        const Margin& margin = {}) {
        auto* parameter = RelativeLayoutParameter::create();
        // Other widgets refer to this one by its relative name, which is separate from the node's
        // own name.
        parameter->setRelativeName(name);
        parameter->setAlign(align);
        parameter->setRelativeToWidgetName(target);
        return add(parameter, margin);
    }

    Layout* layout = place(Layout::create(), {0, 0, 400, 200}, scene);
};

TEST_F(LayoutTest, PlacesRowsAndColumnsByGravityAndMargins) {
    const struct {
        Layout::Type type;
        Gravity gravity;
        Vec2 first, second;
    } cases[] = {
        {Layout::Type::HORIZONTAL, Gravity::RIGHT, {51, 178}, {156, 178}},
        {Layout::Type::HORIZONTAL, Gravity::CENTER_VERTICAL, {51, 98}, {156, 98}},
        {Layout::Type::HORIZONTAL, Gravity::BOTTOM, {51, 18}, {156, 18}},
        {Layout::Type::VERTICAL, Gravity::BOTTOM, {51, 178}, {51, 128}},
        {Layout::Type::VERTICAL, Gravity::CENTER_HORIZONTAL, {201, 178}, {201, 128}},
        {Layout::Type::VERTICAL, Gravity::RIGHT, {351, 178}, {351, 128}},
        {Layout::Type::ABSOLUTE, Gravity::RIGHT, {0, 0}, {0, 0}},
    };
    // The margins are left 1, top 2, right 4 and bottom 8. In a row the first x is 1 + 50 = 51 and
    // the second 101 + 4 + 1 + 50 = 156, while y is the place given by gravity less the top
    // margin: 178, 98 or 18. In a column the second y is 178 - 20 - 8 - 2 - 20 = 128. A gravity
    // along the line, such as RIGHT in a row, has no effect, so the widget stays at the top.
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        layout->removeAllChildren();
        layout->setLayoutType(c.type);
        Widget* first = addLinear(c.gravity, {1, 2, 4, 8});
        // A plain node between the two must take no room, or the second widget would be moved on.
        layout->addChild(Node::create());
        Widget* second = addLinear(c.gravity, {1, 2, 4, 8});
        director.frame();
        EXPECT_EQ(first->getPosition(), c.first);
        EXPECT_EQ(second->getPosition(), c.second);
    }
}

TEST_F(LayoutTest, PlacesScaledWidgetsByTheirBoxesInTheirZOrder) {
    layout->setLayoutType(Layout::Type::VERTICAL);
    Widget* lower = add();
    Widget* upper = add();
    upper->setLocalZOrder(-1);
    upper->setAnchorPoint({1, 0.25f});
    upper->setScale(2);
    layout->forceDoLayout();
    // The lower z order puts this widget first although it was added last. Doubled it is 200 x 80,
    // so its box spans y 120 to 200 whatever its anchor, and the other begins below at 120.
    EXPECT_TRUE(upper->getBoundingBox().equals({0, 120, 200, 80}));
    EXPECT_EQ(lower->getTopBoundary(), 120);
}

TEST_F(LayoutTest, PlacesAgainOnlyWhenAPassIsDue) {
    Widget* first = add();
    Widget* second = add();
    layout->setLayoutType(Layout::Type::HORIZONTAL);
    EXPECT_EQ(second->getPositionX(), 0);
    director.frame();
    EXPECT_EQ(second->getPositionX(), 150);

    first->setContentSize({10, 10});
    director.frame();
    // Resizing a child does not make a pass due, so the second widget keeps its place until the
    // layout itself is resized; then x becomes 10 + 50 = 60.
    EXPECT_EQ(second->getPositionX(), 150);

    layout->setContentSize({400, 100});
    director.frame();
    EXPECT_EQ(second->getPosition(), Vec2(60, 80));
    first->removeFromParent();
    director.frame();
    EXPECT_EQ(second->getPositionX(), 50);
}

TEST_F(LayoutTest, PlacesAWidgetInItsParentOrBesideAnother) {
    // The target, which comes later, is 200 x 80 about (200, 100).
    const Vec2 expected[] = {
        {51, 178},  {51, 178},  {200, 178}, {346, 178}, {51, 100},  {200, 100}, {346, 100}, {51, 28},
        {200, 28},  {346, 28},  {151, 168}, {200, 168}, {246, 168}, {46, 118},  {46, 100},  {46, 88},
        {351, 118}, {351, 100}, {351, 88},  {151, 38},  {200, 38},  {246, 38},  {0, 0},
    };
    // The table is indexed by the enum's value, so its order must follow RelativeAlign. The
    // target's box spans x 100 to 300 and y 60 to 140. Entry 10, above it and flush left, is 100 +
    // 1 + 50 = 151 and 140 + 8 + 20 = 168; entry 13, to its left and flush at the top, is 100 - 4
    // - 50 = 46 and 140 - 2 - 20 = 118. Centred axes ignore the margins.
    layout->setLayoutType(Layout::Type::RELATIVE);
    std::vector<Widget*> widgets;
    for (std::size_t align = 0; align < std::size(expected); ++align)
        widgets.push_back(addRelative("", static_cast<Align>(align), "target", {1, 2, 4, 8}));
    addRelative("target", Align::PARENT_CENTER)->setScale(2);
    director.frame();
    for (std::size_t align = 0; align < std::size(expected); ++align)
        EXPECT_EQ(widgets[align]->getPosition(), expected[align]) << align;
}

TEST_F(LayoutTest, LeavesARingOfRelativesAndPutsOneWithoutTargetAtTheOrigin) {
    layout->setLayoutType(Layout::Type::RELATIVE);
    Widget* ring = addRelative("a", Align::ABOVE_ALIGN_LEFT, "b");
    ring->setPosition({7, 7});
    addRelative("b", Align::ABOVE_ALIGN_LEFT, "a");
    // A widget without a parameter has to be passed over by the pass as well.
    add();
    Widget* alone = addRelative("c", Align::ABOVE_ALIGN_LEFT, "", {1, 2, 4, 8});
    director.frame();
    EXPECT_EQ(ring->getPosition(), Vec2(7, 7));
    // Here the left and bottom margins are the whole position; half the widget's size is not
    // added.
    EXPECT_EQ(alone->getPosition(), Vec2(1, 8));
}

TEST_F(LayoutTest, ACloneArrangesItsChildrenAsTheModelDoes) {
    addRelative("a", Align::PARENT_CENTER);
    addRelative("b", Align::RIGHT_OF_ALIGN_TOP, "a", {3, 0, 0, 0});
    layout->setLayoutType(Layout::Type::RELATIVE);
    auto* clone = static_cast<Layout*>(layout->clone());
    // The clone is not in the scene, so no frame would lay it out.
    clone->forceDoLayout();
    // The model's a is centred and ends at x 250, so b is at 250 + 3 + 50 = 303. This needs the
    // names and targets to be cloned too.
    EXPECT_EQ(clone->getChildren().back()->getPosition(), Vec2(303, 100));

    layout->removeAllChildren();
    layout->setLayoutType(Layout::Type::HORIZONTAL);
    addLinear(Gravity::BOTTOM, {5, 0, 0, 0});
    clone = static_cast<Layout*>(layout->clone());
    clone->forceDoLayout();
    EXPECT_EQ(clone->getChildren().front()->getPosition(), Vec2(55, 20));
}

} // namespace
