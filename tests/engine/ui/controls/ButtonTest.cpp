/*
 * Paints buttons in their normal, pressed and disabled states and compares the pixels, then
 * presses one in a running scene. PictureTest serves the cases that set a state by hand, StageTest
 * the one that needs touches and frames. Images or a title come first, then size and state, and
 * look() paints the button at its content size. Clones are drawn as well, to show that they took
 * over images, title and the disabled state.
 */
#include "engine/ui/controls/Button.h"

#include "engine/text/Label.h"
#include "tests/engine/ui/Pictures.h"
#include "tests/engine/ui/WidgetStage.h"

using namespace engine;
using namespace engine::ui;

namespace {

using ButtonTest = PictureTest;
using ButtonTouchTest = StageTest;

TEST_F(ButtonTest, ShowsTheImageOfItsStateAndSoDoesItsClone) {
    Button* model = Button::create(file({"RR"}), file({"G"}), file({"B"}));
    // The clone is made before the loop changes the model, so both start in the normal state.
    for (Widget* button : {model->clone(), static_cast<Widget*>(model)}) {
        EXPECT_EQ(look(button), PixelArt{"RR"});
        button->setHighlighted(true);
        // The image of one pixel is stretched over the size that the normal image gave the button.
        EXPECT_EQ(look(button), PixelArt{"GG"});
        button->setEnabled(false);
        EXPECT_EQ(look(button), PixelArt{"BB"});
        EXPECT_EQ(look(button->clone()), PixelArt{"BB"});
        button->setEnabled(true);
        EXPECT_EQ(look(button), PixelArt{"RR"});
    }
}

TEST_F(ButtonTest, TheNormalImageStandsInForThoseThatAreMissing) {
    // An image may be lacking because it was never loaded, was not found or was given as null.
    const std::function<void(Button*)> ways[] = {
        [](Button*) {},
        [](Button* button) {
            button->loadTexturePressed("missing.png");
            button->loadTextureDisabled("missing", Widget::TextureResType::SPRITE_FRAME);
        },
        [](Button* button) {
            button->loadTexturePressed(static_cast<SpriteFrame*>(nullptr));
            button->loadTextureDisabled(static_cast<SpriteFrame*>(nullptr));
        },
    };
    for (const auto& lack : ways) {
        Button* button = Button::create(file({"RR", "RR"}));
        lack(button);
        // A pressed button grows by this share, here to 1 + 1 = 2 times its size. Its 2x2 pixels
        // at (1, 1) then spread around (2, 2) and reach from 0 to 4.
        button->setZoomScale(1);
        button->setPosition(1, 1);
        button->setAnchorPoint(Vec2::ZERO);
        button->setHighlighted(true);
        EXPECT_EQ(paint(*button, 5, 1), PixelArt{"RRRR."});

        button->setPosition(0, 0);
        button->setEnabled(false);
        EXPECT_TRUE(looksGrayedRed(button));
        // The gray reads as a question mark, and the empty third column shows that the growth was
        // taken back.
        EXPECT_EQ(paint(*button, 3, 1), PixelArt{"??."});
    }
}

TEST_F(ButtonTest, DisabledWhilePressedItTurnsGray) {
    Button* button = Button::create(file({"R"}), file({"G"}));
    button->setHighlighted(true);
    // The gray must come from the normal image, not from the pressed one that was showing until
    // now.
    button->setEnabled(false);
    EXPECT_TRUE(looksGrayedRed(button));
}

TEST_F(ButtonTest, SlicesAllItsImagesAlsoThoseLoadedLater) {
    Button* button = Button::create(file(NINE));
    button->setScale9Enabled(true);
    button->setContentSize({5, 4});
    EXPECT_EQ(look(button), NINE_STRETCHED);
    button->loadTexturePressed(file({"WWW", "WBW", "WWW"}));
    button->setHighlighted(true);
    EXPECT_EQ(look(button), (PixelArt{"WWWWW", "WBBBW", "WBBBW", "WWWWW"}));

    // The model is still highlighted, but its clone starts out unpressed.
    auto* clone = static_cast<Button*>(button->clone());
    EXPECT_EQ(look(clone), NINE_STRETCHED);
    // Without slicing the clone also gives up 5x4 for the 3x3 of its image.
    clone->setScale9Enabled(false);
    EXPECT_EQ(look(clone), NINE);
}

TEST_F(ButtonTest, WithoutAnImageItIsAsLargeAsItsTitle) {
    Button* button = Button::create();
    EXPECT_EQ(button->getTitleFontSize(), -1);
    button->setTitleFontName(FONT);
    button->setTitleFontSize(30);
    button->setTitleColor(Color3B::GREEN);
    button->setTitleText("Start");
    const Label* title = button->getTitleRenderer();
    // The exact height depends on the font's metrics, so only a lower bound is checked.
    EXPECT_GT(title->getContentSize().height, 29);
    EXPECT_TRUE(title->getBoundingBox().equals({Vec2::ZERO, button->getContentSize()}));
    EXPECT_EQ(button->getTitleFontName(), FONT);
    EXPECT_EQ(look(button->clone()), look(button));

    // An image takes over the size of the button, and the title moves to its middle.
    button->loadTextureNormal(file({"RRRR", "RRRR"}));
    EXPECT_TRUE(button->getContentSize().equals({4, 2}));
    EXPECT_EQ(title->getPosition(), Vec2(2, 1));
}

TEST_F(ButtonTest, ATitleInABitmapFontIsClonedToo) {
    const TemporaryFolder folder;
    savePicture({"RG"}, folder.path("letters.png"));
    Button* button = Button::create();
    // Character 65 is A, two pixels wide with an advance of two, so AA shows the picture twice.
    button->setTitleFontName(
        folder.write("letters.FNT", "info size=1\n"
                                    "common lineHeight=1 scaleW=2 scaleH=1 pages=1\n"
                                    "page id=0 file=\"letters.png\"\n"
                                    "char id=65 x=0 y=0 width=2 height=1 xoffset=0 yoffset=0 xadvance=2\n"));
    button->setTitleText("AA");
    EXPECT_EQ(look(button), PixelArt{"RGRG"});
    EXPECT_EQ(look(button->clone()), PixelArt{"RGRG"});
}

TEST_F(ButtonTouchTest, ThePressedImageGrowsGraduallyWhenAskedTo) {
    Button* button = place(Button::create(), {0, 0, 100, 40}, scene);
    // An empty frame is enough to give the button a pressed image of its own.
    button->loadTexturePressed(Sprite::create()->getSpriteFrame());
    button->setTitleText("a");
    for (const bool grows : {false, true}) {
        button->setPressedActionEnabled(grows);
        touches::press({50, 20});
        // Fetched during the press and kept, so that the same node can be checked after the
        // release.
        Node* pressed = button->getVirtualRenderer();
        EXPECT_EQ(pressed->getScaleX(), 1);
        director.frame();
        director.frame();
        EXPECT_FLOAT_EQ(pressed->getScaleX(), grows ? 1.1f : 1);
        EXPECT_FLOAT_EQ(button->getTitleRenderer()->getScaleX(), grows ? 1.1f : 1);
        touches::release({50, 20});
        // The scale is back without another frame, so the second round starts from 1 too.
        EXPECT_EQ(pressed->getScaleX(), 1);
        EXPECT_EQ(button->getTitleRenderer()->getScaleX(), 1);
    }
}

} // namespace
