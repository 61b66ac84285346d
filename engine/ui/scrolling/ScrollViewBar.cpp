/*
 * Draws a scroll bar from a stretched body and two half circles, and places it from the state of
 * its view. A scroll reaches onScrolled, which shows the bar and calls place; there calculateSpan
 * turns sizes and offset into a start and a length along the bar's axis. The fade shares
 * _fadeTimeLeft: a scroll refills it, update runs it down, and a touch holds it. The real opacity
 * is set through ProtectedNode, because the bar's own setOpacity just stores the value for the
 * shown state.
 */
#include "engine/ui/scrolling/ScrollViewBar.h"

#include "engine/script/ScriptHook.h"
#include "engine/sprites/EmbeddedSprite.h"
#include "engine/sprites/Sprite.h"

#include <algorithm>
#include <cmath>

namespace engine::ui {

namespace {

/// White PNG pictures: the upper half of a disc, 12 x 6, and a line of 12 x 1.
constexpr const char* HALF_CIRCLE_IMAGE =
    "iVBORw0KGgoAAAANSUhEUgAAAAwAAAAGCAQAAABd57cKAAAAQklEQVR42m2MsQ3AMAzDNCVH9Mb0TY/JL13aiZG3FDC1GJRgIadx"
    "E7xO+GrpUl9MTqaNcv3XyaKLQcWQv1aE+Mri2QwTf8fAwed/AAAAAElFTkSuQmCC";
constexpr const char* BODY_IMAGE =
    "iVBORw0KGgoAAAANSUhEUgAAAAwAAAABCAQAAABA4oeyAAAADElEQVR42mP4jwMAACr8F+mGA+mEAAAAAElFTkSuQmCC";

constexpr Color3B DEFAULT_COLOR(52, 65, 87);
/// Each point of overscroll shortens the bar as this many points of content would.
constexpr float OVERSCROLL_WEIGHT = 20;

/// The bar along its axis.
struct Span {
    float start;
    float length;
};

// For a view of 200, content of 400, offset 100 and margin 20, the length is 160 * 200 / 400 = 80
// and the start (200 - 80 - 40) * 0.5 + 20 = 60. An overscroll of 10 makes the content weigh 600,
// and the length falls to about 53.
Span calculateSpan(float view, float content, float offset, float overscroll, float margin) {
    const float weighedContent = content + std::abs(overscroll) * OVERSCROLL_WEIGHT;
    const float length = weighedContent == 0 ? 0 : std::abs(view - 2 * margin) * view / weighedContent;
    // The overscroll widens the range too, so a bar pulled past the far end stays at the end of
    // its travel. Without a range the bar rests at its start.
    const float range = content - view + std::abs(overscroll);
    const float ratio = range == 0 ? 0 : std::clamp(offset / range, 0.0f, 1.0f);
    return {(view - length - 2 * margin) * ratio + margin, length};
}

} // namespace

ScrollViewBar::ScrollViewBar(ScrollView* view, ScrollView::Direction direction)
    : _view(view), _vertical(direction == ScrollView::Direction::VERTICAL) {
    ENGINE_ASSERT(view != nullptr, "Parent scroll view must not be null!");
    ENGINE_ASSERT(direction != ScrollView::Direction::BOTH, "Illegal scroll direction for scroll bar!");
    // Colour and opacity are set on the bar alone and reach its three parts by cascading.
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
}

ScrollViewBar* ScrollViewBar::create(ScrollView* view, ScrollView::Direction direction) {
    auto* bar = new ScrollViewBar(view, direction);
    return finishCreate(bar, bar->init());
}

bool ScrollViewBar::init() {
    if (!ProtectedNode::init())
        return false;
    _upperHalfCircle = utils::createSpriteFromBase64Cached(HALF_CIRCLE_IMAGE, "/__halfCircleImage");
    _lowerHalfCircle = Sprite::createWithTexture(_upperHalfCircle->getTexture());
    // Both half circles are anchored at their flat side, so the flipped one hangs below the body's
    // foot.
    _lowerHalfCircle->setScaleY(-1);
    _body = utils::createSpriteFromBase64Cached(BODY_IMAGE, "/__bodyImage");
    for (Sprite* part : {_upperHalfCircle, _lowerHalfCircle, _body}) {
        part->setAnchorPoint(Vec2::ANCHOR_MIDDLE_BOTTOM);
        addProtectedChild(part);
    }

    setColor(DEFAULT_COLOR);
    // Hidden until the first scroll; the stored shown opacity is left as it is.
    ProtectedNode::setOpacity(0);
    place(Vec2::ZERO);
    // The parts are built upright, so a horizontal bar is the same bar turned on its side.
    if (!_vertical)
        setRotation(90);
    return true;
}

void ScrollViewBar::onEnter() {
    // If a script takes the event, update is not scheduled here.
    if (isTakenByScript(this, _scriptType, NodeEvent::ENTER))
        return;
    ProtectedNode::onEnter();
    scheduleUpdate();
}

// Shape and place

void ScrollViewBar::setWidth(float width) {
    const float scale = width / _body->getContentSize().width;
    _body->setScaleX(scale);
    _upperHalfCircle->setScale(scale);
    // The negative scale keeps this half upside down. It also mirrors the picture sideways, which
    // does not show on a half disc.
    _lowerHalfCircle->setScale(-scale);
}

float ScrollViewBar::getWidth() const {
    return _body->getBoundingBox().size.width;
}

void ScrollViewBar::onScrolled(const Vec2& outOfBoundary) {
    if (_autoHideEnabled) {
        // Each scroll starts the fade time anew, so the bar stays visible while the content moves.
        _fadeTimeLeft = _autoHideTime;
        ProtectedNode::setOpacity(_shownOpacity);
    }
    place(outOfBoundary);
}

void ScrollViewBar::place(const Vec2& outOfBoundary) {
    const auto along = [this](const Vec2& vector) { return _vertical ? vector.y : vector.x; };
    const Size& viewSize = _view->getContentSize();
    // The container's position falls as the content scrolls on, so its negative is the offset: a
    // position of -100 means 100 points scrolled.
    const Span span =
        calculateSpan(along(viewSize), along(_view->getInnerContainerSize()),
                      -along(_view->getInnerContainerPosition()), along(outOfBoundary), along(_fromCorner));
    updateLength(span.length);
    setPosition(_vertical ? Vec2(viewSize.width - _fromCorner.x, span.start)
                          : Vec2(span.start, _fromCorner.y));
}

void ScrollViewBar::updateLength(float length) {
    _body->setScaleY(length / _body->getContentSize().height);
    // The upper half circle is moved and not scaled, so the round end keeps its shape at any
    // length.
    _upperHalfCircle->setPositionY(_body->getPositionY() + length);
}

// Fading

void ScrollViewBar::setAutoHideEnabled(bool enabled) {
    _autoHideEnabled = enabled;
    // The change shows at once: enabling hides the bar until the next scroll, disabling shows it
    // for good.
    ProtectedNode::setOpacity(enabled ? 0 : _shownOpacity);
}

void ScrollViewBar::onTouchBegan() {
    _touching = _autoHideEnabled;
}

void ScrollViewBar::onTouchEnded() {
    _touching = false;
    // A bar that is still showing gets its full time again after the touch; one that has already
    // faded stays hidden.
    if (_autoHideEnabled && _fadeTimeLeft > 0)
        _fadeTimeLeft = _autoHideTime;
}

void ScrollViewBar::update(float dt) {
    if (!_autoHideEnabled || _fadeTimeLeft <= 0 || _touching)
        return;
    _fadeTimeLeft = std::max(_fadeTimeLeft - dt, 0.0f);
    // With 0.1 of 0.2 seconds left, an opacity of 102 becomes 51. The time can exceed the limit if
    // the limit was lowered since the last scroll; the opacity then stays until the time has run
    // down to it.
    if (_fadeTimeLeft == 0)
        ProtectedNode::setOpacity(0);
    else if (_fadeTimeLeft <= _autoHideTime)
        ProtectedNode::setOpacity(static_cast<std::uint8_t>(_shownOpacity * _fadeTimeLeft / _autoHideTime));
}

} // namespace engine::ui
