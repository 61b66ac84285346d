#pragma once

#include "engine/actions/ActionInstant.h"
#include "engine/grids/GridAction.h"

namespace engine {

/// An instant action for a NodeGrid. Those below do their work when they start.
class GridControlAction : public ActionInstant {
public:
    void startWithTarget(Node* target) override;
    void cacheTargetAsGridNode() { _gridNodeTarget = asGridNode(_target); }

protected:
    NodeGrid* _gridNodeTarget = nullptr;
};

/// Switches the node's grid off.
class StopGrid : public GridControlAction {
public:
    static StopGrid* create() { return finishCreate(new StopGrid, true); }
    StopGrid* clone() const override { return create(); }
    StopGrid* reverse() const override { return clone(); }

    void startWithTarget(Node* target) override;
};

/// Lets a number of the following grid actions go on with the node's active grid, as it is then.
class ReuseGrid : public GridControlAction {
public:
    static ReuseGrid* create(int times);
    bool initWithTimes(int times);
    ReuseGrid* clone() const override { return create(_times); }
    ReuseGrid* reverse() const override { return clone(); }

    void startWithTarget(Node* target) override;

private:
    int _times = 0;
};

} // namespace engine
