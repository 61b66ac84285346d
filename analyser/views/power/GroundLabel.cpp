/*
 * Stretches an image to the width of a channel's name. init derives the fixed left and right parts
 * from the image's own size, and show then sets the width from the text, so the text has to be set
 * before anything is measured.
 */
#include "analyser/views/power/GroundLabel.h"

#include "analyser/state/AppState.h"
#include "analyser/views/plot/LevelHandle.h"
#include "engine/text/Label.h"

#include <algorithm>

using namespace engine;

namespace {

// The image, in fractions of its size: a tag above a tip
constexpr float INSET_LEFT = 0.1857f;
constexpr float INSET_RIGHT = 0.0571f;
constexpr float TAG_HEIGHT = 0.79f;

} // namespace

GroundLabel* GroundLabel::create() {
    auto* label = new GroundLabel;
    return finishCreate(label, label->init());
}

bool GroundLabel::init() {
    if (!initWithFile("groundLabel.png"))
        return false;
    // Taken before show changes the content size; the insets are fractions of the unstretched
    // image.
    const auto [width, height] = getContentSize();
    setInsetLeft(INSET_LEFT * width);
    setInsetRight(INSET_RIGHT * width);
    setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);
    setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);

    // The text is kept within 95 % of the tag's height, however large the font of the level
    // handles is.
    _name = Label::createWithTTF("", AppState::FONT_REGULAR,
                                 std::min(LevelHandle::getFontSize(), 0.95f * TAG_HEIGHT * height));
    if (!_name)
        return false;
    addChild(_name);
    return true;
}

void GroundLabel::show(const std::string& name, const PowerChannel& channel, bool isSelected) {
    static const Color3B UNSELECTED_TEXT(192, 192, 192);
    setVisible(channel.active);
    setColor(channel.color);
    setPosition(0, channel.position);
    _name->setString(name);
    _name->setColor(isSelected ? Color3B::WHITE : UNSELECTED_TEXT);

    const float nameWidth = _name->getContentSize().width;
    const float height = getContentSize().height;
    setContentSize({getInsetLeft() + nameWidth + getInsetRight(), height});
    // The tag takes the upper 0.79 of the height, so its middle is at 1 - 0.395 = 0.605 of it.
    _name->setPosition(getInsetLeft() + nameWidth / 2, height * (1 - TAG_HEIGHT / 2));
}
