/*
 * Checks the containers that hold measured data between arrival and drawing: sweeps, heat map,
 * power curves, the stored reference and the channel statistics. They are limited in size, and
 * lists or maxima that belong together must change together when an entry is dropped. Flags such
 * as hasNewData tell the drawing side that there is something to do.
 */
#include "analyser/state/Histories.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using testing::ElementsAre;

TEST(SpectrumHistory, KeepsTheNewestSweepsAndTheirMaximum) {
    SpectrumHistory<float, 2> history;
    EXPECT_EQ(history.getMaximum(), -INFINITY);
    // The fourth sweep pushes out the first, and the maximum has to fall from -20 to -30 with it.
    // NaN does not count towards it. The timestamps are the levels without their sign, so they are
    // out of order on purpose.
    history.maxEntries = 3;
    for (const float level : {-20.0f, -50.0f, -30.0f, -60.0f})
        history.addData({level, NAN}, static_cast<unsigned long long>(-level));
    EXPECT_EQ(history.entries.size(), 3u);
    EXPECT_EQ(history.sweepCount, 3u);
    EXPECT_EQ(history.entries.front().timestamp, 50u);
    EXPECT_EQ(history.getMaximum(), -30);
    EXPECT_TRUE(history.hasNewData);

    history.entries.front().timestamp = 1;
    // The timestamps are now 1, 30 and 60, so the first two go and the sweep at -60 remains.
    history.removeBefore(35); // stops at the first that is new enough
    EXPECT_EQ(history.sweepCount, 1u);
    EXPECT_EQ(history.getMaximum(), -60);
}

TEST(SpectrumHeatMap, SumsEachColumnFromTheStrongestRowDown) {
    SpectrumHeatMapData map;
    // Three rows of two columns, filled with 1. Summing starts at the last row: the second column
    // holds 1, 1, 5 and becomes 7, 6, 5, stored row by row.
    map.changeDimension(3, 2, 1);
    map.counts[map.index(2, 1)] = 5;
    map.calculateCumilativeSum();
    EXPECT_THAT(map.counts, ElementsAre(3, 7, 2, 6, 1, 5));

    map.resetDataToValue(0);
    EXPECT_THAT(map.counts, testing::Each(0));
    // Sizes beyond the limits are cut to 256 times 1024 instead of being allocated.
    map.changeDimension(100000, 100000, 0);
    EXPECT_EQ(map.counts.size(), 256u * 1024u);
}

TEST(SpectrumHeatMap, NeverSumsTwice) {
    SpectrumHeatMapData drawn;
    drawn.countsAreCumulative = false; // the view has summed them in place
    drawn.requestRedraw();
    EXPECT_TRUE(drawn.updated && drawn.countsAreCumulative);

    SpectrumHeatMapData waiting;
    waiting.updated = true;
    // This map still waits to be drawn, so its counts are not summed yet. Marking them as
    // cumulative would make the view skip the sum; in the drawn map above, not marking them would
    // sum them again.
    waiting.requestRedraw();
    EXPECT_FALSE(waiting.countsAreCumulative);
}

TEST(PowerHistory, DropsTheOldestSweepFromAllListsAlike) {
    PowerHistory<float> power;
    for (int i = 0; i < 1001; ++i) {
        if (i == 1000) {
            // Filled just before the sweep that exceeds the limit of 1000, so that the loss of the
            // first entry shows in these lists too.
            power.processedHistory = {{0.0f}, {1.0f}};
            power.alpha = {0.0f, 1.0f};
        }
        power.addData({static_cast<float>(i)});
    }
    EXPECT_EQ(power.history.size(), 1000u);
    EXPECT_EQ(power.history.front().front(), 1);
    EXPECT_THAT(power.processedHistory, ElementsAre(ElementsAre(1.0f)));
    EXPECT_THAT(power.alpha, ElementsAre(1.0f));

    power.hasNewData = false;
    // Empty data is refused and must not announce anything new.
    EXPECT_FALSE(power.addRollingData({}));
    EXPECT_FALSE(power.hasNewData);
    EXPECT_TRUE(power.addRollingData({1.0f}));
}

TEST(ReferencePowerHistory, KeepsTheNewestSweep) {
    PowerHistory<float> power;
    power.history = {{1.0f}, {2.0f}, {3.0f}, {4.0f}};
    power.processedHistory = {{1.0f}, {2.0f}};
    power.alpha = {0.1f, 0.5f, 1.0f};
    power.rollingHistory = {7.0f};
    ReferencePowerHistory<float> reference;
    // The arguments are the time scale, the number of sweeps to keep and the roll points. Two of
    // the four sweeps are copied, but only the last processed curve and its alpha; the rolling
    // data is copied whole.
    reference.copyFromPowerHistory(power, 3, 2, 240);
    EXPECT_THAT(reference.history, ElementsAre(ElementsAre(3.0f), ElementsAre(4.0f)));
    EXPECT_THAT(reference.processedHistory, ElementsAre(ElementsAre(2.0f)));
    EXPECT_THAT(reference.alpha, ElementsAre(1.0f));
    EXPECT_THAT(reference.rollingHistory, ElementsAre(7.0f));
    EXPECT_EQ(reference.timeScaleIndex, 3);
    EXPECT_EQ(reference.maxRollPointsNeeded, 240u);
    EXPECT_TRUE(reference.isValid);

    // Copying an empty history must replace the old reference, not add to it.
    reference.copyFromPowerHistory({}, 0, 0, 240);
    EXPECT_TRUE(reference.history.empty());
}

TEST(WifiChannelStatistics, SelectsUpToTwentyAccessPoints) {
    WifiChannelStatistics statistics;
    unsigned char bssid[6] = {};
    // An address of zeros stands for no access point and is refused everywhere.
    EXPECT_FALSE(statistics.addBssidToSelectedList(bssid));
    EXPECT_FALSE(statistics.removeBssidFromSelectedList(bssid));
    EXPECT_FALSE(statistics.isSelected(bssid));
    for (bssid[5] = 1; bssid[5] <= 20; ++bssid[5])
        EXPECT_TRUE(statistics.addBssidToSelectedList(bssid));
    // The loop leaves 21 in the last byte, a new address for which the full list has no room.
    EXPECT_FALSE(statistics.addBssidToSelectedList(bssid));

    bssid[5] = 7;
    statistics.channels24[0].busy = 9;
    // Clears the counters, but the selection is the user's and stays.
    statistics.clear();
    EXPECT_EQ(statistics.channels24[0].busy, 0u);
    EXPECT_TRUE(statistics.isSelected(bssid));
    EXPECT_TRUE(statistics.removeBssidFromSelectedList(bssid));
    EXPECT_FALSE(statistics.isSelected(bssid));
    EXPECT_FALSE(statistics.removeBssidFromSelectedList(bssid));
}

} // namespace
