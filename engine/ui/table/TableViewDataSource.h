#pragma once

#include "engine/math/Size.h"

#include <cstdint>

namespace engine::extension {

class TableView;
class TableViewCell;

/// Supplies the cells of a table view as they come into sight. The table does not hold it.
class TableViewDataSource {
public:
    virtual ~TableViewDataSource() = default;

    virtual Size tableCellSizeForIndex(TableView* table, std::int64_t /*index*/) {
        return cellSizeForTable(table);
    }
    /// For tables whose cells are all of one size.
    virtual Size cellSizeForTable(TableView*) { return Size::ZERO; }
    /// A new cell, or one from TableView::dequeueCell that was filled anew.
    virtual TableViewCell* tableCellAtIndex(TableView* table, std::int64_t index) = 0;
    virtual std::int64_t numberOfCellsInTableView(TableView* table) = 0;
};

} // namespace engine::extension
