/*
 * Keeps the strongest level of each bin for each row of time and copies the rows into an image,
 * newest at the top. Folding changes levels and empties the cells of the row concerned; painting
 * colours just the lines whose cells are empty and which the image shows. So a new sweep costs one
 * row, while a new look costs all the visible ones.
 */
#include "analyser/views/waterfall/WaterfallRows.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

void WaterfallRows::clear() {
    _rows.clear();
    _endNumber = 0;
}

void WaterfallRows::dropRowsBefore(std::int64_t number) {
    while (!_rows.empty() && _rows.front().number < number)
        _rows.pop_front();
}

void WaterfallRows::fold(std::span<const float> levels, std::int64_t time, const WaterfallWindow& window) {
    const std::int64_t number = window.getRowAt(time);
    if (number < window.getFirstRow())
        return;
    // A sweep that is not later than the newest row is folded into that row, which keeps the
    // numbers rising from front to back.
    if (_rows.empty() || number > _rows.back().number)
        _rows.push_back(
            {number, {{levels.begin(), levels.end()}, {}}, {std::vector(levels.size(), -INFINITY), {}}});

    Line& line = _rows.back().strongest;
    // Blocks of a fixed size are what the compiler turns into vector instructions.
    for (std::size_t first = 0; first < levels.size(); first += BLOCK) {
        std::array<float, BLOCK> block;
        for (std::size_t i = 0; i < BLOCK; ++i)
            block[i] = std::max(line.levels[first + i], levels[first + i]); // a NaN never wins here
        std::copy(block.begin(), block.end(), &line.levels[first]);
    }
    line.cells.clear();
}

const CellImage& WaterfallRows::paint(const WaterfallWindow& window, const Look& look, std::size_t height) {
    if (std::exchange(_look, look) != look) {
        for (Row& row : _rows) {
            row.first.cells.clear();
            row.strongest.cells.clear();
        }
    }
    _image.resize(look.columns, height);
    std::fill(_image.cells.begin(), _image.cells.end(), engine::Color4B());

    std::int64_t previous = window.getFirstRow() - 1;
    for (Row& row : _rows) {
        // With rows 10 and 13 at 100 ms each, the distance is 300 ms. If the bridge reaches that
        // far, rows 11 and 12 are filled from the first sweep of row 13; otherwise they stay
        // transparent. Between neighbours the range is empty.
        if (static_cast<float>((row.number - previous) * window.interval) <= look.longestBridge)
            paintRows(row.first, previous + 1, row.number - 1, window.getEndRow());
        paintRows(row.strongest, row.number, row.number, window.getEndRow());
        previous = row.number;
    }
    return _image;
}

void WaterfallRows::paintRows(Line& line, std::int64_t firstNumber, std::int64_t lastNumber,
                              std::int64_t endRow) {
    // With an end row of 50 and 20 image rows, rows 30 to 49 are visible: 49 goes to image row 0
    // and 30 to image row 19. Row 50, which can still grow, is left out.
    const std::int64_t first = std::max(firstNumber, endRow - static_cast<std::int64_t>(_image.rows));
    for (std::int64_t number = first; number <= std::min(lastNumber, endRow - 1); ++number) {
        if (line.cells.empty()) {
            line.cells.resize(std::min(_look.columns, _look.drawnBins));
            _look.palette.paintCells(std::span(line.levels).first(line.cells.size()), line.cells);
        }
        std::copy(line.cells.begin(), line.cells.end(),
                  _image.getRow(static_cast<std::size_t>(endRow - 1 - number)).begin());
    }
}
