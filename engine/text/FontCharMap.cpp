/*
 * Cuts a picture into equal cells and enters one letter for each into an atlas. The ways to create
 * a font lead into each other: a property list yields a path and the cells, a path yields a
 * texture, and the overload for textures checks the cells before it makes the font. The font
 * retains the texture, which becomes the only page of the atlas.
 */
#include "engine/text/FontCharMap.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"
#include "engine/text/CharMapList.h"
#include "engine/text/FontAtlas.h"

namespace engine {

FontCharMap* FontCharMap::create(const std::string& plistFile) {
    const auto list = CharMapList::read(plistFile);
    if (!list) {
        log("Assert failed: %s", CharMapList::UNSUPPORTED);
        return nullptr;
    }
    return create(list->texturePath, list->itemWidth, list->itemHeight, list->firstChar);
}

FontCharMap* FontCharMap::create(const std::string& charMapFile, int itemWidth, int itemHeight,
                                 int startCharMap) {
    Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(charMapFile);
    return texture ? create(texture, itemWidth, itemHeight, startCharMap) : nullptr;
}

FontCharMap* FontCharMap::create(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap) {
    // createFontAtlas divides by both, so a size of 0 must not get past this point.
    if (itemWidth <= 0 || itemHeight <= 0) {
        log("engine: FontCharMap: cells of %d x %d", itemWidth, itemHeight);
        return nullptr;
    }
    return finishCreate(new FontCharMap(texture, itemWidth, itemHeight, startCharMap), true);
}

FontCharMap::FontCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap)
    : _texture(texture), _mapStartChar(startCharMap), _itemWidth(itemWidth), _itemHeight(itemHeight) {
    _texture->retain();
}

FontCharMap::~FontCharMap() {
    _texture->release();
}

FontAtlas* FontCharMap::createFontAtlas() {
    const float scale = Director::getInstance()->getContentScaleFactor();
    // Only whole cells count: 130 pixels with cells of 16 make 8 columns, and the 2 pixels left
    // over are ignored.
    const int rows = _texture->getPixelsHigh() / _itemHeight;
    const int columns = _texture->getPixelsWide() / _itemWidth;

    auto* atlas = new FontAtlas(*this);
    atlas->setLineHeight(static_cast<float>(_itemHeight));
    atlas->addTexture(_texture, 0);

    FontLetterDefinition definition;
    definition.width = _itemWidth / scale;
    definition.height = _itemHeight / scale;
    definition.validDefinition = true;
    definition.xAdvance = _itemWidth;
    for (int cell = 0; cell < rows * columns; ++cell) {
        // The remainder is the column and the quotient the row: with 16 columns, cell 35 lies in
        // column 3 of row 2, at U = 24 when cells are 8 points wide.
        definition.U = cell % columns * definition.width;
        definition.V = cell / columns * definition.height;
        atlas->addLetterDefinition(static_cast<char32_t>(_mapStartChar + cell), definition);
    }
    return atlas;
}

} // namespace engine
