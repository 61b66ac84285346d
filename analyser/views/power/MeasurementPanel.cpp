/*
 * Lays out two multi-line labels that meet at a fixed x, names to its left and values to its
 * right, over a box that show fits to the texts. The values' column is as wide as a sample text,
 * so the names don't move when the values change.
 */
#include "analyser/views/power/MeasurementPanel.h"

#include "analyser/state/AppState.h"
#include "analyser/views/plot/LevelHandle.h"
#include "engine/scene/LayerColor.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

// Puts the line breaks between the texts only, since one at the end would make the label, and with
// it the box, a row higher.
std::string asLines(const std::vector<std::string>& texts) {
    std::string lines;
    for (const std::string& text : texts)
        lines += (lines.empty() ? "" : "\n") + text;
    return lines;
}

} // namespace

MeasurementPanel* MeasurementPanel::create() {
    auto* node = new MeasurementPanel;
    return finishCreate(node, node->init());
}

bool MeasurementPanel::init() {
    _box = LayerColor::create(Color4B(26, 26, 26, 166));
    if (!Node::init() || !_box)
        return false;
    addChild(_box);

    const float fontSize = LevelHandle::getFontSize();
    // Only measured, not added to the node.
    Label* widestValue = Label::createWithTTF("-00.00mdBm", AppState::FONT_REGULAR, fontSize);
    if (!widestValue)
        return false;
    const float x = -widestValue->getContentSize().width; // where names end and values begin
    const auto addColumn = [&](const Vec2& anchor, TextHAlignment alignment) {
        Label* column = Label::createWithTTF("", AppState::FONT_REGULAR, fontSize, Size::ZERO, alignment);
        column->setLineSpacing(fontSize / 3);
        column->setAnchorPoint(anchor);
        column->setPositionX(x);
        addChild(column);
        return column;
    };
    _names = addColumn(Vec2::ANCHOR_TOP_RIGHT, TextHAlignment::RIGHT);
    _values = addColumn(Vec2::ANCHOR_TOP_LEFT, TextHAlignment::LEFT);
    return true;
}

void MeasurementPanel::show(const std::vector<std::string>& names, const std::vector<std::string>& values,
                            const Color3B& color) {
    setVisible(!names.empty());
    _names->setString(asLines(names));
    _values->setString(asLines(values));
    _names->setColor(color);
    _values->setColor(color);

    const float margin = _names->getLineSpacing();
    const Size size = _names->getContentSize() + Size(_values->getContentSize().width, 0);
    // With names 80 wide, values 60, x at -70 and a margin of 4, the box begins at -154 and is 148
    // wide, so it ends at -6, a margin past the values. Downwards, texts 50 high give a box from
    // -54 to 4, a margin beyond them on both sides.
    _box->setPosition(_names->getPositionX() - _names->getContentSize().width - margin,
                      -size.height - margin);
    _box->setContentSize(size + Size(2 * margin, 2 * margin));
}
