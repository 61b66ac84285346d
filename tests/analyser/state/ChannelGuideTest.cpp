/*
 * Checks the tables behind the channel guides: the edges of each channel, the primary Wi-Fi
 * channels inside a wider one, and the number of rows a guide takes. It also checks the frequency
 * range of a band. Guides and channels are passed as plain numbers, so unknown ones must give an
 * empty answer instead of reading outside a table.
 */
#include "analyser/state/ChannelGuide.h"
#include "analyser/state/AppState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using Settings = SpectrumSettings;
using testing::ElementsAre;

TEST(ChannelGuide, KnowsTheEdgesOfItsChannels) {
    struct Case {
        int guide;
        unsigned short channel;
        float low, high; // MHz
    };
    // Channel 1 of guide 1 is 22 MHz wide around 2412, so 2401 to 2423. In guide 4 the channel is
    // the upper part of its 40 MHz, in guide 5 the lower: channel 5 reaches down to 2402, channel
    // 9 up to 2482. The rows with 0, 0 name a guide or a channel that does not exist.
    const Case cases[] = {{1, 1, 2401, 2423},     {1, 14, 2473, 2495},
                          {2, 13, 2462, 2482},    {3, 6, 2427, 2447},
                          {4, 5, 2402, 2442},     {4, 13, 2442, 2482},
                          {5, 9, 2442, 2482},     {6, 26, 2479, 2481},
                          {7, 1, 2400.5, 2404.5}, {7, 20, 2495.5, 2499.5},
                          {8, 36, 5170, 5190},    {8, 165, 5815, 5835},
                          {9, 38, 5170, 5210},    {10, 155, 5735, 5815},
                          {11, 114, 5490, 5650},  {12, 7, 5945, 6025},
                          {12, 215, 6985, 7065},  {13, 207, 6905, 7065},
                          {0, 1, 0, 0},           {3, 14, 0, 0},
                          {14, 1, 0, 0},          {8, 37, 0, 0}};
    for (const auto& [guide, channel, expectedLow, expectedHigh] : cases) {
        // Starting at -1 shows that an unknown channel has its edges set to 0, not just left
        // alone.
        float low = -1, high = -1;
        AppState::getChannelFrequencyBoundary(Settings::ChannelGuide(guide), channel, &low, &high);
        // The function answers in kHz. These whole numbers are below 2^24, so a float holds them
        // exactly and they can be compared without tolerance.
        EXPECT_EQ(low, expectedLow * 1000) << guide << " " << channel;
        EXPECT_EQ(high, expectedHigh * 1000) << guide << " " << channel;
    }
    AppState::getChannelFrequencyBoundary(Settings::GUIDE_B, 1, nullptr, nullptr);
}

TEST(ChannelGuide, ListsTheWifiChannelsInsideAChannel) {
    const auto inside = AppState::getPrimaryWifiChannelsFromChannelGuide;
    EXPECT_THAT(inside(Settings::GUIDE_B, 14), ElementsAre(14));
    EXPECT_THAT(inside(Settings::GUIDE_2P4GHZ_20MHZ, 3), ElementsAre(3));
    // These 40 MHz reach from 2402 to 2442, and the channels whose own 20 MHz fit in are centred
    // on 2412 to 2432, which are 1 to 5.
    EXPECT_THAT(inside(Settings::GUIDE_2P4GHZ_40MHZ_ABOVE, 1), ElementsAre(1, 2, 3, 4, 5));
    EXPECT_THAT(inside(Settings::GUIDE_5GHZ_40MHZ, 38), ElementsAre(36, 40));
    EXPECT_THAT(inside(Settings::GUIDE_5GHZ_160MHZ, 50), ElementsAre(36, 40, 44, 48, 52, 56, 60, 64));
    EXPECT_THAT(inside(Settings::GUIDE_6E_80MHZ, 7), ElementsAre(1, 5, 9, 13));
    EXPECT_THAT(inside(Settings::GUIDE_6E_160MHZ, 207), testing::SizeIs(8));
    EXPECT_THAT(inside(Settings::GUIDE_ZIGBEE, 11), testing::IsEmpty());
    EXPECT_THAT(inside(Settings::GUIDE_CUSTOM, 1), testing::IsEmpty());
    // 36 is a primary channel but not the centre of a 40 MHz one, so the guide does not know it.
    EXPECT_THAT(inside(Settings::GUIDE_5GHZ_40MHZ, 36), testing::IsEmpty());
}

TEST(ChannelGuide, ListsItsChannelsAndRows) {
    EXPECT_THAT(AppState::getChannelsFromChannelGuide(Settings::GUIDE_5GHZ_80MHZ),
                ElementsAre(42, 58, 106, 122, 138, 155));
    EXPECT_TRUE(AppState::getChannelsFromChannelGuide(Settings::GUIDE_NONE).empty());
    // Indexed by the number of the guide; even guide 0, which has no channels, takes one row.
    const int rows[] = {1, 5, 5, 5, 9, 9, 1, 1, 1};
    for (int guide = 0; guide < int(std::size(rows)); ++guide)
        EXPECT_EQ(AppState::getNumRowsForChannelGuide(Settings::ChannelGuide(guide)), rows[guide]);
}

TEST(BandRange, CountsUnknownRegionsAsTheFirst) {
    EXPECT_EQ(getBandRange(Settings::BAND_6GHZ, Settings::REGION_USA).high, 7125);
    EXPECT_EQ(getBandRange(Settings::BAND_SUB1GHZ, Settings::REGION_433MHZ).low, 387);
    EXPECT_EQ(getBandRange(Settings::BAND_SUB1GHZ, Settings::DisplaySub1GHzBand(8)).low, 902);
}

} // namespace
