/*
 * Loads TrueType fonts with FreeType and draws single letters for an atlas. createFontObject has
 * to succeed first: it opens the face from bytes in memory, picks a character map, prepares a
 * stroker if there is an outline and sets the size. getGlyphBitmap then draws a letter and its
 * outline, lays both into one picture and may turn it into a distance field. Fonts hold shares of
 * the library and of the file's bytes, so both survive shutdownFreeType and releaseFont while a
 * font still uses them.
 */
#include "engine/text/FontFreeType.h"

#include "engine/base/Data.h"
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/text/DistanceField.h"
#include "engine/text/FontAtlas.h"

#include <iconv.h>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <algorithm>
#include <span>
#include <unordered_map>

namespace engine {

namespace {

std::shared_ptr<FT_LibraryRec_> s_FTlibrary;
std::unordered_map<std::string, std::weak_ptr<const Data>> s_cacheFontData;

// A failed start leaves the pointer empty, and the next font tries again. The deleter ends
// FreeType once neither s_FTlibrary nor a font holds it.
std::shared_ptr<FT_LibraryRec_> getFTLibrary() {
    FT_Library library;
    if (!s_FTlibrary && FT_Init_FreeType(&library) == FT_Err_Ok)
        s_FTlibrary.reset(library, FT_Done_FreeType);
    return s_FTlibrary;
}

// The table holds weak pointers, so the bytes of a file are freed with the last font that uses
// them and read again on the next request.
std::shared_ptr<const Data> getFontData(const std::string& fontName) {
    std::weak_ptr<const Data>& cached = s_cacheFontData[fontName];
    std::shared_ptr<const Data> data = cached.lock();
    if (!data)
        cached = data = std::make_shared<const Data>(FileUtils::getInstance()->getDataFromFile(fontName));
    return data;
}

iconv_t openConverterToGBK() {
    const iconv_t converter = iconv_open("GBK//TRANSLIT", "UTF-32LE");
    if (converter == reinterpret_cast<iconv_t>(-1))
        log("conversion from utf32 to gb2312 not available");
    return converter;
}

/// The code in GBK, for fonts with no other character map.
FT_ULong toGBK(char32_t character) {
    static const iconv_t converter = openConverterToGBK();
    char* source = reinterpret_cast<char*>(&character);
    std::size_t sourceLeft = sizeof character;
    unsigned char code[8] = {};
    char* target = reinterpret_cast<char*>(code);
    std::size_t targetLeft = sizeof code;
    if (iconv(converter, &source, &sourceLeft, &target, &targetLeft) == static_cast<std::size_t>(-1))
        return 0;
    // A byte below 0x80 stands alone; otherwise two bytes make the code, the first being the high
    // one. U+4E2D converts to D6 D0 and gives 0xD6D0.
    return code[0] < 0x80 ? code[0] : code[0] << 8 | code[1];
}

// What FT_Get_Glyph returns belongs to the caller and must be given back through FT_Done_Glyph.
struct GlyphDeleter {
    void operator()(FT_BitmapGlyph glyph) const { FT_Done_Glyph(&glyph->root); }
};
using Coverage = std::unique_ptr<FT_BitmapGlyphRec_, GlyphDeleter>;

/// Draws the loaded letter; with a stroker, all that lies within its outline. Null when FreeType can't.
Coverage draw(FT_GlyphSlot slot, FT_Stroker stroker = nullptr) {
    FT_Glyph glyph;
    // Takes a copy out of the slot, so that getGlyphBitmap can draw the same letter a second time
    // for its outline.
    if (FT_Get_Glyph(slot, &glyph) != FT_Err_Ok)
        return nullptr;
    // Each of these calls replaces the glyph and destroys the earlier one, but only when it
    // succeeds. After a failure the glyph is still held here and has to be freed.
    if ((stroker && FT_Glyph_StrokeBorder(&glyph, stroker, false, true) != FT_Err_Ok) ||
        FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) != FT_Err_Ok) {
        FT_Done_Glyph(glyph);
        return nullptr;
    }
    return Coverage(reinterpret_cast<FT_BitmapGlyph>(glyph));
}

/// Sets one channel of a picture whose upper left corner lies at (left, top), seen from the pen.
void copyChannel(const FT_BitmapGlyphRec& from, GlyphBitmap& to, int left, int top, int channels,
                 int channel) {
    for (int y = 0; y < static_cast<int>(from.bitmap.rows); ++y) {
        // Rows of a FreeType bitmap lie pitch bytes apart, which can be more than its width.
        const unsigned char* source = from.bitmap.buffer + y * from.bitmap.pitch;
        // Tops are measured upwards, so a lower bitmap starts further down: with a top of 24 and a
        // from.top of 22, its first line goes into row 2.
        const int first = (top - from.top + y) * to.width + from.left - left;
        for (int x = 0; x < static_cast<int>(from.bitmap.width); ++x)
            to.pixels[(first + x) * channels + channel] = source[x];
    }
}

} // namespace

FontFreeType* FontFreeType::create(const std::string& fontName, float fontSize, GlyphCollection glyphs,
                                   const std::string& customGlyphs, bool distanceFieldEnabled,
                                   float outline) {
    auto* font = new FontFreeType(distanceFieldEnabled, outline);
    font->setGlyphCollection(glyphs, customGlyphs);
    return finishCreate(font, font->createFontObject(fontName, fontSize));
}

// The outline is turned into pixels, 2 becoming 4 at a scale factor of 2, and a negative one
// counts as none.
FontFreeType::FontFreeType(bool distanceFieldEnabled, float outline)
    : _distanceFieldEnabled(distanceFieldEnabled),
      _outlineSize(std::max(0.0f, outline * Director::getInstance()->getContentScaleFactor())),
      _library(getFTLibrary()) {}

bool FontFreeType::createFontObject(const std::string& fontName, float fontSize) {
    _fontName = fontName;
    // FreeType doesn't copy the bytes, so the font has to hold them as long as the face lives.
    _fontData = getFontData(fontName);
    FT_Face face;
    if (_fontData->isNull() || FT_New_Memory_Face(_library.get(), _fontData->getBytes(), _fontData->getSize(),
                                                  0, &face) != FT_Err_Ok)
        return false;
    // From here on the face is freed with the font, so the later failures can simply return.
    _fontRef.reset(face, FT_Done_Face);

    // Without a Unicode map, the first one with a known encoding is taken. Whether characters can
    // be converted for it is left to knowsCharacters, which FontAtlas asks before drawing.
    if (FT_Select_Charmap(face, FT_ENCODING_UNICODE) != FT_Err_Ok) {
        const std::span maps(face->charmaps, static_cast<std::size_t>(face->num_charmaps));
        const auto map = std::ranges::find_if(
            maps, [](FT_CharMap candidate) { return candidate->encoding != FT_ENCODING_NONE; });
        if (map == maps.end() || FT_Set_Charmap(face, *map) != FT_Err_Ok) {
            log("engine: FontFreeType: %s has no character map", fontName.c_str());
            return false;
        }
    }

    if (_outlineSize > 0) {
        FT_Stroker stroker;
        if (FT_Stroker_New(_library.get(), &stroker) != FT_Err_Ok)
            return false;
        _stroker.reset(stroker, FT_Stroker_Done);
        // FreeType wants the radius in 64ths of a pixel: 1.5 becomes 96.
        FT_Stroker_Set(stroker, static_cast<FT_Fixed>(_outlineSize * 64), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
    }

    constexpr FT_UInt DOTS_PER_INCH = 72; // a point is a pixel
    // Also in 64ths: size 24 at a scale factor of 2 gives 3072, which is 48 pixels at 72 dots per
    // inch.
    const auto size =
        static_cast<FT_F26Dot6>(64 * fontSize * Director::getInstance()->getContentScaleFactor());
    return FT_Set_Char_Size(face, size, size, DOTS_PER_INCH, DOTS_PER_INCH) == FT_Err_Ok;
}

void FontFreeType::shutdownFreeType() {
    s_FTlibrary.reset();
    s_cacheFontData.clear();
}

void FontFreeType::releaseFont(const std::string& fontName) {
    // Only the weak pointers go. A font in use keeps its bytes, while the next one to open the
    // file reads it anew.
    std::erase_if(s_cacheFontData,
                  [&](const auto& entry) { return entry.first.find(fontName) != std::string::npos; });
}

void FontFreeType::setGlyphCollection(GlyphCollection glyphs, const std::string& customGlyphs) {
    _usedGlyphs = glyphs;
    _customGlyphs = customGlyphs;
}

FontAtlas* FontFreeType::createFontAtlas() {
    auto* atlas = new FontAtlas(*this);
    atlas->prepareLetterDefinitions(getGlyphCollection());
    return atlas;
}

// ASCII stands for the 95 characters from space to tilde and the 94 from U+00A1 to U+00FE, NEHE
// for the first range alone. With any other choice but CUSTOM the result is empty, and letters are
// drawn only when a text needs them.
std::u32string FontFreeType::getGlyphCollection() const {
    std::u32string glyphs;
    const auto append = [&glyphs](char32_t first, char32_t last) {
        for (char32_t character = first; character <= last; ++character)
            glyphs += character;
    };
    if (_usedGlyphs == GlyphCollection::CUSTOM)
        StringUtils::UTF8ToUTF32(_customGlyphs, glyphs);
    if (_usedGlyphs == GlyphCollection::NEHE || _usedGlyphs == GlyphCollection::ASCII)
        append(U' ', U'~');
    if (_usedGlyphs == GlyphCollection::ASCII)
        append(U'\u00A1', U'\u00FE');
    return glyphs;
}

// Measures

int FontFreeType::getFontMaxHeight() const {
    const FT_Size_Metrics& metrics = _fontRef->size->metrics;
    // The descender is negative, so subtracting it adds the part below the baseline: 1280 and -320
    // give 1600 64ths, or 25 pixels.
    return static_cast<int>((metrics.ascender - metrics.descender) >> 6);
}

int FontFreeType::getFontAscender() const {
    return static_cast<int>(_fontRef->size->metrics.ascender >> 6);
}

const char* FontFreeType::getFontFamily() const {
    return _fontRef->family_name;
}

int FontFreeType::getEncoding() const {
    return _fontRef->charmap->encoding;
}

bool FontFreeType::knowsCharacters() const {
    return getEncoding() == FT_ENCODING_UNICODE || getEncoding() == FT_ENCODING_PRC;
}

unsigned long FontFreeType::codeOf(char32_t character) const {
    return getEncoding() == FT_ENCODING_UNICODE ? character : toGBK(character);
}

int FontFreeType::getHorizontalKerningForChars(char32_t first, char32_t second) const {
    const FT_UInt left = FT_Get_Char_Index(_fontRef.get(), codeOf(first));
    const FT_UInt right = FT_Get_Char_Index(_fontRef.get(), codeOf(second));
    FT_Vector kerning;
    // Index 0 is FreeType's missing glyph, so a pair with an unknown character isn't moved.
    if (!left || !right ||
        FT_Get_Kerning(_fontRef.get(), left, right, FT_KERNING_DEFAULT, &kerning) != FT_Err_Ok)
        return 0;
    return static_cast<int>(kerning.x >> 6);
}

std::vector<int> FontFreeType::getHorizontalKerningForTextUTF32(const std::u32string& text) const {
    std::vector<int> kernings(text.size());
    if (FT_HAS_KERNING(_fontRef.get()))
        for (std::size_t i = 1; i < text.size(); ++i)
            kernings[i] = getHorizontalKerningForChars(text[i - 1], text[i]);
    return kernings;
}

// Letters

GlyphBitmap FontFreeType::getGlyphBitmap(char32_t character) const {
    // Hinting fits a letter to the pixels of one size, which doesn't suit a distance field that is
    // drawn at many. Embedded bitmaps are refused below because the stroker needs outlines.
    const FT_Int32 hinting = _distanceFieldEnabled ? FT_LOAD_NO_HINTING : FT_LOAD_DEFAULT;
    if (FT_Load_Char(_fontRef.get(), codeOf(character), FT_LOAD_NO_BITMAP | FT_LOAD_NO_AUTOHINT | hinting) !=
        FT_Err_Ok)
        return {};
    const FT_GlyphSlot slot = _fontRef->glyph;
    const Coverage letter = draw(slot);
    const Coverage outline = _stroker ? draw(slot, _stroker.get()) : nullptr;
    if (!letter || (_stroker && !outline))
        return {};

    GlyphBitmap glyph;
    glyph.xAdvance = static_cast<int>(slot->metrics.horiAdvance >> 6);
    // A space has an advance but nothing to draw; without pixels, FontAtlas just leaves a gap.
    if (letter->bitmap.width == 0 || letter->bitmap.rows == 0)
        return glyph;

    int left = letter->left;
    int top = letter->top;
    int right = left + static_cast<int>(letter->bitmap.width);
    int bottom = top - static_cast<int>(letter->bitmap.rows);
    // The picture must hold both. A letter from (1, 22) to (11, 0) and an outline from (-1, 24) to
    // (13, -2) need 14 x 26 pixels.
    if (outline) {
        left = std::min(left, outline->left);
        top = std::max(top, outline->top);
        right = std::max(right, outline->left + static_cast<int>(outline->bitmap.width));
        bottom = std::min(bottom, outline->top - static_cast<int>(outline->bitmap.rows));
    }
    glyph.width = right - left;
    glyph.height = top - bottom;
    glyph.offsetX = static_cast<float>(left);
    // Measured from the top of the line downwards, with room for the outline: an ascender of 30, a
    // top of 24 and an outline of 2 give 8.
    glyph.offsetY = static_cast<float>(getFontAscender() - top) + _outlineSize;

    // With an outline, the letter goes into the last channel and the outline into the first, on
    // the RGBA pages of FontAtlas; otherwise the single channel holds the letter.
    const int channels = outline ? 4 : 1;
    glyph.pixels.resize(static_cast<std::size_t>(glyph.width) * glyph.height * channels);
    copyChannel(*letter, glyph, left, top, channels, channels - 1);
    if (outline)
        copyChannel(*outline, glyph, left, top, channels, 0);

    // makeDistanceMap reads one byte for each pixel, so the font must have no outline here;
    // FontAtlasCache sees to that. The margin of 3 on each side turns 20 x 30 pixels into 26 x 36,
    // and the offsets move back by 3 to match.
    if (_distanceFieldEnabled) {
        glyph.pixels = makeDistanceMap(glyph.pixels.data(), glyph.width, glyph.height);
        glyph.width += 2 * DistanceMapSpread;
        glyph.height += 2 * DistanceMapSpread;
        glyph.offsetX -= DistanceMapSpread;
        glyph.offsetY -= DistanceMapSpread;
    }
    return glyph;
}

} // namespace engine
