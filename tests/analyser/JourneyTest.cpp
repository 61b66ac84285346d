#include "analyser/menus/bar/PlayMenuBar.h"
#include "analyser/scene/ReadoutStrip.h"
#include "analyser/state/UserFiles.h"
#include "analyser/views/power/PowerUIAndTouchLayer.h"
#include "engine/sprites/Sprite.h"
#include "tests/support/MenuTest.h"
#include "tests/support/PressKey.h"

#include <cstdio>
#include <cstdlib>
#include <utility>

namespace {

using engine::Vec2;
using testing::ElementsAre;
using Misc = MiscellaneousSettingsAndInfo;
namespace touches = engine::touches;

constexpr std::uint8_t POWER_METER = 6;
constexpr std::uint8_t TRI_BAND = 12;

/// Pieces of a day's work from end to end. The site survey is in RunningTablesTest and RunningReportTest.
class JourneyTest : public MenuTest {
protected:
    static std::string text(const std::string& key) { return AppState::getLocalizedString(key); }

    void closeMenus() {
        for (int depth = 0; top() && depth < 3; ++depth)
            tapBeside();
    }

    /// Presses a button of the bar: "SPECTRUM".
    void useBar(const std::string& name) {
        closeMenus();
        const engine::ui::Button* button = program->findButton("MENU_BAR_" + name + "_BUTTON");
        ASSERT_NE(button, nullptr) << name;
        touches::click(button);
        settle();
    }

    void pullInTimeLine() {
        closeMenus();
        touches::drag({768, 37}, {5, 37});
        settle();
    }

    void restart() {
        program.emplace(RunningProgram::RESTART);
        ASSERT_TRUE(program->waitUntilStreaming());
    }

    [[nodiscard]] bool waitForSweeps(unsigned count) {
        return program->waitUntil([&] { return state.spectrum2p4GHz.history.sweepCount >= count; });
    }

    /// The number that a reader which is not ours selects, or -1.
    static int askSqlite(const std::string& arguments, const std::string& selection) {
        FILE* pipe = popen(("sqlite3 " + arguments + " 'SELECT " + selection + "'").c_str(), "r");
        int number = 0;
        const bool answered = std::fscanf(pipe, "%d", &number) == 1;
        return pclose(pipe) == 0 && answered ? number : -1;
    }

    Misc& misc = state.misc;
};

class JapaneseJourneyTest : public JourneyTest {
protected:
    JapaneseJourneyTest() { setenv("LANGUAGE", "ja", 1); }
    ~JapaneseJourneyTest() override {
        program.reset();
        unsetenv("LANGUAGE");
    }
};

TEST_F(JourneyTest, TheCursorsReadTheTracesThatWereTurnedOn) {
    useBar("SPECTRUM");
    for (const char* trace : {"MAX HOLD", "AVERAGE"}) {
        press("NONE");
        pick({trace});
    }
    useBar("CURSORS");
    press("ON");
    closeMenus();

    const auto& levels = state.cursorMeasuredValues.cursorValue;
    const Shared<float>& highest = levels[SpectrumSettings::getKind(SpectrumSettings::WAVE_MAX_HOLD)][0];
    const Shared<float>& average = levels[SpectrumSettings::getKind(SpectrumSettings::WAVE_AVERAGE)][0];
    EXPECT_TRUE(program->waitUntil([&] { return highest > average; }));

    touches::drag({240, 350}, {480, 350});
    touches::drag({15, 37}, {955, 37}); // the bar makes way for the readouts
    settle();
    const auto isRead = [&](const std::string& readout) {
        return std::ranges::any_of(program->findAll<engine::Label>(program->find<ReadoutStrip>()),
                                   [&](const engine::Label* label) { return label->getString() == readout; });
    };
    EXPECT_TRUE(isRead("@Hz: 2450 MHz"));
    EXPECT_TRUE(
        program->waitUntil([&] { return isRead(AppState::string_format("@dBm:%.1fdBm", highest.get())); }));
}

TEST_F(JapaneseJourneyTest, ARecordingIsSavedFromThePastAndReplayedAfterARestart) {
    ASSERT_TRUE(waitForSweeps(5));
    pullInTimeLine();
    PlayMenuBar* timeLine = program->find<PlayMenuBar>();
    ASSERT_NE(timeLine, nullptr);
    touches::click(program->find<engine::ui::Button>(timeLine));
    EXPECT_TRUE(misc.isTimelinePaused);
    const Vec2 pin = touches::centerOf(
        std::ranges::max(program->findAll<engine::Sprite>(timeLine), {},
                         [](const engine::Node* marker) { return touches::centerOf(marker).y; }));
    touches::drag(pin, {0, pin.y});
    ASSERT_TRUE(program->waitUntil([&] { return state.spectrum2p4GHz.history.sweepCount < 5; }));

    useBar("CAPTURE");
    press("CAPTURE_MENU_SAVE_LABEL_BUTTON");
    enter("会議室");
    EXPECT_THAT(alert(), testing::HasSubstr(text("CAPTURE_MENU_SAVE_SUCCESS_ALERT_TITLE")));
    const std::string sweeps =
        "count(*) FROM EVENTS WHERE event_type = " + std::to_string(Database::EVENT_RSSI_DATA);
    const int saved = askSqlite(pathOf("会議室.db"), sweeps);
    EXPECT_GE(saved, 5) << "all of it, wherever the display stands";

    restart();
    pullInTimeLine();
    useBar("CAPTURE");
    press("CAPTURE_MENU_OPEN_BUTTON");
    EXPECT_THAT(wheel(), ElementsAre("会議室.db"));
    press("FILE_PICKER_SELECT_BUTTON");
    ASSERT_TRUE(misc.isPlaybackMode);
    EXPECT_TRUE(program->waitUntil([&] {
        settle(); // faster than its own pace
        return misc.displayEndTime == misc.dataEndTime &&
               std::cmp_equal(state.spectrum2p4GHz.history.sweepCount.get(), saved);
    }));
    press("CAPTURE_MENU_LIVE_BUTTON");
    EXPECT_TRUE(waitForSweeps(1) && !misc.isPlaybackMode);
}

TEST_F(JourneyTest, APowerMeterMeasuresRollsAndItsReferenceOutlivesARestart) {
    ASSERT_TRUE(program->plugIn(POWER_METER));
    useBar("SWITCH");
    useBar("MEASURE");
    press("NONE");
    pick({"MAX"});
    EXPECT_TRUE(program->waitUntil([] {
        return PowerUIAndTouchLayer::getMeasureValues() == Texts{"-12.75dBm"}; // the top of its ramp
    }));
    useBar("POWER");
    press("STORE");
    const auto reference = state.referencePowerHistory.history;
    ASSERT_FALSE(reference.empty());

    closeMenus();
    for (int step = 0; step < 20 && !state.isRollingMode(); ++step)
        pressKey(engine::EventKeyboard::KeyCode::DOWN_ARROW);
    EXPECT_TRUE(program->waitUntil([&] {
        AppState::DataLock lock({AppState::POWER_DATA});
        return !state.powerHistory.processedRollingHistory.empty();
    }));

    restart();
    EXPECT_EQ(state.referencePowerHistory.history, reference);
}

TEST_F(JourneyTest, LogsThatEndByMinimisingAndByUnpluggingAreWhole) {
    const auto logSomeSweeps = [&] {
        ASSERT_TRUE(program->waitUntil([&] { return misc.isAccessoryConnected.get(); }));
        ASSERT_TRUE(program->waitUntilStreaming());
        settle();
        useBar("SETTINGS");
        press("START");
        ASSERT_TRUE(program->waitUntil([&] { return misc.dataLoggingStage == Misc::LOG_RUNNING; }));
    };
    const auto isDropped = [&] {
        return !misc.isAccessoryConnected && misc.dataLoggingStage == Misc::LOG_OFF;
    };
    engine::Application& application = *program;

    ASSERT_TRUE(program->plugIn(TRI_BAND));
    logSomeSweeps();
    application.applicationDidEnterBackground();
    ASSERT_TRUE(program->waitUntil(isDropped));
    application.applicationWillEnterForeground();
    logSomeSweeps();
    program->bus.unplug();
    ASSERT_TRUE(program->waitUntil(isDropped));
    EXPECT_TRUE(program->plugIn(TRI_BAND));

    // The frequencies become the names of the columns. A row that is cut short would end in NULL.
    Texts logs = listUserFiles();
    std::erase_if(logs, isRecordingName);
    ASSERT_EQ(logs.size(), 2u);
    for (const std::string& log : logs) {
        const std::string table = "-cmd '.import --csv --skip 2 " + pathOf(log) + " sweeps' :memory:";
        EXPECT_EQ(askSqlite(table, "min(coalesce([2495.7] + 0 BETWEEN -110 AND -10, 0)) FROM sweeps"), 1)
            << log;
    }
}

TEST_F(JapaneseJourneyTest, AConfigurationUndoesEveryChangeAndIsFoundAfterARestart) {
    const auto useSlot = [&](const char* key) {
        useBar("SETTINGS");
        press("設定 2:", key);
    };
    useBar("SPECTRUM");
    press("SPECTRUM_MENU_BAND_2_4GHZ");
    pick({text("SPECTRUM_MENU_BAND_5GHZ")});
    useSlot("SETTINGS_CONFIG_SAVE_BUTTON");
    const auto stored = getSettings();

    press("SETTINGS_CONFIG_RESET_BUTTON");
    press("SETTINGS_DOTS_BUTTON");
    useBar("CURSORS");
    press("BUTTON_ON");
    useBar("SPECTRUM");
    press("SPECTRUM_MENU_MODE_WATERFALL_BUTTON");
    ASSERT_NE(getSettings(), stored);

    useSlot("SETTINGS_CONFIG_LOAD_BUTTON");
    EXPECT_EQ(getSettings(), stored);
    restart();
    EXPECT_EQ(getSettings(), stored);
    EXPECT_TRUE(program->waitUntil([&] { return state.spectrum5GHz.history.sweepCount > 0; }));
}

} // namespace
