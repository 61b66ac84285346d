/*
 * Builds a panel of fixed size and fills in a channel's name and frequencies on request. init
 * measures two placeholder texts and derives the size and each child's place from them, so that
 * setInfo has only strings to change. The panel takes the touches that begin inside it. Releasing
 * the button and touching near it both lead to close, which tells the delegate before the layer
 * leaves its parent.
 */
#include "analyser/scene/ChannelGuidePopoverLayer.h"

#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/popovers/SwallowTouches.h"
#include "analyser/state/AppState.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ImageView.h"

#include <algorithm>

using engine::Label;
using engine::Rect;
using engine::Size;
using engine::Vec2;
namespace ui = engine::ui;

namespace {

constexpr float LINE_GAP = 5;
constexpr float SIDE_MARGIN = 10;
constexpr float END_MARGIN = 14; // above and below

// The inset is the distance of the close button from the upper and the right edge alike.
struct Metrics {
    float fontSize;
    float closeInset;
};
constexpr std::array<Metrics, 4> METRICS_BY_SCREEN_TYPE{{{16, 5}, {14, 5}, {18, 2}, {18, 2}}};

// setInfo uses the guide itself as the index, so the keys must stand in the order of the guide's
// values.
constexpr const char* TITLES_BY_GUIDE[] = {"",
                                           "CHANNEL_GUIDE_POPOVER_B",
                                           "CHANNEL_GUIDE_POPOVER_G",
                                           "CHANNEL_GUIDE_POPOVER_2_4GHZ_20MHZ",
                                           "CHANNEL_GUIDE_POPOVER_2_4GHZ_40MHZ_BELOW",
                                           "CHANNEL_GUIDE_POPOVER_2_4GHZ_40MHZ_ABOVE",
                                           "CHANNEL_GUIDE_POPOVER_ZIGBEE",
                                           "CHANNEL_GUIDE_POPOVER_SES_CUSTOM",
                                           "CHANNEL_GUIDE_POPOVER_5GHZ_20MHZ",
                                           "CHANNEL_GUIDE_POPOVER_5GHZ_40MHZ",
                                           "CHANNEL_GUIDE_POPOVER_5GHZ_80MHZ",
                                           "CHANNEL_GUIDE_POPOVER_5GHZ_160MHZ",
                                           "CHANNEL_GUIDE_POPOVER_6E_80MHZ",
                                           "CHANNEL_GUIDE_POPOVER_6E_160MHZ"};

} // namespace

ChannelGuidePopoverLayer* ChannelGuidePopoverLayer::create() {
    auto* layer = new ChannelGuidePopoverLayer;
    return engine::finishCreate(layer, layer->init());
}

bool ChannelGuidePopoverLayer::init() {
    const Metrics& metrics = forScreenType(METRICS_BY_SCREEN_TYPE);
    // The placeholders stand for the longest texts expected. A longer one set later does not widen
    // the panel.
    _title = Label::createWithTTF("XXXXXXXXXXXXXXX", AppState::FONT_BOLD, metrics.fontSize);
    _range = Label::createWithTTF("XXXXMHZ - XXXXMHZ", AppState::FONT_BOLD, metrics.fontSize);
    if (!Layer::init() || !_title || !_range)
        return false;
    const Size title = _title->getContentSize();
    const Size range = _range->getContentSize();
    // The wider text sets the width. With a title of 120 by 20 and a range of 150 by 20 the panel
    // is 170 wide and 20 + 5 + 20 + 28 = 73 high.
    const Size size(std::max(title.width, range.width) + 2 * SIDE_MARGIN,
                    title.height + LINE_GAP + range.height + 2 * END_MARGIN);
    setContentSize(size);

    auto* background = ui::ImageView::create("MenuBackground.png");
    background->setScale9Enabled(true);
    background->setContentSize(size);
    auto* closeButton = ui::Button::create("close_icon.png");
    onRelease(closeButton, [this] { close(); });
    _closeButton = closeButton;

    const auto add = [this](Node* child, const Vec2& anchor, const Vec2& position) {
        child->setAnchorPoint(anchor);
        child->setPosition(position);
        addChild(child);
    };
    add(background, Vec2::ANCHOR_BOTTOM_LEFT, Vec2::ZERO);
    add(closeButton, Vec2::ANCHOR_TOP_RIGHT,
        {size.width - metrics.closeInset, size.height - metrics.closeInset});
    // The title hangs on its bottom middle and so stays centred whatever its length, while the
    // range starts at the left margin and grows to the right.
    add(_title, Vec2::ANCHOR_MIDDLE_BOTTOM, {size.width / 2, END_MARGIN + range.height + LINE_GAP});
    add(_range, Vec2::ANCHOR_BOTTOM_LEFT, {SIDE_MARGIN, END_MARGIN});

    swallowTouches(this, [this](engine::Touch* touch, engine::Event*) { return touchBegan(touch); });
    return true;
}

void ChannelGuidePopoverLayer::setInfo(SpectrumSettings::ChannelGuide guide, unsigned short channel,
                                       float lowMHz, float highMHz) {
    // A guide without an entry gets an empty title instead of a read past the table: with 14
    // entries, 13 is the last value accepted.
    const bool known = guide > SpectrumSettings::GUIDE_NONE && guide < std::ssize(TITLES_BY_GUIDE);
    // The translated text is itself the format that takes the channel number.
    _title->setString(
        known ? AppState::string_format(AppState::getLocalizedString(TITLES_BY_GUIDE[guide]), channel) : "");
    _range->setString(AppState::string_format("%.0fMHz - %.0fMHz", lowMHz, highMHz));
}

void ChannelGuidePopoverLayer::close() {
    if (_delegate)
        _delegate->channelGuidePopoverWillClose(this);
    // Leaving the parent may release the last reference to the layer, so this comes last and no
    // member is used after it.
    removeFromParent();
}

bool ChannelGuidePopoverLayer::touchBegan(engine::Touch* touch) {
    if (!isTouchInside(this, touch))
        return false;
    const Rect button = _closeButton->getBoundingBox();
    // The button answers to twice its size, half a button further on each side: one of 20 by 20 at
    // (100, 50) reacts from (90, 40) to (130, 80). Its bounding box is in this layer's
    // coordinates, hence the conversion of the touch.
    const Rect nearButton(button.origin - Vec2(button.size.width, button.size.height) / 2, button.size * 2);
    if (nearButton.containsPoint(convertTouchToNodeSpace(touch)))
        close();
    return true;
}
