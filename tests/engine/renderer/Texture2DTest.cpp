/*
 * Fills textures from raw pixels, images and texts, then checks their format and size or draws
 * them on a canvas of 8 by 8 and reads pixels back. Rows of data start at the top while canvas
 * pixels count from the bottom. The same texture object is filled repeatedly in some tests, to
 * show what survives a new filling and what a refused one leaves alone.
 */
#include "engine/renderer/Texture2D.h"

#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/images/Image.h"
#include "engine/math/Vec2.h"
#include "engine/renderer/backend/TextureDescriptor.h"
#include "engine/window/TextAlignment.h"
#include "tests/support/Canvas.h"

#include <gtest/gtest.h>

#include <array>
#include <memory>
#include <vector>

using namespace engine;
using PixelFormat = backend::PixelFormat;

namespace {

const Color4B RED = Color4B::RED;
const Color4B GREEN = Color4B::GREEN;
const Color4B BLUE = Color4B::BLUE;
const Color4B WHITE = Color4B::WHITE;
const Color4B NOTHING;

struct Release {
    void operator()(Ref* object) const { object->release(); }
};

class Texture2DTest : public testing::Test {
protected:
    Texture2DTest() {
        Configuration::getInstance()->gatherGPUInfo();
        Mat4 projection;
        // One unit is one pixel of the canvas, so rectangles in the tests can be read as pixels.
        Mat4::createOrthographicOffCenter(0, 8, 0, 8, -1, 1, &projection);
        Director::getInstance()->loadMatrix(PROJECTION_STACK, projection);
    }

    bool fill(int width, int height, const std::vector<Color4B>& pixels) {
        return texture->initWithData(pixels.data(), pixels.size() * 4, PixelFormat::RGBA8888, width, height,
                                     Size());
    }

    // Declared before the texture, so it is there when the texture is made and still there when it
    // is released.
    Canvas canvas{8, 8};
    std::unique_ptr<Texture2D, Release> texture{new Texture2D};
};

TEST_F(Texture2DTest, DrawsItsUsedPartUpright) {
    // Without blending between texels, each one gives a flat block that can be compared exactly.
    texture->setAliasTexParameters();

    ASSERT_TRUE(fill(1, 1, {WHITE}));
    ASSERT_TRUE(fill(2, 2, {RED, GREEN, BLUE, WHITE})) << "filled again with another size";
    // Each texel covers 2 by 2 pixels, and the first row of data, red and green, ends up on top.
    texture->drawInRect(Rect(0, 0, 4, 4), 0);
    canvas.render();
    EXPECT_EQ(canvas.pixel(1, 3), RED);
    EXPECT_EQ(canvas.pixel(3, 3), GREEN);
    EXPECT_EQ(canvas.pixel(1, 1), BLUE);
    EXPECT_EQ(canvas.pixel(3, 1), WHITE);

    texture->updateWithData(&GREEN, 0, 0, 1, 1);
    // Uses just the left column, so the texture is drawn 1 wide and 2 high and leaves column 7
    // empty.
    texture->setMaxS(0.5f);
    texture->drawAtPoint(Vec2(6, 6), 0);
    canvas.render();
    EXPECT_EQ(canvas.pixel(6, 7), GREEN);
    EXPECT_EQ(canvas.pixel(6, 6), BLUE);
    EXPECT_EQ(canvas.pixel(7, 7), NOTHING);
}

TEST_F(Texture2DTest, IsSampledAsBeforeWhenItsSizeChanges) {
    using namespace backend;
    ASSERT_TRUE(fill(1, 1, {WHITE}));
    // Set while the texture is 1 by 1. The next filling changes the size and must keep these
    // settings.
    texture->setTexParameters({SamplerFilter::NEAREST, SamplerFilter::NEAREST, SamplerAddressMode::REPEAT,
                               SamplerAddressMode::REPEAT});
    ASSERT_TRUE(fill(2, 1, {RED, GREEN}));
    // Shows the two texels twice across 4 pixels: red, green, red, green. Clamping would make
    // pixel 2 green.
    texture->setMaxS(2);
    texture->drawInRect(Rect(0, 0, 4, 1), 0);
    canvas.render();
    EXPECT_EQ(canvas.pixel(2, 0), RED);
    EXPECT_EQ(canvas.pixel(3, 0), GREEN);
}

TEST_F(Texture2DTest, RefusesDataThatIsTooShort) {
    ASSERT_TRUE(fill(2, 1, {RED, GREEN}));
    // Three pixels are 12 bytes where 2 by 2 needs 16. The texture keeps its former height.
    EXPECT_FALSE(fill(2, 2, {RED, GREEN, BLUE}));
    EXPECT_EQ(texture->getPixelsHigh(), 1);

    // DXT1 packs 4 by 4 pixels into 8 bytes: 8 by 8 needs four blocks, or 32 bytes, while 12 by 4
    // needs three, exactly these 24.
    const std::array<unsigned char, 24> blocks{};
    EXPECT_FALSE(texture->initWithData(blocks.data(), blocks.size(), PixelFormat::S3TC_DXT1, 8, 8, Size()));
    EXPECT_TRUE(texture->initWithData(blocks.data(), blocks.size(), PixelFormat::S3TC_DXT1, 12, 4, Size()));
}

TEST_F(Texture2DTest, TakesImagesInAFormatThatTheGpuHas) {
    const std::unique_ptr<Image, Release> image(new Image);
    ASSERT_TRUE(image->initWithRawData(&RED.r, 4, 1, 1, 8, true));
    const struct {
        PixelFormat wanted;
        PixelFormat got;
    } cases[] = {
        {PixelFormat::AUTO, PixelFormat::RGBA8888},
        {PixelFormat::RGB888, PixelFormat::RGB888},
        {PixelFormat::A8, PixelFormat::A8},
        {PixelFormat::RGBA4444, PixelFormat::RGBA8888},
    };
    // Converting to another format must not lose the mark of premultiplied alpha that the image
    // was given. RGBA4444 ends up as RGBA8888 here.
    for (const auto& [wanted, got] : cases) {
        EXPECT_TRUE(texture->initWithImage(image.get(), wanted));
        EXPECT_EQ(texture->getPixelFormat(), got);
        EXPECT_TRUE(texture->hasPremultipliedAlpha());
    }
    EXPECT_FALSE(texture->initWithImage(nullptr));
}

TEST_F(Texture2DTest, ShowsTexts) {
    EXPECT_FALSE(
        texture->initWithString("", "", 12, Size(), TextHAlignment::LEFT, TextVAlignment::TOP, false, 0));
    EXPECT_TRUE(
        texture->initWithString("dBm", "", 12, Size(), TextHAlignment::LEFT, TextVAlignment::TOP, false, 0));
    EXPECT_GT(texture->getPixelsWide(), texture->getPixelsHigh());
}

TEST_F(Texture2DTest, CapInsetsOfAFrameComeBeforeThoseOfTheTexture) {
    // Gives two distinct addresses to serve as keys. There is no sprite frame behind them, so they
    // must not be dereferenced.
    int frames[2];
    auto* known = reinterpret_cast<SpriteFrame*>(&frames[0]);
    auto* unknown = reinterpret_cast<SpriteFrame*>(&frames[1]);
    // Without a frame, this sets the inset of the texture itself, which is returned for frames
    // that have none of their own.
    texture->addSpriteFrameCapInset(nullptr, Rect(1, 1, 1, 1));
    texture->addSpriteFrameCapInset(known, Rect(2, 2, 2, 2));
    EXPECT_EQ(texture->getSpriteFrameCapInset(known).getMinX(), 2);
    EXPECT_EQ(texture->getSpriteFrameCapInset(unknown).getMinX(), 1);
    texture->removeSpriteFrameCapInset(known);
    EXPECT_EQ(texture->getSpriteFrameCapInset(known).getMinX(), 1);
}

} // namespace
