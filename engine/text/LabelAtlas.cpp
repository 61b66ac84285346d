/*
 * Shows text as one quad per byte, cut from a picture of equal tiles. The initWithString overloads
 * lead to the one that takes a texture, which makes room for the string and calls setString. From
 * there updateAtlasValues writes positions, texture coordinates and colours into the atlas. Later
 * changes of text or colour go through the same function, which rebuilds the quads from _string,
 * _firstChar and the tile size.
 */
#include "engine/text/LabelAtlas.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/renderer/TextureCache.h"
#include "engine/text/CharMapList.h"

namespace engine {

LabelAtlas* LabelAtlas::create() {
    return finishCreate(new LabelAtlas, true);
}

LabelAtlas* LabelAtlas::create(const std::string& string, const std::string& charMapFile, int itemWidth,
                               int itemHeight, int startCharMap) {
    auto* label = new LabelAtlas;
    return finishCreate(label,
                        label->initWithString(string, charMapFile, itemWidth, itemHeight, startCharMap));
}

LabelAtlas* LabelAtlas::create(const std::string& string, const std::string& fntFile) {
    auto* label = new LabelAtlas;
    return finishCreate(label, label->initWithString(string, fntFile));
}

bool LabelAtlas::initWithString(const std::string& string, const std::string& fntFile) {
    const auto list = CharMapList::read(fntFile);
    if (!list) {
        log("%s", CharMapList::UNSUPPORTED);
        return false;
    }
    const float scale = _director->getContentScaleFactor();
    // The list counts in pixels and the label in points: a tile 32 pixels wide at a scale factor
    // of 2 becomes 16.
    return initWithString(string, list->texturePath, static_cast<int>(list->itemWidth / scale),
                          static_cast<int>(list->itemHeight / scale), list->firstChar);
}

bool LabelAtlas::initWithString(const std::string& string, const std::string& charMapFile, int itemWidth,
                                int itemHeight, int startCharMap) {
    return initWithString(string, _director->getTextureCache()->addImage(charMapFile), itemWidth, itemHeight,
                          startCharMap);
}

bool LabelAtlas::initWithString(const std::string& string, Texture2D* texture, int itemWidth, int itemHeight,
                                int startCharMap) {
    if (!initWithTexture(texture, itemWidth, itemHeight, static_cast<int>(string.size())))
        return false;
    // Must be set before setString, which already picks tiles by it.
    _firstChar = startCharMap;
    setString(string);
    return true;
}

std::string LabelAtlas::getDescription() const {
    return StringUtils::format("<LabelAtlas | Tag = %d, Label = '%s'>", _tag, _string.c_str());
}

void LabelAtlas::setString(const std::string& label) {
    const auto length = static_cast<std::int64_t>(label.size());
    if (length > _textureAtlas->getTotalQuads())
        _textureAtlas->resizeCapacity(length);
    _string = label;
    updateAtlasValues();
    setContentSize(Size(static_cast<float>(length * _itemWidth), static_cast<float>(_itemHeight)));
    // Quads of a longer former text may still lie in the atlas, so this counts just the present
    // ones.
    _quadsToDraw = length;
}

void LabelAtlas::updateAtlasValues() {
    const auto length = static_cast<std::int64_t>(_string.size());
    ENGINE_ASSERT(length <= _textureAtlas->getCapacity(), "updateAtlasValues: Invalid String length");
    // The tiles are found by dividing by this number.
    if (_itemsPerRow == 0)
        return;

    const float scale = _ignoreContentScaleFactor ? 1 : _director->getContentScaleFactor();
    const Texture2D* texture = _textureAtlas->getTexture();
    // The share of the picture that a tile takes: 16 points at a factor of 2 on 256 pixels give 32
    // / 256 = 0.125.
    const float tileWidth = _itemWidth * scale / texture->getPixelsWide();
    const float tileHeight = _itemHeight * scale / texture->getPixelsHigh();
    const Color4B color(_displayedColor, _displayedOpacity);
    for (std::int64_t i = 0; i < length; ++i) {
        // The cast wraps the difference into 0 to 255, so bytes above 127 also work where char is
        // signed: 0xE9 is -23 there, less a first character of 32 is -55, which becomes tile 201.
        const int tile = static_cast<unsigned char>(_string[i] - _firstChar);
        // Vertices count y upwards and the picture counts rows downwards. With 8 tiles per row,
        // tile 13 starts at column 5 of row 1.
        const auto corner = [&](int right, int down) {
            return V3F_C4B_T2F{
                Vec3((i + right) * _itemWidth, (1 - down) * _itemHeight, 0),
                color,
                {(tile % _itemsPerRow + right) * tileWidth, (tile / _itemsPerRow + down) * tileHeight}};
        };
        const V3F_C4B_T2F_Quad quad{corner(0, 0), corner(0, 1), corner(1, 0), corner(1, 1)};
        _textureAtlas->updateQuad(&quad, i);
    }
}

void LabelAtlas::updateColor() {
    if (_textureAtlas)
        updateAtlasValues();
}

} // namespace engine
