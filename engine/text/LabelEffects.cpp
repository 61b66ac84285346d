/*
 * Switches the effects of a label and keeps its colours up to date. Effects are recorded in
 * members, and then either the font config is applied again or _contentDirty asks for the content
 * to be rebuilt, depending on the label type. Bold is built from the shadow and the kerning, and
 * strikethrough from the underline, so these pairs share state. Colour and opacity skip the
 * layout: they are written into existing quads and passed on to child sprites and the line node.
 */
#include "engine/base/AutoreleasePool.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/scene/DrawNode.h"
#include "engine/text/LabelBatchCommand.h"
#include "engine/text/LabelLetter.h"

namespace engine {

// Effects

void Label::enableOutline(const Color4B& outlineColor, int outlineSize) {
    ENGINE_ASSERT(_currentLabelType == LabelType::STRING_TEXTURE || _currentLabelType == LabelType::TTF,
                  "Only supported system font and TTF!");
    // Without an outline there is nothing to change, so a size of zero or less counts only while
    // one is on.
    if (outlineSize <= 0 && _currentEffect != LabelEffect::OUTLINE)
        return;
    _effectColor = Color4F(outlineColor);
    _outlineSize = static_cast<float>(outlineSize);
    if (_currentLabelType == LabelType::STRING_TEXTURE) {
        _currentEffect = LabelEffect::OUTLINE;
        _contentDirty = true;
    } else if (outlineSize > 0) {
        // The outline of a TTF text belongs to its font config, so a new size has to go through
        // useFontConfig.
        _fontConfig.outlineSize = outlineSize;
        useFontConfig();
    }
}

// The last parameter is ignored. System text needs its content rebuilt for a new shadow, while
// other types just take the new members.
void Label::enableShadow(const Color4B& shadowColor, const Size& offset, int) {
    _shadowEnabled = true;
    _shadowColor = shadowColor;
    replaceDrawn<TextureAtlas>(_shadowAtlas, nullptr);
    _shadowOffset = offset;
    if (_currentLabelType == LabelType::STRING_TEXTURE)
        _contentDirty = true;
}

void Label::enableGlow(const Color4B& glowColor) {
    if (_currentLabelType != LabelType::TTF)
        return;
    _currentEffect = LabelEffect::GLOW;
    _effectColor = Color4F(glowColor);
    // Glow needs a distance field font and replaces an outline, so both settings change before the
    // config is applied once.
    _fontConfig.outlineSize = 0;
    _fontConfig.distanceFieldEnabled = true;
    useFontConfig();
}

void Label::enableItalics() {
    constexpr float SLANT = 12;
    setRotationSkewX(SLANT);
}

// Prints the text a second time, 0.9 to the right, and widens the letter spacing by 1 to make
// room. The early return keeps a second call from widening it again.
void Label::enableBold() {
    if (_boldEnabled)
        return;
    enableShadow(_textColor, Size(0.9f, 0), 0);
    // Has to follow enableShadow, which sets the colour.
    _shadowColor.reset(); // the text is printed twice
    setAdditionalKerning(_additionalKerning + 1);
    _boldEnabled = true;
}

// Creates the node that draws the lines for both underline and strikethrough. The lines themselves
// are drawn by updateUnderline.
void Label::enableUnderline() {
    if (_underlineNode)
        return;
    constexpr int IN_FRONT = 100000;
    _underlineNode = DrawNode::create(0);
    addChild(_underlineNode, IN_FRONT);
    _contentDirty = true;
}

void Label::enableStrikethrough() {
    enableUnderline();
    // Moves the line from below the text to its middle, so a label shows one or the other. The
    // content is marked here too, because enableUnderline returns early if the node exists.
    _strikethroughEnabled = true;
    _contentDirty = true;
}

void Label::disableEffect(LabelEffect effect) {
    switch (effect) {
    case LabelEffect::OUTLINE:
        if (_currentEffect != LabelEffect::OUTLINE)
            break;
        _currentEffect = LabelEffect::NORMAL;
        _contentDirty = true;
        if (_currentLabelType == LabelType::TTF) {
            _fontConfig.outlineSize = 0;
            useFontConfig();
        }
        break;
    case LabelEffect::SHADOW:
        _shadowEnabled = false;
        if (_currentLabelType == LabelType::STRING_TEXTURE)
            _contentDirty = true;
        break;
    case LabelEffect::GLOW:
        if (_currentEffect != LabelEffect::GLOW)
            break;
        _currentEffect = LabelEffect::NORMAL;
        updateShaderProgram();
        break;
    case LabelEffect::ITALICS:
        setRotationSkewX(0);
        break;
    case LabelEffect::BOLD:
        if (!_boldEnabled)
            break;
        // Takes back what enableBold did, including the 1 added to the kerning. As bold uses the
        // shadow, a shadow set separately goes too.
        _boldEnabled = false;
        setAdditionalKerning(_additionalKerning - 1);
        disableEffect(LabelEffect::SHADOW);
        break;
    case LabelEffect::UNDERLINE:
    case LabelEffect::STRIKETHROUGH:
        if (_underlineNode)
            removeChild(_underlineNode, true);
        break;
    case LabelEffect::ALL:
        // ALL is not in the list, so the recursion ends. UNDERLINE stands for the strikethrough as
        // well, since they share a node.
        for (const LabelEffect each : {LabelEffect::SHADOW, LabelEffect::GLOW, LabelEffect::OUTLINE,
                                       LabelEffect::ITALICS, LabelEffect::BOLD, LabelEffect::UNDERLINE})
            disableEffect(each);
        break;
    default:
        break;
    }
}

void Label::updateUnderline() {
    if (!_underlineNode || _layout.lines.empty())
        return;
    _underlineNode->clear();
    // Three lines with a text height of 60 give 20 each: the first underline lies 20 below the top
    // of the text, a strikethrough 10, and both are 20 / 6 thick.
    const float lineHeight = _layout.textHeight / static_cast<float>(_layout.lines.size());
    _underlineNode->setLineWidth(lineHeight / 6);
    Color4F color(_displayedColor);
    if (_currentLabelType == LabelType::TTF || _currentLabelType == LabelType::STRING_TEXTURE)
        color *= Color4F(_textColor);
    float y = _layout.textTop - (_strikethroughEnabled ? lineHeight / 2 : lineHeight);
    for (const TextLayout::Line& line : _layout.lines) {
        _underlineNode->drawLine({line.left, y}, {line.left + line.width, y}, color);
        y -= lineHeight;
    }
}

// Colours

void Label::setTextColor(const Color4B& color) {
    ENGINE_ASSERT(_currentLabelType == LabelType::TTF || _currentLabelType == LabelType::STRING_TEXTURE,
                  "Only supported system font and ttf!");
    if (_textColor == color)
        return;
    _textColor = color;
    if (_currentLabelType == LabelType::STRING_TEXTURE)
        _contentDirty = true;
    // The colour is fixed when the lines are drawn, so they are drawn again.
    updateUnderline();
}

void Label::setBlendFunc(const BlendFunc& blendFunc) {
    _blendFunc = blendFunc;
    _blendFuncDirty = true;
    for (Sprite* sprite : _systemSprites)
        sprite->setBlendFunc(blendFunc);
}

void Label::setOpacityModifyRGB(bool isOpacityModifyRGB) {
    if (_opacityModifyRGB == isOpacityModifyRGB)
        return;
    _opacityModifyRGB = isOpacityModifyRGB;
    // The flag decides how vertexColor mixes in the opacity, so colours already in the quads are
    // out of date.
    updateColor();
}

void Label::updateDisplayedColor(const Color3B& parentColor) {
    // Comes first, because the children are given the _displayedColor that it works out.
    Node::updateDisplayedColor(parentColor);
    for (Sprite* sprite : _systemSprites)
        sprite->updateDisplayedColor(_displayedColor);
    for (const auto& [index, letter] : _letters)
        letter->updateDisplayedColor(_displayedColor);
    updateUnderline();
}

void Label::updateDisplayedOpacity(std::uint8_t parentOpacity) {
    Node::updateDisplayedOpacity(parentOpacity);
    for (Sprite* sprite : _systemSprites)
        sprite->updateDisplayedOpacity(_displayedOpacity);
    for (const auto& [index, letter] : _letters)
        letter->updateDisplayedOpacity(_displayedOpacity);
    if (_underlineNode)
        _underlineNode->updateDisplayedOpacity(_displayedOpacity);
}

Color4B Label::vertexColor(const Color3B& color, std::uint8_t opacity) const {
    if (!_opacityModifyRGB)
        return Color4B(color, opacity);
    // For premultiplied textures the opacity is multiplied into the colour: 200 at opacity 128
    // becomes 200 * 128 / 255 = 100. The int parameter keeps the product from overflowing a byte.
    const auto scale = [opacity](int part) { return static_cast<std::uint8_t>(part * opacity / 255); };
    return {scale(color.r), scale(color.g), scale(color.b), opacity};
}

void Label::setQuadColor(V3F_C4B_T2F_Quad& quad, const Color4B& color) {
    quad.topLeft.color = quad.bottomLeft.color = quad.topRight.color = quad.bottomRight.color = color;
}

void Label::updateColor() {
    const Color4B color = vertexColor(_displayedColor, _displayedOpacity);
    for (const auto& batch : _batchCommands) {
        V3F_C4B_T2F_Quad* quads = batch->atlas->getQuads();
        for (std::int64_t i = 0; i < batch->atlas->getTotalQuads(); ++i)
            setQuadColor(quads[i], color);
    }
    // Letter sprites write to quads of the same atlases, which the loop above has just painted
    // over, so they must write theirs again.
    for (const auto& [index, letter] : _letters)
        letter->setDirty(true); // it has a colour of its own
}

} // namespace engine
