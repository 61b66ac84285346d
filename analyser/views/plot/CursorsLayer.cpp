/*
 * Draws up to two pairs of cursor lines over a plot and lets touches drag them. The positions live
 * in the shared cursorsDisplay as fractions of the plot's width or height, and both touches and
 * drawing reach them through getVerticalPair() and getHorizontalPair(), which return null for a
 * pair not in use. touchBegan() selects a cursor and sets the drag flags, touchMoved() shifts the
 * selected cursor by the touch's delta, and touchEnded() clears the flags. draw() starts afresh
 * from the shared state, so a change made there needs no notice to the layer.
 */
#include "analyser/views/plot/CursorsLayer.h"

#include "analyser/state/AppState.h"
#include "analyser/views/plot/LevelAxis.h"
#include "analyser/views/plot/TouchListening.h"
#include "analyser/views/plot/TouchReach.h"
#include "engine/director/Director.h"
#include "engine/events/Touch.h"
#include "engine/scene/DrawNode.h"

#include <algorithm>

using namespace engine;

namespace {

CursorsDisplay& getCursors() {
    return AppState::sharedInstance()->cursorsDisplay;
}

std::size_t getSelectedCursor() {
    // Any stored value but 0 counts as the second cursor, which keeps the index within the pair.
    return getCursors().selectedCursor == 0 ? 0 : 1;
}

/// The selected one wins a tie.
std::optional<std::size_t> findNearest(const std::array<float, 2>& pair, float length, float place,
                                       float reach) {
    // Compares in the layer's units, not in fractions. With cursors at 0.25 and 0.75 of a length
    // of 400, a touch at 120 is 20 from the first and 180 from the second, so the first is found
    // if the reach is at least 20.
    const auto getDistance = [&](std::size_t cursor) { return std::abs(place - pair[cursor] * length); };
    const std::size_t selected = getSelectedCursor();
    const std::size_t nearest = getDistance(1 - selected) < getDistance(selected) ? 1 - selected : selected;
    return getDistance(nearest) <= reach ? std::optional(nearest) : std::nullopt;
}

/// Cursors that track each other stop together at an edge.
void moveCursors(std::array<float, 2>& pair, float fraction) {
    if (!getCursors().cursorsTracking) {
        float& position = pair[getSelectedCursor()];
        position = std::clamp(position + fraction, 0.0f, 1.0f);
        return;
    }
    // The cursors may have passed each other, so either can be the lower. Both names refer into
    // the pair itself, which is why the step is worked out before a position changes.
    const auto [lower, upper] = std::minmax(pair[0], pair[1]);
    // From 0.2 and 0.7, a fraction of 0.5 is cut to 0.3 and gives 0.5 and 1.0; one of -0.5 is cut
    // to -0.2 and gives 0.0 and 0.5. The gap stays the same.
    const float allowed = std::max(std::min(fraction, 1 - upper), -lower);
    for (float& position : pair)
        position += allowed;
}

} // namespace

CursorsLayer* CursorsLayer::create() {
    auto* layer = new CursorsLayer;
    return finishCreate(layer, layer->init());
}

bool CursorsLayer::init() {
    _drawNode = DrawNode::create(2);
    if (!Layer::init() || !_drawNode)
        return false;
    addChild(_drawNode);
    // A touch that touchBegan() accepts goes no further, while one it declines is left to the
    // listeners behind.
    listenToTouches(*this)->setSwallowTouches(true);
    return true;
}

CursorsLayer::Positions* CursorsLayer::getVerticalPair() const {
    CursorsDisplay& cursors = getCursors();
    // The waterfall uses this pair whatever verticalCursors says, and shares its positions with
    // the other plots.
    return isOnWaterfall() || cursors.verticalCursors ? &cursors.cursorPositions : nullptr;
}

CursorsLayer::Positions* CursorsLayer::getHorizontalPair() const {
    CursorsDisplay& cursors = getCursors();
    // The waterfall has horizontal positions of its own, so dragging there leaves those of the
    // other plots alone.
    if (isOnWaterfall())
        return &cursors.waterfallCursorPositions;
    return cursors.horizontalCursors ? &cursors.horizontalCursorPositions : nullptr;
}

// Touches

CursorsLayer::Pick CursorsLayer::findCursors(const Vec2& point) const {
    const Size& size = getContentSize();
    const float reach = getTouchReach();
    Pick pick;
    if (!getCursors().cursorsActive || !isUsableSize(size) || !isWithinReach(point, size))
        return pick;
    if (const Positions* pair = getVerticalPair())
        pick.vertical = findNearest(*pair, size.width, point.x, reach);
    if (const Positions* pair = getHorizontalPair())
        pick.horizontal = findNearest(*pair, size.height, point.y, reach);
    return pick;
}

bool CursorsLayer::isNearbyCursor(const Vec2& point) const {
    const Pick pick = findCursors(point);
    return pick.vertical || pick.horizontal;
}

bool CursorsLayer::touchBegan(Touch* touch, Event*) {
    if (getNumberOfRunningActions() > 0 || AppState::sharedInstance()->misc.touchOwnedByView)
        return false;
    const Pick pick = findCursors(convertToNodeSpace(touch->getLocation()));
    if (!pick.vertical && !pick.horizontal)
        return false;

    // One selection serves both pairs, so where different cursors cross only the selected one can move.
    const bool isAmbiguous = pick.vertical && pick.horizontal && pick.vertical != pick.horizontal;
    if (!isAmbiguous)
        getCursors().selectedCursor =
            static_cast<std::uint8_t>(pick.vertical ? *pick.vertical : *pick.horizontal);
    // An empty pick equals no index, so a pair out of reach is not dragged. With cursor 1
    // selected, a pick of vertical 0 and horizontal 1 moves the horizontal line alone.
    _isDraggingVertical = pick.vertical == getSelectedCursor();
    _isDraggingHorizontal = pick.horizontal == getSelectedCursor();
    return true;
}

void CursorsLayer::touchMoved(Touch* touch, Event*) {
    if (AppState::sharedInstance()->misc.touchOwnedByView)
        return;
    // The pair is fetched anew on each move, since it may have been switched off during the drag.
    // A move of 20 across a width of 400 adds 0.05.
    if (Positions* pair = getVerticalPair(); pair && _isDraggingVertical)
        moveCursors(*pair, touch->getDelta().x / getContentSize().width);
    if (Positions* pair = getHorizontalPair(); pair && _isDraggingHorizontal)
        moveCursors(*pair, touch->getDelta().y / getContentSize().height);
}

void CursorsLayer::touchEnded(Touch*, Event*) {
    _isDraggingVertical = _isDraggingHorizontal = false;
}

void CursorsLayer::touchCancelled(Touch* touch, Event* event) {
    touchEnded(touch, event);
}

// Drawing

Color3B CursorsLayer::getUsedColor() const {
    const AppState& state = *AppState::sharedInstance();
    if (state.commonSettings.spectrumMode)
        return AppState::CURSORS_SPECTRUM_COLOR;
    switch (state.powerSettings.selectedChannelIndex) {
    case 0:
        return state.powerChannel.color;
    case 1:
        return state.referenceChannel.color;
    default:
        return _cursorColor;
    }
}

void CursorsLayer::draw(Renderer*, const Mat4&, std::uint32_t) {
    constexpr int VERTICAL_DASHES = 40;
    constexpr int HORIZONTAL_DASHES = 50;
    const Size& size = getContentSize();
    // Clearing comes before the early return, or cursors that were switched off would stay on
    // screen.
    _drawNode->clear();
    if (!getCursors().cursorsActive || !isUsableSize(size))
        return;

    const std::size_t selected = getSelectedCursor();
    if (const Positions* pair = getVerticalPair()) {
        for (const std::size_t cursor : {selected, 1 - selected}) {
            const float x = (*pair)[cursor] * size.width;
            // Zero dashes stands for a solid line, which marks the selected cursor.
            drawCursor({x, 0}, {x, size.height}, cursor == selected ? 0 : VERTICAL_DASHES, getUsedColor());
            drawTicks(cursor, x);
        }
    }
    if (const Positions* pair = getHorizontalPair()) {
        const bool showsTime = isOnWaterfall() && AppState::sharedInstance()->commonSettings.spectrumMode;
        const Color3B color = showsTime ? AppState::CURSORS_WATERFALL_HORZ_COLOR : getUsedColor();
        for (const std::size_t cursor : {selected, 1 - selected}) {
            const float y = (*pair)[cursor] * size.height;
            drawCursor({0, y}, {size.width, y}, cursor == selected ? 0 : HORIZONTAL_DASHES, color);
        }
    }
}

void CursorsLayer::drawCursor(const Vec2& from, const Vec2& to, int dashes, const Color3B& color) {
    if (dashes == 0)
        return _drawNode->drawLine(from, to, Color4F(color));
    constexpr float DASH = 0.66f; // of its step
    // A line of 400 in 40 dashes has steps of 10, each with 6.6 drawn and 3.4 left open.
    const Vec2 step = (to - from) / static_cast<float>(dashes);
    for (int i = 0; i < dashes; ++i) {
        const Vec2 start = from + step * static_cast<float>(i);
        _drawNode->drawLine(start, start + step * DASH, Color4F(color));
    }
}

void CursorsLayer::drawTicks(std::size_t cursor, float x) {
    const AppState& state = *AppState::sharedInstance();
    const auto drawTick = [&](std::size_t kind, const Color3B& color) {
        // The tick reaches this far to both sides, so it is 8 wide on a plot of 400.
        const float half = getContentSize().width / 100;
        const float y = state.cursorMeasuredValues.cursorScreenY[kind][cursor];
        // A height that is infinite or not a number gives no tick.
        if (std::isfinite(y))
            _drawNode->drawLine({x - half, y}, {x + half, y}, Color4F(color));
    };
    if (!_spectrumMode)
        return drawTick(0, getUsedColor());
    if (_waterfallMode)
        return;
    // Each line type on display adds a tick in its own wave colour, so one cursor can carry
    // several.
    for (const SpectrumSettings::DisplayWaveType type : state.spectrumSettings.displayWaveTypes) {
        if (!SpectrumSettings::isLine(type))
            continue;
        const std::size_t kind = SpectrumSettings::getKind(type);
        drawTick(kind, state.spectrumSettings.waveColors[kind]);
    }
}
