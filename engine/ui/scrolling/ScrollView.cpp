/*
 * Sets up the inner container that holds the children, keeps its size and place in step with the
 * view, measures how far it is out of bounds, and reports what happens. Moves made here go through
 * setInnerContainerPosition, which does not clamp: it sets the position and then sends the events.
 * Both kinds of listener are reached through dispatchEvent. As a listener may let go of the view,
 * methods that still need it afterwards hold it with Held.
 */
#include "engine/ui/scrolling/ScrollView.h"

#include "engine/base/CallIfSet.h"
#include "engine/base/Held.h"
#include "engine/base/Log.h"
#include "engine/base/ObjectFactory.h"
#include "engine/script/ScriptHook.h"

#include <algorithm>

namespace engine::ui {

namespace {

const ObjectFactory::TInfo registration("ScrollView", &ScrollView::createInstance);

constexpr int CONTAINER_Z_ORDER = 1;
constexpr int CONTAINER_TAG = 1;

// Each axis is taken by itself: 300 x 900 with a minimum of 400 x 600 gives 400 x 900.
Size atLeast(const Size& size, const Size& minimum) {
    return {std::max(size.width, minimum.width), std::max(size.height, minimum.height)};
}

} // namespace

ScrollView* ScrollView::create() {
    auto* view = new ScrollView;
    return finishCreate(view, view->init());
}

Ref* ScrollView::createInstance() {
    return create();
}

bool ScrollView::init() {
    if (!Layout::init())
        return false;
    setTouchEnabled(true);
    setPropagateTouchEvents(false);
    setClippingEnabled(true);
    if (_scrollBarEnabled)
        initScrollBar();
    return true;
}

void ScrollView::initRenderer() {
    Layout::initRenderer();
    _innerContainer = createInnerContainer();
    // Children hang on the container and not on the view, so it has to pass the view's colour and
    // opacity on to them.
    _innerContainer->setCascadeColorEnabled(true);
    _innerContainer->setCascadeOpacityEnabled(true);
    addProtectedChild(_innerContainer, CONTAINER_Z_ORDER, CONTAINER_TAG);
}

std::string ScrollView::getDescription() const {
    return "ScrollView";
}

void ScrollView::onEnter() {
    // If a script takes the event, the base class is not told and no update is scheduled.
    if (isTakenByScript(this, _scriptType, NodeEvent::ENTER))
        return;
    Layout::onEnter();
    scheduleUpdate();
}

void ScrollView::onExit() {
    if (isTakenByScript(this, _scriptType, NodeEvent::EXIT))
        return;
    Layout::onExit();
    // A drag or an animated scroll must not carry on when the view enters a scene again.
    stopOverallScroll();
}

void ScrollView::setDirection(Direction direction) {
    _direction = direction;
    if (_scrollBarEnabled) {
        removeScrollBar();
        initScrollBar();
    }
}

// Children

void ScrollView::addChild(Node* child, int localZOrder, int tag) {
    _innerContainer->addChild(child, localZOrder, tag);
}

void ScrollView::addChild(Node* child, int localZOrder, const std::string& name) {
    _innerContainer->addChild(child, localZOrder, name);
}

void ScrollView::removeChild(Node* child, bool cleanup) {
    _innerContainer->removeChild(child, cleanup);
}

void ScrollView::removeAllChildrenWithCleanup(bool cleanup) {
    _innerContainer->removeAllChildrenWithCleanup(cleanup);
}

Node* ScrollView::getChildByName(const std::string& name) const {
    return _innerContainer->getChildByName(name);
}

Widget* ScrollView::answerFocusQuestion(FocusDirection direction, Widget* current) {
    // The layout type is that of the container, so in a row or column the container does the
    // search. Otherwise the call names Widget's own version, which bypasses overrides.
    if (getLayoutType() == Type::VERTICAL || getLayoutType() == Type::HORIZONTAL)
        return _innerContainer->findNextFocusedWidget(direction, current);
    return Widget::findNextFocusedWidget(direction, current);
}

// The container

void ScrollView::onSizeChanged() {
    const Held<ScrollView> self(this);
    Layout::onSizeChanged();
    _innerContainer->setContentSize(atLeast(getInnerContainerSize(), _contentSize));
    // This brings the upper left corner back into view, whatever was scrolled before. A container
    // 500 high in a view 200 high goes to y = -300, so that, anchored at its lower left corner,
    // its top edge lies at 200.
    setInnerContainerPosition({0, _contentSize.height - getInnerContainerSize().height});
    updateScrollBar(getHowMuchOutOfBoundary());
}

void ScrollView::setInnerContainerSize(const Size& size) {
    const Held<ScrollView> self(this);
    if (size.width < _contentSize.width)
        log("Inner width <= scrollview width, it will be force sized!");
    if (size.height < _contentSize.height)
        log("Inner height <= scrollview height, it will be force sized!");
    const Size newSize = atLeast(size, _contentSize);
    _innerContainer->setContentSize(newSize);

    const Vec2& anchor = _innerContainer->getAnchorPoint();
    Vec2 position = getInnerContainerPosition();
    if (_innerContainer->getLeftBoundary() != 0)
        position.x = anchor.x * newSize.width;
    // The position is that of the anchor point, so the part of the container above it is taken off
    // the view's height. With heights of 200 and 500 and an anchor of 0.5, y becomes 200 - 250 =
    // -50, and the top edge lies at 200.
    if (_innerContainer->getTopBoundary() != _contentSize.height)
        position.y = _contentSize.height - (1 - anchor.y) * newSize.height;
    setInnerContainerPosition(position);
    updateScrollBar(Vec2::ZERO);
}

void ScrollView::setInnerContainerPosition(const Vec2& position) {
    if (position == getInnerContainerPosition())
        return;
    const Held<ScrollView> self(this);
    _innerContainer->setPosition(position);
    if (_bounceEnabled) {
        using enum MoveDirection;
        // The bounds are measured anew for each edge, as a listener may have moved the container
        // meanwhile. Past a corner, two edges report.
        for (MoveDirection edge : {TOP, BOTTOM, LEFT, RIGHT})
            if (isOutOfBoundary(edge))
                processScrollEvent(edge, true);
    }
    dispatchEvent(EventType::CONTAINER_MOVED);
}

void ScrollView::moveInnerContainer(const Vec2& delta, bool canStartBounceBack) {
    setInnerContainerPosition(getInnerContainerPosition() + flattenVectorByDirection(delta));
    updateScrollBar(getHowMuchOutOfBoundary());
    if (canStartBounceBack)
        startBounceBackIfNeeded();
}

// Only VERTICAL and HORIZONTAL drop a component: (3, 4) becomes (0, 4) when vertical.
Vec2 ScrollView::flattenVectorByDirection(const Vec2& vector) const {
    return {_direction == Direction::VERTICAL ? 0 : vector.x,
            _direction == Direction::HORIZONTAL ? 0 : vector.y};
}

// Bounds

ScrollRoom ScrollView::getRoom() const {
    return {_innerContainer->getBoundingBox(), getBoundaries()};
}

Vec2 ScrollView::getHowMuchOutOfBoundary(const Vec2& addition) {
    return getRoom().getCorrection(addition);
}

bool ScrollView::isOutOfBoundary(MoveDirection edge) {
    // The sign is that of the way back. If the container's top edge is at 150 in a view 200 high,
    // the correction is y = 50, which means out at the top; a left edge at 20 gives x = -20, out
    // at the left.
    const Vec2 amount = getHowMuchOutOfBoundary();
    switch (edge) {
    case MoveDirection::TOP:
        return amount.y > 0;
    case MoveDirection::BOTTOM:
        return amount.y < 0;
    case MoveDirection::LEFT:
        return amount.x < 0;
    case MoveDirection::RIGHT:
        break;
    }
    return amount.x > 0;
}

bool ScrollView::isOutOfBoundary() {
    // Comparing with zero is enough, because ScrollRoom already counts tiny gaps as none.
    return !getHowMuchOutOfBoundary().isZero();
}

// Events

void ScrollView::processScrollEvent(MoveDirection edge, bool bounce) {
    // Both runs of events stand in the order of the edges.
    const EventType first = bounce ? EventType::BOUNCING_AT_TOP : EventType::SCROLLED_TO_TOP;
    // LEFT is 2, so a bounce there gives 5 + 2 = 7, BOUNCING_AT_LEFT. Reordering either enum
    // breaks this.
    dispatchEvent(static_cast<EventType>(static_cast<int>(first) + static_cast<int>(edge)));
}

void ScrollView::dispatchEvent(EventType event) {
    // The first listener may release the view, which the second call still needs.
    const Held<ScrollView> self(this);
    callIfSet(_eventCallback, this, event);
    sendGenericEvent(static_cast<int>(event));
}

// Cloning

Widget* ScrollView::createCloneInstance() {
    return create();
}

void ScrollView::copySpecialProperties(Widget* model) {
    const auto* view = dynamic_cast<ScrollView*>(model);
    if (!view)
        return;
    Layout::copySpecialProperties(model);
    // The direction comes before copyScrollBars, since setting it replaces the bars.
    setDirection(view->_direction);
    setInnerContainerPosition(view->getInnerContainerPosition());
    setInnerContainerSize(view->getInnerContainerSize());
    // A drag or animated scroll in progress is copied too, so the clone carries on with it.
    _pressed = view->_pressed;
    _touchSamples = view->_touchSamples;
    _scrolling = view->_scrolling;
    _autoScroll = view->_autoScroll;
    setInertiaScrollEnabled(view->_inertiaScrollEnabled);
    setBounceEnabled(view->_bounceEnabled);
    // The listener is copied after the container has been placed, so it does not hear of those
    // moves.
    _eventCallback = view->_eventCallback;
    _genericEventCallback = view->_genericEventCallback;
    copyScrollBars(*view);
}

} // namespace engine::ui
