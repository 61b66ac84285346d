#pragma once

#include "engine/math/Vec2.h"
#include "engine/text/Font.h"

namespace engine {

class BMFontConfiguration;

/// A bitmap font: a picture of all letters, with a control file. The control files that were read are kept.
class FontFNT : public Font {
public:
    /// The offset moves all letters on the picture, in pixels. Null when the file or its picture can't be
    /// loaded.
    static FontFNT* create(const std::string& fntFilePath, const Vec2& imageOffset = Vec2::ZERO);
    ~FontFNT() override;

    static void purgeCachedData();
    /// Reads the control file and the picture again.
    static void reloadBMFontResource(const std::string& fntFilePath);

    /// Other than the original one, it scales the lines of atlases made afterwards.
    void setFontSize(float fontSize) { _fontSize = fontSize; }
    /// The size of the letters in the picture.
    int getOriginalFontSize() const;

    FontAtlas* createFontAtlas() override;
    int getHorizontalKerningForChars(char32_t first, char32_t second) const;
    std::vector<int> getHorizontalKerningForTextUTF32(const std::u32string& text) const override;

private:
    FontFNT(BMFontConfiguration* configuration, const Vec2& imageOffset);

    BMFontConfiguration* _configuration;
    Vec2 _imageOffset; // in points
    float _fontSize;
};

} // namespace engine
