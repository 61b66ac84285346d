#include "analyser/views/plot/LevelHandle.h"

#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/state/LevelTexts.h"
#include "engine/renderer/Texture2D.h"
#include "engine/scene/DrawNode.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"

#include <algorithm>

using namespace engine;

namespace levelHandle {

namespace {

/// The image has a handle for each direction in its quarters.
void showQuarter(Sprite& handle, float column, float row, const Vec2& anchor) {
    const Size quarter = handle.getTexture()->getContentSize() / 2;
    handle.setTextureRect({{column * quarter.width, row * quarter.height}, quarter});
    handle.setAnchorPoint(anchor);
}

} // namespace

Sprite* create() {
    Sprite* handle = Sprite::create("WhiteBubbleTextureMap.png");
    if (handle)
        showQuarter(*handle, 1, 1, Vec2::ANCHOR_MIDDLE_RIGHT);
    return handle;
}

void place(Sprite& handle, const Size& plot, float y) {
    if (y > plot.height)
        showQuarter(handle, 0, 0, Vec2::ANCHOR_TOP_RIGHT);
    else if (y < 0)
        showQuarter(handle, 1, 0, Vec2::ANCHOR_BOTTOM_RIGHT);
    else
        showQuarter(handle, 1, 1, Vec2::ANCHOR_MIDDLE_RIGHT);
    handle.setPosition(plot.width, std::clamp(y, 0.0f, plot.height));
}

float getFontSize() {
    constexpr std::array<float, 4> FONT_SIZES{14, 12, 16, 16}; // by screen type
    return forScreenType(FONT_SIZES);
}

Size getBoxSize() {
    Label* widest = Label::createWithTTF("-00000.00dBm", AppState::FONT_REGULAR, getFontSize());
    return widest ? Size(widest->getContentSize().width * 1.25f, widest->getContentSize().height) : Size();
}

Rect getBox(const Sprite& handle, float plotWidth, float bottom, const Size& size) {
    return {{plotWidth - size.width - 2 * handle.getContentSize().height, bottom}, size};
}

std::string getText(float level) {
    const CommonSettings::Units units = AppState::sharedInstance()->commonSettings.units;
    if (units == CommonSettings::UNITS_DBM)
        return getLevelText(level, units);
    return AppState::getStringWith3SigEngrUnitsFromFloat(toWatts(level), false) + "W";
}

void drawLineAndBox(DrawNode& node, const Vec2& end, const Rect& box, float plotWidth, const Color4F& color) {
    constexpr float BOX_GRAY = 0.1f;
    constexpr float BOX_ALPHA = 0.55f;
    node.drawSolidRect(box.origin, {box.getMaxX(), box.getMaxY()},
                       {BOX_GRAY, BOX_GRAY, BOX_GRAY, BOX_ALPHA * color.a});

    const auto drawSide = [&](float from, float side, float corner) {
        const Vec2 bracket[] = {{side + corner, box.getMinY()},
                                {side, box.getMinY()},
                                {side, box.getMaxY()},
                                {side + corner, box.getMaxY()}};
        node.drawPoly(bracket, std::size(bracket), false, color);
        node.drawLine({from, end.y}, {side, end.y}, color);
    };
    drawSide(0, box.getMinX(), plotWidth / 100);
    drawSide(end.x, box.getMaxX(), -plotWidth / 100);
}

} // namespace levelHandle
