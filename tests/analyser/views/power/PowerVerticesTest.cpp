/*
 * Checks the functions that turn levels into a flat list of x and level pairs, one for whole
 * sweeps, which it may smooth, and one for rolling records, which it aligns to the right.
 */
#include "analyser/views/power/PowerVertices.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

TEST(PowerVertices, OnlyShortSweepsAreSmoothed) {
    // Fewer than two samples give nothing. Up to 400 samples, n of them give 4 (n - 1) + 1
    // vertices, so 2 become 5 and 400 become 1597; from 401 on there is one vertex for each
    // sample.
    for (const auto& [samples, vertexCount] : {std::pair(0, 0), {1, 0}, {2, 5}, {400, 1597}, {401, 401}}) {
        const std::vector<float> vertices = makeSweepVertices(std::vector<float>(samples, -7), 800);
        ASSERT_EQ(vertices.size(), 2 * vertexCount) << samples;
        for (int i = 0; i < vertexCount; ++i) {
            ASSERT_NEAR(vertices[2 * i], 800.0 * i / (vertexCount - 1), 0.001);
            ASSERT_FLOAT_EQ(vertices[2 * i + 1], -7);
        }
    }
}

TEST(PowerVertices, SmoothingKeepsTheSamplesAndDoesNotRingAtAnEdge) {
    const auto levelsOf = [](const std::vector<float>& samples) {
        const std::vector<float> vertices = makeSweepVertices(samples, 100);
        std::vector<float> levels;
        for (std::size_t i = 1; i < vertices.size(); i += 2)
            levels.push_back(vertices[i]);
        // Three vertices are added after each sample but the last, so sample i is found again at
        // index 4 i.
        for (std::size_t i = 0; i < samples.size(); ++i)
            EXPECT_FLOAT_EQ(levels.at(4 * i), samples[i]);
        return levels;
    };
    // Before the edge the spline would dip below the gentle slope.
    const std::vector<float> edge = levelsOf({-30.02f, -30.01f, -30, -10, -9.99f});
    EXPECT_TRUE(std::ranges::is_sorted(edge));
    // Between equal samples it keeps its curve.
    EXPECT_GT(levelsOf({-30, -20, -20, -30})[6], -19.99f);
}

TEST(PowerVertices, ARollingRecordEndsAtTheRightEdge) {
    using testing::ElementsAre;
    const std::vector<float> levels{-1, -2, -3};
    // Five points across 100 are 25 apart, so three samples start at 50. With room for two, the
    // oldest sample is dropped, and a single point has no spacing.
    EXPECT_THAT(makeVertices(levels, 5, 100), ElementsAre(50, -1, 75, -2, 100, -3));
    EXPECT_THAT(makeVertices(levels, 2, 100), ElementsAre(0, -2, 100, -3));
    EXPECT_THAT(makeVertices(levels, 1, 100), testing::IsEmpty());
}

} // namespace
