/*
 * Creates and removes the scroll bars of a view and hands their settings on. The view has a
 * vertical bar, a horizontal one or both, depending on its direction, and getScrollBars gathers
 * those that exist. Setters for both bars loop over that list, while the common getters read its
 * first bar. The settings live in the bars themselves, so the bars must be enabled before a
 * setting is read or written, and removing them loses the settings.
 */
#include "engine/ui/scrolling/ScrollView.h"
#include "engine/ui/scrolling/ScrollViewBar.h"

namespace engine::ui {

namespace {

// Children with a higher order are drawn later, so the bars lie over those with a lower one.
constexpr int BAR_Z_ORDER = 2;

} // namespace

void ScrollView::setScrollBarEnabled(bool enabled) {
    // Without this check, enabling twice would go through the creation again for nothing.
    if (_scrollBarEnabled == enabled)
        return;
    _scrollBarEnabled = enabled;
    if (enabled)
        initScrollBar();
    else
        removeScrollBar();
}

// Each test excludes just the opposite direction, so BOTH and NONE get two bars. A bar that exists
// is kept with its settings, and only a missing one is made.
void ScrollView::initScrollBar() {
    if (_direction != Direction::HORIZONTAL && !_verticalScrollBar) {
        _verticalScrollBar = ScrollViewBar::create(this, Direction::VERTICAL);
        addProtectedChild(_verticalScrollBar, BAR_Z_ORDER);
    }
    if (_direction != Direction::VERTICAL && !_horizontalScrollBar) {
        _horizontalScrollBar = ScrollViewBar::create(this, Direction::HORIZONTAL);
        addProtectedChild(_horizontalScrollBar, BAR_Z_ORDER);
    }
}

void ScrollView::removeScrollBar() {
    // The list is a copy, so removing children does not disturb the loop.
    for (ScrollViewBar* bar : getScrollBars())
        removeProtectedChild(bar, true);
    // The removed bars may be gone by now; null pointers keep getScrollBars from returning them.
    _verticalScrollBar = _horizontalScrollBar = nullptr;
}

std::vector<ScrollViewBar*> ScrollView::getScrollBars() const {
    // The vertical bar comes first, so front() means the horizontal one only when there is no
    // vertical one.
    std::vector<ScrollViewBar*> bars{_verticalScrollBar, _horizontalScrollBar};
    std::erase(bars, nullptr);
    return bars;
}

/// Never empty: every direction has a bar.
std::vector<ScrollViewBar*> ScrollView::requireScrollBars() const {
    ENGINE_ASSERT(_scrollBarEnabled, "Scroll bar should be enabled!");
    return getScrollBars();
}

ScrollViewBar* ScrollView::requireVerticalScrollBar() const {
    // Called for its assertion; the list itself is not needed.
    requireScrollBars();
    ENGINE_ASSERT(_direction != Direction::HORIZONTAL, "Scroll view doesn't have a vertical scroll bar!");
    return _verticalScrollBar;
}

ScrollViewBar* ScrollView::requireHorizontalScrollBar() const {
    requireScrollBars();
    ENGINE_ASSERT(_direction != Direction::VERTICAL, "Scroll view doesn't have a horizontal scroll bar!");
    return _horizontalScrollBar;
}

void ScrollView::updateScrollBar(const Vec2& outOfBoundary) {
    // With the bars disabled the list is empty, so callers need not ask first. The same holds for
    // releaseScrollBars.
    for (ScrollViewBar* bar : getScrollBars())
        bar->onScrolled(outOfBoundary);
}

void ScrollView::releaseScrollBars() {
    for (ScrollViewBar* bar : getScrollBars())
        bar->onTouchEnded();
}

// Enabling comes first, because the setters below assert that there are bars. The model must have
// a bar for each direction in which this view has one, or its getter asserts.
void ScrollView::copyScrollBars(const ScrollView& model) {
    setScrollBarEnabled(model._scrollBarEnabled);
    if (!_scrollBarEnabled)
        return;
    if (_verticalScrollBar)
        setScrollBarPositionFromCornerForVertical(model.getScrollBarPositionFromCornerForVertical());
    if (_horizontalScrollBar)
        setScrollBarPositionFromCornerForHorizontal(model.getScrollBarPositionFromCornerForHorizontal());
    // From here on, one value read from the model's first bar is given to all bars of this view.
    setScrollBarWidth(model.getScrollBarWidth());
    setScrollBarColor(model.getScrollBarColor());
    setScrollBarAutoHideEnabled(model.isScrollBarAutoHideEnabled());
    setScrollBarAutoHideTime(model.getScrollBarAutoHideTime());
}

// Settings

void ScrollView::setScrollBarPositionFromCorner(const Vec2& position) {
    // Both bars get the same point but read it differently: the vertical one takes x as its
    // distance from the right edge and y as the margin of its travel, the horizontal one the other
    // way round.
    for (ScrollViewBar* bar : requireScrollBars())
        bar->setPositionFromCorner(position);
}

void ScrollView::setScrollBarPositionFromCornerForVertical(const Vec2& position) {
    requireVerticalScrollBar()->setPositionFromCorner(position);
}

Vec2 ScrollView::getScrollBarPositionFromCornerForVertical() const {
    return requireVerticalScrollBar()->getPositionFromCorner();
}

void ScrollView::setScrollBarPositionFromCornerForHorizontal(const Vec2& position) {
    requireHorizontalScrollBar()->setPositionFromCorner(position);
}

Vec2 ScrollView::getScrollBarPositionFromCornerForHorizontal() const {
    return requireHorizontalScrollBar()->getPositionFromCorner();
}

void ScrollView::setScrollBarWidth(float width) {
    for (ScrollViewBar* bar : requireScrollBars())
        bar->setWidth(width);
}

float ScrollView::getScrollBarWidth() const {
    // Reads the first bar only; setScrollBarWidth keeps the bars alike.
    return requireScrollBars().front()->getWidth();
}

void ScrollView::setScrollBarColor(const Color3B& color) {
    for (ScrollViewBar* bar : requireScrollBars())
        bar->setColor(color);
}

const Color3B& ScrollView::getScrollBarColor() const {
    return requireScrollBars().front()->getColor();
}

void ScrollView::setScrollBarOpacity(std::uint8_t opacity) {
    for (ScrollViewBar* bar : requireScrollBars())
        bar->setOpacity(opacity);
}

std::uint8_t ScrollView::getScrollBarOpacity() const {
    // The opacity of the fully shown bar, not the one it has at this moment of its fade.
    return requireScrollBars().front()->getOpacity();
}

void ScrollView::setScrollBarAutoHideEnabled(bool enabled) {
    // This takes effect on the bars at once, unlike a new position or opacity, which waits for a
    // scroll.
    for (ScrollViewBar* bar : requireScrollBars())
        bar->setAutoHideEnabled(enabled);
}

bool ScrollView::isScrollBarAutoHideEnabled() const {
    return requireScrollBars().front()->isAutoHideEnabled();
}

void ScrollView::setScrollBarAutoHideTime(float seconds) {
    for (ScrollViewBar* bar : requireScrollBars())
        bar->setAutoHideTime(seconds);
}

float ScrollView::getScrollBarAutoHideTime() const {
    return requireScrollBars().front()->getAutoHideTime();
}

} // namespace engine::ui
