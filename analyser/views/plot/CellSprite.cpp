/*
 * Shows a changing grid of cells by refilling the one texture that the sprite was created with,
 * and leaves the stretching to the sprite's scale. After an image of another size, stretchOver()
 * has to follow show(), since the scale depends on the content size.
 */
#include "analyser/views/plot/CellSprite.h"

#include "engine/renderer/Texture2D.h"

using namespace engine;

namespace {

/// The texture gets new storage only when its size changes.
bool fill(Texture2D& texture, const CellImage& image) {
    const auto columns = static_cast<int>(image.columns);
    const auto rows = static_cast<int>(image.rows);
    return texture.initWithData(image.cells.data(),
                                static_cast<std::int64_t>(image.cells.size() * sizeof(Color4B)),
                                backend::PixelFormat::RGBA8888, columns, rows,
                                Size(static_cast<float>(columns), static_cast<float>(rows)));
}

} // namespace

CellSprite* CellSprite::create(Filter filter) {
    auto* texture = new Texture2D;
    texture->autorelease();
    // A single cell gives the texture a size before the first image arrives.
    if (!fill(*texture, {1, 1, {Color4B()}}))
        return nullptr;
    if (filter == Filter::NEAREST)
        texture->setAliasTexParameters();
    auto* sprite = new CellSprite;
    sprite->setVisible(false);
    return finishCreate(sprite, sprite->initWithTexture(texture));
}

void CellSprite::show(const CellImage& image) {
    const Size oldSize = _texture->getContentSize();
    // An empty image skips fill(), so the texture keeps its last size and cells while hidden.
    setVisible(!image.isEmpty() && fill(*_texture, image));
    if (!_texture->getContentSize().equals(oldSize))
        setTextureRect({Vec2::ZERO, _texture->getContentSize()});
}

void CellSprite::stretchOver(const Rect& rect) {
    setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    setPosition(rect.origin);
    // An image of 50 by 20 cells over a rectangle of 200 by 100 gets the scales 4 and 5.
    setScale(rect.size.width / getContentSize().width, rect.size.height / getContentSize().height);
}
