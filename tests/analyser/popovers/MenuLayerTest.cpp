/*
 * Builds menus from rows of blocks or buttons and checks their heights, positions, fonts, update
 * passes, button states and scrolling. Most tests hand the menu to open() of the fixture, which
 * shows it through the menu controller and lets the fade pass; the first adds it straight to the
 * scene to control its size. Touches are then sent to the buttons, and the menu's callback records
 * what arrived.
 */
#include "engine/text/Label.h"
#include "engine/ui/controls/Text.h"
#include "tests/analyser/popovers/PopoverStage.h"

using namespace engine;

namespace {

using MenuLayerTest = PopoverStage;

ui::Widget* addBlock(Node* row, float width, float height) {
    ui::Widget* block = ui::Widget::create();
    block->setContentSize(Size(width, height));
    row->addChild(block);
    return block;
}

// Goes through world space, so the node may be nested at any depth in the menu. The size is the
// node's own, so the box is right only while nothing is scaled.
Rect getBoxIn(const Node* menu, const Node* node) {
    return {menu->convertToNodeSpace(node->convertToWorldSpace(Vec2::ZERO)), node->getContentSize()};
}

TEST_F(MenuLayerTest, StacksItsRowsFromTheTopWithGapsBetweenThemOnly) {
    auto* menu = new ButtonMenu(0);
    menu->setContentMargin(ui::Margin(1, 2, 3, 4));
    menu->setRowSpacing(8);
    menu->setComponentSpacing(5);
    EXPECT_EQ(menu->getActualContentHeight(), 2 + 4);

    ui::Layout* top = MenuLayer::createLinearLayout();
    ui::Layout* bottom = MenuLayer::createLinearLayout();
    addBlock(top, 40, 30);
    const ui::Widget* second = addBlock(top, 50, 30);
    const ui::Widget* last = addBlock(bottom, 60, 25);
    // The empty row in the middle has no height but still takes a gap on either side, hence the
    // two eights in the sums below.
    for (ui::Layout* row : {top, MenuLayer::createLinearLayout(), bottom})
        menu->addLayout(row);
    menu->setContentSize(Size(200, 300));
    window.scene->addChild(menu);
    window.frame();

    EXPECT_EQ(menu->getActualContentHeight(), 2 + 30 + 8 + 0 + 8 + 25 + 4);
    EXPECT_EQ(top->getContentSize().width, 40 + 5 + 50);
    // y grows upwards, so the first row of a menu 300 high starts at 300 - 2 - 30 = 268.
    EXPECT_TRUE(getBoxIn(menu, second).equals({1 + 40 + 5, 300 - 2 - 30, 50, 30}));
    EXPECT_TRUE(getBoxIn(menu, last).equals({1, 300 - 2 - 30 - 8 - 8 - 25, 60, 25}));
}

TEST_F(MenuLayerTest, RefreshesOnceAFrameAndOnlyWhenAsked) {
    struct Menu : ButtonMenu {
        // Neither override calls its base, so a pass leaves nothing but its name, in the order of
        // the calls.
        void updateContent() override { passes += "content "; }
        void updateLayout() override { passes += "layout "; }
        std::string passes;
    };
    Menu* menu = open(new Menu);
    menu->passes.clear();

    // Setting the value that is already there must not ask for a pass.
    menu->setFontSize(menu->getFontSize());
    menu->setContentMargin(menu->getContentMargin());
    window.frame();
    EXPECT_EQ(menu->passes, "");

    menu->setFontSize(20);
    menu->setRowSpacing(1);
    menu->setNeedContentUpdate();
    menu->setNeedContentUpdate();
    pass();
    EXPECT_EQ(menu->passes, "content layout ");
}

TEST_F(MenuLayerTest, GivesItsWidgetsItsFont) {
    auto* menu = new ButtonMenu;
    ui::Button* button = menu->buttons[0];
    ui::Text* text = MenuLayer::createUIText("Text", menu->getFontSize());
    button->getParent()->addChild(text);
    open(menu);

    EXPECT_EQ(text->getFontSize(), 16);
    EXPECT_EQ(button->getTitleFontSize(), 16);
    EXPECT_TRUE(button->getContentSize().equals(button->getTitleRenderer()->getContentSize() + Size(16, 10)));
}

TEST_F(MenuLayerTest, AButtonShowsItsStateAndIgnoresTouchesWhileDisabled) {
    ButtonMenu* menu = open(new ButtonMenu);
    ui::Button* button = menu->buttons[0];
    int presses = 0;
    menu->pressed = [&](int) { ++presses; };
    const auto isBlue = [&] {
        window.frame();
        const Color3B face = window.pixel(button->convertToWorldSpace(Vec2(5, 15)));
        return face.b > face.r + 100;
    };

    EXPECT_FALSE(isBlue());
    MenuLayer::setButtonSelected(button, true);
    EXPECT_TRUE(isBlue());
    // The button is still selected here; being disabled hides that.
    MenuLayer::setButtonDisabled(button);
    EXPECT_FALSE(isBlue());
    touches::click(button);
    EXPECT_EQ(presses, 0);

    // This also ends the disabled state, as the next click counts.
    MenuLayer::setButtonSelected(button, false);
    touches::click(button);
    EXPECT_EQ(presses, 1);
}

TEST_F(MenuLayerTest, ATallMenuIsCutToTheWindowAndScrollsToItsLastRow) {
    ButtonMenu* menu = open(new ButtonMenu(16));
    int pressed = -1;
    menu->pressed = [&](int row) { pressed = row; };
    ASSERT_GT(menu->getActualContentHeight(), 600);
    // The window's 640 points less the 75 of the bar's box.
    EXPECT_EQ(menu->getContentSize().height, 565);
    EXPECT_LT(touches::centerOf(menu->buttons.back()).y, 75);

    touches::drag({600, 200}, {600, 400});
    pass(3);
    touches::click(menu->buttons.back());
    EXPECT_EQ(pressed, 15);

    // Cleared so that the 15 from the first click cannot pass for the second.
    pressed = -1;
    menu->setNeedLayoutUpdate();
    pass();
    touches::click(menu->buttons.back());
    EXPECT_EQ(pressed, 15) << "a new layout scrolls back";
}

} // namespace
