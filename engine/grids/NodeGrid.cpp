/*
 * Wraps the drawing of a node's content in its active grid. visit calls the grid's beforeDraw and
 * afterDraw around the content, so what the content queues ends up in the grid's texture and the
 * mesh follows it. Switching a grid on or off is left to the actions; here the state is only read.
 */
#include "engine/grids/NodeGrid.h"

#include "engine/grids/GridBase.h"
#include "engine/grids/SavedProjection.h"

namespace engine {

NodeGrid::NodeGrid() = default;

NodeGrid::~NodeGrid() = default;

NodeGrid* NodeGrid::create() {
    auto* node = new NodeGrid;
    return finishCreate(node, node->init());
}

NodeGrid* NodeGrid::create(const Rect& rect) {
    NodeGrid* node = create();
    if (node)
        node->setGridRect(rect);
    return node;
}

// What is replaced may be drawn already.

void NodeGrid::setTarget(Node* target) {
    if (_gridTarget)
        _gridTarget->stayForFrame();
    _gridTarget = target;
}

void NodeGrid::setGrid(GridBase* grid) {
    // The renderer's queue may point at commands that are members of the old grid, so it has to
    // live until the frame is over.
    if (_grid)
        _grid->stayForFrame();
    _grid = grid;
}

GridBase* NodeGrid::getActiveGrid() const {
    return _grid && _grid->isActive() ? _grid.get() : nullptr;
}

// Belongs with a later onGridEndDraw: the group that beforeDraw pushes is popped by afterDraw.
void NodeGrid::onGridBeginDraw() {
    if (GridBase* grid = getActiveGrid())
        grid->beforeDraw();
}

void NodeGrid::onGridEndDraw() {
    if (GridBase* grid = getActiveGrid())
        grid->afterDraw(this);
}

void NodeGrid::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    // Returning here leaves _transformUpdated set, so a move made while hidden is picked up by the
    // next visible visit.
    if (!_visible)
        return;
    const bool moved = parentFlags & FLAGS_TRANSFORM_DIRTY || _transformUpdated;
    if (moved)
        _modelViewTransform = transform(parentTransform);
    _transformUpdated = false;
    const std::uint32_t flags = moved ? FLAGS_TRANSFORM_DIRTY : 0;

    _director->pushMatrix(MODELVIEW_STACK);
    _director->loadMatrix(MODELVIEW_STACK, _modelViewTransform);
    if (GridBase* grid = getActiveGrid()) {
        // Taken before set2DProjection replaces the matrix.
        const SavedProjection projection;
        grid->set2DProjection();
        grid->beforeDraw();
        visitContent(renderer, flags);
        projection.restore();  // the mesh is drawn with it
        grid->afterDraw(this); // also when a callback has taken it away
    } else {
        visitContent(renderer, flags);
    }
    _director->popMatrix(MODELVIEW_STACK);
}

void NodeGrid::visitContent(Renderer* renderer, std::uint32_t flags) {
    if (_gridTarget)
        _gridTarget->visit(renderer, _modelViewTransform, flags);
    Node::visitContent(renderer, flags);
}

} // namespace engine
