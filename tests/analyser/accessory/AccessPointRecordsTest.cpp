#include "analyser/accessory/AccessPointRecords.h"

#include "analyser/state/AccessPoint.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

namespace {

using Band = AccessPointBand;
using Width = AccessPointBandWidth;

class AccessPointRecords : public testing::Test {
protected:
    ~AccessPointRecords() override {
        for (const AccessPoint* accessPoint : list)
            delete accessPoint;
    }

    std::vector<AccessPoint*> list;
};

TEST_F(AccessPointRecords, KeepWhatWasHeard) {
    AccessPoint heard;
    heard.bssid = {1, 2, 3, 4, 5, 6};
    heard.ssidLength = 3;
    std::copy_n("abc", 3, heard.ssid.begin());
    heard.networkType = AccessPointType::Infrastructure;
    heard.band = Band::Band5GHz;
    heard.phyFlags = AccessPoint::PHY_AC;
    heard.channel = 36;
    heard.channelSegment1 = 42;
    heard.maxDataRate = 866700;
    heard.bandwidth = Width::Width80;
    heard.security = AccessPointSecurity::Wpa2;
    heard.rssi = -61.5f;
    AccessPoint unknown;
    const std::vector<std::uint8_t> bytes = encodeAccessPoints({&heard, &unknown});

    ASSERT_EQ(bytes.size(), 4u + 2 * 68);
    EXPECT_THAT(std::vector(bytes.begin(), bytes.begin() + 14),
                testing::ElementsAre(0, 1, 0, 2, 1, 2, 3, 4, 5, 6, 1, 3, 'a', 'b'));
    EXPECT_THAT(std::vector(bytes.begin() + 44, bytes.begin() + 64),
                testing::ElementsAre(1, 0x10, 3, 0, 4, 255, 0, 36, 0, 0, 0, 0, 0, 0, 0, 42, 0, 0, 0, 0));
    ASSERT_TRUE(decodeAccessPoints(bytes.data(), bytes.size(), &list));
    ASSERT_EQ(list.size(), 2u);
    EXPECT_EQ(encodeAccessPoints(list), bytes);
    EXPECT_EQ(list[0]->getSSID(), "abc");
    EXPECT_EQ(list[1]->bandwidth, Width::Unknown);
    EXPECT_EQ(list[1]->security, AccessPointSecurity::Unknown);
}

TEST_F(AccessPointRecords, HoldWhatTheyReadWithinItsLimits) {
    AccessPoint heard;
    std::vector<std::uint8_t> bytes = encodeAccessPoints({&heard, &heard});
    bytes[4 + 7] = 40;       // length of the SSID
    bytes[4 + 42] = 7;       // width
    bytes[4 + 65] = 0x80;    // level, now infinite
    bytes[4 + 68 + 40] = 99; // band of the second
    ASSERT_TRUE(decodeAccessPoints(bytes.data(), bytes.size(), &list));
    ASSERT_EQ(list.size(), 1u);
    EXPECT_EQ(list[0]->ssidLength, 32);
    EXPECT_EQ(list[0]->bandwidth, Width::Unknown);
    EXPECT_TRUE(std::isnan(list[0]->rssi));

    EXPECT_FALSE(decodeAccessPoints(bytes.data(), bytes.size() - 1, &list));
    EXPECT_FALSE(decodeAccessPoints(bytes.data(), 3, &list));
    bytes[1] = 2; // version
    EXPECT_FALSE(decodeAccessPoints(bytes.data(), bytes.size(), &list));
    EXPECT_EQ(list.size(), 1u);
}

} // namespace
