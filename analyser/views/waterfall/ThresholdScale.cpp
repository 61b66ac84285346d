#include "analyser/views/waterfall/ThresholdScale.h"

#include "analyser/state/AppState.h"
#include "analyser/views/plot/LevelHandle.h"
#include "engine/scene/DrawNode.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float BAR_ALPHA = 0.65f;

/// The low box hangs below its line and the high one stands on it; at the edges they make room for each
/// other.
float getBoxBottom(ThresholdScale::Threshold threshold, float lineY, float boxHeight, float plotHeight) {
    const float lift = threshold == ThresholdScale::HIGH ? boxHeight : 0;
    if (lineY < boxHeight)
        return lift;
    return std::min(lineY, plotHeight - boxHeight) - boxHeight + lift;
}

} // namespace

ThresholdScale* ThresholdScale::create() {
    auto* node = new ThresholdScale;
    return finishCreate(node, node->init());
}

bool ThresholdScale::init() {
    _drawNode = DrawNode::create(2);
    if (!Node::init() || !_drawNode)
        return false;
    addChild(_drawNode);

    _boxSize = levelHandle::getBoxSize();
    for (const Threshold threshold : {LOW, HIGH}) {
        Label* label = Label::createWithTTF("", AppState::FONT_REGULAR, levelHandle::getFontSize());
        Sprite* handle = levelHandle::create();
        if (!label || !handle)
            return false;
        addChild(_labels[threshold] = label);
        addChild(_handles[threshold] = handle, 1);
    }
    return true;
}

std::optional<ThresholdScale::Threshold> ThresholdScale::findHandle(const Vec2& point) const {
    for (const Threshold threshold : {HIGH, LOW}) {
        if (isVisible() && _handles[threshold]->getBoundingBox().containsPoint(point))
            return threshold;
    }
    return std::nullopt;
}

void ThresholdScale::show(const WaterfallPalette& palette, const LevelAxis& axis, float detailAlpha) {
    const float levels[] = {std::min(palette.low, palette.high), palette.high};
    const float heights[] = {axis.getY(levels[LOW]), axis.getY(levels[HIGH])};
    setVisible(axis.isUsable() && std::isfinite(heights[HIGH] - heights[LOW]));
    if (!isVisible())
        return;

    const ColorMap& colors = palette.getColorMap();
    _drawNode->clear();
    for (const Threshold threshold : {LOW, HIGH}) {
        const Color3B color = colors.getColor(threshold == LOW ? 0 : WaterfallPalette::COLORS - 1);
        _handles[threshold]->setColor(color);
        levelHandle::place(*_handles[threshold], getContentSize(), heights[threshold]);

        Label& label = *_labels[threshold];
        label.setVisible(detailAlpha > 0);
        if (!label.isVisible())
            continue;
        const Rect box = _drawLineAndBox(threshold, heights[threshold], Color4F(color, detailAlpha));
        label.setString(
            levelHandle::getText(levels[threshold] + AppState::sharedInstance()->getAttenuation()));
        label.setOpacity(static_cast<std::uint8_t>(detailAlpha * 255));
        label.setPosition(box.getMidX(), box.getMidY());
    }
    if (detailAlpha > 0)
        _drawColorBar(colors, heights[LOW], heights[HIGH], BAR_ALPHA * detailAlpha);
}

Rect ThresholdScale::_drawLineAndBox(Threshold threshold, float y, const Color4F& color) {
    const Size& size = getContentSize();
    const float lineY = std::clamp(y, 0.0f, size.height);
    const Rect box =
        levelHandle::getBox(*_handles[threshold], size.width,
                            getBoxBottom(threshold, lineY, _boxSize.height, size.height), _boxSize);
    levelHandle::drawLineAndBox(*_drawNode, {size.width, lineY}, box, size.width, color);
    return box;
}

void ThresholdScale::_drawColorBar(const ColorMap& colors, float lowY, float highY, float alpha) {
    const Size& size = getContentSize();
    const float left = size.width - _handles[LOW]->getContentSize().width;
    const auto fill = [&](float bottom, float top, std::size_t color) {
        bottom = std::max(bottom, 0.0f);
        top = std::min(top, size.height);
        if (bottom < top)
            _drawNode->drawSolidRect({left, bottom}, {size.width, top},
                                     Color4F(colors.getColor(color), alpha));
    };
    constexpr unsigned LAST = WaterfallPalette::COLORS - 1;
    const float step = (highY - lowY) / LAST;
    fill(0, lowY, 0);
    for (unsigned color = 0; color < LAST; ++color)
        fill(lowY + static_cast<float>(color) * step, lowY + static_cast<float>(color + 1) * step, color);
    fill(highY, size.height, LAST);
}
