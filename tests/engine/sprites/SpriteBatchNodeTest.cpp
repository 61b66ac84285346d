/*
 * Checks that a batch keeps the quads of its sprites in drawing order while sprites are added,
 * reordered, moved and removed. order() reads the sprites' names in the order of their quads and
 * checks the indices and the quad count on the way, while paint() compares the pixels that come
 * out. Other tests deal with quads that belong to no child, children added without a quad, other
 * shaders and sprites that outlive the batch. The sprites are autoreleased, so one that has left
 * the batch can still be asked until the pool is cleared.
 */
#include "engine/sprites/SpriteBatchNode.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/sprites/Sprite.h"
#include "tests/support/PixelArt.h"

#include <gtest/gtest.h>

#include <functional>

using namespace engine;

namespace {

class SpriteBatchNodeTest : public testing::Test {
protected:
    ~SpriteBatchNodeTest() override { PoolManager::getInstance()->getCurrentPool()->clear(); }

    /// A pixel of the texture, named like its letter.
    Sprite* pixel(char name, int localZOrder = 0) const {
        // The letter's place in the texture is its column: R is 0 and C is 3. A letter that is not
        // in the texture has no valid column.
        const auto column = static_cast<float>(letters.find(name));
        Sprite* sprite = Sprite::createWithTexture(texture, {column, 0, 1, 1});
        sprite->setAnchorPoint(Vec2::ZERO);
        sprite->setName({name});
        sprite->_setLocalZOrder(localZOrder);
        return sprite;
    }

    /// The names of all sprites in the order of their quads.
    std::string order() const {
        // Changes to the tree or the z order may not have reached the quads yet, so both steps
        // come before anything is read.
        batch->sortAllChildren();
        batch->updateTransform();
        std::string names;
        for (const Sprite* sprite : batch->getDescendants()) {
            // One letter is added per sprite, so the length of names is the index that this sprite
            // should have.
            EXPECT_EQ(sprite->getAtlasIndex(), names.size()) << sprite->getName();
            const V3F_C4B_T2F_Quad& quad = batch->getTextureAtlas()->getQuads()[names.size()];
            // Each letter has a column of its own, so the left texture coordinate is enough to
            // tell whose quad this is.
            EXPECT_EQ(quad.topLeft.texCoord.u, sprite->getQuad().topLeft.texCoord.u) << sprite->getName();
            names += sprite->getName();
        }
        // A quad that a removed sprite left behind would show up here.
        EXPECT_EQ(batch->getTextureAtlas()->getTotalQuads(), static_cast<std::int64_t>(names.size()));
        return names;
    }

    // The members are built in this order, and the texture and the batch each read the one before.
    const std::string letters = "RGBCMYWK";
    Texture2D* texture = textureFrom({letters});
    // There is room for just 2 quads at first, so a test with more sprites also makes the atlas
    // grow.
    SpriteBatchNode* batch = SpriteBatchNode::createWithTexture(texture, 2);
};

TEST_F(SpriteBatchNodeTest, KeepsItsQuadsInTheOrderOfDrawing) {
    Sprite* red = pixel('R');
    Sprite* green = pixel('G', -1);
    Sprite* blue = pixel('B', 1);
    red->addChild(blue);
    red->addChild(green);
    batch->addChild(red);
    batch->addChild(pixel('C'));
    // Children below zero come before their parent and the others after it, and a whole subtree
    // comes before the next sibling.
    EXPECT_EQ(order(), "GRBC");

    Sprite* magenta = pixel('M', -2);
    blue->addChild(magenta);
    // Magenta's -2 counts only among the children of blue, so it moves before blue but not before
    // red.
    EXPECT_EQ(order(), "GRMBC");
    magenta->setLocalZOrder(3);
    EXPECT_EQ(order(), "GRBMC");
    blue->setLocalZOrder(-2);
    // Blue is now below green's -1 and takes magenta along to the front.
    EXPECT_EQ(order(), "BMGRC");
    red->setLocalZOrder(1);
    EXPECT_EQ(order(), "CBMGR");
    batch->reorderChild(batch->getChildByName("C"), 1);
    // Both C and red have z order 1 now, and the one reordered last comes later.
    EXPECT_EQ(order(), "BMGRC");
    // The result is the next free index. The batch takes none itself, so five sprites lead from 0
    // to 5.
    EXPECT_EQ(batch->rebuildIndexInOrder(batch, 0), 5);
    EXPECT_EQ(order(), "BMGRC");

    batch->addChild(pixel('Y', 5));
    red->removeChild(blue, true);
    EXPECT_EQ(order(), "GRCY");
    // Magenta was not removed itself but left together with its parent.
    EXPECT_FALSE(magenta->getBatchNode());
    batch->removeChild(red, true);
    EXPECT_EQ(order(), "CY");
    batch->removeAllChildren();
    EXPECT_EQ(order(), "");
}

TEST_F(SpriteBatchNodeTest, DrawsSpritesWhereTheirParentsPutThem) {
    Sprite* parent = pixel('R');
    Sprite* child = pixel('G');
    parent->addChild(child);
    batch->addChild(parent);
    // The steps build on one another: each starts with the sprites as the step before left them.
    const struct {
        const char* change;
        std::function<void()> apply;
        PixelArt expected;
    } steps[] = {
        {"child moves",
         [&] {
             // Heights count upwards, so y = 1 is the upper of the two rows.
             child->setPosition({2, 1});
         },
         {"..G..", "R...."}},
        {"parent moves",
         [&] {
             parent->setPosition({1, 0});
         },
         {"...G.", ".R..."}},
        {"parent grows", [&] { parent->setScaleX(2); }, {".....", ".RR.."}},
        {"parent stands on another point",
         [&] {
             // Half of the parent's doubled width is 1, so everything moves left by 1: the parent
             // from 1 to 0, and the child from 1 + 2 * 2 = 5, outside the canvas, to 4.
             parent->setAnchorPoint({0.5f, 0});
         },
         {"....G", "RR..."}},
        {"parent hides", [&] { parent->setVisible(false); }, {".....", "....."}},
        {"parent shows", [&] { parent->setVisible(true); }, {"....G", "RR..."}},
        {"child turns black", [&] { child->setColor(Color3B::BLACK); }, {"....K", "RR..."}},
        {"child leaves", [&] { parent->removeChild(child, true); }, {".....", "RR..."}},
    };
    for (const auto& [change, apply, expected] : steps) {
        apply();
        EXPECT_EQ(paint(*batch, 5, 2), expected) << change;
    }
}

TEST_F(SpriteBatchNodeTest, TakesOtherShadersAndTheirUniforms) {
    batch->addChild(pixel('R'));
    batch->updateShaders(positionTextureColor_vert, label_normal_frag);
    backend::ProgramState* state = batch->getProgramState();
    ASSERT_TRUE(state);
    const Color4F green(0, 1, 0, 1);
    // This shader takes its colour from the uniform, so the red pixel comes out green.
    state->setUniform(state->getUniformLocation("u_textColor"), &green, sizeof green);
    EXPECT_EQ(paint(*batch, 1, 1), PixelArt{"G"});
}

TEST_F(SpriteBatchNodeTest, TakesQuadsThatAreNoChildren) {
    Sprite* pen = pixel('R');
    const auto insert = [&](float x, std::int64_t index) {
        pen->setPosition({x, 0});
        pen->setTextureRect({x, 0, 1, 1});
        // The quad keeps its own values, which is why one pen can be moved on and used for the
        // next.
        return batch->insertQuadFromSprite(pen, index);
    };
    for (int x = 0; x < 4; ++x)
        EXPECT_TRUE(insert(static_cast<float>(x), x));
    EXPECT_EQ(paint(*batch, 5, 1), PixelArt{"RGBC."});

    pen->setPosition({0, 0});
    // The pen still shows column 3, a C, and now stands at 0. Quad 2 loses its B and covers the R
    // of quad 0.
    batch->updateQuadFromSprite(pen, 2);
    EXPECT_EQ(paint(*batch, 5, 1), PixelArt{"CG.C."});

    Sprite* kept = pixel('M');
    EXPECT_TRUE(batch->insertQuadFromSprite(kept, 1));
    // The quad at index 1 is already there, and this makes kept the child that owns it. From then
    // on the quad follows the sprite, and leaves with it.
    batch->addSpriteWithoutQuad(kept, 1, 7);
    kept->setPosition({2, 0});
    EXPECT_EQ(paint(*batch, 5, 1), PixelArt{"CGMC."});
    batch->removeChildByTag(7, true);
    EXPECT_EQ(paint(*batch, 5, 1), PixelArt{"CG.C."});

    batch->reserveCapacity(1000000);
    EXPECT_EQ(batch->getTextureAtlas()->getCapacity(), SpriteBatchNode::MAX_SPRITES);
    // Four quads are in use, so this fills the atlas to its limit and the next insertion must be
    // refused.
    batch->getTextureAtlas()->increaseTotalQuadsWith(SpriteBatchNode::MAX_SPRITES - 4);
    EXPECT_FALSE(insert(4, 4));
}

TEST_F(SpriteBatchNodeTest, LetsGoOfChildrenAddedWithoutQuads) {
    batch->addSpriteWithoutQuad(pixel('R'), 0, 7);
    batch->removeChildByTag(7, true);
    EXPECT_EQ(order(), "");

    batch->insertQuadFromSprite(pixel('R'), 0);
    // The child takes over quad 0, which held R, so one quad is left and it shows G.
    batch->addSpriteWithoutQuad(pixel('G'), 0, 7);
    EXPECT_EQ(paint(*batch, 1, 1), PixelArt{"G"});
    batch->removeChildByTag(7, true);
    EXPECT_EQ(order(), "");

    batch->addChild(pixel('R'));
    // Here index 0 already belongs to a child. Removing G afterwards must leave R with its quad.
    batch->addSpriteWithoutQuad(pixel('G'), 0, 7);
    EXPECT_EQ(paint(*batch, 1, 1), PixelArt{"G"});
    batch->removeChildByTag(7, true);
    EXPECT_EQ(order(), "R");
}

TEST_F(SpriteBatchNodeTest, LetsGoOfSpritesThatOutliveIt) {
    Sprite* sprite = pixel('G');
    batch->addChild(sprite);
    sprite->retain();
    // This frees the batch, while the reference taken above keeps the sprite alive. The batch must
    // not be used from here on.
    PoolManager::getInstance()->getCurrentPool()->clear();
    // A sprite that still believed itself in the batch would reach for freed memory here. Green
    // has no red to lose, so the colour stays G.
    sprite->setColor({0, 255, 255});
    EXPECT_EQ(paint(*sprite, 1, 1), PixelArt{"G"});
    sprite->release();
}

TEST_F(SpriteBatchNodeTest, FindsThePlaceOfANewSprite) {
    Sprite* parent = pixel('R');
    Sprite* behind = pixel('G', -1);
    Sprite* inFront = pixel('B', 1);
    parent->addChild(behind);
    parent->addChild(inFront);
    batch->addChild(pixel('C'));
    batch->addChild(parent);
    // The indices below count from this order: C is 0, G 1, R 2 and B 3.
    ASSERT_EQ(order(), "CGRB");
    EXPECT_EQ(batch->lowestAtlasIndexInChild(parent), 1);
    EXPECT_EQ(batch->highestAtlasIndexInChild(parent), 3);
    EXPECT_EQ(batch->atlasIndexForChild(parent, 0), 1);
    // The second argument is the z order to assume, not the one the sprite has. At 1 the sprite
    // would come right after its parent, which is at 2.
    EXPECT_EQ(batch->atlasIndexForChild(behind, 1), 3);
    // At -1 it would follow its sibling, which is at 1, and come before the parent.
    EXPECT_EQ(batch->atlasIndexForChild(inFront, -1), 2);
    EXPECT_EQ(batch->atlasIndexForChild(inFront, 1), 3);
}

TEST_F(SpriteBatchNodeTest, LetsSpritesRemoveEachOtherWhileAllLeave) {
    Sprite* first = pixel('R');
    Sprite* second = pixel('G');
    batch->addChild(first);
    batch->addChild(second);
    // The batch has to be running, or its children would not get the exit callback when they are
    // removed.
    batch->onEnter();
    // The callback changes the list of children while removeAllChildren() is still going through
    // it.
    first->setOnExitCallback([second] { second->removeFromParent(); });
    batch->removeAllChildren();
    EXPECT_EQ(order(), "");
    batch->onExit();
}

using SpriteBatchNodeDeathTest = SpriteBatchNodeTest;

TEST_F(SpriteBatchNodeDeathTest, RefusesWhatItCannotDraw) {
    EXPECT_FALSE(SpriteBatchNode::createWithTexture(nullptr));
    // This child is needed for the last check: the rule about sprites holds for grandchildren as
    // well.
    batch->addChild(pixel('R'));
    EXPECT_DEATH(batch->addChild(Node::create()), "Assertion");
    // This one is a sprite, but its texture is not that of the batch.
    EXPECT_DEATH(batch->addChild(Sprite::create()), "Assertion");
    EXPECT_DEATH(batch->getChildren().front()->addChild(Node::create()), "Assertion");
}

} // namespace
