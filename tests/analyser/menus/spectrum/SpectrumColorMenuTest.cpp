/*
 * Picks a colour theme and checks that the spectrum and the waterfall both take it, and that the 6
 * GHz band, which is not on show, is marked for redrawing too.
 */
#include "analyser/menus/spectrum/SpectrumColorMenu.h"

#include "tests/support/MenuTest.h"

using SpectrumColorMenuTest = MenuTest;

TEST_F(SpectrumColorMenuTest, AThemeIsForBothViewsAndAlsoRecoloursTheBandsNotShown) {
    ASSERT_TRUE(program->waitUntil([&] { return state.spectrum2p4GHz.history.sweepCount > 0; }));
    open(MenuController::SPECTRUM_COLOR_MENU);
    {
        // The block ends the lock before the press, which must find both flags cleared and the
        // data free.
        AppState::DataLock lock({AppState::SPECTRUM_DATA});
        state.spectrum6GHz.heatMap.updated = state.spectrum6GHz.waterfall.needsRedraw = false;
    }
    press("X-RAY");

    EXPECT_THAT(rows(), testing::ElementsAre("RAINBOW", "FIRE", "[X-RAY]", "GREEN"));
    EXPECT_EQ(state.spectrumSettings.spectrumColorMap, SpectrumSettings::COLOR_XRAY);
    EXPECT_EQ(state.spectrumSettings.waterfallColorMap, SpectrumSettings::COLOR_XRAY);
    AppState::DataLock lock({AppState::SPECTRUM_DATA});
    EXPECT_TRUE(state.spectrum6GHz.heatMap.updated);
    EXPECT_TRUE(state.spectrum6GHz.waterfall.needsRedraw);
}
