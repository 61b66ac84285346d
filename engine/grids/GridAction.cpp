/*
 * Decides at an action's start which grid it will deform. The node's present grid is kept if it
 * has reuses left; otherwise it is switched off, if active, and the subclass's getGrid supplies
 * the next one.
 */
#include "engine/grids/GridAction.h"

#include "engine/actions/ReverseTime.h"
#include "engine/base/Assert.h"
#include "engine/grids/GridBase.h"
#include "engine/grids/NodeGrid.h"

namespace engine {

NodeGrid* asGridNode(Node* target) {
    auto* node = dynamic_cast<NodeGrid*>(target);
    ENGINE_ASSERT(node, "GridActions can only used on NodeGrid");
    return node;
}

bool GridAction::initWithDuration(float duration, const Size& gridSize) {
    _gridSize = gridSize;
    return ActionInterval::initWithDuration(duration);
}

ActionInterval* GridAction::reverse() const {
    return ReverseTime::create(this);
}

GridBase* GridAction::getGrid() {
    ENGINE_ASSERT(false, "Subclass should implement this method!");
    return nullptr;
}

void GridAction::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    cacheTargetAsGridNode();

    GridBase* present = _gridNodeTarget->getGrid();
    if (present && present->getReuseGrid() > 0) {
        // The action addresses positions by its own _gridSize, so a grid that it takes over has to
        // match in size and kind.
        ENGINE_ASSERT(present->isActive() && present->getGridSize().equals(_gridSize) && canDeform(present),
                      "Invalid grid parameters!");
        present->reuse();
        return;
    }

    if (present && present->isActive())
        present->setActive(false);
    GridBase* grid = getGrid();
    _gridNodeTarget->setGrid(grid);
    // getGrid may return null; the node is then left without a grid.
    if (grid)
        grid->setActive(true);
}

} // namespace engine
