/*
 * Rebuilds a right-aligned text readout over the plot on each visit. visit() takes the settings
 * from the shared AppState, and setShown() makes the labels opaque or transparent and creates or
 * drops the box behind them. While the readout is shown, loadMeasureToLabels() fills in the texts
 * and layOut() then places them. The order matters: layOut() works from the bounding boxes of the
 * new texts and uses _background, which is null until setShown(true) has run.
 */
#include "analyser/views/accesspoints/SpectrumMeasureLayer.h"

#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/scene/ChannelGuideLayer.h"
#include "analyser/state/AppState.h"
#include "analyser/views/accesspoints/MeasureReadout.h"
#include "engine/scene/LayerColor.h"
#include "engine/text/Label.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace {

struct Metrics {
    float fontSize;
    float lineGap;
    float insetX, insetY; // from the plot's upper right corner to the box's, clear of the level labels
};

constexpr std::array<Metrics, 4> METRICS{
    {{12, 2, 64, 7}, {12, 3, 73, 6}, {16, 3, 74, 12}, {16, 3, 64, 12}}}; // by screen type
constexpr float BOX_MARGIN_X = 4;
constexpr float BOX_MARGIN_Y = 2;
const Color4B TEXT_COLOR(192, 192, 192, 255);
const Color4B BOX_COLOR(26, 26, 26, 166);

const Metrics& getMetrics() {
    return forScreenType(METRICS);
}

} // namespace

SpectrumMeasureLayer* SpectrumMeasureLayer::create() {
    auto* layer = new SpectrumMeasureLayer;
    return finishCreate(layer, layer->init());
}

bool SpectrumMeasureLayer::init() {
    if (!Layer::init())
        return false;
    setLocalZOrder(1); // in front of the channel guide, where the plot has no room below it
    for (Label*& label : _labels) {
        label = Label::createWithTTF("", AppState::FONT_REGULAR, getMetrics().fontSize, Size::ZERO,
                                     TextHAlignment::RIGHT);
        if (!label)
            return false;
        // The position of a label is thus its right edge and top, so longer text grows to the left
        // and layOut() can chain labels from right to left.
        label->setAnchorPoint(Vec2::ANCHOR_TOP_RIGHT);
        label->setTextColor(TEXT_COLOR);
        addChild(label);
    }
    return true;
}

void SpectrumMeasureLayer::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    if (!_visible)
        return;
    const SpectrumSettings& settings = AppState::sharedInstance()->spectrumSettings;
    const SpectrumSettings::DisplayFrequencyBand band = settings.frequencyBand;
    // Other bands, such as 6 GHz, hide the readout even while measuring is enabled.
    const bool shown = settings.enableSsidMeasure &&
                       (band == SpectrumSettings::BAND_2P4GHZ || band == SpectrumSettings::BAND_5GHZ);
    setShown(shown);
    if (shown) {
        loadMeasureToLabels();
        layOut();
    }
    Layer::visit(renderer, parentTransform, parentFlags);
}

void SpectrumMeasureLayer::setShown(bool shown) {
    // Runs on each visit, so the box is touched only on a change, while the labels stay children
    // and merely turn transparent.
    for (Label* label : _labels)
        label->setOpacity(shown ? 255 : 0);
    if (shown && !_background) {
        _background = LayerColor::create(BOX_COLOR);
        addChild(_background, -1);
    } else if (!shown && _background) {
        // The member is cleared along with the removal, since a stale pointer would keep the next
        // setShown(true) from making a new box.
        std::exchange(_background, nullptr)->removeFromParentAndCleanup(true);
    }
}

void SpectrumMeasureLayer::loadMeasureToLabels() {
    const MeasureReadout readout = MeasureReadout::read();
    _labels[NAME]->setString(readout.name);
    _labels[GRADE_TITLE]->setString(readout.gradeTitle);
    _labels[GRADE]->setString(readout.grade);
    // The fallback resets the colour that an earlier grade may have left on the label.
    _labels[GRADE]->setTextColor(readout.gradeColor.value_or(TEXT_COLOR));
    _labels[RSSI]->setString(readout.rssi);
    _labels[RATIOS]->setString(readout.ratios);
}

void SpectrumMeasureLayer::layOut() {
    const Metrics& metrics = getMetrics();
    // With insets of 64 and 7, a plot of 400 by 300 puts the upper right corner of the text at
    // 332, 291.
    const float right = _contentSize.width - metrics.insetX - BOX_MARGIN_X;
    const float top = _contentSize.height - metrics.insetY - BOX_MARGIN_Y;
    // Starts as an empty rectangle at the corner of the first label, so the unions in place() grow
    // to just the area of the texts.
    Rect text(right, top, 0, 0);
    const auto place = [&](Part part, float x, float y) {
        _labels[part]->setPosition(x, y);
        const Rect box = _labels[part]->getBoundingBox();
        text = text.unionWithRect(box);
        return box;
    };

    // The second line is put together from its right end.
    const float secondLine = place(NAME, right, top).getMinY() - metrics.lineGap;
    const Rect rssi = place(RSSI, right, secondLine);
    const Rect grade = place(GRADE, rssi.getMinX(), secondLine);
    const Rect title = place(GRADE_TITLE, grade.getMinX(), secondLine);
    place(RATIOS, right, title.getMinY() - metrics.lineGap);

    const float room = text.getMinY();
    // Moves the text below the buttons as far as there is room. With buttons 30 high, a room of
    // 200 gives a drop of 30 and a lower margin of 2; a room of 20 gives a drop of 20 and no
    // margin.
    const float drop = std::clamp(room, 0.0f, ChannelGuideLayer::getButtonsHeight());
    const float lowerMargin = std::clamp(room - drop, 0.0f, BOX_MARGIN_Y); // as far as the plot reaches
    for (Label* label : _labels)
        label->setPositionY(label->getPositionY() - drop);
    _background->setVisible(!_labels[NAME]->getString().empty());
    // The text area was measured before the labels moved down, so the drop is taken off here as
    // well.
    _background->setPosition(text.origin - Vec2(BOX_MARGIN_X, lowerMargin + drop));
    _background->setContentSize(text.size + Size(2 * BOX_MARGIN_X, lowerMargin + BOX_MARGIN_Y));
}
