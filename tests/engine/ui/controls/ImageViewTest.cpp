/*
 * Draws image views made from tiny generated images and compares the result, pixel by pixel, with
 * rows of colour letters. The tests change the size mode, the slicing or the image between looks,
 * so they check that a view follows its latest state. The image test also covers loads that find
 * nothing.
 */
#include "engine/ui/controls/ImageView.h"

#include "engine/sprites/SpriteFrame.h"
#include "engine/sprites/SpriteFrameCache.h"
#include "tests/engine/ui/Pictures.h"

using namespace engine;
using namespace engine::ui;

namespace {

using ImageViewTest = PictureTest;

TEST_F(ImageViewTest, IsAsLargeAsItsImageUntilItIsToldToKeepASize) {
    ImageView* view = ImageView::create(file({"RG"}));
    view->setContentSize({4, 1});
    EXPECT_EQ(look(view), PixelArt{"RG"});
    view->ignoreContentAdaptWithSize(false);
    EXPECT_EQ(look(view), PixelArt{"RRGG"});
}

TEST_F(ImageViewTest, KeepsItsSizeWhileItIsSlicedAndSoDoesItsClone) {
    ImageView* model = ImageView::create(file(NINE));
    model->setScale9Enabled(true);
    model->setContentSize({5, 4});
    // Slicing needs a size of its own, so the 5 x 4 set above must survive this call.
    model->ignoreContentAdaptWithSize(true); // refused
    EXPECT_EQ(look(model), NINE_STRETCHED);

    // The list is built before the loop body runs, so the clone is taken while the model is still
    // sliced.
    for (ImageView* view : {static_cast<ImageView*>(model->clone()), model}) {
        EXPECT_EQ(look(view), NINE_STRETCHED);
        view->setScale9Enabled(false);
        EXPECT_EQ(look(view), NINE);
    }
}

TEST_F(ImageViewTest, LoadsFilesAndFramesAndKeepsItsImageWhenThereIsNone) {
    SpriteFrameCache::getInstance()->addSpriteFrame(
        SpriteFrame::createWithTexture(textureFrom({"WWY"}), {1, 0, 2, 1}), "frame");
    ImageView* view = ImageView::create(file({"R"}));
    view->setColor(Color3B::MAGENTA);
    view->loadTexture("frame", Widget::TextureResType::SPRITE_FRAME);
    view->loadTexture("");
    // The frame is the WY part of WWY. Magenta times white stays magenta, and magenta times yellow
    // leaves red.
    EXPECT_EQ(look(view), PixelArt{"MR"});
    EXPECT_EQ(view->getRenderFile().file, "frame");
    EXPECT_EQ(view->getRenderFile().type, 1);

    view->loadTexture("missing", Widget::TextureResType::SPRITE_FRAME);
    view->loadTexture("missing.png");
    EXPECT_EQ(look(view), PixelArt{"MR"});
}

} // namespace
