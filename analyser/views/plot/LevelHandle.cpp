/*
 * Places a handle at the height of a level and, on request, draws a line across the plot with the
 * value in a box. show sets the handle and wipes the line and the box; showValue then adds them,
 * taking height and colour from the handle. So show must come before showValue on every update,
 * else the new lines pile up on the old ones.
 */
#include "analyser/views/plot/LevelHandle.h"

#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/state/LevelTexts.h"
#include "engine/renderer/Texture2D.h"
#include "engine/scene/DrawNode.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"

#include <algorithm>

using namespace engine;

namespace {

/// The image has a handle for each direction in its quarters.
void showQuarter(Sprite& handle, float column, float row, const Vec2& anchor) {
    const Size quarter = handle.getTexture()->getContentSize() / 2;
    handle.setTextureRect({{column * quarter.width, row * quarter.height}, quarter});
    handle.setAnchorPoint(anchor);
}

std::string getText(float level) {
    const CommonSettings::Units units = AppState::sharedInstance()->commonSettings.units;
    if (units == CommonSettings::UNITS_DBM)
        return getLevelText(level, units);
    // Every 10 dB is a factor of ten in watts, so the number needs unit prefixes to stay short:
    // -30 dBm is a millionth of a watt.
    return AppState::getStringWith3SigEngrUnitsFromFloat(toWatts(level), false) + "W";
}

} // namespace

LevelHandle* LevelHandle::create() {
    auto* node = new LevelHandle;
    return finishCreate(node, node->init());
}

bool LevelHandle::init() {
    _lines = DrawNode::create(2);
    _value = Label::createWithTTF("", AppState::FONT_REGULAR, getFontSize());
    _handle = Sprite::create("WhiteBubbleTextureMap.png");
    if (!Node::init() || !_lines || !_value || !_handle)
        return false;
    _boxSize = measureBox();
    _handle->setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);
    showQuarter(*_handle, 1, 1, Vec2::ANCHOR_MIDDLE_RIGHT);
    for (Node* child : std::initializer_list<Node*>{_lines, _value, _handle})
        addChild(child);
    return true;
}

float LevelHandle::getFontSize() {
    constexpr std::array<float, 4> FONT_SIZES{14, 12, 16, 16}; // by screen type
    return forScreenType(FONT_SIZES);
}

Size LevelHandle::measureBox() {
    // Measuring a fixed sample instead of the current value keeps the box from changing its width
    // during a drag; a quarter is added as margin.
    Label* widest = Label::createWithTTF("-00000.00dBm", AppState::FONT_REGULAR, getFontSize());
    return widest ? Size(widest->getContentSize().width * 1.25f, widest->getContentSize().height) : Size();
}

void LevelHandle::show(float y, const Color3B& color, float alpha) {
    const Size& plot = getContentSize();
    // The anchors keep the handle inside the plot: at the top edge it hangs down, at the bottom
    // edge it stands up.
    if (y > plot.height)
        showQuarter(*_handle, 0, 0, Vec2::ANCHOR_TOP_RIGHT);
    else if (y < 0)
        showQuarter(*_handle, 1, 0, Vec2::ANCHOR_BOTTOM_RIGHT);
    else
        showQuarter(*_handle, 1, 1, Vec2::ANCHOR_MIDDLE_RIGHT);
    _handle->setPosition(plot.width, std::clamp(y, 0.0f, plot.height));
    _handle->setColor(color);
    _handle->setOpacity(static_cast<std::uint8_t>(alpha * 255));
    _lines->clear();
    _value->setVisible(false);
}

void LevelHandle::showValue(float level, float boxBottom, float alpha) {
    constexpr float BOX_GRAY = 0.1f;
    constexpr float BOX_ALPHA = 0.55f;
    const float width = getContentSize().width;
    // With a width of 400, a handle 20 high and a box 90 wide, the box goes from 270 to 360.
    const float right = width - 2 * _handle->getContentSize().height; // clear of the handle
    const Rect box({right - _boxSize.width, boxBottom}, _boxSize);
    _lines->drawSolidRect(box.origin, {right, box.getMaxY()},
                          {BOX_GRAY, BOX_GRAY, BOX_GRAY, BOX_ALPHA * alpha});

    // The box interrupts the line, between square brackets.
    const Color4F color(_handle->getColor(), alpha);
    // Here from is the outer end of the line, and corner is signed so that it points into the box.
    // At a width of 400 it is 4 on the left and -4 on the right, so both brackets open towards the
    // value.
    const auto drawSide = [&](float from, float side, float corner) {
        const Vec2 bracket[] = {{side + corner, box.getMinY()},
                                {side, box.getMinY()},
                                {side, box.getMaxY()},
                                {side + corner, box.getMaxY()}};
        _lines->drawPoly(bracket, std::size(bracket), false, color);
        _lines->drawLine({from, getLineY()}, {side, getLineY()}, color);
    };
    drawSide(0, box.getMinX(), width / 100);
    drawSide(width - getHandleWidth(), right, -width / 100);

    _value->setVisible(true);
    _value->setString(getText(level));
    _value->setOpacity(static_cast<std::uint8_t>(alpha * 255));
    _value->setPosition(box.getMidX(), box.getMidY());
}

bool LevelHandle::isHandleAt(const Vec2& point) const {
    return _handle->getBoundingBox().containsPoint(point);
}

float LevelHandle::getHandleWidth() const {
    return _handle->getContentSize().width;
}

// The handle is clamped to the plot, so for a level beyond it this is the height of the edge.
float LevelHandle::getLineY() const {
    return _handle->getPositionY();
}
