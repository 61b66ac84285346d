/*
 * Shows text drawn by the platform's own fonts. The whole text becomes one texture, held by a
 * sprite, with a second sprite behind it for a shadow. The content size and a layout of a single
 * line are then taken from the texture, since no letters are placed here.
 */
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/renderer/Texture2D.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"
#include "engine/window/FontDefinition.h"

namespace engine {

void Label::updateSystemFontSprites() {
    _currentLabelType = LabelType::STRING_TEXTURE;
    if (_currentEffect == LabelEffect::OUTLINE && _outlineSize > 0)
        log("Stroke Currently only supported on iOS and Android!");

    Texture2D* text = drawSystemText(_textColor);
    const Color4B shadowColor = _shadowColor.value_or(_textColor);
    // A shadow in the text's colour shares its texture; another colour needs the text drawn again.
    // Its sprite is added first, because draw visits the sprites in this order.
    if (_shadowEnabled)
        addSystemFontSprite(shadowColor == _textColor ? text : drawSystemText(shadowColor), _shadowOffset);
    addSystemFontSprite(text, Vec2::ZERO);

    setContentSize(text ? text->getContentSize() : Size::ZERO);
    _layout.lines = {{_contentSize.width}};
    _layout.textHeight = _layout.textTop = _contentSize.height;
}

Texture2D* Label::drawSystemText(const Color4B& color) const {
    FontDefinition definition;
    definition._name = _systemFont;
    // The fraction is dropped: 12.7 becomes 12.
    definition._size = static_cast<int>(_systemFontSize);
    definition._horizontalAlignment = _hAlignment;
    definition._verticalAlignment = _vAlignment;
    definition._dimensions = _dimensions;
    definition._fillColor = Color3B(color);
    definition._fillAlpha = color.a;
    definition._wrap = _wrapEnabled;
    definition._overflow = static_cast<int>(_overflow);

    std::string text;
    StringUtils::UTF32ToUTF8(_utf32Text, text); // without malformed parts
    auto* texture = new Texture2D;
    return finishCreate(texture, texture->initWithString(text.c_str(), definition));
}

void Label::addSystemFontSprite(Texture2D* texture, const Vec2& position) {
    if (!texture)
        return;
    Sprite* sprite = Sprite::createWithTexture(texture);
    sprite->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    sprite->setPosition(position);
    // The sprite joins _systemSprites and not the children, so the label's camera mask, order,
    // blending and colour are handed over one by one.
    sprite->setCameraMask(_cameraMask, true);
    sprite->setGlobalZOrder(_globalZOrder);
    if (_blendFuncDirty)
        sprite->setBlendFunc(_blendFunc);
    sprite->updateDisplayedColor(_displayedColor);
    sprite->updateDisplayedOpacity(_displayedOpacity);
    _systemSprites.pushBack(sprite);
}

} // namespace engine
