#pragma once

#include "engine/scene/Node.h"

#include <cstdint>

namespace engine::extension {

/// One row, or column, of a table view. It is used again for another index once it has left the view.
class TableViewCell : public Node {
public:
    static constexpr std::int64_t NO_INDEX = -1;

    static TableViewCell* create() {
        auto* cell = new TableViewCell;
        return finishCreate(cell, cell->init());
    }

    std::int64_t getIdx() const { return _idx; }
    void setIdx(std::int64_t index) { _idx = index; }
    void reset() { _idx = NO_INDEX; }

protected:
    TableViewCell() = default;

private:
    std::int64_t _idx = NO_INDEX;
};

} // namespace engine::extension
