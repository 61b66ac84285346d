#pragma once

#include "engine/text/Font.h"
#include "engine/text/TTFConfig.h"

#include <memory>

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct FT_StrokerRec_;

namespace engine {

class Data;

/// A letter as it is copied to a page of the atlas.
struct GlyphBitmap {
    int width = 0;
    int height = 0;
    float offsetX = 0; ///< from the pen to the left edge, in pixels
    float offsetY = 0; ///< from the top of the line down to the upper edge
    int xAdvance = 0;
    std::vector<unsigned char> pixels; ///< rows without gaps, in the format of the page
};

/// A TrueType or OpenType font at one size. It draws plain letters, distance fields, or letters with an
/// outline. All fonts from one file share its content.
class FontFreeType : public Font {
public:
    /// Sizes are in points. Null when the file isn't a font.
    static FontFreeType* create(const std::string& fontName, float fontSize, GlyphCollection glyphs,
                                const std::string& customGlyphs, bool distanceFieldEnabled = false,
                                float outline = 0);

    /// Fonts made from now on read their files again and use a new run of the FreeType library; earlier ones
    /// keep theirs.
    static void shutdownFreeType();
    /// Has all files with this in their names read again.
    static void releaseFont(const std::string& fontName);

    /// The letters that atlases made from now on begin with. The text counts only for CUSTOM.
    void setGlyphCollection(GlyphCollection glyphs, const std::string& customGlyphs = "");
    FontAtlas* createFontAtlas() override;

    /// In pixels; 0 when the font lacks one of the two.
    int getHorizontalKerningForChars(char32_t first, char32_t second) const;
    std::vector<int> getHorizontalKerningForTextUTF32(const std::u32string& text) const override;
    int getFontMaxHeight() const override;
    int getFontAscender() const;
    /// Null when the file doesn't say.
    const char* getFontFamily() const;
    const std::string& getFontName() const { return _fontName; }
    /// The FT_Encoding of the character map in use.
    int getEncoding() const;
    /// Whether characters can be looked up in that map.
    bool knowsCharacters() const;

    bool isDistanceFieldEnabled() const { return _distanceFieldEnabled; }
    /// In pixels.
    float getOutlineSize() const { return _outlineSize; }

    /// One byte for each pixel, or four of a letter with an outline: the outline's coverage in red, the
    /// letter's in alpha. Without pixels and without advance when the font can't draw the character.
    GlyphBitmap getGlyphBitmap(char32_t character) const;

private:
    FontFreeType(bool distanceFieldEnabled, float outline);
    bool createFontObject(const std::string& fontName, float fontSize);
    std::u32string getGlyphCollection() const;
    unsigned long codeOf(char32_t character) const;

    std::string _fontName;
    const bool _distanceFieldEnabled;
    const float _outlineSize;
    GlyphCollection _usedGlyphs = GlyphCollection::DYNAMIC;
    std::string _customGlyphs;

    // Each uses those above it.
    std::shared_ptr<FT_LibraryRec_> _library;
    std::shared_ptr<const Data> _fontData;
    std::shared_ptr<FT_StrokerRec_> _stroker;
    std::shared_ptr<FT_FaceRec_> _fontRef;
};

} // namespace engine
