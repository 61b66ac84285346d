/*
 * Opens the power menu without a meter and with two kinds of it, since the rows depend on the
 * accessory: one kind adds both attenuations, the other just the external one. Changes are checked
 * in what is sent to the accessory and in `state`.
 */
#include "analyser/menus/power/PowerMenu.h"

#include "tests/support/MenuTest.h"

using testing::ElementsAre;
using PowerMenuTest = MenuTest;

TEST_F(PowerMenuTest, TheAttenuatorsStepIsSentAndTheExternalAttenuationKept) {
    open(MenuController::POWER_MENU);
    EXPECT_THAT(rows(), ElementsAre("REFERENCE | STORE | (CLEAR)"));

    ASSERT_TRUE(plugInPowerMeter(2));
    state.commonSettings.externalAttenuation = 12.5f;
    open(MenuController::POWER_MENU);
    press("0 dB");
    pick({"28 dB"});
    EXPECT_TRUE(isSent(SENT_ATTENUATOR, CommonSettings::ATTENUATION_28DB));

    press("28 dB");
    tapBeside();
    press("12.50 dB");
    // 12.5 is split over the wheels for sign, whole number, hundredths and unit. Closing the
    // picker must put the same value together again.
    EXPECT_THAT(picked(), ElementsAre("+", "12", "50", "dB"));
    tapBeside();
    EXPECT_THAT(rows(), ElementsAre("INTERNAL ATTENUATION: | 28 dB", "EXTERNAL ATTENUATION: | 12.50 dB",
                                    "REFERENCE | STORE | (CLEAR)"));
}

TEST_F(PowerMenuTest, TheReferenceIsTakenFromTheLiveTrace) {
    ASSERT_TRUE(plugInPowerMeter(6));
    open(MenuController::POWER_MENU);

    press("STORE");
    EXPECT_THAT(rows(), ElementsAre("EXTERNAL ATTENUATION: | 0.00 dB", "[REFERENCE] | STORE | CLEAR"));
    EXPECT_FALSE(state.referencePowerHistory.history.empty());
    // The time scale is stored with the trace, and CLEAR becomes available once there is something
    // to clear.
    EXPECT_EQ(state.referencePowerHistory.timeScaleIndex, state.powerSettings.timeScaleIndex);
    EXPECT_EQ(state.referencePowerHistory.maxRollPointsNeeded, 1000u);
    EXPECT_EQ(state.analyticsState.referenceGrabCount, 1);

    press("CLEAR");
    // Clearing leaves the reference switched on but empty; it takes a press on REFERENCE to switch
    // it off.
    EXPECT_EQ(rows().back(), "[REFERENCE] | STORE | (CLEAR)");
    press("REFERENCE");
    EXPECT_FALSE(state.referenceChannel.active);
}
