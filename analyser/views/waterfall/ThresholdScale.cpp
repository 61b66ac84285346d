/*
 * Places two threshold handles and a strip of palette colours on a plot's level axis. Each call of
 * show works out the heights from the palette and the axis, hides the whole node if they cannot be
 * drawn, and otherwise updates the handles and fills the strip anew. findHandle answers from that
 * state, so it needs a show with the present palette and size beforehand.
 */
#include "analyser/views/waterfall/ThresholdScale.h"

#include "analyser/state/AppState.h"
#include "analyser/views/plot/LevelHandle.h"
#include "engine/scene/DrawNode.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float BAR_ALPHA = 0.65f;

/// The low box hangs below its line and the high one stands on it; at the edges they make room for each
/// other.
float getBoxBottom(ThresholdScale::Threshold threshold, float lineY, float boxHeight, float plotHeight) {
    // On the same line the two boxes touch but do not overlap, as they differ by just this lift.
    // With boxes 20 high on a plot of 200, a line at 100 gives the bottoms 80 and 100, one at 10
    // gives 0 and 20, and one at 195 gives 160 and 180.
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
    _colorBar = DrawNode::create(2);
    if (!Node::init() || !_colorBar)
        return false;
    addChild(_colorBar);
    for (LevelHandle*& handle : _handles) {
        handle = LevelHandle::create();
        if (!handle)
            return false;
        addChild(handle);
    }
    return true;
}

std::optional<ThresholdScale::Threshold> ThresholdScale::findHandle(const Vec2& point) const {
    for (const Threshold threshold : {HIGH, LOW}) {
        if (isVisible() && _handles[threshold]->isHandleAt(point))
            return threshold;
    }
    return std::nullopt;
}

void ThresholdScale::show(const WaterfallPalette& palette, const LevelAxis& axis, float detailAlpha) {
    // A low threshold above the high one is drawn at the high one: -40 and -60 put both at -60.
    const float levels[] = {std::min(palette.low, palette.high), palette.high};
    const float heights[] = {axis.getY(levels[LOW]), axis.getY(levels[HIGH])};
    // The difference is finite only if both heights are, so one test turns away NaN and infinity
    // in either.
    setVisible(axis.isUsable() && std::isfinite(heights[HIGH] - heights[LOW]));
    if (!isVisible())
        return;

    const ColorMap& colors = palette.getColorMap();
    for (const Threshold threshold : {LOW, HIGH}) {
        LevelHandle& handle = *_handles[threshold];
        handle.setContentSize(getContentSize());
        handle.show(heights[threshold], colors.getColor(threshold == LOW ? 0 : WaterfallPalette::COLORS - 1));
        if (detailAlpha > 0)
            handle.showValue(levels[threshold] + AppState::sharedInstance()->getAttenuation(),
                             getBoxBottom(threshold, handle.getLineY(), handle.getBoxHeight(), axis.height),
                             detailAlpha);
    }
    _colorBar->clear();
    if (detailAlpha > 0)
        drawColorBar(colors, heights[LOW], heights[HIGH], BAR_ALPHA * detailAlpha);
}

void ThresholdScale::drawColorBar(const ColorMap& colors, float lowY, float highY, float alpha) {
    const Size& size = getContentSize();
    const float left = size.width - _handles[LOW]->getHandleWidth();
    const auto fill = [&](float bottom, float top, std::size_t color) {
        bottom = std::max(bottom, 0.0f);
        top = std::min(top, size.height);
        if (bottom < top)
            _colorBar->drawSolidRect({left, bottom}, {size.width, top},
                                     Color4F(colors.getColor(color), alpha));
    };
    constexpr unsigned LAST = WaterfallPalette::COLORS - 1;
    // From 50 to 305 each of the 255 strips is 1 high. Equal heights make the step 0, and fill
    // then skips the strips between them.
    const float step = (highY - lowY) / LAST;
    fill(0, lowY, 0);
    for (unsigned color = 0; color < LAST; ++color)
        fill(lowY + static_cast<float>(color) * step, lowY + static_cast<float>(color + 1) * step, color);
    fill(highY, size.height, LAST);
}
