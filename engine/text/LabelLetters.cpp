/*
 * Lays out the text of a label that draws from a font atlas, and turns the result into quads and
 * letter sprites. alignText runs the layout, starting over with a smaller font when it asks for
 * one, then rebuilds the quads and finally refreshes the sprites. The order matters: the sprites
 * look up their quads through _quadIndices, which updateQuads has just filled. getLetter makes a
 * sprite when it is first asked for, and _letters keeps it under its character index for later
 * calls and layouts.
 */
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/text/FontFNT.h"
#include "engine/text/LabelBatchCommand.h"
#include "engine/text/LabelLetter.h"

#include <utility>

namespace engine {

void Label::alignText() {
    if (!_fontAtlas)
        return; // it was lost while the text shrank
    const bool isBitmap = _currentLabelType == LabelType::BMFONT;
    const int originalSize =
        isBitmap ? static_cast<const FontFNT*>(_fontAtlas->getFont())->getOriginalFontSize() : 0;
    // Brings glyphs drawn at the font's original size to the size asked for: a size of 24 with a
    // content scale of 2 and an original size of 32 gives 1.5.
    _fontScale = originalSize > 0 ? _bmFontSize * _director->getContentScaleFactor() / originalSize : 1;

    // With 0 the layout never shrinks, and 0 comes back, so the test below fails for character
    // maps.
    const float fontSize = _currentLabelType == LabelType::CHARMAP ? 0 : getRenderingFontSize();
    const float fittingSize = _layout.place(_utf32Text, *_fontAtlas, *this, fontSize);
    if (fittingSize < fontSize) {
        setRenderingFontSize(fittingSize);
        return alignText();
    }
    setContentSize(_utf32Text.empty() ? Size::ZERO : _layout.size);
    updateQuads();
    updateLabelLetters();
}

// Quads

void Label::updateQuads() {
    const auto pages = static_cast<int>(_fontAtlas->getTextures().size());
    // Batches are only added here. Those of earlier pages stay and are emptied below, so a batch's
    // index remains the number of its page.
    for (int page = static_cast<int>(_batchCommands.size()); page < pages; ++page) {
        Texture2D* texture = _fontAtlas->getTexture(page);
        _batchCommands.push_back(std::make_unique<BatchCommand>(texture));
        if (page == 0) {
            _opacityModifyRGB = texture->hasPremultipliedAlpha();
            _blendFunc = BlendFunc::forAlpha(_opacityModifyRGB);
        }
    }
    for (const auto& batch : _batchCommands) {
        batch->atlas->removeAllQuads();
        batch->atlas->setDirty(true); // also when no quad follows
    }

    // -1 marks a character without a quad, such as a space or a letter that was cut off. Quads can
    // therefore be fewer than characters, and a character index must go through this table to
    // reach its quad.
    _quadIndices.assign(_layout.letters.size(), -1);
    bool isComplete = true;
    for (std::size_t i = 0; i < _quadIndices.size(); ++i) {
        const TextLayout::Letter& letter = _layout.letters[i];
        if (letter.shownTop <= letter.shownBottom)
            continue;
        _quadIndices[i] = _batchCommands[letter.definition.textureID]->addQuad(makeQuad(letter));
        isComplete &= _quadIndices[i] >= 0;
    }
    if (!isComplete)
        log("engine: Label: a text of %d characters is too long to be shown whole", getStringLength());
}

V3F_C4B_T2F_Quad Label::makeQuad(const TextLayout::Letter& letter) const {
    const FontLetterDefinition& definition = letter.definition;
    const Texture2D* texture = _fontAtlas->getTexture(definition.textureID);
    const float scale = _director->getContentScaleFactor();
    const Color4B color = vertexColor(_displayedColor, _displayedOpacity);
    const auto corner = [&](float x, float y) {
        // Dividing by the font scale leads back to units of the atlas, so a cut letter loses part
        // of its picture instead of being squeezed. With top 40, shownTop 38 and a scale of 2, the
        // picture starts 1 unit below V.
        const float u = definition.U + (x - letter.left) / _fontScale;
        const float v = definition.V + (letter.top - y) / _fontScale;
        return V3F_C4B_T2F{Vec3(x, y, 0),
                           color,
                           {u * scale / texture->getPixelsWide(), v * scale / texture->getPixelsHigh()}};
    };
    const float right = letter.left + definition.width * _fontScale;
    return {corner(letter.left, letter.shownTop), corner(letter.left, letter.shownBottom),
            corner(right, letter.shownTop), corner(right, letter.shownBottom)};
}

// Letter sprites

Sprite* Label::getLetter(int letterIndex) {
    // Pending changes come first, because they can alter which characters have quads.
    updateDirtyContent();
    if (!_fontAtlas || letterIndex < 0 || letterIndex >= static_cast<int>(_quadIndices.size()) ||
        _quadIndices[letterIndex] < 0)
        return nullptr;
    const auto known = _letters.find(letterIndex);
    if (known != _letters.end())
        return known->second;

    const int page = _layout.letters[letterIndex].definition.textureID;
    LabelLetter* letter = LabelLetter::createWithTexture(_fontAtlas->getTexture(page), Rect::ZERO);
    letter->updateDisplayedColor(_displayedColor);
    letter->updateDisplayedOpacity(_displayedOpacity);
    updateLetter(letter, letterIndex);
    addChild(letter);
    _letters[letterIndex] = letter;
    return letter;
}

void Label::updateLabelLetters() {
    // The map is emptied and then refilled with the letters that still have a character, so
    // nothing is erased from a map while the loop walks it.
    const auto letters = std::exchange(_letters, {});
    for (const auto& [index, letter] : letters) {
        if (index >= getStringLength()) {
            letter->setTextureAtlas(nullptr);
            Node::removeChild(letter, true);
            continue;
        }
        _letters[index] = letter;
        updateLetter(letter, index);
    }
}

void Label::updateLetter(LabelLetter* letter, int letterIndex) {
    // The node survives without an atlas, and a later layout that gives its character a quad again
    // connects it anew.
    if (_quadIndices[letterIndex] < 0) {
        letter->setTextureAtlas(nullptr);
        return;
    }
    const TextLayout::Letter& place = _layout.letters[letterIndex];
    const FontLetterDefinition& definition = place.definition;
    Texture2D* page = _fontAtlas->getTexture(definition.textureID);
    if (letter->getTexture() != page)
        letter->setTexture(page);
    letter->setTextureRect({definition.U, definition.V, definition.width, definition.height});
    letter->setTextureAtlas(_batchCommands[definition.textureID]->atlas);
    letter->setAtlasIndex(static_cast<unsigned int>(_quadIndices[letterIndex]));
    letter->setScale(_fontScale);
    // The layout gives the upper left corner, the position is the middle: left 10, width 20 and a
    // scale of 0.5 give 15.
    letter->setPosition(place.left + definition.width / 2 * _fontScale,
                        place.top - definition.height / 2 * _fontScale);
    // updateTransform passes over clean letters, so without this the quad would not be sent at the
    // next draw.
    letter->setDirty(true);
}

} // namespace engine
