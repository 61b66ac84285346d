/*
 * Feeds simulated sweeps through the loader into a waterfall layer and judges the pixels it draws
 * and the cursor peaks it measures. A test connects a band first, which also creates the layer,
 * then adds sweeps, and a pass loads them, asks for a redraw and draws a frame. All of them work
 * on the one application state inside the feed. Several tests compare whole pictures, since a
 * picture grown step by step must equal one drawn at once.
 */
#include "analyser/views/waterfall/WaterfallLayer.h"

#include "tests/support/PlotWindow.h"
#include "tests/support/SignalFeed.h"

#include <gtest/gtest.h>

namespace {

using namespace engine;
using Settings = SpectrumSettings;

/// Five minutes are 300 points, and a row lasts two seconds.
constexpr Rect WINDOW(0, 0, 1200, 360);
constexpr Rect PLOT(20, 30, 1152, 300);
constexpr std::int64_t SECOND = 1000;
constexpr float STRONG = -30; // dBm, above the high threshold

class WaterfallLayerTest : public testing::Test {
protected:
    void connect(SignalFeed::Band band) {
        feed.connect(band);
        layOut();
    }
    void layOut() {
        // The old layer goes first, so that the new one has to build its picture from the history
        // alone.
        if (layer)
            layer->removeFromParent();
        layer = window.add<WaterfallLayer>(PLOT);
        layer->selectBand(settings.frequencyBand);
    }
    void pass() {
        feed.load();
        state.requestWaterfallRedraw();
        window.frame();
    }
    float getX(std::size_t bin) const {
        // The half puts x in the middle of the bin rather than on its left edge.
        return PLOT.origin.x + (bin + 0.5f) * PLOT.size.width / feed.getBinCount();
    }
    // Valid at the default range, where a point is a second. The newest data is at the top.
    static float getY(float age) { return PLOT.getMaxY() - age; }

    /// But for the oldest row, which the loader has begun to prune.
    std::vector<Color4B> getPicture() const {
        // The pixels start with the top row, so this keeps 360 - 30 - 4 = 326 rows and drops the
        // margin below the plot with the lowest four points of it.
        const auto rows = static_cast<std::ptrdiff_t>(WINDOW.size.height - PLOT.origin.y) - 4;
        return {window.pixels().begin(), window.pixels().begin() + rows * 1200};
    }

    SignalFeed feed;
    AppState& state = feed.state;
    Settings& settings = state.spectrumSettings;
    PlotWindow window{1200, 360};
    WaterfallLayer* layer = nullptr;
};

TEST_F(WaterfallLayerTest, ShowsABurstAtItsFrequencyAndAgeInEveryBand) {
    for (const SignalFeed::Band band : SignalFeed::BANDS) {
        SCOPED_TRACE(band);
        connect(band);
        const std::size_t bin = feed.getBinCount() * 7 / 8;
        feed.sweepFor(8 * SECOND);
        feed.sweepFor(4 * SECOND, {{bin, STRONG}});
        // The burst is now between 58 and 62 seconds old, so its middle has the age 60.
        feed.sweepFor(58 * SECOND);
        pass();
        const Rect burst = window.findDrawn(WINDOW);
        EXPECT_NEAR(burst.getMidX(), getX(bin), 0.5f);
        EXPECT_NEAR(burst.getMidY(), getY(60), 0.5f);
        // Four seconds are 4 points, and the rounding to rows of two seconds may add 2 more.
        EXPECT_LE(burst.size.height, 6);
        EXPECT_GT(window.pixel({getX(bin), getY(60)}).r, 128);

        CursorsDisplay& cursors = state.cursorsDisplay;
        cursors.cursorsActive = true;
        cursors.cursorPositions[1] = (getX(bin) - PLOT.origin.x) / PLOT.size.width;
        // An age of 61 seconds lies inside the burst, between 58 and 62.
        cursors.waterfallCursorPositions[0] = 1 - 61.0f / 300;
        window.frame();
        const auto& peaks = state.cursorMeasuredValues.waterfallPeaks;
        EXPECT_EQ(peaks[0][0].index, bin);
        EXPECT_EQ(peaks[0][0].value, STRONG);
        EXPECT_EQ(peaks[1][0].index, -1);
        EXPECT_EQ(peaks[2][0].index, -1);
        // For a cursor on a bin the index counts sweeps back from the newest. All sweeps of the
        // burst are equally strong, and the newest of them, about 58 seconds old, comes first.
        EXPECT_NEAR(peaks[3][0].index * feed.getSweepPeriod(), 58 * SECOND, 2 * SECOND);
        EXPECT_EQ(peaks[3][0].value, STRONG);

        const Rect marked = window.findDrawn(WINDOW);
        EXPECT_NEAR(marked.getMidX(), getX(bin), 0.5f);
        EXPECT_NEAR(marked.getMaxY(), getY(58) + 12, 3);
        cursors.cursorsActive = false;
        window.frame();
        EXPECT_TRUE(window.findDrawn(WINDOW).equals(burst));
    }
}

TEST_F(WaterfallLayerTest, BridgesSlowSweepsButLeavesAGapForAPause) {
    connect(Settings::BAND_6GHZ);
    state.misc.displayTimeRange = 60 * SECOND; // a sweep in every fourth or fifth row
    feed.sweepFor(20 * SECOND, {{100, STRONG}});
    feed.wait(20 * SECOND);
    feed.sweepFor(10 * SECOND, {{100, STRONG}});
    pass();
    // A range of 60 seconds on 300 points gives 5 points a second.
    const auto isLit = [&](float age) { return window.pixel({getX(100), getY(age * 5)}).r > 0; };
    for (float age = 0; age < 60; age += 0.25f) {
        // The signal has the ages 0 to 10 and 30 to 50. Ages close to these borders are not
        // checked, because rows and bridging blur them.
        if ((age > 2 && age < 9) || (age > 31 && age < 49)) {
            EXPECT_TRUE(isLit(age)) << age;
        } else if ((age > 11 && age < 30) || age > 51) {
            EXPECT_FALSE(isLit(age)) << age;
        }
    }
}

TEST_F(WaterfallLayerTest, GrowsThePictureThatANewLayerMakes) {
    connect(Settings::BAND_5GHZ);
    state.misc.displayTimeRange = 60 * SECOND;
    for (std::size_t step = 0; step < 40; ++step) {
        // Steps of 0.1 and 2.9 seconds make some passes add to a row already drawn and others add
        // several rows. Together with the waits they last about 97 seconds, so the picture also
        // scrolls beyond its 60.
        feed.sweepFor(step % 3 == 0 ? 100 : 2900, {{step * 10, -80.0f + step}});
        feed.load();
        feed.sweep({{step * 10 + 5, STRONG}}); // in the millisecond of the last pass
        feed.wait(step % 10 == 0 ? 5 * SECOND : 0);
        pass();
    }
    const auto expectSameAsNew = [&](const char* when) {
        const std::vector<Color4B> grown = getPicture();
        // Without this, two empty pictures would pass as equal.
        EXPECT_FALSE(window.isBlack(PLOT)) << when;
        layOut();
        window.frame();
        EXPECT_TRUE(getPicture() == grown) << when;
    };
    expectSameAsNew("live");

    state.misc.displayEndTime = feed.now() - 30 * SECOND;
    state.requestWaterfallRedraw();
    window.frame();
    // The view has moved 30 seconds back, so the loader gets a turn between the two frames to
    // deliver what that view needs.
    feed.loader.processData();
    window.frame();
    expectSameAsNew("after a reload");

    settings.waterfallColorMap = Settings::COLOR_XRAY;
    // Rows already drawn must change too, not just those added later.
    settings.waterfallThresholdLow = -99;
    state.requestWaterfallRedraw();
    window.frame();
    expectSameAsNew("in other colours");
}

TEST_F(WaterfallLayerTest, KeepsItsRowsWhileTheStartOfTheDataSlides) {
    connect(Settings::BAND_2P4GHZ);
    state.misc.dataStartTime = feed.now() - 24 * 3600 * SECOND;
    for (std::size_t bin = 0; bin < 40; ++bin)
        feed.sweepFor(250, {{bin, STRONG}});
    pass();
    const std::vector<Color4B> picture = getPicture();
    // 700 ms are less than a row, so rows counted from the start of the data would now divide the
    // sweeps differently.
    state.misc.dataStartTime = state.misc.dataStartTime + 700;
    pass();
    EXPECT_TRUE(getPicture() == picture);
}

TEST_F(WaterfallLayerTest, DrawsOnlyUsableBinsAndOnlyInAWindowThatMakesSense) {
    connect(Settings::BAND_2P4GHZ);
    feed.sweepFor(10 * SECOND, {{245, STRONG}, {246, STRONG}});
    pass();
    // If bin 246 were drawn as well, the middle would move half a bin to the right.
    EXPECT_NEAR(window.findDrawn(WINDOW).getMidX(), getX(245), 0.5f);

    state.cursorsDisplay.cursorsActive = true;
    // The data now starts an hour after the present, which leaves no time to show. Active cursors
    // must not draw anything either.
    state.misc.dataStartTime = feed.now() + 3600 * SECOND;
    state.requestWaterfallRedraw();
    window.frame();
    EXPECT_TRUE(window.isBlack(WINDOW));

    layer->setContentSize({0, 0});
    pass();
    EXPECT_TRUE(window.isBlack(WINDOW));
}

} // namespace
