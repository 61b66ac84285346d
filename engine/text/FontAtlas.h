#pragma once

#include "engine/base/Map.h"
#include "engine/base/Ref.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

class EventCustom;
class Font;
class FontFreeType;
class Texture2D;

/// Where a letter lies on its page, in points from the upper left corner, and how it stands in a line, in
/// pixels.
struct FontLetterDefinition {
    float U = 0;
    float V = 0;
    float width = 0;
    float height = 0;
    float offsetX = 0; ///< from the pen to the left edge
    float offsetY = 0; ///< from the top of the line down to the upper edge
    int textureID = 0; ///< the page
    bool validDefinition = false;
    int xAdvance = 0;
};

/// The letters of a font as pictures on the pages of an atlas, which labels share. A TrueType font draws its
/// letters when a text first needs them.
class FontAtlas : public Ref {
public:
    /// Of the pages of TrueType fonts, in pixels.
    static constexpr int CacheTextureWidth = 512;
    static constexpr int CacheTextureHeight = 512;

    /// Events that a purged atlas sends, with itself as user data: first its pages are to be let go, then a
    /// new atlas is to be taken.
    static constexpr const char* CMD_PURGE_FONTATLAS = "__engine_PURGE_FONTATLAS";
    static constexpr const char* CMD_RESET_FONTATLAS = "__engine_RESET_FONTATLAS";

    explicit FontAtlas(Font& font);
    ~FontAtlas() override;

    /// Draws those characters that the atlas hasn't met. False when there was none.
    bool prepareLetterDefinitions(const std::u32string& text);
    void addLetterDefinition(char32_t character, const FontLetterDefinition& definition) {
        _letterDefinitions[character] = definition;
    }
    /// False when the letter cannot be shown; an unknown one leaves the definition alone.
    bool getLetterDefinitionForChar(char32_t character, FontLetterDefinition& definition) const;
    /// Scales the size of all letters, but not their pictures.
    void scaleFontLetterDefinition(float scale);

    /// The pages, numbered from 0.
    const Map<int, Texture2D*>& getTextures() const { return _atlasTextures; }
    Texture2D* getTexture(int slot) const { return _atlasTextures.at(slot); }
    void addTexture(Texture2D* texture, int slot);

    /// In pixels.
    float getLineHeight() const { return _lineHeight; }
    void setLineHeight(float height) { _lineHeight = height; }
    const Font* getFont() const { return _font; }
    /// The file of a TrueType font, without its folder.
    std::string getFontName() const;

    void setAliasTexParameters() { setAntiAlias(false); }
    void setAntiAliasTexParameters() { setAntiAlias(true); }

    /// Forgets all letters of a TrueType font and tells the labels.
    void purgeTexturesAtlas();
    /// For a listener of the caller's; the atlas registers none.
    void listenRendererRecreated(EventCustom*) { purgeTexturesAtlas(); }

private:
    void addPage();
    void addLetter(char32_t character);
    void uploadChangedRows();
    void setAntiAlias(bool enabled);
    void applyAntiAlias(Texture2D* texture) const;

    Font* _font;
    FontFreeType* _fontFreeType; // the font, when it is one
    float _lineHeight;
    bool _antialiasEnabled = true;
    Map<int, Texture2D*> _atlasTextures;
    std::unordered_map<char32_t, FontLetterDefinition> _letterDefinitions;

    // The last page of a TrueType font is filled row by row.
    std::vector<unsigned char> _currentPageData;
    int _currentPageOrigX = 0;
    int _currentPageOrigY = 0;
    int _currRowHeight = 0;
    int _firstChangedRow = 0;
};

} // namespace engine
