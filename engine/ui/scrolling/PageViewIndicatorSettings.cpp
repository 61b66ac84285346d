/*
 * Gives a PageView its optional page indicator: creates and removes it, places it, and hands
 * settings on to it. A null _indicator means that it is disabled; the setters of its look then do
 * nothing, while the getters go through requireIndicator and assert. The place is kept as a
 * fraction of the view's size in _indicatorAnchor, which outlasts the indicator and lets
 * refreshIndicatorPosition work out the point again for another size.
 */
#include "engine/ui/scrolling/PageView.h"
#include "engine/ui/scrolling/PageViewIndicator.h"

#include <utility>

namespace engine::ui {

namespace {

constexpr int INDICATOR_Z_ORDER = 10000;
constexpr Color3B CURRENT_PAGE_COLOR(100, 100, 255);

} // namespace

// Disabling discards what was set on the indicator. One enabled later starts from its defaults,
// apart from the direction, the colour given here and the stored anchor.
void PageView::setIndicatorEnabled(bool enabled) {
    if (enabled == (_indicator != nullptr))
        return;
    if (!enabled) {
        removeProtectedChild(std::exchange(_indicator, nullptr), true);
        return;
    }
    _indicator = PageViewIndicator::create();
    _indicator->setDirection(_direction);
    addProtectedChild(_indicator, INDICATOR_Z_ORDER);
    _indicator->setSelectedIndexColor(CURRENT_PAGE_COLOR);
    // The dots have to exist before indicate, which ignores an index without a dot.
    _indicator->reset(_items.size());
    _indicator->indicate(getCurrentPageIndex());
    refreshIndicatorPosition();
}

const PageViewIndicator& PageView::requireIndicator() const {
    ENGINE_ASSERT(_indicator != nullptr, "");
    return *_indicator;
}

void PageView::refreshIndicatorPosition() {
    if (_indicator)
        _indicator->setPosition(_contentSize.width * _indicatorAnchor.x,
                                _contentSize.height * _indicatorAnchor.y);
}

void PageView::setIndicatorPositionAsAnchorPoint(const Vec2& anchor) {
    _indicatorAnchor = anchor;
    refreshIndicatorPosition();
}

void PageView::setIndicatorPosition(const Vec2& position) {
    if (!_indicator)
        return;
    // An axis of size 0 keeps its old fraction, as there is nothing to divide by. Otherwise x =
    // 100 in a view 400 wide is stored as 0.25, and a refresh at a width of 600 gives 150.
    if (_contentSize.width != 0)
        _indicatorAnchor.x = position.x / _contentSize.width;
    if (_contentSize.height != 0)
        _indicatorAnchor.y = position.y / _contentSize.height;
    _indicator->setPosition(position);
}

const Vec2& PageView::getIndicatorPosition() const {
    return requireIndicator().getPosition();
}

void PageView::setIndicatorSpaceBetweenIndexNodes(float space) {
    if (_indicator)
        _indicator->setSpaceBetweenIndexNodes(space);
}

float PageView::getIndicatorSpaceBetweenIndexNodes() const {
    return requireIndicator().getSpaceBetweenIndexNodes();
}

void PageView::setIndicatorSelectedIndexColor(const Color3B& color) {
    if (_indicator)
        _indicator->setSelectedIndexColor(color);
}

const Color3B& PageView::getIndicatorSelectedIndexColor() const {
    return requireIndicator().getSelectedIndexColor();
}

void PageView::setIndicatorSelectedIndexOpacity(std::uint8_t opacity) {
    if (_indicator)
        _indicator->setSelectedIndexOpacity(opacity);
}

std::uint8_t PageView::getIndicatorSelectedIndexOpacity() const {
    return requireIndicator().getSelectedIndexOpacity();
}

// The highlight keeps its own colour.
void PageView::setIndicatorIndexNodesColor(const Color3B& color) {
    if (_indicator)
        _indicator->setIndexNodesColor(color);
}

const Color3B& PageView::getIndicatorIndexNodesColor() const {
    return requireIndicator().getIndexNodesColor();
}

void PageView::setIndicatorIndexNodesOpacity(std::uint8_t opacity) {
    if (_indicator)
        _indicator->setIndexNodesOpacity(opacity);
}

std::uint8_t PageView::getIndicatorIndexNodesOpacity() const {
    return requireIndicator().getIndexNodesOpacity();
}

// The distance between the dots stays the same, so large scales can make them overlap.
void PageView::setIndicatorIndexNodesScale(float scale) {
    if (_indicator)
        _indicator->setIndexNodesScale(scale);
}

float PageView::getIndicatorIndexNodesScale() const {
    return requireIndicator().getIndexNodesScale();
}

// A picture of another size also changes the distance between the dots.
void PageView::setIndicatorIndexNodesTexture(const std::string& name, TextureResType type) {
    if (_indicator)
        _indicator->setIndexNodesTexture(name, type);
}

} // namespace engine::ui
