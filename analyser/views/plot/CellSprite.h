#pragma once

#include "engine/math/Color.h"
#include "engine/sprites/Sprite.h"

#include <span>
#include <vector>

/// Rows of coloured cells, one pixel each. The alpha is not premultiplied.
struct CellImage {
    void resize(std::size_t newColumns, std::size_t newRows) {
        columns = newColumns;
        rows = newRows;
        cells.resize(columns * rows);
    }
    bool isEmpty() const { return cells.empty(); }
    std::span<engine::Color4B> getRow(std::size_t row) {
        return std::span(cells).subspan(row * columns, columns);
    }

    std::size_t columns = 0;
    std::size_t rows = 0;
    std::vector<engine::Color4B> cells; // the top row first
};

/// Shows an image that changes, stretched over a rectangle.
class CellSprite : public engine::Sprite {
public:
    enum class Filter { LINEAR, NEAREST };

    static CellSprite* create(Filter filter);

    /// An empty image hides the sprite.
    void show(const CellImage& image);
    /// The rectangle is that of the whole image, in the parent's coordinates.
    void stretchOver(const engine::Rect& rect);
};
