/*
 * Draws the channels of the current guide as buttons over the plot, or, once one is picked, dims
 * the rest and shows a popover for it. Touches and button releases change only the selection and
 * the expanded setting. Each visit calls refresh, which compares the present state with the last
 * one and, on a difference, rebuilds the picture and hands the zoom to the accessory. While a
 * finger drags, the picture follows but the zoom waits for the touch to end. Channel edges are in
 * kHz here, band ranges and zoom limits in MHz.
 */
#include "analyser/scene/ChannelGuideLayer.h"

#include "analyser/Program.h"
#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/popovers/SwallowTouches.h"
#include "analyser/state/AppState.h"
#include "analyser/state/ChannelGuide.h"
#include "analyser/views/plot/TouchListening.h"
#include "engine/renderer/Texture2D.h"
#include "engine/scene/DrawNode.h"
#include "engine/sprites/Sprite.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/controls/Button.h"

#include <algorithm>
#include <cmath>

using engine::Rect;
using engine::Size;
using engine::Vec2;
using Guide = ChannelGuideLayer::Guide;
namespace ui = engine::ui;

namespace {

// The dimming covers the buttons, while the icon stays above it and the popover above everything
// else.
enum Order { ORDER_BUTTON = 1, ORDER_DIMMING = 2, ORDER_ICON = 10, ORDER_POPOVER = 100 };

struct Metrics {
    float buttonHeight;
    float rowGap;
    float fontSize;
    float smallFontSize;
};
constexpr std::array<Metrics, 4> METRICS_BY_SCREEN_TYPE{
    {{21, 3, 10, 5}, {25, 5, 13, 8}, {35, 5, 20, 12}, {35, 5, 16, 12}}};

constexpr float KHZ_PER_MHZ = 1000;
constexpr float CUSTOM_BUTTON_WIDENING = 500; // kHz on each side
constexpr float TOUCH_BAND_WIDENING = 1000;   // kHz

struct Span {
    float low = 0;
    float high = 0;
};

Span getEdges(Guide guide, unsigned short channel) {
    Span edges;
    AppState::getChannelFrequencyBoundary(guide, channel, &edges.low, &edges.high);
    return edges;
}

/// From kHz to points, with the guide's band laid across the width.
Span toPoints(const Span& span, Guide guide, float width, float bandWidening = 0) {
    // With a band from 2400000 to 2500000 kHz on 1000 points, the scale is 0.01, and a channel
    // from 2426000 to 2448000 lies at 260 to 480. The widening enlarges only the divisor. Callers
    // look the guide up first, since an unknown one has no band to divide by.
    Span band;
    ChannelGuideLayer::getFrequencyRange(guide, &band.low, &band.high);
    const float scale = width / (band.high - band.low + bandWidening);
    return {(span.low - band.low) * scale, (span.high - band.low) * scale};
}

// Returned by reference, so that the icon's touch handler can flip the setting itself.
Shared<bool>& isExpanded() {
    return AppState::sharedInstance()->spectrumSettings.channelGuideExpanded;
}

bool canZoom() {
    AppState& state = *AppState::sharedInstance();
    return state.misc.isAccessoryConnected && state.getAccessoryInfo().supportsRssiZoom;
}

} // namespace

ChannelGuideLayer* ChannelGuideLayer::create() {
    auto* layer = new ChannelGuideLayer;
    return engine::finishCreate(layer, layer->init());
}

bool ChannelGuideLayer::init() {
    constexpr float LINE_WIDTH = 2;
    _icon = engine::Sprite::create("ExpandShrinkIcon.png");
    _dimming = engine::DrawNode::create(LINE_WIDTH);
    if (!Layer::init() || !_icon || !_dimming)
        return false;
    _icon->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
    addChild(_icon, ORDER_ICON);
    addChild(_dimming, ORDER_DIMMING);
    listen();
    return true;
}

// The flag lives in the shared state and would outlast the layer; getButtonsHeight returns 0 for
// as long as it is set.
void ChannelGuideLayer::onExit() {
    AppState::sharedInstance()->misc.isChannelGuidePopoverShown = false;
    ClippedLayer::onExit();
}

// Guides

Guide ChannelGuideLayer::getChannelGuide() {
    const SpectrumSettings& settings = AppState::sharedInstance()->spectrumSettings;
    switch (settings.frequencyBand) {
    case SpectrumSettings::BAND_2P4GHZ:
        return settings.channelGuide2p4GHz;
    case SpectrumSettings::BAND_5GHZ:
        return settings.channelGuide5GHz;
    case SpectrumSettings::BAND_6GHZ:
        return settings.channelGuide6E;
    default:
        return SpectrumSettings::GUIDE_NONE;
    }
}

void ChannelGuideLayer::getFrequencyRange(Guide guide, float* low, float* high) {
    // Relies on the order of the enum: the 2.4 GHz guides come before the 5 GHz ones, and those
    // before the 6 GHz ones. A new guide must be put among those of its band.
    const auto band = guide >= SpectrumSettings::GUIDE_6E_80MHZ     ? SpectrumSettings::BAND_6GHZ
                      : guide >= SpectrumSettings::GUIDE_5GHZ_20MHZ ? SpectrumSettings::BAND_5GHZ
                                                                    : SpectrumSettings::BAND_2P4GHZ;
    const FrequencyRange range = ChannelGuide::find(guide) ? getBandRange(band, {}) : FrequencyRange{};
    // Either pointer may be null if that edge is not wanted.
    if (low)
        *low = range.low * KHZ_PER_MHZ;
    if (high)
        *high = range.high * KHZ_PER_MHZ;
}

std::vector<unsigned short> ChannelGuideLayer::getChannelsFromChannelGuide(Guide guide) {
    return AppState::getChannelsFromChannelGuide(guide);
}

int ChannelGuideLayer::getNumRowsForChannelGuide(Guide guide) {
    return AppState::getNumRowsForChannelGuide(guide);
}

// The height that the rows take up, for what has to make room for them: 3 rows of 25 with gaps of
// 5 need 90. It is 0 when no buttons are shown, which includes the time when a popover stands in
// their place.
float ChannelGuideLayer::getButtonsHeight() {
    const ChannelGuide* guide = ChannelGuide::find(getChannelGuide());
    if (!guide || !isExpanded() || AppState::sharedInstance()->misc.isChannelGuidePopoverShown)
        return 0;
    const Metrics& metrics = forScreenType(METRICS_BY_SCREEN_TYPE);
    return static_cast<float>(guide->rows) * (metrics.buttonHeight + metrics.rowGap);
}

void ChannelGuideLayer::getChannelFrequencyBoundary(Guide guide, unsigned short channel, float* low,
                                                    float* high) {
    AppState::getChannelFrequencyBoundary(guide, channel, low, high);
}

// The picture

Rect ChannelGuideLayer::getClipRect() const {
    // One point taller than the layer, so that what is drawn along its upper edge is not cut.
    return {Vec2::ZERO, getContentSize() + Size(0, 1)};
}

void ChannelGuideLayer::visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
                              std::uint32_t parentFlags) {
    refresh(); // here, since a child that is added in draw shows a frame late
    ClippedLayer::visit(renderer, parentTransform, parentFlags);
}

void ChannelGuideLayer::refresh() {
    AppState& state = *AppState::sharedInstance();
    const SpectrumSettings& settings = state.spectrumSettings;
    const std::array<Guide, 3> guides{settings.channelGuide2p4GHz, settings.channelGuide5GHz,
                                      settings.channelGuide6E};
    // A channel number means something only within its guide, so a change to any of the three
    // guides drops the selection. This has to happen before the present state is put together,
    // which includes the selection.
    if (_previous && _previous->guides != guides)
        _selectedChannel.reset();
    // canZoom is part of the state so that connecting or losing an accessory also leads to
    // handOverZoom.
    const PreviousState present{guides, isExpanded(), _selectedChannel, canZoom()};
    if (present == _previous && !_forceRefresh)
        return;
    _previous = present;
    _forceRefresh = false;

    updateIcon(present.expanded);
    const bool picked = present.expanded && _selectedChannel;
    // showChannelButtons fills the buttons from the front and returns how many it used; the loop
    // removes the surplus from the back. With a channel picked the count is 0, and all of them go.
    for (const std::size_t count = picked ? 0 : showChannelButtons(); _buttons.size() > count;
         _buttons.pop_back())
        _buttons.back()->removeFromParent();
    if (picked)
        showChannelPopover();
    else
        hideChannelPopover();
    state.misc.isChannelGuidePopoverShown = picked;
    // During a drag the selection can change from frame to frame. touchEnded then forces one more
    // refresh, which sends the final channel even if nothing else has changed.
    if (!_touchActive)
        handOverZoom(picked);
}

void ChannelGuideLayer::updateIcon(bool expanded) {
    const Size image = _icon->getTexture()->getContentSize();
    // The image holds two pictures side by side: the left half for the collapsed state, the right
    // half for the expanded one.
    _icon->setTextureRect({expanded ? image.width / 2 : 0, 0, image.width / 2, image.height});
    _icon->setPosition(0, getContentSize().height);
    // Without a guide there is nothing to expand. The icon only turns invisible, so
    // expandShrinkSpriteTouchBegan has to refuse its touches as well.
    _icon->setOpacity(getChannelGuide() == SpectrumSettings::GUIDE_NONE ? 0 : 255);
}

std::size_t ChannelGuideLayer::showChannelButtons() {
    const Guide guide = getChannelGuide();
    const ChannelGuide* found = ChannelGuide::find(guide);
    if (!found || !isExpanded())
        return 0;
    const Metrics& metrics = forScreenType(METRICS_BY_SCREEN_TYPE);
    const bool custom = guide == SpectrumSettings::GUIDE_CUSTOM;
    const bool narrow = custom || guide == SpectrumSettings::GUIDE_5GHZ_20MHZ;
    const float widening = custom ? CUSTOM_BUTTON_WIDENING : 0;
    const Size& size = getContentSize();

    for (std::size_t index = 0; index < found->channels.size(); ++index) {
        const unsigned short channel = found->channels[index];
        const Span edges = getEdges(guide, channel);
        // The buttons of a custom guide reach 500 kHz further on both sides than their channels
        // do.
        const Span x = toPoints({edges.low - widening, edges.high + widening}, guide, size.width);
        // Channels are dealt out to the rows in turn, so that neighbours that overlap get
        // different rows. With 3 rows, indexes 0, 3 and 6 share the top one.
        const auto row = static_cast<float>(index % static_cast<std::size_t>(found->rows));
        ui::Button* button = getButton(index);
        button->setTag(channel);
        button->setTitleFontSize(narrow ? metrics.smallFontSize : metrics.fontSize);
        button->setTitleText(std::to_string(channel));
        button->setContentSize({x.high - x.low, metrics.buttonHeight});
        // The anchor is the top left corner, and each row has its gap above it. With a height of
        // 25 and a gap of 5, row 0 starts 5 below the top and row 1 starts 35 below.
        button->setPosition(
            Vec2(x.low, size.height - row * metrics.buttonHeight - (row + 1) * metrics.rowGap));
    }
    return found->channels.size();
}

// Reuses a button or appends one, so the index may be at most the present number of buttons;
// counting up from 0, as showChannelButtons does, keeps to that.
ui::Button* ChannelGuideLayer::getButton(std::size_t index) {
    if (index < _buttons.size())
        return _buttons[index];
    ui::Button* button = ui::Button::create("ChannelGuideButton.png");
    button->setScale9Enabled(true);
    button->setTitleFontName(AppState::FONT_REGULAR);
    button->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
    button->getRendererNormal()->setBlendFunc(engine::BlendFunc::ALPHA_NON_PREMULTIPLIED);
    button->setZoomScale(0);
    // The channel is read from the tag at release, not captured, because a reused button may stand
    // for another channel by then. Picking only sets the selection; the next refresh swaps the
    // buttons for the popover.
    onRelease(button, [this, button] {
        if (isExpanded())
            _selectedChannel = button->getTag();
    });
    addChild(button, ORDER_BUTTON);
    return _buttons.emplace_back(button);
}

void ChannelGuideLayer::showChannelPopover() {
    // Clears the earlier dimming first, since the draw node would otherwise gather the areas of
    // every channel passed during a drag.
    hideChannelPopover();
    const Guide guide = getChannelGuide();
    const ChannelGuide* found = ChannelGuide::find(guide);
    // A selection that the current guide does not contain shows neither dimming nor popover.
    if (!found || !_selectedChannel || !found->contains(*_selectedChannel))
        return;
    const Size& size = getContentSize();
    const Span edges = getEdges(guide, *_selectedChannel);
    const Span x = toPoints(edges, guide, size.width);

    constexpr float OVERHANG = 10; // so that the outer edges are cut off
    for (const Span& dimmed : {Span{-OVERHANG, x.low}, Span{x.high, size.width + OVERHANG}}) {
        _dimming->drawSolidRect({dimmed.low, 0}, {dimmed.high, size.height}, {0.1f, 0.1f, 0.1f, 0.65f});
        _dimming->drawRect({dimmed.low, 0}, {dimmed.high, size.height}, engine::Color4F::WHITE);
    }

    _popover = ChannelGuidePopoverLayer::create();
    if (!_popover)
        return;
    _popover->setDelegate(this);
    _popover->setInfo(guide, *_selectedChannel, edges.low / KHZ_PER_MHZ, edges.high / KHZ_PER_MHZ);
    constexpr float GAP = 2;
    const Size& panel = _popover->getContentSize();
    // Left of the channel if it fits, else right, else at the layer's left edge. With 800 points,
    // a panel of 200 and a gap of 2, a channel at 300 to 400 puts it at 98, and one at 100 to 200
    // puts it at 202.
    const float left = x.low >= panel.width + GAP                 ? x.low - GAP - panel.width
                       : size.width >= x.high + GAP + panel.width ? x.high + GAP
                                                                  : 0;
    _popover->setPosition(std::round(left), std::round((size.height - panel.height) / 2));
    addChild(_popover, ORDER_POPOVER);
}

// Can be called with nothing on show; it then only clears the dimming.
void ChannelGuideLayer::hideChannelPopover() {
    _dimming->clear();
    if (_popover)
        _popover->removeFromParent();
    _popover = nullptr;
}

void ChannelGuideLayer::handOverZoom(bool picked) const {
    AppState& state = *AppState::sharedInstance();
    // Stored in any case: the next accessory must not be limited to a channel that is no longer on show.
    ChannelZoom zoom;
    if (picked && canZoom()) {
        // The selection can be read unchecked: refresh passes picked as true only when there is
        // one.
        const Span edges = getEdges(getChannelGuide(), *_selectedChannel);
        zoom = {true, edges.low / KHZ_PER_MHZ, edges.high / KHZ_PER_MHZ, {}};
        for (const auto channel :
             AppState::getPrimaryWifiChannelsFromChannelGuide(getChannelGuide(), *_selectedChannel))
            zoom.zoomChannels.push_back(channel);
    }
    // Read before the new zoom overwrites it. Settings go out for a picked channel, and also when
    // an earlier zoom has to be lifted; otherwise the accessory hears nothing.
    const bool wasZoomed = state.getChannelZoom().channelZoomActive;
    state.setChannelZoom(zoom);
    if (canZoom() && (picked || wasZoomed))
        program::sendSettings();
}

// Touches

void ChannelGuideLayer::listen() {
    // Swallowing applies only to touches that touchBegan accepts; the others go on to whatever
    // lies beneath. The icon has a listener of its own.
    listenToTouches(*this)->setSwallowTouches(true);
    auto* icon =
        swallowTouches(_icon, std::bind_front(&ChannelGuideLayer::expandShrinkSpriteTouchBegan, this));
    icon->onTouchEnded = std::bind_front(&ChannelGuideLayer::expandShrinkSpriteTouchEnded, this);
}

bool ChannelGuideLayer::expandShrinkSpriteTouchBegan(engine::Touch* touch, engine::Event*) {
    return isTouchInside(_icon, touch) && getChannelGuide() != SpectrumSettings::GUIDE_NONE;
}

void ChannelGuideLayer::expandShrinkSpriteTouchEnded(engine::Touch*, engine::Event*) {
    isExpanded() = !isExpanded();
    // Expanding starts without a selection, so the buttons come first and not the popover of a
    // channel picked earlier.
    if (isExpanded())
        _selectedChannel.reset();
}

bool ChannelGuideLayer::touchBegan(engine::Touch* touch, engine::Event* event) {
    // Dragging works only while a channel is picked. Until then the layer declines the touch.
    if (!isTouchInside(this, touch) || !isExpanded() || !_selectedChannel)
        return false;
    // Treated as a first move, so that a plain tap already jumps to the channel under it.
    touchMoved(touch, event);
    return true;
}

void ChannelGuideLayer::touchMoved(engine::Touch* touch, engine::Event*) {
    _touchActive = true;
    const Guide guide = getChannelGuide();
    const ChannelGuide* found = ChannelGuide::find(guide);
    if (!found || !isExpanded() || !_selectedChannel)
        return;
    const float x = convertTouchToNodeSpace(touch).x;
    // Picks the channel whose middle is nearest to the finger; of two equally near, the earlier in
    // the list wins. The list must not be empty, as min needs at least one element.
    _selectedChannel = std::ranges::min(found->channels, {}, [&](unsigned short channel) {
        const Span span =
            toPoints(getEdges(guide, channel), guide, getContentSize().width, TOUCH_BAND_WIDENING);
        return std::fabs((span.low + span.high) / 2 - x);
    });
}

void ChannelGuideLayer::touchEnded(engine::Touch*, engine::Event*) {
    _touchActive = false;
    _forceRefresh = true; // only now does the accessory hear of the channel
}

void ChannelGuideLayer::touchCancelled(engine::Touch*, engine::Event*) {
    _touchActive = false;
}
