#pragma once

#include "engine/ui/table/ScrollViewDelegate.h"

namespace engine::extension {

class TableView;
class TableViewCell;

/// Hears what happens to the cells of a table view. The table does not hold it.
class TableViewDelegate : public ScrollViewDelegate {
public:
    /// A touch that began on the cell ended within the table, without having scrolled it.
    virtual void tableCellTouched(TableView* table, TableViewCell* cell) = 0;
    virtual void tableCellHighlight(TableView*, TableViewCell*) {}
    virtual void tableCellUnhighlight(TableView*, TableViewCell*) {}
    /// The cell still has its index.
    virtual void tableCellWillRecycle(TableView*, TableViewCell*) {}
};

} // namespace engine::extension
