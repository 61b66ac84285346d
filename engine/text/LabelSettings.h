#pragma once

#include "engine/math/Color.h"
#include "engine/math/Size.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/text/TTFConfig.h"
#include "engine/window/TextAlignment.h"

#include <optional>
#include <string>

namespace engine {

enum class LabelEffect {
    NORMAL,
    OUTLINE,
    SHADOW,
    GLOW,
    ITALICS,
    BOLD,
    UNDERLINE,
    STRIKETHROUGH,
    ALL ///< for disabling only
};

/// What a label shows, and how, with the values of a new one. A label whose font can't be loaded returns to
/// them.
struct LabelSettings {
    enum class LabelType { TTF, BMFONT, CHARMAP, STRING_TEXTURE };

    /// What happens to text that is larger than the label's dimensions.
    enum class Overflow {
        NONE,         ///< it is drawn all the same
        CLAMP,        ///< letters that begin to leave are not drawn
        SHRINK,       ///< the font gets smaller until the text fits
        RESIZE_HEIGHT ///< the height follows the text
    };

    std::string _utf8Text;
    std::u32string _utf32Text;

    LabelType _currentLabelType = LabelType::STRING_TEXTURE;
    _ttfConfig _fontConfig;
    std::string _bmFontPath;
    float _bmFontSize = -1;
    std::string _systemFont = "Helvetica";
    float _systemFontSize = 12;
    float _originalFontSize = 0; // as it was asked for; shrinking leaves it alone

    Size _dimensions; // 0 follows the text
    float _maxLineWidth = 0;
    TextHAlignment _hAlignment = TextHAlignment::LEFT;
    TextVAlignment _vAlignment = TextVAlignment::TOP;
    Overflow _overflow = Overflow::NONE;
    bool _wrapEnabled = true;
    bool _lineBreakWithoutSpace = false;
    float _lineHeight = 0; // in pixels
    float _lineSpacing = 0;
    float _additionalKerning = 0;

    Color4B _textColor = Color4B::WHITE;
    LabelEffect _currentEffect = LabelEffect::NORMAL; // or OUTLINE or GLOW
    Color4F _effectColor = Color4F::BLACK;
    float _outlineSize = 0;
    bool _shadowEnabled = false;
    Size _shadowOffset;
    std::optional<Color4B> _shadowColor = Color4B(); // or that of the text
    bool _boldEnabled = false;
    bool _strikethroughEnabled = false;

    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    bool _blendFuncDirty = false; // it was set by a caller
    bool _opacityModifyRGB = false;
};

} // namespace engine
