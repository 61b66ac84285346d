/*
 * Drags markers, labels and fingers over the power view and checks both what is drawn and what
 * lands in the shared state. One fixture holds just the plot with its cursor and touch layers; the
 * other starts the running program, where restarts of the measurement can be counted. A trigger
 * drag shows its value while it lasts and writes the setting at release, and a cancelled one
 * writes nothing. The time scale, in contrast, changes during a pinch, and the restart waits for
 * the last finger.
 */
#include "analyser/views/power/PowerUIAndTouchLayer.h"

#include "analyser/scene/ScalingPopoverLayer.h"
#include "analyser/views/plot/CursorsLayer.h"
#include "tests/analyser/views/power/PowerPlot.h"
#include "tests/support/MenuTest.h"
#include "tests/support/PressKey.h"
#include "tests/support/Touches.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

class PowerUIAndTouchLayerTest : public PowerPlotTest {
protected:
    // Both layers lie on the same plot, so a press can concern either of them. The empty
    // measurement slots keep texts out of the pictures until a test fills them.
    PowerUIAndTouchLayerTest() {
        state.misc.isAccessoryConnected = true;
        settings.analogTriggerLevel = -30;
        settings.measureTypes.fill(Shared(PowerSettings::MEASURE_NONE));
        add<CursorsLayer>(plot)->setSpectrumMode(false);
        layer = add<PowerUIAndTouchLayer>(plot);
        frame();
    }

    // The marker is probed 10 points inside the right edge, where a drag can also take hold of it.
    Vec2 levelMarkerAt(float level) const { return at(1, level) - Vec2(10, 0); }
    Color3B delayMarkerAt(float fraction) const { return brightestAt(at(fraction, 0) - Vec2(0, 34), 3); }

    // Longer than the second that the line and the text of a drag take to fade.
    void letFadesEnd() { frame(1.5f); }

    const Color3B CYAN{0, 255, 255};
    PowerSettings& settings = state.powerSettings;
    PowerUIAndTouchLayer* layer = nullptr;
};

TEST_F(PowerUIAndTouchLayerTest, TheLevelMarkerStandsAtTheLevelAsDisplayed) {
    state.commonSettings.externalAttenuation = 20;
    // The attenuation is taken off for display, so a trigger level of -10 stands at -30. The other
    // two would stand at -70 and 30, outside the plot, and are held 1 dB, or 10 points, inside its
    // edges.
    for (const auto& [level, shownAt] : {std::pair(-10.0f, -30.0f), {-50, -39}, {50, -1}}) {
        settings.analogTriggerLevel = level;
        frame();
        EXPECT_EQ(brightestAt(levelMarkerAt(shownAt), 3), Color3B::GREEN) << level;
        EXPECT_EQ(brightestAt(levelMarkerAt(-10), 3), Color3B::BLACK) << level;
    }
    settings.analogTriggerMode = false;
    frame();
    EXPECT_EQ(brightestAt(levelMarkerAt(-1), 3), Color3B::BLACK);
}

TEST_F(PowerUIAndTouchLayerTest, ALevelDragCountsAtReleaseAndArmsASingleSweepAgain) {
    state.misc.runMode = Misc::SINGLE_TAKEN;
    touches::press(levelMarkerAt(-30));
    touches::move(levelMarkerAt(-25));
    touches::move(levelMarkerAt(-20));
    frame();
    EXPECT_TRUE(findLabel(layer, "-20.00dBm"));
    EXPECT_EQ(brightestAt(at(0.5f, -20)), Color3B::WHITE);
    // The label and the line follow the finger, while the setting keeps its old value until the
    // release.
    EXPECT_EQ(settings.analogTriggerLevel, -30);

    touches::release(levelMarkerAt(-20));
    EXPECT_NEAR(settings.analogTriggerLevel, -20, 0.01);
    EXPECT_EQ(state.misc.runMode, Misc::SINGLE_ARMED);
    // Half of the fade of one second is over, so white has dropped to about 128.
    frame(0.5f);
    EXPECT_NEAR(brightestAt(at(0.5f, -20)).r, 128, 2);
    frame(0.5f);
    EXPECT_EQ(brightestAt(at(0.5f, -20)), Color3B::BLACK);
}

TEST_F(PowerUIAndTouchLayerTest, ADelayDragPreviewsHeldDataAndStopsAtTheRightEdge) {
    state.misc.runMode = Misc::PAUSED;
    touches::press(at(0.5f, -20));
    // The plot is 10 ms wide at this scale, so a move of 0.2 to the left delays by 2 ms. The press
    // is far from the marker: a drag in the open plot counts by its distance.
    touches::move(at(0.3f, -20));
    frame(0.5f);
    EXPECT_TRUE(findLabel(layer, "2.00 ms"));
    EXPECT_EQ(delayMarkerAt(0.3f), Color3B::WHITE);
    // The marker of the setting in force stays at the middle until the release, beside the white
    // one of the drag.
    EXPECT_EQ(delayMarkerAt(0.5f), CYAN);
    EXPECT_TRUE(state.misc.powerViewFrozen);
    EXPECT_EQ(state.misc.frozenTimeScaleIndex, SCALE_1MS);
    EXPECT_NEAR(state.misc.previewTriggerDelay, 0.002, 1e-6);

    touches::release(at(0.3f, -20));
    letFadesEnd();
    EXPECT_EQ(delayMarkerAt(0.3f), CYAN);
    EXPECT_FALSE(findLabel(layer, "2.00 ms"));

    // The marker starts from 0.3 and would end at 1.15, so it stops at the right edge, half a
    // width or 5 ms before the middle. The frozen delay describes the data being held and keeps
    // its value.
    touches::drag(at(0.1f, -20), at(0.95f, -20));
    EXPECT_NEAR(settings.triggerDelay, -0.005, 1e-6);
    EXPECT_EQ(state.misc.frozenTriggerDelay, 0);

    // A delay of one second lies far to the left of the plot, so the marker waits at the edge, at
    // another height than usual.
    settings.triggerDelay = 1;
    letFadesEnd();
    EXPECT_EQ(brightestAt(at(0, 0) + Vec2(12, -24), 3), CYAN) << "pointing out of the plot";
}

TEST_F(PowerUIAndTouchLayerTest, TriggersStayWithoutAccessoryInRollingModeAndWhenCancelled) {
    touches::press(levelMarkerAt(-30));
    touches::move(levelMarkerAt(-20));
    touches::cancel(levelMarkerAt(-20));
    // The drag would change both the level and the delay if it were accepted. It is tried without
    // an accessory, and then with one on the rolling scale.
    for (const auto& [connected, scale] : {std::pair(false, SCALE_1MS), {true, SCALE_ROLLING}}) {
        state.misc.isAccessoryConnected = connected;
        settings.timeScaleIndex = scale;
        touches::drag(levelMarkerAt(-30), at(0.5f, -10));
    }
    EXPECT_EQ(settings.analogTriggerLevel, -30);
    EXPECT_EQ(settings.triggerDelay, 0);
    frame();
    EXPECT_EQ(delayMarkerAt(0.5f), Color3B::BLACK);
}

TEST_F(PowerUIAndTouchLayerTest, CursorsAndHandlesLeaveEachOthersDragsAlone) {
    CursorsDisplay& cursors = state.cursorsDisplay;
    cursors.cursorsActive = true;
    // The second cursor lies right beside the level marker, so the press further down could take
    // hold of either; the marker has to win.
    cursors.cursorPositions = {0.25f, 0.99f};
    touches::drag(at(0.25f, -20), at(0.35f, -20));
    EXPECT_NEAR(cursors.cursorPositions[0], 0.35, 0.001);
    EXPECT_EQ(settings.triggerDelay, 0);

    touches::drag(levelMarkerAt(-30), at(0.8f, -20));
    EXPECT_EQ(cursors.cursorPositions[1], 0.99f);
    EXPECT_NEAR(settings.analogTriggerLevel, -20, 0.01);
}

TEST_F(PowerUIAndTouchLayerTest, AGroundLabelSelectsAndMovesItsChannelWhileThatIsShown) {
    // This is 12 points above the position of 200, on the label of the reference. While the
    // reference is hidden, the same drag must neither select nor move it.
    const Vec2 onLabel = plot.origin + Vec2(15, 212);
    state.referenceChannel.position = 200;
    frame();
    EXPECT_FALSE(findLabel(layer, "REF"));
    touches::drag(onLabel, onLabel + Vec2(0, 30));
    EXPECT_EQ(state.referenceChannel.position, 200);

    state.referenceChannel.active = true;
    frame();
    touches::drag(onLabel, onLabel + Vec2(0, 30));
    frame();
    EXPECT_EQ(settings.selectedChannelIndex, 1);
    EXPECT_NEAR(state.referenceChannel.position, 230, 0.01);
    EXPECT_EQ(state.powerChannel.position, 0);
    // The labels can overlap, so the selected one has to lie on top.
    EXPECT_GT(findLabel(layer, "REF")->getParent()->getLocalZOrder(),
              findLabel(layer, "RF")->getParent()->getLocalZOrder());

    // The finger goes further down than the 230 points that are left, and the position stops at 0.
    touches::drag(onLabel + Vec2(0, 30), {60, 10});
    EXPECT_EQ(state.referenceChannel.position, 0);
}

TEST_F(PowerUIAndTouchLayerTest, ATraceStaysWithinAPlotThatBecomesLower) {
    state.powerChannel.position = 5000;
    frame();
    EXPECT_LT(state.powerChannel.position, HEIGHT);
}

TEST_F(PowerUIAndTouchLayerTest, EachMeasurementInUseHasARowWithItsOwnValue) {
    settings.measureTypes[0] = PowerSettings::MEASURE_PHASE;
    // The number 23 gets no row, just like the empty slot after it, so the rows of slots 0 and 3
    // follow each other directly.
    settings.measureTypes[1] = static_cast<PowerSettings::MeasureType>(23);
    settings.measureTypes[3] = PowerSettings::MEASURE_MAX;
    state.powerMeasureData.values[PowerSettings::MEASURE_MAX] = -12;
    frame();
    EXPECT_THAT(layer->getMeasureNames(), ElementsAre("Phase:", "Max:"));
    ASSERT_THAT(layer->getMeasureValues(), ElementsAre("--", "-12.00dBm"));
    const Label* names = findLabel(layer, "Phase:\nMax:");
    const Label* values = findLabel(layer, "--\n-12.00dBm");
    ASSERT_TRUE(names && values);
    // Names and values are two labels with one line for each row, so they pair up only if both
    // stand at the same place.
    EXPECT_EQ(names->getPosition(), values->getPosition());
    const Rect rows(names->convertToWorldSpace(Vec2::ZERO), names->getContentSize());
    EXPECT_FALSE(isBlack(rows)) << "in the first frame";

    settings.measureTypes.fill(Shared(PowerSettings::MEASURE_NONE));
    frame();
    EXPECT_TRUE(isBlack(rows));
}

/// The gestures in the running program, with a power meter plugged in.
class PowerGestureTest : public MenuTest {
protected:
    using Restarts = std::pair<std::ptrdiff_t, std::ptrdiff_t>; // all, and those that cleared the data

    void SetUp() override {
        MenuTest::SetUp();
        ASSERT_TRUE(plugInPowerMeter(6));
        settings.timeScaleIndex = SCALE_2MS;
        settings.analogTriggerMode = true;
        settings.analogTriggerLevel = 1000; // its handle waits in the upper right corner
        // Discards the restarts that the start-up caused, so that a test counts from zero.
        takeRestarts();
    }

    /// Since the last call.
    Restarts takeRestarts() {
        using Stage = RunningProgram::Stage;
        // A restart takes a while, so the counts are read once the accessory is between the data
        // requests and streaming. The settings packets give all restarts and the clear events in
        // the database those that dropped the data; the totals are kept, and the differences from
        // the last call are returned.
        EXPECT_TRUE(program->waitUntil([this] {
            const Stage stage = program->getAccessoryCommunicationDelegate()->getCommunicationStage();
            return stage >= Stage::SendDataRequests && stage <= Stage::Streaming;
        }));
        program->frame();
        const Restarts now{
            std::ssize(getSettingsPackets()),
            std::ranges::count(state.liveDatabase->getEvents(0, AppState::getTimestamp(), false),
                               Database::EVENT_CLEAR_WAVEFORM, &Database::EventRow::type)};
        const Restarts before = std::exchange(_restarts, now);
        return {now.first - before.first, now.second - before.second};
    }

    ScalingPopoverLayer& popover() const { return *program->scene().getScalingPopover(); }
    // Forces the opacity to 0 and runs one frame: a popover that fades in is visible after it, one
    // that fades out or is closed is not. The call changes the opacity, so a later look starts
    // from there.
    bool isPopoverFadingIn() {
        popover().setOpacity(0);
        program->frame();
        return popover().isVisible();
    }
    // The distance grows from 100 to 201, just over double, which is enough for one step of the
    // time scale.
    static void spreadTwoFingers() {
        touches::press({300, 300}, 0);
        touches::press({400, 300}, 1);
        touches::move({501, 300}, 1);
    }

    static constexpr int SCALE_2MS = 8;
    static constexpr int SCALE_1MS = 9;
    PowerSettings& settings = state.powerSettings;

private:
    Restarts _restarts;
};

TEST_F(PowerGestureTest, ATriggerDragRestartsOnceAtReleaseAndOnlyTheLevelClearsTheData) {
    const Rect plot = program->find<PowerUIAndTouchLayer>()->getBoundingBox();
    const Vec2 levelHandle(plot.getMaxX() - 10, plot.getMaxY() - 10);
    // The first drag starts in the open plot and moves the delay, the second starts on the level
    // handle. Both go through a cancelled drag first, which must not add a restart to the one at
    // release.
    for (const auto& [from, clears] : {std::pair(Vec2(400, 300), 0), {levelHandle, 1}}) {
        const Vec2 to = from - Vec2(50, 50);
        touches::press(from);
        touches::move(to);
        touches::cancel(to);
        touches::press(from);
        touches::move(to);
        EXPECT_EQ(takeRestarts(), Restarts(0, 0));
        touches::release(to);
        EXPECT_EQ(takeRestarts(), Restarts(1, clears));
    }
}

TEST_F(PowerGestureTest, APinchStepsTheTimeScaleAndRestartsWhenTheLastFingerLifts) {
    spreadTwoFingers();
    EXPECT_EQ(settings.timeScaleIndex, SCALE_1MS);
    EXPECT_TRUE(isPopoverFadingIn());
    EXPECT_EQ(popover().getHorizontalScaleText(), "T: 1 ms");
    EXPECT_EQ(popover().getPreviouslySelectedHorizontalScale(), SCALE_2MS);
    EXPECT_EQ(popover().getVerticalScaleCount(), 0) << "there is one amplitude scale only";

    // The fingers are back at their first distance, and so is the scale. The restart still comes,
    // once, when no finger is left.
    touches::move({400, 300}, 1);
    EXPECT_EQ(settings.timeScaleIndex, SCALE_2MS);
    touches::release({400, 300}, 1);
    EXPECT_EQ(takeRestarts(), Restarts(0, 0));
    touches::release({300, 300}, 0);
    EXPECT_EQ(takeRestarts(), Restarts(1, 0));
    EXPECT_FALSE(isPopoverFadingIn());
}

TEST_F(PowerGestureTest, ArrowKeysStepTheTimeScaleAndZoomHeldData) {
    pressKey(EventKeyboard::KeyCode::UP_ARROW);
    EXPECT_TRUE(isPopoverFadingIn());
    EXPECT_EQ(popover().getHorizontalScaleText(), "T: 1 ms");
    EXPECT_EQ(takeRestarts(), Restarts(1, 0));
    program->pass(2);
    EXPECT_FALSE(isPopoverFadingIn());

    // With held data the key changes the preview scale; the frozen one keeps describing how the
    // data was recorded.
    state.misc.runMode = MiscellaneousSettingsAndInfo::PAUSED;
    pressKey(EventKeyboard::KeyCode::DOWN_ARROW);
    EXPECT_EQ(state.misc.frozenTimeScaleIndex, SCALE_1MS);
    EXPECT_EQ(state.misc.previewTimeScaleIndex, SCALE_2MS);
}

TEST_F(PowerGestureTest, ANewLayoutEndsAGesture) {
    spreadTwoFingers();
    EXPECT_TRUE(state.misc.touchOwnedByView);
    EXPECT_TRUE(isPopoverFadingIn());
    // Both fingers are still down, so no release can give the touch back or close the popover; the
    // new layout has to do it.
    program->scene().layoutView();
    EXPECT_FALSE(state.misc.touchOwnedByView);
    EXPECT_FALSE(isPopoverFadingIn());
}

} // namespace
