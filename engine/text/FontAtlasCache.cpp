/*
 * Keeps atlases in one table, under a text key that spells out what tells them apart, such as
 * size, outline, offset or cells, along with the file or texture. Each getter builds its key and
 * hands getAtlas a function that makes the font, which runs only when the key is new. The table
 * owns one reference to each atlas, so whatever takes an entry out also has to release it.
 */
#include "engine/text/FontAtlasCache.h"

#include "engine/base/StringUtils.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/Texture2D.h"
#include "engine/text/FontAtlas.h"
#include "engine/text/FontCharMap.h"
#include "engine/text/FontFNT.h"
#include "engine/text/FontFreeType.h"

#include <functional>
#include <unordered_map>
#include <utility>

namespace engine {

namespace {

std::unordered_map<std::string, FontAtlas*> s_atlases;

std::string keyOf(const std::string& fontFileName, const Vec2& imageOffset) {
    return StringUtils::format("%.2f %.2f ", imageOffset.x, imageOffset.y) + fontFileName;
}

FontAtlas* getAtlas(const std::string& key, const std::function<Font*()>& makeFont) {
    const auto entry = s_atlases.find(key);
    if (entry != s_atlases.end())
        return entry->second;
    // The atlas retains its font, so only the atlas has to be kept. A failure leaves no entry, and
    // the next request tries again.
    Font* font = makeFont();
    FontAtlas* atlas = font ? font->createFontAtlas() : nullptr;
    if (atlas)
        s_atlases[key] = atlas;
    return atlas;
}

} // namespace

FontAtlas* FontAtlasCache::getFontAtlasTTF(const _ttfConfig* config) {
    const std::string file = FileUtils::getInstance()->getNewFilename(config->fontFilePath);
    // An outline rules out the distance field. This is settled before the key is built, so that
    // size 24 with outline 2 begins with "24.00 2 " whether or not a distance field was asked for.
    const bool distanceField = config->distanceFieldEnabled && config->outlineSize <= 0;
    // The wanted glyphs are not part of the key: the first request decides which are drawn in
    // advance, and others follow when a text needs them.
    const std::string key =
        StringUtils::format("%s%.2f %d ", distanceField ? "df " : "", config->fontSize, config->outlineSize) +
        file;
    return getAtlas(key, [&] {
        return FontFreeType::create(file, config->fontSize, config->glyphs, config->customGlyphs,
                                    distanceField, static_cast<float>(config->outlineSize));
    });
}

FontAtlas* FontAtlasCache::getFontAtlasFNT(const std::string& fontFileName, const Vec2& imageOffset) {
    const std::string file = FileUtils::getInstance()->getNewFilename(fontFileName);
    return getAtlas(keyOf(file, imageOffset), [&] { return FontFNT::create(file, imageOffset); });
}

FontAtlas* FontAtlasCache::getFontAtlasCharMap(const std::string& plistFile) {
    return getAtlas(plistFile, [&] { return FontCharMap::create(plistFile); });
}

FontAtlas* FontAtlasCache::getFontAtlasCharMap(Texture2D* texture, int itemWidth, int itemHeight,
                                               int startCharMap) {
    // Two Texture2D objects with the same backend texture share an atlas if their cells agree.
    const void* picture = texture->getBackendTexture();
    return getAtlas(StringUtils::format("name:%p_%d_%d_%d", picture, itemWidth, itemHeight, startCharMap),
                    [&] { return FontCharMap::create(texture, itemWidth, itemHeight, startCharMap); });
}

FontAtlas* FontAtlasCache::getFontAtlasCharMap(const std::string& charMapFile, int itemWidth, int itemHeight,
                                               int startCharMap) {
    return getAtlas(StringUtils::format("%d %d %d ", itemWidth, itemHeight, startCharMap) + charMapFile,
                    [&] { return FontCharMap::create(charMapFile, itemWidth, itemHeight, startCharMap); });
}

bool FontAtlasCache::releaseFontAtlas(FontAtlas* atlas) {
    const auto entry = std::find_if(s_atlases.begin(), s_atlases.end(),
                                    [atlas](const auto& candidate) { return candidate.second == atlas; });
    if (entry == s_atlases.end())
        return false;
    // A count of 1 means that only the table's reference is left and the release below destroys
    // the atlas. The entry has to go, or it would keep a dangling pointer.
    if (atlas->getReferenceCount() == 1)
        s_atlases.erase(entry);
    atlas->release();
    return true;
}

void FontAtlasCache::reloadFontAtlasFNT(const std::string& fontFileName, const Vec2& imageOffset) {
    const std::string key = keyOf(fontFileName, imageOffset);
    // The old entry must be gone before getAtlas runs, or it would be handed back unchanged.
    if (const auto old = s_atlases.extract(key))
        old.mapped()->release();
    FontFNT::reloadBMFontResource(fontFileName);
    getAtlas(key, [&] { return FontFNT::create(fontFileName, imageOffset); });
}

void FontAtlasCache::unloadFontAtlasTTF(const std::string& fontFileName) {
    std::erase_if(s_atlases, [&](const auto& entry) {
        // The search covers the whole key, so one file name drops all its sizes and outlines.
        // Whoever still holds such an atlas keeps it, but releaseFontAtlas won't find it any more.
        const bool isUnloaded = entry.first.find(fontFileName) != std::string::npos;
        if (isUnloaded)
            entry.second->release();
        return isUnloaded;
    });
}

// The table is emptied before the loop, so atlases that are requested during a purge go into the
// new one; they neither upset the loop nor get released by it.
void FontAtlasCache::purgeCachedData() {
    // Labels take new atlases as soon as they hear of it.
    for (const auto& [key, atlas] : std::exchange(s_atlases, {})) {
        if (atlas->getReferenceCount() > 1)
            atlas->purgeTexturesAtlas();
        atlas->release();
    }
}

} // namespace engine
