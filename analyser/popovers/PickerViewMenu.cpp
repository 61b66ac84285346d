/*
 * Shows columns of text as wheels that turn under a fixed band, and commits the rows in the middle
 * when the picker leaves the screen. A layout pass reads the data source, rebuilds the frame and
 * one list for each column, and jumps each list to its entry in _selectedRows. After that the
 * lists hold the live position, while _selectedRows keeps what was set until onExit overwrites it
 * and tells the delegate. The callbacks find their column by the tag of the list, so the lists,
 * _columnScrolling and _selectedRows must share one order. Call reloadData before setSelectedRows,
 * as a later reload drops the rows that were set.
 */
#include "analyser/popovers/PickerViewMenu.h"

#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "engine/scene/DrawNode.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/ui/controls/Text.h"

#include <algorithm>
#include <cmath>
#include <functional>

using namespace engine;

namespace {

// Band and columns are children of the picker itself, so their two values put the texts over the
// band. This one sorts among the children of _pickerLayout.
constexpr int FRAME_Z_ORDER = 10;
constexpr int BAND_Z_ORDER = 20;
constexpr int COLUMN_Z_ORDER = 30;
const Color4F BAND_COLOR(0, 0.6f, 0.937f, 0.5f);

constexpr unsigned int VISIBLE_ROWS = 5;
constexpr float ROW_HEIGHT_PER_FONT_SIZE = 1.5f;
constexpr float ROW_SPACING = 3;
// The gap between the items of a list, 5 at font size 20. ROW_SPACING goes into the height of the
// wheel instead.
constexpr float ITEMS_MARGIN_PER_FONT_SIZE = 0.25f;
constexpr float TURN_SECONDS = 0.5f;

// A touch that has moved is still a tap below both of these.
constexpr std::int64_t TAP_MILLISECONDS = 200;
constexpr float TAP_DISTANCE = 4;

// An empty list has no item in its middle and counts as row 0, the same answer as for a list at
// its first row.
unsigned int getCenteredRow(ui::ListView* list) {
    return list->getItems().empty() ? 0 : list->getIndex(list->getCenterItemInCurrentView());
}

ui::Widget* createItem(const std::string& string, unsigned int rgb, int row, float fontSize, float width) {
    ui::Text* text = MenuLayer::createUIText(string, fontSize);
    // Taken before the text gets an area of its own, so the height is the natural one of the text.
    const Size size(width, text->getContentSize().height);
    // The shift binds tighter than the mask: 0xFF8000 gives 255, 128 and 0.
    text->setColor(Color3B(rgb >> 16 & 0xFF, rgb >> 8 & 0xFF, rgb & 0xFF));
    text->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    text->setTag(row);
    // A text 200 wide in a wheel of 150 is squeezed to 0.75 and just fills it. A narrower one
    // keeps its shape and is centred in an area as wide as the wheel.
    if (const float textWidth = text->getContentSize().width; textWidth > width) {
        text->setScaleX(width / textWidth); // the end of a name may be all that tells it from the next
    } else {
        text->setTextHorizontalAlignment(TextHAlignment::CENTER);
        // While the widget adapts to its text it is no wider than the text, which leaves no room
        // to centre in.
        text->ignoreContentAdaptWithSize(false);
        text->setTextAreaSize(size);
    }

    // Scaling leaves the content size of a text as it was, so the list is given this wrapper to
    // measure, which has the width of the wheel.
    ui::Widget* item = ui::Widget::create();
    item->setCascadeOpacityEnabled(true);
    item->setContentSize(size);
    item->addChild(text);
    return item;
}

} // namespace

PickerViewMenu* PickerViewMenu::create() {
    auto* picker = new PickerViewMenu;
    return finishCreate(picker, picker->init());
}

bool PickerViewMenu::init() {
    if (!MenuLayer::init())
        return false;
    enableScrolling(false);
    _pickerLayout = createLinearLayout();
    addLayout(_pickerLayout);
    // Made once and redrawn at each layout, unlike the lists and the frame, which are replaced.
    _selectionBandNode = DrawNode::create(2);
    addChild(_selectionBandNode, BAND_Z_ORDER);
    return true;
}

PickerViewMenu::~PickerViewMenu() {
    // The listeners of the lists are bound to a bare this, so the lists are taken off while the
    // picker still exists.
    clearDisplayElements();
}

float PickerViewMenu::getRecommendedWidth(ScreenType) {
    // The argument is not used: widthForScreenType looks up the screen type in use by itself.
    return widthForScreenType(0.6f, 0.45f, 0.3f, 288);
}

float PickerViewMenu::getPickerViewContentsRowHeight() const {
    return ROW_HEIGHT_PER_FONT_SIZE * getFontSize();
}

float PickerViewMenu::getPickerViewContentsRowSpacing() const {
    return ROW_SPACING;
}

float PickerViewMenu::getWheelHeight() const {
    // At font size 20 a row is 30 high, so the wheel is 5 * (30 + 3) = 165.
    return VISIBLE_ROWS * (getPickerViewContentsRowHeight() + getPickerViewContentsRowSpacing());
}

// Building the wheels

void PickerViewMenu::reloadData() {
    setNeedLayoutUpdate();
    // Used up by the next layout, or taken back by setSelectedRows if that is called while the
    // layout is still due.
    _resetSelectedRows = true;
}

void PickerViewMenu::clearDisplayElements() {
    for (ui::ListView* list : _columnListViews)
        list->removeFromParentAndCleanup(true);
    _columnListViews.clear();
}

void PickerViewMenu::updateLayoutChildren(ui::Layout* row) {
    if (row != _pickerLayout)
        return MenuLayer::updateLayoutChildren(row);

    // The source is read to its end before any list goes, so it can still ask the picker for its
    // centred rows while it answers.
    const std::vector<std::vector<Row>> columns = readDataSource();
    if (std::exchange(_resetSelectedRows, false))
        _selectedRows.clear();
    // New columns start at row 0, and entries beyond the last column are dropped.
    _selectedRows.resize(columns.size());
    _columnScrolling.assign(columns.size(), {});
    clearDisplayElements();

    // Without columns one blank wheel is still drawn, which also keeps buildFrame from dividing by
    // zero.
    const WheelPlaces places = buildFrame(std::max<std::size_t>(columns.size(), 1));
    drawSelectionBand();
    for (unsigned int column = 0; column < columns.size(); ++column) {
        const std::vector<Row>& rows = columns[column];
        addColumn(rows, places.firstX + column * places.step, places.width);
        unsigned int& selected = _selectedRows[column];
        // Row 9 of a column that now has 4 rows becomes 3. Emptiness is tested first because
        // size() - 1 would wrap around.
        selected = rows.empty() ? 0 : std::min<std::size_t>(selected, rows.size() - 1);
        centerSelection(column, selected, false);
    }
}

std::vector<std::vector<PickerViewMenu::Row>> PickerViewMenu::readDataSource() {
    std::vector<std::vector<Row>> columns(_dataSource ? _dataSource->getNumberOfColumns() : 0);
    for (unsigned int column = 0; column < columns.size(); ++column) {
        const unsigned int rowCount = _dataSource->getNumberOfRowsPerColumn(column);
        for (unsigned int row = 0; row < rowCount; ++row)
            columns[column].push_back({_dataSource->getStringForElement(column, row),
                                       _dataSource->getRGBTextColorForElement(column, row)});
    }
    return columns;
}

PickerViewMenu::WheelPlaces PickerViewMenu::buildFrame(std::size_t wheelCount) {
    _pickerLayout->removeAllChildren();
    const auto add = [this](const std::string& file) {
        ui::ImageView* image = createNineSliceImage(file);
        image->setContentSize(Size(image->getContentSize().width, getWheelHeight()));
        _pickerLayout->addChild(image, FRAME_Z_ORDER);
        return image;
    };

    const float leftWidth = add("left-edge.png")->getContentSize().width;
    float middleWidth = 0;
    // The first wheel needs no edge before it; each further one brings a middle edge along, so
    // three wheels have two.
    std::vector<ui::ImageView*> wheels{add("wheel.png")};
    while (wheels.size() < wheelCount) {
        middleWidth = add("middle-edge.png")->getContentSize().width;
        wheels.push_back(add("wheel.png"));
    }
    const float rightWidth = add("right-edge.png")->getContentSize().width;

    const float edgesWidth = leftWidth + (wheelCount - 1) * middleWidth + rightWidth;
    // With 328 available, outer edges of 10 and middle edges of 4, three wheels get (328 - 28) / 3
    // = 100 each and a step of 104. A picker narrower than its edges gets wheels of width 0.
    const float wheelWidth = std::max(0.0f, getAvailableWidth() - edgesWidth) / wheelCount;
    for (ui::ImageView* wheel : wheels)
        setUIWidth(wheel, wheelWidth);
    // The lists are children of the picker and not of _pickerLayout, hence the margin in the first
    // position.
    return {getContentMargin().left + leftWidth, wheelWidth, wheelWidth + middleWidth};
}

void PickerViewMenu::drawSelectionBand() {
    const ui::Margin margin = getContentMargin();
    const float height = getPickerViewContentsRowHeight();
    const Vec2 origin(margin.left, margin.bottom + (getWheelHeight() - height) / 2);
    // A DrawNode keeps what was drawn before, so without this the band of the last layout would
    // stay beside the new one.
    _selectionBandNode->clear();
    _selectionBandNode->drawSolidRect(origin, origin + Vec2(getAvailableWidth(), height), BAND_COLOR);
}

void PickerViewMenu::addColumn(const std::vector<Row>& rows, float x, float width) {
    auto* list = ui::ListView::create();
    list->setCascadeOpacityEnabled(true);
    list->setDirection(ui::ScrollView::Direction::VERTICAL);
    list->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    list->setPosition(Vec2(x, getContentMargin().bottom));
    list->setContentSize(Size(width, getWheelHeight()));
    list->setBounceEnabled(true);
    list->setScrollBarEnabled(false);
    // Lets a wheel come to rest with an item in its middle, under the band, instead of between
    // two.
    list->setMagneticType(ui::ListView::MagneticType::CENTER);
    list->setItemsMargin(ITEMS_MARGIN_PER_FONT_SIZE * getFontSize());
    list->setClippingType(ui::Layout::ClippingType::SCISSOR);
    // The qualified name reaches the scroll events; ListView has a function of the same name for
    // its item events.
    list->ScrollView::addEventListener(std::bind_front(&PickerViewMenu::columnScrollEvent, this));
    list->addTouchEventListener(std::bind_front(&PickerViewMenu::columnTouchCallBack, this));

    int index = 0;
    for (const Row& row : rows)
        list->pushBackCustomItem(createItem(row.text, row.rgb, index++, getFontSize(), width));
    // The tag is the column's index because it is read before the list is stored, so columns must
    // be added from first to last.
    addChild(list, COLUMN_Z_ORDER, static_cast<int>(_columnListViews.size()));
    _columnListViews.pushBack(list);
}

// The selection

void PickerViewMenu::centerSelection(unsigned int column, unsigned int row, bool animated) {
    if (column >= _columnListViews.size())
        return;
    ui::ListView* list = _columnListViews.at(column);
    if (list->getItems().empty())
        return;
    // A row past the end means the last one. _selectedRows is not touched here, so callers that
    // set a selection write it themselves.
    const std::int64_t index = std::min<std::int64_t>(row, list->getItems().size() - 1);
    if (animated)
        list->scrollToItem(index, Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE, TURN_SECONDS);
    else
        list->jumpToItem(index, Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE);
}

void PickerViewMenu::setSelectedRows(const std::vector<unsigned int>& rows) {
    if (getNeedLayoutUpdate()) {
        _resetSelectedRows = false;
        // Grows but does not shrink: {4, 2, 7} with the new rows {1} becomes {1, 2, 7}. Rows that
        // are too high are stored as they are and lowered by the layout.
        _selectedRows.resize(std::max(_selectedRows.size(), rows.size()));
        std::ranges::copy(rows, _selectedRows.begin());
        return;
    }
    for (unsigned int column = 0; column < rows.size() && column < _columnListViews.size(); ++column) {
        const unsigned int row = rows[column];
        // Here a row that the column does not have is ignored rather than lowered to the last one.
        if (row != _selectedRows[column] && row < _columnListViews.at(column)->getItems().size()) {
            _selectedRows[column] = row;
            centerSelection(column, row, true);
        }
    }
}

std::vector<unsigned int> PickerViewMenu::getCurrentlyCenteredRows() const {
    std::vector<unsigned int> rows;
    for (ui::ListView* list : _columnListViews)
        rows.push_back(getCenteredRow(list));
    return rows;
}

void PickerViewMenu::onExit() {
    // Before its first frame the wheels do not stand at the rows that were set.
    refreshIfDue();
    // Committed before the delegate is called, so that getSelectedRows() gives it the result. A
    // picker that comes back and leaves again commits and tells once more.
    _selectedRows = getCurrentlyCenteredRows();
    if (_delegate)
        _delegate->pickerViewWillExit(this);
    MenuLayer::onExit();
}

void PickerViewMenu::cleanup() {
    MenuLayer::cleanup();
    // Not in onExit: a picker that is only covered comes back.
    _dataSource = nullptr;
    _delegate = nullptr;
}

// Turning a wheel

void PickerViewMenu::columnTouchCallBack(Ref* sender, ui::Widget::TouchEventType event) {
    auto* list = dynamic_cast<ui::ListView*>(sender);
    // The cast turns a negative tag into a huge number, so one comparison covers both ends.
    if (!list || static_cast<std::size_t>(list->getTag()) >= _columnScrolling.size())
        return;
    ColumnScrolling& touch = _columnScrolling[list->getTag()];
    const std::int64_t now = AppState::getTimestamp();
    const float offset = list->getInnerContainerPosition().y;

    switch (event) {
    case ui::Widget::TouchEventType::BEGAN:
        touch = {true, false, now, offset};
        break;
    case ui::Widget::TouchEventType::MOVED:
        touch.isTouching = touch.hasMoved = true;
        break;
    case ui::Widget::TouchEventType::ENDED:
        touch.isTouching = false;
        // A touch that did not move is a tap however long it took. One that moved is a tap after
        // 150 ms and 3 points of scrolling, but not after 250 ms.
        if (!touch.hasMoved || (now - touch.touchBeganTime < TAP_MILLISECONDS &&
                                std::abs(offset - touch.touchBeganOffset) < TAP_DISTANCE))
            centerTappedRow(list);
        break;
    case ui::Widget::TouchEventType::CANCELLED:
        // Must be cleared here too, or columnScrollEvent would go on taking the wheel for held and
        // not bring it back from a bounce.
        touch.isTouching = false;
        break;
    }
}

void PickerViewMenu::centerTappedRow(ui::ListView* list) {
    // The items lie in the inner container, which moves as the wheel turns, so the touch is
    // converted to its space. The closest item also answers a tap in the gap between two rows.
    const Vec2 position = list->getInnerContainer()->convertToNodeSpace(list->getTouchEndPosition());
    ui::Widget* item = list->getClosestItemToPosition(position, Vec2::ANCHOR_MIDDLE);
    if (item && item != list->getCenterItemInCurrentView())
        centerSelection(list->getTag(), list->getIndex(item), true);
}

// A list keeps within its inner container, which is as high as the wheel however few the rows are. So a short
// wheel can be thrown beyond its last row, and is brought back here.
void PickerViewMenu::columnScrollEvent(Ref* sender, ui::ScrollView::EventType event) {
    using EventType = ui::ScrollView::EventType;
    auto* list = dynamic_cast<ui::ListView*>(sender);
    if (!list || static_cast<std::size_t>(list->getTag()) >= _columnScrolling.size())
        return;
    if (event != EventType::AUTO_SCROLL_ENDED && event != EventType::BOUNCING_AT_BOTTOM)
        return;

    // Counts one margin for each item, which is one more than there are gaps; the last is taken
    // off below.
    float rowsHeight = 0;
    for (const ui::Widget* item : list->getItems())
        rowsHeight += item->getContentSize().height + list->getItemsMargin();
    if (rowsHeight > list->getContentSize().height)
        return;

    // The container's y at which the lower edge of the last row reaches the middle of the wheel.
    // Two rows of 24 with margins of 5 in a container of 165 give 58 - 5 - 82.5 = -29.5. With the
    // last row centred y is -41.5, so the turn back does not set off another.
    const float lastRowPassedY =
        rowsHeight - list->getItemsMargin() - list->getInnerContainerSize().height / 2;
    const bool overshot = event == EventType::AUTO_SCROLL_ENDED
                              ? list->getInnerContainerPosition().y >= lastRowPassedY
                              : !_columnScrolling[list->getTag()].isTouching;
    // Without rows the index wraps to a huge number, but centerSelection returns for an empty list
    // before it uses it.
    if (overshot)
        centerSelection(list->getTag(), list->getItems().size() - 1, true);
}
