#pragma once

#include <string>

namespace engine {

class FontAtlas;
class Texture2D;
class Vec2;
struct _ttfConfig;

/// Makes one atlas for each font, size and way of drawing, and hands it to all that ask. It holds a reference
/// of its own; whoever uses an atlas retains it. Null is returned, and nothing kept, when there is no such
/// font.
class FontAtlasCache {
public:
    static FontAtlas* getFontAtlasTTF(const _ttfConfig* config);
    /// The offset moves all letters on the picture, in pixels.
    static FontAtlas* getFontAtlasFNT(const std::string& fontFileName, const Vec2& imageOffset);
    static FontAtlas* getFontAtlasCharMap(const std::string& plistFile);
    static FontAtlas* getFontAtlasCharMap(Texture2D* texture, int itemWidth, int itemHeight,
                                          int startCharMap);
    static FontAtlas* getFontAtlasCharMap(const std::string& charMapFile, int itemWidth, int itemHeight,
                                          int startCharMap);

    /// Releases one reference. An atlas that only the cache holds leaves it. False, and nothing released,
    /// when the cache doesn't have the atlas.
    static bool releaseFontAtlas(FontAtlas* atlas);
    /// Reads the file and its picture again. Labels keep the atlas that they have.
    static void reloadFontAtlasFNT(const std::string& fontFileName, const Vec2& imageOffset);
    /// Forgets all fonts whose file has this in its name.
    static void unloadFontAtlasTTF(const std::string& fontFileName);
    /// Forgets all fonts; labels make theirs anew.
    static void purgeCachedData();

    FontAtlasCache() = delete;
};

} // namespace engine
