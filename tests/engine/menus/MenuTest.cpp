/*
 * Feeds touches to a menu with two items side by side and compares the order in which the items
 * hear about them. The items write into a shared list, and so does a listener on the scene behind
 * the menu, which shows when the menu has let a touch through. heard() empties that list, so each
 * expectation covers just the touches since the last one. The rest checks removal during a touch,
 * scene changes, layout and misuse.
 */
#include "engine/menus/Menu.h"

#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/Touches.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Calls = std::vector<std::string>;

/// Writes down what the menu does with it.
class TestItem : public MenuItem {
public:
    // The list is held by reference and has to outlive the item. The item releases itself through
    // the pool, so a menu must take it before the pool is drained.
    TestItem(const std::string& name, const Size& size, Calls& calls) : _calls(calls) {
        initWithCallback([this](Ref* sender) {
            EXPECT_EQ(sender, this);
            _calls.push_back(_name + " clicked");
        });
        setName(name);
        setContentSize(size);
        autorelease();
    }
    void selected() override { _calls.push_back(_name + " down"); }
    void unselected() override { _calls.push_back(_name + " up"); }

private:
    Calls& _calls;
};

class MenuTest : public testing::Test {
protected:
    // Two items 100 wide with 100 between them have centres 200 apart, at 480 - 100 and 480 + 100;
    // BESIDE lies in the gap.
    const Vec2 ON_A{380, 320};
    const Vec2 ON_B{580, 320};
    const Vec2 BESIDE{480, 320};

    MenuTest() {
        menu->alignItemsHorizontallyWithPadding(100);
        scene->addChild(menu);

        // The menu lies above its scene and swallows the touches it takes, so this listener hears
        // of a touch only if the menu refused it. Returning false leaves it free for others.
        auto* behind = EventListenerTouchOneByOne::create();
        behind->onTouchBegan = [this](Touch*, Event*) {
            calls.push_back("passed on");
            return false;
        };
        director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(behind, scene);
        director->runWithScene(scene);
        director.frame();
    }

    Calls heard() { return std::exchange(calls, {}); }

    // The order of these members matters: the items store a reference to calls, and the menu is
    // made from the items.
    Calls calls;
    HeadlessDirector director;
    Scene* scene = Scene::create();
    MenuItem* a = new TestItem("A", {100, 50}, calls);
    MenuItem* b = new TestItem("B", {100, 50}, calls);
    Menu* menu = Menu::create(a, b, nullptr);
};

TEST_F(MenuTest, OnlyTheItemOnWhichTheTouchEndsIsActivated) {
    touches::click(ON_A);
    EXPECT_THAT(heard(), ElementsAre("A down", "A up", "A clicked"));
    // The steps of 20 pass through the gap, so A is let go before B is pressed; only the last item
    // is activated.
    touches::drag(ON_A, ON_B, 10);
    EXPECT_THAT(heard(), ElementsAre("A down", "A up", "B down", "B up", "B clicked"));
    touches::drag(ON_A, BESIDE);
    EXPECT_THAT(heard(), ElementsAre("A down", "A up"));
    // A touch that begins beside the items is refused for good, even if it moves onto one later.
    touches::drag(BESIDE, ON_A);
    EXPECT_THAT(heard(), ElementsAre("passed on"));

    touches::press(ON_B);
    touches::cancel(ON_B);
    EXPECT_THAT(heard(), ElementsAre("B down", "B up"));
}

TEST_F(MenuTest, FollowsOneFingerAtATime) {
    touches::press(ON_A, 1);
    touches::press(ON_B, 2);
    // The second finger's release must not end the touch that the menu follows.
    touches::release(ON_B, 2);
    touches::release(ON_A, 1);
    EXPECT_THAT(heard(), ElementsAre("A down", "passed on", "A up", "A clicked"));
}

TEST_F(MenuTest, WhatIsHiddenOrDisabledPassesTheTouchOn) {
    const std::function<void(bool)> switches[] = {
        [&](bool on) { menu->setEnabled(on); }, [&](bool on) { menu->setVisible(on); },
        [&](bool on) { scene->setVisible(on); }, [&](bool on) { a->setEnabled(on); },
        [&](bool on) { a->setVisible(on); }};
    // Each switch is turned back on afterwards, so one cause is tested at a time. The message
    // gives the index of the switch that failed.
    for (const auto& set : switches) {
        set(false);
        touches::click(ON_A);
        EXPECT_THAT(heard(), ElementsAre("passed on")) << &set - switches;
        set(true);
    }
}

TEST_F(MenuTest, TheEarlierOfOverlappingItemsWins) {
    // B now covers A exactly, and the item added first gets the touch.
    b->setPosition(a->getPosition());
    touches::click(ON_A);
    EXPECT_THAT(heard(), ElementsAre("A down", "A up", "A clicked"));
}

TEST_F(MenuTest, AnItemRemovedUnderTheFingerIsNotActivated) {
    touches::press(ON_A);
    a->removeFromParent();
    touches::release(ON_A);
    touches::press(ON_B);
    menu->removeAllChildren();
    touches::release(ON_B);
    // A removed item hears nothing more, not even that it is let go. Both ways of removing are
    // tried, by the item and by the menu.
    EXPECT_THAT(heard(), ElementsAre("A down", "B down"));
}

TEST_F(MenuTest, ACallbackMayRemoveItsItemOrTheMenu) {
    a->setCallback([this](Ref*) {
        a->removeFromParent();
        // The item owns this callback and may lose its last owner in the line above, so it has to
        // be kept alive until the callback returns.
        calls.push_back(a->getName() + " is gone");
    });
    b->setCallback([this](Ref*) {
        menu->removeFromParent();
        calls.push_back(b->getName() + " is gone");
    });
    touches::click(ON_A);
    touches::click(ON_B);
    // The menu has gone by now, so the click falls through to the scene.
    touches::click(ON_B);
    EXPECT_THAT(heard(),
                ElementsAre("A down", "A up", "A is gone", "B down", "B up", "B is gone", "passed on"));
}

TEST_F(MenuTest, TheTouchOutlivesItsCamera) {
    Camera* camera = Camera::create();
    camera->setDepth(1); // the first to be offered a touch
    scene->addChild(camera);
    director.frame();

    touches::press(ON_A);
    camera->removeFromParent();
    // The touch began through this camera. Moving and releasing must still find B after the camera
    // has been removed.
    touches::move(ON_B);
    touches::release(ON_B);
    EXPECT_THAT(heard(), testing::Contains("B clicked"));
}

TEST_F(MenuTest, LeavingTheSceneEndsTheTouchForGood) {
    touches::press(ON_A);
    director->pushScene(Scene::create());
    director.frame();
    // Leaving the scene lets A go without activating it.
    EXPECT_THAT(heard(), ElementsAre("A down", "A up"));

    director->popScene();
    director.frame();
    // The finger is still down, but its touch ended with the scene: neither the move nor the
    // release may reach B. A new press works as usual.
    touches::move(ON_B);
    touches::release(ON_B);
    EXPECT_THAT(heard(), IsEmpty());
    touches::click(ON_B);
    EXPECT_THAT(heard(), ElementsAre("B down", "B up", "B clicked"));
}

TEST_F(MenuTest, LaysItsItemsOut) {
    struct Case {
        std::function<void()> align;
        std::vector<Vec2> positions;
    };
    // Vertically the heights 10, 20 and 20 with two gaps of 5 make 60, so the first centre is 30 -
    // 5 = 25. In columns, the first line splits the width of 300 into three parts, hence -50 and
    // 50; the lines are 20 and 10 high with a gap of 5, and half of 35 is cut to 17, so A lies at
    // 17 - 5 = 12.
    const Case cases[] = {
        {[&] { menu->alignItemsVertically(); }, {{0, 25}, {0, 5}, {0, -20}}},
        {[&] { menu->alignItemsHorizontally(); }, {{-45, 0}, {-10, 0}, {35, 0}}},
        {[&] { menu->alignItemsInColumns(2, 1, 0); }, {{-50, 12}, {50, 7}, {0, -13}}},
        {[&] { menu->alignItemsInRows(2, 1, 0); }, {{-15, -65}, {-15, -85}, {20, -90}}},
    };
    MenuItem* scaled = new TestItem("C", {20, 10}, calls);
    scaled->setScale(2); // counts for a single line only
    menu->addChild(scaled, 2);
    a->setContentSize({20, 10});
    b->setContentSize({40, 20});
    menu->setContentSize({300, 200});

    for (const Case& c : cases) {
        c.align();
        EXPECT_EQ((std::vector{a->getPosition(), b->getPosition(), scaled->getPosition()}), c.positions)
            << &c - cases;
    }
}

TEST_F(MenuTest, MisuseStopsTheProgram) {
    EXPECT_DEATH(menu->addChild(Node::create()), "MenuItem");
    // The counts must add up to the number of items: one column is too few for two items, and
    // three rows below are too many. Death tests run in a child process, so the menu here stays
    // intact.
    EXPECT_DEATH(menu->alignItemsInColumns(1, 0), "lines.size");
    EXPECT_DEATH(menu->alignItemsInRows(3, 0), "rest.size");
}

} // namespace
