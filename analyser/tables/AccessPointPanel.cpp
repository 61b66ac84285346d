/*
 * Builds the panel in two steps and then keeps its rows, headers and scroll position up to date.
 * addFrame() sets the content box and the corner button, from which addTable() works out the place
 * of the headers and the rows, so it has to run first. A tap on a header changes only the sorting
 * and a flag in the shared state. The rows follow when reloadData() runs under ACCESS_POINT_DATA:
 * the derived class makes new rows, the table view asks this object for cells, and the headers get
 * their mark.
 */
#include "analyser/tables/AccessPointPanel.h"

#include "analyser/popovers/MenuLayer.h"
#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/popovers/SwallowTouches.h"
#include "analyser/tables/SSIDTableViewCell.h"
#include "engine/text/Label.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/ui/table/TableView.h"

#include <algorithm>

using namespace engine;
using extension::TableView;

namespace {

const Vec2 PANEL_MARGIN(5, 5);
const Vec2 CONTENT_MARGIN(10, 10);
constexpr float CORNER_BUTTON_PADDING = 10;

} // namespace

float AccessPointPanel::getDividerHeight() {
    return SSIDTableViewCell::getDividerHeight();
}

float AccessPointPanel::getDividerWidth() {
    return SSIDTableViewCell::getDividerWidth();
}

float AccessPointPanel::measure(const std::string& text, float fontSize) {
    return Label::createWithTTF(text, AppState::FONT_REGULAR, fontSize)->getContentSize().width;
}

// Building

void AccessPointPanel::addFrame(const std::string& cornerTitle, std::function<void()> pressCorner,
                                std::function<void()> close) {
    const Rect panel = getInnerBox(getBoxAboveMenuBar(), PANEL_MARGIN);
    _contentBox = getInnerBox(panel, CONTENT_MARGIN);

    auto* background = ui::Scale9Sprite::create("MenuBackground.png");
    background->setContentSize(panel.size);
    background->setPosition(Vec2(panel.getMidX(), panel.getMidY()));
    addChild(background);
    // Or a click beside the buttons would pick a channel or move a cursor that cannot be seen.
    swallowTouches(background,
                   [background](Touch* touch, Event*) { return isTouchInside(background, touch); });
    swallowKeys(background);

    _cornerButton = MenuLayer::createButton(cornerTitle, _metrics.fontSize);
    // The title's size is read after the title is set, and the padding is the total for both
    // sides: a title of 40 by 20 at font size 16 gives a button of 50 by 36.
    _cornerButton->setContentSize(_cornerButton->getTitleRenderer()->getContentSize() +
                                  Size(CORNER_BUTTON_PADDING, _metrics.fontSize));
    _cornerButton->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
    _cornerButton->setPosition(Vec2(_contentBox.getMinX(), _contentBox.getMaxY()));
    onRelease(_cornerButton, std::move(pressCorner));
    addChild(_cornerButton);

    auto* closeButton = ui::Button::create("close_icon.png");
    closeButton->ignoreContentAdaptWithSize(false);
    closeButton->setContentSize(Size(_metrics.closeButtonSize, _metrics.closeButtonSize));
    closeButton->setAnchorPoint(Vec2::ANCHOR_TOP_RIGHT);
    closeButton->setPosition(Vec2(_contentBox.getMaxX(), _contentBox.getMaxY()));
    onRelease(closeButton, [this, close = std::move(close)] {
        // This function belongs to a button inside the panel. Without the extra reference, close()
        // could delete the panel, the button and this very function while they are still running;
        // autorelease puts the deletion off until the pool is drained.
        retain(); // closing takes the scene's reference, which is the last one
        autorelease();
        close();
    });
    addChild(closeButton);
}

// To be called once, after addFrame(), and with at least one column: the widths and header buttons
// are appended without clearing, and the first header gives the lower edge of all.
void AccessPointPanel::addTable(std::vector<Column> columns) {
    _columns = std::move(columns);
    shareWidth();
    // Has to be known before the first reload, since placeSignal() keeps this width free beside
    // the bar in each cell.
    _levelTextWidth = measure(" -XXX dBm", _metrics.cellFontSize);
    const float top = addHeaders() - _metrics.gap;

    Node* divider = SSIDTableViewCell::createDivider("LineBar-grey.png",
                                                     Size(_contentBox.size.width, getDividerHeight()));
    divider->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
    divider->setPosition(Vec2(_contentBox.getMinX(), top));
    addChild(divider);

    // In a very low window the headers can reach below the content box; the table then gets height
    // 0 instead of a negative one.
    _tableView =
        TableView::create(this, Size(_contentBox.size.width, std::max(top - _contentBox.getMinY(), 0.0f)));
    _tableView->setVerticalFillOrder(TableView::VerticalFillOrder::TOP_DOWN);
    _tableView->setDelegate(this);
    _tableView->setPosition(_contentBox.origin);
    addChild(_tableView);

    // reloadData() leaves the locking to its caller, which is this method for the first rows.
    AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
    reloadData();
}

void AccessPointPanel::shareWidth() {
    // The SSID column comes with width 0, so it takes nothing away in the first loop and gets the
    // remainder in the second. In a box of 300 with others of 50, 100 and 60 it gets 90. If the
    // others need more than the box, it gets 0 and they keep their widths, so the last ones extend
    // past the edge.
    float rest = _contentBox.size.width;
    for (const Column& column : _columns)
        rest -= column.width;
    for (const Column& column : _columns)
        _columnWidths.push_back(column.criteria == Criteria::SORT_SSID ? std::max(rest, 0.0f) : column.width);
}

float AccessPointPanel::addHeaders() {
    const float top = _cornerButton->getBoundingBox().getMinY() - 2 * _metrics.gap;
    float x = _contentBox.getMinX();
    for (std::size_t column = 0; column < _columns.size(); ++column) {
        auto* button = ui::Button::create();
        button->setTitleFontName(AppState::FONT_REGULAR);
        button->setTitleFontSize(_metrics.fontSize);
        button->setTitleText(AppState::getLocalizedString(_columns[column].headerKey));
        button->setAnchorPoint(Vec2::ANCHOR_MIDDLE_TOP);
        // x is the column's left edge and the button is centred in the column: after a first
        // column of 50, one of 90 has its header at 95 from the left of the box.
        button->setPosition(Vec2(x + _columnWidths[column] / 2, top));
        button->addTouchEventListener(
            [this, criteria = _columns[column].criteria](Ref* sender, ui::Widget::TouchEventType event) {
                headerButtonTouchCallback(sender, event, criteria);
            });
        addChild(button);
        _headerButtons.push_back(button);
        x += _columnWidths[column];
    }
    return _headerButtons.front()->getBoundingBox().getMinY();
}

// Sorting and reloading

void AccessPointPanel::updateHeaderAndInfo() {
    const char* mark = _sorting.order == SpectrumSettings::SORT_ASCENDING ? "+" : "-";
    for (std::size_t column = 0; column < _columns.size(); ++column) {
        // Each title is built anew from its key, so marks don't pile up and the former column
        // loses its own.
        _headerButtons[column]->setTitleText(AppState::getLocalizedString(_columns[column].headerKey) +
                                             (_columns[column].criteria == _sorting.criteria ? mark : ""));
    }
}

void AccessPointPanel::headerButtonTouchCallback(Ref*, ui::Widget::TouchEventType event, Criteria criteria) {
    if (event != ui::Widget::TouchEventType::ENDED)
        return;
    // exchange() stores the new criteria and returns the former one. The same header again turns
    // the order round; another one starts ascending, except the level, which starts with the
    // strongest. So a first tap on the level gives descending and a second one ascending.
    const bool descending = _sorting.criteria.exchange(criteria) == criteria
                                ? _sorting.order == SpectrumSettings::SORT_ASCENDING
                                : criteria == Criteria::SORT_RSSI;
    _sorting.order = descending ? SpectrumSettings::SORT_DESCENDING : SpectrumSettings::SORT_ASCENDING;
    // Set after the criteria and the order, so that the reload it asks for finds both.
    _sorting.reloadRequested = true;
}

void AccessPointPanel::reloadData() {
    // Offsets are those of the content's lower edge: the least shows the first row, 0 the last.
    const Vec2 offset = _tableView->getContentOffset();
    // The distance from the top, taken before the table view learns its new height. With a view of
    // 200 and content of 500 the least offset is -300, so an offset of -250 means 50 scrolled.
    const float scrolled = offset.y - _tableView->minContainerOffset().y;

    // The rows come first, because the table view asks for their number and cells, and the
    // headers' update may show their count.
    loadRows();
    _tableView->reloadData();
    updateHeaderAndInfo();

    const float least = _tableView->minContainerOffset().y;
    // If the content grows to 700, the least offset is -500 and the new one -450, still 50 from
    // the top. If it shrinks to 220, -20 + 50 is cut to 0, the last row. Content that fits the
    // view is left where the table view put it, as clamp() needs a lower bound that is not above
    // the upper one.
    if (least < 0)
        _tableView->setContentOffset(Vec2(offset.x, std::clamp(least + scrolled, least, 0.0f)));
}
