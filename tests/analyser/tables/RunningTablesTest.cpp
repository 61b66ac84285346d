/*
 * Drives the table panels within the running program, where background threads fill and grade the
 * rows. Whatever depends on those threads is awaited through waitUntil instead of being checked
 * after a fixed number of frames. Each test opens a panel through the scene and works it by
 * touches or button titles; close then takes it down and confirms that it is gone.
 */
#include "analyser/tables/SSIDTableLayer.h"
#include "analyser/tables/SSIDTableViewCell.h"
#include "analyser/tables/SSIDUtilizationTableLayer.h"
#include "engine/ui/table/TableView.h"
#include "tests/support/HurriedDemo.h"
#include "tests/support/MenuTest.h"

namespace {

using namespace engine;

/// The tables in the whole program, while its threads load and grade the demo's access points.
struct RunningTablesTest : MenuTest {
    extension::TableView* view() { return program->find<extension::TableView>(); }
    // Yields null for a row without a cell at the moment, because it is not loaded or is scrolled
    // out of view. Check a row with waitForRow before using its cell.
    SSIDTableViewCell* cell(int row) { return static_cast<SSIDTableViewCell*>(view()->cellAtIndex(row)); }

    [[nodiscard]] bool waitForRow(int row) {
        return program->waitUntil([&] { return cell(row) != nullptr; });
    }
    void close() {
        // The closing button has no title, so it is looked up by the empty one, and only within
        // the panel.
        touches::click(program->findButton("", program->find<AccessPointPanel>()));
        program->frame();
        EXPECT_EQ(program->find<AccessPointPanel>(), nullptr);
    }
};

TEST_F(RunningTablesTest, SortsScrollsAndFillsAgainAfterClearing) {
    hurryScans(state);
    program->scene().showSSIDTable();
    ASSERT_TRUE(waitForRow(12));
    ASSERT_TRUE(program->press("CH."));
    std::vector<int> channels;
    // Row 0 is the title of the band and has no channel, so reading starts at row 1.
    for (int row = 1; row < 8; ++row)
        channels.push_back(std::stoi(cell(row)->getChannelLabel()->getString()));
    EXPECT_TRUE(std::ranges::is_sorted(channels));

    // The drag covers 100 points, so the list must first exceed the view by more than that;
    // otherwise row 0 could not leave.
    ASSERT_TRUE(program->waitUntil([&] { return view()->minContainerOffset().y < -150; }));
    touches::drag({300, 200}, {300, 300});
    EXPECT_EQ(cell(0), nullptr);
    program->pass();

    ASSERT_TRUE(program->press("CLEAR"));
    // Clearing empties the list while the scans go on, so the rows have to come back by
    // themselves.
    ASSERT_TRUE(waitForRow(12));
    close();
    EXPECT_FALSE(state.misc.ssidTableShown);
}

TEST_F(RunningTablesTest, ClosingRestartsAnAccessoryThatHasOnlyScanned) {
    constexpr std::uint8_t SCANS_OR_SWEEPS = 10;
    ASSERT_TRUE(program->plugIn(SCANS_OR_SWEEPS));
    // Set before the table opens, so that it already applies to the scanning that the table
    // starts.
    state.spectrumSettings.ssidRefreshRate = 0;
    program->scene().showSSIDTable();
    program->frame();
    // Counted while the table is still open, so that only packets sent after closing satisfy the
    // wait.
    const std::size_t before = getSettingsPackets().size();
    close();
    EXPECT_TRUE(program->waitUntil([&] { return getSettingsPackets().size() > before; }));
}

TEST_F(RunningTablesTest, AClickOnTheHeadReachesNothingBelow) {
    constexpr std::uint8_t ZOOMS = 12;
    ASSERT_TRUE(program->plugIn(ZOOMS));
    program->scene().showSSIDUtilizationTable();
    program->frame();
    touches::click(Vec2(300, 615)); // below lies the plate of a channel
    program->pass();
    // The accessory can zoom, so a click that fell through to the plate would have switched the
    // zoom on.
    EXPECT_FALSE(state.getChannelZoom().channelZoomActive);
}

TEST_F(RunningTablesTest, AChosenAccessPointGetsAChannel) {
    // Grading must be under way first, since the channel awaited at the end comes from it.
    ASSERT_TRUE(hurryToGrading(*program));
    program->scene().showSSIDUtilizationTable();
    ASSERT_TRUE(waitForRow(12));
    ASSERT_TRUE(program->press(" EDIT "));
    touches::click(cell(5));
    settle();
    press("Add");
    // The added access point moves to row 1 and has no advice yet, which the question mark shows.
    // Only after DONE does a channel replace it.
    EXPECT_THAT(cell(1)->getChannelLabel()->getString(), testing::EndsWith("->?"));

    ASSERT_TRUE(program->press("DONE"));
    EXPECT_TRUE(program->waitUntil([&] { return !cell(1)->getChannelLabel()->getString().ends_with('?'); }));
    close();
    EXPECT_FALSE(state.misc.ssidUtilizationTableShown);
}

} // namespace
