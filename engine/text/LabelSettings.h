#pragma once

#include "engine/math/Color.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/text/TTFConfig.h"
#include "engine/text/TextLayout.h"

#include <optional>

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
struct LabelSettings : TextLayoutSettings {
    enum class LabelType { TTF, BMFONT, CHARMAP, STRING_TEXTURE };

    std::string _utf8Text;
    std::u32string _utf32Text;

    LabelType _currentLabelType = LabelType::STRING_TEXTURE;
    _ttfConfig _fontConfig;
    std::string _bmFontPath;
    float _bmFontSize = -1;
    std::string _systemFont = "Helvetica";
    float _systemFontSize = 12;
    float _originalFontSize = 0; // as it was asked for; shrinking leaves it alone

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
