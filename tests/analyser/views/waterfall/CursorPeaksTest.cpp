/*
 * Checks the peak searches behind the waterfall cursors, both across the bins of one row of time
 * and through the sweeps of one bin. The results are compared as lists of indices, strongest
 * first.
 */
#include "analyser/views/waterfall/CursorPeaks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<int> getIndices(const PeakList& peaks) {
    std::vector<int> indices;
    for (const PeakData& peak : getStrongest(peaks, peaks.size()))
        indices.push_back(peak.index);
    return indices;
}

TEST(CursorPeaks, OfARowIncludeTheFirstSweepAfterIt) {
    SpectrumHistory<float, 4> history;
    history.addData({-10, -90, -90, -90}, 999);
    history.addData({-90, -50, -90, -50}, 1000);
    history.addData({-90, -90, -40, NAN}, 5000);
    history.addData({-10, -90, -90, -90}, 5001);
    // The row holds the sweep at 1000 and also takes in the next one, at 5000, which gives bin 2
    // its -40. The sweeps at 999 and 5001 stay out, and the NAN does not hide the -50 in bin 3.
    EXPECT_THAT(getIndices(findPeaksInRow(history, 1000, 2000, -85)), ElementsAre(2, 1, 3));
    // A sweep after the row counts only if the row has one of its own.
    EXPECT_THAT(getIndices(findPeaksInRow(history, 2000, 3000, -85)), IsEmpty());
    EXPECT_THAT(getIndices(findPeaksInRow(history, 6000, 7000, -85)), IsEmpty());
}

TEST(CursorPeaks, OfABinStayThoseOfANewSearchWhileTheHistoryChanges) {
    SpectrumHistory<float, 2> history;
    BinPeaks kept;
    std::minstd_rand random;
    unsigned long long now = 1000;
    // The generator has its default seed, so each run repeats the same changes. Sweeps may share a
    // time, and bin and threshold change at different intervals, so that the kept peaks meet many
    // combinations.
    for (unsigned pass = 0; pass < 2000; ++pass) {
        if (pass % 300 == 0)
            history.clear();
        for (auto sweeps = random() % 4; sweeps > 0; --sweeps)
            history.addData({-90.0f + random() % 20, -90.0f + random() % 20}, now += random() % 2);
        // The limit lies between now - 37 and now + 2, so at times this removes every sweep.
        history.removeBefore(now - random() % 40 + 2);
        const std::size_t bin = pass / 70 % 2;
        const float threshold = pass / 110 % 2 ? -85 : -72;
        ASSERT_EQ(getIndices(kept.find(history, bin, threshold)),
                  getIndices(BinPeaks().find(history, bin, threshold)))
            << pass;
    }
}

} // namespace
