/*
 * Switches the direction, tracking and units of the cursors and checks the rows and the measure
 * positions in the shared state. The fixture refers to that state directly, so positions can be
 * set before the menu opens. The spectrum offers base units only, while a power meter adds phase
 * and ratio with a reference row.
 */
#include "analyser/menus/spectrum/SpectrumCursors.h"

#include "tests/support/MenuTest.h"

using testing::ElementsAre;

namespace {

class SpectrumCursorsTest : public MenuTest {
protected:
    void open() { MenuTest::open(MenuController::SPECTRUM_CURSORS_MENU); }

    CursorsDisplay& cursors = state.cursorsDisplay;
};

} // namespace

TEST_F(SpectrumCursorsTest, TheSpectrumKnowsTheBaseUnitOnly) {
    // A phase unit left in the state must not show up in the spectrum.
    cursors.verticalUnitType = CursorsDisplay::UNIT_PHASE;
    cursors.cursorPositions = {0.1f, 0.2f};
    open();
    for (const char* title : {"ON", "TRACKING", "Hz"})
        press(title);
    EXPECT_THAT(rows(), ElementsAre("OFF | [ON]", "HORIZONTAL | [VERTICAL]", "INDEPENDENT | [TRACKING]",
                                    "UNIT: | s | [Hz]"));
    // The cursors stand at 0.1 and 0.2, but the measure positions have not followed them.
    EXPECT_THAT(cursors.verticalMeasurePositions, ElementsAre(0.25f, 0.75f));

    press("HORIZONTAL");
    EXPECT_TRUE(cursors.horizontalCursors && !cursors.verticalCursors);
    EXPECT_EQ(rows()[3], "UNIT: | [dBm]");

    state.spectrumSettings.displayMode = SpectrumSettings::MODE_WATERFALL;
    state.commonSettings.units = CommonSettings::UNITS_WATT;
    open();
    EXPECT_EQ(rows()[1], "(HORIZONTAL) | (VERTICAL)");
    EXPECT_EQ(rows()[3], "UNIT: | [mW]");
}

TEST_F(SpectrumCursorsTest, EachDirectionHasItsOwnUnitsHoweverOftenTheyAreSwitched) {
    ASSERT_TRUE(plugInPowerMeter(6));
    cursors.cursorPositions = {0.6f, 0.4f};
    cursors.horizontalCursorPositions = {0.1f, 0.3f};
    open();
    // The second round starts from what the first left behind, so a unit that leaked from one
    // direction into the other would show.
    for (int round = 0; round < 2; ++round) {
        press("VERTICAL");
        press("PHASE");
        press("5 DIVISIONS");
        EXPECT_EQ(rows()[3], "BASE UNIT | [PHASE] | RATIO");
        EXPECT_EQ(rows()[4], "360° = | [5 DIVISIONS] | CURSORS");
        press("CURSORS");

        press("HORIZONTAL");
        EXPECT_EQ(rows()[3], "[BASE UNIT] | RATIO");
        press("RATIO");
        press("CURSORS");
        EXPECT_EQ(rows()[4], "100% = | FULL SCALE | [CURSORS]");
        press("BASE UNIT");
        EXPECT_EQ(rows()[4], "UNIT: | dBm");
    }
    // The cursors were given as 0.6 and 0.4; the measure positions come in rising order.
    EXPECT_THAT(cursors.verticalMeasurePositions, ElementsAre(0.4f, 0.6f));
    EXPECT_THAT(cursors.horizontalMeasurePositions, ElementsAre(0.1f, 0.3f));
}
