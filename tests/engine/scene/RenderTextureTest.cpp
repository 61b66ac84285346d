#include "engine/scene/RenderTexture.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/sprites/Sprite.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/PixelArt.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <future>

using namespace engine;

namespace {

class RenderTextureTest : public testing::Test {
protected:
    RenderTextureTest() {
        Sprite* sprite = Sprite::createWithTexture(textureFrom({"RGB", "YWC"}));
        sprite->setAnchorPoint(Vec2::ZERO);
        sprite->setPosition({1, 0});
        picture->addChild(sprite);
    }
    ~RenderTextureTest() override { PoolManager::getInstance()->getCurrentPool()->clear(); }

    void drawInto(RenderTexture* texture) const {
        texture->begin();
        picture->visit();
        texture->end();
    }

    static PixelArt show(RenderTexture* texture) {
        texture->getSprite()->setAnchorPoint(Vec2::ZERO);
        return paint(*texture, 5, 3);
    }

    HeadlessDirector director{true};
    Node* picture = Node::create();
    RenderTexture* texture = RenderTexture::create(5, 3);
};

TEST_F(RenderTextureTest, ShowsWhatWasDrawnIntoIt) {
    EXPECT_EQ(show(texture), (PixelArt{".....", ".....", "....."}));
    drawInto(texture);
    EXPECT_EQ(show(texture), (PixelArt{".....", ".RGB.", ".YWC."}));
    texture->getSprite()->setFlippedY(true);
    EXPECT_EQ(show(texture), (PixelArt{".....", ".RGB.", ".YWC."})) << "it is never upside down";

    picture->setPosition({0, 1});
    drawInto(texture);
    EXPECT_EQ(show(texture), (PixelArt{".RGB.", ".YWC.", ".YWC."}));
    texture->clear(1, 0, 1, 1);
    EXPECT_EQ(show(texture), (PixelArt{"MMMMM", "MMMMM", "MMMMM"}));
}

TEST_F(RenderTextureTest, LeavesTheRendererAsItWas) {
    Renderer* renderer = director->getRenderer();
    const Viewport viewport{1, 2, 30, 40};
    renderer->setViewPort(viewport.x, viewport.y, viewport.width, viewport.height);
    const Mat4 projection = director->getMatrix(PROJECTION_STACK);
    texture->begin();
    texture->end();
    renderer->beginFrame();
    renderer->render();
    renderer->endFrame();
    EXPECT_EQ(renderer->getViewport(), viewport);
    EXPECT_FALSE(renderer->getColorAttachment());
    EXPECT_TRUE(std::ranges::equal(director->getMatrix(PROJECTION_STACK).m, projection.m));
}

TEST_F(RenderTextureTest, ClearsDepthAndStencilOnlyWhereThereAreAny) {
    texture->setClearFlags(attachment::ALL);
    EXPECT_EQ(texture->getClearFlags(), attachment::COLOR);
    RenderTexture* deep =
        RenderTexture::create(5, 3, backend::PixelFormat::RGBA8888, backend::PixelFormat::DEPTH_STENCIL);
    deep->setClearFlags(attachment::ALL);
    EXPECT_EQ(deep->getClearFlags(), attachment::ALL);
    drawInto(deep);
    EXPECT_EQ(show(deep), (PixelArt{".....", ".RGB.", ".YWC."}));
}

TEST_F(RenderTextureTest, SavesItsPicture) {
    drawInto(texture);
    std::string saved;
    texture->saveToFile("picture.PNG", true,
                        [&saved](RenderTexture*, const std::string& path) { saved = path; });
    while (saved.empty())
        director.frame();
    EXPECT_EQ(saved, FileUtils::getInstance()->getWritablePath() + "picture.PNG");

    std::promise<Image*> answer;
    texture->newImage([&answer](Image* image) { answer.set_value(image); }, true);
    Image* image = answer.get_future().get();
    Image file;
    ASSERT_TRUE(file.initWithImageFile(saved));
    for (const Image* picture : {static_cast<const Image*>(&file), static_cast<const Image*>(image)}) {
        ASSERT_EQ(picture->getDataLen(), 5 * 3 * 4);
        const auto* pixels = reinterpret_cast<const Color4B*>(picture->getData());
        EXPECT_EQ(pixels[5 + 1], Color4B::RED);
        EXPECT_EQ(pixels[10 + 2], Color4B::WHITE);
        EXPECT_EQ(pixels[0], Color4B());
    }
    image->release();
}

} // namespace
