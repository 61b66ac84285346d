/*
 * Makes each page as large as the view, tracks the page at the view's centre and turns one page
 * per swipe. Layouts and moves of the inner container run updateCurrentPage, so a press can note
 * the page it starts from and the end of a scroll can show whether another was reached. That
 * comparison happens in onScrollEvent, which runs once addEventListener has installed it as the
 * scroll listener.
 */
#include "engine/ui/scrolling/PageView.h"

#include "engine/base/CallIfSet.h"
#include "engine/base/Held.h"
#include "engine/base/ObjectFactory.h"
#include "engine/scene/Snapshot.h"
#include "engine/ui/Helper.h"
#include "engine/ui/scrolling/PageViewIndicator.h"

#include <algorithm>
#include <typeinfo>

namespace engine::ui {

namespace {

const ObjectFactory::TInfo registration("PageView", &PageView::createInstance);

constexpr float SWIPE_POINTS_PER_SECOND = 500;

} // namespace

PageView* PageView::create() {
    auto* view = new PageView;
    return finishCreate(view, view->init());
}

Ref* PageView::createInstance() {
    return create();
}

bool PageView::init() {
    if (!ListView::init())
        return false;
    setDirection(Direction::HORIZONTAL);
    setMagneticType(MagneticType::CENTER);
    setScrollBarEnabled(false);
    return true;
}

std::string PageView::getDescription() const {
    return "PageView";
}

// Placing the pages

void PageView::setDirection(Direction direction) {
    ListView::setDirection(direction);
    // Either direction puts the indicator back to its default place, over an anchor set before.
    if (direction == Direction::HORIZONTAL)
        _indicatorAnchor = INDICATOR_BELOW;
    else if (direction == Direction::VERTICAL)
        _indicatorAnchor = INDICATOR_BESIDE;
    // Takes _direction instead of the argument because ListView::setDirection ignores values out
    // of range.
    if (_indicator)
        _indicator->setDirection(_direction);
    refreshIndicatorPosition();
}

void PageView::remedyLayoutParameter(Widget* page) {
    // The size has to be set before updateInnerContainerSize adds up the pages. A null page goes
    // on to the assertion in the base class.
    if (page)
        page->setContentSize(_contentSize);
    ListView::remedyLayoutParameter(page);
}

void PageView::onItemListChanged() {
    if (_indicator)
        _indicator->reset(_items.size());
}

void PageView::onSizeChanged() {
    const Held<PageView> self(this);
    ListView::onSizeChanged();
    refreshIndicatorPosition();
}

void PageView::doLayout() {
    if (!isLayoutPending())
        return;
    const Held<PageView> self(this);
    ListView::doLayout();
    updateCurrentPage();
}

void PageView::refreshPercentChildren() {
    // Classes derived from PageView keep the handling of ListView.
    if (typeid(*this) != typeid(PageView)) {
        ListView::refreshPercentChildren();
        return;
    }
    // The view sizes its pages itself; what they hold follows them.
    const Held<PageView> self(this);
    forceDoLayout();
    for (Node* page : Snapshot<Node>(_items))
        Helper::doLayout(page);
}

// The current page

void PageView::updateCurrentPage() {
    // With view and pages 300 wide and the container at x = -400, the view's centre is at 550;
    // page 1 has its centre at 450 and page 2 at 750, so the index is 1. Without pages it is -1.
    _currentPageIndex = getIndex(getCenterItemInCurrentView());
    if (_indicator)
        _indicator->indicate(_currentPageIndex);
}

std::int64_t PageView::getCurrentPageIndex() {
    if (isLayoutPending())
        updateCurrentPage();
    return _currentPageIndex;
}

void PageView::setCurrentPageIndex(std::int64_t index) {
    jumpToItem(index, Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE);
}

void PageView::scrollToItem(std::int64_t index, float seconds) {
    const Held<PageView> self(this);
    // The overload called below reads the page's place as it stands, so a pending layout comes
    // first.
    doLayout();
    scrollToItem(index, Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE,
                 seconds < 0 ? getScrollDuration() : seconds);
}

void PageView::moveInnerContainer(const Vec2& delta, bool canStartBounceBack) {
    ListView::moveInnerContainer(delta, canStartBounceBack);
    updateCurrentPage();
}

// Turning

void PageView::handlePressLogic(Touch* touch) {
    ListView::handlePressLogic(touch);
    // A press during a scroll that began on page 1 keeps 1 as the starting page, so coming to rest
    // on page 2 still counts as a turn.
    if (_pressedSinceTurning)
        return;
    updateCurrentPage();
    _previousPageIndex = _currentPageIndex;
    _pressedSinceTurning = true;
}

void PageView::handleReleaseLogic(Touch* touch) {
    // Skips ListView's version, which could start to snap before the swipe has been judged.
    ScrollView::handleReleaseLogic(touch);
    const Vec2 velocity = flattenVectorByDirection(calculateTouchMoveVelocity());
    if (!isSwipeToNeighbour(velocity)) {
        startMagneticScroll();
        return;
    }
    // Moving left or up leads to the next page. The clamp has a valid range because
    // isSwipeToNeighbour requires a current page; on the last page a swipe onward stays there.
    const int step = velocity.x < 0 || velocity.y > 0 ? 1 : -1;
    _currentPageIndex = std::clamp<std::int64_t>(_currentPageIndex + step, 0, _items.size() - 1);
    scrollToItem(_currentPageIndex);
}

/// Fast enough, and not on the way to the current page.
bool PageView::isSwipeToNeighbour(const Vec2& velocity) const {
    Widget* page = getItem(_currentPageIndex);
    if (!page || velocity.length() < SWIPE_POINTS_PER_SECOND)
        return false;
    // This is the move that would centre the current page. With pages 300 wide, a drag from page 1
    // to x = -500 makes page 2 current, and toPage.x is -600 + 500 = -100. A velocity of -800 has
    // the same sign, so the swipe ends on page 2 instead of going on to 3.
    const Vec2 toPage =
        flattenVectorByDirection(calculateItemDestination(Vec2::ANCHOR_MIDDLE, page, Vec2::ANCHOR_MIDDLE) -
                                 getInnerContainerPosition());
    return velocity.x * toPage.x <= 0 && velocity.y * toPage.y <= 0;
}

void PageView::addEventListener(const EventCallback& callback) {
    _turningCallback = callback;
    ScrollView::addEventListener(&PageView::onScrollEvent);
}

/// Bound to no view, so that a clone can take it over.
void PageView::onScrollEvent(Ref* sender, ScrollView::EventType event) {
    auto* view = static_cast<PageView*>(sender);
    if (event == ScrollView::EventType::AUTO_SCROLL_ENDED &&
        view->_previousPageIndex != view->_currentPageIndex)
        view->pageTurningEvent();
}

void PageView::pageTurningEvent() {
    callIfSet(_turningCallback, this, EventType::TURNING);
    sendGenericEvent(static_cast<int>(EventType::TURNING));
    // Lets the next press note a new starting page.
    _pressedSinceTurning = false;
}

// Cloning

Widget* PageView::createCloneInstance() {
    return create();
}

void PageView::copySpecialProperties(Widget* model) {
    const auto* view = dynamic_cast<PageView*>(model);
    if (!view)
        return;
    // Runs before the anchor is copied, since a setDirection call would reset it.
    ListView::copySpecialProperties(model);
    _turningCallback = view->_turningCallback;
    _currentPageIndex = view->_currentPageIndex;
    _previousPageIndex = view->_previousPageIndex;
    _autoScrollStopEpsilon = view->_autoScrollStopEpsilon;
    _indicatorAnchor = view->_indicatorAnchor;
    _pressedSinceTurning = view->_pressedSinceTurning;
}

} // namespace engine::ui
