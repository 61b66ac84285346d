/*
 * Checks what an access point derives from its fields: the frequency span of its channel in MHz,
 * and the channel that its history recommends. Both tests walk through a table and fill a new
 * object for each row, so no row depends on another.
 */
#include "analyser/state/AccessPoint.h"

#include <gtest/gtest.h>

namespace {

using Band = AccessPointBand;
using Width = AccessPointBandWidth;
using Side = AccessPointSideband;

TEST(AccessPoint, KnowsTheSpanOfItsChannel) {
    struct Case {
        Band band;
        int flags, channel;
        Width width;
        Side sideband;
        int segment1, segment2;
        float low, high; // 0, 0: no span
    };
    constexpr int B = AccessPoint::PHY_B, N = AccessPoint::PHY_N, AX = AccessPoint::PHY_AX;
    // At 5 GHz, channel 36 is centred on 5180, so 20 MHz reach from 5170 to 5190. At 40 MHz the
    // sideband tells which half the channel is: 36 as the lower and 40 as the upper half both give
    // 5170 to 5210. Segment 42 is centred on 5210, so 80 MHz reach from 5170 to 5250. Without a
    // segment, 80 MHz have no span at 5 GHz, while at 6 GHz channel 37 is enough to find its
    // block.
    const Case cases[] = {
        {Band::Band2p4GHz, B, 13, Width::Width20, Side::None, 0, 0, 2461, 2483},
        {Band::Band2p4GHz, B, 14, Width::Width20, Side::None, 0, 0, 2473, 2495},
        {Band::Band2p4GHz, B | N, 1, Width::Unknown, Side::None, 0, 0, 2402, 2422},
        {Band::Band2p4GHz, N, 6, Width::Width40, Side::Lower, 0, 0, 2427, 2467},
        {Band::Band2p4GHz, N, 11, Width::Width40, Side::Upper, 0, 0, 2432, 2472},
        {Band::Band2p4GHz, N, 11, Width::Width40, Side::Lower, 0, 0, 2442, 2482},
        {Band::Band2p4GHz, N | AX, 6, Width::Width40, Side::Lower, 0, 0, 2426, 2448},
        {Band::Band2p4GHz, N, 0, Width::Width20, Side::None, 0, 0, 0, 0},
        {Band::Band5GHz, N, 36, Width::Width20, Side::None, 0, 0, 5170, 5190},
        {Band::Band5GHz, N, 36, Width::Width40, Side::Lower, 0, 255, 5170, 5210},
        {Band::Band5GHz, N, 40, Width::Width40, Side::Upper, 0, 0, 5170, 5210},
        {Band::Band5GHz, N, 36, Width::Width40, Side::Lower, 38, 0, 5170, 5210},
        {Band::Band5GHz, N, 36, Width::Width80, Side::Lower, 42, 0, 5170, 5250},
        {Band::Band5GHz, N, 36, Width::Width80, Side::Lower, 42, 50, 5170, 5330},
        {Band::Band5GHz, N, 36, Width::Width160, Side::Lower, 42, 106, 5290, 5450},
        {Band::Band5GHz, N, 36, Width::Width80, Side::Lower, 0, 0, 0, 0},
        {Band::Band5GHz, N, 169, Width::Width20, Side::None, 0, 0, 0, 0},
        {Band::Band6GHz, AX, 37, Width::Width80, Side::None, 0, 0, 6105, 6185},
        {Band::Band6GHz, AX, 2, Width::Width20, Side::None, 0, 0, 0, 0},
    };
    for (const Case& expected : cases) {
        // The difference of the addresses is the row number. This needs the loop to bind a
        // reference into the array, not a copy.
        SCOPED_TRACE(testing::Message() << "case " << &expected - cases);
        AccessPoint accessPoint;
        accessPoint.band = expected.band;
        accessPoint.phyFlags = static_cast<std::uint8_t>(expected.flags);
        accessPoint.channel = static_cast<std::uint16_t>(expected.channel);
        accessPoint.bandwidth = expected.width;
        accessPoint.sideband = expected.sideband;
        accessPoint.channelSegment1 = expected.segment1;
        accessPoint.channelSegment2 = expected.segment2;
        float low = 0, high = 0;
        EXPECT_EQ(accessPoint.getAccessPointFrequencyBoundary(&low, &high), expected.high > 0);
        EXPECT_EQ(low, expected.low);
        EXPECT_EQ(high, expected.high);
    }
}

TEST(AccessPoint, RecommendsTheMostFrequentChannel) {
    // Entries of 0 and 255 are not counted, so a single 3 beats three zeros, and a history without
    // other entries gives 0. The tie between 6 and 11 goes to 11.
    const std::pair<std::vector<int>, int> cases[] = {
        {{}, 0}, {{0, 255, 0}, 0}, {{1, 6, 6, 1, 1}, 1}, {{6, 11, 6, 11}, 11}, {{0, 0, 0, 3}, 3}};
    for (const auto& [history, best] : cases) {
        AccessPoint accessPoint;
        for (const int channel : history)
            accessPoint.optimizedChannelHistory.push_back(static_cast<std::uint8_t>(channel));
        EXPECT_EQ(accessPoint.getBestOptimizedChannelFromHistory(), best);
    }
}

} // namespace
