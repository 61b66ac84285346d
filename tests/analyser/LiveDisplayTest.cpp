#include "tests/support/MenuTest.h"

namespace {

using engine::Vec2;
using Misc = MiscellaneousSettingsAndInfo;
namespace touches = engine::touches;

constexpr std::uint8_t POWER_METER = 6;
constexpr std::uint8_t DUAL_BAND = 7;
constexpr std::uint8_t TRI_BAND = 12;

/// What is on show goes on, whatever met whatever.
class LiveDisplayTest : public MenuTest {
protected:
    void useBar(const std::string& name) {
        const engine::ui::Button* button = program->findButton("MENU_BAR_" + name + "_BUTTON");
        ASSERT_NE(button, nullptr) << name;
        touches::click(button);
        settle();
    }
    void pausePower() {
        program->bus.unplug();
        ASSERT_TRUE(program->waitUntil([this] { return !misc.isAccessoryConnected; }));
        ASSERT_TRUE(program->plugIn(POWER_METER));
        if (state.commonSettings.spectrumMode)
            useBar("SWITCH");
        ASSERT_TRUE(waitForPower());
        useBar("PAUSE");
        ASSERT_EQ(misc.runMode, Misc::PAUSED);
    }

    [[nodiscard]] bool waitForPower() {
        return program->waitUntil([this] { return countPowerSweeps() > 0; });
    }
    std::size_t countPowerSweeps() const {
        const AppState::DataLock lock({AppState::POWER_DATA});
        return state.powerHistory.history.size();
    }
    /// On show and measured from now on.
    [[nodiscard]] bool waitForNewSweep() {
        const std::int64_t now = AppState::getTimestamp();
        return program->waitUntil([&] {
            const AppState::DataLock lock({AppState::SPECTRUM_DATA});
            const auto& sweeps = state.spectrum2p4GHz.history.entries;
            return !sweeps.empty() && std::cmp_greater(sweeps.back().timestamp, now);
        });
    }

    Misc& misc = state.misc;
};

TEST_F(LiveDisplayTest, APausedPowerMeterLeavesNoPauseBehind) {
    pausePower();
    ASSERT_TRUE(program->plugIn(TRI_BAND));
    EXPECT_TRUE(state.commonSettings.spectrumMode);
    EXPECT_TRUE(waitForNewSweep());

    pausePower();
    program->bus.unplug();
    EXPECT_TRUE(waitForNewSweep()) << "of the demo";
}

TEST_F(LiveDisplayTest, APausedTimeLineRunsAgainWithWhateverIsNew) {
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"an accessory", [this] { EXPECT_TRUE(program->plugIn(TRI_BAND)); }},
        {"another one", [this] { EXPECT_TRUE(program->plugIn(DUAL_BAND)); }},
        {"the demo", [this] { program->bus.unplug(); }},
        {"another model", [this] {
             open(MenuController::DEMO_MENU);
             press(AppState::getLocalizedString("DEMO_HDWR_SKARVO_6E"));
             pick({AppState::getLocalizedString("DEMO_HDWR_SKARVO_Tarsel")});
         }}};
    for (const auto& [what, change] : changes) {
        misc.isTimelinePaused = 1;
        misc.displayFollowsDataEnd = false;
        change();
        EXPECT_TRUE(waitForNewSweep()) << what;
        EXPECT_FALSE(misc.isTimelinePaused) << what;
    }
}

TEST_F(LiveDisplayTest, AnotherRegionOfTheDemoBeginsWithAnEmptyPlot) {
    const auto& sweeps = state.spectrumSub1GHz.history.entries;
    const auto hasSweepsSince = [&](std::int64_t time) {
        const AppState::DataLock lock({AppState::SPECTRUM_DATA});
        return !sweeps.empty() && std::cmp_greater(sweeps.front().timestamp, time);
    };
    open(MenuController::DEMO_MENU);
    press(AppState::getLocalizedString("DEMO_HDWR_SKARVO_6E"));
    pick({AppState::getLocalizedString("DEMO_HDWR_SKARVO_900MHZ")});
    ASSERT_TRUE(program->waitUntil([&] { return hasSweepsSince(0); }));
    const std::int64_t change = AppState::getTimestamp();
    press("900 MHz USA");
    pick({"900 MHz EUROPE"});
    EXPECT_TRUE(program->waitUntil([&] { return hasSweepsSince(change); }));
}

TEST_F(LiveDisplayTest, ASingleShotStays) {
    ASSERT_TRUE(program->plugIn(POWER_METER));
    useBar("SWITCH");
    for (int shot = 0; shot < 5; ++shot) {
        ASSERT_TRUE(waitForPower());
        const Vec2 run = touches::centerOf(program->findButton("MENU_BAR_PAUSE_BUTTON"));
        touches::press(run);
        program->pass(1.25f);
        touches::release(run);
        ASSERT_TRUE(program->waitUntil([this] { return misc.runMode == Misc::SINGLE_TAKEN; }));
        for (int frame = 0; frame < 20; ++frame) { // the other threads have time to take it away
            program->frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        EXPECT_EQ(countPowerSweeps(), 1u);
        touches::press(run);
        program->pass(1.25f);
        touches::release(run);
        ASSERT_EQ(misc.runMode, Misc::RUN);
    }
}

TEST_F(LiveDisplayTest, NothingConnectsWhileTheWindowIsMinimised) {
    engine::Application& application = *program;
    program->bus.plugIn(TRI_BAND);
    ASSERT_TRUE(program->waitUntil([this] { return misc.connecting.get(); }));
    application.applicationDidEnterBackground();
    EXPECT_TRUE(program->waitUntil([this] { return !misc.isAccessoryConnected; }));
    application.applicationWillEnterForeground();
    EXPECT_TRUE(program->waitUntil([this] { return misc.isAccessoryConnected.get(); }));
    EXPECT_TRUE(waitForNewSweep());
}

TEST_F(LiveDisplayTest, TheBarRestsWhileAMenuFadesIn) {
    ASSERT_TRUE(program->plugIn(POWER_METER));
    touches::click(program->findButton("MENU_BAR_SPECTRUM_BUTTON"));
    program->frame(0.1f);
    touches::click(program->findButton("MENU_BAR_SWITCH_BUTTON"));
    settle();
    EXPECT_TRUE(state.commonSettings.spectrumMode);
    EXPECT_NE(top(), nullptr);
}

TEST_F(LiveDisplayTest, AFingerHeldOnTheBarChangesNothingUnderAMenu) {
    ASSERT_TRUE(program->plugIn(POWER_METER));
    const Vec2 held = touches::centerOf(program->findButton("MENU_BAR_SWITCH_BUTTON"));
    touches::press(held, 1);
    touches::click(program->findButton("MENU_BAR_SPECTRUM_BUTTON"));
    settle();
    ASSERT_NE(top(), nullptr);
    touches::release(held, 1);
    EXPECT_TRUE(state.commonSettings.spectrumMode);
}

} // namespace
