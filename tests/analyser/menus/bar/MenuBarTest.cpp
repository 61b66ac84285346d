#include "analyser/menus/bar/MenuBar.h"
#include "analyser/menus/files/HistoryMenu.h"
#include "analyser/menus/power/PowerMeasureMenu.h"
#include "analyser/menus/power/PowerMenu.h"
#include "analyser/menus/power/TriggerMenu.h"
#include "analyser/menus/settings/DemoMenu.h"
#include "analyser/menus/settings/SettingsMenu.h"
#include "analyser/menus/spectrum/SpectrumCursors.h"
#include "analyser/menus/spectrum/SpectrumMeasureMenu.h"
#include "analyser/menus/spectrum/SpectrumMenu.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "engine/sprites/Sprite.h"
#include "tests/support/RunningProgram.h"

#include <gtest/gtest.h>

#include <typeindex>

using namespace engine;

namespace {

using Misc = MiscellaneousSettingsAndInfo;

constexpr std::uint8_t POWER_METER = 6;
constexpr std::uint8_t DUAL_BAND = 10;

class MenuBarTest : public testing::Test {
protected:
    MenuBar* bar() const { return menus.getMenuBar(); }
    ui::Button* button(const std::string& name) const {
        return program.findButton("MENU_BAR_" + name + "_BUTTON", bar());
    }

    /// Clicks the button, checks the menu that opens, and closes it.
    void expectOpens(const std::string& name, std::type_index type) {
        SCOPED_TRACE(name);
        ui::Button* pressed = button(name);
        ASSERT_NE(pressed, nullptr);
        touches::click(pressed);
        program.pass(0.75f);
        const MenuLayer* menu = menus.getTopMenu();
        ASSERT_NE(menu, nullptr);
        EXPECT_EQ(std::type_index(typeid(*menu)), type);
        EXPECT_TRUE(menu->getBoundingBox().containsPoint({touches::centerOf(pressed).x, 75}));
        EXPECT_TRUE(pressed->isHighlighted());
        touches::click(pressed);
        program.pass(0.75f);
        EXPECT_FALSE(pressed->isHighlighted());
    }

    /// Whether one was on show.
    bool answerAlert() {
        program.pass(0.5f);
        return program.press("OK", program.find<AlertViewLayer>());
    }

    void hold(const Vec2& point) {
        touches::press(point);
        program.pass(1.25f);
        touches::release(point);
    }

    /// Drags that end at an edge mean the same however long they take.
    void slide(const Vec2& from, float toX) {
        touches::drag(from, {toX, from.y});
        program.pass(0.5f);
    }

    // In a window of 960 points.
    const Vec2 HANDLE{15, 37};
    const Vec2 RUN_BUTTON{768, 37};
    const Vec2 STATUS{930, 37};

    RunningProgram program;
    MenuController& menus = *MenuController::getInstance();
    Misc& misc = program.state.misc;
};

TEST_F(MenuBarTest, EachButtonOpensItsMenuOverItself) {
    expectOpens("SPECTRUM", typeid(SpectrumMenu));
    expectOpens("CURSORS", typeid(SpectrumCursors));
    expectOpens("MEASURE", typeid(SpectrumMeasureMenu));
    expectOpens("DEMO", typeid(DemoMenu));
    expectOpens("SETTINGS", typeid(SettingsMenu));
    EXPECT_EQ(button("TRIGGER"), nullptr);

    ASSERT_TRUE(program.plugIn(POWER_METER));
    EXPECT_EQ(button("DEMO"), nullptr);
    touches::click(button("SWITCH"));
    expectOpens("POWER", typeid(PowerMenu));
    expectOpens("MEASURE", typeid(PowerMeasureMenu));
    expectOpens("TRIGGER", typeid(TriggerMenu));
}

TEST_F(MenuBarTest, WithoutRoomForBothHoldingDemoGivesTheSettings) {
    for (const float width : {807, 806}) {
        bar()->setContentSize({width, bar()->getContentSize().height});
        bar()->recreateMenuBar();
        EXPECT_EQ(bar()->getIsExpandedLayout(), width == 807);
    }
    program.frame();
    EXPECT_EQ(button("SETTINGS"), nullptr);
    expectOpens("DEMO", typeid(DemoMenu));

    hold(touches::centerOf(button("DEMO")));
    EXPECT_NE(dynamic_cast<SettingsMenu*>(menus.getTopMenu()), nullptr);
    EXPECT_NE(button("SETTINGS"), nullptr);
}

TEST_F(MenuBarTest, TheHandleSlidesTheBarOutAndIn) {
    touches::click(HANDLE);
    program.pass(1.25f);
    EXPECT_EQ(bar()->getPercentShown(), 100);
    slide(HANDLE, 955);
    EXPECT_EQ(bar()->getPercentShown(), 0);
    slide({945, 37}, 5);
    EXPECT_EQ(bar()->getPercentShown(), 100);
}

TEST_F(MenuBarTest, TheRunButtonPullsTheReplayBarInOverTheMenuButtons) {
    const Vec2 home = touches::centerOf(button("CURSORS"));
    for (int click = 0; click < 2; ++click) {
        touches::click(RUN_BUTTON - Vec2(click * 40, 0));
        program.frame(0);
        program.frame(0.1f);
    }
    program.pass(1.25f);
    EXPECT_NEAR(touches::centerOf(button("CURSORS")).x, home.x, 0.01);

    slide(RUN_BUTTON, 5);
    EXPECT_FALSE(button("CURSORS")->isEnabled());
    expectOpens("CAPTURE", typeid(HistoryMenu));

    slide({75, 37}, 955);
    expectOpens("CURSORS", typeid(SpectrumCursors));
    EXPECT_NE(button("SWITCH"), nullptr);
}

TEST_F(MenuBarTest, InThePowerApplicationATapPausesAndAHoldTakesASingleShot) {
    const auto waitUntilStopped = [this] {
        return program.waitUntil([this] {
            return program.getAccessoryCommunicationDelegate()->getCommunicationStage() ==
                   RunningProgram::Stage::Stopped;
        });
    };
    const auto waitForSamples = [this] {
        {
            const AppState::DataLock lock;
            program.state.clearAllData(false);
        }
        return program.waitUntil([this] {
            const AppState::DataLock lock({AppState::POWER_DATA});
            return !program.state.powerHistory.history.empty();
        });
    };
    ASSERT_TRUE(program.plugIn(POWER_METER));
    touches::click(button("SWITCH"));
    ASSERT_TRUE(waitForSamples());

    touches::click(RUN_BUTTON);
    EXPECT_NE(button("PLAY"), nullptr);
    ASSERT_TRUE(waitUntilStopped());
    touches::click(RUN_BUTTON);
    ASSERT_TRUE(waitForSamples());

    hold(RUN_BUTTON);
    EXPECT_NE(button("SINGLE"), nullptr);
    ASSERT_TRUE(program.waitUntil([this] { return misc.runMode == Misc::SINGLE_TAKEN; }));
    ASSERT_TRUE(waitUntilStopped());
    hold(RUN_BUTTON);
    EXPECT_EQ(misc.runMode, Misc::RUN);
    ASSERT_TRUE(waitForSamples());

    touches::click(RUN_BUTTON);
    misc.isTimelinePaused = 1;
    touches::click(button("SWITCH"));
    EXPECT_TRUE(program.state.commonSettings.spectrumMode);
    EXPECT_EQ(misc.runMode, Misc::RUN);
    EXPECT_EQ(misc.isTimelinePaused, 0);
}

TEST_F(MenuBarTest, TheStatusShowsTheBatteryWhileConnectedAndTheWheelsOnlyWhenAsked) {
    MenuBar* unattached = MenuBar::createWithScreenType(Misc::SCREEN_3);
    const std::vector<Sprite*> sprites = program.findAll<Sprite>(unattached);
    const Sprite* icon = sprites.end()[-3];
    const Sprite* wheel = sprites.back();

    EXPECT_EQ(wheel->getOpacity(), 0);
    unattached->showLoadingAnimation();
    EXPECT_EQ(wheel->getOpacity(), 255);

    unattached->setBatteryLevel(MenuBar::BATTERY_LOW);
    EXPECT_EQ(icon->getColor(), Color3B::WHITE);
    unattached->setConnectedStatus(true);
    EXPECT_EQ(icon->getColor(), Color3B::RED);
    unattached->setBatteryLevel(MenuBar::BATTERY_HIGH);
    EXPECT_EQ(icon->getColor(), Color3B::GREEN);
}

TEST_F(MenuBarTest, AlertsExplainARefusedSwitchAndDescribeTheAccessory) {
    touches::click(STATUS);
    EXPECT_EQ(program.find<AlertViewLayer>(), nullptr);
    misc.isPlaybackMode = true;
    touches::click(button("SWITCH"));
    misc.isPlaybackMode = false;
    EXPECT_TRUE(answerAlert());

    ASSERT_TRUE(program.plugIn(DUAL_BAND));
    touches::click(button("SWITCH"));
    EXPECT_TRUE(answerAlert());
    EXPECT_TRUE(program.state.commonSettings.spectrumMode);

    touches::click(STATUS);
    EXPECT_TRUE(answerAlert());
}

} // namespace
