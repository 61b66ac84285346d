/*
 * Builds the overlay of markers, ground labels and measurements, and keeps it in step with
 * AppState. init creates the children once; from then on visit copies the current settings into
 * them just before they are drawn, so nothing else has to tell the layer about a change. update
 * only advances the opacities and the popover's timer, by the time that has passed. The static
 * channel functions reach the live and the reference channel through findChannel, and positions
 * written there are shared state, not the layer's own.
 */
#include "analyser/views/power/PowerUIAndTouchLayer.h"

#include "analyser/state/AppState.h"
#include "analyser/views/plot/LevelHandle.h"
#include "analyser/views/plot/TouchListening.h"
#include "analyser/views/power/GroundLabel.h"
#include "analyser/views/power/MeasurementPanel.h"
#include "analyser/views/power/MeasurementTexts.h"
#include "analyser/views/power/PowerAxis.h"
#include "analyser/views/power/TriggerDelayMarker.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/Touch.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float LEVEL_FADE_SECONDS = 1;
constexpr float DELAY_FADE_SECONDS = 0.5f;
const Color3B DELAY_COLOR(0, 255, 255);

/// The value hangs below its line as long as it has room there.
float getBoxBottom(float lineY, float boxHeight, float plotHeight) {
    // With a box 20 high in a plot 200 high, a line at 10 puts the box's bottom at 0, a line at
    // 100 puts it at 80, and a line at 195, above 190, puts it at 180, flush with the top.
    if (lineY < boxHeight)
        return 0;
    return lineY > plotHeight - boxHeight / 2 ? plotHeight - boxHeight : lineY - boxHeight;
}

} // namespace

PowerUIAndTouchLayer* PowerUIAndTouchLayer::create() {
    auto* layer = new PowerUIAndTouchLayer;
    return finishCreate(layer, layer->init());
}

bool PowerUIAndTouchLayer::init() {
    if (!ClippedLayer::init())
        return false;
    // The loop variable is a reference to the pointer, so the assignment fills the array itself.
    for (GroundLabel*& label : _groundLabels)
        label = createGroundLabelSprite();
    _triggerDelay = TriggerDelayMarker::create();
    _draggedLevel = LevelHandle::create();
    _triggerLevel = LevelHandle::create();
    _measurements = MeasurementPanel::create();
    // One null check serves all six creations. Children added before a missing one stay added, but
    // init then reports failure.
    for (Node* child : std::initializer_list<Node*>{_groundLabels[0], _groundLabels[1], _triggerDelay,
                                                    _draggedLevel, _triggerLevel, _measurements}) {
        if (!child)
            return false;
        addChild(child);
    }

    listenToTouches(*this);
    auto* keys = EventListenerKeyboard::create();
    keys->onKeyPressed = std::bind_front(&PowerUIAndTouchLayer::keyPressed, this);
    _eventDispatcher->addEventListenerWithSceneGraphPriority(keys, this);
    return true;
}

void PowerUIAndTouchLayer::onEnter() {
    ClippedLayer::onEnter();
    // The fades and the popover's timer advance only between onEnter and onExit.
    scheduleUpdate();
}

void PowerUIAndTouchLayer::onExit() {
    // A gesture that a new layout interrupts never ends by itself.
    if (_touchMode != TouchMode::NONE || _popoverTimer.isRunning()) {
        // setTouchMode also clears misc.touchOwnedByView, which would otherwise stay set after the
        // gesture is gone. Without a gesture or a running timer the flag is left as it is.
        _popoverTimer.hideNow();
        setTouchMode(TouchMode::NONE);
    }
    // If one of these touches still moves or ends later, the handlers no longer find it here and
    // ignore it.
    _touches.clear();
    unscheduleUpdate();
    ClippedLayer::onExit();
}

void PowerUIAndTouchLayer::update(float dt) {
    ClippedLayer::update(dt);
    _popoverTimer.update(dt);

    const bool dragsDelay = _touchMode == TouchMode::TRIGGER_DELAY;
    const float delayStep = dt / DELAY_FADE_SECONDS;
    // Full while the level is dragged, then down to 0 within LEVEL_FADE_SECONDS: a quarter of a
    // second after release it stands at 0.75.
    _levelDragFade =
        _touchMode == TouchMode::TRIGGER_LEVEL ? 1 : std::max(_levelDragFade - dt / LEVEL_FADE_SECONDS, 0.0f);
    _positionDragFade = dragsDelay ? 1 : std::max(_positionDragFade - delayStep, 0.0f);
    // Unlike the marker, the label also fades in. A drag of 0.2 s brings it to 0.4, and from there
    // it goes back down in another 0.2 s.
    _delayLabelFade = std::clamp(_delayLabelFade + (dragsDelay ? delayStep : -delayStep), 0.0f, 1.0f);
}

void PowerUIAndTouchLayer::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    // Without a usable axis no level can be turned into a height, so neither the layer nor its
    // children are drawn.
    if (!_visible || !getPowerAxis(AppState::sharedInstance()->getAccessoryInfo(), _contentSize).isUsable())
        return;
    // The children are brought up to date before the base class draws them, so a changed setting
    // shows in the same frame.
    showTriggers();
    showMeasurements();
    showGroundLabels();
    ClippedLayer::visit(renderer, parentTransform, parentFlags);
}

// Channels

PowerChannel* PowerUIAndTouchLayer::findChannel(int index) {
    AppState& state = *AppState::sharedInstance();
    // Null for an index other than 0 and 1. The accessors below turn that into an inactive
    // channel, position 0, black, or a write that does nothing.
    return index == 0 ? &state.powerChannel : index == 1 ? &state.referenceChannel : nullptr;
}

bool PowerUIAndTouchLayer::getIsActiveFromChannelIndex(int index) {
    const PowerChannel* channel = findChannel(index);
    return channel && channel->active;
}

float PowerUIAndTouchLayer::getPositionFromChannelIndex(int index) {
    const PowerChannel* channel = findChannel(index);
    return channel ? channel->position : 0;
}

void PowerUIAndTouchLayer::setPositionForIndex(int index, float position) {
    if (PowerChannel* channel = findChannel(index))
        channel->position = position;
}

Color3B PowerUIAndTouchLayer::getColorFromIndex(int index) {
    const PowerChannel* channel = findChannel(index);
    return channel ? channel->color : Color3B::BLACK;
}

std::string PowerUIAndTouchLayer::getTextFromIndex(int index) {
    return AppState::getLocalizedString(index == 0 ? "POWER_UI_GROUND_LABEL_RF"
                                                   : "POWER_UI_GROUND_LABEL_REF");
}

GroundLabel* PowerUIAndTouchLayer::createGroundLabelSprite() {
    return GroundLabel::create();
}

void PowerUIAndTouchLayer::showGroundLabels() {
    for (int channel = 0; channel < getTotalChannels(); ++channel) {
        const bool isSelected = channel == AppState::sharedInstance()->powerSettings.selectedChannelIndex;
        // A distance of 0 only applies the limits again. The result is stored in the channel, so a
        // position lowered here stays lowered when the plot grows again.
        moveChannel(channel, 0); // into a plot that has become lower, or nothing could bring the trace back
        // findChannel cannot return null here, since the loop runs over the indices 0 and 1 only.
        _groundLabels[channel]->show(getTextFromIndex(channel), *findChannel(channel), isSelected);
        // The selected label gets 3 and the other one its own index, 0 or 1, so the selected one
        // lies on top where they overlap. pickGroundLabel tests the labels in the matching order.
        _groundLabels[channel]->setLocalZOrder(isSelected ? getTotalChannels() + 1 : channel);
    }
}

// Triggers

bool PowerUIAndTouchLayer::hasTriggerLevel() {
    AppState& state = *AppState::sharedInstance();
    return !state.isRollingMode() && state.powerSettings.analogTriggerMode;
}

float PowerUIAndTouchLayer::getTimeSpan() {
    const float span =
        AccessoryInfo::POWER_TIME_DIVISIONS * AppState::sharedInstance()->getPowerTimePerDivision();
    // Delays are divided by this span, so it must not be 0.
    return span == 0 ? 1 : span;
}

void PowerUIAndTouchLayer::showTriggers() {
    AppState& state = *AppState::sharedInstance();
    // The markers of a simulated accessory are white, since they cannot be dragged.
    const auto getRestingColor = [&state](const Color3B& color) {
        return state.misc.isAccessoryConnected ? color : Color3B::WHITE;
    };
    _triggerLevel->setVisible(hasTriggerLevel());
    // The dragged marker outlives the drag by the time of its fade.
    _draggedLevel->setVisible(hasTriggerLevel() && _levelDragFade > 0);
    // The resting marker stays at the stored level during a drag, because the dragged level is
    // stored only when the finger lifts. Until then the two can be seen apart.
    drawTriggerLevel(state.powerSettings.analogTriggerLevel, getRestingColor(getColorFromIndex(0)), false);
    if (_draggedLevel->isVisible())
        drawTriggerLevel(_dragTriggerLevel, Color3B::WHITE, true, _levelDragFade);

    // Rolling data have no trigger moment to mark until they are held.
    _triggerDelay->setVisible(!state.isRollingMode() || state.misc.isDataHeld());
    _triggerDelay->setContentSize(_contentSize);
    _triggerDelay->setPosition(_contentSize.width / 2, _contentSize.height);
    drawTriggerPosition(state.powerSettings.triggerDelay, getRestingColor(DELAY_COLOR), false);
    drawTriggerPosition(_dragTriggerDelay, Color3B::WHITE, true, _positionDragFade);
    // After the drag the label goes on showing the last dragged value while it fades, in white
    // instead of the marker's colour.
    _triggerDelay->showValue(_dragTriggerDelay,
                             _touchMode == TouchMode::TRIGGER_DELAY ? DELAY_COLOR : Color3B::WHITE,
                             _delayLabelFade);
}

void PowerUIAndTouchLayer::drawTriggerLevel(float level, const Color3B& color, bool dragging, float alpha) {
    AppState& state = *AppState::sharedInstance();
    const LevelAxis axis = getPowerAxis(state.getAccessoryInfo(), _contentSize);
    // The axis counts without the attenuation, so it is taken off first: a displayed level of -10
    // with an attenuation of 20 is looked up at -30. The live channel's position is then added, so
    // that the marker moves along with its trace.
    const float y = axis.getY(level - state.getAttenuation()) + getPositionFromChannelIndex(0);
    LevelHandle& handle = dragging ? *_draggedLevel : *_triggerLevel;
    handle.setContentSize(_contentSize);
    handle.show(y, color, alpha);
    // The box is placed by the line's height as the handle reports it, so show has to come first.
    if (dragging)
        handle.showValue(level, getBoxBottom(handle.getLineY(), handle.getBoxHeight(), _contentSize.height),
                         alpha);
}

void PowerUIAndTouchLayer::drawTriggerPosition(float delay, const Color3B& color, bool dragging,
                                               float alpha) {
    // The delay is passed on as a fraction of the time across the plot: 5 ms in a span of 20 ms is
    // 0.25. The opacity applies to the dragged marker only.
    if (dragging)
        _triggerDelay->showDragged(delay / getTimeSpan(), color, alpha);
    else
        _triggerDelay->show(delay / getTimeSpan(), color);
}

// Measurements

std::vector<std::string> PowerUIAndTouchLayer::getMeasureNames() {
    std::vector<std::string> names;
    // getMeasureValues walks the same slots with the same test, so that entry n of one list
    // belongs to entry n of the other. A change to the test must be made in both.
    for (const PowerSettings::MeasureType kind : AppState::sharedInstance()->powerSettings.measureTypes) {
        if (isMeasurement(kind))
            names.push_back(getMeasurementName(kind));
    }
    return names;
}

std::vector<std::string> PowerUIAndTouchLayer::getMeasureValues() {
    AppState& state = *AppState::sharedInstance();
    // The results are copied under the lock, which ends with the lambda, so the texts are made
    // without holding up whoever writes the data.
    const PowerMeasureData results = [&state] {
        AppState::DataLock lock({AppState::POWER_DATA});
        return state.powerMeasureData;
    }();
    const float attenuation = state.getAttenuation();
    std::vector<std::string> texts;
    for (const PowerSettings::MeasureType kind : state.powerSettings.measureTypes) {
        if (isMeasurement(kind))
            texts.push_back(
                getMeasurementText(kind, results.values[kind], attenuation, state.commonSettings.units));
    }
    return texts;
}

void PowerUIAndTouchLayer::showMeasurements() {
    // Clear of the markers at the upper and right edges
    _measurements->setPosition(_contentSize.width - _triggerLevel->getHandleWidth(),
                               _contentSize.height - _triggerDelay->getMarkHeight());
    _measurements->show(getMeasureNames(), getMeasureValues(), getColorFromIndex(0));
}
