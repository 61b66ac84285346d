/*
 * Paints a small AtlasNode and compares the pixels, letter by letter, with what its tiles should
 * give. The node under test fills its quads only in updateAtlasValues(), so a drawing test calls
 * initWithTexture() first, then updateAtlasValues(), and changes the number of quads last. The
 * fixture hands the node to the autorelease pool at once and clears the pool in its destructor,
 * which also frees the autoreleased objects that a test creates.
 */
#include "engine/sprites/AtlasNode.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/sprites/Sprite.h"
#include "engine/sprites/SpriteBatchNode.h"
#include "tests/support/Canvas.h"
#include "tests/support/PixelArt.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

/// Draws the tiles of a one-row texture backwards.
class Backwards : public AtlasNode {
public:
    Backwards() = default;

    void updateAtlasValues() override {
        for (int i = 0; i < _itemsPerRow; ++i) {
            V3F_C4B_T2F_Quad quad = Canvas::quad(Rect(_itemWidth * i, 0, _itemWidth, _itemHeight),
                                                 Color4B(getDisplayedColor(), getDisplayedOpacity()));
            // Tile i shows the texture's tile counted from the right. With 3 tiles, i = 0 gets 2/3
            // to 1, the last tile, and i = 2 gets 0 to 1/3.
            const float left = static_cast<float>(_itemsPerRow - 1 - i) / _itemsPerRow;
            const float right = left + 1.0f / _itemsPerRow;
            quad.topLeft.texCoord = {left, 0};
            quad.bottomLeft.texCoord = {left, 1};
            quad.topRight.texCoord = {right, 0};
            quad.bottomRight.texCoord = {right, 1};
            _textureAtlas->updateQuad(&quad, i);
        }
    }
};

class AtlasNodeTest : public testing::Test {
protected:
    AtlasNodeTest() { node->autorelease(); }
    ~AtlasNodeTest() override { PoolManager::getInstance()->getCurrentPool()->clear(); }

    Backwards* node = new Backwards;
    Texture2D* texture = textureFrom({"RRGGBB"});
};

TEST_F(AtlasNodeTest, DrawsTilesAsFarAsThereAreAny) {
    EXPECT_EQ(paint(*node, 7, 1), PixelArt{"......."}) << "without a texture";
    ASSERT_TRUE(node->initWithTexture(texture, 2, 1, 8));
    // The node has a texture now, but its quads have not been filled yet.
    EXPECT_EQ(paint(*node, 7, 1), PixelArt{"......."});
    node->updateAtlasValues();
    // This is more than the 8 quads asked for and the 3 tiles that the texture holds, yet no more
    // than the tiles may appear.
    node->setQuadsToDraw(100);
    EXPECT_EQ(paint(*node, 7, 1), PixelArt{"BBGGRR."});
    node->setQuadsToDraw(2);
    EXPECT_EQ(paint(*node, 7, 1), PixelArt{"BBGG..."});
}

TEST_F(AtlasNodeTest, DrawsWithTheProgramStateThatItIsGivenAsABatchDoes) {
    // One tile spans all 6 columns, so drawing it backwards changes nothing and the node covers
    // the same pixels as the sprite in the batch.
    ASSERT_TRUE(node->initWithTexture(texture, 6, 1, 1));
    node->updateAtlasValues();
    SpriteBatchNode* batch = SpriteBatchNode::createWithTexture(texture);
    Sprite* sprite = Sprite::createWithTexture(texture);
    sprite->setAnchorPoint(Vec2::ZERO);
    batch->addChild(sprite);

    // The reference from new belongs to the test, which gives it up at the end, after both nodes
    // have drawn with the same state.
    auto* state = new backend::ProgramState(positionTextureColor_vert, label_normal_frag);
    const Color4F green(0, 1, 0, 1);
    state->setUniform(state->getUniformLocation("u_textColor"), &green, sizeof green);
    for (Node* drawn : std::initializer_list<Node*>{node, batch}) {
        drawn->setProgramState(state);
        EXPECT_EQ(drawn->getProgramState(), state);
        EXPECT_EQ(paint(*drawn, 7, 1), PixelArt{"GGGGGG."});
    }
    state->release();
}

TEST_F(AtlasNodeTest, RefusesTilesWithoutSize) {
    EXPECT_FALSE(node->initWithTexture(nullptr, 2, 1, 1));
    EXPECT_FALSE(node->initWithTexture(texture, 0, 1, 1));
    EXPECT_FALSE(node->initWithTexture(texture, 2, 0, 1));
}

TEST_F(AtlasNodeTest, MultipliesTheColourByTheOpacity) {
    ASSERT_TRUE(node->initWithTexture(texture, 2, 1, 1));
    node->setOpacityModifyRGB(true);
    const Color3B color(200, 100, 50);
    node->setColor(color);
    node->setOpacity(128);
    // Each channel is scaled by 128 / 255 and rounded down: 200 gives 100, 100 gives 50 and 50
    // gives 25. The colour that was set stays as it is.
    EXPECT_EQ(node->getDisplayedColor(), Color3B(100, 50, 25));
    EXPECT_EQ(node->getColor(), color);
    node->updateDisplayedOpacity(0);
    EXPECT_EQ(node->getDisplayedColor(), Color3B::BLACK) << "as the parent fades";
    node->updateDisplayedOpacity(255);
    node->setOpacityModifyRGB(false);
    EXPECT_EQ(node->getDisplayedColor(), color);
}

} // namespace
