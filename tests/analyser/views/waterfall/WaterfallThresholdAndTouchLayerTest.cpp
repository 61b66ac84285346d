/*
 * Drives the threshold handles, the pinch and the keys of the waterfall with simulated input and
 * checks the shared settings, the drawn pixels and the labels. The fixture puts a cursors layer
 * under the tested layer, so a touch could reach both. The flag touchOwnedByView in the
 * application state shows who has the touches, and the tests check that it is given back. The last
 * test runs the whole program instead, because the popover belongs to its scene.
 */
#include "analyser/views/waterfall/WaterfallThresholdAndTouchLayer.h"

#include "analyser/scene/ScalingPopoverLayer.h"
#include "analyser/views/plot/CursorsLayer.h"
#include "engine/text/Label.h"
#include "tests/support/PlotWindow.h"
#include "tests/support/PressKey.h"
#include "tests/support/RunningProgram.h"
#include "tests/support/SignalFeed.h"
#include "tests/support/Touches.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using namespace engine;

/// The lower half of the layer, with 2 points a dB.
constexpr Rect WATERFALL(0, 0, 400, 235);
constexpr Rect DETAILS(0, 0, 360, 470); // beside the handles

class WaterfallThresholdAndTouchLayerTest : public testing::Test {
protected:
    WaterfallThresholdAndTouchLayerTest() {
        feed.connect(SpectrumSettings::BAND_2P4GHZ);
        window.add<CursorsLayer>(WATERFALL)->setWaterfallMode(true);
        layer = window.add<WaterfallThresholdAndTouchLayer>({0, 0, 400, 470});
        layer->setVisibleRect(WATERFALL);
        layer->setShouldRender2_4GHz(true);
        window.frame();
    }

    // The axis starts with -100 at the bottom, so -85 is at (-85 + 100) * 2 = 30.
    static Vec2 getHandle(float level) { return {390, (level + 100) * 2}; }
    std::vector<std::string> getTexts() const {
        std::vector<std::string> texts;
        // The handles are expected under the first child of the layer, and the texts come in their
        // order: low, then high.
        for (const Node* handle : layer->getChildren().front()->getChildren()) {
            for (Node* child : handle->getChildren()) {
                if (const auto* label = dynamic_cast<Label*>(child))
                    texts.push_back(label->getString());
            }
        }
        return texts;
    }

    SignalFeed feed;
    AppState& state = feed.state;
    const Shared<float>& low = state.spectrumSettings.waterfallThresholdLow;
    const Shared<float>& high = state.spectrumSettings.waterfallThresholdHigh;
    PlotWindow window{400, 470};
    WaterfallThresholdAndTouchLayer* layer = nullptr;
};

TEST_F(WaterfallThresholdAndTouchLayerTest, DragsAThresholdAndLeavesTheCursorUnderItAlone) {
    state.cursorsDisplay.cursorsActive = true;
    // This puts a cursor at the height of the low handle, 30 of 235 points, so that the touch
    // could take either.
    state.cursorsDisplay.waterfallCursorPositions[0] = getHandle(-85).y / WATERFALL.size.height;
    const CursorsDisplay cursors = state.cursorsDisplay;
    // Cleared so that only the drag can set it again.
    state.spectrum2p4GHz.waterfall.needsRedraw = false;
    touches::drag(getHandle(-85), getHandle(-60));
    EXPECT_NEAR(low, -60, 0.01f);
    EXPECT_NEAR(high, -37, 0.01f);
    EXPECT_TRUE(state.spectrum2p4GHz.waterfall.needsRedraw);
    EXPECT_EQ(state.cursorsDisplay.waterfallCursorPositions, cursors.waterfallCursorPositions);
    EXPECT_FALSE(state.misc.touchOwnedByView);

    window.frame();
    touches::drag(getHandle(-37), getHandle(-70));
    EXPECT_NEAR(low, -70, 0.01f);
    // The high threshold takes the low one along when it is dragged below it, so the two never
    // cross.
    EXPECT_NEAR(high, -70, 0.01f);
}

TEST_F(WaterfallThresholdAndTouchLayerTest, ShowsTheThresholdsWithTheAttenuationUntilASecondAfterADrag) {
    state.misc.isDemo = false;
    state.commonSettings.externalAttenuation = 20;
    window.frame();
    EXPECT_TRUE(window.isBlack(DETAILS));

    touches::press(getHandle(-37));
    touches::move(getHandle(-36.75f));
    window.frame();
    // The labels add the attenuation: -85 + 20 = -65 and -36.75 + 20 = -16.75.
    EXPECT_THAT(getTexts(), testing::ElementsAre("-65.00dBm", "-16.75dBm"));
    // The line of the dragged threshold is at (-36.75 + 100) * 2 = 126.5, in the pixel row 126.
    EXPECT_TRUE(window.find({0, 0, 100, 470}, Color3B::RED).equals({0, 126, 100, 1}));
    EXPECT_EQ(window.findDrawn({0, 0, 400, 470}).getMaxY(), WATERFALL.getMaxY());

    touches::release(getHandle(-36.75f));
    for (int frame = 0; frame < 9; ++frame)
        window.frame(0.1f);
    // Nine frames make 0.9 seconds, and the next one brings them to 1.01, just past the limit.
    EXPECT_FALSE(window.isBlack(DETAILS));
    window.frame(0.11f);
    EXPECT_TRUE(window.isBlack(DETAILS));
}

TEST_F(WaterfallThresholdAndTouchLayerTest, KeepsAHandleBeyondTheAxisWithinReach) {
    state.spectrumSettings.waterfallThresholdHigh = 50;
    window.frame();
    // A level of 50 would lie at 300, above the waterfall's 235 points, but the handle can still
    // be gripped at 230. The drag counts from the level and not from the finger: 100 points down
    // are 50 dB, so 50 becomes 0.
    touches::drag({390, 230}, {390, 130});
    EXPECT_NEAR(high, 0, 0.01f);
}

TEST_F(WaterfallThresholdAndTouchLayerTest, StepsTheTimeRangeByKeysAndPinches) {
    const auto getSeconds = [this] { return state.misc.displayTimeRange / 1000; };
    pressKey(EventKeyboard::KeyCode::UP_ARROW);
    EXPECT_EQ(getSeconds(), 180);
    // The left arrow must change nothing, so that the down arrow alone leads from 180 back to 300.
    pressKey(EventKeyboard::KeyCode::LEFT_ARROW);
    pressKey(EventKeyboard::KeyCode::DOWN_ARROW);
    EXPECT_EQ(getSeconds(), 300);

    touches::press({100, 300}, 0); // over the spectrum
    touches::press({100, 320}, 1);
    EXPECT_TRUE(state.misc.touchOwnedByView);
    // Only the vertical distance counts. It is still 20 here, although the fingers are now 200
    // points apart sideways.
    touches::move({300, 320}, 1);
    // At a distance of 80 the pinch is not yet enough for a step. At 130 it is, and closing it to
    // 20 takes the step back.
    touches::move({300, 380}, 1);
    EXPECT_EQ(getSeconds(), 300);
    touches::move({300, 430}, 1);
    EXPECT_EQ(getSeconds(), 180);
    touches::move({300, 320}, 1);
    EXPECT_EQ(getSeconds(), 300);
    touches::release({300, 320}, 1);
    touches::release({100, 300}, 0);
    EXPECT_FALSE(state.misc.touchOwnedByView);
}

TEST_F(WaterfallThresholdAndTouchLayerTest, GivesTheTouchesBackWhenItLeavesDuringADrag) {
    touches::press(getHandle(-85));
    ASSERT_TRUE(state.misc.touchOwnedByView);
    // No release follows, so the layer has to give up the flag as it leaves. The flag would
    // otherwise outlive it in the state.
    layer->removeFromParent();
    EXPECT_FALSE(state.misc.touchOwnedByView);
}

TEST(WaterfallThresholdAndTouchLayer, ShowsTheScalingPopoverAfterAKeyUntilItsTimeIsUpOrTheLayerLeaves) {
    RunningProgram program;
    ASSERT_TRUE(program.waitUntilStreaming()); // a new stream resets the time range
    const ScalingPopoverLayer& popover = *program.scene().getScalingPopover();
    const auto fadeOut = [&] {
        // Frames without elapsed time let a fade finish but use up none of the popover's time.
        for (int frame = 0; frame < 50; ++frame)
            program.frame(0);
    };
    pressKey(EventKeyboard::KeyCode::UP_ARROW);
    program.pass(1.25f);
    fadeOut();
    EXPECT_TRUE(popover.isVisible());
    EXPECT_EQ(popover.getSelectedVerticalScale(), 99u);
    EXPECT_THAT(popover.getVerticalScaleText(), testing::EndsWith(" 3m"));
    // The popover is still there after 1.25 seconds and must be gone after 1.75.
    program.pass(0.5f);
    fadeOut();
    EXPECT_FALSE(popover.isVisible());

    pressKey(EventKeyboard::KeyCode::DOWN_ARROW);
    program.frame();
    ASSERT_TRUE(popover.isVisible());
    // Laying out the view anew replaces the layer, and the popover must go with it, although its
    // time is not up.
    program.scene().layoutView();
    fadeOut();
    EXPECT_FALSE(popover.isVisible());
}

} // namespace
