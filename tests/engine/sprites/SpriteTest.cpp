/*
 * Paints sprites in many states and compares the canvas, letter by letter, with the picture
 * expected. The larger tests are tables: a row gives a sprite, an optional change and the expected
 * pixels, and one loop places, changes and paints each sprite. Expected rows run from top to
 * bottom while positions count upwards, so a sprite lower than the canvas appears in its last
 * rows. The first table also sends each sprite through a batch and back, which has to give the
 * same pixels.
 */
#include "engine/sprites/Sprite.h"

#include "engine/actions/Animation.h"
#include "engine/actions/AnimationCache.h"
#include "engine/base/AutoreleasePool.h"
#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/sprites/SpriteBatchNode.h"
#include "engine/sprites/SpriteFrame.h"
#include "tests/support/PixelArt.h"

#include <gtest/gtest.h>

#include <functional>

using namespace engine;

namespace {

class SpriteTest : public testing::Test {
protected:
    ~SpriteTest() override { PoolManager::getInstance()->getCurrentPool()->clear(); }

    /// Its lower left corner stands on the origin.
    static Sprite* place(Sprite* sprite) {
        sprite->setAnchorPoint(Vec2::ZERO);
        return sprite;
    }

    // The same picture upright, and turned clockwise among others.
    Texture2D* picture = textureFrom({"RGB", "YWC"});
    // The black pixels around the picture reveal a rectangle that is off by one. A rectangle gives
    // the upright size, so {1, 1, 3, 2} rotated covers 2 columns and 3 rows here.
    Texture2D* sheet = textureFrom({"KKKKK", "KYRKK", "KWGKK", "KCBKK"});
};

TEST_F(SpriteTest, ShowsItsPictureRightToThePixel) {
    const Rect whole(0, 0, 3, 2);
    // Two empty columns were trimmed off at the left and an empty row at the bottom.
    SpriteFrame* trimmed = SpriteFrame::createWithTexture(picture, whole, false, {1, 0.5f}, {5, 3});
    SpriteFrame* trimmedAndRotated =
        SpriteFrame::createWithTexture(sheet, {1, 1, 3, 2}, true, {1, 0.5f}, {5, 3});
    const struct {
        const char* name;
        Sprite* sprite;
        // It is empty where the sprite is shown as created, and calling an empty function would
        // throw.
        std::function<void(Sprite*)> change;
        PixelArt expected;
    } cases[] = {
        {"plain", Sprite::createWithTexture(picture), {}, {".....", "RGB..", "YWC.."}},
        {"a part of the texture",
         Sprite::createWithTexture(picture, {1, 0, 2, 1}),
         {},
         {".....", ".....", "GB..."}},
        {"rotated", Sprite::createWithTexture(sheet, {1, 1, 3, 2}, true), {}, {".....", "RGB..", "YWC.."}},
        {"flipped along x",
         Sprite::createWithTexture(picture),
         [](Sprite* s) { s->setFlippedX(true); },
         {".....", "BGR..", "CWY.."}},
        {"flipped along y",
         Sprite::createWithTexture(picture),
         [](Sprite* s) { s->setFlippedY(true); },
         {".....", "YWC..", "RGB.."}},
        {"rotated and flipped along x",
         Sprite::createWithTexture(sheet, {1, 1, 3, 2}, true),
         [](Sprite* s) { s->setFlippedX(true); },
         {".....", "BGR..", "CWY.."}},
        {"rotated and flipped along y",
         Sprite::createWithTexture(sheet, {1, 1, 3, 2}, true),
         [](Sprite* s) { s->setFlippedY(true); },
         {".....", "YWC..", "RGB.."}},
        {"trimmed", Sprite::createWithSpriteFrame(trimmed), {}, {"..RGB", "..YWC", "....."}},
        {"trimmed and rotated",
         Sprite::createWithSpriteFrame(trimmedAndRotated),
         {},
         {"..RGB", "..YWC", "....."}},
        {"trimmed and flipped",
         Sprite::createWithSpriteFrame(trimmed),
         [](Sprite* s) {
             // The trimmed margin is mirrored too: the offset (1, 0.5) acts as (-1, -0.5), and the
             // picture moves from the upper right to the lower left corner.
             s->setFlippedX(true);
             s->setFlippedY(true);
         },
         {".....", "CWY..", "BGR.."}},
        {"tinted",
         Sprite::createWithTexture(picture),
         [](Sprite* s) {
             // The tint multiplies each channel. Without blue, B turns into K, W into Y and C into
             // G.
             s->setColor({255, 255, 0});
         },
         {".....", "RGK..", "YYG.."}},
        {"another texture rectangle",
         Sprite::createWithTexture(picture),
         [](Sprite* s) {
             // Rows of the texture count from the top, so y = 1 is the row YWC. The sprite also
             // takes the size of the new rectangle.
             s->setTextureRect({0, 1, 2, 1});
         },
         {".....", ".....", "YW..."}},
    };
    for (const auto& [name, sprite, change, expected] : cases) {
        place(sprite);
        if (change)
            change(sprite);
        EXPECT_EQ(paint(*sprite, 5, 3), expected) << name;

        SpriteBatchNode* batch = SpriteBatchNode::createWithTexture(sprite->getTexture());
        batch->addChild(sprite);
        EXPECT_EQ(paint(*batch, 5, 3), expected) << name << ", in a batch";

        // The sprite survives this because the pool still holds it, and it must go back to drawing
        // itself.
        batch->removeAllChildren();
        EXPECT_EQ(paint(*sprite, 5, 3), expected) << name << ", back from the batch";
    }
}

TEST_F(SpriteTest, StretchesToTheContentSize) {
    Texture2D* frame = textureFrom({"RGBC", "YWKM", "MCYR"});
    Texture2D* turned = textureFrom({"MYR", "CWG", "YKB", "RMC"});
    Texture2D* strip = textureFrom({"RRGGBB"});
    // For a picture of 4 by 3 this leaves borders of 1 and 2 columns and of 1 row each. At 6 by 4
    // the borders keep their size and the middle grows to 3 by 2.
    const Rect centre(1, 1, 1, 1);
    const struct {
        const char* name;
        Sprite* sprite;
        // In pixels of the upright picture; an empty rectangle means no slices.
        Rect centre;
        Size size;
        std::function<void(Sprite*)> change;
        PixelArt expected;
    } cases[] = {
        {"whole", Sprite::createWithTexture(picture), {}, {6, 2}, {}, {"RRGGBB", "YYWWCC"}},
        {"not at all",
         Sprite::createWithTexture(picture),
         {},
         {5, 4},
         [](Sprite* s) { s->setStretchEnabled(false); },
         {"......", ".RGB..", ".YWC..", "......"}},
        {"nine slices",
         Sprite::createWithTexture(frame),
         centre,
         {6, 4},
         {},
         {"RGGGBC", "YWWWKM", "YWWWKM", "MCCCYR"}},
        {"rotated slices",
         Sprite::createWithTexture(turned, {0, 0, 4, 3}, true),
         centre,
         {6, 4},
         {},
         {"RGGGBC", "YWWWKM", "YWWWKM", "MCCCYR"}},
        {"flipped slices",
         Sprite::createWithTexture(frame),
         centre,
         {6, 4},
         [](Sprite* s) {
             // The borders change sides with the picture: the two fixed columns B and C, on the
             // right before, now stand on the left.
             s->setFlippedX(true);
             s->setFlippedY(true);
         },
         {"RYCCCM", "MKWWWY", "MKWWWY", "CBGGGR"}},
        {"tinted slices",
         Sprite::createWithTexture(frame),
         centre,
         {4, 3},
         [](Sprite* s) {
             // The size is the picture's own, so nothing is stretched and each letter shows the
             // tint alone.
             s->setColor({0, 255, 0});
         },
         {"KGKG..", "GGKK..", "KGGK.."}},
        {"less than the borders", Sprite::createWithTexture(strip), {2, 0, 2, 1}, {2, 1}, {}, {"RB...."}},
        {"trimmed to less than the borders",
         Sprite::createWithSpriteFrame(
             SpriteFrame::createWithTexture(strip, {0, 0, 6, 1}, false, {-1, 0}, {8, 1})),
         {2, 0, 2, 1},
         {4, 1},
         {},
         {"RRBB.."}},
        {"no slices any more",
         Sprite::createWithTexture(strip),
         {2, 0, 2, 1},
         {3, 1},
         [](Sprite* s) {
             // When the centre is the whole picture, no border is left and all 6 pixels shrink
             // evenly to 3.
             s->setCenterRectNormalized({0, 0, 1, 1});
         },
         {"RGB..."}},
        {"white without size", Sprite::create(), {}, {3, 1}, {}, {"......"}},
    };
    for (const auto& [name, sprite, centreRect, size, change, expected] : cases) {
        place(sprite);
        if (!centreRect.equals(Rect::ZERO))
            sprite->setCenterRect(centreRect);
        // The size comes after the slices and before the change, so a change has to redo a sprite
        // that is already stretched.
        sprite->setContentSize(size);
        if (change)
            change(sprite);
        EXPECT_EQ(paint(*sprite, 6, static_cast<int>(expected.size())), expected) << name;
    }
}

TEST_F(SpriteTest, StretchesACentreWithoutWidth) {
    Sprite* sprite = place(Sprite::createWithTexture(textureFrom({"RB"})));
    // The centre is a line between R and B, so 4 of the 6 columns stretch something that has no
    // pixels.
    sprite->setCenterRect({1, 0, 0, 1});
    sprite->setContentSize({6, 1});
    const std::string row = paint(*sprite, 7, 1).front();
    // Which colour fills the middle is left open. The row must have no gap before column 6, and
    // its ends must keep their colours.
    EXPECT_EQ(row.find('.'), 6u) << row;
    EXPECT_EQ(row.front(), 'R');
    EXPECT_EQ(row[5], 'B');
}

TEST_F(SpriteTest, ShowsAMesh) {
    // Two triangles cover 2 of the picture's 3 columns, hence 2/3 as the right texture coordinate.
    // Heights count upwards but texture rows downwards, so height 0 goes with 1.
    PolygonInfo leftHalf;
    const Color4B white = Color4B::WHITE;
    leftHalf.setMesh({{{0, 0, 0}, white, {0, 1}},
                      {{2, 0, 0}, white, {2 / 3.0f, 1}},
                      {{2, 2, 0}, white, {2 / 3.0f, 0}},
                      {{0, 2, 0}, white, {0, 0}}},
                     {0, 1, 2, 0, 2, 3});
    SpriteFrame* frame = SpriteFrame::createWithTexture(picture, {0, 0, 3, 2});
    frame->setPolygonInfo(leftHalf);

    Sprite* sprite = place(Sprite::createWithSpriteFrame(frame));
    EXPECT_EQ(paint(*sprite, 3, 2), (PixelArt{"RG.", "YW."}));
    sprite->setColor({255, 255, 0});
    sprite->setFlippedX(true);
    // The mesh is mirrored within the sprite's full width of 3, so the gap moves to the left. The
    // tint turns W into Y.
    EXPECT_EQ(paint(*sprite, 3, 2), (PixelArt{".GR", ".YY"}));
    sprite->setPolygonInfo(leftHalf);
    // A mesh set directly is drawn without the flip and the tint that the sprite still has.
    EXPECT_EQ(paint(*sprite, 3, 2), (PixelArt{"RG.", "YW."})) << "as it is given";
    sprite->setSpriteFrame(SpriteFrame::createWithTexture(picture, {1, 0, 2, 1}));
    // A frame without a mesh goes back to a rectangle, and flip and tint apply again: GB becomes
    // BG, and B turns into K.
    EXPECT_EQ(paint(*sprite, 3, 2), (PixelArt{"...", "KG."}));

    SpriteBatchNode* batch = SpriteBatchNode::createWithTexture(picture);
    batch->addChild(sprite);
    sprite->setSpriteFrame(frame);
    // The frame's mesh is left out, so all three columns appear, flipped and tinted.
    EXPECT_EQ(paint(*batch, 3, 2), (PixelArt{"KGR", "GYY"})) << "a batch draws quads only";
}

TEST_F(SpriteTest, MultipliesTheColourByTheOpacityWhenTheTextureIs) {
    Sprite* sprite = Sprite::createWithTexture(picture);
    sprite->setColor({255, 200, 100});
    sprite->setOpacity(128);
    // The quad carries the plain colour at first, and the opacity stands only in the alpha.
    EXPECT_EQ(sprite->getQuad().topLeft.color, Color4B(255, 200, 100, 128));
    sprite->setOpacityModifyRGB(true);
    // With the flag each colour is scaled by 128 / 255 as well: 255 gives 128, 200 gives 100 and
    // 100 gives 50.
    EXPECT_EQ(sprite->getQuad().topLeft.color, Color4B(128, 100, 50, 128));
}

TEST_F(SpriteTest, IsWhiteWithoutAPicture) {
    Sprite* sprite = place(Sprite::create());
    // Sprites without a picture share one white texture.
    EXPECT_EQ(sprite->getTexture(), Sprite::create()->getTexture());
    // The texture rectangle gives the sprite its area; a content size alone draws nothing, as the
    // table above shows.
    sprite->setTextureRect({0, 0, 2, 1});
    EXPECT_EQ(paint(*sprite, 3, 1), PixelArt{"WW."});
    EXPECT_FALSE(Sprite::create(""));
    // A missing file gives null, not a white sprite.
    EXPECT_FALSE(Sprite::create("missing.png"));
}

TEST_F(SpriteTest, ShowsAFrameOfAnAnimation) {
    Vector<SpriteFrame*> frames;
    frames.pushBack(SpriteFrame::createWithTexture(picture, {0, 0, 1, 1}));
    frames.pushBack(SpriteFrame::createWithTexture(picture, {1, 0, 2, 1}));
    AnimationCache::getInstance()->addAnimation(Animation::createWithSpriteFrames(frames), "colours");
    Sprite* sprite = place(Sprite::create());
    // Frames count from 0, so 1 is the second one, GB.
    sprite->setDisplayFrameWithAnimationName("colours", 1);
    EXPECT_EQ(paint(*sprite, 3, 1), PixelArt{"GB."});
    EXPECT_TRUE(sprite->isFrameDisplayed(frames.back()));
    EXPECT_FALSE(sprite->isFrameDisplayed(frames.front()));
    // The cache is shared by the process and would carry the animation into other tests.
    AnimationCache::destroyInstance();
}

TEST_F(SpriteTest, MeasuresInPointsWhatTheTextureHasInPixels) {
    Director::getInstance()->setContentScaleFactor(2);
    SpriteFrame* frame = SpriteFrame::createWithTexture(picture, {1, 0, 2, 1}, false, {}, {2, 1});
    Sprite* sprite = place(Sprite::createWithSpriteFrame(frame));
    // Two pixels make one point here, so 2 by 1 pixels measure 1 by 0.5. Scaled by 2, the sprite
    // covers its pixels one to one again.
    EXPECT_TRUE(sprite->getContentSize().equals({1, 0.5f}));
    sprite->setScale(2);
    EXPECT_EQ(paint(*sprite, 3, 1), PixelArt{"GB."});

    // The sprite takes its rectangle in points. Converting once too often or too seldom on the way
    // to the copy would change the size in pixels.
    SpriteFrame* copy = Sprite::createWithTexture(picture, frame->getRect())->getSpriteFrame()->clone();
    EXPECT_TRUE(copy->getRectInPixels().equals(frame->getRectInPixels()));
    EXPECT_TRUE(copy->getOriginalSizeInPixels().equals({2, 1}));
    // The director is shared too. The checks above do not stop the test when they fail, so the
    // factor is put back in that case as well.
    Director::getInstance()->setContentScaleFactor(1);
}

} // namespace
