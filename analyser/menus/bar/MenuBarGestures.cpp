/*
 * Turns touches on the handle and the run button into slides, nudges and run commands.
 * beginGesture accepts a touch and notes its start time, the moves drag the bar or the replay bar
 * along, and endGesture has the finished touch classified to decide where things come to rest. In
 * the power application the run button is not dragged but timed for a long press. The compact
 * layout's shared demo button has a timer of its own, which swaps the button's meaning.
 */
#include "analyser/menus/bar/MenuBar.h"

#include "analyser/menus/bar/Gesture.h"
#include "analyser/popovers/SwallowTouches.h"
#include "analyser/state/AppState.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/events/Touch.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/layout/Layout.h"
#include "engine/window/Device.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float LONG_PRESS_SECONDS = 1;
// Starting and stopping a timer must name the same selector, so each is kept in one constant.
const auto RUN_TIMER = static_cast<TimerSelector>(&MenuBar::runPauseButtonPressTimeout);
const auto DEMO_TIMER = static_cast<TimerSelector>(&MenuBar::demoSettingButtonPressTimeout);

} // namespace

// Refuses a touch while the bar itself is still sliding, so that finger and animation do not both
// move it. The start time is shared by the handle and the run button.
bool MenuBar::beginGesture(const Node* button, const Touch* touch, const char* outsideMessage) {
    if (getNumberOfRunningActions() > 0)
        return false;
    if (!isTouchInside(button, touch)) {
        log("%s", outsideMessage);
        return false;
    }
    _touchBeganTimestamp = AppState::getTimestamp();
    return true;
}

Gesture MenuBar::endGesture(const Touch* touch) const {
    return classifyGesture(touch->getStartLocation(), touch->getLocation(),
                           AppState::getTimestamp() - _touchBeganTimestamp, Device::getDPI());
}

// The handle

bool MenuBar::flyInOutButtonTouchBegan(Touch* touch, Event*) {
    return beginGesture(_flyInOutButton, touch, "Touch Outside bounds.");
}

void MenuBar::flyInOutButtonTouchMoved(Touch* touch, Event*) {
    // The limits keep the bar between its two resting places, and with them getPercentShown
    // between 0 and 100.
    setPositionX(clampf(getPositionX() + touch->getDelta().x, getShownX(), getHiddenX()));
}

void MenuBar::flyInOutButtonTouchEnded(Touch* touch, Event*) {
    // Decides taps and drops; a flick goes by its direction alone. With the shown place at 0 and a
    // window 800 wide, a bar at 400 still counts as left.
    const bool inLeftHalf = getPositionX() <= getShownX() + _director->getVisibleSize().width / 2;
    switch (endGesture(touch)) {
    case Gesture::TAP:
        return inLeftHalf ? animateBounceFromLeft() : animateBounceFromRight();
    case Gesture::FLICK_LEFT:
        return show(true);
    case Gesture::FLICK_RIGHT:
        return hide(true);
    case Gesture::DROP:
        return inLeftHalf ? show(true) : hide(true);
    }
}

void MenuBar::flyInOutButtonTouchCancelled(Touch* touch, Event*) {
    const Vec2 location = touch->getLocation();
    const Vec2 previous = touch->getPreviousLocation();
    const Vec2 start = touch->getStartLocation();
    const Vec2 delta = touch->getDelta();
    log("Loc: (%f,%f) Prev: (%f, %f) Start: (%f %f) Delta: (%f, %f)", location.x, location.y, previous.x,
        previous.y, start.x, start.y, delta.x, delta.y);
    log("Touch Cancelled");
}

// The run button

bool MenuBar::runPauseButtonTouchBegan(Touch* touch, Event*) {
    if (!beginGesture(_runPauseButton, touch, "Pause Button Touch Outside bounds."))
        return false;
    // The long press exists only in the power application. In the other one a timer left from an
    // earlier press is stopped, so that it cannot fire during a drag.
    if (isSpectrumApplication())
        stopRunPauseButtonPressedTimer();
    else
        startRunPauseButtonPressedTimer();
    _runPauseButton->setHighlighted(true);
    return true;
}

void MenuBar::runPauseButtonTouchMoved(Touch* touch, Event*) {
    if (isSpectrumApplication())
        dragPlayBar(touch->getDelta().x);
    _runPauseButton->setHighlighted(isTouchInside(_runPauseButton, touch));
}

void MenuBar::runPauseButtonTouchEnded(Touch* touch, Event*) {
    // Comes first, so that a short press cannot turn into a long one after the finger is gone. If
    // the timer has already fired, its flag stays set for runPausePressed.
    stopRunPauseButtonPressedTimer();
    if (isSpectrumApplication())
        releasePlayBar(endGesture(touch));
    else
        runPausePressed();
    _runPauseButton->setHighlighted(false);
    AppState::sharedInstance()->analyticsState.uiActionCount++;
}

void MenuBar::runPauseButtonTouchCancelled(Touch*, Event*) {
    stopRunPauseButtonPressedTimer();
    _runPauseButton->setHighlighted(false);
}

// The run button's place sets both opacities, so the left group fades out as the replay bar fades
// in. This needs inX to be less than outX, for std::clamp and for the division. With inX 40, outX
// 440 and x 140, out is 0.25, which gives the left group 63 and the replay bar 191.
void MenuBar::dragPlayBar(float distance) {
    const float inX = getRunButtonX(1);
    const float outX = getRunButtonX(0);
    const float x = std::clamp(_middleLayout->getPositionX() + distance, inX, outX);
    placePlayBar(x);

    const float out = (x - inX) / (outX - inX);
    _leftLayout->setOpacity(static_cast<std::uint8_t>(255 * out));
    _playBarHolder->setOpacity(static_cast<std::uint8_t>(255 * (1 - out)));
}

void MenuBar::releasePlayBar(Gesture gesture) {
    // Compares the run button's group with the midpoint between leftX and the right group. With
    // the right group at 600, a tap measures from a handle 40 wide and gets 320, while a drop
    // measures from 0 and gets 300.
    const auto isLeftOfMiddleFrom = [this](float leftX) {
        return _middleLayout->getPositionX() <= (leftX + _rightLayout->getPositionX()) / 2;
    };
    switch (gesture) {
    case Gesture::TAP:
        return bouncePlayBar(isLeftOfMiddleFrom(getFlyInOutButtonWidth()));
    case Gesture::FLICK_LEFT:
        return showPlayBar(true);
    case Gesture::FLICK_RIGHT:
        return hidePlayBar(true);
    case Gesture::DROP:
        return slidePlayBar(isLeftOfMiddleFrom(0), true);
    }
}

void MenuBar::startRunPauseButtonPressedTimer() {
    // Cleared at the start of a press and not at its end, because the release still has to read
    // it.
    _runPauseLongPressFired = false;
    // No repeats and no extra delay: it fires once, a second after the press began.
    schedule(RUN_TIMER, LONG_PRESS_SECONDS, 0, 0);
}

void MenuBar::stopRunPauseButtonPressedTimer() {
    unschedule(RUN_TIMER);
}

// The one button that the compact layout has for demo and settings

void MenuBar::demoSettingButtonPress(Ref*, ui::Widget::TouchEventType event) {
    using Event = ui::Widget::TouchEventType;
    // In the expanded layout demo and settings have release actions of their own. A move neither
    // stops nor restarts the timer.
    if (_isExpandedLayout || event == Event::MOVED)
        return;
    if (event == Event::BEGAN)
        return startDemoSettingsButtonPressedTimer();
    // Reached by a release and by a cancelled touch, but only the release opens a menu. After a
    // long press the flag has already been flipped, so demoPressed acts on the new choice.
    stopDemoSettingsButtonPressedTimer();
    if (event == Event::ENDED)
        demoPressed();
}

void MenuBar::startDemoSettingsButtonPressedTimer() {
    schedule(DEMO_TIMER, LONG_PRESS_SECONDS, 0, 0);
}

void MenuBar::stopDemoSettingsButtonPressedTimer() {
    unschedule(DEMO_TIMER);
}

// Each long press flips the choice again, and updateMenuBar brings the button's look in step while
// the finger is still down.
void MenuBar::demoSettingButtonPressTimeout(float) {
    _showSettingsInDemoButton = !_showSettingsInDemoButton;
    updateMenuBar();
}
