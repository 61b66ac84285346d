#include "analyser/analytics/Analytics.h"

#include "analyser/state/AppState.h"
#include "engine/files/UserDefault.h"
#include "tests/analyser/analytics/LoopbackServer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

namespace {

constexpr const char* HOST = "127.0.0.1";
constexpr std::size_t PACKET_SIZE = 80;

std::size_t countStoredPackets() {
    return static_cast<std::size_t>(
               engine::UserDefault::getInstance()->getDataForKey("analytics_queue").getSize()) /
           PACKET_SIZE;
}

class AnalyticsTest : public testing::Test {
protected:
    AnalyticsTest() { engine::UserDefault::getInstance()->deleteValueForKey("analytics_queue"); }

    LoopbackServer server;
};

TEST_F(AnalyticsTest, ReportsAConnectionAtOnce) {
    AppState* state = AppState::sharedInstance();
    AccessoryInfo accessory;
    accessory.productId = 12;
    accessory.fpgaVersion = 9;
    state->setAccessoryInfo(accessory);
    state->analyticsState.referenceGrabCount = 0x1234;
    state->spectrumSettings.frequencyBand = SpectrumSettings::BAND_6GHZ;
    state->recordFirstDemoRun();

    Analytics analytics(HOST, server.port);
    analytics.startAcquisition(true);
    const std::vector<std::uint8_t> packet = server.receive();
    ASSERT_EQ(packet.size(), PACKET_SIZE);
    EXPECT_EQ(std::vector<int>(packet.begin(), packet.begin() + 4), (std::vector<int>{80, 0, 7, 0}));
    std::int64_t timestamp;
    std::memcpy(&timestamp, &packet[20], sizeof timestamp);
    EXPECT_NEAR(static_cast<double>(timestamp), static_cast<double>(AppState::getTimestamp()), 60000);
    std::uint32_t firstRun;
    std::memcpy(&firstRun, &packet[28], sizeof firstRun);
    EXPECT_EQ(firstRun, state->getFirstDemoRun());
    EXPECT_EQ(packet[36], 12);
    EXPECT_EQ(packet[39], 9);
    EXPECT_EQ(packet[56], 0x34);
    EXPECT_EQ(packet[57], 0x12);
    EXPECT_EQ(packet[60], 3);
    EXPECT_EQ(std::vector<int>(packet.begin() + 62, packet.begin() + 72),
              (std::vector<int>{3, 8, 13, 5, 5, 5, 5, 5, 5, 5}));
    analytics.endThread();
    EXPECT_EQ(countStoredPackets(), 0u);
}

TEST_F(AnalyticsTest, KeepsWhatCouldNotBeSentForTheNextTime) {
    const int port = server.port;
    server.stop();
    {
        Analytics analytics(HOST, port);
        analytics.startAcquisition(false);
        analytics.forceAcquire();
        analytics.forceAcquire();
        analytics.stopAcquisition();
        analytics.forceAcquire(); // too late
        EXPECT_EQ(countStoredPackets(), 2u);
    }
    LoopbackServer reachable;
    Analytics analytics(HOST, reachable.port);
    analytics.startAcquisition(true);
    const std::vector<std::uint8_t> packets = reachable.receive();
    ASSERT_EQ(packets.size(), 3 * PACKET_SIZE);
    EXPECT_EQ(packets[3], 2); // forced
    EXPECT_EQ(packets[2 * PACKET_SIZE + 3], 0);
}

TEST_F(AnalyticsTest, KeepsADayOfPacketsAtMost) {
    Analytics analytics(HOST, server.port);
    analytics.startAcquisition(false);
    for (int i = 0; i < 1445; ++i)
        analytics.forceAcquire();
    analytics.stopAcquisition();
    EXPECT_EQ(countStoredPackets(), 1440u);
}

TEST_F(AnalyticsTest, StaysQuietWithoutAServer) {
    Analytics analytics("", server.port);
    analytics.startAcquisition(true);
    analytics.forceAcquire();
    analytics.endThread();
    EXPECT_EQ(countStoredPackets(), 0u);
}

} // namespace
