/*
 * Checks the readout of the measured access point in two stages: first the texts and colours that
 * MeasureReadout derives from the shared state, then the box that the layer draws with them. The
 * fixture measures one access point with known levels, and each test changes a piece of state and
 * reads again. The readout needs no layer, but the box follows a change only with the next frame.
 */
#include "analyser/views/accesspoints/SpectrumMeasureLayer.h"

#include "analyser/views/accesspoints/MeasureReadout.h"
#include "tests/analyser/views/accesspoints/AccessPointPlot.h"

using namespace engine;

namespace {

class SpectrumMeasureLayerTest : public AccessPointPlotTest {
protected:
    SpectrumMeasureLayerTest() {
        // These levels give the ratios expected below: -45.5 - (-95) = 49.5 dB over the noise, and
        // -45.5 - (-70) = 24.5 dB over the channel level.
        state.misc.noiseFloor = -95;
        office.channelLevel = -70;
        office.isGraded = true;
        office.gradePercent = 95;
        measured.setAccessPoint(&office);
    }

    static std::string lines() {
        const MeasureReadout readout = MeasureReadout::read();
        return readout.name + "|" + readout.gradeTitle + readout.grade + readout.rssi + "|" + readout.ratios;
    }

    AccessPoint& office = hear("Office %s", 6, -45.5f);
};

TEST_F(SpectrumMeasureLayerTest, SaysWhatIsKnownOfTheAccessPoint) {
    // The %s belongs to the name and must appear as it is.
    const std::string name = "Office %s  [0a:00:00:00:f0:01]|";
    EXPECT_EQ(lines(), name + "Grade: A  RSSI: -45.50dBm|SNR: 49.50dB  SINR: 24.50dB");
    state.misc.noiseFloor = NAN;
    office.band = AccessPointBand::Band6GHz;
    EXPECT_EQ(lines(), name + "Grade: A  RSSI: -45.50dBm|SNR: --  SINR: 24.50dB");
    office.band = AccessPointBand::Band5GHz;
    EXPECT_EQ(lines(), name + "Grade: --  RSSI: -45.50dBm|SNR: --  SINR: --");
    // The access point is gone, but the measure state has kept its name and address, so only the
    // values turn to dashes.
    state.clearSpectrumSSIDData();
    EXPECT_EQ(lines(), name + "Grade: --  RSSI: --|SNR: --  SINR: --");
    measured = {};
    EXPECT_EQ(lines(), "No access point selected||");
    state.misc.isChannelGuidePopoverShown = true;
    EXPECT_EQ(lines(), "||");
}

TEST_F(SpectrumMeasureLayerTest, GradesHaveTheColoursOfATrafficLight) {
    // Each limit belongs to the better grade: 90 is still an A and 89.99 a B. A percentage that is
    // not a number gets the worst grade.
    const std::tuple<float, const char*, Color4B> cases[] = {
        {90, "A", Color4B::GREEN}, {89.99f, "B", Color4B::GREEN}, {70, "C", Color4B::YELLOW},
        {60, "D", Color4B::RED},   {59.99f, "F", Color4B::RED},   {NAN, "F", Color4B::RED}};
    for (const auto& [percent, letter, color] : cases) {
        office.gradePercent = percent;
        EXPECT_EQ(MeasureReadout::read().grade, letter);
        EXPECT_EQ(MeasureReadout::read().gradeColor, color) << percent;
    }
}

TEST_F(SpectrumMeasureLayerTest, TheBoxComesAndGoesWithinTheFrame) {
    state.spectrumSettings.channelGuideExpanded = false;
    const SpectrumMeasureLayer* layer = add<SpectrumMeasureLayer>(plot);
    // The upper right corner of the box, 64 points in from the plot's right edge and 12 below its
    // top.
    const Vec2 corner(plot.getMaxX() - 64, plot.getMaxY() - 12);
    const auto isShown = [&] {
        frame();
        // A reach of 0 reads a single pixel, so the two probes tell one point inside the corner
        // from one point outside it.
        const bool hasBox = brightestAt(corner - Vec2(1, 1), 0) != Color3B::BLACK;
        EXPECT_EQ(findLabel(layer, "A") != nullptr, hasBox);
        EXPECT_EQ(brightestAt(corner + Vec2(1, 1), 0), Color3B::BLACK);
        return hasBox;
    };
    EXPECT_TRUE(isShown());
    state.spectrumSettings.enableSsidMeasure = false;
    EXPECT_FALSE(isShown());
    state.spectrumSettings.enableSsidMeasure = true;
    EXPECT_TRUE(isShown());
    // Still set and enabled, the measurement has no box while the 6 GHz band is displayed.
    state.spectrumSettings.frequencyBand = SpectrumSettings::BAND_6GHZ;
    EXPECT_FALSE(isShown());
}

TEST_F(SpectrumMeasureLayerTest, StandsBelowTheChannelGuideAsFarAsThePlotReaches) {
    SpectrumSettings& settings = state.spectrumSettings;
    const SpectrumMeasureLayer* layer = add<SpectrumMeasureLayer>(plot);
    const auto findTop = [&] {
        frame();
        return findLabel(layer, "Office %s  [0a:00:00:00:f0:01]")->getBoundingBox().getMaxY();
    };
    settings.channelGuideExpanded = false;
    const float top = findTop();
    settings.channelGuideExpanded = true;
    settings.channelGuide2p4GHz = SpectrumSettings::GUIDE_2P4GHZ_20MHZ; // five rows of 40 points
    EXPECT_EQ(findTop(), top - 200);
    // Nine rows take 360 of the plot's 400 points. The box moves further down than for five, but
    // its last line must stay above the lower edge.
    settings.channelGuide2p4GHz = SpectrumSettings::GUIDE_2P4GHZ_40MHZ_BELOW; // nine
    EXPECT_LT(findTop(), top - 200);
    EXPECT_GE(findLabel(layer, "SNR: 49.50dB  SINR: 24.50dB")->getBoundingBox().getMinY(), 0);

    settings.channelGuide2p4GHz = SpectrumSettings::GUIDE_2P4GHZ_20MHZ;
    const float height = 280.5f; // as in the window that the program opens
    layer = add<SpectrumMeasureLayer>({0, 0, 958, height});
    frame();
    const Rect box = layer->getChildren().front()->getBoundingBox();
    // The guide takes 200 of 280.5 points, so the whole box has to fit into the remaining 80.5.
    EXPECT_LE(box.getMaxY(), height - 200);
    EXPECT_GE(box.getMinY(), 0);
}

} // namespace
