/*
 * Moves the inner container over time without a finger: flings, bounces back and scrolls to a
 * destination. The starters here all end in startAutoScroll, which records the start, the way and
 * the total time in _autoScroll. While its running flag is set, update passes the frame time to
 * processAutoScrolling, which works out where the container should be by now and moves it there.
 * Beyond the bounds a scroll is braked, or cut off when bouncing is disabled.
 */
#include "engine/actions/TweenFunctions.h"
#include "engine/base/Held.h"
#include "engine/math/Tolerances.h"
#include "engine/ui/scrolling/ScrollView.h"

#include <algorithm>
#include <cmath>

namespace engine::ui {

namespace {

constexpr float BOUNCE_BACK_SECONDS = 1;
/// A fling goes as far as its first speed would in this time.
constexpr float INERTIA_SECONDS = 0.7f;
/// Out of bounds, a scroll covers this share of its way, in this share of its time.
constexpr float BRAKING_FACTOR = 0.05f;

// The time grows with the fourth root of the speed: 5 points a second last 1 second, 80 last 2 and
// 405 last 3.
float calculateAutoScrollTimeByInitialSpeed(float pointsPerSecond) {
    constexpr float SPEED_THAT_LASTS_A_SECOND = 5;
    return std::sqrt(std::sqrt(pointsPerSecond / SPEED_THAT_LASTS_A_SECOND));
}

} // namespace

void ScrollView::update(float dt) {
    if (_autoScroll.running)
        processAutoScrolling(dt);
}

float ScrollView::getAutoScrollStopEpsilon() const {
    return MATH_FLOAT_EPSILON;
}

// Starting and stopping

void ScrollView::startAutoScroll(const Vec2& delta, float seconds, bool attenuated) {
    // A fresh state drops the braking point that the scroll before may have left.
    _autoScroll = {};
    _autoScroll.running = true;
    _autoScroll.attenuated = attenuated;
    _autoScroll.start = getInnerContainerPosition();
    _autoScroll.delta = flattenVectorByDirection(delta);
    _autoScroll.totalTime = seconds;

    const Vec2 outNow = getHowMuchOutOfBoundary();
    const Vec2 outAfterwards = getHowMuchOutOfBoundary(_autoScroll.delta);
    // Remembered so that a scroll which begins outside is not taken for one that has just left the
    // bounds.
    _autoScroll.outOfBoundary = !outNow.isZero();
    // The product is positive only if an axis is out on the same side before and after the scroll,
    // as with 10 and 30. Such a scroll brakes from its start; one that ends inside gives 0 and
    // runs freely.
    if (outNow.x * outAfterwards.x > 0 || outNow.y * outAfterwards.y > 0)
        _autoScroll.brakingStart = _autoScroll.start;
}

void ScrollView::startAutoScrollToDestination(const Vec2& destination, float seconds, bool attenuated) {
    startAutoScroll(destination - getInnerContainerPosition(), seconds, attenuated);
}

bool ScrollView::startBounceBackIfNeeded() {
    if (!_bounceEnabled || !isOutOfBoundary())
        return false;
    // The amount out of bounds is also the way back. The result tells handleReleaseLogic not to
    // start a fling as well.
    startAutoScroll(getHowMuchOutOfBoundary(), BOUNCE_BACK_SECONDS, true);
    return true;
}

void ScrollView::startInertiaScroll(const Vec2& velocity) {
    startAttenuatingAutoScroll(velocity * INERTIA_SECONDS, velocity);
}

void ScrollView::startAttenuatingAutoScroll(const Vec2& delta, const Vec2& initialVelocity) {
    startAutoScroll(delta, calculateAutoScrollTimeByInitialSpeed(initialVelocity.length()), true);
}

void ScrollView::stopAutoScroll() {
    if (!_autoScroll.running)
        return;
    releaseScrollBars();
    // Cleared before the event, so that a scroll started by a listener is not wiped out.
    _autoScroll = {};
    dispatchEvent(EventType::AUTO_SCROLL_ENDED);
}

void ScrollView::stopOverallScroll() {
    const Held<ScrollView> self(this);
    stopScroll();
    stopAutoScroll();
}

// A frame

/// A scroll brakes from where it leaves the bounds; one that began outside may come back freely.
bool ScrollView::isNecessaryAutoScrollBrake() {
    if (_autoScroll.brakingStart)
        return true;
    // The flag still holds the state of the frame before, so braking begins on the step from
    // inside to outside.
    const bool wasOut = _autoScroll.outOfBoundary;
    _autoScroll.outOfBoundary = isOutOfBoundary();
    if (_autoScroll.outOfBoundary && !wasOut)
        _autoScroll.brakingStart = getInnerContainerPosition();
    return _autoScroll.brakingStart.has_value();
}

void ScrollView::processAutoScrolling(float dt) {
    const Held<ScrollView> self(this);
    AutoScroll& scroll = _autoScroll;
    const bool braking = isNecessaryAutoScrollBrake();
    // With a factor of 0.05, braking time runs 20 times as fast: a frame of 0.01 seconds counts as
    // 0.2.
    scroll.elapsedTime += braking ? dt / BRAKING_FACTOR : dt;

    // A scroll without a total time is finished in its first frame, and nothing is divided by
    // zero.
    float progress = scroll.totalTime > 0 ? std::min(scroll.elapsedTime / scroll.totalTime, 1.0f) : 1;
    if (scroll.attenuated)
        progress = tweenfunc::quintEaseOut(progress);
    bool ended = std::abs(progress - 1) <= getAutoScrollStopEpsilon();
    Vec2 position = scroll.start + scroll.delta * (ended ? 1 : progress);

    // Without bouncing, the first position out of bounds is put back on the edge and ends the
    // scroll there.
    if (!_bounceEnabled) {
        const Vec2 correction = getHowMuchOutOfBoundary(position - getInnerContainerPosition());
        if (!correction.fuzzyEquals(Vec2::ZERO, ScrollRoom::TOLERANCE)) {
            position += correction;
            ended = true;
        }
    } else if (braking) {
        // Only the part beyond the braking point is shortened: 100 points past it become 5.
        position = *scroll.brakingStart + (position - *scroll.brakingStart) * BRAKING_FACTOR;
    }

    // The event goes out before the last move. The position is already fixed by then, so a scroll
    // that a listener starts does not change it.
    if (ended) {
        scroll.running = false;
        dispatchEvent(EventType::AUTO_SCROLL_ENDED);
    }
    moveInnerContainer(position - getInnerContainerPosition(), ended);
}

} // namespace engine::ui
