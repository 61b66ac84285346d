/*
 * Turns access points into rows and rows into cells. A derived class's loadRows() copies the
 * access points and then adds its sections; after that the table view asks for the number of rows
 * and for a cell for each one it shows. A cell may have served another kind of row before, so all
 * its elements are hidden first, then filled, and those that are placed become visible. Rows refer
 * to access points by their position in the copied list, so the two lists are only valid together.
 */
#include "analyser/tables/AccessPointPanel.h"

#include "analyser/popovers/MenuLayer.h"
#include "analyser/popovers/PanelWidgets.h"
#include "analyser/state/AppState.h"
#include "analyser/tables/ColumnTexts.h"
#include "analyser/tables/SSIDTableViewCell.h"
#include "analyser/views/accesspoints/AccessPointTexts.h"
#include "engine/base/Log.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/LoadingBar.h"
#include "engine/ui/table/TableView.h"

#include <algorithm>
#include <numeric>

using namespace engine;
using extension::TableView;
using extension::TableViewCell;

namespace {

constexpr float GAP_AFTER_BAR = 3;

} // namespace

// Which rows there are

void AccessPointPanel::copyAccessPoints() {
    // Both lists go together, since a row left over would point at a position in the new list. The
    // entries are copied by value, so the rows no longer depend on the state's list once the lock
    // is released.
    _rows.clear();
    _accessPoints.clear();
    for (const AccessPoint* accessPoint : AppState::sharedInstance()->accessPoints)
        _accessPoints.push_back(*accessPoint);
}

void AccessPointPanel::addSection(const char* titleKey, const char* hintKey,
                                  const std::function<bool(const AccessPoint&)>& belongs) {
    // The title goes in first, so the check at the end is never made on an empty list, and it
    // finds a title there only if no access point belonged. The rows are then title and hint, or
    // title and access points. The keys are kept as pointers and have to outlive the rows, as
    // string literals do.
    _rows.push_back({Row::TITLE, titleKey});
    for (int position = 0; position < std::ssize(_accessPoints); ++position) {
        if (belongs(_accessPoints[position]))
            _rows.push_back({.kind = Row::ACCESS_POINT, .position = position});
    }
    if (_rows.back().kind == Row::TITLE)
        _rows.push_back({Row::HINT, hintKey});
}

const AccessPoint* AccessPointPanel::getAccessPointInRow(std::int64_t index) const {
    // The range is checked before the row is read. The pointer returned is good until the next
    // copyAccessPoints().
    if (index < 0 || index >= std::ssize(_rows) || _rows[index].kind != Row::ACCESS_POINT)
        return nullptr;
    return &_accessPoints[_rows[index].position];
}

Size AccessPointPanel::cellSizeForTable(TableView*) {
    return {_contentBox.size.width, _metrics.rowHeight};
}

std::int64_t AccessPointPanel::numberOfCellsInTableView(TableView*) {
    return std::ssize(_rows);
}

void AccessPointPanel::tableCellTouched(TableView*, TableViewCell* cell) {
    log("Cell of index %ld touched", static_cast<long>(cell->getIdx()));
}

// How they look

TableViewCell* AccessPointPanel::tableCellAtIndex(TableView* table, std::int64_t index) {
    // The cast gives null both when there is no cell to reuse and when it is of another type, and
    // a new one is made. Size and font are set only then, which is enough because the metrics and
    // the content box stay the same.
    auto* cell = dynamic_cast<SSIDTableViewCell*>(table->dequeueCell());
    if (!cell) {
        cell = SSIDTableViewCell::create();
        cell->setContentSize(cellSizeForTable(table));
        cell->setFontSize(_metrics.cellFontSize);
    }
    // Has to come before the cell is filled, since filling it may already show an element, as
    // SSIDTableLayer does with the lock.
    cell->hideElements();

    const Row& row = _rows.at(index);
    cell->setBackgroundColor(row.kind == Row::TITLE ? Color4B::WHITE : getRowColor());
    if (row.kind == Row::ACCESS_POINT) {
        cell->setVerticalDividers(_columnWidths);
        updateTableViewCellContent(cell, row.position);
        layOutCell(*cell);
    } else {
        // A reused cell would otherwise draw its column lines through the title or hint.
        cell->setVerticalDividers({});
        showText(*cell, row.textKey, row.kind == Row::TITLE ? Color4B::BLACK : Color4B::WHITE);
    }
    return cell;
}

void AccessPointPanel::updateTableViewCellContent(SSIDTableViewCell* cell, int position) {
    if (position < 0 || position >= std::ssize(_accessPoints))
        return;
    const AccessPoint& accessPoint = _accessPoints[position];
    cell->getSSIDLabel()->setString(getOneLineText(accessPoint.getSSID()));
    const SignalBar bar = getSignalBar(accessPoint.rssi);
    cell->getRSSIBar()->setPercent(bar.percent);
    cell->getRSSIBar()->setColor(bar.color);
    cell->getRSSILabel()->setString(getLevelText(accessPoint.rssi));
    fillCell(*cell, accessPoint);
}

void AccessPointPanel::showText(SSIDTableViewCell& cell, const char* key, const Color4B& color) const {
    Label* label = cell.getSSIDLabel();
    // Titles and hints borrow the SSID label. placeSSID() may have left it shrinking to the width
    // of one column, so both settings are undone and the text can run across the row.
    label->setOverflow(Label::Overflow::RESIZE_HEIGHT);
    label->setDimensions(0, 0);
    label->setString(AppState::getLocalizedString(key));
    label->setTextColor(color);
    label->setAnchorPoint(Vec2::ANCHOR_MIDDLE_LEFT);
    label->setPosition(CELL_PADDING, _metrics.rowHeight / 2);
    setShown(label, true);
}

std::size_t AccessPointPanel::getIndex(Criteria column) const {
    // The index also fits _columnWidths, which has the same order. For a criteria without a column
    // it would be the number of columns, one past the last width, so callers have to know what
    // their table has.
    return std::ranges::find(_columns, column, &Column::criteria) - _columns.begin();
}

void AccessPointPanel::place(Node* element, Criteria column, Align align, float y) const {
    const std::size_t index = getIndex(column);
    // In the cell's own coordinates, which start at 0. With widths of 50, 90 and 60 the third
    // column starts at 140; its texts then stand at 145 on the left, 170 in the middle and 195 on
    // the right. The anchor moves along with the alignment, so a text of any width keeps to its
    // side.
    const float left = std::accumulate(_columnWidths.begin(), _columnWidths.begin() + index, 0.0f);
    const float across = align == Align::LEFT ? 0 : align == Align::MIDDLE ? 0.5f : 1;
    element->setAnchorPoint(Vec2(across, 0.5f));
    element->setPosition(Vec2(left + CELL_PADDING + across * (_columnWidths[index] - 2 * CELL_PADDING), y));
    setShown(element, true);
}

void AccessPointPanel::placeSSID(SSIDTableViewCell& cell, float y) const {
    // A label without width takes what its text needs, which here would be the next columns.
    const float width = getColumnWidth(Criteria::SORT_SSID) - 2 * CELL_PADDING;
    // The label then stays hidden, as tableCellAtIndex() left it.
    if (width <= 0)
        return;
    Label* label = cell.getSSIDLabel();
    // Shrinking without wrapping keeps a long SSID on one line. The colour is set too, because a
    // title may have left the label black.
    label->setOverflow(Label::Overflow::SHRINK);
    label->enableWrap(false);
    label->setDimensions(width, 0);
    label->setTextColor(Color4B::WHITE);
    place(label, Criteria::SORT_SSID, Align::LEFT, y);
}

void AccessPointPanel::placeSignal(SSIDTableViewCell& cell, float y) const {
    // The bar gets what the padding, the widest level text and the gap leave: in a column of 150
    // with a text of 60 that is 150 - 10 - 60 - 3 = 77. So bar and text, placed at opposite sides,
    // don't overlap.
    MenuLayer::setUIWidth(cell.getRSSIBar(), getColumnWidth(Criteria::SORT_RSSI) - 2 * CELL_PADDING -
                                                 _levelTextWidth - GAP_AFTER_BAR);
    place(cell.getRSSIBar(), Criteria::SORT_RSSI, Align::LEFT, y);
    place(cell.getRSSILabel(), Criteria::SORT_RSSI, Align::RIGHT, y);
}
