/*
 * Lets the user drag the two thresholds of the waterfall and change its time range by pinch or
 * arrow key. Touches are collected in a list, whose length decides between drag and pinch, and a
 * gesture lasts until the list is empty. Both ways of changing the range meet in stepTimeRange,
 * which also updates the popover and has the data processed again. The threshold handles are laid
 * out in visit, and touches are tested against that layout.
 */
#include "analyser/views/waterfall/WaterfallThresholdAndTouchLayer.h"

#include "analyser/Program.h"
#include "analyser/scene/ScalingPopoverLayer.h"
#include "analyser/views/plot/Pinch.h"
#include "analyser/views/plot/TouchListening.h"
#include "engine/events/EventListenerKeyboard.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

namespace {

constexpr float DETAIL_FADE_TIME = 1; // seconds

/// As a bar that is full at the shortest range.
void showTimeRange(ScalingPopoverLayer& popover, unsigned seconds) {
    constexpr unsigned FULL = 100;
    const double longest = AppState::getDisplayTimeScaleLargest();
    // With limits of 10 and 110 seconds, a range of 60 fills half of the bar, or 50 of its 100
    // steps.
    const double filled = (longest - seconds) / (longest - AppState::getDisplayTimeScaleSmallest());
    popover.setIsHorizonatalScaleDiscrete(false);
    popover.setIsVerticalScaleDiscrete(false);
    popover.setHorizontalScaleCount(0);
    popover.setVerticalScaleCount(FULL);
    popover.setSelectedVerticalScale(static_cast<unsigned>(std::lround(filled * FULL)));
    popover.setHorizontalScaleText("");
    popover.setVerticalScaleText(AppState::getLocalizedString("SCALING_DURATION_TITLE") + " " +
                                 AppState::getTimeDurationString(seconds));
    popover.show(true);
}

} // namespace

WaterfallThresholdAndTouchLayer* WaterfallThresholdAndTouchLayer::create() {
    auto* layer = new WaterfallThresholdAndTouchLayer;
    return finishCreate(layer, layer->init());
}

bool WaterfallThresholdAndTouchLayer::init() {
    _scale = ThresholdScale::create();
    if (!Layer::init() || !_scale)
        return false;
    addChild(_scale);

    listenToTouches(*this);
    auto* keys = EventListenerKeyboard::create();
    keys->onKeyPressed = std::bind_front(&WaterfallThresholdAndTouchLayer::keyPressed, this);
    keys->onKeyReleased = std::bind_front(&WaterfallThresholdAndTouchLayer::keyReleased, this);
    _director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(keys, this);
    return true;
}

void WaterfallThresholdAndTouchLayer::onEnter() {
    Layer::onEnter();
    scheduleUpdate();
}

void WaterfallThresholdAndTouchLayer::onExit() {
    Layer::onExit();
    unscheduleUpdate();
    // A new layout can come in the middle of a gesture, whose end this layer then does not hear.
    if (_gesture == Gesture::PINCH || _popoverTimer.isRunning())
        _popoverTimer.hideNow();
    _touches.clear();
    // Without this the shared flag for an owned touch would stay set after the layer has gone.
    endGesture();
}

// Drawing

Rect WaterfallThresholdAndTouchLayer::getClipRect() const {
    // As long as no visible rectangle has been set, the one of the base class applies.
    return _visibleRect.equals(Rect::ZERO) ? ClippedLayer::getClipRect() : _visibleRect;
}

LevelAxis WaterfallThresholdAndTouchLayer::getAxis() const {
    const float height = getClipRect().size.height;
    const auto band = getSelectedBand();
    if (!band)
        return {0, 1, height};
    const AccessoryInfo info = AppState::sharedInstance()->getAccessoryInfo();
    return {info.bandMinLevel[*band], info.bandMaxLevel[*band], height};
}

void WaterfallThresholdAndTouchLayer::update(float dt) {
    Layer::update(dt);
    // The details are opaque during a drag and fade evenly after it: 0.25 seconds later the
    // opacity is 0.75.
    _detailAlpha = isDragging() ? 1 : std::max(_detailAlpha - dt / DETAIL_FADE_TIME, 0.0f);
    _popoverTimer.update(dt);
}

void WaterfallThresholdAndTouchLayer::visit(Renderer* renderer, const Mat4& parentTransform,
                                            std::uint32_t parentFlags) {
    const Rect rect = getClipRect();
    // Placed anew in each visit, before the children are drawn, so that changed settings or a
    // changed rectangle show in the same frame.
    _scale->setPosition(rect.origin);
    _scale->setContentSize(rect.size);
    _scale->show(WaterfallPalette::of(AppState::sharedInstance()->spectrumSettings), getAxis(), _detailAlpha);
    ClippedLayer::visit(renderer, parentTransform, parentFlags);
}

// Touches

bool WaterfallThresholdAndTouchLayer::touchBegan(Touch* touch, Event*) {
    const Vec2 point = convertToNodeSpace(touch->getLocation());
    if (getNumberOfRunningActions() > 0 || !Rect(Vec2::ZERO, getContentSize()).containsPoint(point))
        return false;
    _touches.pushBack(touch);
    // A second touch turns a drag into a pinch. A third one starts nothing, and moves have no
    // effect on the pinch until two touches are left.
    if (_touches.size() == 2) {
        _pinchTravel = 0;
        // The scale does not sit at the layer's origin, so the point is moved into its
        // coordinates. Counting the touches keeps a later finger on a handle from starting a drag.
        beginGesture(Gesture::PINCH);
    } else if (const auto handle = _scale->findHandle(point - _scale->getPosition());
               handle && _touches.size() == 1) {
        beginGesture(handle == ThresholdScale::HIGH ? Gesture::DRAG_HIGH : Gesture::DRAG_LOW);
    }
    return true;
}

void WaterfallThresholdAndTouchLayer::touchMoved(Touch* touch, Event*) {
    if (!_touches.contains(touch))
        return;
    if (_touches.size() == 2)
        pinch(*_touches.at(0), *_touches.at(1));
    else if (isDragging())
        drag(touch->getDelta().y);
}

void WaterfallThresholdAndTouchLayer::touchEnded(Touch* touch, Event* event) {
    touchCancelled(touch, event);
    // Counted after the touch has been removed: the popover goes as soon as one finger of a pinch
    // of two is lifted, but stays if two of three remain.
    if (_touches.size() < 2)
        _popoverTimer.hideNow();
}

void WaterfallThresholdAndTouchLayer::touchCancelled(Touch* touch, Event*) {
    _touches.eraseObject(touch, false);
    // A pinch that has lost one finger is still the gesture, so the finger left over does not
    // start to drag a threshold.
    if (_touches.empty())
        endGesture();
}

void WaterfallThresholdAndTouchLayer::beginGesture(Gesture gesture) {
    _gesture = gesture;
    AppState::sharedInstance()->misc.touchOwnedByView = true;
}

void WaterfallThresholdAndTouchLayer::endGesture() {
    // The flag is shared with others, so it is reset only if a gesture of this layer had set it.
    // Calls without a gesture change nothing.
    if (std::exchange(_gesture, Gesture::NONE) != Gesture::NONE)
        AppState::sharedInstance()->misc.touchOwnedByView = false;
}

void WaterfallThresholdAndTouchLayer::drag(float points) {
    const LevelAxis axis = getAxis();
    if (!axis.isUsable())
        return;
    AppState& state = *AppState::sharedInstance();
    Shared<float>& low = state.spectrumSettings.waterfallThresholdLow;
    Shared<float>& high = state.spectrumSettings.waterfallThresholdHigh;
    // The dragged threshold pushes the other one ahead.
    if (_gesture == Gesture::DRAG_HIGH) {
        // Points become decibels by the scale of the axis: at 4 points per dB, 20 points are 5 dB.
        // If the high threshold goes from -60 to -85 and the low one is at -80, the low one
        // follows to -85.
        high = high + points / axis.getPointsPerDb();
        low = std::min<float>(low, high);
    } else {
        low = low + points / axis.getPointsPerDb();
        high = std::max<float>(low, high);
    }
    const AppState::DataLock lock({AppState::SPECTRUM_DATA});
    // The levels in the rows stay valid. The new thresholds make another look, for which only the
    // cells are coloured again.
    state.requestWaterfallRedraw();
}

// The time range

void WaterfallThresholdAndTouchLayer::pinch(const Touch& first, const Touch& second) {
    const Pinch move(first, second);
    _pinchTravel += move.travel.y;
    // Travel adds up over many small moves until it is enough for a step. One move makes one step
    // at most, and what goes beyond it is dropped, as the step sets the travel back to 0.
    if (_pinchTravel >= Pinch::STEP)
        stepTimeRange(move.spreads ? Step::SHORTER : Step::LONGER);
}

void WaterfallThresholdAndTouchLayer::keyPressed(EventKeyboard::KeyCode key, Event* event) {
    using KeyCode = EventKeyboard::KeyCode;
    if (event->getType() != Event::Type::KEYBOARD || (key != KeyCode::UP_ARROW && key != KeyCode::DOWN_ARROW))
        return;
    stepTimeRange(key == KeyCode::UP_ARROW ? Step::SHORTER : Step::LONGER);
    _popoverTimer.start();
}

void WaterfallThresholdAndTouchLayer::stepTimeRange(Step step) {
    Shared<std::int64_t>& range = AppState::sharedInstance()->misc.displayTimeRange;
    // Whole seconds, rounded down, are what the scale is stepped in: 90500 ms counts as 90
    // seconds.
    const auto oldSeconds = static_cast<unsigned>(range / 1000);
    const unsigned seconds = step == Step::SHORTER ? AppState::getDisplayTimeScaleNextSmallest(oldSeconds)
                                                   : AppState::getDisplayTimeScaleNextLargest(oldSeconds);
    range = std::int64_t{seconds} * 1000;
    _pinchTravel = 0;
    if (ScalingPopoverLayer* popover = findScalingPopover())
        showTimeRange(*popover, seconds);
    // This comes last, when the new range is already in place for the processing to read.
    program::reloadDataProcessing();
}
