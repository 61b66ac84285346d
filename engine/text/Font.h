#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <vector>

namespace engine {

class FontAtlas;

/// Where the letters of a font atlas come from.
class Font : public Ref {
public:
    /// The caller owns the atlas, which holds the font. Null when the font has no picture of its letters.
    virtual FontAtlas* createFontAtlas() = 0;
    /// For each letter, the pixels that it moves away from the one before it. Empty when the font never moves
    /// letters.
    virtual std::vector<int> getHorizontalKerningForTextUTF32(const std::u32string& text) const = 0;
    /// In pixels; 0 when the atlas knows better.
    virtual int getFontMaxHeight() const { return 0; }
};

} // namespace engine
