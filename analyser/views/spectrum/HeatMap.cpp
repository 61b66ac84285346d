/*
 * Paints the heat map as two layers of cells and lays them over the plot. Data passes through
 * three steps: takeCounts copies the shared grid of running sums, paint turns the copy into a fill
 * and a density image, and place stretches both sprites over the same rectangle. The steps are
 * separate so that the lock is needed only for the copy. place relies on the size of the painted
 * images, so it has nothing to show before the first paint.
 */
#include "analyser/views/spectrum/HeatMap.h"

#include "analyser/state/ColorMap.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/backend/ProgramState.h"

#include <algorithm>
#include <array>
#include <utility>

using namespace engine;

namespace {

constexpr unsigned FULL_COUNT = 20; // sweeps from which on a cell looks the same
constexpr std::uint8_t FILL_ALPHA = 85;

// Indexed by a number of sweeps, from 0 to FULL_COUNT; larger counts are clamped to the last entry
// by the reader.
template <class T>
using ByCount = std::array<T, FULL_COUNT + 1>;

// Entry 0 keeps the default colour, for cells that no sweep reached. The step is a whole number:
// with 256 colours it is 255 / 19 = 13, so 2 sweeps take colour 13 and 19 sweeps colour 234. The
// last entry is set apart to reach the very last colour.
ByCount<Color4B> makeFillColors(const ColorMap& map) {
    const unsigned last = map.getColorsCount() - 1;
    ByCount<Color4B> colors{};
    for (unsigned count = 1; count < FULL_COUNT; ++count)
        colors[count] = Color4B(map.getColor(last / (FULL_COUNT - 1) * (count - 1)), FILL_ALPHA);
    colors.back() = Color4B(map.getColor(last), FILL_ALPHA);
    return colors;
}

// One sweep gives 0.35 * 255, cut to 89, so that even a single hit can be seen; 10 sweeps give
// 167, and 20 or more 255. A cell without a sweep of its own stays at 0.
constexpr ByCount<std::uint8_t> DENSITY_ALPHAS = [] {
    constexpr double FAINTEST = 0.35;
    ByCount<std::uint8_t> alphas{};
    for (unsigned count = 1; count < FULL_COUNT; ++count)
        alphas[count] =
            static_cast<std::uint8_t>(((count - 1) * (1 - FAINTEST) / (FULL_COUNT - 1) + FAINTEST) * 255);
    alphas.back() = 255;
    return alphas;
}();

/// Without its files the sprite keeps the usual program, and shows square cells.
void useDensityShader(Sprite& sprite) {
    FileUtils& files = *FileUtils::getInstance();
    const std::string vertexShader = files.getStringFromFile("shaders/WaterfallShader.vsh");
    const std::string fragmentShader = files.getStringFromFile("shaders/WaterfallShader.fsh");
    if (vertexShader.empty() || fragmentShader.empty())
        log("The shaders of the heat map cannot be read");
    else
        sprite.updateShaders(vertexShader.c_str(), fragmentShader.c_str());
}

} // namespace

void paintHeatMap(const SpectrumHeatMapData& sums, SpectrumSettings::ColorMapType theme, CellImage& fill,
                  CellImage& density) {
    const std::size_t columns = sums.columns;
    const std::size_t rows = sums.rows;
    fill.resize(columns, rows);
    density.resize(columns, rows);
    if (fill.isEmpty())
        return;

    const ByCount<Color4B> colors = makeFillColors(ColorMap::forSpectrum(theme, sums.rows));
    // Stands in for the row above the top one, whose sums are then its own counts.
    const std::vector<std::uint16_t> nothing(columns);
    const std::uint16_t* sumsAbove = nothing.data();
    for (std::size_t row = 0; row < rows; ++row) { // from the top, where the grid has its last
        const std::uint16_t* rowSums = &sums.counts[sums.index(rows - 1 - row, 0)];
        Color4B* fillCells = fill.getRow(row).data();
        Color4B* densityCells = density.getRow(row).data();
        for (std::size_t column = 0; column < columns; ++column) {
            const unsigned sum = rowSums[column];
            // Sums grow from the top row down, so the difference to the row above is the number of
            // sweeps at just this level. With 3 above and 5 here, 2 sweeps lie in the cell: it
            // gets the colour for 5 and, in the density image, the opacity for 2, which is 97. A
            // sum smaller than the one above would wrap around.
            const unsigned count = sum - sumsAbove[column];
            fillCells[column] = densityCells[column] = colors[std::min(sum, FULL_COUNT)];
            densityCells[column].a = DENSITY_ALPHAS[std::min(count, FULL_COUNT)];
        }
        sumsAbove = rowSums;
    }
}

HeatMap* HeatMap::create() {
    auto* node = new HeatMap;
    return finishCreate(node, node->init());
}

bool HeatMap::init() {
    _fillSprite = CellSprite::create(CellSprite::Filter::LINEAR);
    _densitySprite = CellSprite::create(CellSprite::Filter::NEAREST);
    if (!Node::init() || !_fillSprite || !_densitySprite)
        return false;
    useDensityShader(*_densitySprite);
    // The fill is added first, so the density cells are drawn over it.
    addChild(_fillSprite);
    addChild(_densitySprite);
    return true;
}

void HeatMap::takeCounts(SpectrumHeatMapData& grid) {
    // A new heat map has no copy yet, and takes the grid even if it has not changed.
    if (!grid.updated && _hasCounts)
        return;
    // Summing a grid that is already summed would add up its sums, hence the check of the flag.
    if (grid.updated && !grid.countsAreCumulative)
        grid.calculateCumilativeSum();
    grid.updated = grid.countsAreCumulative = false;
    _sums = grid;
    _hasCounts = _needsPainting = true;
}

void HeatMap::paint(SpectrumSettings::ColorMapType theme) {
    // Each copy is painted once; until the next one this returns at once.
    if (!std::exchange(_needsPainting, false))
        return;
    paintHeatMap(_sums, theme, _fill, _density);
    _fillSprite->show(_fill);
    _densitySprite->show(_density);
    const Vec2 size(static_cast<float>(_density.columns), static_cast<float>(_density.rows));
    backend::ProgramState& program = *_densitySprite->getProgramState();
    program.setUniform(program.getUniformLocation("textureSize"), &size, sizeof size);
}

bool HeatMap::place(float width, const LevelAxis& axis, float lowestLevel, float highestLevel) {
    const float bottom = axis.getY(lowestLevel);
    const Size span(width, axis.getY(highestLevel) - bottom);
    // With one column or row there would be no distance between cell middles to divide the span
    // by.
    if (_fill.columns < 2 || _fill.rows < 2 || !axis.isUsable() || !isUsableSize(span))
        return false;
    const Size cell(span.width / static_cast<float>(_fill.columns - 1),
                    span.height / static_cast<float>(_fill.rows - 1));
    // Half a cell sticks out on each side. With 101 columns over a width of 100, a cell is 1 wide
    // and the rectangle runs from -0.5 to 100.5, which puts the first middle at 0 and the last at
    // 100.
    const Rect rect({-cell.width / 2, bottom - cell.height / 2}, span + cell);
    _fillSprite->stretchOver(rect);
    _densitySprite->stretchOver(rect);
    return true;
}
