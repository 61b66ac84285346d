/*
 * Lays text legends over a plot and counts touches. update moves the fade; visit has the show
 * methods fill the pool of tags from the front, removes the tags left over and then draws the
 * children. _tagsShown is the position in the pool: showTag takes the tag there, or has addTag
 * make one. The touch count is independent of this and ends in multiTouchInProgress of the shared
 * state.
 */
#include "analyser/views/plot/OverlayLayer.h"

#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/state/AppState.h"
#include "analyser/views/plot/TouchListening.h"
#include "engine/scene/LayerColor.h"
#include "engine/text/Label.h"

#include <algorithm>

using namespace engine;
using Misc = MiscellaneousSettingsAndInfo;

namespace {

constexpr float FADE_TIME = 0.25f; // seconds
constexpr Color4B BOX_COLOR(26, 26, 26, 255);
constexpr float BOX_OPACITY = 0.85f; // the brightest trace must not drown the text
constexpr Vec2 PADDING(4, 2);        // of a box around its text

struct Style {
    float fontSize;
    float boxMargin;
};
constexpr std::array<Style, 4> STYLES{{{10, 2}, {12, 1}, {12, 2}, {10, 2}}}; // by screen type

struct BandEdges {
    const char* start;
    const char* end;
};
constexpr BandEdges EDGES_2P4GHZ{"2.4 GHz", "2.5 GHz"};
constexpr BandEdges EDGES_5GHZ{"5.145 GHz", "5.860 GHz"};
constexpr BandEdges EDGES_6GHZ{"5.925 GHz", "7.125 GHz"};
constexpr BandEdges EDGES_SUB1GHZ[] = {{"902 MHz", "928 MHz"}, {"755 MHz", "787 MHz"}, {"862 MHz", "869 MHz"},
                                       {"916 MHz", "928 MHz"}, {"917 MHz", "924 MHz"}, {"866 MHz", "928 MHz"},
                                       {"299 MHz", "345 MHz"}, {"387 MHz", "464 MHz"}}; // by region

// The flags are tried in this order and the first one set wins; without any there are no edges to
// show.
const BandEdges* findBandEdges(const OverlayLayer& overlay) {
    if (overlay.getIs2_4GHz())
        return &EDGES_2P4GHZ;
    if (overlay.getIs5GHz())
        return &EDGES_5GHZ;
    if (overlay.getIs6E())
        return &EDGES_6GHZ;
    if (!overlay.getIsSub1GHz())
        return nullptr;
    // An index outside the table falls back to the first region, even a negative one, which
    // becomes huge as size_t.
    const std::size_t region = AppState::sharedInstance()->spectrumSettings.sub1GHzBand;
    return &EDGES_SUB1GHZ[region < std::size(EDGES_SUB1GHZ) ? region : 0];
}

bool showsWatts() {
    return AppState::sharedInstance()->commonSettings.units != CommonSettings::UNITS_DBM;
}

} // namespace

OverlayLayer* OverlayLayer::create() {
    auto* layer = new OverlayLayer;
    return finishCreate(layer, layer->init());
}

bool OverlayLayer::init() {
    const Style& style = forScreenType(STYLES);
    _fontSize = style.fontSize;
    _boxMargin = style.boxMargin;
    Label* sample = Label::createWithTTF("0", AppState::FONT_REGULAR, _fontSize);
    if (!Layer::init() || !sample)
        return false;
    _boxHeight = sample->getContentSize().height + 2 * PADDING.y;
    listenToTouches(*this);
    return true;
}

void OverlayLayer::onEnter() {
    _touchCount = 0;
    Layer::onEnter();
    scheduleUpdate();
}

void OverlayLayer::onExit() {
    _touchCount = 0;
    Layer::onExit();
    unscheduleUpdate();
}

// Touches

bool OverlayLayer::touchBegan(Touch*, Event*) {
    ++_touchCount;
    reportTouchCount();
    return true;
}

void OverlayLayer::touchEnded(Touch* touch, Event* event) {
    touchCancelled(touch, event);
    reportTouchCount();
}

void OverlayLayer::touchCancelled(Touch*, Event*) {
    // The count can already be 0 when a touch ends, since onEnter and onExit reset it. Below 0 it
    // would swallow the touches that follow.
    _touchCount = std::max(_touchCount - 1, 0);
}

void OverlayLayer::reportTouchCount() const {
    AppState::sharedInstance()->misc.multiTouchInProgress = _touchCount > 2;
}

// Legends

void OverlayLayer::update(float dt) {
    Layer::update(dt);
    const float step = AppState::sharedInstance()->commonSettings.showXYLegends ? dt : -dt;
    // A full fade takes 0.25 s either way, so a frame of 0.05 s moves it by 0.2.
    _fade = std::clamp(_fade + step / FADE_TIME, 0.0f, 1.0f);
}

void OverlayLayer::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    // Not in draw: children that are added there wait for the next frame.
    _tagsShown = 0;
    if (_fade > 0 && isUsableSize(getContentSize()))
        showLegends();
    // With the fade at 0 no tag was taken, so this empties the pool.
    removeTagsFrom(_tagsShown);
    Layer::visit(renderer, parentTransform, parentFlags);
}

void OverlayLayer::showLegends() {
    if (_isSpectrumMode && _showFreqLabel)
        showBandEdges();
    if (!_isSpectrumMode)
        showPowerLevels();
    // A waterfall has time along its height, so ages replace the levels. In the power view this
    // flag adds the ages to its two levels.
    if (_waterfallMode)
        showAges();
    else if (_isSpectrumMode)
        showLevels();
}

void OverlayLayer::showBandEdges() {
    const BandEdges* edges = findBandEdges(*this);
    if (!edges)
        return;
    const float width = getContentSize().width;
    showTag(edges->start, Vec2::ANCHOR_BOTTOM_LEFT, PADDING, {_boxMargin, _boxMargin});
    showTag(edges->end, Vec2::ANCHOR_BOTTOM_RIGHT, {width - PADDING.x, PADDING.y},
            {width - _boxMargin, _boxMargin});
}

LegendLimits OverlayLayer::getLimits() const {
    // With a margin of 2 and a box height of 16 this is 2 + 8 + 2 = 12. The frequency boxes then
    // reach from 2 to 18, and the lowest middle becomes 28, whose box starts at 20, two points
    // above them.
    const float toEdge = _boxMargin + _boxHeight / 2 + PADDING.y;
    return {toEdge + (_showFreqLabel ? _boxHeight : 0), getContentSize().height - toEdge};
}

void OverlayLayer::showLevels() {
    AppState& state = *AppState::sharedInstance();
    const float attenuation = state.getAttenuation();
    // Adding the attenuation to both ends changes the numbers but not the scale: -100 to -10 with
    // an attenuation of 20 becomes -80 to 10.
    const LevelAxis axis{state.misc.rssiLimitLow + attenuation, state.misc.rssiLimitHigh + attenuation,
                         getContentSize().height};
    const bool isCramped = state.misc.screenType == Misc::SCREEN_0 &&
                           state.spectrumSettings.displayMode == SpectrumSettings::MODE_BOTH;
    const float right = getContentSize().width - _boxMargin;
    for (const Legend& legend : getLevelLegends(axis, isCramped ? 20 : 10, getLimits(), showsWatts()))
        showTag(legend.text, Vec2::ANCHOR_MIDDLE_RIGHT, {right - PADDING.x, legend.y}, {right, legend.y});
}

void OverlayLayer::showPowerLevels() {
    AppState& state = *AppState::sharedInstance();
    const AccessoryInfo info = state.getAccessoryInfo();
    const float attenuation = state.getAttenuation();
    const float right = getContentSize().width - _boxMargin;
    const float top = getContentSize().height;
    // A level of NaN gives an empty text, for which showTag shows nothing.
    showTag(getExactLevelText(info.powerMinLevel + attenuation, showsWatts()), Vec2::ANCHOR_BOTTOM_RIGHT,
            {right - PADDING.x, PADDING.y}, {right, 0});
    showTag(getExactLevelText(info.powerMaxLevel + attenuation, showsWatts()), Vec2::ANCHOR_TOP_RIGHT,
            {right - PADDING.x, top - PADDING.y}, {right, top});
}

void OverlayLayer::showAges() {
    const std::int64_t range = AppState::sharedInstance()->misc.displayTimeRange;
    for (const Legend& legend : getAgeLegends(range, getContentSize().height, getLimits()))
        showTag(legend.text, Vec2::ANCHOR_MIDDLE_LEFT, {_boxMargin + PADDING.x, legend.y},
                {_boxMargin, legend.y});
}

// The pool of tags

bool OverlayLayer::addTag() {
    const Tag tag{Label::createWithTTF("", AppState::FONT_REGULAR, _fontSize),
                  LayerColor::create(BOX_COLOR, 0, 0)};
    if (!tag.label || !tag.box)
        return false;
    tag.label->setColor(Color3B::GRAY);
    // A layer ignores its anchor for positioning by default, but showTag needs it to line up the
    // box with its label.
    tag.box->setIgnoreAnchorPointForPosition(false);
    addChild(tag.box);
    addChild(tag.label);
    _tags.push_back(tag);
    return true;
}

void OverlayLayer::showTag(const std::string& text, const Vec2& anchor, const Vec2& labelPosition,
                           const Vec2& boxPosition) {
    // An empty text uses up no tag. The pool grows only when all its tags are taken in this frame.
    if (text.empty() || (_tagsShown == _tags.size() && !addTag()))
        return;
    const auto [label, box] = _tags[_tagsShown++];
    label->setString(text);
    label->setAnchorPoint(anchor);
    label->setPosition(labelPosition);
    label->setOpacity(static_cast<std::uint8_t>(_fade * 255));
    // The size follows from the label, so its string must be set before: a text of 40 by 12 gets a
    // box of 48 by 16.
    box->setContentSize(label->getContentSize() + Size(2 * PADDING.x, 2 * PADDING.y));
    box->setAnchorPoint(anchor);
    box->setPosition(boxPosition);
    box->setOpacity(static_cast<std::uint8_t>(_fade * 255 * BOX_OPACITY));
}

void OverlayLayer::removeTagsFrom(std::size_t index) {
    // Removing from the back leaves the tags before index in their places; a pool that is no
    // longer than index stays as it is.
    for (; _tags.size() > index; _tags.pop_back()) {
        removeChild(_tags.back().label, true);
        removeChild(_tags.back().box, true);
    }
}

void OverlayLayer::clearDrawings() {
    // _tagsShown can exceed the emptied pool until the next visit, which sets it to 0 before
    // showTag reads it.
    removeTagsFrom(0);
}
