/*
 * Draws tiles of one texture as the quads of an atlas, with subclasses filling in the quads
 * through updateAtlasValues. Initialization makes the atlas, counts the tiles that fit and picks
 * the blending; draw then hands the atlas to the command. When the texture has premultiplied
 * alpha, the colour given to Node is scaled by the displayed opacity, while _colorAsSet keeps the
 * unscaled one.
 */
#include "engine/sprites/AtlasNode.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/renderer/TextureCache.h"
#include "engine/renderer/backend/BuiltInShaders.h"

namespace engine {

AtlasNode::AtlasNode() {
    Node::setProgramState(_command.setShaders(positionTextureColor_vert, positionTextureColor_frag));
}

AtlasNode::~AtlasNode() {
    setTextureAtlas(nullptr);
}

// Node and the command have to share one state, or values set through the node would not reach
// what is drawn.
void AtlasNode::setProgramState(backend::ProgramState* programState) {
    Node::setProgramState(programState);
    _command.setProgramState(programState);
}

AtlasNode* AtlasNode::create(const std::string& tile, int tileWidth, int tileHeight, int itemsToRender) {
    auto* node = new AtlasNode;
    return finishCreate(node, node->initWithTileFile(tile, tileWidth, tileHeight, itemsToRender));
}

bool AtlasNode::initWithTileFile(const std::string& tile, int tileWidth, int tileHeight, int itemsToRender) {
    ENGINE_ASSERT(!tile.empty(), "file size should not be empty");
    return initWithTexture(_director->getTextureCache()->addImage(tile), tileWidth, tileHeight,
                           itemsToRender);
}

bool AtlasNode::initWithTexture(Texture2D* texture, int tileWidth, int tileHeight, int itemsToRender) {
    // A missing texture ends in the same failure as an atlas that could not be made.
    TextureAtlas* atlas = texture ? TextureAtlas::createWithTexture(texture, itemsToRender) : nullptr;
    if (!atlas) {
        log("engine: Could not initialize AtlasNode. Invalid Texture.");
        return false;
    }
    // Checked before the divisions below.
    if (tileWidth <= 0 || tileHeight <= 0) {
        log("engine: AtlasNode: tiles of %d x %d", tileWidth, tileHeight);
        return false;
    }
    setTextureAtlas(atlas);

    const Size size =
        _ignoreContentScaleFactor ? texture->getContentSizeInPixels() : texture->getContentSize();
    _itemWidth = tileWidth;
    _itemHeight = tileHeight;
    // Only whole tiles count: a width of 100 with tiles of 32 gives 3, and the remaining 4 are
    // left unused.
    _itemsPerRow = static_cast<int>(size.width / tileWidth);
    _itemsPerColumn = static_cast<int>(size.height / tileHeight);
    _quadsToDraw = itemsToRender;

    // Both are set before updateBlendFunc, which reads the current colour and, with this flag on,
    // gets it from _colorAsSet. The atlas has to be in place by then as well, since the texture is
    // read from it.
    _colorAsSet = Color3B::WHITE;
    _isOpacityModifyRGB = true;
    updateBlendFunc();
    return true;
}

// A subclass has to override this; the base class does not know where its tiles go.
void AtlasNode::updateAtlasValues() {
    ENGINE_ASSERT(false, "AtlasNode:Abstract updateAtlasValue not overridden");
}

void AtlasNode::setTextureAtlas(TextureAtlas* textureAtlas) {
    replaceDrawn(_textureAtlas, textureAtlas);
}

Texture2D* AtlasNode::getTexture() const {
    return _textureAtlas ? _textureAtlas->getTexture() : nullptr;
}

// Needs an atlas, so initialization must have succeeded. The new texture may store its alpha
// differently, hence the new blending.
void AtlasNode::setTexture(Texture2D* texture) {
    _textureAtlas->setTexture(texture);
    updateBlendFunc();
}

void AtlasNode::updateBlendFunc() {
    const bool premultiplied = getTexture()->hasPremultipliedAlpha();
    _blendFunc = BlendFunc::forAlpha(premultiplied);
    setOpacityModifyRGB(premultiplied);
}

void AtlasNode::draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) {
    if (_textureAtlas)
        _command.draw(renderer, _textureAtlas, _quadsToDraw, _blendFunc, _globalZOrder, transform, flags);
}

// Colour and opacity

const Color3B& AtlasNode::getColor() const {
    // Node holds the scaled colour while the flag is on, so the one that the caller set is
    // returned instead.
    return _isOpacityModifyRGB ? _colorAsSet : Node::getColor();
}

void AtlasNode::setColor(const Color3B& color) {
    _colorAsSet = color;
    // With a displayed opacity of 128, a part of 200 becomes 200 * 128 / 255 = 100. With the flag
    // off, 255 leaves each part as it is.
    const int opacity = _isOpacityModifyRGB ? _displayedOpacity : 255;
    const auto scale = [opacity](int part) { return static_cast<std::uint8_t>(part * opacity / 255); };
    Node::setColor({scale(_colorAsSet.r), scale(_colorAsSet.g), scale(_colorAsSet.b)});
}

// Node goes first, because setColor reads the new displayed opacity. Scaling starts from the
// unscaled colour each time, so repeated fades do not darken it for good.
void AtlasNode::updateDisplayedOpacity(std::uint8_t parentOpacity) {
    Node::updateDisplayedOpacity(parentOpacity);
    if (_isOpacityModifyRGB)
        setColor(_colorAsSet);
}

void AtlasNode::setOpacityModifyRGB(bool isOpacityModifyRGB) {
    // Read under the old flag and set under the new one, so that the same colour is scaled, or no
    // longer scaled, as the new flag asks.
    const Color3B color = getColor();
    _isOpacityModifyRGB = isOpacityModifyRGB;
    setColor(color);
}

} // namespace engine
