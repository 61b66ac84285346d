#pragma once

#include "engine/base/Held.h"
#include "engine/scene/Node.h"

namespace engine {

class GridBase;

/// The node that grid actions run on. It draws a target and then its children; while it has an active grid,
/// they are seen only through that.
class NodeGrid : public Node {
public:
    static NodeGrid* create();
    static NodeGrid* create(const Rect& rect);
    ~NodeGrid() override;

    /// The target is held but is no child: it does not enter or exit with this node.
    void setTarget(Node* target);
    GridBase* getGrid() const { return _grid; }
    void setGrid(GridBase* grid);
    /// What the grids cover that actions make from now on.
    const Rect& getGridRect() const { return _gridRect; }
    void setGridRect(const Rect& rect) { _gridRect = rect; }

    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) override;
    void onGridBeginDraw();
    void onGridEndDraw();

    /// The grid while it is active, else null.
    GridBase* getActiveGrid() const;

protected:
    NodeGrid();

    void visitContent(Renderer* renderer, std::uint32_t flags) override;

private:
    Held<Node> _gridTarget;
    Held<GridBase> _grid;
    Rect _gridRect;
};

} // namespace engine
