/*
 * Presses the rows of the settings menu and checks that each press reaches the shared state, the
 * user's files, the data logger or the accessory. A test opens the menu, presses titles and reads
 * the rows back, after plugging in an accessory or saving a StoredState in a slot where it needs
 * one. Logging, file writing and changes of accessory finish while the program runs on, hence the
 * waits between steps. Loading or resetting can also switch the application, which changes the
 * rows and the bar.
 */
#include "analyser/menus/settings/SettingsMenu.h"

#include "analyser/acquisition/DataLogger.h"
#include "analyser/state/UserFiles.h"
#include "engine/images/Image.h"
#include "tests/support/MenuTest.h"

using testing::ElementsAre;
using Misc = MiscellaneousSettingsAndInfo;

namespace {

class SettingsMenuTest : public MenuTest {
protected:
    void open() { MenuTest::open(MenuController::SETTINGS_MENU); }
};

// The titles of these two rows change with the bit on show, so the rows are found by position and
// not by text.
constexpr std::size_t GRATICULE_ROW = 1;
constexpr std::size_t ALERT_ROW = 2;

} // namespace

TEST_F(SettingsMenuTest, TheLookOfThePlotsIsChosenAndReset) {
    open();
    // Kept from before the first press, because the reset at the end has to bring back exactly
    // these rows.
    const Texts factory = rows();
    for (const char* title : {"DOTS", "mW", "OFF"})
        press(title);
    EXPECT_THAT(rows(),
                ElementsAre("LINES | [DOTS]", "< | [GRATICULE: ALL] | >", "< | [ALERTS: ALL] | >",
                            "UNITS: | dBm | [mW]", "AXIS LABELS: | [OFF] | ON", "SCREENSHOT",
                            "DATA LOG: | (START) | (STOP)", "MANAGE FILES", "RESET ALL SETTINGS",
                            "CONFIG 1: | SAVE | LOAD", "CONFIG 2: | SAVE | LOAD", "CONFIG 3: | SAVE | LOAD"));
    EXPECT_TRUE(state.commonSettings.showDots);
    EXPECT_EQ(state.commonSettings.units, CommonSettings::UNITS_WATT);
    EXPECT_FALSE(state.commonSettings.showXYLegends);

    press("RESET ALL SETTINGS");
    EXPECT_EQ(rows(), factory);
}

TEST_F(SettingsMenuTest, AMaskIsToggledWholeOrBitByBit) {
    open();
    press("GRATICULE: ALL");
    EXPECT_EQ(state.graticule, 0u);
    // One step left of ALL stands the minor grid. The mask is 0 here, so pressing it sets that bit
    // alone. Back at ALL the title has no brackets, since the mask is only partly set, and a press
    // now fills the mask, whereas the first press, on a full mask, emptied it.
    press(GRATICULE_ROW, "<");
    press("GRATICULE: MINOR GRID");
    EXPECT_EQ(state.graticule, StoredState::GRATICULE_MINOR_GRID);
    press(GRATICULE_ROW, ">");
    EXPECT_EQ(rows()[GRATICULE_ROW], "< | GRATICULE: ALL | >");
    press("GRATICULE: ALL");
    EXPECT_EQ(state.graticule, StoredState::GRATICULE_ALL);

    press(ALERT_ROW, "<");
    EXPECT_EQ(rows()[ALERT_ROW], "< | [ALERTS: ON DISCONNECT] | >");
    // All alerts were on, so taking this one out leaves exactly the bit for the start.
    press("ALERTS: ON DISCONNECT");
    EXPECT_EQ(state.alerts, StoredState::ALERT_ON_START);
}

TEST_F(SettingsMenuTest, AScreenshotHasNoMenuInItAndTheMenuReturns) {
    open();
    // The point is worked out while the menu is up, because the picture is later probed at this
    // place to see whether the button is in it.
    const engine::Vec2 lines = engine::touches::centerOf(program->findButton("LINES")) + engine::Vec2(60, 0);
    const engine::ui::Button* button = program->findButton("SCREENSHOT");
    engine::touches::click(button);
    // A second click with no pass in between must not take a second picture, so the count below
    // stays at 1.
    engine::touches::click(button);
    program->pass();
    EXPECT_EQ(state.analyticsState.screenshotCount, 1);
    EXPECT_GT(top()->getDisplayedOpacity(), 200);

    auto* image = new engine::Image;
    // A file can be listed before it is completely written, so the wait goes on until the picture
    // can also be decoded.
    ASSERT_TRUE(program->waitUntil([&] {
        const Texts names = listUserFiles();
        return !names.empty() && image->initWithImageFile(pathOf(names.front()));
    }));
    EXPECT_THAT(listUserFiles(), ElementsAre(testing::MatchesRegex("Skarvo_[0-9]{8}_[0-9]{6}\\.png")));
    const auto getPixel = [&](engine::Vec2 point) {
        // Points count from the bottom and image rows from the top, so y is turned round: in a
        // picture 640 high, y = 1 is row 638. The index counts pixels and becomes a byte offset
        // below, 4 bytes each at 32 bits per pixel.
        const int index = (image->getHeight() - 1 - static_cast<int>(point.y)) * image->getWidth() +
                          static_cast<int>(point.x);
        const unsigned char* rgb = image->getData() + index * image->getBitPerPixel() / 8;
        return engine::Color3B(rgb[0], rgb[1], rgb[2]);
    };
    EXPECT_LT(getPixel(lines).b, 150) << "the selected button shows";
    EXPECT_EQ(getPixel({300, 1}), engine::Color3B::BLACK) << "the window is dimmed";
    image->release();
}

TEST_F(SettingsMenuTest, ADataLogIsStartedStoppedRenamedAndDeleted) {
    ASSERT_TRUE(program->plugIn(11));
    open();
    press("START");
    EXPECT_EQ(row("DATA LOG:"), "DATA LOG: | (START) | STOP");
    // The row changes with the press, but the stage follows later, and STOP is to be tried on a
    // log that really runs.
    ASSERT_TRUE(program->waitUntil([&] { return state.misc.dataLoggingStage == Misc::LOG_RUNNING; }));
    press("STOP");
    EXPECT_EQ(row("DATA LOG:"), "DATA LOG: | START | (STOP)");
    ASSERT_TRUE(program->waitUntil([&] { return state.misc.dataLoggingStage == Misc::LOG_OFF; }));

    press("MANAGE FILES");
    press("RENAME");
    enter("my log.csv");
    press("Yes");
    acknowledge("File renamed");
    // The heading proves that the renamed file is the log and that something was written to it.
    EXPECT_THAT(readFile("my log.csv"), testing::StartsWith("Spectrum\n"));
    press("DELETE");
    press("OK");
    EXPECT_THAT(listUserFiles(), ElementsAre());
}

TEST_F(SettingsMenuTest, ShowsNoLogAsRunningOnceTheAccessoryIsGone) {
    ASSERT_TRUE(program->plugIn(11));
    open();
    press("START");
    program->bus.unplug();
    // With no accessory a log can be neither started nor stopped, so both buttons are in
    // parentheses. The loss is noticed only as the program runs on.
    EXPECT_TRUE(program->waitUntil([&] { return row("DATA LOG:") == "DATA LOG: | (START) | (STOP)"; }));
}

TEST_F(SettingsMenuTest, DeletingTheLogThatIsBeingWrittenEndsItEvenUnderANewName) {
    ASSERT_TRUE(program->plugIn(11));
    // A second file for the list. The first DELETE below removes this one, and logging has to go
    // on; only then is the log itself renamed and deleted.
    writeFile("a.csv", "");
    open();
    press("START");
    ASSERT_TRUE(program->waitUntil([&] { return state.misc.dataLoggingStage == Misc::LOG_RUNNING; }));
    press("MANAGE FILES");
    press("DELETE");
    press("OK");
    EXPECT_EQ(state.misc.dataLoggingStage, Misc::LOG_RUNNING);

    press("RENAME");
    enter("b.csv");
    press("Yes");
    // Answers the notice about the new name; the next OK confirms the deletion.
    press("OK");
    press("DELETE");
    press("OK");
    tapBeside();
    EXPECT_EQ(row("DATA LOG:"), "DATA LOG: | START | (STOP)");
    // The logger is asked as well, since the row alone could show STOP as unavailable while the
    // file was still being written.
    EXPECT_FALSE(DataLogger::sharedInstance()->getIsLogging());
}

TEST_F(SettingsMenuTest, ThreeConfigurationsOutliveARestart) {
    const char* const slots[] = {"CONFIG 1:", "CONFIG 2:", "CONFIG 3:"};
    open();
    for (int i = 0; i < 3; ++i) {
        // The slots get 7, 8 and 9, so a slot that overwrote another or was loaded in its place
        // would show.
        state.spectrumSettings.decayRate = 7.0f + i;
        press(slots[i], "SAVE");
    }
    // The old program is destroyed before the new one is built, so the slots must come from
    // storage.
    program.emplace(RunningProgram::RESTART);
    open();
    for (int i = 0; i < 3; ++i) {
        press(slots[i], "LOAD");
        EXPECT_EQ(state.spectrumSettings.decayRate, 7.0f + i);
    }
    EXPECT_EQ(state.analyticsState.configLoadCount, 3);
}

TEST_F(SettingsMenuTest, ALoadedConfigurationBringsItsDemoAndClosesATableThatItHasNoPlaceFor) {
    StoredState stored;
    stored.demoState.hardware = DemoState::DEMO_HDWR_SKARVO_PRO;
    stored.spectrumSettings.displayMode = SpectrumSettings::MODE_WATERFALL;
    // Slots count from 1, so this is the one that CONFIG 2 loads.
    stored.save(2);
    // The table has to be open before the load, because the waterfall in the stored configuration
    // is what closes it.
    program->scene().showSSIDTable();
    open();
    press("CONFIG 2:", "LOAD");
    EXPECT_FALSE(program->scene().getSSIDTableShown());
    EXPECT_TRUE(program->waitUntil([&] { return state.getAccessoryInfo().productId == 6; }));
}

TEST_F(SettingsMenuTest, AnAccessoryWithoutPowerMeterSweepsOnWhenAPowerConfigurationIsLoaded) {
    ASSERT_TRUE(program->plugIn(7));
    StoredState stored;
    // The stored configuration asks for the power application, which this accessory cannot serve,
    // so the load must leave spectrum mode on.
    stored.commonSettings.spectrumMode = false;
    stored.save(1);
    open();
    press("CONFIG 1:", "LOAD");
    ASSERT_TRUE(state.commonSettings.spectrumMode);
    EXPECT_TRUE(program->waitUntilStreaming());
}

TEST_F(SettingsMenuTest, AccessoryAndBarFollowALoadOrResetIntoTheOtherApplication) {
    ASSERT_TRUE(program->plugIn(6));
    StoredState stored;
    stored.commonSettings.spectrumMode = false;
    // An unusual delay, to be recognised among what is sent after the load.
    stored.powerSettings.triggerDelay = 0.25f;
    stored.save(1);
    open();
    // The row belongs to the power application, so row() finds nothing and gives an empty text.
    EXPECT_EQ(row("PERSISTENCE:"), "");
    press("CONFIG 1:", "LOAD");
    EXPECT_TRUE(isSent(SENT_SPECTRUM_MODE, false));
    EXPECT_TRUE(isSent(SENT_DELAY, 0.25f));
    EXPECT_NE(program->findButton("MENU_BAR_POWER_BUTTON"), nullptr);

    // Opened anew because the load has switched the application and with it the rows.
    open();
    EXPECT_EQ(row("PERSISTENCE:"), "PERSISTENCE: | ~9~ | 2.0s");
    slide("PERSISTENCE:", 100);
    EXPECT_FLOAT_EQ(state.powerSettings.persistence, 20.0f);

    // Set by hand to show that a reset also ends a pause.
    state.misc.runMode = Misc::PAUSED;
    press("RESET ALL SETTINGS");
    EXPECT_EQ(state.misc.runMode, Misc::RUN);
    EXPECT_TRUE(isSent(SENT_SPECTRUM_MODE, true));
    EXPECT_EQ(program->findButton("MENU_BAR_POWER_BUTTON"), nullptr);
}
