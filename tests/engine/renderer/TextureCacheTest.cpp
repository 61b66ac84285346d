/*
 * Checks how a texture cache loads image files, shares their textures, drops them and moves them
 * to other names. A fixture writes two small red pictures and one undecodable file into a
 * temporary folder and makes that folder the search path, so that short names and full paths lead
 * to the same files. Loads run either directly or on another thread; in the second case the
 * answers arrive while the test updates the Director's scheduler.
 */
#include "engine/renderer/TextureCache.h"

#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/files/FileUtils.h"
#include "engine/images/Image.h"
#include "engine/math/Color.h"
#include "engine/renderer/Texture2D.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>

#include <memory>
#include <string>
#include <thread>
#include <utility>
#include <vector>

using namespace engine;

namespace {

// Gives up one reference instead of deleting, as a counted object may have other owners.
struct Release {
    void operator()(Ref* object) const { object->release(); }
};

class TextureCacheTest : public testing::Test {
protected:
    TextureCacheTest() {
        Configuration::getInstance()->gatherGPUInfo();
        FileUtils::getInstance()->setSearchPaths({folder.path()});
        folder.write("broken.png", "no picture");
        for (const char* name : {"wide.png", "high.png"}) {
            const bool wide = name[0] == 'w';
            const std::vector<Color4B> pixels(2, Color4B::RED);
            const std::unique_ptr<Image, Release> image(new Image);
            // Two pixels of 4 bytes make 8, side by side in wide.png (2 x 1) and stacked in
            // high.png (1 x 2), so the sizes tell the pictures apart.
            image->initWithRawData(&pixels[0].r, 8, wide ? 2 : 1, wide ? 1 : 2, 8);
            image->saveToFile(folder.path(name));
        }
    }
    ~TextureCacheTest() override { FileUtils::getInstance()->setSearchPaths({}); }

    const TemporaryFolder folder;
    std::unique_ptr<TextureCache, Release> cache{new TextureCache};
};

TEST_F(TextureCacheTest, SharesTheTextureOfAFile) {
    Texture2D* texture = cache->addImage("wide.png");
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->getPixelsWide(), 2);
    EXPECT_EQ(cache->addImage(folder.path("wide.png")), texture);
    EXPECT_EQ(cache->getTextureForKey("wide.png"), texture);
    EXPECT_EQ(cache->getTextureFilePath(texture), folder.path("wide.png"));
    EXPECT_FALSE(cache->addImage("missing.png"));
    EXPECT_FALSE(cache->addImage("broken.png"));
    EXPECT_EQ(cache->getDescription(), "<TextureCache | Number of textures = 1>");
}

TEST_F(TextureCacheTest, LoadsOnAnotherThreadInOrder) {
    std::vector<std::pair<std::string, Texture2D*>> answers;
    const auto request = [&](const std::string& name, const std::string& key) {
        // The key is copied because the callback runs after this lambda has returned.
        cache->addImageAsync(
            name, [&answers, key](Texture2D* texture) { answers.emplace_back(key, texture); }, key);
    };
    request("wide.png", "first");
    request("missing.png", "missing");
    request("high.png", "unbound");
    request("broken.png", "broken");
    request("wide.png", "last");
    cache->unbindImageAsync("unbound");
    // Five requests less the unbound one leave four answers. Callbacks run inside update(), so
    // waiting without it would never end.
    while (answers.size() < 4) {
        Director::getInstance()->getScheduler()->update(0);
        std::this_thread::yield();
    }

    Texture2D* wide = cache->getTextureForKey("wide.png");
    EXPECT_TRUE(wide);
    // Unbinding took away the callback, not the load: the texture is cached all the same.
    EXPECT_TRUE(cache->getTextureForKey("high.png"));
    // The missing file is answered ahead of the earlier request for wide.png; the others keep
    // their order.
    EXPECT_THAT(answers, testing::ElementsAre(std::pair("missing", nullptr), std::pair("first", wide),
                                              std::pair("broken", nullptr), std::pair("last", wide)));
}

TEST_F(TextureCacheTest, CanEndWhileItLoads) {
    for (int i = 0; i < 20; ++i)
        cache->addImageAsync("wide.png", [](Texture2D*) { FAIL() << "called after the end"; });
    cache.reset();
    // Gives callbacks that were already queued a chance to run, which would fail the test.
    Director::getInstance()->getScheduler()->update(0);
}

TEST_F(TextureCacheTest, KeepsTexturesThatSomeoneHolds) {
    Texture2D* held = cache->addImage("wide.png");
    cache->addImage("high.png");
    // With this second reference the texture no longer belongs to the cache alone, unlike that of
    // high.png.
    held->retain();
    cache->removeUnusedTextures();
    EXPECT_EQ(cache->getTextureForKey("wide.png"), held);
    EXPECT_FALSE(cache->getTextureForKey("high.png"));
    held->release();
}

TEST_F(TextureCacheTest, MovesATextureToAnotherFile) {
    Texture2D* texture = cache->addImage("wide.png");
    // The new file cannot be decoded, so the texture stays under its old name.
    cache->renameTextureWithKey("wide.png", "broken.png");
    EXPECT_EQ(cache->getTextureForKey("wide.png"), texture);

    cache->renameTextureWithKey("wide.png", folder.path("high.png"));
    EXPECT_EQ(cache->getTextureForKey("high.png"), texture);
    EXPECT_FALSE(cache->getTextureForKey("wide.png"));
    // The same texture object now has the content of high.png, whose height is 2.
    EXPECT_EQ(texture->getPixelsHigh(), 2);

    // A file that has a texture keeps it.
    cache->addImage("wide.png");
    cache->renameTextureWithKey("wide.png", folder.path("high.png"));
    EXPECT_EQ(cache->getTextureForKey("high.png"), texture);
    EXPECT_FALSE(cache->getTextureForKey("wide.png"));
}

} // namespace
