/*
 * Connects tile effects with the grid of their target node. Each access looks the grid up anew
 * through tiles(); where that gives null, reads yield a default value, writes do nothing and
 * countTiles gives 0, so that forEachTile ends at once.
 */
#include "engine/grids/TiledGrid3DAction.h"

#include "engine/grids/NodeGrid.h"
#include "engine/grids/TiledGrid3D.h"

namespace engine {

GridBase* TiledGrid3DAction::getGrid() {
    return TiledGrid3D::create(_gridSize, _gridNodeTarget->getGridRect());
}

bool TiledGrid3DAction::canDeform(const GridBase* grid) const {
    return dynamic_cast<const TiledGrid3D*>(grid);
}

TiledGrid3D* TiledGrid3DAction::tiles() const {
    // An action that started later may have given the node a grid of another shape.
    auto* grid = dynamic_cast<TiledGrid3D*>(_gridNodeTarget->getGrid());
    return grid && grid->getGridSize().equals(_gridSize) ? grid : nullptr;
}

Quad3 TiledGrid3DAction::getTile(const Vec2& position) const {
    const TiledGrid3D* grid = tiles();
    return grid ? grid->getTile(position) : Quad3();
}

Quad3 TiledGrid3DAction::getOriginalTile(const Vec2& position) const {
    const TiledGrid3D* grid = tiles();
    return grid ? grid->getOriginalTile(position) : Quad3();
}

void TiledGrid3DAction::setTile(const Vec2& position, const Quad3& coords) {
    if (TiledGrid3D* grid = tiles())
        grid->setTile(position, coords);
}

Vec2 TiledGrid3DAction::getStep() const {
    const TiledGrid3D* grid = tiles();
    return grid ? grid->getStep() : Vec2::ZERO;
}

unsigned int TiledGrid3DAction::countTiles() const {
    // A grid height of 0 makes the count 0 too, so forEachTile does not reach the division by
    // rows() in positionOfTile.
    return tiles() ? static_cast<unsigned int>(_gridSize.width * _gridSize.height) : 0;
}

Vec2 TiledGrid3DAction::positionOfTile(unsigned int number) const {
    // With 4 rows, tile 9 is at (2, 1); numberOfTile turns that back into 2 * 4 + 1 = 9.
    return Vec2(number / rows(), number % rows());
}

unsigned int TiledGrid3DAction::numberOfTile(const Vec2& position) const {
    return static_cast<unsigned int>(position.x * _gridSize.height + position.y);
}

} // namespace engine
