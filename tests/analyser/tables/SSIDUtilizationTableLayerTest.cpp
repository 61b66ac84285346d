/*
 * Drives the whole access point table through its rows, buttons and alerts. Each test fills the
 * shared state through hear(), shows the table, and then compares the row texts and the state that
 * clicks leave behind. Rows are addressed by index, and with an empty optimization list they are
 * its heading, a hint, the band's heading and then the first access point, which is why so many
 * tests use row 3.
 */
#include "analyser/tables/SSIDUtilizationTableLayer.h"

#include "tests/analyser/tables/TableStage.h"

namespace {

using namespace engine;
using enum AccessPointBand;
using enum SpectrumSettings::DisplayFrequencyBand;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

struct SSIDUtilizationTableLayerTest : TableStage<SSIDUtilizationTableLayer> {
    // The point is given in the cell's own coordinates, so it has to be converted before the
    // window's pixel can be read.
    Color3B getRowColor(int row) { return window.pixel(cell(row)->convertToWorldSpace(Vec2(470, 22))); }
};

TEST_F(SSIDUtilizationTableLayerTest, ListsTheDisplayedBandBelowTheChosenOnes) {
    AccessPoint& lab = hear("Lab");
    lab.isGraded = true;
    lab.gradePercent = 72.4f;
    hear("Five", Band5GHz);
    AccessPoint& six = hear("Six", Band6GHz);
    six.optimizedChannelHistory.push_back(44);
    // Six is selected but of another band: while 2.4 GHz is displayed the list still shows its
    // hint, and on the other two bands below it shows Six.
    state.wifiChannelStatistics.addBssidToSelectedList(six.bssid.data());
    show();
    EXPECT_THAT(readRows(),
                ElementsAre("Optimization list", StartsWith("Press EDIT"), "2.4 GHz", "Lab|-60 dBm|6|72%|C"));
    EXPECT_NE(findButton("GRADE-"), nullptr);

    for (const auto& [band, title] : {std::pair(BAND_5GHZ, "5 GHz"), {BAND_SUB1GHZ, "Access points"}}) {
        state.spectrumSettings.frequencyBand = band;
        reload();
        EXPECT_THAT(readRows(), ElementsAre("Optimization list", "Six|-60 dBm|36->44|--|--", title,
                                            "Five|-60 dBm|36|--|--"));
    }

    state.spectrumSettings.frequencyBand = BAND_2P4GHZ;
    state.misc.screenType = MiscellaneousSettingsAndInfo::SCREEN_0;
    // A fresh table is shown here, not a reload, and on this screen type it puts grade and
    // percentage into one column.
    show();
    EXPECT_EQ(readRows().back(), "Lab|-60 dBm|6|C(72%)");
    press("GRADE");
    EXPECT_EQ(state.spectrumSettings.utilizationSortCriteria, SpectrumSettings::SORT_GRADE_PERCENT);
    EXPECT_TRUE(state.misc.ssidUtilizationTableReloadRequested);
}

TEST_F(SSIDUtilizationTableLayerTest, InEditModeAConfirmedTapMovesARow) {
    // The percent sign must come through rows and alerts unchanged, so the name may not be used as
    // a format string.
    hear("100%s");
    show();
    const Color3B plain = getRowColor(3);
    click(cell(3));
    EXPECT_EQ(readAlert(), "");

    press(" EDIT ");
    EXPECT_GT(getRowColor(3).r, plain.r);
    EXPECT_EQ(getRowColor(2), Color3B::WHITE);
    EXPECT_THAT(readRows()[1], StartsWith("Select the access points"));
    // The hint and the band's heading are rows too, but a tap on them asks nothing even in edit
    // mode.
    click(cell(1));
    click(cell(2));
    EXPECT_EQ(readAlert(), "");

    click(cell(3));
    EXPECT_EQ(readAlert(), "Add access point|Add this access point to the optimization list?\n100%s");
    press("Cancel");
    EXPECT_THAT(readRows()[3], StartsWith("100%s"));
    click(cell(3));
    press("Add");
    // The row has moved from index 3 to 1, taking the hint's place, so Remove below has to click
    // row 1. With no optimized channel yet, a question mark stands after the arrow.
    EXPECT_THAT(readRows(), ElementsAre("Optimization list", "100%s|-60 dBm|6->?|--|--", "2.4 GHz",
                                        "No access points found"));
    click(cell(1));
    press("Remove");
    EXPECT_EQ(readRows()[3], "100%s|-60 dBm|6|--|--");

    press("DONE");
    EXPECT_FALSE(state.misc.ssidUtilizationTableEditMode);
    EXPECT_EQ(getRowColor(3), plain);
}

TEST_F(SSIDUtilizationTableLayerTest, TheTwentyFirstIsRefused) {
    const AccessPoint& lab = hear("Lab");
    // The twenty are on 5 GHz and stay out of the 2.4 GHz table, so Lab is still row 3.
    for (int i = 0; i < 20; ++i)
        state.wifiChannelStatistics.addBssidToSelectedList(hear("", Band5GHz).bssid.data());
    show();
    press(" EDIT ");
    click(cell(3));
    press("Add");
    EXPECT_THAT(readAlert(), HasSubstr("could not be added"));
    EXPECT_FALSE(state.wifiChannelStatistics.isSelected(lab.bssid.data()));
}

TEST_F(SSIDUtilizationTableLayerTest, EditModeEndsWithTheTableWhoseQuestionMayOutliveIt) {
    const AccessPoint& lab = hear("Lab");
    show();
    press(" EDIT ");
    click(cell(3));
    ASSERT_TRUE(state.misc.ssidUtilizationTableEditMode);
    table->removeFromParent();
    EXPECT_FALSE(state.misc.ssidUtilizationTableEditMode);
    settle();
    // The alert is still open after its table has gone, and its answer must take effect without
    // it.
    press("Add");
    EXPECT_TRUE(state.wifiChannelStatistics.isSelected(lab.bssid.data()));
}

TEST_F(SSIDUtilizationTableLayerTest, SaysGradingWhileSweepsAreMissing) {
    const struct {
        // Sweeps add up from case to case: after 99 the text still shows, and the single one added
        // in the fifth case ends it. The last case gets none for 5 GHz, so the text is back.
        int moreSweeps; // on 2.4 GHz
        SpectrumSettings::DisplayFrequencyBand band;
        bool scanning, shown;
    } cases[] = {{99, BAND_2P4GHZ, true, true},  {0, BAND_2P4GHZ, false, false}, {0, BAND_6GHZ, true, false},
                 {0, BAND_SUB1GHZ, true, false}, {1, BAND_2P4GHZ, true, false},  {0, BAND_5GHZ, true, true}};
    show();
    for (const auto& [moreSweeps, band, scanning, shown] : cases) {
        addSweeps(moreSweeps);
        state.spectrumSettings.frequencyBand = band;
        state.spectrumSettings.enableSSID = scanning;
        reload();
        EXPECT_EQ(readLabels(table).find("Grading...") != std::string::npos, shown) << band << scanning;
    }
}

} // namespace
