/*
 * Checks the lines of a plot's grid as plain coordinates, with nothing drawn. Tests pick out one
 * kind of line by the x at which it starts and ends, and compare the heights. Odd spacings,
 * offsets and sizes must still give a finite and sensible set of lines.
 */
#include "analyser/views/plot/Graticule.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// The frame is 1 point inside, which leaves 200 by 160, or eight divisions of 20 points in height.
constexpr engine::Size SIZE(202, 162);

/// Of the level lines that run from one x to another.
std::vector<float> getHeights(const Graticule& graticule, float from, float to) {
    std::vector<float> heights;
    for (const Graticule::Line& line : graticule.getLines(SIZE)) {
        // Lines that run from 197 to 201 are the right tics, 1 to 5 the left ones, 97 to 105 those
        // on the middle axis, and 1 to 201 the full width.
        if (line.from.x == from && line.to.x == to && line.from.y == line.to.y)
            heights.push_back(line.from.y);
    }
    return heights;
}

TEST(Graticule, DividesThePlotEvenlyUnlessItHasAUsableSpacing) {
    const Graticule::Division divisions[] = {{0, 0.2f}, {0, 0}, {0, -50}, {0, NAN}, {NAN, 50}, {0, INFINITY}};
    for (const Graticule::Division& division : divisions) {
        const Graticule graticule{.staticMode = false, .y = division, .altY = {}};
        EXPECT_THAT(getHeights(graticule, 197, 201), ElementsAre(1, 21, 41, 61, 81, 101, 121, 141));
    }
    // Without staticMode = false the given spacing of 50 is ignored and the eight divisions
    // remain.
    const Graticule fixed{.y = {0, 50}, .altY = {}};
    EXPECT_THAT(getHeights(fixed, 197, 201), SizeIs(8));
    // The short tics of the minor grid, five to each of the eight divisions.
    EXPECT_THAT(getHeights(fixed, 199, 201), SizeIs(40));
}

TEST(Graticule, MovesOnlyTheLeftTicsWithTheAlternateAxis) {
    Graticule graticule{
        .minorGrid = false, .hasAltYAxis = true, .staticMode = false, .y = {10, 60}, .altY = {2, 70}};
    EXPECT_THAT(getHeights(graticule, 1, 5), ElementsAre(2, 72, 142));
    EXPECT_THAT(getHeights(graticule, 197, 201), ElementsAre(10, 70, 130));
    EXPECT_THAT(getHeights(graticule, 97, 105), ElementsAre(10, 70, 130));
    EXPECT_THAT(getHeights(graticule, 1, 201), ElementsAre(10, 70, 130, 1)); // the last is the frame

    graticule.altY.spacing = 0;
    EXPECT_THAT(getHeights(graticule, 1, 5), SizeIs(8));
}

TEST(Graticule, EndsWhateverItIsGiven) {
    for (const float length : {0.0f, 2.0f, -5.0f, NAN, INFINITY})
        EXPECT_THAT(Graticule().getLines({length, length}), IsEmpty());
    // Near -1e30 a float cannot register a step of 50, so a loop that counted up from this offset
    // would never reach the plot.
    const Graticule farBelow{.staticMode = false, .y = {-1e30f, 50}, .altY = {}};
    EXPECT_LT(farBelow.getLines(SIZE).size(), 300u);
}

} // namespace
