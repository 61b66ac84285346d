/*
 * Finds the item nearest to a point of the view and moves the inner container so that the item
 * rests there. getViewPointInContainer turns a point of the view into container coordinates, and
 * calculateItemDestination gives the container position that brings an item to such a point.
 * Releases, flings and setMagneticType use these to snap, while getBoundaries sets limits that let
 * the end items reach the same place. The searches rely on the items standing in list order where
 * the last layout put them.
 */
#include "engine/base/Held.h"
#include "engine/ui/scrolling/ListView.h"

#include <algorithm>
#include <limits>

namespace engine::ui {

namespace {

using MagneticType = ListView::MagneticType;

Vec2 pointOf(const Size& size, const Vec2& anchor) {
    return {size.width * anchor.x, size.height * anchor.y};
}

Vec2 calculateItemPositionWithAnchor(const Widget* item, const Vec2& anchor) {
    return item->getBoundingBox().origin + pointOf(item->getContentSize(), anchor);
}

Vec2 getAnchorPointByMagneticType(MagneticType type) {
    switch (type) {
    case MagneticType::CENTER:
        return Vec2::ANCHOR_MIDDLE;
    case MagneticType::BOTH_ENDS:
        // This corner serves both directions: its x is the beginning of a row, its y that of a
        // column.
        return Vec2::ANCHOR_TOP_LEFT;
    case MagneticType::LEFT:
        return Vec2::ANCHOR_MIDDLE_LEFT;
    case MagneticType::RIGHT:
        return Vec2::ANCHOR_MIDDLE_RIGHT;
    case MagneticType::TOP:
        return Vec2::ANCHOR_MIDDLE_TOP;
    case MagneticType::BOTTOM:
        return Vec2::ANCHOR_MIDDLE_BOTTOM;
    case MagneticType::NONE:
        break;
    }
    return Vec2::ZERO;
}

// Picks the side from which items come in: a container moving right (delta.x > 0) uncovers earlier
// items at the left, one moving up (delta.y > 0) uncovers later items at the bottom.
MagneticType endForFling(ScrollView::Direction direction, const Vec2& delta) {
    if (direction == ScrollView::Direction::HORIZONTAL)
        return delta.x > 0 ? MagneticType::LEFT : MagneticType::RIGHT;
    if (direction == ScrollView::Direction::VERTICAL)
        return delta.y > 0 ? MagneticType::BOTTOM : MagneticType::TOP;
    return MagneticType::BOTH_ENDS;
}

} // namespace

// Finding items

Widget* ListView::getClosestItemToPosition(const Vec2& position, const Vec2& itemAnchor) const {
    // The line points the way the items run, right or down, and partition_point needs them in that
    // order. With item points at y 250, 150 and 50 and a position at y 110, the offsets along the
    // line are -140, -40 and 60, so firstBehind is the third item. Going back finds the second at
    // 40 and stops at the first, as 140 exceeds 40; going forward stops at 60. An empty list gives
    // null.
    const Vec2 line = getLayoutType() == Type::HORIZONTAL ? Vec2::UNIT_X : -Vec2::UNIT_Y;
    const auto offsetOf = [&](const Widget* item) {
        return calculateItemPositionWithAnchor(item, itemAnchor) - position;
    };
    const auto firstBehind = std::partition_point(
        _items.begin(), _items.end(), [&](const Widget* item) { return offsetOf(item).dot(line) < 0; });

    // Items differ across the line too, so the search goes on for as long as a nearer one is possible.
    Widget* closest = nullptr;
    float best = std::numeric_limits<float>::infinity();
    for (auto item = std::reverse_iterator(firstBehind); item != _items.crend(); ++item) {
        const Vec2 offset = offsetOf(*item);
        // The distance along the line is never more than the full distance, so no item farther on
        // can be nearer.
        if (-offset.dot(line) > best)
            break;
        // Of equally near items the earliest wins: <= lets it replace a later one here, while the
        // forward loop demands a smaller distance.
        if (offset.length() <= best) {
            closest = *item;
            best = offset.length();
        }
    }
    for (auto item = firstBehind; item != _items.end(); ++item) {
        const Vec2 offset = offsetOf(*item);
        if (offset.dot(line) > best)
            break;
        if (!closest || offset.length() < best) {
            closest = *item;
            best = offset.length();
        }
    }
    return closest;
}

Vec2 ListView::getViewPointInContainer(const Vec2& viewAnchor) const {
    // With a view 200 wide and the container at x = -300, the middle of the view is at 100 + 300 =
    // 400 in the container.
    return pointOf(_contentSize, viewAnchor) - getInnerContainerPosition();
}

Widget* ListView::getClosestItemToPositionInCurrentView(const Vec2& viewAnchor,
                                                        const Vec2& itemAnchor) const {
    return getClosestItemToPosition(getViewPointInContainer(viewAnchor), itemAnchor);
}

Widget* ListView::getCenterItemInCurrentView() const {
    return getClosestItemToPositionInCurrentView(Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE);
}

Widget* ListView::getEndItemInCurrentView(Direction direction, const Vec2& viewAnchor) const {
    return _direction == direction ? getClosestItemToPositionInCurrentView(viewAnchor, Vec2::ANCHOR_MIDDLE)
                                   : nullptr;
}

Widget* ListView::getLeftmostItemInCurrentView() const {
    return getEndItemInCurrentView(Direction::HORIZONTAL, Vec2::ANCHOR_MIDDLE_LEFT);
}

Widget* ListView::getRightmostItemInCurrentView() const {
    return getEndItemInCurrentView(Direction::HORIZONTAL, Vec2::ANCHOR_MIDDLE_RIGHT);
}

Widget* ListView::getTopmostItemInCurrentView() const {
    return getEndItemInCurrentView(Direction::VERTICAL, Vec2::ANCHOR_MIDDLE_TOP);
}

Widget* ListView::getBottommostItemInCurrentView() const {
    return getEndItemInCurrentView(Direction::VERTICAL, Vec2::ANCHOR_MIDDLE_BOTTOM);
}

// Going to items

Vec2 ListView::calculateItemDestination(const Vec2& viewAnchor, Widget* item, const Vec2& itemAnchor) const {
    // To centre an item that begins at x = 400 and is 200 wide in a view of 200, the container
    // goes to 100 - 500 = -400.
    return pointOf(_contentSize, viewAnchor) - calculateItemPositionWithAnchor(item, itemAnchor);
}

void ListView::jumpToItem(std::int64_t index, const Vec2& viewAnchor, const Vec2& itemAnchor) {
    const Held<Widget> item(getItem(index));
    if (!item)
        return;
    const Held<ListView> self(this);
    // The destination is read from the item's box, so a pending layout has to be done first.
    doLayout();
    Vec2 destination = calculateItemDestination(viewAnchor, item, itemAnchor);
    // getHowMuchOutOfBoundary is given a move from the present position, hence the difference; its
    // result brings the destination back within the limits.
    if (!isBounceEnabled())
        destination += getHowMuchOutOfBoundary(destination - getInnerContainerPosition());
    jumpToDestination(destination);
}

void ListView::scrollToItem(std::int64_t index, const Vec2& viewAnchor, const Vec2& itemAnchor) {
    scrollToItem(index, viewAnchor, itemAnchor, _scrollDuration);
}

void ListView::scrollToItem(std::int64_t index, const Vec2& viewAnchor, const Vec2& itemAnchor,
                            float seconds) {
    if (Widget* item = getItem(index))
        startAutoScrollToDestination(calculateItemDestination(viewAnchor, item, itemAnchor), seconds, true);
}

void ListView::setScrollDuration(float seconds) {
    if (seconds >= 0)
        _scrollDuration = seconds;
}

// Snapping

void ListView::setMagneticType(MagneticType type) {
    _magneticType = type;
    startMagneticScroll();
}

void ListView::handleReleaseLogic(Touch* touch) {
    ScrollView::handleReleaseLogic(touch);
    // If the release has set off a scroll, choosing its end is left to startAttenuatingAutoScroll.
    if (!isAutoScrolling())
        startMagneticScroll();
}

void ListView::startMagneticScroll() {
    if (_magneticType == MagneticType::NONE)
        return;
    const Vec2 anchor = getAnchorPointByMagneticType(_magneticType);
    // In an empty list the search gives null and getIndex -1, so scrollToItem does nothing.
    scrollToItem(getIndex(getClosestItemToPositionInCurrentView(anchor, anchor)), anchor, anchor);
}

void ListView::startAttenuatingAutoScroll(const Vec2& delta, const Vec2& initialVelocity) {
    Vec2 move = flattenVectorByDirection(delta);
    if (!_items.empty() && _magneticType != MagneticType::NONE && getHowMuchOutOfBoundary(move).isZero()) {
        const Vec2 anchor = getAnchorPointByMagneticType(
            _magneticType == MagneticType::BOTH_ENDS ? endForFling(_direction, move) : _magneticType);
        // Bends the fling so that it ends on an item. With LEFT, items 100 wide and the container
        // at x = -130, the magnet is at 130; a move of -90 would bring 220 there, the nearest item
        // begins at 200, and the move becomes 130 - 200 = -70.
        const Vec2 magnet = getViewPointInContainer(anchor);
        move =
            magnet - calculateItemPositionWithAnchor(getClosestItemToPosition(magnet - move, anchor), anchor);
    }
    ScrollView::startAttenuatingAutoScroll(move, initialVelocity);
}

Rect ListView::getBoundaries() const {
    if (!_magneticAllowedOutOfBoundary || _items.empty())
        return ScrollView::getBoundaries();

    // An item that is too large across the list must not hold it out of bounds there: it could never return.
    const auto spaceBeside = [this](const Widget* item) {
        Size space = _contentSize - item->getContentSize();
        // Along the line a negative space is kept, so an item of 400 in a view of 300 can still be
        // centred, beginning at -50.
        if (_direction == Direction::VERTICAL)
            space.width = std::max(space.width, 0.0f);
        else if (_direction == Direction::HORIZONTAL)
            space.height = std::max(space.height, 0.0f);
        return space;
    };
    // In a horizontal list with CENTER and a view of 300, a first item of 100 and a last of 200
    // give 100 before and 50 after. The rectangle runs from 100 to 250, and either item has its
    // middle at 150 when it touches its end.
    Size beforeFirst;
    Size afterLast;
    switch (_magneticType) {
    case MagneticType::CENTER:
        beforeFirst = spaceBeside(_items.front()) / 2;
        afterLast = spaceBeside(_items.back()) / 2;
        break;
    case MagneticType::LEFT:
    case MagneticType::TOP:
        afterLast = spaceBeside(_items.back());
        break;
    case MagneticType::RIGHT:
    case MagneticType::BOTTOM:
        beforeFirst = spaceBeside(_items.front());
        break;
    case MagneticType::NONE:
    case MagneticType::BOTH_ENDS:
        break;
    }
    // The origin is the lower left corner, and in a column the last item is the lowest, so its
    // space goes there.
    return {Vec2(beforeFirst.width, afterLast.height), _contentSize - beforeFirst - afterLast};
}

} // namespace engine::ui
