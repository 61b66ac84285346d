/*
 * Packs the letters of a font into pages and remembers where each one lies. For a TrueType font,
 * prepareLetterDefinitions has addLetter draw the characters not yet known into a copy of the last
 * page in memory, from left to right and row by row; addPage starts the next page when that one is
 * full. The texture lags behind this copy until uploadChangedRows sends the touched rows, so that
 * must happen before a page is left and at the end of a batch. Other fonts enter their letters and
 * pages from outside, and preparing or purging does nothing for them.
 */
#include "engine/text/FontAtlas.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/renderer/Texture2D.h"
#include "engine/text/FontFreeType.h"

#include <algorithm>

namespace engine {

namespace {

/// Around each letter, so that its neighbours don't shine in when it is drawn between two pixels.
constexpr int BORDER = 1;

} // namespace

// An outline sticks out above and below the letters, so a line grows by twice its size: a font 25
// pixels high with an outline of 2 gets lines of 29.
FontAtlas::FontAtlas(Font& font)
    : _font(&font), _fontFreeType(dynamic_cast<FontFreeType*>(&font)), _lineHeight(font.getFontMaxHeight()) {
    _font->retain();
    if (_fontFreeType)
        _lineHeight += 2 * _fontFreeType->getOutlineSize();
}

FontAtlas::~FontAtlas() {
    _font->release();
}

std::string FontAtlas::getFontName() const {
    if (!_fontFreeType)
        return {};
    const std::string& path = _fontFreeType->getFontName();
    std::size_t separator = path.rfind('/');
    if (separator == std::string::npos)
        separator = path.rfind('\\');
    return path.substr(separator + 1); // npos + 1 is 0
}

// Letters

bool FontAtlas::getLetterDefinitionForChar(char32_t character, FontLetterDefinition& definition) const {
    const auto entry = _letterDefinitions.find(character);
    if (entry == _letterDefinitions.end())
        return false;
    definition = entry->second;
    return definition.validDefinition;
}

void FontAtlas::scaleFontLetterDefinition(float scale) {
    for (auto& [character, definition] : _letterDefinitions) {
        definition.width *= scale;
        definition.height *= scale;
        definition.offsetX *= scale;
        definition.offsetY *= scale;
        // The advance is a whole number and loses its fraction here, 7 at a scale of 1.5 becoming
        // 10, so scaling back need not restore it.
        definition.xAdvance = static_cast<int>(definition.xAdvance * scale);
    }
}

bool FontAtlas::prepareLetterDefinitions(const std::u32string& text) {
    if (!_fontFreeType || text.empty())
        return false;
    if (!_fontFreeType->knowsCharacters()) {
        log("FontAtlas::findNewCharacters: Unsupported encoding:%d", _fontFreeType->getEncoding());
        return false;
    }
    const std::size_t known = _letterDefinitions.size();
    // Rows above the current one were sent with earlier batches. The current row is sent again
    // from its top, because new letters may still join it on the right.
    _firstChangedRow = _currentPageOrigY;
    for (char32_t character : text)
        if (!_letterDefinitions.contains(character))
            addLetter(character);
    if (_letterDefinitions.size() == known)
        return false;
    uploadChangedRows();
    return true;
}

void FontAtlas::addLetter(char32_t character) {
    const GlyphBitmap glyph = _fontFreeType->getGlyphBitmap(character);
    // The entry is made even when nothing can be drawn, so the character isn't tried again with
    // the next text. One with an advance but no picture, such as a space, is valid and only moves
    // the pen.
    FontLetterDefinition& definition = _letterDefinitions[character];
    definition.xAdvance = glyph.xAdvance;
    definition.validDefinition = glyph.xAdvance != 0;

    // What is larger than a page leaves a gap, like a space.
    const int width = glyph.width + 2 * BORDER;
    const int height = glyph.height + 2 * BORDER;
    if (glyph.pixels.empty() || width > CacheTextureWidth || height > CacheTextureHeight)
        return;

    // A letter that doesn't fit beside the last one opens a row below the tallest letter of this
    // one. At x = 500, a width of 20 would end at 520, beyond 512.
    if (_currentPageOrigX + width > CacheTextureWidth) {
        _currentPageOrigX = 0;
        _currentPageOrigY += _currRowHeight;
        _currRowHeight = 0;
    }
    // Has to follow the change of row, which may have pushed the letter past the bottom edge.
    if (_atlasTextures.empty() || _currentPageOrigY + height > CacheTextureHeight)
        addPage();

    // One byte for a plain letter or a distance field, four with an outline. The format chosen in
    // addPage must agree, since this size also finds the place in the page.
    const std::size_t pixelSize = glyph.pixels.size() / glyph.width / glyph.height;
    const std::size_t rowSize = pixelSize * glyph.width;
    for (int row = 0; row < glyph.height; ++row) {
        const std::size_t y = _currentPageOrigY + BORDER + row;
        const std::size_t x = _currentPageOrigX + BORDER;
        std::copy_n(&glyph.pixels[row * rowSize], rowSize,
                    &_currentPageData[(y * CacheTextureWidth + x) * pixelSize]);
    }

    const float scale = Director::getInstance()->getContentScaleFactor();
    // The rectangle includes the border, and the offsets below step back by the same amount, so
    // the letter itself stays in its place.
    definition.U = _currentPageOrigX / scale;
    definition.V = _currentPageOrigY / scale;
    definition.width = width / scale;
    definition.height = height / scale;
    definition.offsetX = glyph.offsetX - BORDER;
    definition.offsetY = glyph.offsetY - BORDER;
    definition.textureID = static_cast<int>(_atlasTextures.size()) - 1;
    definition.validDefinition = true;

    _currentPageOrigX += width + 1;
    _currRowHeight = std::max(_currRowHeight, height);
}

// Pages

void FontAtlas::addTexture(Texture2D* texture, int slot) {
    _atlasTextures.insert(slot, texture);
}

void FontAtlas::addPage() {
    // These rows belong to the page that is still the last one; once the new page is added, they
    // could no longer reach it.
    uploadChangedRows();
    _currentPageOrigX = _currentPageOrigY = _currRowHeight = _firstChangedRow = 0;

    const bool hasOutline = _fontFreeType->getOutlineSize() > 0;
    const auto format = hasOutline ? backend::PixelFormat::RGBA8888 : backend::PixelFormat::A8;
    _currentPageData.assign(backend::dataLength(format, CacheTextureWidth, CacheTextureHeight), 0);
    auto* texture = new Texture2D;
    texture->initWithData(_currentPageData.data(), static_cast<std::int64_t>(_currentPageData.size()), format,
                          CacheTextureWidth, CacheTextureHeight, Size(CacheTextureWidth, CacheTextureHeight));
    applyAntiAlias(texture);
    addTexture(texture, static_cast<int>(_atlasTextures.size()));
    texture->release();
}

void FontAtlas::uploadChangedRows() {
    // Comes to 0 before the first page exists, when there is no texture to update.
    const int rows = _currentPageOrigY + _currRowHeight - _firstChangedRow;
    if (rows <= 0)
        return;
    const std::size_t rowSize = _currentPageData.size() / CacheTextureHeight;
    getTexture(static_cast<int>(_atlasTextures.size()) - 1)
        ->updateWithData(&_currentPageData[_firstChangedRow * rowSize], 0, _firstChangedRow,
                         CacheTextureWidth, rows);
}

void FontAtlas::setAntiAlias(bool enabled) {
    if (_antialiasEnabled == enabled)
        return;
    _antialiasEnabled = enabled;
    for (const auto& [slot, texture] : _atlasTextures)
        applyAntiAlias(texture);
}

void FontAtlas::applyAntiAlias(Texture2D* texture) const {
    if (_antialiasEnabled)
        texture->setAntiAliasTexParameters();
    else
        texture->setAliasTexParameters();
}

void FontAtlas::purgeTexturesAtlas() {
    if (!_fontFreeType)
        return;
    // The pages must go together with the position: addLetter starts a new page when there is
    // none, and only addPage makes _currentPageData usable again.
    _atlasTextures.clear();
    _letterDefinitions.clear();
    _currentPageData.clear();
    _currentPageOrigX = _currentPageOrigY = _currRowHeight = 0;

    retain(); // the labels let go of it
    EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
    dispatcher->dispatchCustomEvent(CMD_PURGE_FONTATLAS, this);
    dispatcher->dispatchCustomEvent(CMD_RESET_FONTATLAS, this);
    release();
}

} // namespace engine
