/*
 * Checks that each of the six rows edits its own slot, and what becomes of a stored kind that the
 * picker does not offer.
 */
#include "analyser/menus/power/PowerMeasureMenu.h"

#include "tests/support/MenuTest.h"

using testing::ElementsAre;
using PowerMeasureMenuTest = MenuTest;

TEST_F(PowerMeasureMenuTest, EachSlotHasItsPickerAndAKindNotOfferedGivesWayToNone) {
    auto& slots = state.powerSettings.measureTypes;
    slots[1] = PowerSettings::MEASURE_AMPLITUDE;
    slots[2] = PowerSettings::MEASURE_FALL_TIME;
    open(MenuController::POWER_MEASURE_MENU);
    EXPECT_THAT(rows(), ElementsAre("NONE", "AMPLITUDE", "FALL TIME", "NONE", "NONE", "NONE"));

    press(5, "NONE");
    EXPECT_EQ(wheel().size(), 16u);
    pick({"RMS"});
    EXPECT_EQ(slots[5], PowerSettings::MEASURE_RMS);
    for (const char* untouched : {"AMPLITUDE", "FALL TIME"}) {
        // Closing the picker by a tap beside it applies the wheel: FALL TIME is on it and stays,
        // AMPLITUDE is not and becomes NONE.
        press(untouched);
        tapBeside();
    }
    EXPECT_THAT(rows(), ElementsAre("NONE", "NONE", "FALL TIME", "NONE", "NONE", "RMS"));
}
