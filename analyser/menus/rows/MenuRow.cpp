/*
 * A row is a list of cells, each a widget with closures that refresh it and, for some, fix its
 * width. The building calls append cells from left to right and return the row for chaining. A
 * press runs its action and then asks the menu for an update, so looks change through refresh and
 * not in the touch handler. Refresh also decides which widgets are in the layout, and shareWidth
 * relies on that to divide the width among those shown.
 */
#include "analyser/menus/rows/MenuRow.h"

#include "analyser/popovers/ScreenMetrics.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/ui/layout/LinearLayoutParameter.h"

#include <algorithm>

using namespace engine;
using Position = MenuLayer::SegmentPosition;

namespace {

// An empty condition counts as fulfilled.
bool holds(const MenuRow::Condition& condition) {
    return !condition || condition();
}

// Three neighbouring segments become START, MIDDLE and END; one without neighbours is SINGLE.
Position getSegmentPosition(bool followsSegment, bool precedesSegment) {
    if (followsSegment)
        return precedesSegment ? Position::MIDDLE : Position::END;
    return precedesSegment ? Position::START : Position::SINGLE;
}

} // namespace

// The layout joins the menu at once, so rows stand in the order in which they are constructed.
MenuRow::MenuRow(MenuLayer& menu) : _menu(menu), _layout(MenuLayer::createLinearLayout()) {
    menu.addLayout(_layout);
}

// Building

MenuRow::Cell& MenuRow::addCell(ui::Widget* widget, Kind kind) {
    // A deque does not move its elements when it grows at the end, so the returned reference
    // outlasts later additions.
    Cell& cell = _cells.emplace_back();
    cell.widget = widget;
    cell.kind = kind;
    _layout->addChild(widget);
    return cell;
}

MenuRow& MenuRow::centred() {
    _isCentred = true;
    return *this;
}

MenuRow& MenuRow::title(Caption text, std::optional<Caption> asWideAs) {
    addText(std::move(text), std::move(asWideAs), TextHAlignment::LEFT);
    return *this;
}

MenuRow& MenuRow::valueText(Caption text, Caption asWideAs) {
    addText(std::move(text), std::move(asWideAs), TextHAlignment::RIGHT);
    return *this;
}

void MenuRow::addText(Caption caption, std::optional<Caption> asWideAs, TextHAlignment alignment) {
    ui::Text* text = MenuLayer::createUIText(caption.get(), _menu.getFontSize());
    // Centring is read when the text is made, so centred() has no effect on earlier texts of the
    // row.
    text->setTextHorizontalAlignment(_isCentred ? TextHAlignment::CENTER : alignment);
    Cell& cell = addCell(text, Kind::Text);
    cell.refresh = [text, caption] { text->setString(caption.get()); };
    cell.fixSize = [this, text, asWideAs] {
        if (!asWideAs)
            return;
        // A translation that is wider than the others still must not be cut off.
        const Size own = measure(text->getString());
        // The text must stop adapting to its content, or the size set next would not hold. A title
        // 80 wide beside a reference of 100 becomes 100; one of 120 keeps its 120.
        text->ignoreContentAdaptWithSize(false);
        text->setContentSize(Size(std::max(own.width, measure(asWideAs->get()).width), own.height));
    };
}

MenuRow& MenuRow::button(Button button) {
    ui::Button* widget = MenuLayer::createButton(button.title.get(), _menu.getFontSize());
    addButton(widget, Kind::Other, std::move(button));
    return *this;
}

MenuRow& MenuRow::segment(Button button) {
    ui::Button* widget =
        MenuLayer::createSegmentControlButton(button.title.get(), Position::SINGLE, _menu.getFontSize());
    addButton(widget, Kind::Segment, std::move(button));
    return *this;
}

MenuRow::Cell& MenuRow::addButton(ui::Button* widget, Kind kind, Button button) {
    // The action is copied here because the button itself is moved into the refresh closure below.
    // A touch that merely begins or moves does nothing.
    widget->addTouchEventListener([this, action = button.action](Ref*, ui::Widget::TouchEventType type) {
        if (type == ui::Widget::TouchEventType::ENDED)
            press(action);
        else if (type == ui::Widget::TouchEventType::CANCELLED)
            _menu.setNeedContentUpdate(); // every touch ends in the plain look, also on a selected button
    });
    Cell& cell = addCell(widget, kind);
    // Read before the next statement moves the button away.
    cell.isShown = button.isShown;
    cell.refresh = [this, widget, button = std::move(button)] { showLook(widget, button); };
    return cell;
}

MenuRow& MenuRow::offOn(bool (*get)(), std::function<void(bool)> set, const Condition& isEnabled) {
    return choice(get, std::move(set), {{"BUTTON_OFF", false}, {"BUTTON_ON", true}}, isEnabled);
}

MenuRow& MenuRow::arrows(std::function<void(int)> step, Button middle) {
    addArrow("<", std::bind_front(step, -1));
    button(std::move(middle));
    addArrow(">", std::bind_front(step, 1));
    return *this;
}

void MenuRow::addArrow(const char* sign, Action action) {
    ui::Button* widget = MenuLayer::createButton(sign, _menu.getFontSize());
    addButton(widget, Kind::Other, {Caption::literal(sign), std::move(action)}).fixSize = [this, widget] {
        // Both arrows take twice the width of "<", so they match although their signs may differ
        // in width. Having a fixSize also keeps them out of the sharing.
        const float narrowest = MenuLayer::createButton("<", _menu.getFontSize())->getContentSize().width;
        MenuLayer::setUIWidth(widget, 2 * narrowest);
    };
}

MenuRow& MenuRow::slider(std::function<int()> getPercent,
                         std::function<void(Ref*, ui::Slider::EventType)> listener) {
    ui::Slider* slider = MenuLayer::createUISlider();
    slider->addEventListener([this, listener = std::move(listener)](Ref* sender, ui::Slider::EventType type) {
        if (!_isSettingSlider)
            listener(sender, type);
    });
    addCell(slider, Kind::Other).refresh = [this, slider, getPercent = std::move(getPercent)] {
        MenuLayer::setUISliderDisabled(slider, !holds(_isEnabled));
        // Setting the percentage can call the listener just as a drag does. The flag keeps that
        // call from being taken for the user's.
        _isSettingSlider = true;
        slider->setPercent(getPercent());
        _isSettingSlider = false;
    };
    return *this;
}

MenuRow& MenuRow::separator() {
    ui::ImageView* line = ui::ImageView::create("LineBar-grey.png");
    line->setCascadeOpacityEnabled(true);
    line->ignoreContentAdaptWithSize(false);
    // The width starts at zero because shareWidth gives the line its share, which is the whole row
    // when it stands alone.
    line->setContentSize(Size(0.0f, getDividerThickness(&Size::height)));
    addCell(line, Kind::Other);
    return *this;
}

MenuRow& MenuRow::enabledWhen(Condition isEnabled) {
    // A later call replaces the condition and does not add to it.
    _isEnabled = std::move(isEnabled);
    return *this;
}

// Presses and looks

void MenuRow::press(const Action& action) {
    // The action comes first, so that the update shows its result.
    action();
    _menu.setNeedContentUpdate();
    AppState::sharedInstance()->analyticsState.uiActionCount++;
}

void MenuRow::refresh() {
    // Hidden cells are refreshed as well, so they are up to date when they come back.
    placeShownCells();
    for (const Cell& cell : _cells) {
        if (cell.refresh)
            cell.refresh();
    }
}

void MenuRow::refreshTexts() {
    for (const Cell& cell : _cells) {
        // Text cells get a refresh in addText without exception, so no test is needed here.
        if (cell.kind == Kind::Text)
            cell.refresh();
    }
}

void MenuRow::showLook(ui::Button* widget, const Button& button) const {
    widget->setTitleText(button.title.get());
    // A disabled button still gets its new title, but neither the selected look nor its own
    // colour.
    if (!holds(_isEnabled) || !holds(button.isEnabled))
        return MenuLayer::setButtonDisabled(widget);
    MenuLayer::setButtonSelected(widget, button.isSelected && button.isSelected());
    if (button.getTitleColor)
        widget->setTitleColor(button.getTitleColor());
}

// Layout

void MenuRow::placeShownCells() {
    std::vector<Cell*> shown;
    for (Cell& cell : _cells) {
        if (holds(cell.isShown))
            shown.push_back(&cell);
    }
    const auto getNode = [](const Cell* cell) -> Node* { return cell->widget; };
    // The children are exchanged only when the shown widgets or their order differ. Removal
    // without cleanup leaves the widgets usable, and the cells hold on to them in the meantime.
    if (!std::ranges::equal(_layout->getChildren(), shown, {}, {}, getNode)) {
        _layout->removeAllChildrenWithCleanup(false);
        for (const Cell* cell : shown)
            _layout->addChild(cell->widget);
    }

    const auto isSegment = [&](std::size_t i) { return i < shown.size() && shown[i]->kind == Kind::Segment; };
    for (std::size_t i = 0; i < shown.size(); ++i) {
        // Neighbours are counted among the shown cells, so hiding the middle one of three segments
        // leaves START and END. The test for i > 0 keeps the unsigned index from wrapping, and
        // isSegment answers false past the end.
        const Position position = getSegmentPosition(i > 0 && isSegment(i - 1), isSegment(i + 1));
        // Segments are created as SINGLE, like the cell's default, so the stored position matches
        // the widget from the start and only real changes reach it.
        if (isSegment(i) && std::exchange(shown[i]->position, position) != position)
            MenuLayer::changeSegmentControlButtonPosition(static_cast<ui::Button*>(shown[i]->widget.get()),
                                                          position);
    }
}

void MenuRow::shareWidth() {
    float rest = _menu.getAvailableWidth();
    std::vector<ui::Widget*> sharing;
    for (const Cell& cell : _cells) {
        if (!cell.widget->getParent()) // not shown
            continue;
        ui::LayoutParameter* parameter = cell.widget->getLayoutParameter();
        // The margin goes before it is subtracted below, so a segment touches the next one and the
        // width gained is shared out.
        if (cell.position == Position::START || cell.position == Position::MIDDLE)
            parameter->setMargin(ui::Margin::ZERO);
        rest -= parameter ? parameter->getMargin().right : 0.0f;
        if (cell.fixSize) {
            cell.fixSize();
            rest -= cell.widget->getContentSize().width;
        } else {
            sharing.push_back(cell.widget);
        }
    }

    // The widgets are still as wide as their titles. Now they become alike, unless a title would not fit.
    const auto getWidth = [](const ui::Widget* widget) { return widget->getContentSize().width; };
    // With nothing to share, count is 0 and the quotient is unusable, but then the loops below
    // have no widget to apply it to.
    const auto count = static_cast<float>(sharing.size());
    // A widget may exceed the equal share by up to one font size. With 300 to share, a font size
    // of 20 and widths of 110, 60 and 60, each gets 100. A width of 150 fails the test, so the
    // remaining 30 is split and the widths become 160, 70 and 70.
    const bool areAlike = std::ranges::all_of(
        sharing, [&](float width) { return width - _menu.getFontSize() <= rest / count; }, getWidth);
    // The natural widths are subtracted in a loop of their own, before the next one changes them.
    for (const ui::Widget* widget : sharing)
        rest -= areAlike ? 0 : getWidth(widget);
    for (ui::Widget* widget : sharing)
        MenuLayer::setUIWidth(widget, rest / count + (areAlike ? 0 : getWidth(widget)));
}

// A fresh text is measured, since the widget in the row may already have a fixed size.
Size MenuRow::measure(const std::string& text) const {
    return MenuLayer::createUIText(text, _menu.getFontSize())->getContentSize();
}
