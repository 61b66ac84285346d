/*
 * Draws a smooth curve through points by treating x and y as two separate functions of the
 * distance travelled along the chords. The chord lengths come first, a tridiagonal solve for x and
 * another for y then give the curvatures, and these become cubic coefficients. The tables use the
 * index ranges that matrix provides: points count from 0, coefficients from 1.
 */
#include "analyser/state/SplineFit.h"

#include "engine/base/Assert.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <new>
#include <vector>

float** matrix(long rowLow, long rowHigh, long columnLow, long columnHigh) {
    const auto rows = static_cast<std::size_t>(rowHigh - rowLow + 1);
    const auto columns = static_cast<std::size_t>(columnHigh - columnLow + 1);
    auto** m = new (std::nothrow) float*[rows];
    auto* cells = new (std::nothrow) float[rows * columns]();
    ENGINE_ASSERT(m && cells, "No memory for a matrix");
    // The shift lets callers use their own bounds: with columns 1 to 4, m[row][1] is the row's
    // first cell.
    for (std::size_t row = 0; row < rows; ++row)
        m[row] = cells + row * columns - columnLow;
    return m - rowLow;
}

void free_matrix(float** m, long rowLow, long, long columnLow, long) {
    // The cells go first, because their address is read out of the row table.
    delete[](m[rowLow] + columnLow);
    delete[](m + rowLow);
}

namespace {

/// Second derivatives at the points of a natural spline with the given distances between them.
std::vector<float> getCurvatures(int n, float** points, int axis, const std::vector<float>& distances) {
    std::vector<float> curvatures(n);
    std::vector<float> upper(n); // of the tridiagonal system, eliminated from the top
    // Both end curvatures stay zero, as a natural spline requires. upper[0] is zero too, so the
    // first inner point needs no special case.
    for (int i = 1; i < n - 1; ++i) {
        const float before = distances[i];
        const float after = distances[i + 1];
        const float bend = 6 * ((points[i + 1][axis] - points[i][axis]) / after -
                                (points[i][axis] - points[i - 1][axis]) / before);
        const float pivot = 2 * (before + after) - before * upper[i - 1];
        upper[i] = after / pivot;
        curvatures[i] = (bend - before * curvatures[i - 1]) / pivot;
    }
    for (int i = n - 2; i > 0; --i)
        curvatures[i] -= upper[i] * curvatures[i + 1];
    return curvatures;
}

} // namespace

void fitparametricspline(int n, float** points, float** xCoefficients, float** yCoefficients) {
    if (n < 2)
        return;
    std::vector<float> distances(n); // entry s: from point s - 1 to point s
    for (int s = 1; s < n; ++s) {
        const float chord = std::hypot(points[s][0] - points[s - 1][0], points[s][1] - points[s - 1][1]);
        // Coinciding points would otherwise cause a division by zero.
        distances[s] = std::max(chord, 1e-6f);
    }
    for (const int axis : {0, 1}) {
        float** coefficients = axis == 0 ? xCoefficients : yCoefficients;
        const std::vector<float> curvatures = getCurvatures(n, points, axis, distances);
        for (int s = 1; s < n; ++s) {
            const float start = points[s - 1][axis];
            const float square = distances[s] * distances[s];
            const float m0 = curvatures[s - 1];
            const float m1 = curvatures[s];
            coefficients[1][s] = start;
            // The squared distance converts derivatives by length into derivatives by t. The four
            // coefficients add up to the end point at t = 1.
            coefficients[2][s] = points[s][axis] - start - square * (2 * m0 + m1) / 6;
            coefficients[3][s] = square * m0 / 2;
            coefficients[4][s] = square * (m1 - m0) / 6;
        }
    }
}
