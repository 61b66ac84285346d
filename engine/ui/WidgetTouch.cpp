/*
 * Turns the course of a touch into highlighting and callbacks, and offers each stage to the
 * enclosing widgets. onTouchBegan decides whether the touch is taken and stores the camera that
 * later moves are tested with. The handlers offer the event to the parent before they run the
 * widget's own callback. A release counts as a click only if the widget is still highlighted by
 * then; otherwise it is reported as cancelled.
 */
#include "engine/base/CallIfSet.h"
#include "engine/base/Held.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/Touch.h"
#include "engine/events/TouchHandlers.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Widget.h"
#include "engine/ui/layout/Layout.h"

namespace engine::ui {

void Widget::setTouchEnabled(bool enabled) {
    if (enabled == isTouchEnabled())
        return;
    if (!enabled) {
        loseTouch();
        return removeTouchListener();
    }

    replaceHeld(_touchListener, createTouchListenerFor(this));
    _eventDispatcher->addEventListenerWithSceneGraphPriority(_touchListener, this);
}

void Widget::removeTouchListener() {
    _eventDispatcher->removeEventListener(_touchListener);
    replaceHeld<EventListenerTouchOneByOne>(_touchListener, nullptr);
}

void Widget::setSwallowTouches(bool swallow) {
    // The setting lives in the listener alone. It is dropped while touch is disabled, and has to
    // be made again after touch has been turned off and on.
    if (_touchListener)
        _touchListener->setSwallowTouches(swallow);
}

bool Widget::isSwallowTouches() const {
    return _touchListener && _touchListener->isSwallowTouches();
}

// Hit tests

bool Widget::hitTest(const Vec2& point, const Camera* camera, Vec3* hitPoint) const {
    return isScreenPointInRect(point, camera, getWorldToNodeTransform(), {Vec2::ZERO, getContentSize()},
                               hitPoint);
}

bool Widget::isClippingParentContainsPoint(const Vec2& point) {
    const Camera* camera = Camera::getVisitingCamera() ? Camera::getVisitingCamera() : _hitCamera.get();
    // One clipping layout that misses the point is enough to refuse it, however far up it is. A
    // button scrolled halfway out of such a layout passes its own hit test on the hidden half but
    // fails here.
    for (const Node* node = getParent(); node; node = node->getParent())
        if (const auto* layout = dynamic_cast<const Layout*>(node);
            layout && layout->isClippingEnabled() && !layout->hitTest(point, camera, nullptr))
            return false;
    return true;
}

// The course of a touch

bool Widget::onTouchBegan(Touch* touch, Event*) {
    // Cleared before the checks, so that a refused touch does not leave the result of an earlier
    // one.
    _hit = false;
    if (!isVisible() || !isEnabled() || !isAncestorsEnabled() || !isAncestorsVisible(this))
        return false;
    _touchBeganPosition = touch->getLocation();
    Camera* camera = Camera::getVisitingCamera();
    if (!hitTest(_touchBeganPosition, camera, nullptr) || !isClippingParentContainsPoint(_touchBeganPosition))
        return false;

    _hitCamera = camera;
    _hit = true;
    _touch = touch;
    setHighlighted(true);
    offerToParent(TouchEventType::BEGAN, touch);
    sendTouchEvent(TouchEventType::BEGAN);
    return true;
}

void Widget::onTouchMoved(Touch* touch, Event*) {
    _touchMovePosition = touch->getLocation();
    // The highlight follows the finger: moving out clears it and moving back in restores it.
    setHighlighted(hitTest(_touchMovePosition, _hitCamera, nullptr));
    offerToParent(TouchEventType::MOVED, touch);
    sendTouchEvent(TouchEventType::MOVED);
}

void Widget::onTouchEnded(Touch* touch, Event*) {
    // Cleared before any callback runs. If one of them disables touch, loseTouch then finds
    // nothing to end, and the parent gets no CANCELLED on top of ENDED.
    _touch = nullptr;
    _touchEndPosition = touch->getLocation();
    offerToParent(TouchEventType::ENDED, touch);
    // Read before the next line erases it. The end position itself is not tested, so the outcome
    // rests on the last highlight.
    const bool wasHighlighted = _highlighted;
    setHighlighted(false);
    if (wasHighlighted)
        releaseUpEvent();
    else
        cancelUpEvent();
}

void Widget::onTouchCancelled(Touch* touch, Event*) {
    _touch = nullptr;
    offerToParent(TouchEventType::CANCELLED, touch);
    setHighlighted(false);
    cancelUpEvent();
}

/// The widget will not hear the end of its touch, so that it ends now.
void Widget::loseTouch() {
    const Held<Touch> touch(_touch.get());
    if (!touch)
        return;
    // The local holder keeps the touch for the parent after the member lets go. The widget's own
    // touch callback is not called here.
    _touch = nullptr;
    setHighlighted(false);
    offerToParent(TouchEventType::CANCELLED, touch);
}

// The enclosing widgets

void Widget::offerToParent(TouchEventType event, Touch* touch) {
    if (_propagateTouchEvents)
        propagateTouchEvent(event, this, touch);
}

void Widget::propagateTouchEvent(TouchEventType event, Widget* sender, Touch* touch) {
    const Held<Widget> parent(getWidgetParent());
    if (!parent)
        return;
    // Lent to the parent for this one call, so that its hit tests use the camera of the touch.
    parent->_hitCamera = _hitCamera.get();
    parent->interceptTouchEvent(event, sender, touch);
    parent->_hitCamera = nullptr;
}

// By default the event just climbs on, with the original sender. _propagateTouchEvents is read on
// the sending widget alone; the widgets above pass the event up whatever their own flag says.
void Widget::interceptTouchEvent(TouchEventType event, Widget* sender, Touch* touch) {
    propagateTouchEvent(event, sender, touch);
}

// Callbacks

void Widget::releaseUpEvent() {
    // Held across all three steps, because the click callback is still read after the focus and
    // touch callbacks have run.
    const Held<Widget> held(this);
    if (_focusEnabled)
        requestFocus();
    sendTouchEvent(TouchEventType::ENDED);
    callIfSet(_clickCallback, this);
}

void Widget::cancelUpEvent() {
    sendTouchEvent(TouchEventType::CANCELLED);
}

void Widget::sendTouchEvent(TouchEventType event) {
    const Held<Widget> held(this);
    callIfSet(_touchCallback, this, event);
}

void Widget::sendGenericEvent(int event) {
    const Held<Widget> held(this);
    callIfSet(_genericEventCallback, this, event);
}

} // namespace engine::ui
