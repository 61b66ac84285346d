/*
 * Checks offscreen drawing by rendering small coloured rectangles and reading single pixels back,
 * from the texture as well as from the window's canvas. Drawing into a texture just queues
 * commands, so a picture is there to be read only after canvas.render() has run them. Both
 * pictures are addressed from their lower left corner, and a rectangle fills the pixels up to, but
 * not including, its far edges. Other tests look at the renderer's state around a texture's pass,
 * at lifetime, clear flags and saved files.
 */
#include "engine/scene/RenderTexture.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/StencilStateManager.h"
#include "engine/scene/DrawNode.h"
#include "engine/sprites/Sprite.h"
#include "tests/engine/scene/WindowSize.h"
#include "tests/support/Canvas.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <future>

using namespace engine;

namespace {

constexpr int SIZE = 40;

class RenderTextureTest : public testing::Test {
protected:
    RenderTextureTest() { setWindowSize(SIZE, SIZE); }
    // This body runs before the canvas member is destroyed, so autoreleased nodes, textures and
    // images go while the canvas still exists.
    ~RenderTextureTest() override { PoolManager::getInstance()->getCurrentPool()->clear(); }

    DrawNode* rectangle(const Vec2& origin, const Vec2& destination, const Color4F& color) {
        DrawNode* node = DrawNode::create(2);
        node->drawSolidRect(origin, destination, color);
        return node;
    }
    // The visit has to fall between begin() and end() for its commands to go to the texture
    // instead of the window.
    void drawInto(RenderTexture* texture, Node* node) {
        texture->begin();
        node->visit();
        texture->end();
    }
    /// The picture in a texture, its top row first.
    Image* read(RenderTexture* texture) {
        // Blocks until the callback has delivered the image, so render the commands that fill the
        // texture first. The image's reference passes to the current pool, which keeps it usable
        // until the fixture clears that pool.
        std::promise<Image*> image;
        texture->newImage([&image](Image* result) { image.set_value(result); }, true);
        Image* result = image.get_future().get();
        result->autorelease();
        return result;
    }
    // Here y counts from the bottom while rows are stored top first: in a picture 20 wide and 10
    // high, (2, 1) is element (10 - 1 - 1) * 20 + 2 = 162.
    static Color4B pixel(const Image* image, int x, int y) {
        return reinterpret_cast<const Color4B*>(
            image->getData())[(image->getHeight() - 1 - y) * image->getWidth() + x];
    }

    Canvas canvas{SIZE, SIZE};
};

TEST_F(RenderTextureTest, HoldsWhatIsDrawnIntoIt) {
    RenderTexture* texture = RenderTexture::create(20, 10);
    drawInto(texture, rectangle({2, 1}, {6, 4}, Color4F::RED));
    canvas.render();

    const Image* image = read(texture);
    EXPECT_EQ(image->getWidth(), 20);
    EXPECT_EQ(image->getHeight(), 10);
    EXPECT_EQ(pixel(image, 2, 1), Color4B::RED);
    EXPECT_EQ(pixel(image, 5, 3), Color4B::RED);
    EXPECT_EQ(pixel(image, 6, 4), Color4B(0, 0, 0, 0));
    EXPECT_EQ(canvas.pixel(2, 1), Color4B(0, 0, 0, 0));

    // Its sprite stands with its middle on the node's position.
    texture->setPosition(20, 20);
    texture->visit();
    canvas.render();
    // The lower left corner of the 20 by 10 picture lies at (20 - 10, 20 - 5) = (10, 15), which
    // brings its pixel (2, 1) to (12, 16).
    EXPECT_EQ(canvas.pixel(12, 16), Color4B::RED);
    EXPECT_EQ(canvas.pixel(15, 18), Color4B::RED);
    // Pixel (2, 7) of the texture. An upside-down picture would be red here, since rows 1 to 3
    // would become rows 8 to 6.
    EXPECT_EQ(canvas.pixel(12, 22), Color4B(0, 0, 0, 0));

    // A flip would turn it upside down, so the sprite takes it the other way round.
    texture->getSprite()->setFlippedY(true);
    texture->getSprite()->setScaleY(-1);
    texture->visit();
    canvas.render();
    EXPECT_EQ(canvas.pixel(12, 16), Color4B::RED);
}

TEST_F(RenderTextureTest, HoldsNodesOfEveryGlobalOrder) {
    RenderTexture* texture = RenderTexture::create(SIZE, SIZE);
    texture->setGlobalZOrder(-1);
    const auto queue = [this](float order, float width, const Color4F& color) {
        Node* node = rectangle({0, 0}, {width, SIZE}, color);
        node->setGlobalZOrder(order);
        node->visit();
    };
    texture->begin();
    // White has the highest order but belongs to the first pass, so the clear that opens the
    // second has to wipe it out. Sorting across both passes would leave it on top.
    queue(5, SIZE, Color4F::WHITE);
    texture->end();
    texture->beginWithClear(0, 0, 0, 1);
    // Queued from the highest order to the lowest and drawn the other way round: blue 30 wide,
    // green 20 over it, red 10 on top. That leaves strips 10 wide, with the black of the clear
    // from column 30 on.
    queue(1, 10, Color4F::RED);
    queue(0, 20, Color4F::GREEN);
    queue(-1, 30, Color4F::BLUE);
    texture->end();
    canvas.render();

    const Image* image = read(texture);
    EXPECT_EQ(pixel(image, 5, 5), Color4B::RED);
    EXPECT_EQ(pixel(image, 15, 5), Color4B::GREEN);
    EXPECT_EQ(pixel(image, 25, 5), Color4B::BLUE);
    EXPECT_EQ(pixel(image, 35, 5), Color4B::BLACK);
    EXPECT_EQ(canvas.pixel(5, 5), Color4B(0, 0, 0, 0));
}

TEST_F(RenderTextureTest, HoldsAPartOfALargerSpace) {
    RenderTexture* texture = RenderTexture::create(SIZE, SIZE);
    // The viewport starts at (10, 5), so the rectangle's corner (12, 6) lands on pixel (2, 1).
    // Pixel (12, 6) would be red if the offset were ignored.
    texture->setVirtualViewport({10, 5}, Rect(0, 0, SIZE, SIZE), Rect(0, 0, SIZE, SIZE));
    drawInto(texture, rectangle({12, 6}, {16, 9}, Color4F::RED));
    canvas.render();
    const Image* image = read(texture);
    EXPECT_EQ(pixel(image, 2, 1), Color4B::RED);
    EXPECT_EQ(pixel(image, 12, 6), Color4B(0, 0, 0, 0));
}

TEST_F(RenderTextureTest, KeepsToOnePassForEachUse) {
    RenderTexture* texture = RenderTexture::create(SIZE, SIZE);
    const Color4F halfRed(1, 0, 0, 0.5f);
    texture->clear(0, 0, 1, 1);
    // Neither use may wipe what came before. Half red over blue gives 255 * 0.5 = 127 in column 2;
    // column 7 is covered twice and gets 127 * 0.5 + 127 = 191.
    drawInto(texture, rectangle({0, 0}, {10, 10}, halfRed));
    drawInto(texture, rectangle({5, 0}, {20, 10}, halfRed));
    canvas.render();
    const Image* image = read(texture);
    EXPECT_NEAR(pixel(image, 2, 2).r, 127, 2);
    EXPECT_NEAR(pixel(image, 7, 2).r, 191, 2);
    EXPECT_EQ(pixel(image, 30, 30), Color4B::BLUE);
}

TEST_F(RenderTextureTest, LeavesTheRendererAsItWas) {
    RenderTexture* texture =
        RenderTexture::create(10, 10, backend::PixelFormat::RGBA8888, backend::PixelFormat::DEPTH_STENCIL);
    // A copy taken before begin(), to compare with the stack once the pass is over.
    const Mat4 projection = Director::getInstance()->getMatrix(PROJECTION_STACK);
    texture->beginWithClear(1, 1, 1, 1, 1, 0);
    texture->end();
    canvas.render();
    EXPECT_TRUE(std::ranges::equal(Director::getInstance()->getMatrix(PROJECTION_STACK).m, projection.m));

    const Renderer& renderer = canvas.renderer();
    EXPECT_EQ(renderer.getRenderTargetFlag(), attachment::ALL);
    EXPECT_NE(renderer.getDepthAttachment(), nullptr);
    // The texture is 10 by 10, so a viewport left over from its pass would show up here.
    EXPECT_EQ(renderer.getViewport(), Viewport({0, 0, SIZE, SIZE}));
}

TEST_F(RenderTextureTest, IsNotClippedWithWhatSurroundsIt) {
    for (const auto depthStencil : {backend::PixelFormat::NONE, backend::PixelFormat::DEPTH_STENCIL}) {
        Renderer& renderer = canvas.renderer();
        // The renderer is given the address of each command, and a deque keeps its elements in
        // place when it grows at the end. The commands have to live until canvas.render().
        std::deque<CallbackCommand> callbacks;
        const auto queue = [&](const std::function<void()>& function) {
            callbacks.emplace_back().func = function;
            renderer.addCommand(&callbacks.back());
        };
        RenderTexture* texture =
            RenderTexture::create(SIZE, SIZE, backend::PixelFormat::RGBA8888, depthStencil);
        StencilStateManager clip;
        queue([&] {
            // The window has no stencil of its own either.
            renderer.setRenderTarget(attachment::COLOR, renderer.getColorAttachment(), nullptr, nullptr);
            renderer.setScissorTest(true);
            renderer.setScissorRect(0, 0, 20, SIZE);
        });
        clip.onBeforeVisit(0);
        rectangle({0, 0}, {SIZE, 20}, Color4F::WHITE)->visit();
        // Queued as a callback so that it takes effect between the draws while rendering, after
        // the white rectangle and before the blue one.
        queue([&] { clip.onAfterDrawStencil(); });
        drawInto(texture, rectangle({0, 0}, {SIZE, SIZE}, Color4F::RED));
        rectangle({0, 0}, {SIZE, SIZE}, Color4F::BLUE)->visit();
        queue([&] {
            clip.onAfterVisit();
            renderer.setScissorTest(false);
        });
        canvas.render();

        // The stencil lets through rows 0 to 19 and the scissor columns 0 to 19. Pixel (30, 30) is
        // outside both, so red there shows that neither applied inside the texture.
        EXPECT_EQ(pixel(read(texture), 30, 30), Color4B::RED);
        EXPECT_EQ(canvas.pixel(10, 10), Color4B::BLUE);
        EXPECT_EQ(canvas.pixel(10, 30), Color4B(0, 0, 0, 0)) << "the stencil is in force again";
        EXPECT_EQ(canvas.pixel(30, 10), Color4B(0, 0, 0, 0)) << "the scissor is in force again";
    }
}

TEST_F(RenderTextureTest, LivesUntilItsCommandsHaveRun) {
    {
        AutoreleasePool pool;
        RenderTexture* texture = RenderTexture::create(10, 10);
        // The pool gives up its reference at the closing brace, before the queued clear is
        // rendered. There is no expectation to check: the test passes if rendering gets through.
        texture->clear(1, 0, 0, 1);
    }
    canvas.render();
}

TEST_F(RenderTextureTest, ClearsOnlyWhatItHas) {
    RenderTexture* texture = RenderTexture::create(10, 10);
    texture->setClearFlags(attachment::ALL);
    // Without a depth and stencil buffer, the flags for them are dropped and colour alone remains.
    EXPECT_EQ(texture->getClearFlags(), attachment::COLOR);
    texture->setClearFlags(attachment::NONE);
    EXPECT_EQ(texture->getClearFlags(), attachment::NONE);

    texture =
        RenderTexture::create(10, 10, backend::PixelFormat::RGBA8888, backend::PixelFormat::DEPTH_STENCIL);
    texture->setClearFlags(attachment::ALL);
    EXPECT_EQ(texture->getClearFlags(), attachment::ALL);
}

TEST_F(RenderTextureTest, SavesItsPictureUnderEveryName) {
    const std::vector<std::string> names = {"Picture.PNG", "Copy.png"};
    std::vector<std::string> saved;
    {
        AutoreleasePool pool;
        RenderTexture* texture = RenderTexture::create(10, 10);
        texture->clear(1, 0, 0, 1);
        for (const std::string& name : names)
            texture->saveToFile(name, true,
                                [&saved](RenderTexture*, const std::string& path) { saved.push_back(path); });
    }
    canvas.render();
    Scheduler* scheduler = Director::getInstance()->getScheduler();
    // The callbacks arrive while the scheduler is updated, so it is driven, with no time passing,
    // until both paths are in. The loop does not end if one fails to come.
    while (saved.size() < names.size())
        scheduler->update(0);

    for (std::size_t i = 0; i < names.size(); ++i) {
        // Paths are compared by index, so the saves must also finish in the order they were asked
        // for.
        EXPECT_EQ(saved[i], FileUtils::getInstance()->getWritablePath() + names[i]);
        Image image;
        ASSERT_TRUE(image.initWithImageFile(saved[i]));
        EXPECT_EQ(pixel(&image, 5, 5), Color4B::RED);
        FileUtils::getInstance()->removeFile(saved[i]);
    }
}

} // namespace
