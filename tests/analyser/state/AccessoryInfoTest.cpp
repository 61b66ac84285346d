/*
 * Checks what the description of an accessory derives: its capabilities from a product number, and
 * its level limits from calibration values. The product alone leaves the levels NaN; they become
 * numbers when the calibration of a band or of the power input is set.
 */
#include "analyser/state/AccessoryInfo.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using testing::ElementsAre;

TEST(AccessoryInfo, KnowsWhatEachProductCan) {
    struct Case {
        int product;
        // In the order sub-1 GHz, 2.4, 5 and 6 GHz, as the matcher below lists them.
        std::array<bool, 4> bands;
        bool power, challenge, polled;
        std::uint32_t bins2p4, usable2p4;
        std::size_t timeScales;
    };
    // Product 3 supports no band and still gets bin counts, so a count above zero does not mean
    // that the band can be swept.
    const Case cases[] = {{2, {false, true, false, false}, true, false, true, 100, 96, 18},
                          {6, {false, true, false, false}, true, false, false, 256, 245, 18},
                          {7, {false, true, true, false}, false, false, false, 256, 245, 0},
                          {10, {false, true, true, false}, false, true, false, 256, 245, 0},
                          {11, {true, false, false, false}, false, false, false, 0, 0, 0},
                          {12, {false, true, true, true}, false, true, false, 256, 245, 0},
                          {3, {false, false, false, false}, false, false, false, 256, 95, 0}};
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.product);
        AccessoryInfo info;
        info.setProduct(static_cast<std::uint8_t>(expected.product));
        EXPECT_THAT(expected.bands, ElementsAre(info.supportsSub1GHz, info.supports2p4GHz, info.supports5GHz,
                                                info.supports6E));
        EXPECT_EQ(info.supportPower, expected.power);
        EXPECT_EQ(info.challengeRequired, expected.challenge);
        EXPECT_EQ(info.polledData, expected.polled);
        EXPECT_EQ(info.binsPerSweep[AccessoryInfo::INDEX_2P4GHZ], expected.bins2p4);
        EXPECT_EQ(info.usableBinCount[AccessoryInfo::INDEX_2P4GHZ], expected.usable2p4);
        EXPECT_EQ(info.powerTimeScales.size(), expected.timeScales);
    }
}

TEST(AccessoryInfo, DerivesLevelsFromTheCalibration) {
    AccessoryInfo info;
    info.setProduct(12);
    EXPECT_TRUE(std::isnan(info.bandMinLevel[AccessoryInfo::INDEX_SUB1GHZ]));
    EXPECT_TRUE(std::isnan(info.powerMaxLevel));

    struct Case {
        AccessoryInfo::Calibration calibration;
        float low, high;
        std::uint32_t rows;
    };
    // The first two numbers are step and offset: the highest raw value gives 0.5 * 255 - 110 =
    // 17.5. The third cuts off the lowest raw values: 20 of them raise the minimum to 0.5 * 20 -
    // 110 = -100 and leave 256 - 20 = 236 rows. A negative one counts as 0.
    const Case cases[] = {{{0.5f, -110, 20}, -100, 17.5f, 236},
                          {{0.5f, -110, 0}, -110, 17.5f, 256},
                          {{0.5f, -110, -5}, -110, 17.5f, 256}};
    for (const auto& [calibration, low, high, rows] : cases) {
        info.setBandCalibration(AccessoryInfo::INDEX_5GHZ, calibration);
        EXPECT_EQ(info.bandMinLevel[AccessoryInfo::INDEX_5GHZ], low);
        EXPECT_EQ(info.bandMaxLevel[AccessoryInfo::INDEX_5GHZ], high);
        EXPECT_EQ(info.heatMapRows[AccessoryInfo::INDEX_5GHZ], rows);
    }
    // With a negative step the highest raw value is the weakest level: -0.25 * 255 = -63.75.
    info.setPowerCalibration({-0.25f, 0});
    EXPECT_EQ(info.powerMinLevel, -63.75f);
    EXPECT_EQ(info.powerMaxLevel, 0);
}

} // namespace
