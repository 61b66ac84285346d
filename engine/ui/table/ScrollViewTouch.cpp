/*
 * Turns touches into scrolling and zooming: one finger drags the container, two pinch it, and a
 * finger lifted after a drag sets off a fling. The touches that onTouchBegan claims gather in
 * _touches, and their number decides whether onTouchMoved drags or zooms. The last step of a drag
 * stays in _scrollDistance, which deaccelerateScrolling applies frame by frame until it is small
 * or a limit is reached. Then relocateContainer brings the content back within its bounds.
 */
#include "engine/events/EventDispatcher.h"
#include "engine/events/Touch.h"
#include "engine/events/TouchHandlers.h"
#include "engine/ui/Helper.h"
#include "engine/ui/table/ScrollView.h"

#include <cmath>

namespace engine::extension {

namespace {

constexpr std::int64_t MAX_TOUCHES = 3;     // the third is claimed, and does nothing
constexpr float BOUNCE_BACK_FACTOR = 0.35f; // of a drag beyond the limits
constexpr float DECELERATION_RATE = 0.95f;  // in each frame
constexpr float DECELERATION_STOP_DISTANCE = 1;

} // namespace

void ScrollView::setTouchEnabled(bool enabled) {
    if (_touchListener)
        _eventDispatcher->removeEventListener(_touchListener);
    _touchListener = nullptr;
    forgetAllTouches(); // a new listener would not hear of their end
    if (!enabled)
        return;
    _touchListener = createTouchListenerFor(this);
    _eventDispatcher->addEventListenerWithSceneGraphPriority(_touchListener, this);
}

// The choice goes straight to the listener and is not kept here, so without one the call has no
// effect: enable touch first.
void ScrollView::setSwallowTouches(bool swallow) {
    if (_touchListener)
        _touchListener->setSwallowTouches(swallow);
}

bool ScrollView::hasVisibleParents() const {
    for (const Node* node = _parent; node; node = node->getParent())
        if (!node->isVisible())
            return false;
    return true;
}

bool ScrollView::scrollsHorizontally() const {
    return _direction == Direction::HORIZONTAL || _direction == Direction::BOTH;
}

bool ScrollView::scrollsVertically() const {
    return _direction == Direction::VERTICAL || _direction == Direction::BOTH;
}

bool ScrollView::onTouchBegan(Touch* touch, Event*) {
    // Once a drag is under way no further finger is claimed, so a drag can't turn into a pinch.
    if (!_visible || !hasVisibleParents() || _touches.size() >= MAX_TOUCHES || _touchMoved ||
        !getViewRect().containsPoint(touch->getLocation()))
        return false;
    if (!_touches.contains(touch))
        _touches.pushBack(touch);

    if (_touches.size() == 1) {
        _touchPoint = convertTouchToNodeSpace(touch);
        _touchLength = 0;
        _scrollDistance = Vec2::ZERO;
        _dragging = true;
    } else if (_touches.size() == 2) {
        _touchPoint =
            (convertTouchToNodeSpace(_touches.at(0)) + convertTouchToNodeSpace(_touches.at(1))) * 0.5f;
        _touchLength = pinchLength();
        _dragging = false;
    }
    return true;
}

void ScrollView::onTouchMoved(Touch* touch, Event*) {
    if (!_visible || !_touches.contains(touch))
        return;
    // After a pinch, the finger that stays down does nothing, as _dragging is false by then. The
    // pinch is measured in the container's space: fingers that spread from 100 to 150 at scale 1
    // give 1.5, at which they measure 100 again, so fingers at rest leave the scale alone.
    if (_touches.size() == 1 && _dragging)
        drag(convertTouchToNodeSpace(touch));
    else if (_touches.size() == 2 && !_dragging && _touchLength > 0)
        setZoomScale(getZoomScale() * pinchLength() / _touchLength);
}

void ScrollView::onTouchEnded(Touch* touch, Event*) {
    // The fling must be scheduled before forgetTouch, which clears _touchMoved with the last
    // finger.
    if (_touches.size() == 1 && _touches.contains(touch) && _touchMoved)
        schedule(static_cast<TimerSelector>(&ScrollView::deaccelerateScrolling));
    forgetTouch(touch);
}

void ScrollView::onTouchCancelled(Touch* touch, Event*) {
    forgetTouch(touch);
}

void ScrollView::onExit() {
    // A _touchMoved left standing would make onTouchBegan turn away each touch after the view's
    // return.
    forgetAllTouches();
    Layer::onExit();
}

void ScrollView::forgetTouch(Touch* touch) {
    _touches.eraseObject(touch);
    if (_touches.empty())
        forgetAllTouches();
}

void ScrollView::forgetAllTouches() {
    _touches.clear();
    _dragging = _touchMoved = false;
}

float ScrollView::pinchLength() const {
    return (_container->convertTouchToNodeSpace(_touches.at(0)) -
            _container->convertTouchToNodeSpace(_touches.at(1)))
        .length();
}

void ScrollView::drag(const Vec2& point) {
    Vec2 step = point - _touchPoint;
    if (_direction == Direction::VERTICAL)
        step.x = 0;
    else if (_direction == Direction::HORIZONTAL)
        step.y = 0;
    // The touch point stays put until the finger has gone far enough, so slow movements add up.
    // Movement across the scroll direction is already zeroed and can't start a drag.
    if (!_touchMoved) {
        if (!ui::Helper::isDrag(step))
            return;
        step = Vec2::ZERO; // the content doesn't jump to catch up with the finger
    }

    const Vec2 offset = getContentOffset();
    const Vec2 min = minContainerOffset();
    const Vec2 max = maxContainerOffset();
    // Beyond a limit, 10 units of finger move the content by 3.5. Where the content is smaller
    // than the view, min exceeds max, so each offset counts as beyond.
    if (offset.x < min.x || offset.x > max.x)
        step.x *= BOUNCE_BACK_FACTOR;
    if (offset.y < min.y || offset.y > max.y)
        step.y *= BOUNCE_BACK_FACTOR;

    _touchPoint = point;
    _touchMoved = true;
    _scrollDistance = step;
    setContentOffset(offset + step);
}

void ScrollView::deaccelerateScrolling(float) {
    const auto selector = static_cast<TimerSelector>(&ScrollView::deaccelerateScrolling);
    if (_dragging) {
        unschedule(selector);
        return;
    }
    // setContentOffset may reach a delegate that removes the view, and the lines after it still
    // use its members.
    const Held<ScrollView> held(this);
    const Vec2 offset = getContentOffset() + _scrollDistance;
    const Vec2 min = _bounceable ? _minInset : minContainerOffset();
    const Vec2 max = _bounceable ? _maxInset : maxContainerOffset();
    // A step of 20 falls below the stop distance in the 59th frame.
    _scrollDistance = _scrollDistance * DECELERATION_RATE;
    setContentOffset(offset);

    const bool slow =
        std::max(std::abs(_scrollDistance.x), std::abs(_scrollDistance.y)) <= DECELERATION_STOP_DISTANCE;
    const bool atLimit = (scrollsHorizontally() && (offset.x <= min.x || offset.x >= max.x)) ||
                         (scrollsVertically() && (offset.y <= min.y || offset.y >= max.y));
    if (slow || atLimit) {
        unschedule(selector);
        relocateContainer(true);
    }
}

void ScrollView::relocateContainer(bool animated) {
    // Where min exceeds max, the outer call below decides: with 200 and 0, x settles at 0 and y at
    // 200.
    const Vec2 offset = getContentOffset();
    const Vec2 min = minContainerOffset();
    const Vec2 max = maxContainerOffset();
    // Content that is smaller than the view settles at its top left.
    const Vec2 settled(scrollsHorizontally() ? std::min(std::max(offset.x, min.x), max.x) : offset.x,
                       scrollsVertically() ? std::max(std::min(offset.y, max.y), min.y) : offset.y);
    if (settled.x != offset.x || settled.y != offset.y)
        setContentOffset(settled, animated);
}

} // namespace engine::extension
