#pragma once

#include "engine/renderer/BlendFunc.h"
#include "engine/scene/Node.h"
#include "engine/sprites/AtlasCommand.h"
#include "engine/sprites/TextureProtocol.h"

namespace engine {

class TextureAtlas;

/// Draws tiles of a texture that is a grid of equal ones. Which tiles, and where, a subclass decides.
class AtlasNode : public Node, public TextureProtocol {
public:
    static AtlasNode* create(const std::string& tile, int tileWidth, int tileHeight, int itemsToRender);
    bool initWithTileFile(const std::string& tile, int tileWidth, int tileHeight, int itemsToRender);
    /// False without a texture, or with tiles that have no size.
    bool initWithTexture(Texture2D* texture, int tileWidth, int tileHeight, int itemsToRender);
    ~AtlasNode() override;

    /// Fills the quads of the atlas; subclasses override it.
    virtual void updateAtlasValues();

    Texture2D* getTexture() const override;
    void setTexture(Texture2D* texture) override;
    const BlendFunc& getBlendFunc() const override { return _blendFunc; }
    void setBlendFunc(const BlendFunc& blendFunc) override { _blendFunc = blendFunc; }
    void setProgramState(backend::ProgramState* programState) override;

    /// The colour as it was set, although the node is drawn with one that is multiplied by the opacity.
    const Color3B& getColor() const override;
    void setColor(const Color3B& color) override;
    void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
    bool isOpacityModifyRGB() const override { return _isOpacityModifyRGB; }
    void setOpacityModifyRGB(bool isOpacityModifyRGB) override;

    /// Takes the tile size as pixels of the texture. Set before the node is initialised.
    void setIgnoreContentScaleFactor(bool ignore) { _ignoreContentScaleFactor = ignore; }

    TextureAtlas* getTextureAtlas() const { return _textureAtlas; }
    void setTextureAtlas(TextureAtlas* textureAtlas);
    std::int64_t getQuadsToDraw() const { return _quadsToDraw; }
    void setQuadsToDraw(std::int64_t quadsToDraw) { _quadsToDraw = quadsToDraw; }

    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;

protected:
    AtlasNode();

    int _itemsPerRow = 0;
    int _itemsPerColumn = 0;
    int _itemWidth = 0;
    int _itemHeight = 0;
    Color3B _colorAsSet;
    TextureAtlas* _textureAtlas = nullptr;
    bool _isOpacityModifyRGB = false;
    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    std::int64_t _quadsToDraw = 0;
    bool _ignoreContentScaleFactor = false;

private:
    void updateBlendFunc();

    AtlasCommand _command;
};

} // namespace engine
