/*
 * Feeds made-up sweeps and access points to calculateChannelUtilization() and checks the grades,
 * the recommended channels and the channel statistics. Everything passes through the shared
 * AppState: listen() adds an access point, sweep() fills the history of a band, and the
 * calculation writes its results back to the access points and the state. As that state outlives a
 * test, the fixture clears it before and after.
 */
#include "analyser/recording/ChannelUtilization.h"

#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

class ChannelUtilization : public testing::Test {
protected:
    ChannelUtilization() {
        state.reset();
        state.clearAllData(false);
        // The same level as the idle bins in sweep(), so that only the spans at -60 stand out.
        state.misc.noiseFloor = -95.0f;
        AccessoryInfo info;
        info.setProduct(12);
        state.setAccessoryInfo(info);
    }
    ~ChannelUtilization() override {
        state.clearAllData(false);
        state.wifiChannelStatistics = {};
    }

    AccessPoint& listen(std::uint8_t id, AccessPointBand band, std::uint16_t channel) {
        // Made on the heap, so the reference that is returned stays good while the list grows.
        auto* accessPoint = new AccessPoint;
        accessPoint->bssid[0] = id;
        accessPoint->band = band;
        accessPoint->phyFlags = AccessPoint::PHY_N;
        accessPoint->channel = channel;
        state.accessPoints.push_back(accessPoint);
        return *accessPoint;
    }

    /// 100 sweeps in which the spans are busy for so many of them.
    template <std::size_t N>
    void sweep(SpectrumHistory<float, N>& history, FrequencyRange band,
               const std::vector<FrequencyRange>& spans, int busySweeps) {
        // The first busySweeps of the 100 carry the spans, so 75 means busy for 75 % of the time.
        // The times run from 1000 to 1099.
        for (int i = 0; i < 100; ++i) {
            std::array<float, N> levels;
            levels.fill(-95.0f);
            for (const FrequencyRange& span : spans) {
                const BinSpan busy = getBinSpan(band, N, span);
                if (i < busySweeps)
                    std::fill(levels.begin() + busy.first, levels.begin() + busy.last, -60.0f);
            }
            history.addData(levels, 1000 + i);
        }
        history.binCount = N;
    }

    AppState& state = *AppState::sharedInstance();
};

TEST_F(ChannelUtilization, GradesAndRecommendsAt2p4GHz) {
    AccessPoint& busy = listen(1, AccessPointBand::Band2p4GHz, 1);
    AccessPoint& quiet = listen(2, AccessPointBand::Band2p4GHz, 11);
    AccessPoint& other = listen(3, AccessPointBand::Band5GHz, 36);
    // An old recommendation, which must vanish because this access point is not on the selected
    // list.
    quiet.optimizedChannelHistory.push_back(3);
    state.wifiChannelStatistics.addBssidToSelectedList(busy.bssid.data());
    sweep(state.spectrum2p4GHz.history, {2400, 2500}, {{2402, 2422}}, 75);
    // Two rounds more than the ten recommendations that are kept.
    for (int i = 0; i < 12; ++i)
        calculateChannelUtilization(state);

    EXPECT_TRUE(busy.isGraded);
    // Busy in 75 of 100 sweeps leaves a grade of 25.
    EXPECT_NEAR(busy.gradePercent, 25, 0.01);
    EXPECT_EQ(quiet.gradePercent, 100);
    EXPECT_FALSE(other.isGraded);
    EXPECT_EQ(busy.optimizedChannelHistory.size(), 10u);
    EXPECT_EQ(busy.getBestOptimizedChannelFromHistory(), 5); // the first that is free of the busy span
    EXPECT_TRUE(quiet.optimizedChannelHistory.empty());

    const auto& channels = state.wifiChannelStatistics.channels24;
    // Three quarters busy, written as products to stay with whole numbers.
    EXPECT_EQ(channels[0].busy * 4, channels[0].samples * 3);
    EXPECT_EQ(channels[13].busy, 0u);
    EXPECT_GT(channels[13].samples, 0u);
}

TEST_F(ChannelUtilization, FindsTheGapFromTheChannelOffTheRaster) {
    AccessPoint& last = listen(1, AccessPointBand::Band2p4GHz, 14);
    state.wifiChannelStatistics.addBssidToSelectedList(last.bssid.data());
    // Free is only 2431 to 2453. Channel 7 fills 2432 to 2452, whereas 6 begins at 2427 and 8 ends
    // at 2457. Channel 14 itself lies 12 MHz above 13 instead of the usual 5.
    sweep(state.spectrum2p4GHz.history, {2400, 2500}, {{2400, 2431}, {2453, 2500}}, 100);
    calculateChannelUtilization(state);
    EXPECT_EQ(last.getBestOptimizedChannelFromHistory(), 7);
}

TEST_F(ChannelUtilization, MovesWholeBlocksAt5GHz) {
    state.spectrumSettings.frequencyBand = SpectrumSettings::BAND_5GHZ;
    AccessPoint& wide = listen(1, AccessPointBand::Band5GHz, 40);
    wide.bandwidth = AccessPointBandWidth::Width80;
    wide.channelSegment1 = 42;
    AccessPoint& lost = listen(2, AccessPointBand::Band5GHz, 169);
    state.wifiChannelStatistics.addBssidToSelectedList(wide.bssid.data());
    // The busy span covers the 80 MHz blocks 42 (5170 to 5250) and 58 (5250 to 5330), so block 106
    // is the next to offer room.
    sweep(state.spectrum5GHz.history, {5145, 5860}, {{5170, 5330}}, 100);
    calculateChannelUtilization(state);
    EXPECT_EQ(wide.gradePercent, 0);
    EXPECT_EQ(wide.getBestOptimizedChannelFromHistory(), 104); // second channel of block 106, as in block 42
    EXPECT_FALSE(lost.isGraded);
}

TEST_F(ChannelUtilization, NeedsEnoughSweeps) {
    const AccessPoint& accessPoint = listen(1, AccessPointBand::Band2p4GHz, 1);
    sweep(state.spectrum2p4GHz.history, {2400, 2500}, {{2402, 2422}}, 0);
    // Drops the sweep at 1000 and leaves 99, one fewer than the other tests grade with.
    state.spectrum2p4GHz.history.removeBefore(1001);
    calculateChannelUtilization(state);
    EXPECT_FALSE(accessPoint.isGraded);
}

} // namespace
