/*
 * Builds and maintains the nodes of one table row. Nodes with content are kept in _elements and
 * replaced together by recreateUI(), while the dividers and the background lie outside that list
 * and survive a rebuild. A change of font rebuilds the elements, so a table has to set the font
 * before it fills or places them or keeps pointers to them. A resize reaches the dividers and the
 * background through setContentSize(); placing the elements again is left to the table.
 */
#include "analyser/tables/SSIDTableViewCell.h"

#include "analyser/popovers/MenuLayer.h"
#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/state/AppState.h"
#include "engine/scene/LayerColor.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/ui/controls/LoadingBar.h"

#include <utility>

using namespace engine;

namespace {

// With dividers of two pixels the signal bar comes out ten pixels high.
constexpr float BAR_HEIGHT_IN_DIVIDERS = 5;
constexpr int BACKGROUND_Z_ORDER = -1;

// The list is emptied before the first child goes, so that it never holds a pointer to a node that
// its parent has already released.
void removeAll(std::vector<Node*>& children) {
    for (Node* child : std::exchange(children, {}))
        child->removeFromParent();
}

} // namespace

SSIDTableViewCell* SSIDTableViewCell::create() {
    auto* cell = new SSIDTableViewCell;
    return finishCreate(cell, cell->init());
}

bool SSIDTableViewCell::init() {
    if (!TableViewCell::init())
        return false;
    _bottomDivider = createDivider("LineBar-grey.png", Size(getContentSize().width, getDividerHeight()));
    _bottomDivider->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    addChild(_bottomDivider);
    // addLabel() needs the font name, so it is set before the first recreateUI().
    _fontName = AppState::FONT_REGULAR;
    recreateUI();
    return true;
}

float SSIDTableViewCell::getDividerHeight() {
    return getDividerThickness(&Size::height);
}

float SSIDTableViewCell::getDividerWidth() {
    return getDividerThickness(&Size::width);
}

ui::ImageView* SSIDTableViewCell::createDivider(const std::string& image, const Size& size) {
    auto* divider = ui::ImageView::create(image);
    // Without this the widget would follow the size of its image and not the one set next.
    divider->ignoreContentAdaptWithSize(false);
    divider->setContentSize(size);
    return divider;
}

// Elements

template <class Element>
Element* SSIDTableViewCell::addElement(Element* element) {
    addChild(element);
    _elements.push_back(element);
    return element;
}

Label* SSIDTableViewCell::addLabel(const char* text, bool shown) {
    Label* label = addElement(Label::createWithTTF(text, _fontName, _fontSize));
    setShown(label, shown);
    return label;
}

void SSIDTableViewCell::recreateUI() {
    removeAll(_elements);
    _securityImageView = addElement(ui::ImageView::create("WifiIcon_lock.png"));
    _securityImageView->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    _securityLabel = addLabel("OPEN", true);
    _modeLabel = addLabel("g");
    _ssidLabel = addLabel("ssid");

    _rssiBar = addElement(ui::LoadingBar::create("sliderwhite.png"));
    _rssiBar->setName("LoadingBar");
    _rssiBar->setPercent(50);
    _rssiBar->setScale9Enabled(true);
    _rssiBar->setContentSize(
        Size(_rssiBar->getContentSize().width, BAR_HEIGHT_IN_DIVIDERS * getDividerHeight()));

    _rssiLabel = addLabel("-43 dBm");
    _bssidLabel = addLabel("[ab:cd:ef:gh:ij::kl]");
    _channelLabel = addLabel("2");
    _frequencyLabel = addLabel("2.432");
    _countLabel = addLabel("2.432");
}

void SSIDTableViewCell::setFontSize(float size) {
    // Only a real change rebuilds: with the initial 10, a call with 10 leaves the elements alone.
    if (std::exchange(_fontSize, size) != size)
        recreateUI();
}

void SSIDTableViewCell::setFontName(std::string name) {
    if (name == _fontName)
        return;
    _fontName = std::move(name);
    recreateUI();
}

void SSIDTableViewCell::hideElements() {
    for (Node* element : _elements)
        setShown(element, false);
}

// Opacity alone decides which children are drawn: a setVisible() made elsewhere on a child is
// overwritten here at each visit.
void SSIDTableViewCell::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    // What is transparent would still be drawn, and the rows together cover the window.
    for (Node* child : getChildren())
        child->setVisible(child->getOpacity() > 0);
    TableViewCell::visit(renderer, parentTransform, parentFlags);
}

// What lies around them

void SSIDTableViewCell::setVerticalDividers(const std::vector<float>& columnWidths) {
    removeAll(_verticalDividers);
    float x = 0;
    for (const float width : columnWidths) {
        Node* divider =
            createDivider("LineBar-grey_rotated.png", Size(getDividerWidth(), getContentSize().height));
        divider->setAnchorPoint(Vec2::ANCHOR_MIDDLE_BOTTOM);
        divider->setPosition(Vec2(x, 0));
        addChild(divider);
        _verticalDividers.push_back(divider);
        // Widths of 100, 60 and 40 give lines at x = 0, 100 and 160; the last width only advances
        // x.
        x += width;
    }
}

void SSIDTableViewCell::setBackgroundColor(const Color4B& color) {
    if (_background)
        _background->removeFromParent();
    _background = LayerColor::create(color, getContentSize().width, getContentSize().height);
    addChild(_background, BACKGROUND_Z_ORDER);
}

// Vertical lines take the new height but keep their x, so new column widths call for
// setVerticalDividers(). Bottom divider and background are null until they are made, hence the
// checks.
void SSIDTableViewCell::setContentSize(const Size& size) {
    TableViewCell::setContentSize(size);
    for (Node* divider : _verticalDividers)
        divider->setContentSize(Size(divider->getContentSize().width, size.height));
    if (_bottomDivider)
        MenuLayer::setUIWidth(_bottomDivider, size.width);
    if (_background)
        _background->setContentSize(size);
}
