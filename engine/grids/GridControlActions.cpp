/*
 * Instant actions that work on the grid a node has at the moment they start: one switches it off,
 * the other adds to its count of reuses, which GridAction uses up one at a time. Without an active
 * grid neither changes anything.
 */
#include "engine/grids/GridControlActions.h"

#include "engine/grids/GridBase.h"
#include "engine/grids/NodeGrid.h"

namespace engine {

void GridControlAction::startWithTarget(Node* target) {
    ActionInstant::startWithTarget(target);
    cacheTargetAsGridNode();
}

void StopGrid::startWithTarget(Node* target) {
    GridControlAction::startWithTarget(target);
    if (GridBase* grid = _gridNodeTarget->getActiveGrid())
        grid->setActive(false);
}

ReuseGrid* ReuseGrid::create(int times) {
    auto* action = new ReuseGrid;
    return finishCreate(action, action->initWithTimes(times));
}

bool ReuseGrid::initWithTimes(int times) {
    _times = times;
    return true;
}

void ReuseGrid::startWithTarget(Node* target) {
    GridControlAction::startWithTarget(target);
    // Added to what is left: 2 times on a grid with 1 reuse left gives 3.
    if (GridBase* grid = _gridNodeTarget->getActiveGrid())
        grid->setReuseGrid(grid->getReuseGrid() + _times);
}

} // namespace engine
