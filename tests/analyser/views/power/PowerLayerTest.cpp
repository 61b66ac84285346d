/*
 * Puts sweeps into the shared power history, runs frames and then checks the pixels of the traces
 * and the values that the cursors read. The layer takes in new data, ages it, drops what has faded
 * and measures during a frame, so a test runs one before it looks. The reference trace is a copy
 * of the live history, taken with the time scale of that moment, and is drawn in red against the
 * green of the live one.
 */
#include "analyser/views/power/PowerLayer.h"

#include "engine/scene/LayerColor.h"
#include "tests/analyser/views/power/PowerPlot.h"

using namespace engine;

namespace {

class PowerLayerTest : public PowerPlotTest {
protected:
    static std::vector<float> flat(float level, std::size_t samples = 240) {
        return std::vector<float>(samples, level);
    }
    /// From -40 dBm at the left edge to 0 at the right.
    static std::vector<float> ramp() {
        // With 401 samples the steps are 0.1 dB and the sweep is just too long to be smoothed, so
        // the level at a fraction f of the width is -40 + 40 f.
        std::vector<float> levels(401);
        for (std::size_t i = 0; i < levels.size(); ++i)
            levels[i] = -40 + static_cast<float>(i) / 10;
        return levels;
    }

    // The time passes in the frame that first shows the sweep: it ages the older sweeps, but not
    // yet the new one.
    void addSweep(const std::vector<float>& sweep, float dt = 0) {
        state.powerHistory.addData(sweep);
        frame(dt);
    }
    // Clears the live history after the copy, so that what is drawn next comes from the reference
    // alone until another sweep is added.
    void grabReference() {
        state.referencePowerHistory.copyFromPowerHistory(
            state.powerHistory, state.powerSettings.timeScaleIndex, 0, info.powerPointsPerSweep);
        state.referenceChannel.active = true;
        state.powerHistory.clear();
    }
    float cursorLevel(int cursor) const { return state.cursorMeasuredValues.cursorValue[0][cursor]; }

    PowerLayer* layer = add<PowerLayer>(plot);
};

TEST_F(PowerLayerTest, APulseInPacketsShowsAtItsTimeAndLevelAndTheCursorsReadIt) {
    state.cursorsDisplay.cursorsActive = true;
    state.powerChannel.position = 20;
    // The channel position lifts the trace by 20 points, and 400 points span 63.75 dB from -60 up:
    // -10 dBm stands at 20 + 50 * 400 / 63.75, about 333.7.
    const auto heightOf = [](float level) { return 20 + (level + 60) * 400 / 63.75f; };
    // Smoothing puts three vertices between neighbouring samples, so 240 samples give 239 * 4 + 1
    // = 957. The 1000 samples of the other product are too many for that and stay as they are.
    for (const auto& [product, samples, vertices] : {std::tuple(2, 240u, 957), {6, 1000u, 1000}}) {
        SCOPED_TRACE(product);
        connect(SpectrumSettings::BAND_2P4GHZ, static_cast<std::uint8_t>(product));
        // The integer division gives 1 in the second fifth of the sweep, so the pulse lasts from
        // 0.2 to 0.4 of the width. The points probed below lie close to both sides of its edges.
        power([samples = samples](std::size_t sample) { return sample * 5 / samples == 1 ? -10 : -30; });
        frame();
        for (const auto& [fraction, level] :
             {std::pair(0.18f, -30), {0.22f, -10}, {0.38f, -10}, {0.42f, -30}}) {
            const Rect drawn = find({std::round(at(fraction, 0).x), 0, 1, HEIGHT}, Color3B::GREEN);
            EXPECT_NEAR(drawn.getMidY(), plot.origin.y + heightOf(level), 1) << fraction;
        }
        const CursorMeasuredValues& values = state.cursorMeasuredValues;
        EXPECT_NEAR(cursorLevel(0), -10, 0.01);
        EXPECT_NEAR(cursorLevel(1), -30, 0.01);
        EXPECT_NEAR(values.cursorScreenY[0][0], heightOf(-10), 0.1);
        EXPECT_EQ(values.cursorSampleCount, vertices);
        // The first cursor stands at a quarter of the width: index 239 of 957 vertices, or 249 of
        // 1000, rounded down.
        EXPECT_EQ(values.cursorSampleIndex[0], (vertices - 1) / 4);
    }
}

TEST_F(PowerLayerTest, FadingSweepsAndTheReferenceAreEachDrawnInLinesAndInDots) {
    addSweep(flat(-5));
    grabReference();
    addSweep(flat(-35));
    addSweep(flat(-25), 0.5f); // a quarter of the persistence
    addSweep(flat(-15), 0.5f);
    for (const bool dots : {false, true}) {
        state.commonSettings.showDots = dots;
        frame();
        EXPECT_EQ(brightestAt(at(0.5f, -5)), Color3B::RED);
        EXPECT_EQ(brightestAt(at(0.5f, -15)), Color3B::GREEN);
        // When -15 appears, -25 has aged by 0.5 s and -35 by 1 s, which leaves three quarters and
        // half of 255.
        for (const auto& [level, green] : {std::pair(-25, 191), {-35, 128}}) {
            EXPECT_GE(brightestAt(at(0.5f, level)).g, green - 2);
            if (!dots) { // dots overlap
                EXPECT_LE(brightestAt(at(0.5f, level)).g, green + 2);
            }
        }
    }

    state.powerHistory.clear();
    // Two samples are smoothed into five vertices, which puts dots at 0, 0.25, 0.5, 0.75 and 1 of
    // the width. A line would also cover 0.3.
    addSweep({-20, -20});
    EXPECT_EQ(brightestAt(at(0.25f, -20)), Color3B::GREEN);
    EXPECT_EQ(brightestAt(at(0.3f, -20)), Color3B::BLACK) << "between two dots";
    EXPECT_EQ(brightestAt(at(0.5f, -35)), Color3B::BLACK) << "cleared";
}

TEST_F(PowerLayerTest, TheCursorsMeasureATraceThatIsOnShow) {
    state.cursorsDisplay.cursorsActive = true;
    addSweep(flat(-5));
    grabReference();
    addSweep(flat(-25));
    // Index 1 selects the reference. Once that is switched off, the cursors fall back to the live
    // trace, and without any trace they read NAN.
    state.powerSettings.selectedChannelIndex = 1;
    frame();
    EXPECT_NEAR(cursorLevel(0), -5, 0.01);
    state.referenceChannel.active = false;
    frame();
    EXPECT_NEAR(cursorLevel(0), -25, 0.01);
    state.powerHistory.clear();
    frame();
    EXPECT_TRUE(std::isnan(cursorLevel(0)));
}

TEST_F(PowerLayerTest, OnlyTheNewestSweepOutlastsThePersistence) {
    state.powerSettings.persistence = 0; // less than the 0.6 s that a sweep takes
    // The first sweep has a single sample, too few to draw, but it takes its place in the history
    // and has to expire like the others.
    for (const std::vector<float>& sweep : {flat(-5, 1), flat(-30), flat(-20)})
        addSweep(sweep);
    frame(0.59f);
    // This brings the age to 0.61 s, yet the old sweeps are still counted; they go in the frame
    // after the one that passes the limit.
    frame(0.02f);
    EXPECT_EQ(state.powerHistory.history.size(), 3);
    frame();
    ASSERT_EQ(state.powerHistory.history.size(), 1);
    EXPECT_EQ(state.powerHistory.history[0], flat(-20));
    EXPECT_EQ(state.powerHistory.processedHistory.size(), 1);
    frame(1);
    EXPECT_EQ(brightestAt(at(0.5f, -20)), Color3B::GREEN);
    EXPECT_EQ(brightestAt(at(0.5f, -30)), Color3B::BLACK);
}

TEST_F(PowerLayerTest, KeepsInStepWithAHistoryThatOverflowed) {
    addSweep(flat(-30));
    // No frame runs in between, so the layer never sees the history at its limit. It has to notice
    // that the sweep it has already drawn was pushed out, or -30 would stay on show.
    for (std::size_t i = 0; i < PowerHistory<float>::MAX_SWEEPS; ++i)
        state.powerHistory.addData({-20, -20});
    addSweep(flat(-10));
    EXPECT_EQ(brightestAt(at(0.5f, -30)), Color3B::BLACK);
    EXPECT_EQ(brightestAt(at(0.5f, -10)), Color3B::GREEN);
}

TEST_F(PowerLayerTest, ARollingRecordComesInFromTheRight) {
    state.powerSettings.timeScaleIndex = SCALE_ROLLING;
    state.cursorsDisplay.cursorsActive = true;
    // Sixty samples on an axis of 240 end at the right edge and begin at 180 / 239, about 0.753 of
    // the width, between the two points probed.
    state.powerHistory.addRollingData(flat(-30, 60));
    frame();
    EXPECT_EQ(brightestAt(at(0.74f, -30)), Color3B::BLACK);
    EXPECT_EQ(brightestAt(at(0.76f, -30)), Color3B::GREEN);

    state.powerHistory.addRollingData(flat(-10, 60));
    // The record now holds 120 samples and begins near 0.502. A cursor at 0.1 has no sample below
    // it and reads the oldest one.
    state.cursorsDisplay.cursorPositions = {0.1f, 1};
    frame();
    EXPECT_EQ(brightestAt(at(0.6f, -30)), Color3B::GREEN);
    EXPECT_EQ(brightestAt(at(0.9f, -10)), Color3B::GREEN);
    EXPECT_EQ(cursorLevel(0), -30) << "left of the record";
    EXPECT_EQ(cursorLevel(1), -10);

    grabReference();
    frame();
    EXPECT_EQ(brightestAt(at(0.6f, -30)), Color3B::RED);
    // Fewer than two points across leave no spacing between samples, so nothing is drawn.
    for (const std::uint32_t stored : {0u, 1u}) {
        state.referencePowerHistory.maxRollPointsNeeded = stored;
        frame();
        EXPECT_TRUE(isBlack({0, 0, WIDTH, HEIGHT}));
    }
    // So many points across squeeze the whole record against the right edge, far from the point at
    // 0.6.
    state.referencePowerHistory.maxRollPointsNeeded = 0xFFFFFFFF;
    frame();
    EXPECT_EQ(brightestAt(at(0.6f, -30)), Color3B::BLACK);
}

TEST_F(PowerLayerTest, HeldDataFollowsTheScaleAndDelayBeingChosen) {
    state.cursorsDisplay.cursorsActive = true;
    state.cursorsDisplay.cursorPositions = {0.45f, 0.575f};
    state.misc.powerViewFrozen = true;
    state.misc.frozenTimeScaleIndex = SCALE_1MS;
    // The held sweep covers 10 ms and the preview 20 ms, so the ramp shrinks to half the width.
    // The delay of 1 ms moves its middle from 0.5 to 0.45, so it reaches from 0.2 to 0.7, and
    // 0.575 is three quarters up the ramp, at -10 dBm.
    state.misc.previewTimeScaleIndex = SCALE_2MS;
    state.misc.previewTriggerDelay = 0.001f;
    addSweep(ramp());
    EXPECT_EQ(brightestAt(at(0.45f, -20)), Color3B::GREEN);
    EXPECT_EQ(brightestAt(at(0.575f, -10)), Color3B::GREEN);
    EXPECT_NEAR(cursorLevel(0), -20, 0.01);
    EXPECT_NEAR(cursorLevel(1), -10, 0.01);
}

TEST_F(PowerLayerTest, TheReferenceIsStretchedToTheTimeScaleAtAnyWidth) {
    state.powerSettings.timeScaleIndex = SCALE_2MS;
    // The reference is recorded at another width than it is shown at, which would reveal x
    // positions that were kept in points.
    layer->setContentSize({300, 400});
    addSweep(ramp());
    grabReference();
    layer->setContentSize(plot.size);
    // Going from 2 ms to 1 ms doubles the ramp about its middle: the quarter of the plot now shows
    // 0.375 of the record, which is -25 dBm, and the cursor at three quarters shows 0.625, which
    // is -15.
    state.powerSettings.timeScaleIndex = SCALE_1MS;
    state.powerSettings.selectedChannelIndex = 1;
    state.cursorsDisplay.cursorsActive = true;
    addSweep(flat(-1));
    EXPECT_EQ(brightestAt(at(0.25f, -25)), Color3B::RED);
    EXPECT_NEAR(cursorLevel(0), -25, 0.01);
    EXPECT_NEAR(cursorLevel(1), -15, 0.01);

    // With equal scales nothing is stretched, so the quarter reads -30 again.
    state.referencePowerHistory.timeScaleIndex = 500; // both count as the last scale
    state.powerSettings.timeScaleIndex = 900;
    frame();
    EXPECT_NEAR(cursorLevel(0), -30, 0.01);
}

TEST_F(PowerLayerTest, DrawsNothingOutsideThePlotNorWithoutALevelRange) {
    LayerColor* bar = LayerColor::create(Color4B::BLUE, WIDTH, 50);
    // The bar lies outside the plot and has to stay visible, which shows that the clipping ends
    // with the layer's own drawing.
    scene->addChild(bar);
    addSweep(flat(5));
    EXPECT_EQ(brightestAt(at(0.5f, 5)), Color3B::BLACK);
    EXPECT_EQ(brightestAt({10, 10}), Color3B::BLUE);
    bar->removeFromParent();

    state.cursorsDisplay.cursorsActive = true;
    // A top that is NAN, equal to the bottom or infinite gives no usable number of points to the
    // dB.
    for (const float top : {NAN, -40.0f, INFINITY}) {
        info.powerMaxLevel = top;
        state.setAccessoryInfo(info);
        addSweep(flat(-40));
        EXPECT_TRUE(isBlack({0, 0, WIDTH, HEIGHT})) << top;
        EXPECT_TRUE(std::isnan(cursorLevel(0)));
    }
}

} // namespace
