#pragma once

#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/QuadCommand.h"
#include "engine/scene/Node.h"
#include "engine/sprites/AtlasCommand.h"
#include "engine/sprites/TextureProtocol.h"

#include <vector>

namespace engine {

class Sprite;
class TextureAtlas;

/// Draws all sprites below it, at any depth, in one call. They all use its texture, and each has a quad in
/// its atlas; the order of the quads is the order of drawing. An owner can also lay quads into the atlas
/// without making the sprites children, and then keeps the order itself.
class SpriteBatchNode : public Node, public TextureProtocol {
public:
    static constexpr std::int64_t DEFAULT_CAPACITY = 29;
    static constexpr std::int64_t MAX_SPRITES = QuadCommand::MAX_QUADS;

    /// The capacity grows by itself.
    static SpriteBatchNode* create(const std::string& fileImage, std::int64_t capacity = DEFAULT_CAPACITY);
    static SpriteBatchNode* createWithTexture(Texture2D* texture, std::int64_t capacity = DEFAULT_CAPACITY);
    bool initWithFile(const std::string& fileImage, std::int64_t capacity = DEFAULT_CAPACITY);
    bool initWithTexture(Texture2D* texture, std::int64_t capacity = DEFAULT_CAPACITY);
    bool init() override;
    ~SpriteBatchNode() override;

    std::string getDescription() const override;

    TextureAtlas* getTextureAtlas() const { return _textureAtlas; }
    Texture2D* getTexture() const override;
    void setTexture(Texture2D* texture) override;
    const BlendFunc& getBlendFunc() const override { return _blendFunc; }
    void setBlendFunc(const BlendFunc& blendFunc) override { _blendFunc = blendFunc; }
    virtual void updateShaders(const char* vertexSource, const char* fragmentSource);
    void setProgramState(backend::ProgramState* programState) override;

    /// Children are sprites with the texture of the batch.
    using Node::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void addChild(Node* child, int localZOrder, const std::string& name) override;
    void reorderChild(Node* child, int localZOrder) override;
    void removeChild(Node* child, bool cleanup) override;
    void removeChildAtIndex(std::int64_t index, bool cleanup);
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void sortAllChildren() override;

    /// Called by sprites of the batch when they gain, lose or reorder children of their own.
    void appendChild(Sprite* sprite);
    void removeSpriteFromAtlas(Sprite* sprite);
    void reorderBatch(bool reorder) { _reorderDirty = reorder; }

    /// All sprites that were appended, in the order of their quads.
    const std::vector<Sprite*>& getDescendants() const { return _descendants; }
    /// Numbers a subtree in the order of drawing, without moving quads, and returns the next number.
    std::int64_t rebuildIndexInOrder(Node* parent, std::int64_t index);
    std::int64_t highestAtlasIndexInChild(const Sprite* sprite) const;
    std::int64_t lowestAtlasIndexInChild(const Sprite* sprite) const;
    /// Where a sprite belongs that is among the children of its parent already.
    std::int64_t atlasIndexForChild(const Sprite* sprite, int localZOrder) const;

    /// Lays the quad of a sprite into the atlas, before the one that has the index now. False when the atlas
    /// holds MAX_SPRITES already.
    bool insertQuadFromSprite(Sprite* sprite, std::int64_t index);
    /// Replaces the quad at the index by that of a sprite.
    void updateQuadFromSprite(Sprite* sprite, std::int64_t index);
    /// Adds a child whose quad the caller has laid into the atlas at the index z.
    SpriteBatchNode* addSpriteWithoutQuad(Sprite* child, int z, int tag);

    void increaseAtlasCapacity();
    /// As far as a batch can hold so many.
    void reserveCapacity(std::int64_t newCapacity);

    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;
    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) override;

protected:
    SpriteBatchNode() = default;

    TextureAtlas* _textureAtlas = nullptr;
    std::vector<Sprite*> _descendants;

private:
    void updateBlendFunc();
    Sprite* checkChild(Node* child) const;
    void updateAtlasIndex(Sprite* sprite, std::int64_t& currentIndex);
    void swap(std::int64_t oldIndex, std::int64_t newIndex);

    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    AtlasCommand _command;
};

} // namespace engine
