/*
 * Changes settings in the shared state or on the overlay, runs frames of given lengths and then
 * reads the labels and the drawn pixels. Settings show in the next frame, so a test runs one
 * before it looks; touches count at once.
 */
#include "analyser/views/plot/OverlayLayer.h"

#include "engine/text/Label.h"
#include "tests/support/PlotWindow.h"
#include "tests/support/SignalFeed.h"
#include "tests/support/Touches.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr Rect PLOT(10, 10, 380, 280);

class OverlayLayerTest : public testing::Test {
protected:
    std::vector<std::string> getTexts() const {
        std::vector<std::string> texts;
        // The texts come in the order of the children, so the expectations pin that order as well.
        for (Node* child : overlay->getChildren()) {
            if (const auto* label = dynamic_cast<Label*>(child))
                texts.push_back(label->getString());
        }
        return texts;
    }

    SignalFeed feed;
    AppState& state = feed.state;
    PlotWindow window{400, 300};
    OverlayLayer* overlay = window.add<OverlayLayer>(PLOT);
};

TEST_F(OverlayLayerTest, WritesWhatItsPlotShowsWithTheAttenuation) {
    state.commonSettings.externalAttenuation = 20;
    state.misc.rssiLimitLow = -95;
    state.misc.rssiLimitHigh = -65;
    // The attenuation of 20 moves the limits of -95 and -65 to -75 and -45, between which lie -70,
    // -60 and -50.
    overlay->setIs5GHz(true);
    window.frame(0.1f);
    EXPECT_THAT(getTexts(), ElementsAre("5.145 GHz", "5.860 GHz", "-70 dBm", "-60", "-50 dBm"));
    const Rect middle = window.findDrawn({300, 120, 100, 60}); // in the frame that made it
    EXPECT_NEAR(middle.getMidY(), PLOT.getMidY(), 1);

    overlay->setIs5GHz(false);
    overlay->setIsSub1GHz(true);
    overlay->setWaterfallMode(true);
    state.spectrumSettings.sub1GHzBand = SpectrumSettings::REGION_433MHZ;
    // Two minutes fall into four divisions of 30 s, and the three inner lines are named.
    state.misc.displayTimeRange = 120000;
    window.frame();
    EXPECT_THAT(getTexts(), ElementsAre("387 MHz", "464 MHz", "1m 30s", "1m", "30s"));

    overlay->setWaterfallMode(false);
    overlay->setIsSpectrumMode(false);
    window.frame();
    EXPECT_THAT(getTexts(), ElementsAre("-20.00 dBm", "20.00 dBm"));
}

TEST_F(OverlayLayerTest, FadesOutInAQuarterOfASecond) {
    for (int frame = 0; frame < 3; ++frame)
        window.frame(0.1f);
    // After 0.2 s some of the picture is left; the third frame passes 0.25 s, and then the labels
    // are gone as well.
    state.commonSettings.showXYLegends = false;
    window.frame(0.1f);
    window.frame(0.1f);
    EXPECT_FALSE(window.isBlack(PLOT));
    window.frame(0.1f);
    EXPECT_TRUE(window.isBlack(PLOT));
    EXPECT_THAT(getTexts(), IsEmpty());
}

TEST_F(OverlayLayerTest, ReportsMoreThanTwoFingers) {
    // The check comes before the press, so it covers none, one and two fingers down; the third
    // press sets the flag.
    for (const int finger : {0, 1, 2}) {
        EXPECT_FALSE(state.misc.multiTouchInProgress);
        touches::press({100, 100}, finger);
    }
    EXPECT_TRUE(state.misc.multiTouchInProgress);
    touches::release({100, 100}, 2);
    EXPECT_FALSE(state.misc.multiTouchInProgress);
}

} // namespace
