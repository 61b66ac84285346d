#pragma once

#include "engine/ui/table/ScrollView.h"
#include "engine/ui/table/TableViewCell.h"
#include "engine/ui/table/TableViewDataSource.h"
#include "engine/ui/table/TableViewDelegate.h"

#include <cstdint>
#include <vector>

namespace engine::extension {

/// A scrolling list that holds only the cells in sight. It asks its data source for those that come into
/// sight and keeps those that leave for it to fill again. Indices outside the list are ignored.
class TableView : public ScrollView, public ScrollViewDelegate {
public:
    enum class VerticalFillOrder { TOP_DOWN, BOTTOM_UP };

    /// Without a data source the table is empty.
    static TableView* create();
    /// Asks for the first cells before it returns.
    static TableView* create(TableViewDataSource* dataSource, const Size& viewSize,
                             Node* container = nullptr);
    bool initWithViewSize(const Size& viewSize, Node* container = nullptr);

    void setDataSource(TableViewDataSource* dataSource) { _dataSource = dataSource; }
    void setDelegate(TableViewDelegate* delegate) { _tableDelegate = delegate; }
    void setVerticalFillOrder(VerticalFillOrder order);
    VerticalFillOrder getVerticalFillOrder() const { return _fillOrder; }

    /// Reads the number and the sizes of the cells anew, and scrolls to the top.
    void reloadData();
    /// Null unless the cell is in sight.
    TableViewCell* cellAtIndex(std::int64_t index) const;
    void updateCellAtIndex(std::int64_t index);
    /// For after the data source has grown by that cell.
    void insertCellAtIndex(std::int64_t index);
    /// Does nothing unless the cell is in sight. The content size stays.
    void removeCellAtIndex(std::int64_t index);
    /// The cell that left the view longest ago, autoreleased, or null.
    TableViewCell* dequeueCell();

    void scrollViewDidScroll(ScrollView* view) override;

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;
    void onExit() override;

protected:
    TableView() = default;

private:
    std::int64_t cellCount();
    /// Without the cells that the data source has gained since the positions were worked out.
    std::int64_t placedCellCount();
    void _updateCellPositions();
    void _updateContentSize();
    Vec2 _offsetFromIndex(std::int64_t index);
    std::int64_t _indexFromOffset(Vec2 offset);

    void showVisibleCells();
    void showCell(std::int64_t index);
    void placeUsedCells();
    void _setIndexForCell(std::int64_t index, TableViewCell* cell);
    void _moveCellOutOfSight(TableViewCell* cell);

    /// Ends the touch on a cell. The cell that is now shown in its place, if any.
    TableViewCell* takeTouchedCell();
    void unhighlightTouchedCell();

    TableViewDataSource* _dataSource = nullptr;
    TableViewDelegate* _tableDelegate = nullptr;
    VerticalFillOrder _fillOrder = VerticalFillOrder::BOTTOM_UP;
    Direction _oldDirection = Direction::NONE; // for which the offset was last reset
    std::vector<float> _cellPositions{0};      // where each cell begins, and where the last one ends
    Vector<TableViewCell*> _cellsUsed;         // by ascending index
    Vector<TableViewCell*> _cellsFreed;        // oldest first
    // Not the cell itself: a reload during the touch hands that to another row.
    std::int64_t _touchedIndex = TableViewCell::NO_INDEX;
};

} // namespace engine::extension
