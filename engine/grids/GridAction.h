#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Size.h"

namespace engine {

class GridBase;
class NodeGrid;

/// Grid actions run on a NodeGrid and on no other node.
NodeGrid* asGridNode(Node* target);

/// An action that deforms the grid of a NodeGrid. At its start it gives the node a new grid, or takes over
/// one that is marked for reuse. The grid stays as the action left it until StopGrid switches it off.
class GridAction : public ActionInterval {
public:
    bool initWithDuration(float duration, const Size& gridSize);
    GridAction* clone() const override { return static_cast<GridAction*>(Action::clone()); }
    ActionInterval* reverse() const override;

    void startWithTarget(Node* target) override;
    void cacheTargetAsGridNode() { _gridNodeTarget = asGridNode(_target); }

    /// A new grid for this action; null when there can be none.
    virtual GridBase* getGrid();

protected:
    /// Whether the grid is of the kind that getGrid makes.
    virtual bool canDeform(const GridBase*) const { return true; }

    Size _gridSize;
    NodeGrid* _gridNodeTarget = nullptr;
};

} // namespace engine
