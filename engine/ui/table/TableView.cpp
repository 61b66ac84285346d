/*
 * Keeps cells only for the part of a list that is in view. _updateCellPositions sums the sizes
 * from the data source into _cellPositions, and _updateContentSize takes the container's length
 * from there, so it must run second. The table is its own ScrollView delegate: a scroll arrives in
 * scrollViewDidScroll, and showVisibleCells moves cells from _cellsUsed to _cellsFreed and asks
 * the data source for missing ones. Lookups rely on _cellsUsed staying sorted by index. A touch is
 * tracked by the index of its cell, and a drag or a second finger keeps it from ending as a tap.
 */
#include "engine/ui/table/TableView.h"

#include "engine/events/Touch.h"

#include <algorithm>
#include <utility>

namespace engine::extension {

namespace {

constexpr std::int64_t NO_INDEX = TableViewCell::NO_INDEX;

/// The one of the first `count` cells that holds a position: 0 before them all, NO_INDEX behind them.
std::int64_t findCell(const std::vector<float>& positions, std::int64_t count, float position) {
    // The positions ascend and number one more than the cells. With 0, 40, 80 and two cells, 50
    // gives 1, -5 gives 0 and 90 gives NO_INDEX. A position on a border goes to whichever of its
    // two cells the search meets first.
    std::int64_t low = 0;
    for (std::int64_t high = count - 1; low <= high;) {
        const std::int64_t middle = low + (high - low) / 2;
        if (position < positions[middle])
            high = middle - 1;
        else if (position <= positions[middle + 1])
            return middle;
        else
            low = middle + 1;
    }
    return low == 0 && count > 0 ? 0 : NO_INDEX;
}

} // namespace

TableView* TableView::create() {
    return create(nullptr, Size::ZERO);
}

TableView* TableView::create(TableViewDataSource* dataSource, const Size& viewSize, Node* container) {
    auto* table = new TableView;
    if (!finishCreate(table, table->initWithViewSize(viewSize, container)))
        return nullptr;
    // The table's delegate is not set yet, so it hears nothing of the first cells.
    table->setDataSource(dataSource);
    table->_updateCellPositions();
    table->_updateContentSize();
    return table;
}

bool TableView::initWithViewSize(const Size& viewSize, Node* container) {
    if (!ScrollView::initWithViewSize(viewSize, container))
        return false;
    setDirection(Direction::VERTICAL);
    // Qualified, as the table's own setDelegate takes a TableViewDelegate.
    ScrollView::setDelegate(this);
    return true;
}

void TableView::setVerticalFillOrder(VerticalFillOrder order) {
    if (std::exchange(_fillOrder, order) != order && !_cellsUsed.empty())
        reloadData();
}

// Changes of the data

void TableView::reloadData() {
    const Held<TableView> held(this);
    // Makes _updateContentSize reset the offset although the direction is the same.
    _oldDirection = Direction::NONE;
    while (!_cellsUsed.empty())
        _moveCellOutOfSight(_cellsUsed.front());
    _updateCellPositions();
    _updateContentSize();
    scrollViewDidScroll(this);
}

TableViewCell* TableView::cellAtIndex(std::int64_t index) const {
    // NO_INDEX finds nothing, as cells in use have indices from 0 up.
    const auto cell = std::ranges::lower_bound(_cellsUsed, index, {}, &TableViewCell::getIdx);
    return cell != _cellsUsed.end() && (*cell)->getIdx() == index ? *cell : nullptr;
}

void TableView::updateCellAtIndex(std::int64_t index) {
    if (index < 0 || index >= placedCellCount())
        return;
    const Held<TableView> held(this);
    // The old cell goes first, so that the data source can dequeue it and fill it again for the
    // same index.
    if (TableViewCell* cell = cellAtIndex(index))
        _moveCellOutOfSight(cell);
    showCell(index);
}

void TableView::insertCellAtIndex(std::int64_t index) {
    if (index < 0 || index >= cellCount())
        return;
    const Held<TableView> held(this);
    // Leaves a gap for the new cell: with 3, 4 and 5 in use, an insertion at 4 makes them 3, 5 and
    // 6, and showVisibleCells then asks for 4 if it is in sight.
    for (TableViewCell* cell : _cellsUsed)
        if (cell->getIdx() >= index)
            cell->setIdx(cell->getIdx() + 1);
    // From the top down, every place depends on the new height.
    _updateCellPositions();
    _updateContentSize();
    placeUsedCells();
    showVisibleCells();
}

void TableView::removeCellAtIndex(std::int64_t index) {
    TableViewCell* removed = index < cellCount() ? cellAtIndex(index) : nullptr;
    if (!removed)
        return;
    const Held<TableView> held(this);
    _moveCellOutOfSight(removed);
    for (TableViewCell* cell : _cellsUsed)
        if (cell->getIdx() > index)
            cell->setIdx(cell->getIdx() - 1);
    _updateCellPositions();
    placeUsedCells();
}

TableViewCell* TableView::dequeueCell() {
    if (_cellsFreed.empty())
        return nullptr;
    TableViewCell* cell = _cellsFreed.front();
    // The list may hold the last reference, so the cell must be retained before it is erased.
    cell->retain();
    cell->autorelease();
    _cellsFreed.erase(_cellsFreed.begin());
    return cell;
}

// Geometry

std::int64_t TableView::cellCount() {
    return _dataSource ? std::max<std::int64_t>(_dataSource->numberOfCellsInTableView(this), 0) : 0;
}

std::int64_t TableView::placedCellCount() {
    return std::min<std::int64_t>(cellCount(), std::ssize(_cellPositions) - 1);
}

void TableView::_updateCellPositions() {
    const std::int64_t count = cellCount();
    // Sizes of 40, 60 and 50 give 0, 40, 100 and 150.
    _cellPositions.assign(1, 0);
    for (std::int64_t index = 0; index < count; ++index) {
        const Size size = _dataSource->tableCellSizeForIndex(this, index);
        _cellPositions.push_back(_cellPositions.back() +
                                 (getDirection() == Direction::HORIZONTAL ? size.width : size.height));
    }
}

void TableView::_updateContentSize() {
    const bool horizontal = getDirection() == Direction::HORIZONTAL;
    Size size = getViewSize();
    (horizontal ? size.width : size.height) = _cellPositions.back();
    setContentSize(_cellPositions.size() > 1 ? size : Size::ZERO);
    // The offset is reset only when the direction differs from that of the last reset, so an
    // insertion doesn't send the table back to its start.
    if (std::exchange(_oldDirection, getDirection()) != getDirection())
        setContentOffset({0, horizontal ? 0 : minContainerOffset().y});
}

Vec2 TableView::_offsetFromIndex(std::int64_t index) {
    const float position = _cellPositions[index];
    Vec2 offset = getDirection() == Direction::HORIZONTAL ? Vec2(position, 0) : Vec2(0, position);
    // Positions count from the top, but y grows upwards: in a content of 150, a cell of 60 at
    // position 40 gets y 50.
    if (_fillOrder == VerticalFillOrder::TOP_DOWN)
        offset.y =
            getContentSize().height - offset.y - _dataSource->tableCellSizeForIndex(this, index).height;
    return offset;
}

std::int64_t TableView::_indexFromOffset(Vec2 offset) {
    if (_fillOrder == VerticalFillOrder::TOP_DOWN)
        offset.y = getContentSize().height - offset.y;
    return findCell(_cellPositions, placedCellCount(),
                    getDirection() == Direction::HORIZONTAL ? offset.x : offset.y);
}

// The cells in sight

void TableView::scrollViewDidScroll(ScrollView*) {
    if (placedCellCount() == 0)
        return;
    showVisibleCells();
    if (_tableDelegate)
        _tableDelegate->scrollViewDidScroll(this);
}

void TableView::showVisibleCells() {
    const std::int64_t last = placedCellCount() - 1;
    const auto indexAt = [&](float x, float y) {
        const std::int64_t index = _indexFromOffset({x, y});
        return index == NO_INDEX ? last : index;
    };
    const Rect sight(-getContentOffset(), Size(getViewSize().width / getContainer()->getScaleX(),
                                               getViewSize().height / getContainer()->getScaleY()));
    const bool topDown = _fillOrder == VerticalFillOrder::TOP_DOWN;
    // From the top down, the first index in sight lies at the greatest y. With ten cells of 40 and
    // a view of 100 at the top, sight reaches from y 300 to 400, which gives cells 0 to 2.
    const std::int64_t start = indexAt(sight.getMinX(), topDown ? sight.getMaxY() : sight.getMinY());
    const std::int64_t end = indexAt(sight.getMaxX(), topDown ? sight.getMinY() : sight.getMaxY());

    while (!_cellsUsed.empty() && _cellsUsed.front()->getIdx() < start)
        _moveCellOutOfSight(_cellsUsed.front());
    while (!_cellsUsed.empty() && _cellsUsed.back()->getIdx() > end && _cellsUsed.back()->getIdx() <= last)
        _moveCellOutOfSight(_cellsUsed.back());
    for (std::int64_t index = start; index <= end; ++index)
        if (!cellAtIndex(index))
            updateCellAtIndex(index);
}

void TableView::showCell(std::int64_t index) {
    TableViewCell* cell = _dataSource->tableCellAtIndex(this, index);
    if (!cell)
        return;
    _setIndexForCell(index, cell);
    if (cell->getParent() != getContainer())
        getContainer()->addChild(cell);
    // Scrolling back brings in cells ahead of those in use, so appending would break the order.
    const auto next = std::ranges::lower_bound(_cellsUsed, index, {}, &TableViewCell::getIdx);
    _cellsUsed.insert(next - _cellsUsed.begin(), cell);
}

void TableView::placeUsedCells() {
    // Cells past the end go first, as _cellPositions has no place for them.
    while (!_cellsUsed.empty() && _cellsUsed.back()->getIdx() >= placedCellCount())
        _moveCellOutOfSight(_cellsUsed.back());
    for (TableViewCell* cell : _cellsUsed)
        _setIndexForCell(cell->getIdx(), cell);
}

void TableView::_setIndexForCell(std::int64_t index, TableViewCell* cell) {
    cell->setAnchorPoint(Vec2::ZERO);
    cell->setPosition(_offsetFromIndex(index));
    cell->setIdx(index);
}

void TableView::_moveCellOutOfSight(TableViewCell* cell) {
    // The delegate comes before reset, which takes the index away. The cell joins one list before
    // it leaves the other, so that a reference to it remains.
    if (_tableDelegate)
        _tableDelegate->tableCellWillRecycle(this, cell);
    _cellsFreed.pushBack(cell);
    _cellsUsed.eraseObject(cell);
    cell->reset();
    if (cell->getParent() == getContainer())
        getContainer()->removeChild(cell, false);
}

// Touches

bool TableView::onTouchBegan(Touch* touch, Event* event) {
    if (!ScrollView::onTouchBegan(touch, event))
        return false;
    if (getTouchCount() > 1) {
        // A second finger makes a pinch, which must not end as a tap.
        unhighlightTouchedCell();
        return true;
    }
    TableViewCell* cell = cellAtIndex(_indexFromOffset(getContainer()->convertTouchToNodeSpace(touch)));
    _touchedIndex = cell ? cell->getIdx() : NO_INDEX;
    if (cell && _tableDelegate)
        _tableDelegate->tableCellHighlight(this, cell);
    return true;
}

void TableView::onTouchMoved(Touch* touch, Event* event) {
    ScrollView::onTouchMoved(touch, event);
    if (isTouchMoved())
        unhighlightTouchedCell();
}

void TableView::onTouchEnded(Touch* touch, Event* event) {
    // Held, since the delegate may reload the table or remove the cell while it is being told. It
    // may also unset itself in the first call, hence the second check.
    const Held<TableViewCell> cell(takeTouchedCell());
    if (cell && _visible && getViewRect().containsPoint(touch->getLocation())) {
        if (_tableDelegate)
            _tableDelegate->tableCellUnhighlight(this, cell);
        if (_tableDelegate)
            _tableDelegate->tableCellTouched(this, cell);
    }
    ScrollView::onTouchEnded(touch, event);
}

void TableView::onTouchCancelled(Touch* touch, Event* event) {
    ScrollView::onTouchCancelled(touch, event);
    unhighlightTouchedCell();
}

void TableView::onExit() {
    _touchedIndex = NO_INDEX;
    ScrollView::onExit();
}

TableViewCell* TableView::takeTouchedCell() {
    // Clearing the index makes a second call give null, so once a drag has unhighlighted the cell,
    // the end of the touch is no tap.
    return cellAtIndex(std::exchange(_touchedIndex, NO_INDEX));
}

void TableView::unhighlightTouchedCell() {
    TableViewCell* cell = takeTouchedCell();
    if (cell && _tableDelegate)
        _tableDelegate->tableCellUnhighlight(this, cell);
}

} // namespace engine::extension
