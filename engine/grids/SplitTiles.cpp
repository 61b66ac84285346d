/*
 * Slides the strips of a grid apart: odd-numbered tiles move along _way and even ones against it,
 * in proportion to t. The row and column variants choose here only the shape of the grid.
 */
#include "engine/grids/SplitTiles.h"

#include "engine/director/Director.h"

namespace engine {

void SplitTiles::startWithTarget(Node* target) {
    GridAction::startWithTarget(target);
    _way = way(Director::getInstance()->getWinSizeInPixels());
}

void SplitTiles::update(float t) {
    forEachTile([this, t](const Vec2& position) {
        displaceTile(position, _way * (numberOfTile(position) % 2 == 1 ? t : -t));
    });
}

bool SplitRows::initWithDuration(float duration, unsigned int rows) {
    _strips = rows;
    // A grid one cell wide makes each tile a whole row.
    return GridAction::initWithDuration(duration, Size(1, rows));
}

bool SplitCols::initWithDuration(float duration, unsigned int cols) {
    _strips = cols;
    return GridAction::initWithDuration(duration, Size(cols, 1));
}

} // namespace engine
