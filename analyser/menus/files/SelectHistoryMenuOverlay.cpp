/*
 * Shows three square image buttons in a line at the top left and two bubbles at the right edge.
 * The children are made once in init, and the scheduled update places them from the present
 * content size, so the owner can resize the layer without a further call.
 */
#include "analyser/menus/files/SelectHistoryMenuOverlay.h"

#include "engine/renderer/Texture2D.h"
#include "engine/sprites/Sprite.h"
#include "engine/ui/controls/Button.h"

using namespace engine;

namespace {

constexpr float MARGIN = 10.0f;
constexpr float SPACING = 10.0f;
constexpr float SYMBOL_SIZE = 25.0f;
// In the order of _buttons and as many, since init goes through both with one index.
constexpr std::array BUTTON_IMAGES{"save.png", "cancel.png", "waveform.png"};

ui::Button* createImageButton(const char* image) {
    ui::Button* button = ui::Button::create(image, "", "");
    // Has to come first: a widget that still adapts to its image does not take the size set next.
    button->ignoreContentAdaptWithSize(false);
    button->setContentSize(Size(SYMBOL_SIZE, SYMBOL_SIZE));
    button->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
    return button;
}

/// The image holds four markers; this is the one at its bottom right.
Sprite* createBubble() {
    Sprite* bubble = Sprite::create("WhiteBubbleTextureMap.png");
    if (bubble) {
        const Size quarter = bubble->getTexture()->getContentSize() / 2;
        // In a texture of 128 by 128 this begins at 64, 64 and measures 64 by 64. The call also
        // gives the sprite that size, so the symbol size has to be set after it.
        bubble->setTextureRect(Rect(quarter.width, quarter.height, quarter.width, quarter.height));
        bubble->setContentSize(Size(SYMBOL_SIZE, SYMBOL_SIZE));
        bubble->setAnchorPoint(Vec2::ANCHOR_MIDDLE_RIGHT);
    }
    return bubble;
}

} // namespace

SelectHistoryMenuOverlay* SelectHistoryMenuOverlay::create() {
    auto* overlay = new SelectHistoryMenuOverlay;
    return finishCreate(overlay, overlay->init());
}

bool SelectHistoryMenuOverlay::init() {
    if (!Layer::init())
        return false;
    for (std::size_t i = 0; i < _buttons.size(); ++i) {
        _buttons[i] = createImageButton(BUTTON_IMAGES[i]);
        addChild(_buttons[i]);
    }
    for (Sprite*& bubble : _bubbles) {
        bubble = createBubble();
        // Fails the overlay, and with it the menu that holds it, so update does not meet a null
        // bubble.
        if (!bubble)
            return false;
        addChild(bubble);
    }
    scheduleUpdate();
    return true;
}

void SelectHistoryMenuOverlay::update(float) {
    const float top = getContentSize().height - MARGIN;
    const float right = getContentSize().width - MARGIN;
    float left = MARGIN;
    for (ui::Button* button : _buttons) {
        button->setPosition(Vec2(left, top));
        // Each button begins one spacing after the right edge of the last, so the left edges are
        // at 10, 45 and 80.
        left = button->getBoundingBox().getMaxX() + SPACING;
    }
    _bubbles[0]->setPosition(Vec2(right, MARGIN));
    _bubbles[1]->setPosition(Vec2(right, top));
}
