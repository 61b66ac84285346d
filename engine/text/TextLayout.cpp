/*
 * Breaks a text into lines and finds the place of each letter. The Typesetter's constructor
 * fetches glyphs and kernings and breaks the lines once; shrink repeats the breaking at smaller
 * scales while the text is too large, and placeLetters finally moves the letters from line
 * coordinates into the box and cuts them. Each breaking pass overwrites lines and letter
 * positions, so it can be repeated at will, but placeLetters adds to the positions and must run
 * once, at the end. Pens, advances and offsets are in pixels, while glyph widths and heights,
 * lines and results are in points.
 */
#include "engine/text/TextLayout.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/text/Font.h"

#include <algorithm>

namespace engine {

namespace {

using Letter = TextLayout::Letter;
using Line = TextLayout::Line;

constexpr char32_t NO_BREAK_SPACE = 0xA0;

/// Characters that only steer the layout. The letter behind a backspace stands at the place of the next one.
bool isControl(char32_t character) {
    return character == U'\n' || character == U'\r' || character == U'\b';
}

/// Fills a layout. Until its letters are placed, they count from the start of their line and from the top of
/// the text.
class Typesetter : TextLayoutSettings {
public:
    Typesetter(TextLayout& layout, const std::u32string& text, FontAtlas& atlas,
               const TextLayoutSettings& settings)
        : TextLayoutSettings(settings), _layout(layout), _text(text) {
        // Glyphs and kernings are looked up with ordinary spaces, but line breaking reads the
        // unchanged _text, where the two kinds of space still differ.
        std::u32string characters = text;
        std::replace(characters.begin(), characters.end(), NO_BREAK_SPACE, U' ');
        atlas.prepareLetterDefinitions(characters);
        _kernings = atlas.getFont()->getHorizontalKerningForTextUTF32(characters);
        _layout.letters.assign(characters.size(), {});
        for (std::size_t i = 0; i < characters.size(); ++i) {
            FontLetterDefinition& definition = _layout.letters[i].definition;
            // It counts as valid so that a carriage return or backspace doesn't end a word in
            // endOfWord. Having no width, it is never shown.
            if (isControl(characters[i]))
                definition.validDefinition = true;
            else if (!atlas.getLetterDefinitionForChar(characters[i], definition))
                log("LabelTextFormatter error: can't find letter definition in font file for letter: 0x%x",
                    static_cast<unsigned int>(characters[i]));
        }
        breakLines();
    }

    float shrink(float fontSize) {
        const float scale = _fontScale;
        float fittingSize = fontSize;
        while (_overflow == Overflow::SHRINK && fittingSize > 1 && isTooLarge()) {
            fittingSize -= 1;
            // Worked out from the first scale each time, so that the steps don't build on each
            // other: from size 20 at scale 1, the second step gives 18 and 0.9.
            _fontScale = scale * fittingSize / fontSize;
            breakLines();
        }
        return fittingSize;
    }

    void placeLetters() {
        // Letters may rise above the first line and reach below the last one.
        float highest = _layout.size.height;
        float lowest = 0;
        for (const Letter& letter : _layout.letters) {
            // The top counts from the top of the text and is above 0 only for a letter that rises
            // over it. With a box of 100 and a top of 3 the limit becomes 103; likewise, a bottom
            // of -43 in a text 40 high lowers the other limit to -3.
            highest = std::max(highest, _layout.size.height + letter.top);
            lowest = std::min(lowest, _layout.textHeight + bottomOf(letter));
        }
        const bool clamps = _overflow == Overflow::CLAMP || _overflow == Overflow::SHRINK;
        for (Letter& letter : _layout.letters) {
            // This must be asked before the line's left is added below, because isClamped adds it
            // itself. Letters that aren't shown keep both heights at 0, which means that they get
            // no quad.
            const bool isShown = letter.definition.width > 0 && !(clamps && isClamped(letter));
            letter.left += _layout.lines[letter.line].left;
            letter.top += _layout.textTop;
            if (isShown) {
                letter.shownTop = std::min(letter.top, highest);
                letter.shownBottom = std::max(bottomOf(letter), lowest);
            }
        }
    }

private:
    /// How far a line has got, in pixels.
    struct Progress {
        float pen = 0;
        float whitespace = 0; // at the end
    };

    void breakLines() {
        // Without this, every character is a token of its own and a line can end between any two.
        const bool byWord = _maxLineWidth > 0 && !_lineBreakWithoutSpace;
        const auto length = static_cast<int>(_text.size());
        Progress line;
        const auto endLine = [&](float whitespace) {
            _layout.lines.push_back({(line.pen - whitespace) / _pixelsPerPoint});
            line = {};
        };
        _layout.lines.clear();
        _penMoves = true;
        for (int start = 0; start < length;) {
            if (_text[start] == U'\n') {
                endLine(0);
                ++start;
                continue;
            }
            const int end = byWord ? endOfWord(start) : start + 1;
            // The token is tried on a copy. If all of it fits, the copy becomes the line's
            // progress; if not, the line ends and the same token starts the next one. There the
            // pen is 0 and breaking is not allowed, so the token is accepted and the loop moves
            // on.
            Progress token = line;
            int next = start;
            while (next < end && append(next, token, line.pen > 0))
                ++next;
            if (next < end) {
                endLine(line.whitespace);
            } else {
                line = token;
                start = end;
            }
        }
        // The last line has no newline to end it, so even an empty text has one line. A text of
        // one line keeps its trailing spaces in the width; the last of several lines drops them.
        endLine(_layout.lines.empty() ? 0 : line.whitespace);
        alignLines();
    }

    int endOfWord(int start) const {
        float pen = 0;
        int end = start;
        for (; end < static_cast<int>(_text.size()); ++end) {
            const char32_t character = _text[end];
            const FontLetterDefinition& definition = _layout.letters[end].definition;
            const float right =
                (pen + definition.offsetX * _fontScale) / _pixelsPerPoint + definition.width * _fontScale;
            const bool isBetweenWords =
                !StringUtils::isUnicodeNonBreaking(character) &&
                (StringUtils::isUnicodeSpace(character) || StringUtils::isCJKUnicode(character));
            // The word is measured as if it began a line, so one that is wider than a line is cut
            // into pieces that fit.
            if (character == U'\n' || isBetweenWords || !definition.validDefinition || right > _maxLineWidth)
                break;
            pen += definition.xAdvance * _fontScale + _additionalKerning;
        }
        // Takes at least one character, for otherwise a space or a very wide letter would stop
        // breakLines from advancing.
        return std::max(end, start + 1);
    }

    /// False when the letter belongs on the next line.
    bool append(int index, Progress& line, bool canBreak) {
        const char32_t character = _text[index];
        Letter& letter = _layout.letters[index];
        const FontLetterDefinition& definition = letter.definition;
        if (character == U'\b')
            _penMoves = false;
        if (isControl(character) || !definition.validDefinition)
            return true;

        const bool isSpace = StringUtils::isUnicodeSpace(character);
        letter.left = (line.pen + definition.offsetX * _fontScale) / _pixelsPerPoint;
        // Spaces never move to the next line; they hang over the edge and count as whitespace. The
        // first token of a line stays too, however wide it is.
        if (_wrapEnabled && _maxLineWidth > 0 && canBreak && _penMoves && !isSpace &&
            letter.left + definition.width * _fontScale > _maxLineWidth)
            return false;
        const float lineStep = _lineHeight * _fontScale + _lineSpacing * _pixelsPerPoint;
        // The current line isn't in the list yet, so the number of finished lines is its index.
        letter.line = static_cast<int>(_layout.lines.size());
        // With a line height of 32 pixels, a spacing of 4 points and 2 pixels per point, a line
        // step is 40. A letter on the second line with an offset of 4 then has its top at -22.
        letter.top = -(letter.line * lineStep + definition.offsetY * _fontScale) / _pixelsPerPoint;

        if (_penMoves) {
            float advance = definition.xAdvance * _fontScale + _additionalKerning;
            // The kerning stored for a letter applies before it, so the pen takes that of the next
            // letter.
            if (index + 1 < static_cast<int>(_kernings.size()))
                advance += _kernings[index + 1];
            line.pen += advance;
            line.whitespace = isSpace ? line.whitespace + advance : 0;
        }
        _penMoves = true;
        return true;
    }

    void alignLines() {
        // The share of the free room that lies before the text.
        constexpr float SHARES[] = {0, 0.5f, 1};
        std::vector<Line>& lines = _layout.lines;
        const auto lineCount = static_cast<float>(lines.size());
        const float textHeight =
            lineCount * _lineHeight * _fontScale / _pixelsPerPoint + (lineCount - 1) * _lineSpacing;
        float longest = 0;
        for (const Line& line : lines)
            longest = std::max(longest, line.width);
        const Size size(_dimensions.width > 0 ? _dimensions.width : longest,
                        _dimensions.height > 0 ? _dimensions.height : textHeight);
        // In a box of 100, a centred line of 60 starts at 20. One of 120 starts at -10 and sticks
        // out equally on both sides.
        for (Line& line : lines)
            line.left = (size.width - line.width) * SHARES[static_cast<int>(_hAlignment)];
        _layout.textTop = size.height - (size.height - textHeight) * SHARES[static_cast<int>(_vAlignment)];
        _layout.textHeight = textHeight;
        _layout.size = size;
    }

    bool isClamped(const Letter& letter) const {
        const Line& line = _layout.lines[letter.line];
        // The middle decides, so a letter may stick out by nearly half: in a box of 100, one at 95
        // with a width of 8 has its middle at 99 and stays.
        const float middle = letter.left + letter.definition.width / 2 * _fontScale + line.left;
        return _dimensions.width > 0 && (middle < 0 || middle > _dimensions.width) &&
               (!_wrapEnabled || line.width > _dimensions.width);
    }

    bool isTooLarge() const {
        // Possible only with a fixed height, since the box otherwise takes the height of the text.
        if (_layout.textHeight > _layout.size.height)
            return !_text.empty();
        // Letters that are wider than the box are cut off whatever their size.
        return std::ranges::any_of(_layout.letters, [this](const Letter& letter) {
            const float width = letter.definition.width;
            return width > 0 && width < _dimensions.width && isClamped(letter);
        });
    }

    float bottomOf(const Letter& letter) const { return letter.top - letter.definition.height * _fontScale; }

    TextLayout& _layout;
    const std::u32string& _text;
    std::vector<int> _kernings;
    const float _pixelsPerPoint = Director::getInstance()->getContentScaleFactor();
    bool _penMoves = true;
};

} // namespace

float TextLayout::place(const std::u32string& text, FontAtlas& atlas, const TextLayoutSettings& settings,
                        float fontSize) {
    Typesetter typesetter(*this, text, atlas, settings);
    const float fittingSize = typesetter.shrink(fontSize);
    // An exact comparison works, because shrink hands fontSize back untouched unless it took a
    // step.
    if (fittingSize == fontSize)
        typesetter.placeLetters();
    return fittingSize;
}

} // namespace engine
