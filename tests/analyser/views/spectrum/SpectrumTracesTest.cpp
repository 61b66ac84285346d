/*
 * Checks how the raw, decay, average, maximum and minimum traces follow from a history of sweeps,
 * how peaks are ranked, and how traces are read between bins. The fixture keeps its history, data
 * and timing through a whole test, so what a pass returns depends on the passes before it.
 */
#include "analyser/views/spectrum/SpectrumTraces.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using testing::Each;
using testing::ElementsAre;
using testing::Field;

class SpectrumTracesTest : public testing::Test {
protected:
    /// The five traces at the first bin, after a pass that found these sweeps.
    std::vector<float> pass(std::initializer_list<float> levels) {
        for (const float level : levels)
            history.addData({level, -100}, 0);
        deriveTraces(history, timing, data);
        std::vector<float> traces;
        for (const auto* trace : getTraces(data))
            traces.push_back(trace->front());
        return traces;
    }

    SpectrumHistory<float, 2> history;
    SpectrumData<float, 2> data;
    // With a sweep every 0.5 s, the hold covers 1 / 0.5 = 2 sweeps and the average 1.5 / 0.5 = 3.
    TraceTiming timing{.sweepPeriod = 0.5f, .decayHold = 1, .decayRate = 2, .averagePeriod = 1.5f};
};

TEST_F(SpectrumTracesTest, FollowTheSweeps) {
    // Raw, decay, average, maximum, minimum
    EXPECT_THAT(pass({-60}), Each(-60));
    EXPECT_THAT(pass({-30}), ElementsAre(-30, -30, -45, -30, -60));
    EXPECT_THAT(pass({-90}), ElementsAre(-90, -30, -60, -30, -90));
    // The -30 is now two sweeps old and out of the hold, so the decay drops by 2 to -32. The
    // average takes -30, -90 and -75 and gives -65.
    EXPECT_THAT(pass({-75}), ElementsAre(-75, -32, -65, -30, -90));
    // Deriving again without a new sweep must not let the decay fall a second time.
    EXPECT_THAT(pass({}), ElementsAre(-75, -32, -65, -30, -90));

    history.clear();
    pass({});
    EXPECT_EQ(data.binCount, 0u);
    EXPECT_THAT(pass({-50}), Each(-50));
}

TEST_F(SpectrumTracesTest, GoOnWhenTheirWindowsAreShorterThanASweep) {
    timing.sweepPeriod = 1.75f;
    pass({-60});
    // Hold and average are both shorter than one sweep and count as one, so the average is -80
    // alone and the decay falls once, from -60 to -62.
    EXPECT_THAT(pass({-80}), ElementsAre(-80, -62, -80, -60, -80));

    for (const float time : {-1.0f, 0.0f, NAN})
        EXPECT_EQ(timing.countSweeps(time, 7), 1u);
    for (const float time : {1e30f, INFINITY})
        EXPECT_EQ(timing.countSweeps(time, 7), 7u);
}

TEST_F(SpectrumTracesTest, StartAnewWhenSweepsGetLonger) {
    history.binCount = 1;
    pass({-30});
    history.binCount = 2;
    // With another bin count the -30 must not survive, not even in the maximum.
    EXPECT_THAT(pass({-60}), Each(-60));
}

TEST(FindPeaks, GivesTheStrongestBinsAndOfEqualOnesTheLowerFirst) {
    const auto bin = [](int index) { return Field(&PeakData::index, index); };
    const float levels[] = {-50, NAN, -40, -40, -60, -30, -40};
    // Five places are filled, so bin 4 with -60 drops out, and the NAN in bin 1 is never a peak.
    EXPECT_THAT(findPeaks(levels), ElementsAre(bin(5), bin(2), bin(3), bin(6), bin(0)));
    EXPECT_THAT(findPeaks(std::span(levels).first(3)),
                ElementsAre(bin(2), bin(0), bin(-1), bin(-1), bin(-1)));
}

TEST(SpectrumTraces, AreReadBetweenTheirBins) {
    SpectrumTraces traces;
    traces.levels.fill({-80, -40, -60});
    const struct {
        float fraction;
        std::size_t bin;
        float level;
    } cases[] = {{0, 0, -80}, {0.75f, 1, -50}, {1, 2, -60}, {7, 2, -60}, {-1, 0, -80}, {NAN, 0, -80}};
    for (const auto& [fraction, bin, level] : cases) {
        EXPECT_EQ(traces.read(fraction).bin, bin) << fraction;
        EXPECT_THAT(traces.read(fraction).levels, Each(level)) << fraction;
    }
}

} // namespace
