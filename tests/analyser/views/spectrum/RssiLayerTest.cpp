/*
 * Sends made-up sweeps through the signal feed into the shared state, lets the layer draw them in
 * a window and compares pixels and cursor values with positions computed from bin and level. A
 * test connects a band first, as that sets the axis and builds the layer, then sends sweeps and
 * runs a frame. Traces, heat map and peaks come from the state, so they have to survive a layer
 * that is taken away and built anew.
 */
#include "analyser/views/spectrum/RssiLayer.h"

#include "engine/scene/LayerColor.h"
#include "tests/support/PlotWindow.h"
#include "tests/support/SignalFeed.h"

#include <gtest/gtest.h>

namespace {

using namespace engine;
using Settings = SpectrumSettings;

constexpr Rect WINDOW(0, 0, 1200, 400);
constexpr Rect PLOT(20, 30, 1150, 320);
constexpr float STRONG = -40; // dBm

class RssiLayerTest : public testing::Test {
protected:
    /// The axis runs from -100 to -20 dBm, with 4 points a dB.
    void connect(SignalFeed::Band band, std::uint8_t product = 0) {
        // Product 0 stands for no choice and leaves the product to the feed.
        product ? feed.connect(band, product) : feed.connect(band);
        state.misc.rssiLimitHigh = -20;
        settings.peakCounts = {};
        layOut();
    }
    // Replaces the layer by a new one that knows nothing of the old, so whatever it shows
    // afterwards was restored from the state.
    void layOut() {
        if (layer)
            layer->removeFromParent();
        layer = window.add<RssiLayer>(PLOT);
        layer->selectBand(settings.frequencyBand);
    }
    void show(Settings::DisplayWaveType type) {
        settings.displayWaveTypes[0] = type;
        window.frame();
    }
    void send(int sweeps, const std::map<std::size_t, float>& levels) {
        for (int i = 0; i < sweeps; ++i)
            feed.sweep(levels);
        feed.load();
    }

    Vec2 getPoint(std::size_t bin, float level) const {
        // There is one step fewer than there are bins, which puts the first and the last bin on
        // the edges of the plot. The 80 dB of the axis fill its 320 points.
        return PLOT.origin + Vec2(PLOT.size.width * bin / (feed.getBinCount() - 1), (level + 100) * 4);
    }
    /// The middle of the top of all that rises out of the noise.
    Vec2 findCrest() const {
        const float top = window.findDrawn(WINDOW).getMaxY();
        // Looks at the top 8 points alone, so that the noise, which spans the whole width, does
        // not pull the middle away from the signal.
        return {window.findDrawn({0, top - 8, WINDOW.size.width, 8}).getMidX(), top};
    }

    SignalFeed feed;
    AppState& state = feed.state;
    Settings& settings = state.spectrumSettings;
    PlotWindow window{1200, 400};
    RssiLayer* layer = nullptr;
};

TEST_F(RssiLayerTest, ShowsABinAtTheSamePlaceInTraceHeatMapAndCursorInEveryBand) {
    for (const SignalFeed::Band band : SignalFeed::BANDS) {
        SCOPED_TRACE(band);
        connect(band);
        // A bin well off the centre shows a mirrored or shifted axis, which a central one could
        // hide.
        const std::size_t bin = feed.getBinCount() * 7 / 8;
        const Vec2 expected = getPoint(bin, STRONG);
        state.cursorsDisplay.cursorsActive = true;
        // The small addition keeps rounding from putting the cursor just left of the bin, on the
        // one before it.
        state.cursorsDisplay.cursorPositions[1] = (expected.x + 0.001f - PLOT.origin.x) / PLOT.size.width;
        send(20, {{bin, STRONG}});

        show(Settings::WAVE_RAW);
        EXPECT_NEAR(findCrest().x, expected.x, 1);
        EXPECT_NEAR(findCrest().y, expected.y, 1);
        show(Settings::WAVE_HEAT_MAP);
        EXPECT_NEAR(findCrest().x, expected.x, 1);
        EXPECT_NEAR(findCrest().y, expected.y + 2, 1); // it fades out over a level step

        const CursorMeasuredValues& values = state.cursorMeasuredValues;
        EXPECT_EQ(values.cursorSampleIndex[1], bin);
        EXPECT_EQ(values.cursorSampleCount, feed.getBinCount());
        EXPECT_NEAR(values.cursorValue[0][1], STRONG, 0.1f);
        EXPECT_NEAR(values.cursorScreenY[0][1], expected.y - PLOT.origin.y, 0.5f);
        EXPECT_EQ(values.cursorValue[0][0], SignalFeed::NOISE);
        state.clearAllData(false);
        window.frame();
        // The values are a reference into the state, so this reads what the frame after the
        // clearing has written.
        EXPECT_TRUE(std::isnan(values.cursorValue[0][1])) << "there is no trace";
    }
}

TEST_F(RssiLayerTest, ShowsTheDensityOfTheHeatMapButForTheFirstGeneration) {
    for (const std::uint8_t product : {12, 2}) {
        connect(Settings::BAND_2P4GHZ, product);
        // Two neighbouring bins carry the same level, so the points just right of bin 50 lie
        // between equal values.
        send(20, {{50, STRONG}, {51, STRONG}});
        show(Settings::WAVE_HEAT_MAP);
        // No sweep ended at -70, so the pixel shows the fill alone, at 85 of 255. At the level of
        // the signal the density makes it brighter, except for product 2.
        EXPECT_EQ(window.pixel(getPoint(50, -70) + Vec2(2, 0)), Color3B(85, 0, 0));
        EXPECT_EQ(window.pixel(getPoint(50, STRONG) + Vec2(2, 0)).r > 200, product != 2);
    }
}

TEST_F(RssiLayerTest, KeepsItsPictureWithoutNewData) {
    connect(Settings::BAND_5GHZ);
    settings.displayWaveTypes[1] = Settings::WAVE_MAX_HOLD;
    // The level falls by 1 dB with each sweep, so the held maximum and the heat map hold more than
    // the last sweep could restore.
    for (int i = 0; i < 10; ++i)
        send(1, {{100, STRONG - i}});
    window.frame();
    const std::vector<Color4B> picture = window.pixels();

    layOut();
    window.frame();
    EXPECT_TRUE(window.pixels() == picture) << "after a change of mode";

    state.spectrum5GHz.markChanged();
    layOut();
    window.frame();
    EXPECT_TRUE(window.pixels() == picture) << "after a resize";

    settings.spectrumColorMap = Settings::COLOR_GREEN;
    // No sweep arrives after the change of colours, so the heat map has to be told to paint again.
    state.spectrum5GHz.heatMap.requestRedraw();
    window.frame();
    EXPECT_GT(window.pixel(getPoint(300, -98)).g, 0);

    // The axis now spans 160 dB, or 2 points a dB, and the held maximum of -40 moves to 120 points
    // above the bottom.
    state.misc.rssiLimitHigh = 60;
    window.frame();
    EXPECT_NEAR(findCrest().y, PLOT.origin.y + 120, 2);

    state.clearSpectrumData(true);
    window.frame();
    EXPECT_TRUE(window.isBlack(WINDOW));
}

TEST_F(RssiLayerTest, MarksPeaksAndStaysInsideItsPlot) {
    connect(Settings::BAND_2P4GHZ);
    window.scene->addChild(LayerColor::create(Color4B::RED, 10, 10), 1);
    // Two of the three signals get a peak mark; the weakest, at bin 150, is left with its dot of 2
    // points.
    settings.peakCounts[0] = 2;
    state.commonSettings.showDots = true;
    // The level of 0 lies above the top of the axis at -20, so the mark at bin 50 has to stay
    // below the edge.
    send(1, {{50, 0}, {100, STRONG}, {150, -50}});
    show(Settings::WAVE_RAW);
    const auto findAround = [&](std::size_t bin) {
        // The search starts at y 100, above the noise, and takes in 20 points on either side of
        // the bin.
        return window.findDrawn({std::floor(getPoint(bin, 0).x) - 20, 100, 40, 300});
    };
    EXPECT_NEAR(findAround(50).getMaxY(), PLOT.getMaxY(), 2);
    EXPECT_NEAR(findAround(100).getMidX(), getPoint(100, 0).x, 1);
    EXPECT_NEAR(findAround(100).getMinY(), getPoint(100, STRONG).y, 1);
    EXPECT_GT(findAround(100).size.height, 8);
    EXPECT_EQ(findAround(150).size.height, 2); // a bare dot

    state.commonSettings.showDots = false;
    settings.displayWaveTypes[1] = Settings::WAVE_HEAT_MAP;
    window.frame();
    EXPECT_EQ(window.findDrawn(WINDOW).getMaxY(), PLOT.getMaxY());
    EXPECT_EQ(window.findDrawn(WINDOW).getMaxX(), PLOT.getMaxX());
    EXPECT_EQ(window.pixel(5, 5), Color3B::RED);
}

TEST_F(RssiLayerTest, DrawsNothingOnAnAxisThatMakesNoSense) {
    connect(Settings::BAND_2P4GHZ);
    settings.displayWaveTypes[1] = Settings::WAVE_RAW;
    settings.peakCounts[0] = 200;
    send(1, {{50, STRONG}});
    // The bottom is -100, so these tops give an axis of no height, none that can be computed, an
    // endless one and one upside down. Trace, heat map and peaks all have to stay away.
    for (const float top : {-100.0f, NAN, INFINITY, -200.0f}) {
        state.misc.rssiLimitHigh = top;
        window.frame();
        EXPECT_TRUE(window.isBlack(WINDOW)) << top;
    }
}

} // namespace
