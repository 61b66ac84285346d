/*
 * Turns touches into scrolling. A touch arrives through the view's own handlers or, when it began
 * on a child, through interceptTouchEvent; _childTouchId keeps the first way from handling a touch
 * that came by the second. Both lead to the same press, move and release logic, where _pressed
 * guards moves and releases, and _scrolling pairs the began and ended events. A move shifts the
 * container and is sampled; on release the view bounces back if it is out of bounds, or else flies
 * on at the sampled speed.
 */
#include "engine/base/Held.h"
#include "engine/events/Touch.h"
#include "engine/ui/Helper.h"
#include "engine/ui/scrolling/ScrollView.h"
#include "engine/ui/scrolling/ScrollViewBar.h"

#include <utility>

namespace engine::ui {

namespace {

constexpr float OVERSCROLL_SPEED = 0.5f;

} // namespace

// Touches on the view itself

bool ScrollView::onTouchBegan(Touch* touch, Event* event) {
    // Layout goes first, since _hit is read after its call.
    const bool claimed = Layout::onTouchBegan(touch, event);
    if (_hit && !isTouchOfChild(touch))
        handlePressLogic(touch);
    return claimed;
}

void ScrollView::onTouchMoved(Touch* touch, Event* event) {
    Layout::onTouchMoved(touch, event);
    if (!isTouchOfChild(touch))
        handleMoveLogic(touch);
}

void ScrollView::onTouchEnded(Touch* touch, Event* event) {
    Layout::onTouchEnded(touch, event);
    finishOwnTouch(touch);
}

void ScrollView::onTouchCancelled(Touch* touch, Event* event) {
    Layout::onTouchCancelled(touch, event);
    finishOwnTouch(touch);
}

void ScrollView::finishOwnTouch(Touch* touch) {
    if (!isTouchOfChild(touch))
        handleReleaseLogic(touch);
}

/// A touch that its child does not swallow comes to the view's own handlers too.
bool ScrollView::isTouchOfChild(const Touch* touch) const {
    return touch->getObjectId() == _childTouchId;
}

// Touches on children

void ScrollView::interceptTouchEvent(TouchEventType event, Widget* sender, Touch* touch) {
    // A view that takes no touches itself leaves the child's touch to the base class.
    if (!isTouchEnabled()) {
        Layout::interceptTouchEvent(event, sender, touch);
        return;
    }
    if (_direction == Direction::NONE)
        return;

    const Held<ScrollView> self(this);
    const Vec2 location = touch->getLocation();
    switch (event) {
    case TouchEventType::BEGAN:
        // Remembered before anything else, so that the view's own handlers skip this touch.
        _childTouchId = touch->getObjectId();
        _takenFromChild = false;
        _touchBeganPosition = location;
        handlePressLogic(touch);
        break;
    case TouchEventType::MOVED:
        _touchMovePosition = location;
        // Once taken, the touch stays taken, even if the finger returns to where it began. Only
        // movement along the view's direction counts, so a sideways move in a vertical view leaves
        // the touch with the child.
        _takenFromChild |=
            Helper::isDrag(flattenVectorByDirection(location - sender->getTouchBeganPosition()));
        if (_takenFromChild) {
            // The child no longer looks pressed once its touch has become a scroll.
            sender->setHighlighted(false);
            handleMoveLogic(touch);
        }
        break;
    case TouchEventType::ENDED:
    case TouchEventType::CANCELLED:
        _touchEndPosition = location;
        handleReleaseLogic(touch);
        break;
    }
}

// Press, drag and release

void ScrollView::handlePressLogic(Touch*) {
    _pressed = true;
    // The finger catches moving content. No AUTO_SCROLL_ENDED is sent here, unlike in
    // stopAutoScroll.
    _autoScroll.running = false;
    _touchSamples.restart();
    for (ScrollViewBar* bar : getScrollBars())
        bar->onTouchBegan();
}

void ScrollView::handleMoveLogic(Touch* touch) {
    // False after a release, and also after stopScroll, which thereby ends a drag while the finger
    // is still down.
    if (!_pressed)
        return;
    if (const std::optional<Vec2> delta = calculateTouchDelta(touch)) {
        scrollChildren(*delta);
        // The sample takes the finger's full move, not the step that scrollChildren may have
        // slowed or cut.
        _touchSamples.add(*delta);
    }
}

void ScrollView::handleReleaseLogic(Touch* touch) {
    if (!_pressed)
        return;
    if (const std::optional<Vec2> delta = calculateTouchDelta(touch))
        _touchSamples.add(*delta);
    _pressed = false;

    // Bouncing back goes before a fling, because both use the single _autoScroll state.
    if (!startBounceBackIfNeeded() && _inertiaScrollEnabled)
        if (const Vec2 velocity = calculateTouchMoveVelocity(); !velocity.isZero())
            startInertiaScroll(velocity);
    releaseScrollBars();
    if (_scrolling)
        processScrollingEndedEvent();
}

/// The last move in the view's own coordinates; none when it began or ended outside the view.
std::optional<Vec2> ScrollView::calculateTouchDelta(Touch* touch) const {
    Vec3 current;
    Vec3 previous;
    // Both points must hit the view, as their difference is taken in its own coordinates; without
    // a camera there is no way to convert them.
    if (!_hitCamera || !hitTest(touch->getLocation(), _hitCamera, &current) ||
        !hitTest(touch->getPreviousLocation(), _hitCamera, &previous))
        return std::nullopt;
    return Vec2(current.x - previous.x, current.y - previous.y);
}

void ScrollView::scrollChildren(const Vec2& delta) {
    Vec2 step = delta;
    if (_bounceEnabled) {
        const Vec2 outOfBoundary = getHowMuchOutOfBoundary();
        // Each axis is slowed by itself: 20 points of the finger move the content by 10 where it
        // is already out.
        step.x *= outOfBoundary.x == 0 ? 1 : OVERSCROLL_SPEED;
        step.y *= outOfBoundary.y == 0 ? 1 : OVERSCROLL_SPEED;
    } else {
        // The correction cuts the step at the edge: a move of 30 with 10 points left is corrected
        // by -20 and becomes 10.
        step += getHowMuchOutOfBoundary(delta);
    }

    // The edges that count here are the view's own, also in a list that may go beyond them.
    const ScrollRoom room(_innerContainer->getBoundingBox(), ScrollView::getBoundaries());
    // Decided before the move, because the room is measured from the old position. A step that
    // ends within the tolerance of an edge counts as reaching it, and a zero step reaches none.
    const std::pair<MoveDirection, bool> edgesReached[] = {
        {MoveDirection::BOTTOM, step.y > 0 && step.y >= room.toBottomEdge - ScrollRoom::TOLERANCE},
        {MoveDirection::TOP, step.y < 0 && step.y <= room.toTopEdge + ScrollRoom::TOLERANCE},
        {MoveDirection::LEFT, step.x > 0 && step.x >= room.toLeftEdge - ScrollRoom::TOLERANCE},
        {MoveDirection::RIGHT, step.x < 0 && step.x <= room.toRightEdge + ScrollRoom::TOLERANCE},
    };

    moveInnerContainer(step, false);
    if (!step.isZero())
        processScrollingEvent();
    // Edge events come after the move and after SCROLLING, so listeners find the container in its
    // new place.
    for (const auto& [edge, reached] : edgesReached)
        if (reached)
            processScrollEvent(edge, false);
}

void ScrollView::processScrollingEvent() {
    // The exchange sets the flag and returns its old value, so the began event goes out only with
    // the first step of a scroll.
    if (!std::exchange(_scrolling, true))
        dispatchEvent(EventType::SCROLLING_BEGAN);
    dispatchEvent(EventType::SCROLLING);
}

void ScrollView::processScrollingEndedEvent() {
    _scrolling = false;
    dispatchEvent(EventType::SCROLLING_ENDED);
}

void ScrollView::stopScroll() {
    if (!_scrolling)
        return;
    releaseScrollBars();
    _pressed = false;
    // Starts a bounce but no fling, as the scroll was stopped and not let go.
    startBounceBackIfNeeded();
    processScrollingEndedEvent();
}

} // namespace engine::ui
