/*
 * Turns the text into placed quads, one font page per batch. alignText runs the steps in order:
 * scale, letter definitions, lines, shrinking, quads, letter sprites. The steps share
 * _lettersInfo, which has one entry per character, and _lines, which the entries refer to by
 * index. Positions are first relative to the start of the line and the top of the text; the
 * alignment offsets are added when quads and sprites are made. Offsets, advances and line heights
 * of the font are in pixels, while sizes and places of glyphs on a page are in points.
 */
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/text/FontFNT.h"
#include "engine/text/LabelBatchCommand.h"
#include "engine/text/LabelLetter.h"

#include <algorithm>

namespace engine {

namespace {

constexpr char32_t NO_BREAK_SPACE = 0xA0;

/// Characters that only steer the layout. The letter behind a backspace stands at the place of the next one.
bool isControl(char32_t character) {
    return character == U'\n' || character == U'\r' || character == U'\b';
}

} // namespace

void Label::alignText() {
    if (!_fontAtlas)
        return; // it was lost while the text shrank
    updateBMFontScale();
    lookUpLetters();
    multilineTextWrap();
    // A changed font size makes the definitions and lines out of date, so the whole layout starts
    // again. It goes on to the quads once a pass has nothing left to shrink.
    if (_overflow == Overflow::SHRINK && !_utf32Text.empty() && shrinkLabelToContentSize())
        return alignText();
    // Wrapping an empty text still yields one line and a size, which this replaces, even where
    // dimensions were set.
    if (_utf32Text.empty())
        setContentSize(Size::ZERO);
    // The sprites follow the atlas indices that updateQuads hands out, so this order matters.
    updateQuads();
    updateLabelLetters();
}

void Label::updateBMFontScale() {
    _bmFontScale = 1;
    if (_currentLabelType != LabelType::BMFONT)
        return;
    // The cast holds for BMFONT labels alone, hence the return above. A font made at 32 and wanted
    // at 24 gets a scale of 0.75 at a content scale factor of 1; without an original size the
    // scale stays 1.
    const int originalSize = static_cast<const FontFNT*>(_fontAtlas->getFont())->getOriginalFontSize();
    if (originalSize > 0)
        _bmFontScale = _bmFontSize * _director->getContentScaleFactor() / originalSize;
}

void Label::lookUpLetters() {
    std::u32string characters = _utf32Text;
    // A no-break space is drawn with the glyph of a plain space. Only this copy is changed, so
    // that wrapping still sees the original and keeps the words together.
    std::replace(characters.begin(), characters.end(), NO_BREAK_SPACE, U' ');
    _fontAtlas->prepareLetterDefinitions(characters);
    _horizontalKernings = _fontAtlas->getFont()->getHorizontalKerningForTextUTF32(characters);
    _lettersInfo.assign(characters.size(), {});
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const char32_t character = characters[i];
        FontLetterDefinition& definition = _lettersInfo[i].definition;
        // Counts as valid so that it raises no message and a backspace does not end a word.
        // Characters the font lacks stay invalid and are skipped by the layout.
        if (isControl(character))
            definition.validDefinition = true;
        else if (!_fontAtlas->getLetterDefinitionForChar(character, definition))
            log("LabelTextFormatter error: can't find letter definition in font file for letter: 0x%x",
                static_cast<unsigned int>(character));
    }
}

// Lines

void Label::multilineTextWrap() {
    const float scale = _director->getContentScaleFactor();
    // In pixels, like the line height; the spacing is in points and has to be scaled.
    const float lineStep = _lineHeight * _bmFontScale + _lineSpacing * scale;
    const bool byWord = _maxLineWidth > 0 && !_lineBreakWithoutSpace;

    /// How far the line has got, in pixels.
    struct Progress {
        float pen = 0;
        float whitespace = 0; // at the end
    };
    Progress line;
    bool penMoves = true;
    _lines.clear();

    const auto endLine = [&](float whitespace) {
        _lines.push_back({(line.pen - whitespace) / scale});
        line = {};
    };
    // False when the letter belongs on the next line.
    const auto place = [&](int index, Progress& token) {
        // Moves the token and not the line, so a word that does not fit can be dropped as a whole
        // and placed again on the next line. The letter positions already written are then
        // overwritten.
        const char32_t character = _utf32Text[index];
        LetterInfo& letter = _lettersInfo[index];
        const FontLetterDefinition& definition = letter.definition;
        if (character == U'\b')
            penMoves = false;
        if (isControl(character) || !definition.validDefinition)
            return true;

        const bool isSpace = StringUtils::isUnicodeSpace(character);
        letter.positionX = (token.pen + definition.offsetX * _bmFontScale) / scale;
        // A line that is still empty takes the letter whatever its width; otherwise an oversized
        // letter would open new lines without end. Spaces may hang over the edge.
        if (_wrapEnabled && _maxLineWidth > 0 && line.pen > 0 && penMoves && !isSpace &&
            letter.positionX + definition.width * _bmFontScale > _maxLineWidth)
            return false;
        letter.lineIndex = static_cast<int>(_lines.size());
        // Counts downwards from 0 at the top of the text. With a step of 40 pixels, an offset of 4
        // and a factor of 2, a letter on the second line lies at -(40 + 4) / 2 = -22.
        letter.positionY = -(letter.lineIndex * lineStep + definition.offsetY * _bmFontScale) / scale;

        if (penMoves) {
            float advance = definition.xAdvance * _bmFontScale + _additionalKerning;
            // The kerning stored for a letter is the gap before it, so it is added to the advance
            // of the letter in front.
            if (index + 1 < static_cast<int>(_horizontalKernings.size()))
                advance += _horizontalKernings[index + 1];
            token.pen += advance;
            // Adds up the spaces since the last visible letter, so that a wrapped line can be
            // measured without them.
            token.whitespace = isSpace ? token.whitespace + advance : 0;
        }
        penMoves = true;
        return true;
    };

    for (int start = 0; start < getStringLength();) {
        if (_utf32Text[start] == U'\n') {
            endLine(0);
            ++start;
            continue;
        }
        const int end = start + (byWord ? getFirstWordLen(start) : 1);
        Progress token = line;
        int next = start;
        while (next < end && place(next, token))
            ++next;
        // The token did not fit: the line is closed, start stays, and the same token is tried
        // again on an empty line.
        if (next < end) {
            endLine(line.whitespace);
        } else {
            line = token;
            start = end;
        }
    }
    // The last line is recorded even if it is empty, so _lines has at least one entry. A text of a
    // single line keeps its trailing spaces in the width.
    endLine(_lines.empty() ? 0 : line.whitespace);

    const auto lineCount = static_cast<float>(_lines.size());
    // There is one gap fewer than there are lines: 3 lines of 40 pixels at a factor of 2 with a
    // spacing of 5 give 60 + 10 = 70.
    _textHeight = lineCount * _lineHeight * _bmFontScale / scale + (lineCount - 1) * _lineSpacing;
    float longest = 0;
    for (const Line& each : _lines)
        longest = std::max(longest, each.width);
    setContentSize({_dimensions.width > 0 ? _dimensions.width : longest,
                    _dimensions.height > 0 ? _dimensions.height : _textHeight});
    // Needs the content size set just before.
    computeAlignmentOffset();
}

int Label::getFirstWordLen(int startIndex) const {
    const float scale = _director->getContentScaleFactor();
    float pen = 0;
    int end = startIndex;
    for (; end < getStringLength(); ++end) {
        const char32_t character = _utf32Text[end];
        const FontLetterDefinition& definition = _lettersInfo[end].definition;
        const float right =
            (pen + definition.offsetX * _bmFontScale) / scale + definition.width * _bmFontScale;
        const bool isBetweenWords =
            !StringUtils::isUnicodeNonBreaking(character) &&
            (StringUtils::isUnicodeSpace(character) || StringUtils::isCJKUnicode(character));
        // A space or CJK character ends the word in front of it and forms a token of its own.
        // Stopping at the line width lets an overlong word be split over several lines.
        if (character == U'\n' || isBetweenWords || !definition.validDefinition || right > _maxLineWidth)
            break;
        pen += definition.xAdvance * _bmFontScale + _additionalKerning;
    }
    // At least 1, or the loop in multilineTextWrap would not move on.
    return std::max(end - startIndex, 1);
}

void Label::computeAlignmentOffset() {
    // The share of the free room that lies before the text.
    constexpr float SHARES[] = {0, 0.5f, 1};
    // A line of 120 in a label of 200 has 80 to spare, so a share of 0.5 moves it by 40.
    // Vertically the result is the height of the text's top: a text of 60 in a label of 100 starts
    // at 100 - 20 = 80.
    for (Line& line : _lines)
        line.offsetX = (_contentSize.width - line.width) * SHARES[static_cast<int>(_hAlignment)];
    _textOffsetY =
        _contentSize.height - (_contentSize.height - _textHeight) * SHARES[static_cast<int>(_vAlignment)];
}

// Overflow

bool Label::isHorizontalClamped(const LetterInfo& letter) const {
    const Line& line = _lines[letter.lineIndex];
    // The middle decides, so a letter may stick out by up to half. In a label 100 wide, a letter
    // 10 wide stays at 94 and is cut at 96. With wrapping on, this applies just to lines wider
    // than the label.
    const float middle = letter.positionX + letter.definition.width / 2 * _bmFontScale + line.offsetX;
    return _dimensions.width > 0 && (middle < 0 || middle > _contentSize.width) &&
           (!_wrapEnabled || line.width > _contentSize.width);
}

bool Label::isTextTooLarge() const {
    // Letters that are wider than the label are cut off whatever their size.
    return _textHeight > _contentSize.height ||
           std::any_of(_lettersInfo.begin(), _lettersInfo.end(), [this](const LetterInfo& letter) {
               return letter.definition.width > 0 && letter.definition.width < _contentSize.width &&
                      isHorizontalClamped(letter);
           });
}

// Finds the largest size that fits, in steps of 1, by scaling the current glyphs and wrapping
// again; the real size is set once at the end. From size 20 and scale 1, trying 15 means a scale
// of 0.75. Returns true if the size changed, which makes alignText start over.
bool Label::shrinkLabelToContentSize() {
    if (_currentLabelType == LabelType::CHARMAP)
        return false;
    const float size = getRenderingFontSize();
    const float scale = _bmFontScale;
    float fittingSize = size;
    while (fittingSize > 1 && isTextTooLarge()) {
        fittingSize -= 1;
        _bmFontScale = scale * fittingSize / size;
        multilineTextWrap();
    }
    if (fittingSize == size)
        return false;
    setRenderingFontSize(fittingSize);
    return true;
}

// Quads

void Label::updateQuads() {
    const auto pages = static_cast<int>(_fontAtlas->getTextures().size());
    // Batches are added just for pages that have none yet. The blending is derived when the first
    // one is made, so a later setBlendFunc is not undone by the next layout.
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

    // Letters may rise above the first line and reach below the last one.
    _clipTopY = _contentSize.height;
    _clipBottomY = 0;
    for (const LetterInfo& letter : _lettersInfo) {
        const float bottom = letter.positionY - letter.definition.height * _bmFontScale;
        _clipTopY = std::max(_clipTopY, _contentSize.height + letter.positionY);
        _clipBottomY = std::min(_clipBottomY, _textHeight + bottom);
    }

    const bool clamps = _overflow == Overflow::CLAMP || _overflow == Overflow::SHRINK;
    bool isComplete = true;
    for (LetterInfo& letter : _lettersInfo) {
        V3F_C4B_T2F_Quad quad;
        // Spaces and control characters have no width and take no quad.
        if (letter.definition.width <= 0 || (clamps && isHorizontalClamped(letter)) ||
            !makeQuad(letter, quad))
            continue;
        // A full page gives -1, and getLetter then returns null for this letter.
        letter.atlasIndex = _batchCommands[letter.definition.textureID]->addQuad(quad);
        isComplete &= letter.atlasIndex >= 0;
    }
    if (!isComplete)
        log("engine: Label: a text of %d characters is too long to be shown whole", getStringLength());
}

bool Label::makeQuad(const LetterInfo& letter, V3F_C4B_T2F_Quad& quad) const {
    const FontLetterDefinition& definition = letter.definition;
    const float left = letter.positionX + _lines[letter.lineIndex].offsetX;
    const float right = left + definition.width * _bmFontScale;
    const float wholeTop = letter.positionY + _textOffsetY;
    float top = wholeTop;
    float bottom = wholeTop - definition.height * _bmFontScale;
    // Only a label of fixed height cuts letters at the top and bottom.
    if (_dimensions.height > 0) {
        top = std::min(top, _clipTopY);
        bottom = std::max(bottom, _clipBottomY);
    }
    if (top <= bottom)
        return false;

    const Texture2D* texture = _fontAtlas->getTexture(definition.textureID);
    const float scale = _director->getContentScaleFactor();
    const Color4B color = vertexColor(_displayedColor, _displayedOpacity);
    const auto corner = [&](float x, float y) {
        // The texture coordinates follow the cut edge, so a clipped letter is not squeezed: losing
        // 10 at the top at a scale of 2 moves v by 5.
        const float u = definition.U + (x - left) / _bmFontScale;
        const float v = definition.V + (wholeTop - y) / _bmFontScale;
        return V3F_C4B_T2F{Vec3(x, y, 0),
                           color,
                           {u * scale / texture->getPixelsWide(), v * scale / texture->getPixelsHigh()}};
    };
    quad = {corner(left, top), corner(left, bottom), corner(right, top), corner(right, bottom)};
    return true;
}

// Letter sprites

Sprite* Label::getLetter(int letterIndex) {
    // Brings the layout up to date first, since the index refers to the current text. A sprite is
    // created once per index and returned again later.
    updateDirtyContent();
    if (!_fontAtlas || letterIndex < 0 || letterIndex >= static_cast<int>(_lettersInfo.size()) ||
        _lettersInfo[letterIndex].atlasIndex < 0)
        return nullptr;
    const auto known = _letters.find(letterIndex);
    if (known != _letters.end())
        return known->second;

    const LetterInfo& info = _lettersInfo[letterIndex];
    LabelLetter* letter =
        LabelLetter::createWithTexture(_fontAtlas->getTexture(info.definition.textureID), Rect::ZERO);
    letter->updateDisplayedColor(_displayedColor);
    letter->updateDisplayedOpacity(_displayedOpacity);
    updateLetter(letter, info);
    addChild(letter);
    _letters[letterIndex] = letter;
    return letter;
}

void Label::updateLabelLetters() {
    // Empties _letters and walks over the old content, so letters can be removed during the loop
    // while the others are put back.
    const auto letters = std::exchange(_letters, {});
    for (const auto& [index, letter] : letters) {
        if (index >= getStringLength()) {
            letter->setTextureAtlas(nullptr);
            Node::removeChild(letter, true);
            continue;
        }
        _letters[index] = letter;
        updateLetter(letter, _lettersInfo[index]);
    }
}

void Label::updateLetter(LabelLetter* letter, const LetterInfo& info) {
    // The character has no quad now, perhaps because it became a space. The sprite stays a child
    // without an atlas and is attached again when a later text gives it a quad.
    if (info.atlasIndex < 0) {
        letter->setTextureAtlas(nullptr);
        return;
    }
    const FontLetterDefinition& definition = info.definition;
    Texture2D* page = _fontAtlas->getTexture(definition.textureID);
    if (letter->getTexture() != page)
        letter->setTexture(page);
    letter->setTextureRect({definition.U, definition.V, definition.width, definition.height});
    letter->setTextureAtlas(_batchCommands[definition.textureID]->atlas);
    letter->setAtlasIndex(static_cast<unsigned int>(info.atlasIndex));
    letter->setScale(_bmFontScale);
    // The sprite is placed by its middle: a letter 20 wide at 10 on a line moved by 5 is centred
    // at 25, which matches the quad from makeQuad.
    letter->setPosition(info.positionX + definition.width / 2 * _bmFontScale + _lines[info.lineIndex].offsetX,
                        info.positionY - definition.height / 2 * _bmFontScale + _textOffsetY);
    letter->setDirty(true);
}

} // namespace engine
