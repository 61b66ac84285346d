/*
 * Draws the trigger's level and delay with sprites, labels and a draw node. addTriggerMarkers has
 * to succeed first, because the placing methods use its nodes without testing them.
 * placeLevelMarkers and placeDelayMarkers then set everything anew at each call from AppState, the
 * touch mode and the dragged values, and advance the fades by _lastDeltaTime. Both use one drawing
 * method for the resting and the dragged marker, and nodes not wanted are hidden by an opacity of
 * 0.
 */
#include "analyser/views/power/PowerUIAndTouchLayer.h"

#include "analyser/state/AppState.h"
#include "analyser/views/plot/LevelHandle.h"
#include "analyser/views/power/PowerAxis.h"
#include "analyser/views/power/TimeZoom.h"
#include "engine/actions/MoveActions.h"
#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"
#include "engine/scene/DrawNode.h"
#include "engine/scene/LayerColor.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"

#include <algorithm>

using namespace engine;

namespace {

/// A part of an image, in fractions from its upper left corner, and the point of it that is placed.
struct Shape {
    // The rectangle is scaled by the texture's size in setShape, so images of another resolution
    // need no change here.
    const char* image;
    float x, y, width, height;
    float anchorX, anchorY;
};

// The upper half of the image is the mark for the position and the lower half the one for the
// delay. Both hang from the middle of their top edge.
constexpr Shape POSITION{"PositionAndDelayIcon.png", 0, 0, 1, 0.5f, 0.5f, 1};
constexpr Shape DELAY{"PositionAndDelayIcon.png", 0, 0.5f, 1, 0.5f, 0.5f, 1};
// The left half of the sideways image, held at the middle of its left edge so that it lies wholly
// inside when placed at x = 0.
constexpr Shape DELAY_BEFORE_PLOT{"PositionAndDelayIconSideways.png", 0, 0, 0.5f, 1, 0, 0.5f};

constexpr float LEVEL_FADE_SECONDS = 1;
constexpr float DELAY_FADE_SECONDS = 0.5f;
constexpr float DELAY_READOUT_MOVE_SECONDS = 0.5f;
const Color3B DELAY_COLOR(0, 255, 255);

/// False, and no change, when the image is missing.
bool setShape(Sprite* marker, const Shape& shape) {
    // Goes through the texture cache, as this runs at each placing of a delay marker.
    Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(shape.image);
    if (!texture)
        return false;
    if (marker->getTexture() != texture) { // every setTexture makes a new program state
        marker->setTexture(texture);
        marker->setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);
    }
    const Size size = texture->getContentSize();
    // For an image of 40 by 60, DELAY selects the rectangle at (0, 30) that is 40 wide and 30
    // high.
    marker->setTextureRect(
        {shape.x * size.width, shape.y * size.height, shape.width * size.width, shape.height * size.height});
    marker->setAnchorPoint({shape.anchorX, shape.anchorY});
    return true;
}

std::uint8_t toOpacity(float alpha) {
    // alpha must lie within 0 and 1, which the clamped fades ensure. The fraction is cut off, so
    // 0.5 gives 127.
    return static_cast<std::uint8_t>(alpha * 255);
}

/// The markers of a simulated accessory are white, since they cannot be dragged.
Color3B getRestingColor(const Color3B& color) {
    return AppState::sharedInstance()->misc.isAccessoryConnected ? color : Color3B::WHITE;
}

} // namespace

bool PowerUIAndTouchLayer::hasTriggerLevel() {
    AppState& state = *AppState::sharedInstance();
    return !state.isRollingMode() && state.powerSettings.analogTriggerMode;
}

float PowerUIAndTouchLayer::getTimeSpan() {
    const float span =
        AccessoryInfo::POWER_TIME_DIVISIONS * AppState::sharedInstance()->getPowerTimePerDivision();
    // drawTriggerPosition divides by the span, so a zero is replaced.
    return span == 0 ? 1 : span;
}

bool PowerUIAndTouchLayer::addTriggerMarkers() {
    const auto addMarker = [this](Sprite*& marker, const Shape& shape) {
        marker = Sprite::create();
        addChild(marker);
        return setShape(marker, shape);
    };
    const auto addHandle = [this](Sprite*& handle) {
        handle = levelHandle::create();
        if (!handle)
            return false;
        handle->setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);
        addChild(handle);
        return true;
    };
    // The chain stops at the first failure and leaves the later markers null, so after a false the
    // layer must not go on to place them.
    if (!addHandle(_levelDragMarker) || !addMarker(_positionIcon, POSITION) ||
        !addMarker(_delayMarker, DELAY) || !addMarker(_delayDragMarker, DELAY))
        return false;

    _delayReadout = makeLabel("0.00s");
    _delayReadout->setAnchorPoint(Vec2::ANCHOR_MIDDLE_TOP);
    // Lets the background fade with the text through the one setOpacity in placeDelayReadout.
    _delayReadout->setCascadeOpacityEnabled(true);
    _delayReadoutBackground =
        LayerColor::create(Color4B(26, 26, 26, 140), _levelLabelSize.width, _levelLabelSize.height);
    // A layer otherwise ignores its anchor when positioned, and the background would not be
    // centred on the text.
    _delayReadoutBackground->setIgnoreAnchorPointForPosition(false);
    _delayReadoutBackground->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    _delayReadout->addChild(_delayReadoutBackground, -1);
    // Starts just right of the middle: in a plot 400 wide with a box 60 wide, at 230. Both sizes
    // must be known by now.
    _delayReadout->setPositionX((_contentSize.width + _levelLabelSize.width) / 2);
    addChild(_delayReadout);

    _levelDrawNode = DrawNode::create(2);
    _levelReadout = makeLabel("");
    if (!_levelDrawNode || !addHandle(_levelMarker))
        return false;
    // The draw node goes in before the readout, so that the text lies over its box.
    addChild(_levelDrawNode);
    addChild(_levelReadout);
    return true;
}

// Level

void PowerUIAndTouchLayer::placeLevelMarkers() {
    const bool isShown = hasTriggerLevel();
    _levelMarker->setOpacity(isShown ? 255 : 0);
    // The dragged marker, its text and its line are hidden first; drawTriggerLevel brings them
    // back if the fade is above 0.
    _levelDragMarker->setOpacity(0);
    _levelReadout->setOpacity(0);
    _levelDrawNode->clear();
    // Returning here also halts the fade, which goes on once the level is shown again.
    if (!isShown)
        return;
    drawTriggerLevel(AppState::sharedInstance()->powerSettings.analogTriggerLevel,
                     getRestingColor(getColorFromIndex(0)), false);
    // 1 during the drag, then less by the share of LEVEL_FADE_SECONDS that has passed: a frame of
    // 0.02 s takes off 0.02.
    _levelDragFade = _touchMode == TouchMode::TRIGGER_LEVEL
                         ? 1
                         : std::max(_levelDragFade - _lastDeltaTime / LEVEL_FADE_SECONDS, 0.0f);
    if (_levelDragFade > 0)
        drawTriggerLevel(_dragTriggerLevel, Color3B::WHITE, true, _levelDragFade);
}

void PowerUIAndTouchLayer::drawTriggerLevel(float level, const Color3B& color, bool dragging, float alpha) {
    AppState& state = *AppState::sharedInstance();
    const LevelAxis axis = getPowerAxis(state.getAccessoryInfo(), _contentSize);
    // The attenuation is part of the displayed level but not of the axis, and the live trace may
    // have been moved, so both are allowed for.
    const float y = axis.getY(level - state.getAttenuation()) + getPositionFromChannelIndex(0);

    Sprite* marker = dragging ? _levelDragMarker : _levelMarker;
    marker->setColor(color);
    levelHandle::place(*marker, _contentSize, y);
    if (dragging) {
        marker->setOpacity(toOpacity(alpha));
        // Reads the marker's height back, so it has to follow the placing above.
        drawLevelReadout(level, marker->getPositionY(), color, alpha);
    }
}

void PowerUIAndTouchLayer::drawLevelReadout(float level, float y, const Color3B& color, float alpha) {
    const auto [width, height] = _contentSize;
    const float boxHeight = _levelLabelSize.height;
    // The box hangs below the line if it can. With a box 20 high in a plot 200 high, lines at 10,
    // 100 and 195 give bottoms of 0, 80 and 180.
    const float bottom = y < boxHeight ? 0 : y > height - boxHeight / 2 ? height - boxHeight : y - boxHeight;
    const Rect box = levelHandle::getBox(*_levelDragMarker, width, bottom, _levelLabelSize);
    // The node keeps what was drawn before, so the old line and box are removed first.
    _levelDrawNode->clear();
    levelHandle::drawLineAndBox(*_levelDrawNode, {width - _levelDragMarker->getContentSize().width, y}, box,
                                width, Color4F(color, alpha));

    _levelReadout->setString(levelHandle::getText(level));
    // placeLevelMarkers has set this opacity to 0. The fade is in the text's colour instead, so
    // the node itself must be opaque again.
    _levelReadout->setOpacity(255);
    _levelReadout->setTextColor(Color4B(255, 255, 255, toOpacity(alpha)));
    _levelReadout->setPosition(box.getMidX(), box.getMidY());
}

// Delay

void PowerUIAndTouchLayer::placeDelayMarkers() {
    AppState& state = *AppState::sharedInstance();
    // Rolling data that are not held have no trigger moment to show. The fades keep their values
    // meanwhile.
    if (state.isRollingMode() && !state.misc.isDataHeld()) {
        for (Node* node :
             std::initializer_list<Node*>{_positionIcon, _delayMarker, _delayDragMarker, _delayReadout})
            node->setOpacity(0);
        return;
    }
    const Color3B color = getRestingColor(DELAY_COLOR);
    _positionIcon->setOpacity(255);
    _positionIcon->setColor(color);
    _positionIcon->setPosition(_contentSize.width / 2, _contentSize.height);
    _delayMarker->setOpacity(255);
    drawTriggerPosition(state.powerSettings.triggerDelay, color, false);

    _positionDragFade = _touchMode == TouchMode::TRIGGER_DELAY
                            ? 1
                            : std::max(_positionDragFade - _lastDeltaTime / DELAY_FADE_SECONDS, 0.0f);
    _delayDragMarker->setOpacity(toOpacity(_positionDragFade));
    // Once faded out, the dragged marker need not be placed.
    if (_positionDragFade > 0)
        drawTriggerPosition(_dragTriggerDelay, Color3B::WHITE, true);
    placeDelayReadout();
}

void PowerUIAndTouchLayer::drawTriggerPosition(float delay, const Color3B& color, bool dragging, float) {
    // A larger delay lies further left: with 20 ms across the plot, 5 ms is a quarter of the width
    // to the left of a delay of 0.
    const float x = _contentSize.width * (TimeZoom::MIDDLE - delay / getTimeSpan());
    // Directly under the position icon, which hangs from the plot's top edge.
    const float y = _contentSize.height - _positionIcon->getBoundingBox().size.height;
    Sprite* marker = dragging ? _delayDragMarker : _delayMarker;
    marker->setColor(color);
    // Chosen anew each time, so the marker turns upright again when it comes back into the plot.
    // Past the right edge it stays upright and is only held at the edge.
    setShape(marker, x < 0 ? DELAY_BEFORE_PLOT : DELAY);
    marker->setPosition(std::clamp(x, 0.0f, _contentSize.width), y);
}

void PowerUIAndTouchLayer::placeDelayReadout() {
    const bool isDragged = _touchMode == TouchMode::TRIGGER_DELAY;
    const float step = _lastDeltaTime / DELAY_FADE_SECONDS;
    _delayLabelFade = std::clamp(_delayLabelFade + (isDragged ? step : -step), 0.0f, 1.0f);
    _delayReadout->setOpacity(toOpacity(_delayLabelFade));
    // Invisible and not in use, so neither its text nor its place needs work.
    if (!isDragged && _delayLabelFade == 0)
        return;

    _delayReadout->setString(AppState::getStringWith3SigEngrUnitsFromFloat(_dragTriggerDelay, false) + "s");
    _delayReadout->setColor(isDragged ? DELAY_COLOR : Color3B::WHITE);
    // Measured after the new text is set, because the width depends on it and the background is
    // centred by it.
    const Size textSize = _delayReadout->getContentSize();
    _delayReadoutBackground->setPosition(textSize.width / 2, textSize.height / 2);

    // It keeps to the side of the middle on which the marker is not.
    const float aside = (_positionIcon->getContentSize().width + _levelLabelSize.width) / 2;
    // A delay of 0 or more puts the marker left of the middle and the readout right of it. With an
    // icon 20 wide and a box 60 wide, it stands 40 from the middle.
    const Vec2 target(_contentSize.width / 2 + (_dragTriggerDelay >= 0 ? aside : -aside),
                      _contentSize.height);
    // Set at once, so that the move below only slides sideways.
    _delayReadout->setPositionY(target.y);
    // A move already running is left to finish, and a later call starts the next one if the side
    // has changed meanwhile. Otherwise each call would add another move on top.
    if (_delayReadout->getPosition() != target && _delayReadout->getNumberOfRunningActions() == 0)
        _delayReadout->runAction(MoveTo::create(DELAY_READOUT_MOVE_SECONDS, target));
}
