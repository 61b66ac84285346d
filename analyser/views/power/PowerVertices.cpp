/*
 * Turns measured power levels into a flat list of x and level pairs for drawing. A sweep of 2 to
 * 400 samples first goes through a parametric spline, whose segments are checked for overshoot and
 * read at four places each; the denser levels then take the same path as unsmoothed ones. Longer
 * sweeps go straight to makeVertices, which spaces the levels evenly and sets them against the
 * right edge.
 */
#include "analyser/views/power/PowerVertices.h"

#include "analyser/state/SplineFit.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr std::size_t MOST_SAMPLES_SMOOTHED = 400;
constexpr std::array<float, 4> SEGMENT_STEPS{0.0f, 0.25f, 0.5f, 0.75f};

/// The level on the way from one sample (t = 0) to the next (t = 1).
struct Segment {
    float at(float t) const { return a1 + t * (a2 + t * (a3 + t * a4)); }

    float a1, a2, a3, a4;
};

/// A spline swings out before and after an edge, and would show levels that were never measured.
Segment withoutOvershoot(const Segment& curve) {
    constexpr float FLAT = 0.000001f;
    constexpr float MOST_OVERSHOOT = 0.1f; // of the segment's rise or fall
    const float start = curve.at(0), end = curve.at(1);
    const float rise = std::abs(end - start);
    // A nearly flat segment keeps its curve, as dividing by its rise would make the least bend
    // look large. For a rise from -50 to -40, a level of -38.5 lies 1.5 beyond, which is 0.15 of
    // the rise, so a straight line takes its place.
    const bool overshoots = rise > FLAT && std::ranges::any_of(SEGMENT_STEPS, [&](float t) {
                                const float level = curve.at(t);
                                const float beyond =
                                    std::max(std::min(start, end) - level, level - std::max(start, end));
                                return beyond / rise > MOST_OVERSHOOT;
                            });
    return overshoots ? Segment{start, end - start, 0, 0} : curve;
}

std::vector<float> smooth(std::span<const float> levels) {
    const int n = static_cast<int>(levels.size());
    // The bounds are inclusive and differ: points count from 0, coefficients from 1. free_matrix
    // must get the same bounds as matrix did.
    float** points = matrix(0, n, 0, 1);
    float** x = matrix(1, 4, 1, n + 1);
    float** y = matrix(1, 4, 1, n + 1);
    for (int i = 0; i < n; ++i) {
        points[i][0] = static_cast<float>(i);
        points[i][1] = levels[i];
    }
    fitparametricspline(n, points, x, y);

    std::vector<float> smoothed;
    smoothed.reserve(SEGMENT_STEPS.size() * levels.size());
    // n samples have n - 1 segments, each giving its start and three places within. The last
    // sample is added after the loop, so 400 samples make 4 * 399 + 1 = 1597 levels.
    for (int s = 1; s < n; ++s) {
        const Segment segment = withoutOvershoot({y[1][s], y[2][s], y[3][s], y[4][s]});
        for (const float t : SEGMENT_STEPS)
            smoothed.push_back(segment.at(t));
    }
    smoothed.push_back(levels.back());

    free_matrix(points, 0, n, 0, 1);
    free_matrix(x, 1, 4, 1, n + 1);
    free_matrix(y, 1, 4, 1, n + 1);
    return smoothed;
}

} // namespace

std::vector<float> makeSweepVertices(std::span<const float> levels, float width) {
    if (levels.size() < 2 || levels.size() > MOST_SAMPLES_SMOOTHED)
        return makeVertices(levels, levels.size(), width);
    const std::vector<float> smoothed = smooth(levels);
    return makeVertices(smoothed, smoothed.size(), width);
}

std::vector<float> makeVertices(std::span<const float> levels, std::size_t samplesAcross, float width) {
    const std::size_t count = std::min(levels.size(), samplesAcross);
    std::vector<float> vertices;
    // This also keeps samplesAcross - 1 from being zero or wrapping below.
    if (count < 2)
        return vertices;
    vertices.reserve(2 * count);
    const float spacing = width / static_cast<float>(samplesAcross - 1);
    // With 3 levels, 5 samples across and a width of 100, the spacing is 25 and the places start
    // at 2, so x runs 50, 75, 100.
    std::size_t place = samplesAcross - count;
    for (const float level : levels.last(count)) {
        vertices.push_back(spacing * static_cast<float>(place++));
        vertices.push_back(level);
    }
    return vertices;
}
