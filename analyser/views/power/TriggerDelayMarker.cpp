/*
 * Draws the trigger mark, the markers for the set and the dragged delay, and the dragged value in
 * its box. The sprites get their shapes in init, and place changes a marker's shape again when its
 * delay leads past the left edge. Positions are relative to the middle of the node's width, and
 * the markers hang below the mark by its height, so the mark must have its shape before a marker
 * is placed.
 */
#include "analyser/views/power/TriggerDelayMarker.h"

#include "analyser/state/AppState.h"
#include "analyser/views/plot/LevelHandle.h"
#include "engine/actions/MoveActions.h"
#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"
#include "engine/scene/LayerColor.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"

#include <algorithm>

using namespace engine;

namespace {

/// A part of an image, in fractions from its upper left corner, and the point of it that is placed.
struct Shape {
    const char* image;
    float x, y, width, height;
    float anchorX, anchorY;
};

// The mark is the upper half of the image and the delay marker the lower half, both hung by the
// middle of their top. The sideways marker is anchored at its left, so that at the plot's left
// edge it reaches inwards.
constexpr Shape MARK{"PositionAndDelayIcon.png", 0, 0, 1, 0.5f, 0.5f, 1};
constexpr Shape DELAY{"PositionAndDelayIcon.png", 0, 0.5f, 1, 0.5f, 0.5f, 1};
constexpr Shape DELAY_BEFORE_PLOT{"PositionAndDelayIconSideways.png", 0, 0, 0.5f, 1, 0, 0.5f};

/// False, and no change, when the image is missing.
bool setShape(Sprite& marker, const Shape& shape) {
    Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(shape.image);
    if (!texture)
        return false;
    if (marker.getTexture() != texture) { // every setTexture makes a new program state
        marker.setTexture(texture);
        marker.setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);
    }
    const Size size = texture->getContentSize();
    marker.setTextureRect(
        {shape.x * size.width, shape.y * size.height, shape.width * size.width, shape.height * size.height});
    marker.setAnchorPoint({shape.anchorX, shape.anchorY});
    return true;
}

} // namespace

TriggerDelayMarker* TriggerDelayMarker::create() {
    auto* node = new TriggerDelayMarker;
    return finishCreate(node, node->init());
}

bool TriggerDelayMarker::init() {
    if (!Node::init())
        return false;
    // The pointers are set through their addresses, which also tell the mark from the two markers.
    // A missing image makes init fail.
    for (Sprite** marker : {&_mark, &_marker, &_draggedMarker}) {
        *marker = Sprite::create();
        addChild(*marker);
        if (!setShape(**marker, marker == &_mark ? MARK : DELAY))
            return false;
    }

    _value = Label::createWithTTF("", AppState::FONT_REGULAR, LevelHandle::getFontSize());
    if (!_value)
        return false;
    const Size boxSize = LevelHandle::measureBox();
    _value->setAnchorPoint(Vec2::ANCHOR_MIDDLE_TOP);
    // The box is a child of the value, so it moves along with it, and this lets it fade along too.
    // Its order of -1 puts it behind the text.
    _value->setCascadeOpacityEnabled(true);
    _value->setPositionX(boxSize.width / 2);
    addChild(_value);
    _valueBox = LayerColor::create(Color4B(26, 26, 26, 140), boxSize.width, boxSize.height);
    _valueBox->setIgnoreAnchorPointForPosition(false);
    _valueBox->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    _value->addChild(_valueBox, -1);
    return true;
}

void TriggerDelayMarker::show(float delay, const Color3B& color) {
    _mark->setColor(color);
    place(*_marker, delay, color);
}

void TriggerDelayMarker::showDragged(float delay, const Color3B& color, float alpha) {
    place(*_draggedMarker, delay, color);
    _draggedMarker->setOpacity(static_cast<std::uint8_t>(alpha * 255));
}

void TriggerDelayMarker::place(Sprite& marker, float delay, const Color3B& color) const {
    const float edge = getContentSize().width / 2;
    // A positive delay moves the marker left. In a width of 400, a delay of 0.25 gives x = -100;
    // one of 0.75 gives -300, which is past the edge at -200, so the marker turns sideways and
    // stays at -200. Past the right edge it is held back but keeps its usual shape.
    const float x = -delay * getContentSize().width;
    setShape(marker, x < -edge ? DELAY_BEFORE_PLOT : DELAY);
    marker.setPosition(std::clamp(x, -edge, edge), -getMarkHeight());
    marker.setColor(color);
}

void TriggerDelayMarker::showValue(float seconds, const Color3B& color, float alpha) {
    constexpr float MOVE_SECONDS = 0.5f;
    _value->setOpacity(static_cast<std::uint8_t>(alpha * 255));
    if (alpha == 0)
        return;
    _value->setString(AppState::getStringWith3SigEngrUnitsFromFloat(seconds, false) + "s");
    _value->setColor(color);
    // The text's size changes with its string, so the box is centred on it anew each time.
    _valueBox->setPosition(_value->getContentSize() / 2);

    // It keeps to the side of the middle on which the marker is not.
    const float aside = (_mark->getContentSize().width + _valueBox->getContentSize().width) / 2;
    const Vec2 target(seconds >= 0 ? aside : -aside, 0);
    // A running move is left to finish, as this may be called again during it. If the side has
    // changed meanwhile, a later call starts the move back.
    if (_value->getPosition() != target && _value->getNumberOfRunningActions() == 0)
        _value->runAction(MoveTo::create(MOVE_SECONDS, target));
}

float TriggerDelayMarker::getMarkHeight() const {
    return _mark->getContentSize().height;
}
