/*
 * Covers the main spectrum menu: band, view, access points, traces, sliders, scaling, clearing and
 * attenuation. Tests press rows and then look at the settings, at what was sent to the accessory
 * and at the sweeps that come in. Which rows exist depends on the accessory when the menu opens,
 * so the order of plugging in and opening matters. Commands and sweeps take effect while the
 * program runs on, and the tests wait for them.
 */
#include "analyser/menus/spectrum/SpectrumMenu.h"

#include "analyser/state/ColorMap.h"
#include "tests/support/MenuTest.h"

using testing::ElementsAre;
using Settings = SpectrumSettings;

namespace {

class SpectrumMenuTest : public MenuTest {
protected:
    void open() { MenuTest::open(MenuController::SPECTRUM_MENU); }

    Settings& settings = state.spectrumSettings;
};

} // namespace

TEST(SpectrumMenu, TheRefreshSliderOffersAlwaysAndStepsOfTenSecondsFromTwenty) {
    // The slider's left end is 0, which the row shows as ALWAYS. From 1 percent on it never gives
    // less than 20 seconds: 24 percent is still 20, 25 is 30, and 120 is reached only at the right
    // end.
    for (const auto& [percent, seconds] :
         {std::pair{0, 0}, {1, 20}, {24, 20}, {25, 30}, {99, 110}, {100, 120}})
        EXPECT_EQ(SpectrumMenu::getSSIDRefreshFromPercent(percent), seconds) << percent;
    EXPECT_EQ(SpectrumMenu::getPercentFromSSIDRefreshValue(45), 30);
}

TEST_F(SpectrumMenuTest, ShowsTheSettings) {
    // One decaying trace gives the sliders for hold time and decay a use, while the average slider
    // stays in parentheses because no trace averages.
    settings.displayWaveTypes[1] = Settings::WAVE_DECAY;
    // The hold slider spans 3 seconds, so 2 seconds stand at 66 percent.
    settings.decayHold = 2.0f;
    open();
    EXPECT_THAT(rows(), ElementsAre("BAND: | 2.4 GHz", "VIEW: | REAL-TIME | WATERFALL | [BOTH]",
                                    "SSID: | OFF | [ON] | TABLE", "SSID REFRESH: | ~20~ | 30s",
                                    "CHANNEL UTILIZATION", "HEAT MAP", "DECAY", "NONE", "CLEAR DISPLAY",
                                    "HOLD TIME: | ~66~ | 2.00s", "DECAY: | ~20~ | 2.00dB",
                                    "AVERAGE TIME: | (~25~) | 1.00s", "AUTO SCALE: | OFF | [ON]"));
    // The title takes the colour of its trace, lightened to be readable as text.
    EXPECT_EQ(program->findButton("DECAY", top())->getTitleColor(), lightenForText(settings.waveColors[1]));
}

TEST_F(SpectrumMenuTest, ABandIsSentToTheAccessoryAndSwept) {
    ASSERT_TRUE(program->plugIn(12));
    open();
    press("BAND:", "");
    EXPECT_THAT(wheel(), ElementsAre("2.4 GHz", "5 GHz", "6 GHz"));
    // Set by hand to tell the two ways out of the picker apart: a choice ends the pause, and
    // leaving without one, further down, keeps it.
    state.misc.isTimelinePaused = 1;
    pick({"6 GHz"});

    EXPECT_EQ(row("BAND:"), "BAND: | 6 GHz");
    EXPECT_FALSE(state.misc.isTimelinePaused);
    EXPECT_TRUE(isSent(SENT_BAND, static_cast<std::uint8_t>(AccessoryProtocolRssiDataSource::Band6GHz)));
    // Sweeps in the new band show that the accessory acted on the command.
    EXPECT_TRUE(program->waitUntil([&] { return state.spectrum6GHz.history.sweepCount > 0; }));

    state.misc.isTimelinePaused = 1;
    press("BAND:", "");
    tapBeside();
    EXPECT_EQ(settings.frequencyBand, Settings::BAND_6GHZ);
    EXPECT_TRUE(state.misc.isTimelinePaused) << "nothing was chosen";
}

TEST_F(SpectrumMenuTest, ASubGigahertzAccessoryOffersItsRegionsAndNoAccessPoints) {
    ASSERT_TRUE(program->plugIn(11));
    open();
    // No row begins with SSID for this accessory, so the text is empty.
    EXPECT_EQ(row("SSID"), "");
    press("BAND:", "");
    EXPECT_THAT(wheel(), ElementsAre("900 MHz USA", "900 MHz CHINA", "900 MHz EUROPE", "900 MHz JAPAN",
                                     "900 MHz KOREA", "900 MHz SINGAPORE"));
    pick({"900 MHz JAPAN"});
    EXPECT_TRUE(isSent(SENT_REGION, Settings::REGION_JAPAN));
}

TEST_F(SpectrumMenuTest, TheTablesReplaceEachOtherAndTheWaterfallClosesOne) {
    open();
    press("CHANNEL UTILIZATION");
    EXPECT_EQ(rows()[4], "[CHANNEL UTILIZATION]");
    // Opening one table closes the other, so the brackets move from one row to the other.
    press("TABLE");
    EXPECT_EQ(rows()[2], "SSID: | OFF | [ON] | [TABLE]");
    EXPECT_EQ(rows()[4], "CHANNEL UTILIZATION");

    press("WATERFALL");
    // The waterfall has no room for the table and says so in a notice, which must be answered
    // before the next press.
    acknowledge("Access-point table closed");
    EXPECT_FALSE(program->scene().getSSIDTableShown());
    EXPECT_EQ(rows()[2], "SSID: | (OFF) | (ON) | (TABLE)");
    EXPECT_EQ(row("AUTO SCALE:"), "AUTO SCALE: | (OFF) | (ON)");

    press("REAL-TIME");
    EXPECT_EQ(settings.displayMode, Settings::MODE_SPECTRUM);
    // The waterfall closed the table, so the first press opens it again and the second closes it.
    press("TABLE");
    press("TABLE");
    EXPECT_EQ(rows()[2], "SSID: | OFF | [ON] | TABLE");
}

TEST_F(SpectrumMenuTest, AccessPointRowsThatOutliveTheirAccessorySaySo) {
    open();
    // Plugged in after the menu was opened, so the rows for access points are still there although
    // this accessory has none.
    ASSERT_TRUE(program->plugIn(11));
    for (const char* title : {"OFF", "ON", "TABLE"}) {
        press("SSID:", title);
        acknowledge("Access points unavailable");
    }
    press("CHANNEL UTILIZATION");
    EXPECT_THAT(alert(), testing::HasSubstr("Channel utilization unavailable"));
    // The other button of the alert must close it as well.
    press("Website");
    EXPECT_EQ(alert(), "");
}

TEST_F(SpectrumMenuTest, SweepsComeAgainWhenEndlessScanningIsSwitchedOff) {
    ASSERT_TRUE(program->plugIn(12));
    open();
    slide("SSID REFRESH:", 0);
    EXPECT_EQ(row("SSID REFRESH:"), "SSID REFRESH: | ~0~ | ALWAYS");
    // Scanning has to be under way first, otherwise switching it off would prove nothing.
    ASSERT_TRUE(program->waitUntil([&] { return state.misc.ssidScanInProgress.get(); }));

    press("SSID:", "OFF");
    EXPECT_EQ(row("SSID:"), "SSID: | [OFF] | ON | (TABLE)");
    EXPECT_EQ(row("SSID REFRESH:"), "SSID REFRESH: | (~0~) | ALWAYS");
    EXPECT_TRUE(program->waitUntil([&] { return !state.misc.ssidScanInProgress; }));
    // Counted after the scan has ended, so that any further sweep is one that came after it.
    const unsigned sweeps = state.spectrum2p4GHz.history.sweepCount;
    EXPECT_TRUE(program->waitUntil([&] { return state.spectrum2p4GHz.history.sweepCount > sweeps; }));

    press("SSID:", "ON");
    EXPECT_TRUE(program->waitUntil([&] { return state.misc.ssidScanInProgress.get(); }));
}

TEST_F(SpectrumMenuTest, SlidersWorkWhileATraceHasUseForThem) {
    open();
    slide("HOLD TIME:", 80);
    // No trace decays yet, so the slider ignores the move to 80 percent, which would be 2.4
    // seconds.
    EXPECT_EQ(settings.decayHold, 1.0f);

    // More than one trace shows NONE, so the third is picked out by its row: rows 5 to 7 are
    // traces 0 to 2.
    press(7, "NONE");
    pick({"DECAY"});
    press("HEAT MAP");
    EXPECT_THAT(picked(), ElementsAre("HEAT MAP"));
    pick({"AVERAGE"});
    EXPECT_THAT(settings.displayWaveTypes,
                ElementsAre(Settings::WAVE_AVERAGE, Settings::WAVE_NONE, Settings::WAVE_DECAY));

    // The sliders span 3 seconds, 10 dB and 4 seconds, so 50, 25 and 75 percent give 1.5, 2.5 and
    // 3.
    slide("HOLD TIME:", 50);
    slide("DECAY:", 25);
    slide("AVERAGE TIME:", 75);
    EXPECT_EQ(row("HOLD TIME:"), "HOLD TIME: | ~50~ | 1.50s");
    EXPECT_EQ(row("DECAY:"), "DECAY: | ~25~ | 2.50dB");
    EXPECT_EQ(row("AVERAGE TIME:"), "AVERAGE TIME: | ~75~ | 3.00s");
    EXPECT_FLOAT_EQ(settings.decayHold, 1.5f);
    EXPECT_FLOAT_EQ(settings.decayRate, 2.5f);
    EXPECT_FLOAT_EQ(settings.averageTimePeriod, 3.0f);
}

TEST_F(SpectrumMenuTest, ScalingFollowsTheDataAndClearingIsRecorded) {
    // A reference, so that the waits below see the count change.
    const auto& sweepCount = state.spectrum2p4GHz.history.sweepCount;
    // Scaling needs some data to go by.
    ASSERT_TRUE(program->waitUntil([&] { return sweepCount > 3; }));
    open();
    press("AUTO SCALE:", "OFF");
    EXPECT_EQ(state.misc.rssiLimitHigh, state.getMaxRssiLimit());
    press("AUTO SCALE:", "ON");
    // Scaled to the data, the limit lies below the full range but above the default.
    EXPECT_LT(state.misc.rssiLimitHigh, state.getMaxRssiLimit());
    EXPECT_GT(state.misc.rssiLimitHigh, state.getDefaultMaxRssiLimit());

    // Counts the clearings in the recording, where earlier ones may already stand, so the test
    // compares with the number before.
    const auto countClearEvents = [&] {
        return std::ranges::count(state.liveDatabase->getAllEvents(false), Database::EVENT_CLEAR_WAVEFORM,
                                  &Database::EventRow::type);
    };
    const auto eventsBefore = countClearEvents();
    press("CLEAR DISPLAY");
    ASSERT_TRUE(program->waitUntil([&] { return sweepCount > 0; }));

    // Once more with nothing coming in, to see the display empty.
    state.misc.ssidMeasureState.bssid = {1, 2, 3, 4, 5, 6};
    // Must come before the second clearing, or a new sweep could raise the count again before zero
    // is seen.
    program->getAccessoryCommunicationDelegate()->stopThread();
    press("CLEAR DISPLAY");
    EXPECT_TRUE(program->waitUntil([&] { return sweepCount == 0; }));
    EXPECT_EQ(countClearEvents(), eventsBefore + 2);
    // The access point set by hand above is forgotten with the display.
    EXPECT_FALSE(state.misc.ssidMeasureState.isSet());
    EXPECT_EQ(state.analyticsState.clearCount, 2);
}

TEST_F(SpectrumMenuTest, AttenuationRowsComeWithTheAccessory) {
    ASSERT_TRUE(program->plugIn(2));
    open();
    EXPECT_EQ(row("SSID REFRESH:"), "");
    press("INTERNAL ATTENUATION:", "");
    pick({"12 dB"});
    // The accessory is sent the number 3 for 12 dB, not the decibels.
    EXPECT_TRUE(isSent(SENT_ATTENUATOR, std::uint8_t{3}));

    press("EXTERNAL ATTENUATION:", "");
    // Three wheels for the sign, the whole decibels and the hundredths, which together make -3.5.
    pick({"-", "03", "50"});
    EXPECT_EQ(state.commonSettings.externalAttenuation, -3.5f);
    DatabaseController& recording = *state.liveDatabase;
    // The change must also be in the recording: its newest event refers to an application state
    // with the new attenuation.
    EXPECT_EQ(
        recording.getAppStateWithId(recording.getAllEvents(false).back().appStateId).externalAttenuation,
        -3.5f);
    EXPECT_EQ(row("INTERNAL"), "INTERNAL ATTENUATION: | 12 dB");
    EXPECT_EQ(row("EXTERNAL"), "EXTERNAL ATTENUATION: | -3.50 dB");
}
