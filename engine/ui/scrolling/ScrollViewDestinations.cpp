/*
 * Turns percentages into positions of the inner container, and back again. The scroll methods
 * animate the way there through scrollTo, the jump methods go there in one step through jumpTo,
 * and both get the position from findDestination. A target holds a percentage for each axis, or
 * nothing for an axis that keeps its place. Corners need a view that scrolls in both directions.
 */
#include "engine/base/Held.h"
#include "engine/base/Log.h"
#include "engine/ui/scrolling/ScrollView.h"

namespace engine::ui {

namespace {

// In percent, from the left or from the top.
constexpr float START = 0;
constexpr float END = 100;
// An empty axis makes findDestination return the container's present coordinate for it.
constexpr std::nullopt_t STAY = std::nullopt;

} // namespace

// With content 1000 high in a view of 200 the range is 800. As y counts upwards, the top (0
// percent) is at -800, 25 percent at -600 and the bottom at 0. On the x axis, which is not turned
// round, 25 percent of the same range is -200.
Vec2 ScrollView::findDestination(const Target& target) const {
    const Size range = getInnerContainerSize() - _contentSize;
    const Vec2& position = getInnerContainerPosition();
    return {target.x ? -range.width * (*target.x / END) : position.x,
            target.y ? -range.height * ((END - *target.y) / END) : position.y};
}

// The reverse of findDestination: a position of -600 in a range of 800 gives (1 - 0.75) * 100 =
// 25. Content as large as the view has no range to divide by and counts as being at the start.
float ScrollView::getScrolledPercentVertical() const {
    const float range = getInnerContainerSize().height - _contentSize.height;
    return range == 0 ? START : (1 + getInnerContainerPosition().y / range) * END;
}

float ScrollView::getScrolledPercentHorizontal() const {
    const float range = getInnerContainerSize().width - _contentSize.width;
    return range == 0 ? START : -getInnerContainerPosition().x / range * END;
}

Vec2 ScrollView::getScrolledPercentBothDirection() const {
    return {getScrolledPercentHorizontal(), getScrolledPercentVertical()};
}

// The corner methods ask this first, and do nothing but log when it fails.
bool ScrollView::checkCornerIsReachable() const {
    if (_direction != Direction::BOTH)
        log("Scroll direction is not both!");
    return _direction == Direction::BOTH;
}

void ScrollView::scrollTo(const Target& target, float seconds, bool attenuated) {
    // The way is measured from where the container is now, and startAutoScroll drops the part that
    // the view's direction does not allow.
    startAutoScrollToDestination(findDestination(target), seconds, attenuated);
}

void ScrollView::jumpTo(const Target& target) {
    const Held<ScrollView> self(this);
    prepareJump();
    // Worked out after prepareJump, so that it rests on the sizes and position which that call
    // leaves behind.
    jumpToDestination(findDestination(target));
}

void ScrollView::jumpToDestination(const Vec2& destination) {
    // A scroll left running would pull the container back onto its own path in the next frame. It
    // ends here without AUTO_SCROLL_ENDED.
    _autoScroll.running = false;
    moveInnerContainer(destination - getInnerContainerPosition(), true);
}

void ScrollView::scrollToBottom(float seconds, bool attenuated) {
    scrollTo({STAY, END}, seconds, attenuated);
}

void ScrollView::scrollToTop(float seconds, bool attenuated) {
    scrollTo({STAY, START}, seconds, attenuated);
}

void ScrollView::scrollToLeft(float seconds, bool attenuated) {
    scrollTo({START, STAY}, seconds, attenuated);
}

void ScrollView::scrollToRight(float seconds, bool attenuated) {
    scrollTo({END, STAY}, seconds, attenuated);
}

void ScrollView::scrollToTopLeft(float seconds, bool attenuated) {
    if (checkCornerIsReachable())
        scrollTo({START, START}, seconds, attenuated);
}

void ScrollView::scrollToTopRight(float seconds, bool attenuated) {
    if (checkCornerIsReachable())
        scrollTo({END, START}, seconds, attenuated);
}

void ScrollView::scrollToBottomLeft(float seconds, bool attenuated) {
    if (checkCornerIsReachable())
        scrollTo({START, END}, seconds, attenuated);
}

void ScrollView::scrollToBottomRight(float seconds, bool attenuated) {
    if (checkCornerIsReachable())
        scrollTo({END, END}, seconds, attenuated);
}

void ScrollView::scrollToPercentVertical(float percent, float seconds, bool attenuated) {
    scrollTo({STAY, percent}, seconds, attenuated);
}

void ScrollView::scrollToPercentHorizontal(float percent, float seconds, bool attenuated) {
    scrollTo({percent, STAY}, seconds, attenuated);
}

void ScrollView::scrollToPercentBothDirection(const Vec2& percent, float seconds, bool attenuated) {
    // In contrast to the corners, a view with another direction ignores the call without a log.
    if (_direction == Direction::BOTH)
        scrollTo({percent.x, percent.y}, seconds, attenuated);
}

void ScrollView::jumpToBottom() {
    jumpTo({STAY, END});
}

void ScrollView::jumpToTop() {
    jumpTo({STAY, START});
}

void ScrollView::jumpToLeft() {
    jumpTo({START, STAY});
}

void ScrollView::jumpToRight() {
    jumpTo({END, STAY});
}

void ScrollView::jumpToTopLeft() {
    if (checkCornerIsReachable())
        jumpTo({START, START});
}

void ScrollView::jumpToTopRight() {
    if (checkCornerIsReachable())
        jumpTo({END, START});
}

void ScrollView::jumpToBottomLeft() {
    if (checkCornerIsReachable())
        jumpTo({START, END});
}

void ScrollView::jumpToBottomRight() {
    if (checkCornerIsReachable())
        jumpTo({END, END});
}

void ScrollView::jumpToPercentVertical(float percent) {
    jumpTo({STAY, percent});
}

void ScrollView::jumpToPercentHorizontal(float percent) {
    // The percentage is not clamped here: 150 in a range of 800 aims at -1200, beyond the right
    // edge.
    jumpTo({percent, STAY});
}

void ScrollView::jumpToPercentBothDirection(const Vec2& percent) {
    if (_direction == Direction::BOTH)
        jumpTo({percent.x, percent.y});
}

} // namespace engine::ui
