#include "analyser/views/power/PowerUIAndTouchLayer.h"

#include "analyser/state/AppState.h"
#include "analyser/views/plot/LevelHandle.h"
#include "analyser/views/plot/TouchListening.h"
#include "analyser/views/power/PowerAxis.h"
#include "analyser/views/power/PowerReadouts.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/Touch.h"
#include "engine/scene/LayerColor.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/Scale9Sprite.h"

#include <algorithm>

using namespace engine;

namespace {

// The ground label's image, in fractions of its size: a tag above a tip
constexpr float GROUND_LABEL_INSET_LEFT = 0.1857f;
constexpr float GROUND_LABEL_INSET_RIGHT = 0.0571f;
constexpr float GROUND_LABEL_TAG_HEIGHT = 0.79f;

} // namespace

PowerUIAndTouchLayer::PowerUIAndTouchLayer() = default;
PowerUIAndTouchLayer::~PowerUIAndTouchLayer() = default;

PowerUIAndTouchLayer* PowerUIAndTouchLayer::create() {
    auto* layer = new PowerUIAndTouchLayer;
    return finishCreate(layer, layer->init());
}

bool PowerUIAndTouchLayer::init() {
    if (!ClippedLayer::init())
        return false;
    _fontSize = levelHandle::getFontSize();
    Label* widestValue = makeLabel("-00.00mdBm");
    if (!widestValue)
        return false;
    _levelLabelSize = levelHandle::getBoxSize();
    _measureValueSize = widestValue->getContentSize();

    if (!addGroundLabels() || !addTriggerMarkers())
        return false;
    listenToTouches(*this);
    auto* keys = EventListenerKeyboard::create();
    keys->onKeyPressed = std::bind_front(&PowerUIAndTouchLayer::keyPressed, this);
    _eventDispatcher->addEventListenerWithSceneGraphPriority(keys, this);
    return true;
}

Label* PowerUIAndTouchLayer::makeLabel(const std::string& text) const {
    return Label::createWithTTF(text, AppState::FONT_REGULAR, _fontSize);
}

void PowerUIAndTouchLayer::onEnter() {
    ClippedLayer::onEnter();
    scheduleUpdate();
}

void PowerUIAndTouchLayer::onExit() {
    // A gesture that a new layout interrupts never ends by itself.
    if (_touchMode != TouchMode::NONE || _popoverTimer.isRunning()) {
        _popoverTimer.hideNow();
        setTouchMode(TouchMode::NONE);
    }
    _touches.clear();
    unscheduleUpdate();
    ClippedLayer::onExit();
}

void PowerUIAndTouchLayer::update(float dt) {
    ClippedLayer::update(dt);
    _lastDeltaTime = dt;
    _popoverTimer.update(dt);
}

void PowerUIAndTouchLayer::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    if (!_visible || !getPowerAxis(AppState::sharedInstance()->getAccessoryInfo(), _contentSize).isUsable())
        return;
    placeLevelMarkers();
    placeDelayMarkers();
    placeMeasurements();
    placeGroundLabels();
    ClippedLayer::visit(renderer, parentTransform, parentFlags);
}

// Channels

PowerChannel* PowerUIAndTouchLayer::findChannel(int index) {
    AppState& state = *AppState::sharedInstance();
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

ui::Scale9Sprite* PowerUIAndTouchLayer::createGroundLabelSprite() {
    ui::Scale9Sprite* sprite = ui::Scale9Sprite::create("groundLabel.png");
    if (!sprite)
        return nullptr;
    const float width = sprite->getContentSize().width;
    sprite->setInsetLeft(GROUND_LABEL_INSET_LEFT * width);
    sprite->setInsetRight(GROUND_LABEL_INSET_RIGHT * width);
    sprite->setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);
    return sprite;
}

bool PowerUIAndTouchLayer::addGroundLabels() {
    for (int channel = 0; channel < getTotalChannels(); ++channel) {
        auto& [sprite, label] = _groundLabels[channel];
        sprite = createGroundLabelSprite();
        if (!sprite)
            return false;
        const float roomForText = 0.95f * GROUND_LABEL_TAG_HEIGHT * sprite->getContentSize().height;
        label = Label::createWithTTF(getTextFromIndex(channel), AppState::FONT_REGULAR,
                                     std::min(_fontSize, roomForText));
        if (!label)
            return false;
        sprite->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
        addChild(sprite);
        addChild(label);
    }
    return true;
}

void PowerUIAndTouchLayer::placeGroundLabels() {
    static const Color3B UNSELECTED_TEXT(192, 192, 192);
    for (int channel = 0; channel < getTotalChannels(); ++channel) {
        const auto& [sprite, label] = _groundLabels[channel];
        const bool isSelected = channel == AppState::sharedInstance()->powerSettings.selectedChannelIndex;
        for (Node* node : std::initializer_list<Node*>{sprite, label}) {
            node->setOpacity(getIsActiveFromChannelIndex(channel) ? 255 : 0);
            node->setLocalZOrder(isSelected ? getTotalChannels() + 1 : channel);
        }
        label->setString(getTextFromIndex(channel));
        label->setColor(isSelected ? Color3B::WHITE : UNSELECTED_TEXT);
        sprite->setColor(getColorFromIndex(channel));

        const float y = getPositionFromChannelIndex(channel);
        const float textWidth = label->getContentSize().width;
        const float height = sprite->getPreferredSize().height;
        sprite->setPosition(0, y);
        sprite->setContentSize({sprite->getInsetLeft() + textWidth + sprite->getInsetRight(), height});
        label->setPosition(sprite->getInsetLeft() + textWidth / 2,
                           y + height * (1 - GROUND_LABEL_TAG_HEIGHT / 2));
    }
}

// Measurements

std::vector<std::string> PowerUIAndTouchLayer::getMeasureNames() {
    std::vector<std::string> names;
    for (const PowerSettings::MeasureType kind : AppState::sharedInstance()->powerSettings.measureTypes) {
        if (isMeasurement(kind))
            names.push_back(getMeasurementName(kind));
    }
    return names;
}

std::vector<std::string> PowerUIAndTouchLayer::getMeasureValues() {
    AppState& state = *AppState::sharedInstance();
    const PowerMeasureData results = [&state] {
        AppState::DataLock lock({2});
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

void PowerUIAndTouchLayer::setMeasurementRowCount(std::int64_t rows) {
    if (rows > 0 && !_measureBackground) {
        _measureBackground = LayerColor::create(Color4B(26, 26, 26, 166));
        _measureBackground->setIgnoreAnchorPointForPosition(false);
        _measureBackground->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
        addChild(_measureBackground);
    } else if (rows == 0 && _measureBackground) {
        std::exchange(_measureBackground, nullptr)->removeFromParentAndCleanup(true);
    }
    for (const auto& [labels, anchor] : {std::pair(&_measureNameLabels, Vec2::ANCHOR_TOP_RIGHT),
                                         std::pair(&_measureValueLabels, Vec2::ANCHOR_TOP_LEFT)}) {
        while (labels->size() < rows) {
            Label* label = makeLabel(""); // init has loaded the font
            label->setAnchorPoint(anchor);
            addChild(label);
            labels->pushBack(label);
        }
        for (; labels->size() > rows; labels->popBack())
            labels->back()->removeFromParentAndCleanup(true);
    }
}

void PowerUIAndTouchLayer::placeMeasurements() {
    const std::vector<std::string> names = getMeasureNames();
    const std::vector<std::string> values = getMeasureValues();
    const std::int64_t rows = std::min(std::ssize(names), std::ssize(values));
    setMeasurementRowCount(rows);
    if (rows == 0)
        return;

    // Names end where values begin, clear of the markers at the upper and right edges.
    const float gap = _fontSize / 3;
    const float x = _contentSize.width - _measureValueSize.width - _levelMarker->getContentSize().width;
    const float top = _contentSize.height - _positionIcon->getContentSize().height;
    float y = top;
    const auto place = [&](Label* label, const std::string& text, float& columnWidth) {
        label->setString(text);
        label->setPosition(x, y);
        label->setColor(getColorFromIndex(0));
        columnWidth = std::max(columnWidth, label->getContentSize().width);
        return label->getContentSize().height;
    };
    float nameWidth = 0, valueWidth = 0;
    for (std::int64_t row = 0; row < rows; ++row) {
        const float nameHeight = place(_measureNameLabels.at(row), names[row], nameWidth);
        const float valueHeight = place(_measureValueLabels.at(row), values[row], valueWidth);
        y -= std::max(nameHeight, valueHeight) + gap;
    }
    _measureBackground->setPosition(x - nameWidth - gap, top + gap);
    _measureBackground->setContentSize({nameWidth + valueWidth + 2 * gap, top - y + gap});
}
