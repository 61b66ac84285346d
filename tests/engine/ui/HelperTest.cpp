/*
 * Looks up widgets in a small tree, cuts UTF-8 text, limits cap insets and converts a box to
 * window coordinates, each on the running stage of StageTest.
 */
#include "engine/ui/Helper.h"

#include "tests/engine/ui/WidgetStage.h"

using namespace engine;
using namespace engine::ui;

namespace {

using HelperTest = StageTest;

TEST_F(HelperTest, SeeksDepthFirstAndOnlyThroughWidgets) {
    const auto add = [](Node* parent, int tag) {
        Widget* widget = Widget::create();
        widget->setName(std::to_string(tag));
        widget->setActionTag(-tag);
        parent->addChild(widget, 0, tag);
        return widget;
    };
    Widget* root = add(scene, 1);
    Node* plain = Node::create();
    root->addChild(plain);
    // The search does not go past a plain node, so the lookup of tag 2 finds nothing.
    add(plain, 2);
    Widget* deep = add(add(root, 1), 3);
    // A second widget with tag 3, nearer to the root but added later. Going depth first, the
    // search enters the earlier child's branch before it and finds deep.
    add(root, 3);

    EXPECT_EQ(Helper::seekWidgetByName(root, "1"), root);
    EXPECT_EQ(Helper::seekWidgetByTag(root, 2), nullptr);
    EXPECT_EQ(Helper::seekWidgetByTag(root, 3), deep);
    EXPECT_EQ(Helper::seekActionWidgetByActionTag(root, -3), deep);
    EXPECT_EQ(Helper::seekWidgetByTag(nullptr, 1), nullptr);
}

TEST_F(HelperTest, CutsTextByCharacters) {
    EXPECT_EQ(Helper::getSubStringOfUTF8String("aé 日", 1, 2), "é ");
    EXPECT_EQ(Helper::getSubStringOfUTF8String("aé 日", 3, 9), "日");
    EXPECT_EQ(Helper::getSubStringOfUTF8String("aé 日", 5, 1), "");
    EXPECT_EQ(Helper::getSubStringOfUTF8String("a\xff", 0, 1), "");
}

TEST_F(HelperTest, RestrictsInsetsToTheTexture) {
    // A width of 50 exceeds 40, so the inset moves to the middle, 40 / 2 = 20, and shrinks to 1.
    // The height fits and stays.
    EXPECT_TRUE(Helper::restrictCapInsetRect({2, 3, 50, 4}, {40, 40}).equals({20, 3, 1, 4}));
    EXPECT_TRUE(Helper::restrictCapInsetRect({2, 3, 50, 4}, {0, 2}).equals({0, 1, 0, 1}));
}

TEST_F(HelperTest, FindsANodeInAWindowOfAnotherSize) {
    director->getOpenGLView()->setDesignResolutionSize(480, 240, ResolutionPolicy::SHOW_ALL);
    Widget* widget = place(Widget::create(), {10, 20, 100, 30}, scene);
    // Twice as large, under a bar of 80.
    EXPECT_TRUE(Helper::convertBoundingBoxToScreen(widget).equals({20, 80 + 2 * 190, 200, 60}));
}

} // namespace
