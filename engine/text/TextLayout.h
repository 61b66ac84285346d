#pragma once

#include "engine/math/Size.h"
#include "engine/text/FontAtlas.h"
#include "engine/window/TextAlignment.h"

#include <string>
#include <vector>

namespace engine {

/// How a text stands in its box, in points.
struct TextLayoutSettings {
    /// What happens to text that is larger than the dimensions.
    enum class Overflow {
        NONE,         ///< it is drawn all the same
        CLAMP,        ///< letters that begin to leave are not drawn
        SHRINK,       ///< the font gets smaller until the text fits
        RESIZE_HEIGHT ///< the height follows the text
    };

    Size _dimensions; // 0 follows the text
    float _maxLineWidth = 0;
    TextHAlignment _hAlignment = TextHAlignment::LEFT;
    TextVAlignment _vAlignment = TextVAlignment::TOP;
    Overflow _overflow = Overflow::NONE;
    bool _wrapEnabled = true;
    bool _lineBreakWithoutSpace = false;
    float _lineHeight = 0; // in pixels
    float _lineSpacing = 0;
    float _additionalKerning = 0; // in pixels
    float _fontScale = 1;         // of the line height and of the letters in the atlas
};

/// Where the letters of a text stand, in points from the lower left corner of its box.
struct TextLayout {
    /// What is shown of a letter lies between two heights; the upper one is no higher when nothing is.
    struct Letter {
        FontLetterDefinition definition;
        int line = 0;
        float left = 0;
        float top = 0;
        float shownTop = 0;
        float shownBottom = 0;
    };
    struct Line {
        float width;
        float left = 0;
    };

    /// Returns the font size at which the text fits. If that is smaller than the one given, nothing is placed
    /// until the caller comes back with a font of that size. A size of 0 never shrinks.
    float place(const std::u32string& text, FontAtlas& atlas, const TextLayoutSettings& settings,
                float fontSize);

    std::vector<Letter> letters; ///< one for each character
    std::vector<Line> lines;
    Size size; ///< of the box
    float textTop = 0;
    float textHeight = 0;
};

} // namespace engine
