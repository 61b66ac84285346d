/*
 * Turns touches and arrow keys into changes of the power view's settings. The first finger's place
 * decides the gesture, a second finger makes it a pinch, and the mode then holds until the last
 * finger has gone. Trigger level and delay are dragged as private copies that are stored when a
 * finger lifts, whereas ground positions and scale steps take effect at once. While data are held,
 * the settings they were taken under are noted as frozen values, next to preview values that
 * follow the gesture. Acquisition restarts at the end of a gesture that needs it, or directly
 * after a key's step.
 */
#include "analyser/views/power/PowerUIAndTouchLayer.h"

#include "analyser/Program.h"
#include "analyser/popovers/SwallowTouches.h"
#include "analyser/scene/ScalingPopoverLayer.h"
#include "analyser/state/AppState.h"
#include "analyser/views/plot/CursorsLayer.h"
#include "analyser/views/plot/LevelHandle.h"
#include "analyser/views/plot/Pinch.h"
#include "analyser/views/power/GroundLabel.h"
#include "analyser/views/power/PowerAxis.h"
#include "engine/events/Touch.h"

#include <algorithm>

using namespace engine;
using Misc = MiscellaneousSettingsAndInfo;

namespace {

void restartAcquisition(bool clearData) {
    program::restartStream({.fromSettings = true, .clearData = clearData});
}

void previewScales(AppState& state) {
    // Only the preview follows a step; the frozen indices keep the scales of the held data.
    state.misc.previewTimeScaleIndex = state.powerSettings.timeScaleIndex;
    state.misc.previewAmplitudeScaleIndex = state.powerSettings.amplitudeScaleIndex;
}

/// Notes the settings under which the held data were taken, unless that was done before.
void beginPreview(AppState& state) {
    Misc& misc = state.misc;
    // touchMoved calls this again and again. Without this return the frozen values would be
    // overwritten by those already changed in the gesture.
    if (misc.powerViewFrozen)
        return;
    misc.powerViewFrozen = true;
    misc.frozenTriggerDelay = misc.previewTriggerDelay = state.powerSettings.triggerDelay;
    misc.frozenTimeScaleIndex = state.powerSettings.timeScaleIndex;
    misc.frozenAmplitudeScaleIndex = state.powerSettings.amplitudeScaleIndex;
    previewScales(state);
}

/// Whether the fingers have come far enough for a step; the count then starts again.
bool takeStep(float& travelled) {
    if (travelled < Pinch::STEP)
        return false;
    // Travel beyond the step is dropped, not carried over: two and a half steps' worth in one move
    // still counts as one step.
    travelled = 0;
    return true;
}

/// A scale as the popover shows it; one that offers no choice is left out.
struct ScaleSteps {
    ScaleSteps(std::size_t steps, const char* name, float perDivision, const char* unit) {
        // With no scale or a single one, the count stays 0 and the text empty.
        if (steps < 2)
            return;
        count = static_cast<unsigned>(steps);
        text = name + AppState::getStringWithEngrUnitsFromFloatWithPrecision(perDivision, 0) + unit;
    }

    unsigned count = 0;
    std::string text;
};

void showScales(int previousTimeScale, int previousAmplitudeScale) {
    ScalingPopoverLayer* popover = findScalingPopover();
    if (!popover)
        return;
    AppState& state = *AppState::sharedInstance();
    const AccessoryInfo info = state.getAccessoryInfo();

    const ScaleSteps amplitude(info.powerAmplitudeScales.size(), "A: ", state.getPowerAmplitudePerDivision(),
                               "dB");
    popover->setIsVerticalScaleDiscrete(true);
    popover->setVerticalScaleCount(amplitude.count);
    popover->setVerticalScaleText(amplitude.text);
    popover->setSelectedVerticalScale(state.powerSettings.amplitudeScaleIndex);

    const ScaleSteps time(info.powerTimeScales.size(), "T: ", state.getPowerTimePerDivision(), "s");
    popover->setIsHorizonatalScaleDiscrete(true);
    popover->setHorizontalScaleCount(time.count);
    popover->setHorizontalScaleText(time.text);
    popover->setSelectedHorizontalScale(state.powerSettings.timeScaleIndex);

    // The previous selection is handed over only when the popover appears. In a pinch of several
    // steps it therefore remains the scale from before the first one.
    if (!popover->isVisible()) {
        popover->setPreviouslySelectedVerticalScale(previousAmplitudeScale);
        popover->setPreviouslySelectedHorizontalScale(previousTimeScale);
    }
    popover->show(true);
}

} // namespace

void PowerUIAndTouchLayer::setTouchMode(TouchMode mode) {
    _touchMode = mode;
    // The shared flag has to follow the mode, so the mode is changed through here and not by
    // assigning the member.
    AppState::sharedInstance()->misc.touchOwnedByView = mode != TouchMode::NONE;
}

bool PowerUIAndTouchLayer::shouldFreeze() const {
    // A third finger suspends the preview, as it suspends dragging and pinching in touchMoved.
    return AppState::sharedInstance()->misc.isDataHeld() && _touches.size() <= 2 &&
           _touchMode != TouchMode::NONE;
}

// Beginning

bool PowerUIAndTouchLayer::touchBegan(Touch* touch, Event*) {
    // A refused touch is not recorded, so its later events would be ignored as well.
    if (getNumberOfRunningActions() > 0 || !isTouchInside(this, touch))
        return false;
    AppState& state = *AppState::sharedInstance();
    _touches.pushBack(touch);
    // A third finger is recorded but leaves the mode alone.
    if (_touches.size() == 1) {
        setTouchMode(pickTouchMode(*touch));
        // The copies start from the stored values because touchEnded writes them back even if the
        // finger never moved.
        if (_touchMode == TouchMode::TRIGGER_LEVEL)
            _dragTriggerLevel = state.powerSettings.analogTriggerLevel;
        else if (_touchMode == TouchMode::TRIGGER_DELAY)
            _dragTriggerDelay = state.powerSettings.triggerDelay;
    } else if (_touches.size() == 2 && state.misc.isAccessoryConnected) {
        setTouchMode(TouchMode::PINCH);
        _pinchAccumulator = Vec2::ZERO;
    }

    if (shouldFreeze()) {
        beginPreview(state);
        if (!state.misc.isAccessoryConnected)
            state.misc.powerViewFrozen = false;
    }
    return true;
}

PowerUIAndTouchLayer::TouchMode PowerUIAndTouchLayer::pickTouchMode(const Touch& touch) {
    AppState& state = *AppState::sharedInstance();
    const Vec2 point = convertToNodeSpace(touch.getLocation());
    const bool isConnected = state.misc.isAccessoryConnected;
    // Called before the handle is tested, since it also selects: where a label lies under the
    // trigger handle, its channel becomes selected although the level is what will be dragged.
    const bool isOnGroundLabel = pickGroundLabel(point);
    if (isConnected && hasTriggerLevel() && _triggerLevel->isHandleAt(point))
        return TouchMode::TRIGGER_LEVEL;
    if (isOnGroundLabel)
        return TouchMode::CHANNEL;
    // The delay can be dragged from any remaining place in the plot, except near a cursor, where
    // the mode stays NONE.
    if (isConnected && (state.misc.isDataHeld() || !state.isRollingMode()) && !isNearCursor(touch))
        return TouchMode::TRIGGER_DELAY;
    return TouchMode::NONE;
}

/// Selects the channel of the label at the point.
bool PowerUIAndTouchLayer::pickGroundLabel(const Vec2& point) {
    Shared<std::int32_t>& selected = AppState::sharedInstance()->powerSettings.selectedChannelIndex;
    const auto isHit = [&](int channel) {
        // findChannel comes first to keep an index outside 0 and 1 away from the array.
        return findChannel(channel) && _groundLabels[channel]->getBoundingBox().containsPoint(point);
    };
    // The selected label is drawn on top, so it wins where labels overlap, and it counts even if
    // its channel is inactive.
    if (isHit(selected))
        return true;
    // Downwards, because of two unselected labels the one with the higher index is drawn above.
    for (int channel = getTotalChannels() - 1; channel >= 0; --channel) {
        if (getIsActiveFromChannelIndex(channel) && isHit(channel)) {
            selected = channel;
            return true;
        }
    }
    return false;
}

bool PowerUIAndTouchLayer::isNearCursor(const Touch& touch) const {
    // The cursors are in a sibling layer, so the touch is converted into that layer's own
    // coordinates.
    return std::ranges::any_of(_parent->getChildren(), [&touch](Node* sibling) {
        auto* cursors = dynamic_cast<CursorsLayer*>(sibling);
        return cursors && cursors->isNearbyCursor(cursors->convertToNodeSpace(touch.getLocation()));
    });
}

// Moving

void PowerUIAndTouchLayer::touchMoved(Touch* touch, Event*) {
    if (!_touches.contains(touch))
        return;
    // When one finger of a pinch has lifted, the mode is still PINCH, for which drag does nothing.
    // The finger left behind cannot move a marker by accident.
    if (_touches.size() == 1)
        drag(convertToNodeSpace(touch->getLocation()) - convertToNodeSpace(touch->getPreviousLocation()));
    else if (_touches.size() == 2 && _touchMode == TouchMode::PINCH)
        pinch();

    // Tested at each move, since data may become held in the middle of a gesture.
    if (!shouldFreeze())
        return;
    AppState& state = *AppState::sharedInstance();
    beginPreview(state);
    if (_touchMode == TouchMode::TRIGGER_DELAY)
        state.misc.previewTriggerDelay = _dragTriggerDelay;
    else if (_touchMode == TouchMode::PINCH)
        previewScales(state);
}

void PowerUIAndTouchLayer::drag(const Vec2& delta) {
    AppState& state = *AppState::sharedInstance();
    const LevelAxis axis = getPowerAxis(state.getAccessoryInfo(), _contentSize);
    if (!axis.isUsable())
        return;
    if (_touchMode == TouchMode::CHANNEL) {
        moveChannel(state.powerSettings.selectedChannelIndex, delta.y);
    } else if (_touchMode == TouchMode::TRIGGER_LEVEL) {
        // With 5 points to a dB, a move of 10 points upwards adds 2 dB.
        _dragTriggerLevel += delta.y / axis.getPointsPerDb();
    } else if (_touchMode == TouchMode::TRIGGER_DELAY) {
        const float span = getTimeSpan();
        // Moving right lowers the delay: 40 points in a plot 400 wide that spans 20 ms take off 2
        // ms. It stops at minus half a span, here -10 ms, and has no upper limit.
        _dragTriggerDelay = std::max(_dragTriggerDelay - delta.x * span / _contentSize.width, -span / 2);
    }
}

void PowerUIAndTouchLayer::moveChannel(int channel, float distance) {
    // Half a label stays inside at the top: in a plot 200 high with labels 20 high, positions run
    // from 0 to 190. In a plot lower than half a label the outer max makes it 0.
    const float highest = _contentSize.height - _groundLabels[0]->getContentSize().height / 2;
    setPositionForIndex(channel,
                        std::max(std::min(getPositionFromChannelIndex(channel) + distance, highest), 0.0f));
}

void PowerUIAndTouchLayer::pinch() {
    const auto [travel, spreads] = Pinch(*_touches.at(0), *_touches.at(1));
    _pinchAccumulator += travel;

    AppState& state = *AppState::sharedInstance();
    // Read before the steps, for the popover to show where the pinch started.
    const int timeScale = state.powerSettings.timeScaleIndex;
    const int amplitudeScale = state.powerSettings.amplitudeScaleIndex;
    bool hasStepped = false;
    // Each direction has its own count, so one move can step both scales. Spreading increments and
    // closing decrements.
    if (takeStep(_pinchAccumulator.x))
        hasStepped |= spreads ? state.incrementPowerTimeScale() : state.decrementPowerTimeScale();
    if (takeStep(_pinchAccumulator.y))
        hasStepped |= spreads ? state.incrementPowerAmplitudeScale() : state.decrementPowerAmplitudeScale();
    if (hasStepped)
        showScales(timeScale, amplitudeScale);
}

void PowerUIAndTouchLayer::keyPressed(EventKeyboard::KeyCode key, Event*) {
    using enum EventKeyboard::KeyCode;
    AppState& state = *AppState::sharedInstance();
    // Keys wait until no finger is down, so they cannot step the scale in the middle of a pinch.
    if ((key != UP_ARROW && key != DOWN_ARROW) || !state.misc.isAccessoryConnected || !_touches.empty())
        return;
    // Has to precede the step, or the new scale would be noted as the one of the held data.
    if (state.misc.isDataHeld())
        beginPreview(state);
    const int timeScale = state.powerSettings.timeScaleIndex;
    if (!(key == UP_ARROW ? state.incrementPowerTimeScale() : state.decrementPowerTimeScale()))
        return;
    previewScales(state);
    showScales(timeScale, state.powerSettings.amplitudeScaleIndex);
    // No finger lifts after a key, so the timer has to end the popover.
    _popoverTimer.start();
    restartAcquisition(false);
}

// Ending

void PowerUIAndTouchLayer::touchEnded(Touch* touch, Event* event) {
    if (!_touches.contains(touch))
        return;
    AppState& state = *AppState::sharedInstance();
    // The level is the only change here that asks for the old data to be cleared.
    if (_touchMode == TouchMode::TRIGGER_LEVEL) {
        state.powerSettings.analogTriggerLevel = _dragTriggerLevel;
        state.misc.runMode.change(Misc::SINGLE_TAKEN, Misc::SINGLE_ARMED);
        restartAcquisition(true);
    } else if (_touchMode == TouchMode::TRIGGER_DELAY) {
        state.powerSettings.triggerDelay = _dragTriggerDelay;
        restartAcquisition(false);
    } else if (_touchMode == TouchMode::PINCH && _touches.size() == 1) {
        restartAcquisition(false);
    }
    // Comes last, as it forgets the touch and may reset the mode that was tested above.
    touchCancelled(touch, event);
}

void PowerUIAndTouchLayer::touchCancelled(Touch* touch, Event*) {
    // In a real cancellation nothing has been stored, so a dragged level or delay is dropped.
    // Ground positions and scale steps already made remain.
    _touches.eraseObject(touch);
    if (_touches.size() < 2)
        _popoverTimer.hideNow();
    if (_touches.empty())
        setTouchMode(TouchMode::NONE);
}
