/*
 * Ties an effect to the shared-corner mesh of its node: getGrid makes the Grid3D that the action
 * starts with, and the vertex calls go to whichever grid the node holds at that moment.
 */
#include "engine/grids/Grid3DAction.h"

#include "engine/grids/Grid3D.h"
#include "engine/grids/NodeGrid.h"

namespace engine {

GridBase* Grid3DAction::getGrid() {
    return Grid3D::create(_gridSize, _gridNodeTarget->getGridRect());
}

bool Grid3DAction::canDeform(const GridBase* grid) const {
    return dynamic_cast<const Grid3D*>(grid);
}

// Looked up anew on each call, since another action may replace the node's grid. The cast gives
// null for a missing grid and for one of another kind.
Grid3D* Grid3DAction::mesh() const {
    return dynamic_cast<Grid3D*>(_gridNodeTarget->getGrid());
}

Vec3 Grid3DAction::getVertex(const Vec2& position) const {
    const Grid3D* grid = mesh();
    return grid ? grid->getVertex(position) : Vec3::ZERO;
}

Vec3 Grid3DAction::getOriginalVertex(const Vec2& position) const {
    const Grid3D* grid = mesh();
    return grid ? grid->getOriginalVertex(position) : Vec3::ZERO;
}

void Grid3DAction::setVertex(const Vec2& position, const Vec3& vertex) {
    if (Grid3D* grid = mesh())
        grid->setVertex(position, vertex);
}

Rect Grid3DAction::getGridRect() const {
    const Grid3D* grid = mesh();
    return grid ? grid->getGridRect() : Rect::ZERO;
}

} // namespace engine
