/*
 * Works the demo menu's two pickers, one for the model and one for the signal, and checks what
 * they change in the application state, in the spectrum menu's band row and in the settings. A
 * picked model takes effect while the program runs on, so the tests wait for the stream before
 * they touch the signal.
 */
#include "analyser/menus/settings/DemoMenu.h"

#include "tests/support/MenuTest.h"

using DemoMenuTest = MenuTest;

TEST_F(DemoMenuTest, EveryModelStartsWithASignalThatItOffers) {
    const struct {
        const char* model;
        std::uint8_t product;
        std::size_t signalCount;
        std::string signal;
        const char* band; // in the spectrum menu
    } cases[] = {{"SKARVO", 2, 4, "WI-FI", "BAND: | 2.4 GHz"},
                 {"SKARVO PRO", 6, 4, "WI-FI", "BAND: | 2.4 GHz"},
                 {"SKARVO 433 MHz", 11, 2, "315 MHz", "BAND: | (315 MHz)"},
                 {"SKARVO TARSEL", 7, 2, "WI-FI", "BAND: | 2.4 GHz"},
                 {"SKARVO 900 MHz", 11, 6, "900 MHz USA", "BAND: | (900 MHz USA)"},
                 {"SKARVO TARSEL V2", 10, 2, "WI-FI", "BAND: | 2.4 GHz"},
                 {"SKARVO 6E", 12, 1, "WI-FI", "BAND: | 2.4 GHz"}};
    for (const auto& [model, product, signalCount, signal, band] : cases) {
        SCOPED_TRACE(model);
        open(MenuController::DEMO_MENU);
        // The value on this row differs from case to case, so it is pressed without naming it.
        press("MODEL:", "");
        pick({model});
        ASSERT_TRUE(program->waitUntil([&] { return state.getAccessoryInfo().productId == product; }));
        ASSERT_TRUE(program->waitUntilStreaming());

        press("SIGNAL:", "");
        EXPECT_EQ(wheel().size(), signalCount);
        // Leaves the picker without a choice, so the row still shows the signal that the model
        // began with.
        tapBeside();
        EXPECT_EQ(row("SIGNAL:"), "SIGNAL: | " + signal);
        open(MenuController::SPECTRUM_MENU);
        EXPECT_EQ(rows()[0], band);
    }
}

TEST_F(DemoMenuTest, ASubGigahertzSignalBringsItsRegion) {
    open(MenuController::DEMO_MENU);
    press("MODEL:", "");
    pick({"SKARVO 900 MHz"});
    ASSERT_TRUE(program->waitUntilStreaming());
    press("SIGNAL:", "");
    pick({"900 MHz KOREA"});
    EXPECT_TRUE(program->waitUntil(
        [&] { return state.spectrumSettings.sub1GHzBand == SpectrumSettings::REGION_KOREA; }));

    // Taken after the region has arrived, so that a late change is not blamed on the two pickers,
    // which are opened and left without a choice.
    const auto before = getSettings();
    for (const char* untouched : {"MODEL:", "SIGNAL:"}) {
        press(untouched, "");
        tapBeside();
    }
    EXPECT_EQ(getSettings(), before);
}
