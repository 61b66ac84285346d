/*
 * Checks the measuring menu of the spectrum: the peak rows, the channel guides and the rows for
 * access points. The peak rows depend on the display mode and the kinds of trace on show, so these
 * settings are made through the fixture's reference before the menu opens.
 */
#include "analyser/menus/spectrum/SpectrumMeasureMenu.h"

#include "analyser/report/AccountMenu.h"
#include "tests/support/MenuTest.h"

using testing::ElementsAre;
using Settings = SpectrumSettings;

namespace {

class SpectrumMeasureMenuTest : public MenuTest {
protected:
    void open() { MenuTest::open(MenuController::SPECTRUM_MEASURE_MENU); }

    Settings& settings = state.spectrumSettings;
};

} // namespace

TEST_F(SpectrumMeasureMenuTest, AKindOfTraceHasOnePeakRow) {
    // Two traces of the same kind share one row and one count, so the second of them is listed as
    // NONE.
    settings.displayWaveTypes[1] = settings.displayWaveTypes[2] = Settings::WAVE_MAX_HOLD;
    open();
    // Each full 20 percent is one peak: 59 gives 2.
    slide("PEAKS (MAX):", 59);
    EXPECT_THAT(rows(),
                ElementsAre("PEAKS (ON TOP): | NONE", "PEAKS (NONE): | (~0~) | 0", "PEAKS (MAX): | ~59~ | 2",
                            "PEAKS (NONE): | (~0~) | 0", "CHANNEL 2.4 GHz: | 802.11n 20 MHz",
                            "CHANNEL 5 GHz: | 20 MHz", "CHANNEL 6 GHz: | 160 MHz", "SSID INFO: | OFF | [ON]",
                            "SITE: | EVALUATE"));
    // Only the count for the maximum has changed; the other kinds keep their 5.
    EXPECT_THAT(settings.peakCounts, ElementsAre(5, 5, 5, 2, 5));
}

TEST_F(SpectrumMeasureMenuTest, TheWaterfallHasPeaksInTwoDirections) {
    settings.displayMode = Settings::MODE_WATERFALL;
    settings.displayWaveTypes[2] = Settings::WAVE_RAW;
    open();
    // 99 percent is still 4 peaks, and 20 percent is just 1.
    slide("PEAKS (HORZ):", 99);
    slide("PEAKS (VERT):", 20);
    EXPECT_EQ(settings.horizontalCursorPeakCount, 4);
    EXPECT_EQ(settings.verticalCursorPeakCount, 1);
    EXPECT_EQ(rows()[3], "PEAKS (NONE): | (~0~) | 0");
}

TEST_F(SpectrumMeasureMenuTest, EachPickerOpensOnItsSettingAndChangesThatAlone) {
    const struct {
        const char* row;
        std::size_t count;
        const char* before;
        const char* choice;
    } cases[] = {{"PEAKS (ON TOP):", 6, "NONE", "MIN HOLD"},
                 {"CHANNEL 2.4 GHz:", 8, "802.11n 20 MHz", "ZIGBEE"},
                 {"CHANNEL 5 GHz:", 5, "20 MHz", "80 MHz"},
                 {"CHANNEL 6 GHz:", 3, "160 MHz", "80 MHz"}};
    open();
    for (const auto& [row, count, before, choice] : cases) {
        press(row, "");
        EXPECT_EQ(wheel().size(), count) << row;
        // Read before the choice, to show that the wheel opens on the current setting.
        EXPECT_THAT(picked(), ElementsAre(before));
        pick({choice});
    }
    // Checked after all four choices, so a picker that wrote to another's setting would be caught.
    EXPECT_EQ(settings.peakOnTopWaveType, Settings::WAVE_MIN_HOLD);
    EXPECT_EQ(settings.channelGuide2p4GHz, Settings::GUIDE_ZIGBEE);
    EXPECT_EQ(settings.channelGuide5GHz, Settings::GUIDE_5GHZ_80MHZ);
    EXPECT_EQ(settings.channelGuide6E, Settings::GUIDE_6E_80MHZ);
}

TEST_F(SpectrumMeasureMenuTest, AccessPointRowsNeedScanning) {
    open();
    press("OFF");
    EXPECT_FALSE(settings.enableSsidMeasure);
    press("EVALUATE");
    EXPECT_NE(dynamic_cast<AccountMenu*>(top()), nullptr);

    // Changed behind the menu's back, so it has to be opened again; the rows for access points
    // then drop off the end.
    settings.enableSSID = false;
    open();
    EXPECT_EQ(rows().back(), "CHANNEL 6 GHz: | 160 MHz");
}
