/*
 * Runs the program on its demo data and waits until live sweeps have reached the cursor readings,
 * the waterfall, the access point labels and the power view. Each test changes settings in the
 * shared state, restarts or rediscovers the source where that is needed, and then polls with
 * waitUntil, because the data arrive from other threads at no fixed time.
 */
#include "analyser/state/AccessPoint.h"
#include "analyser/views/accesspoints/SSIDLayer.h"
#include "analyser/views/accesspoints/SpectrumMeasureLayer.h"
#include "engine/text/Label.h"
#include "tests/support/RunningProgram.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace {

/// The views at work beside the threads that feed them, which is what the thread sanitizer should see.
struct DemoStreamTest : testing::Test, RunningProgram {
    DemoStreamTest() { state.cursorsDisplay.cursorsActive = state.cursorsDisplay.verticalCursors = true; }

    bool waitForCursorReading(int samples) {
        const CursorMeasuredValues& values = state.cursorMeasuredValues;
        // The sample count tells which source the reading came from, and the finite value tells
        // that something was measured there.
        return waitUntil(
            [&] { return values.cursorSampleCount == samples && std::isfinite(values.cursorValue[0][0]); });
    }
};

TEST_F(DemoStreamTest, ReachesSpectrumAndWaterfallInEveryBand) {
    using enum SpectrumSettings::DisplayFrequencyBand;
    SpectrumSettings& settings = state.spectrumSettings;
    settings.displayMode = SpectrumSettings::MODE_BOTH;
    settings.displayWaveTypes[1] = SpectrumSettings::WAVE_DECAY;
    settings.waterfallThresholdLow = -200;
    // The bands differ in their number of bins, so a reading left over from the band before cannot
    // pass for a new one.
    for (const auto& [band, bins] : {std::pair(BAND_6GHZ, 768), {BAND_5GHZ, 512}, {BAND_2P4GHZ, 256}}) {
        ASSERT_TRUE(waitUntilStreaming());
        settings.frequencyBand = band;
        getAccessoryCommunicationDelegate()->pauseAndRestartData({.fromSettings = true, .clearData = true});
        EXPECT_TRUE(waitForCursorReading(bins)) << bins;
        const auto& sweepsAtCursor = state.cursorMeasuredValues.waterfallPeaks[1];
        // A negative index means that no peak has been found at the cursor yet.
        EXPECT_TRUE(waitUntil([&] { return sweepsAtCursor[1].index >= 0; })) << bins;
    }
}

TEST_F(DemoStreamTest, ReachesTheAccessPointsAndTheirReadout) {
    state.spectrumSettings.enableSSID = state.spectrumSettings.enableSsidMeasure = true;
    frame();
    ASSERT_TRUE(waitUntil([&] { return find<engine::Label>(find<SSIDLayer>()) != nullptr; }));
    {
        // The list is also filled by another thread, so it is searched under the lock. The block
        // ends before the wait below, which needs new data to come in.
        AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        const auto heard =
            std::ranges::find(state.accessPoints, AccessPointBand::Band2p4GHz, &AccessPoint::band);
        ASSERT_NE(heard, state.accessPoints.end());
        state.misc.ssidMeasureState.bssid = (*heard)->bssid;
    }
    const std::uint32_t sweeps = state.spectrum2p4GHz.history.sweepCount;
    EXPECT_TRUE(waitUntil([&] {
        const std::string ratios = find<engine::Label>(find<SpectrumMeasureLayer>())->getString();
        // At least three further sweeps must arrive after the network was picked, so the ratios
        // are not judged on older data.
        return state.spectrum2p4GHz.history.sweepCount > sweeps + 2 && ratios.find("dB") != std::string::npos;
    }));
}

TEST_F(DemoStreamTest, ReachesThePowerView) {
    ASSERT_TRUE(waitUntilStreaming());
    state.demoState.hardware = DemoState::DEMO_HDWR_SKARVO_PRO;
    state.commonSettings.spectrumMode = false;
    state.powerSettings.measureTypes[0] = PowerSettings::MEASURE_MAX;
    // Going back to discovery makes the program take up the demo hardware chosen above.
    getAccessoryCommunicationDelegate()->setCommunictationStage(Stage::SendDiscover);
    EXPECT_TRUE(waitForCursorReading(1000));
    EXPECT_TRUE(waitUntil([&] {
        AppState::DataLock lock({AppState::POWER_DATA});
        return !state.powerHistory.alpha.empty() && state.powerHistory.alpha.front() < 1;
    })) << "an older sweep fades";
}

} // namespace
