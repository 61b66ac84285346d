/*
 * Drags a finger across a 400 by 400 layer and checks which cursors follow, then looks at how they
 * are drawn. Positions are fractions of the plot, so a drag of 40 points changes one by 0.1. The
 * layer works on the cursor state in the feed, which the tests set and read directly.
 */
#include "analyser/views/plot/CursorsLayer.h"

#include "tests/support/PlotWindow.h"
#include "tests/support/SignalFeed.h"
#include "tests/support/Touches.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using namespace engine;

auto areAt(float first, float second) {
    return testing::ElementsAre(testing::FloatNear(first, 0.001f), testing::FloatNear(second, 0.001f));
}

/// The cursors cross at 100 and 300 in both directions.
class CursorsLayerTest : public testing::Test {
protected:
    // Switches on only the vertical pair; the horizontal one stays off.
    CursorsLayerTest() { cursors.cursorsActive = true; }

    SignalFeed feed;
    CursorsDisplay& cursors = feed.state.cursorsDisplay;
    PlotWindow window{400, 400};
    CursorsLayer* layer = window.add<CursorsLayer>({0, 0, 400, 400});
};

TEST_F(CursorsLayerTest, DragsTheNearestCursorUpToTheEdge) {
    // The touch starts 2 points beside the cursor, and the cursor moves by the distance dragged,
    // 0.75 + 0.1. Jumping to the finger would give 0.855, outside the tolerance.
    touches::drag({302, 200}, {342, 250});
    EXPECT_EQ(cursors.selectedCursor, 1);
    EXPECT_THAT(cursors.cursorPositions, areAt(0.25f, 0.85f));
    EXPECT_THAT(cursors.horizontalCursorPositions, areAt(0.25f, 0.75f));

    touches::drag({100, 200}, {-50, 200});
    EXPECT_THAT(cursors.cursorPositions, areAt(0, 0.85f));

    // When tracking, both cursors move together and keep their distance. The drag asks for 0.5,
    // but the second can only go from 0.85 to 1, so the first moves by 0.15 as well.
    cursors.cursorsTracking = 1;
    touches::drag({0, 200}, {200, 200});
    EXPECT_THAT(cursors.cursorPositions, areAt(0.15f, 1));
}

TEST_F(CursorsLayerTest, LeavesTouchesThatAreNotItsOwn) {
    // The middle is 100 points from either cursor, too far to pick one up.
    touches::drag({200, 200}, {240, 200});
    touches::drag({200, 100}, {200, 140}); // the horizontal pair is off
    feed.state.misc.touchOwnedByView = true;
    touches::drag({100, 200}, {140, 200});
    // The cursor is in reach, so it was the other owner of the touch that kept it still.
    EXPECT_TRUE(layer->isNearbyCursor({100, 200}));
    feed.state.misc.touchOwnedByView = false;
    cursors.cursorsActive = false;
    touches::drag({100, 200}, {140, 200});
    EXPECT_FALSE(layer->isNearbyCursor({100, 200}));

    EXPECT_THAT(cursors.cursorPositions, areAt(0.25f, 0.75f));
    EXPECT_THAT(cursors.horizontalCursorPositions, areAt(0.25f, 0.75f));
    window.frame();
    EXPECT_TRUE(window.isBlack({0, 0, 400, 400}));
}

TEST_F(CursorsLayerTest, MovesOnlyTheSelectedCursorWhereTwoOfAWaterfallCross) {
    layer->setWaterfallMode(true);
    // Vertical cursor 1 and waterfall cursor 0 cross here. The selected one is 0, so only the
    // waterfall cursor moves, although the drag goes in both directions.
    touches::drag({300, 100}, {340, 140});
    EXPECT_EQ(cursors.selectedCursor, 0);
    EXPECT_THAT(cursors.cursorPositions, areAt(0.25f, 0.75f));
    EXPECT_THAT(cursors.waterfallCursorPositions, areAt(0.35f, 0.75f));

    // Both cursors crossing here have index 1, so they are moved together, each along its own
    // direction.
    touches::drag({300, 300}, {340, 340});
    EXPECT_THAT(cursors.cursorPositions, areAt(0.25f, 0.85f));
    EXPECT_THAT(cursors.waterfallCursorPositions, areAt(0.35f, 0.85f));
}

TEST_F(CursorsLayerTest, DrawsTheSelectedCursorSolidAndATickForEachTrace) {
    // Half a point more centres each line on a column of pixels, so that reading columns 100 and
    // 300 is exact.
    cursors.cursorPositions = {100.5f / 400, 300.5f / 400};
    cursors.selectedCursor = 1;
    feed.state.spectrumSettings.displayWaveTypes[1] = SpectrumSettings::WAVE_MAX_HOLD;
    feed.state.cursorMeasuredValues.cursorScreenY[3][0] = 58.5f;
    window.frame();
    EXPECT_EQ(window.pixel(300, 208), AppState::CURSORS_SPECTRUM_COLOR);
    EXPECT_EQ(window.pixel(100, 203), AppState::CURSORS_SPECTRUM_COLOR);
    // Coloured at 203 but black at 208: the cursor that is not selected is dashed, while the other
    // one is solid at the same height.
    EXPECT_EQ(window.pixel(100, 208), Color3B::BLACK);
    const Rect tick = window.find({0, 10, 400, 390}, Color3B::GREEN);
    EXPECT_NEAR(tick.getMidX(), 100.5f, 1);
    EXPECT_EQ(tick.getMinY(), 58);

    layer->setWaterfallMode(true);
    window.frame();
    EXPECT_EQ(window.find({0, 0, 400, 400}, Color3B::GREEN).size.width, 0);
    // The strip ends at 90, left of both vertical cursors, so nothing but the horizontal line can
    // be found in it.
    EXPECT_NEAR(window.find({0, 200, 90, 200}, AppState::CURSORS_WATERFALL_HORZ_COLOR).getMidY(), 300, 1);
}

} // namespace
