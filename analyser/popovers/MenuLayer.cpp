/*
 * Lays out rows of widgets in a vertical scroll view on a stretched panel. Setters raise flags,
 * and refreshIfDue() does the work before drawing or measuring. The layout runs from the inside
 * out: the components of a row get their gaps and font, the row is sized to them, and the sum of
 * the rows sizes the content that scrolls. init() must have run first, since it builds the views
 * that the other methods use.
 */
#include "analyser/popovers/MenuLayer.h"

#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/ui/controls/Text.h"
#include "engine/ui/editing/EditBox.h"
#include "engine/ui/layout/LinearLayoutParameter.h"
#include "engine/ui/scrolling/ScrollView.h"

#include <algorithm>

using namespace engine;

namespace {

// Null for a node that is no widget and for a widget without a linear parameter. Such a child gets
// no gap and is measured without a margin.
ui::LinearLayoutParameter* getLinearParameter(Node* node) {
    auto* widget = dynamic_cast<ui::Widget*>(node);
    return widget ? dynamic_cast<ui::LinearLayoutParameter*>(widget->getLayoutParameter()) : nullptr;
}

/// Puts a gap behind every child but the last.
void spaceChildren(ui::Layout* layout, float gap) {
    const bool vertical = layout->getLayoutType() == ui::Layout::Type::VERTICAL;
    // Margins run left, top, right, bottom, so the gap goes below a row or to the right of a
    // component.
    const ui::Margin spacing = vertical ? ui::Margin(0, 0, 0, gap) : ui::Margin(0, 0, gap, 0);
    for (Node* child : layout->getChildren()) {
        // The last child is set to zero explicitly, for it may have had a gap while others stood
        // behind it. Three components with a spacing of 2.5 thus get 5 in all.
        if (auto* parameter = getLinearParameter(child))
            parameter->setMargin(child == layout->getChildren().back() ? ui::Margin::ZERO : spacing);
    }
}

Size getSizeWithMargin(Node* node) {
    auto* layout = dynamic_cast<ui::Layout*>(node);
    // A nested layout is measured by its children, down through all levels; another node counts
    // with the size it has.
    const Size size = layout ? MenuLayer::getActualContentSizeOfLayout(layout) : node->getContentSize();
    const auto* parameter = getLinearParameter(node);
    const ui::Margin margin = parameter ? parameter->getMargin() : ui::Margin::ZERO;
    return size + Size(margin.left + margin.right, margin.top + margin.bottom);
}

} // namespace

bool MenuLayer::init() {
    if (!Layer::init())
        return false;
    setCascadeOpacityEnabled(true);

    // The views are built once. A repeated init() keeps them and their rows and only asks for a
    // refresh.
    if (!_backgroundImage) {
        _backgroundImage = createNineSliceImage("MenuBackground.png");
        addChild(_backgroundImage);
        _scrollView = createVerticalScrollView();
        addChild(_scrollView);
        _contentLayout = ui::Layout::create();
        _contentLayout->setLayoutType(ui::Layout::Type::VERTICAL);
        _contentLayout->setTouchEnabled(false);
        _contentLayout->setCascadeOpacityEnabled(true);
        // updateLayout() positions the content by its upper edge and relies on this anchor.
        _contentLayout->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
        _scrollView->addChild(_contentLayout);
    }

    _needLayoutUpdate = _needContentUpdate = true;
    return true;
}

void MenuLayer::setContentSize(const Size& contentSize) {
    Layer::setContentSize(contentSize);
    setNeedLayoutUpdate();
}

void MenuLayer::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    // Comes before the drawing, so that this frame already shows the changes.
    refreshIfDue();
    Layer::visit(renderer, parentTransform, parentFlags);
}

// Metrics

float MenuLayer::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.75f, 0.4f, 0.4f, 384);
}

float MenuLayer::getAvailableWidth() const {
    // A menu 300 wide with margins of 5 has 290 for its rows. One not yet sized would come out
    // negative, hence the zero.
    return std::max(0.0f, _contentSize.width - (_contentMargin.left + _contentMargin.right));
}

float MenuLayer::getActualContentHeight() {
    // The height is summed from the rows and not read from the menu's own size, so sizeMenu() can
    // ask for it before it sets that size.
    refreshIfDue();
    return getActualContentSizeOfLayout(_contentLayout).height + _contentMargin.top + _contentMargin.bottom;
}

Size MenuLayer::getActualContentSizeOfLayout(ui::Layout* layout) {
    // Children of 40 by 20 and 60 by 30 make 60 by 50 in a vertical layout and 100 by 30 in a
    // horizontal one. A layout of another type measures zero.
    Size sum;
    Size largest;
    for (Node* child : layout->getChildren()) {
        const Size size = getSizeWithMargin(child);
        sum = sum + size;
        largest = Size(std::max(largest.width, size.width), std::max(largest.height, size.height));
    }
    switch (layout->getLayoutType()) {
    case ui::Layout::Type::VERTICAL:
        return Size(largest.width, sum.height);
    case ui::Layout::Type::HORIZONTAL:
        return Size(sum.width, largest.height);
    default:
        return Size::ZERO;
    }
}

// An equal value raises no flag, so repeating the same metrics costs no new layout.
void MenuLayer::changeMetric(float& metric, float value) {
    if (metric != value) {
        metric = value;
        setNeedLayoutUpdate();
    }
}

void MenuLayer::setFontSize(float fontSize) {
    changeMetric(_fontSize, fontSize);
}

void MenuLayer::setComponentSpacing(float spacing) {
    changeMetric(_componentSpacing, spacing);
}

void MenuLayer::setRowSpacing(float spacing) {
    changeMetric(_rowSpacing, spacing);
}

void MenuLayer::setContentMargin(ui::Margin margin) {
    if (!_contentMargin.equals(margin)) {
        _contentMargin = margin;
        setNeedLayoutUpdate();
    }
}

// Rows

void MenuLayer::addLayout(ui::Layout* row) {
    _contentLayout->addChild(row);
}

void MenuLayer::removeAllLayouts() {
    if (_contentLayout)
        _contentLayout->removeAllChildrenWithCleanup(true);
}

// Hands out a copy of the list, so updateLayout() can walk it even if an override adds or removes
// rows.
Vector<Node*> MenuLayer::getLayouts() const {
    return _contentLayout->getChildren();
}

void MenuLayer::enableScrolling(bool enabled) {
    setScrollingEnabled(_scrollView, enabled);
}

// Refreshing

void MenuLayer::refreshIfDue() {
    // The content first, so that the layout measures the new titles.
    if (_needContentUpdate) {
        updateContent();
        // Cleared after the call, so updateContent() cannot ask for another round of itself. A
        // layout flag that it raises is met just below.
        _needContentUpdate = false;
    }
    if (_needLayoutUpdate) {
        updateLayout();
        _needLayoutUpdate = false;
    }
}

void MenuLayer::updateLayout() {
    const float viewHeight =
        std::max(0.0f, _contentSize.height - (_contentMargin.top + _contentMargin.bottom));
    _scrollView->setContentSize(Size(getAvailableWidth(), viewHeight));
    _scrollView->setPosition(Vec2(_contentMargin.left, _contentMargin.bottom));

    for (Node* child : getLayouts()) {
        if (auto* row = dynamic_cast<ui::Layout*>(child)) {
            // Goes through the override, which may change widths, so the row can be measured only
            // afterwards.
            updateLayoutChildren(row);
            row->setContentSize(getActualContentSizeOfLayout(row));
            // Its components may have changed their widths while their sum has not.
            row->requestDoLayout();
        }
    }
    // The gaps between the rows are part of their sum and must be set before it is taken.
    spaceChildren(_contentLayout, _rowSpacing);

    const Size rowsSize = getActualContentSizeOfLayout(_contentLayout);
    _contentLayout->setContentSize(rowsSize);
    // Puts the upper edge of the rows at the top. Rows of 300 in a view of 200 start at 300 and
    // scroll; rows of 120 start at 200, the top of the view, and leave the space below them free.
    _contentLayout->setPosition(Vec2(0, std::max(rowsSize.height, viewHeight)));
    _contentLayout->forceDoLayout();
    setScrolledContentSize(_scrollView, rowsSize);

    _backgroundImage->setContentSize(_contentSize);
    _backgroundImage->setPosition(Vec2(_contentSize.width / 2, _contentSize.height / 2));
}

void MenuLayer::updateLayoutChildren(ui::Layout* row) {
    if (!row)
        return;
    spaceChildren(row, _componentSpacing);
    for (Node* child : row->getChildren())
        updateNodeWithCurrentFontSize(child, true);
}

void MenuLayer::updateNodeWithCurrentFontSize(Node* node, bool adjustSize) {
    if (auto* button = dynamic_cast<ui::Button*>(node)) {
        updateButtonTitleFontSize(button, _fontSize, adjustSize);
    } else if (auto* text = dynamic_cast<ui::Text*>(node)) {
        if (text->getFontSize() != _fontSize)
            text->setFontSize(_fontSize);
    } else if (auto* editBox = dynamic_cast<ui::EditBox*>(node)) {
        // An edit box takes whole points, so a font size of 14.5 would become 14. Widgets of other
        // kinds, such as sliders, are left as they are.
        editBox->setFontSize(static_cast<int>(_fontSize));
        editBox->setPlaceholderFontSize(static_cast<int>(_fontSize));
    }
}
