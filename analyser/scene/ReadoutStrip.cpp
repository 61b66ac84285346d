/*
 * Shows the readouts as one label each, kept in the order of the Readout enumeration so that
 * texts, places and labels share an index. updateTexts() refreshes what the labels say and
 * layOut() sets the fade, the visibility and the positions. Texts are not refreshed while the
 * strip is hidden, so layOut() catches up when it reappears.
 */
#include "analyser/scene/ReadoutStrip.h"

#include "analyser/state/AppState.h"
#include "engine/director/Director.h"
#include "engine/text/Label.h"

#include <algorithm>

using engine::Label;

ReadoutStrip* ReadoutStrip::create(float height) {
    auto* strip = new ReadoutStrip;
    return engine::finishCreate(strip, strip->initWithHeight(height));
}

bool ReadoutStrip::initWithHeight(float height) {
    const auto makeLabel = [height](const std::string& text) {
        // Lines of a stack of three stand a quarter of the height apart, so a font of a fifth fits
        // between them.
        return Label::createWithTTF(text, AppState::FONT_REGULAR, height / 5);
    };
    for (std::size_t readout = 0; readout < _labels.size(); ++readout) {
        _labels[readout] = makeLabel(_readouts.entries[readout].text);
        if (!_labels[readout])
            return false;
        addChild(_labels[readout]);
    }

    // Columns are sized by sample texts, not by the current ones, so they stay put while values
    // change. A longer text format needs a longer sample here.
    const auto widthOf = [&](const std::string& text) { return makeLabel(text)->getContentSize().width; };
    _layout = {.strip = {0, height},
               .amplitudeScaleWidth = widthOf("A:XX.XXdB/div"),
               .timeScaleWidth = widthOf("Hz:XX.XXGHz/div"),
               .triggerStatusWidth =
                   widthOf(AppState::getLocalizedString("MAIN_SCENE_LABEL_UNCERTAIN_TRIGGER")),
               .atTimeWidth = widthOf("@Hz: 2500 MHz"),
               .deltaTimeWidth = widthOf("ΔHz: 2500 MHz"),
               .atAmplitudeWidth = widthOf("@dBm: -XXX.XX0dBm"),
               .deltaAmplitudeWidth = widthOf("ΔdBm: -XXX.XXdBm")};
    setCascadeOpacityEnabled(true);
    setVisible(false);
    return true;
}

void ReadoutStrip::updateTexts() {
    if (!isVisible())
        return;
    constexpr float FRAME = 2; // around the plot
    const engine::Size window = _director->getVisibleSize();
    _readouts.update(*AppState::sharedInstance(),
                     {window.width - FRAME, window.height - _layout.strip.height - FRAME});
    for (std::size_t readout = 0; readout < _labels.size(); ++readout) {
        _labels[readout]->setString(_readouts.entries[readout].text);
        _labels[readout]->setTextColor(engine::Color4B(_readouts.entries[readout].color));
    }
}

void ReadoutStrip::layOut(float opacity, float handleWidth) {
    const bool wasVisible = isVisible();
    setOpacity(static_cast<std::uint8_t>(std::clamp(opacity, 0.0f, 1.0f) * 255));
    // An opacity below 1/255 truncates to zero and counts as hidden.
    setVisible(getOpacity() != 0);
    if (!isVisible())
        return;
    // This must follow setVisible(), because updateTexts() returns at once while the strip is
    // hidden.
    if (!wasVisible)
        updateTexts();

    setPosition(_director->getVisibleOrigin());
    _layout.strip.width = _director->getVisibleSize().width;
    _layout.handleWidth = handleWidth;
    const ReadoutLayout::Places places = _layout.place(*AppState::sharedInstance());
    for (std::size_t readout = 0; readout < _labels.size(); ++readout) {
        _labels[readout]->setVisible(places[readout].has_value());
        if (places[readout])
            _labels[readout]->setPosition(*places[readout]);
    }
}
