#pragma once

#include "engine/math/Vertex.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/TrianglesCommand.h"
#include "engine/scene/Node.h"
#include "engine/sprites/PolygonInfo.h"
#include "engine/sprites/TextureProtocol.h"
#include "engine/sprites/TextureUniforms.h"
#include "engine/sprites/Visibility.h"

#include <array>
#include <memory>

namespace engine {

class SpriteBatchNode;
class SpriteFrame;
class TextureAtlas;

/// Shows a picture, or a part of one: stretched to the content size, cut into nine slices of which only the
/// middle ones stretch, or as a mesh of triangles. Below a SpriteBatchNode it leaves the drawing to that.
/// Rectangles in a picture are in points and start at its upper left corner.
class Sprite : public Node, public TextureProtocol {
public:
    enum class RenderMode { QUAD, POLYGON, SLICE9, QUAD_BATCHNODE };

    static constexpr unsigned int NO_ATLAS_INDEX = 0xFFFFFFFF;

    /// White and without size.
    static Sprite* create();
    /// Null when the picture cannot be loaded.
    static Sprite* create(const std::string& filename);
    static Sprite* create(const std::string& filename, const Rect& rect);
    static Sprite* create(const PolygonInfo& info);
    static Sprite* createWithTexture(Texture2D* texture);
    static Sprite* createWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false);
    static Sprite* createWithSpriteFrame(SpriteFrame* spriteFrame);
    /// The sprite frame cache has a frame of that name.
    static Sprite* createWithSpriteFrameName(const std::string& spriteFrameName);
    bool init() override;
    virtual bool initWithFile(const std::string& filename);
    virtual bool initWithFile(const std::string& filename, const Rect& rect);
    virtual bool initWithPolygon(const PolygonInfo& info);
    virtual bool initWithTexture(Texture2D* texture);
    /// Without a texture the sprite is white.
    virtual bool initWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false);
    virtual bool initWithSpriteFrame(SpriteFrame* spriteFrame);
    virtual bool initWithSpriteFrameName(const std::string& spriteFrameName);
    ~Sprite() override;

    std::string getDescription() const override;
    /// The file or the sprite frame that the sprite was made from; the type is 1 for a sprite frame.
    const std::string& getResourceName() const { return _resourceName; }
    int getResourceType() const { return _resourceType; }

    /// Keeps the texture rectangle.
    void setTexture(Texture2D* texture) override;
    /// Shows the whole picture.
    virtual void setTexture(const std::string& filename);
    Texture2D* getTexture() const override { return _texture; }

    /// The content size becomes that of the rectangle, or the size of the picture before it was trimmed. A
    /// rotated part was turned clockwise when it was put into the texture; its size is that of the upright
    /// picture.
    virtual void setTextureRect(const Rect& rect);
    virtual void setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize);
    /// Stores the texture rectangle and nothing else.
    virtual void setVertexRect(const Rect& rect) { _rect = rect; }
    const Rect& getTextureRect() const { return _rect; }
    bool isTextureRectRotated() const { return _rectRotated; }

    virtual void setSpriteFrame(SpriteFrame* spriteFrame);
    virtual void setSpriteFrame(const std::string& spriteFrameName);
    /// Shows one frame of an animation in the animation cache.
    virtual void setDisplayFrameWithAnimationName(const std::string& animationName, unsigned int frameIndex);
    virtual bool isFrameDisplayed(const SpriteFrame* spriteFrame) const;
    /// A new frame when the sprite was made without one.
    virtual SpriteFrame* getSpriteFrame() const;

    /// The mesh is drawn as it is, in its own colours and whatever the content size. A batch shows the whole
    /// rectangle instead.
    void setPolygonInfo(const PolygonInfo& info);
    const PolygonInfo& getPolygonInfo() const { return _polygonInfo; }

    /// The part of the picture that stretches in both directions. The corners around it keep their size. The
    /// normalized form is in fractions of the texture rectangle; (0, 0, 1, 1) stretches the picture as a
    /// whole.
    virtual void setCenterRectNormalized(const Rect& rect);
    virtual Rect getCenterRectNormalized() const;
    virtual void setCenterRect(const Rect& rect);
    virtual Rect getCenterRect() const;

    /// A picture that doesn't stretch stands in the middle of the content size.
    void setStretchEnabled(bool enabled);
    bool isStretchEnabled() const { return _stretchEnabled; }
    void setContentSize(const Size& size) override;

    void setFlippedX(bool flippedX);
    bool isFlippedX() const { return _flippedX; }
    /// Of a texture that was drawn into, the flag is the other way round.
    void setFlippedY(bool flippedY);
    bool isFlippedY() const { return _flippedY; }

    const BlendFunc& getBlendFunc() const override { return _blendFunc; }
    void setBlendFunc(const BlendFunc& blendFunc) override { _blendFunc = blendFunc; }
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }
    void setOpacityModifyRGB(bool modify) override;

    void setProgramState(backend::ProgramState* programState) override;
    virtual void updateShaders(const char* vertexSource, const char* fragmentSource);

    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;

    using Node::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void addChild(Node* child, int localZOrder, const std::string& name) override;
    void reorderChild(Node* child, int localZOrder) override;
    void removeChild(Node* child, bool cleanup) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void sortAllChildren() override;

    void setScaleY(float scaleY) override;
    void setVisible(bool visible) override;
    void setIgnoreAnchorPointForPosition(bool ignore) override;

    /// @name For the batch that draws the sprite
    /// @{
    virtual SpriteBatchNode* getBatchNode() const { return _batchNode; }
    /// Null makes the sprite draw itself again.
    virtual void setBatchNode(SpriteBatchNode* batchNode);
    TextureAtlas* getTextureAtlas() const { return _textureAtlas; }
    void setTextureAtlas(TextureAtlas* textureAtlas) { _textureAtlas = textureAtlas; }
    unsigned int getAtlasIndex() const { return _atlasIndex; }
    void setAtlasIndex(unsigned int atlasIndex) { _atlasIndex = atlasIndex; }
    const V3F_C4B_T2F_Quad& getQuad() const { return _quad; }

    /// Whether the quad has to be computed and sent to the atlas again.
    virtual bool isDirty() const { return _dirty; }
    virtual void setDirty(bool dirty) { _dirty = dirty; }
    virtual void setDirtyRecursively(bool dirty);
    /// Brings the quads of the sprite and of all below it up to date in the atlas.
    void updateTransform() override;
    /// @}

protected:
    Sprite() = default;

    void markTransformChanged() override;
    void updateColor() override;

    /// Sets the corners of the quad to where the transform, taken as one of the plane, puts the picture.
    void placeQuad(const Mat4& transform, float z);
    /// Colours the quad as the sprite is drawn with that opacity.
    void colorQuad(std::uint8_t opacity);
    /// Sends the quad to the atlas, if there is one; the sprite isn't dirty any more.
    void sendQuad();

    TextureAtlas* _textureAtlas = nullptr;
    unsigned int _atlasIndex = NO_ATLAS_INDEX;
    SpriteBatchNode* _batchNode = nullptr;
    Texture2D* _texture = nullptr;
    SpriteFrame* _spriteFrame = nullptr;
    RenderMode _renderMode = RenderMode::QUAD;

    Rect _rect;
    bool _rectRotated = false;
    Size _originalContentSize; // before the picture was trimmed
    Vec2 _unflippedOffset;     // from the middle of the original picture to that of the trimmed one
    V3F_C4B_T2F_Quad _quad;

private:
    /// The vertices of nine slices: four rows from the bottom, of four each.
    using SliceGrid = std::array<V3F_C4B_T2F, 16>;

    void updateBlendFunc();
    void forgetSpriteFrame();
    const Texture2D* drawnTexture() const;

    /// The mode of a sprite that has neither a mesh nor a batch.
    RenderMode ownMode() const { return _slices ? RenderMode::SLICE9 : RenderMode::QUAD; }
    bool canBeSliced(const char* operation) const;
    /// Recomputes the vertices from the texture rectangle, the content size and the flips.
    void updatePoly();
    void updateSlices();
    /// Shows the mesh of a frame with the flips and the colour of the sprite.
    void showFramePolygon(const PolygonInfo& info);
    void mirrorPolygon(float Vec3::*axis, float length);
    /// Where the trimmed picture begins in the original one.
    Vec2 trimmedOrigin() const;
    /// Of a point of the upright picture, in fractions from its lower left corner.
    Tex2F textureCoord(float x, float y) const;

    void appendToBatch(Node* child);

    bool _dirty = false;
    bool _recursiveDirty = false;
    bool _shouldBeHidden = false;
    Mat4 _transformToBatch;

    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    TrianglesCommand _trianglesCommand;
    TextureUniforms _uniforms;
    Visibility _visibility;

    Rect _centerRect{0, 0, 1, 1}; // in fractions, from the lower left corner
    PolygonInfo _polygonInfo;
    std::unique_ptr<SliceGrid> _slices;

    bool _opacityModifyRGB = false;
    bool _flippedX = false;
    bool _flippedY = false;
    bool _stretchEnabled = true;
    std::string _resourceName;
    int _resourceType = 0;
};

} // namespace engine
