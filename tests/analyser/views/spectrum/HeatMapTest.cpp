/*
 * Paints a grid of one column with known counts and compares the two images, a fill of constant
 * opacity and a density whose opacity follows the count of the cell itself.
 */
#include "analyser/views/spectrum/HeatMap.h"

#include "analyser/state/ColorMap.h"

#include <gtest/gtest.h>

namespace {

using engine::Color4B;

TEST(HeatMap, ColoursACellByTheSweepsThatReachedItAndFadesItByThoseInIt) {
    SpectrumHeatMapData grid;
    grid.changeDimension(236, 1, 0);
    grid.counts[200] = 1;
    grid.counts[100] = 18;
    grid.counts[50] = 19;
    grid.counts[10] = 20;
    // The sums run from the top level down and choose the colour: 1 at level 200, 19 at level 100
    // and 38 at level 50, where the last colour is reached. Level 150 has a sum but no count, so
    // its density is transparent.
    grid.calculateCumilativeSum();
    CellImage fill, density;
    paintHeatMap(grid, SpectrumSettings::COLOR_FIRE, fill, density);

    const ColorMap colors = ColorMap::fire(236);
    const struct {
        std::size_t level, color;
        std::uint8_t alpha;
    } cases[] = {{200, 0, 89}, {150, 0, 0}, {100, 216, 237}, {50, 235, 246}, {10, 235, 255}, {0, 235, 0}};
    for (const auto& [level, color, alpha] : cases) {
        // The images start with the highest level, so the rows run against the levels.
        EXPECT_EQ(fill.cells[235 - level], Color4B(colors.getColor(color), 85)) << level;
        EXPECT_EQ(density.cells[235 - level], Color4B(colors.getColor(color), alpha)) << level;
    }
    EXPECT_EQ(fill.cells[235 - 201], Color4B());
}

} // namespace
