/*
 * Fits a parametric cubic spline through five corners and checks the coefficients themselves. The
 * fixture owns the matrices: a test fills the points through fit, which writes the polynomials for
 * x and y, and at evaluates one of them within a segment.
 */
#include "analyser/state/SplineFit.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

class SplineFitTest : public testing::Test {
protected:
    static constexpr int N = 5;

    ~SplineFitTest() override {
        // Each matrix has to be freed with the bounds it was allocated with, since its indices
        // need not start at zero.
        free_matrix(points, 0, N, 0, 1);
        free_matrix(x, 1, 4, 1, N + 1);
        free_matrix(y, 1, 4, 1, N + 1);
    }

    void fit(const float (&corners)[N][2]) {
        for (int i = 0; i < N; ++i) {
            points[i][0] = corners[i][0];
            points[i][1] = corners[i][1];
        }
        fitparametricspline(N, points, x, y);
    }
    static float at(float** c, int s, float t) {
        // Row 1 holds the constant term and row 4 the cubic one; t runs from 0 to 1 within segment
        // s, whose numbers start at 1.
        return c[1][s] + t * (c[2][s] + t * (c[3][s] + t * c[4][s]));
    }

    float** points = matrix(0, N, 0, 1);
    float** x = matrix(1, 4, 1, N + 1);
    float** y = matrix(1, 4, 1, N + 1);
};

TEST_F(SplineFitTest, PassesSmoothlyThroughEveryPoint) {
    const float corners[N][2] = {{0, 0}, {3, 4}, {4, 4}, {10, -4}, {10, 0}};
    fit(corners);
    for (int s = 1; s < N; ++s) {
        for (const int end : {0, 1}) {
            EXPECT_NEAR(at(x, s, end), corners[s - 1 + end][0], 1e-4);
            EXPECT_NEAR(at(y, s, end), corners[s - 1 + end][1], 1e-4);
        }
    }
    // Slope and bend over the chord's length do not jump at an inner point, and the ends are straight.
    const auto chord = [&](int s) {
        // Segment s joins corners s - 1 and s. The four chords here are 5, 1, 10 and 4 long,
        // uneven enough to show a fit that ignores their length.
        return std::hypot(corners[s][0] - corners[s - 1][0], corners[s][1] - corners[s - 1][1]);
    };
    for (float** c : {x, y}) {
        for (int s = 1; s + 1 < N; ++s) {
            const float before = chord(s), after = chord(s + 1);
            // Every segment has its own t from 0 to 1, so slopes compare only after division by
            // the chord, and bends after division by its square. The left side is taken at t = 1,
            // the right side at t = 0.
            EXPECT_NEAR((c[2][s] + 2 * c[3][s] + 3 * c[4][s]) / before, c[2][s + 1] / after, 1e-3);
            EXPECT_NEAR((2 * c[3][s] + 6 * c[4][s]) / (before * before), 2 * c[3][s + 1] / (after * after),
                        1e-3);
        }
        EXPECT_EQ(c[3][1], 0);
        EXPECT_NEAR(c[3][N - 1] + 3 * c[4][N - 1], 0, 1e-3);
    }
}

TEST_F(SplineFitTest, StandsPointsOnTopOfEachOther) {
    // The chords are 0, 0, 1 and 0 long, so a division by the bare length would give values that
    // are not finite.
    fit({{1, 1}, {1, 1}, {1, 1}, {2, 1}, {2, 1}});
    for (int s = 1; s < N; ++s)
        EXPECT_TRUE(std::isfinite(at(x, s, 0.5f)) && std::isfinite(at(y, s, 0.5f)));
}

} // namespace
