/*
 * Draws small letter pictures through Scale9Sprite and compares the pixels, so stretching, insets,
 * trimming, the gray state and copying are judged by what appears. A case loads a picture, changes
 * the sprite and then calls look(), which paints the node at its content size, so sizes have to be
 * set before that. In the expected pictures a letter is a coloured pixel and a dot an empty one.
 */
#include "engine/ui/Scale9Sprite.h"

#include "engine/sprites/SpriteFrame.h"
#include "tests/engine/ui/Pictures.h"

using namespace engine;
using namespace engine::ui;

namespace {

using Scale9SpriteTest = PictureTest;

TEST_F(Scale9SpriteTest, StretchesTheMiddleThirdAndKeepsItsCorners) {
    Scale9Sprite* sprite = Scale9Sprite::create(file(NINE));
    // The corners stay one pixel large, so the middle takes 5 - 2 = 3 columns and 4 - 2 = 2 rows.
    sprite->setPreferredSize({5, 4});
    EXPECT_EQ(look(sprite), NINE_STRETCHED);

    sprite->setPreferredSize({6, 3});
    sprite->setRenderingType(Scale9Sprite::RenderingType::SIMPLE);
    EXPECT_EQ(look(sprite), (PixelArt{"RRGGBB", "CCWWMM", "YYKKRR"}));
    sprite->setPreferredSize({5, 3});
    // Without slicing the picture keeps its three columns and is centred, which leaves (5 - 3) / 2
    // = 1 empty on either side.
    sprite->setScale9Enabled(false);
    EXPECT_EQ(look(sprite), (PixelArt{".RGB.", ".CWM.", ".YKR."}));
}

TEST_F(Scale9SpriteTest, InsetsChooseWhatStretchesAndOutliveThePicture) {
    Scale9Sprite* sprite = Scale9Sprite::create({1, 0, 2, 1}, file({"RGBY"}));
    // The right inset remains 4 - 1 - 2 = 1, so 4 - 2 - 1 = 1 column is left to stretch.
    sprite->setInsetLeft(2);
    EXPECT_TRUE(sprite->getCapInsets().equals({2, 0, 1, 1}));
    ASSERT_TRUE(sprite->initWithFile(file({"YBGR"})));
    sprite->setPreferredSize({6, 1});
    EXPECT_EQ(look(sprite), PixelArt{"YBGGGR"});

    // Nine columns are more than the four there are, and row 5 lies outside a height of one.
    sprite->setCapInsets({2, 5, 9, 1});
    EXPECT_TRUE(sprite->getCapInsets().equals({2, 0, 1, 1})) << "what does not fit is corrected";
}

TEST_F(Scale9SpriteTest, InsetsCountFromTheUntrimmedPicture) {
    // Two empty columns were trimmed off at the left and an empty row at the top.
    SpriteFrame* frame =
        SpriteFrame::createWithTexture(textureFrom(NINE), {0, 0, 3, 3}, false, {1, -0.5f}, {5, 4});
    // Less the two columns and the row that were trimmed, {3, 2} is {1, 1} in the 3x3 picture, so
    // its middle pixel stretches to 2x2.
    Scale9Sprite* sprite = Scale9Sprite::createWithSpriteFrame(frame, {3, 2, 1, 1});
    sprite->setPreferredSize({6, 5});
    EXPECT_EQ(look(sprite), (PixelArt{"......", "..RGGB", "..CWWM", "..CWWM", "..YKKR"}));
}

TEST_F(Scale9SpriteTest, ANinePatchPictureBringsItsOwnInsetsAndLosesItsFrameOnce) {
    Texture2D* texture = textureFrom(PixelArt(8, "RRRRRRRR"));
    // Insets stored with the texture win over the {1, 1, 1, 1} passed below.
    texture->addSpriteFrameCapInset(nullptr, {1, 2, 3, 1});
    Scale9Sprite* sprite = Scale9Sprite::createWithSpriteFrame(
        SpriteFrame::createWithTexture(texture, {0, 0, 8, 8}), {1, 1, 1, 1});
    Scale9Sprite* copy = Scale9Sprite::create();
    sprite->copyTo(copy);
    for (const Scale9Sprite* each : {sprite, copy}) {
        EXPECT_TRUE(each->getCapInsets().equals({1, 2, 3, 1}));
        // The frame costs a pixel on each side, 8 - 2 = 6. If copyTo() took it off again, 4 would
        // remain.
        EXPECT_TRUE(each->getTextureRect().equals({1.3f, 1.3f, 6, 6}));
    }
}

TEST_F(Scale9SpriteTest, TakesThePictureOfAnotherSpriteInPoints) {
    // Two pixels make a point, so the 6x6 texture measures 3x3 points, and the rectangles below
    // are in points.
    Director::getInstance()->setContentScaleFactor(2);
    Sprite* other = Sprite::createWithTexture(textureFrom(PixelArt(6, "RRGGBB")));
    Scale9Sprite* sprite = Scale9Sprite::create();
    ASSERT_TRUE(sprite->init(other, Rect::ZERO, Rect::ZERO));
    Scale9Sprite* resizable = sprite->resizableSpriteWithCapInsets({2, 0, 1, 1});
    resizable->setPreferredSize({5, 3});
    EXPECT_EQ(look(resizable), PixelArt(3, "RGBBB"));

    sprite->updateWithSprite(other, {1, 0, 2, 1}, false, Rect::ZERO);
    EXPECT_EQ(look(sprite), PixelArt{"GB"});
}

TEST_F(Scale9SpriteTest, StaysGrayThroughLoadingAndCopying) {
    Scale9Sprite* sprite = Scale9Sprite::create(file({"G"}));
    sprite->setState(Scale9Sprite::State::GRAY);
    // The new picture has another colour, so a gray red proves that the state was applied to it
    // and not just left on the old one.
    sprite->initWithFile(file({"R"}));
    EXPECT_TRUE(looksGrayedRed(sprite));

    Scale9Sprite* copy = Scale9Sprite::create();
    sprite->copyTo(copy);
    EXPECT_TRUE(looksGrayedRed(copy));
    copy->setState(Scale9Sprite::State::NORMAL);
    EXPECT_EQ(look(copy), PixelArt{"R"});
}

TEST_F(Scale9SpriteTest, ACopyIsStretchedLikeItsModel) {
    // A copy that missed one of these settings would keep corners of one pixel around a middle of
    // seven, and so differ from its model.
    const std::function<void(Scale9Sprite*)> ways[] = {
        [](Scale9Sprite* sprite) { sprite->setInsetRight(0); },
        [](Scale9Sprite* sprite) { sprite->setRenderingType(Scale9Sprite::RenderingType::SIMPLE); },
        [](Scale9Sprite* sprite) { sprite->setScale9Enabled(false); },
    };
    for (const auto& stretch : ways) {
        Scale9Sprite* model = Scale9Sprite::create(file(NINE));
        stretch(model);
        model->setPreferredSize({9, 9});
        Scale9Sprite* copy = Scale9Sprite::create();
        model->copyTo(copy);
        EXPECT_EQ(look(copy), look(model));
    }
}

// Failure gives null and not an empty sprite, which is what create() without arguments returns.
TEST_F(Scale9SpriteTest, AMissingPictureGivesNoSprite) {
    EXPECT_EQ(Scale9Sprite::create("missing.png"), nullptr);
    EXPECT_EQ(Scale9Sprite::createWithSpriteFrameName("missing"), nullptr);
    EXPECT_EQ(Scale9Sprite::createWithSpriteFrame(nullptr), nullptr);
}

} // namespace
