/*
 * Changes trigger settings through the menu and checks them in three places: the rows, the stored
 * settings and the commands that reach the accessory. The rows below the type depend on it, with a
 * level and an edge for POWER, and a combination and two sources for DIGITAL. Square brackets in a
 * row mark the selected button, round ones a disabled button.
 */
#include "analyser/menus/power/TriggerMenu.h"

#include "tests/support/MenuTest.h"

using testing::ElementsAre;

namespace {

class TriggerMenuTest : public MenuTest {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        ASSERT_TRUE(plugInPowerMeter(2));
        // Must come after plugging in and before opening, so that the menu shows the default
        // values that the tests expect.
        settings = {}; // the demo has left its own
        open();
    }
    void open() { MenuTest::open(MenuController::TRIGGER_MENU); }

    PowerSettings& settings = state.powerSettings;
};

// Both source rows have the buttons <, >, FALL and RISE, so a press has to name the row as well.
// The numbers hold while the type is DIGITAL.
constexpr std::size_t SOURCE_A_ROW = 6;
constexpr std::size_t SOURCE_B_ROW = 7;

} // namespace

TEST_F(TriggerMenuTest, EveryChangeOfThePowerTriggerReachesTheAccessory) {
    press("NORMAL");
    EXPECT_TRUE(isSent(SENT_AUTO, false));
    press("FALLING");
    EXPECT_TRUE(isSent(SENT_RISING, false));
    press("DELAY:", "");
    pick({"-", "05.", "00", "ms"});
    // Times are sent in seconds whatever unit the wheel shows: -5.00 ms arrives as -0.005.
    EXPECT_TRUE(isSent(SENT_DELAY, -0.005f));
    press("HOLDOFF:", "");
    pick({"+", "01.", "50", "s"});
    EXPECT_TRUE(isSent(SENT_HOLDOFF, 1.5f));
    press("LEVEL:", "");
    pick({"-", "12.", "25"});
    EXPECT_TRUE(isSent(SENT_LEVEL, -12.25f));

    EXPECT_THAT(rows(), ElementsAre("AUTO | [NORMAL]", "DELAY: | -5.00 ms", "HOLDOFF: | 1.50 s",
                                    "TYPE: | [POWER] | DIGITAL", "-", "LEVEL: | -12.25dBm",
                                    "[FALLING] | RISING", "SET LEVEL TO GROUND"));
}

TEST_F(TriggerMenuTest, TheLevelOutlastsALookAtItsPickerInEitherUnit) {
    press("LEVEL:", "");
    EXPECT_THAT(picked(), ElementsAre("-", "30.", "56", "dBm"));
    tapBeside();
    state.commonSettings.units = CommonSettings::UNITS_WATT;
    press("LEVEL:", "");
    // -30.56 dBm are 879.02 nW, too many for wheels that end at 99.99, so they show 0.88 μW.
    // Storing that rounded number would shift the level, hence the exact comparison below.
    EXPECT_THAT(picked(), ElementsAre("+", "00.", "88", "μW"));
    tapBeside();
    EXPECT_EQ(settings.analogTriggerLevel, -30.56f);
    EXPECT_EQ(row("LEVEL:"), "LEVEL: | 879.02 nW");
}

TEST_F(TriggerMenuTest, GroundIsTheBottomOfThePlotWhateverTheAttenuation) {
    state.commonSettings.externalAttenuation = 10.0f;
    press("SET LEVEL TO GROUND");
    const float bottom = state.getAccessoryInfo().powerMinLevel;
    // The stored level includes the external attenuation and the one sent does not: with 10 dB,
    // the setting is the bottom plus 10 and the accessory gets the bottom itself.
    EXPECT_EQ(settings.analogTriggerLevel, bottom + 10.0f);
    EXPECT_TRUE(isSent(SENT_LEVEL, bottom));
    EXPECT_EQ(rows().back(), "[SET LEVEL TO GROUND]");
}

TEST_F(TriggerMenuTest, ADigitalSourceAppliesWhenItsNameIsPressed) {
    // Goes to and fro so that the rows of one type have to replace those of the other each time.
    for (const char* type : {"DIGITAL", "POWER", "DIGITAL"})
        press(type);
    EXPECT_TRUE(isSent(SENT_ANALOG, false));
    EXPECT_EQ(rows()[SOURCE_B_ROW], "(<) | (B:D2) | (>) | (FALL) | (RISE)");

    // The arrows go round, from D1 back to D4, and change only the name on show. The source stays
    // 0 until that name is pressed; D4 is then sent as 3, since sources count from zero.
    press(SOURCE_A_ROW, "<");
    EXPECT_EQ(rows()[SOURCE_A_ROW], "< | A:D4 | > | FALL | [RISE]");
    EXPECT_EQ(settings.digitalSourceA, 0);
    press("A:D4");
    EXPECT_TRUE(isSent(SENT_SOURCE_A, std::uint8_t{3}));
    // Back to D1 on show without applying it. That is why A:D1 has no square brackets in the last
    // check, while B:D3, which was pressed, has them.
    press(SOURCE_A_ROW, ">");
    press(SOURCE_A_ROW, "FALL");
    EXPECT_TRUE(isSent(SENT_SOURCE_A_RISING, false));

    press("A -> B");
    EXPECT_TRUE(isSent(SENT_DIGITAL_TYPE, PowerSettings::TRIGGER_A_THEN_B));
    press(SOURCE_B_ROW, ">");
    press("B:D3");
    press(SOURCE_B_ROW, "RISE");
    EXPECT_TRUE(isSent(SENT_SOURCE_B, std::uint8_t{2}));
    EXPECT_TRUE(isSent(SENT_SOURCE_B_RISING, true));
    EXPECT_THAT(rows(), ElementsAre("[AUTO] | NORMAL", "DELAY: | 0.00 s", "HOLDOFF: | 0.00 s",
                                    "TYPE: | POWER | [DIGITAL]", "-", "A | A&B | A | B | [A -> B]",
                                    "< | A:D1 | > | [FALL] | RISE", "< | [B:D3] | > | FALL | [RISE]"));
}

TEST_F(TriggerMenuTest, NothingCanBeChangedWhileTheTraceRollsOrWithoutAnAccessory) {
    const Texts disabled{"(AUTO) | (NORMAL)",
                         "DELAY: | (0.00 s)",
                         "HOLDOFF: | (0.00 s)",
                         "TYPE: | (POWER) | (DIGITAL)",
                         "-",
                         "LEVEL: | (-30.56dBm)",
                         "(FALLING) | (RISING)",
                         "(SET LEVEL TO GROUND)"};
    // At index 0 the trace rolls. The old index is kept so that the second half tests the missing
    // accessory alone.
    const int timeScale = std::exchange(settings.timeScaleIndex, 0);
    open();
    EXPECT_EQ(rows(), disabled);

    settings.timeScaleIndex = timeScale;
    program->bus.unplug();
    // The loss of the accessory is noticed with some delay, and a menu opened before that would
    // still be enabled.
    ASSERT_TRUE(program->waitUntil([&] { return !state.misc.isAccessoryConnected; }));
    open();
    EXPECT_EQ(rows().front(), disabled.front());
    EXPECT_EQ(rows().back(), disabled.back());
}
