/*
 * Checks how font atlases place letters on their texture pages and how the cache shares atlases
 * between users. The fixture's atlas() goes through FontAtlasCache, so equal settings within a
 * test lead to the same object, and the destructor empties the cache so that the next test starts
 * with a fresh one.
 */
#include "engine/text/FontAtlas.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/director/Configuration.h"
#include "engine/text/FontAtlasCache.h"
#include "engine/text/TTFConfig.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace engine;

namespace {

class FontAtlasTest : public testing::Test {
protected:
    FontAtlasTest() { Configuration::getInstance()->gatherGPUInfo(); }
    ~FontAtlasTest() override {
        FontAtlasCache::purgeCachedData();
        PoolManager::getInstance()->getCurrentPool()->clear();
    }

    FontAtlas* atlas(float size, bool distanceField = false, int outline = 0) {
        const _ttfConfig config(FONT, size, GlyphCollection::DYNAMIC, nullptr, distanceField, outline);
        return FontAtlasCache::getFontAtlasTTF(&config);
    }

    const std::string FONT =
        std::filesystem::absolute("resources/fonts/mplus-TESTFLIGHT-063/mplus-1c-regular.ttf");
};

TEST_F(FontAtlasTest, GivesEachLetterAPlaceOfItsOwn) {
    std::u32string text;
    // 256 characters and the six below are more than two pages can hold at this size and outline.
    for (char32_t character = 0x4E00; character < 0x4F00; ++character)
        text += character;
    text += U"gÅ|_.'";
    FontAtlas* atlas = this->atlas(60, false, 3);
    EXPECT_TRUE(atlas->prepareLetterDefinitions(text));
    // The second call finds nothing left to add and says so with false.
    EXPECT_FALSE(atlas->prepareLetterDefinitions(text));
    EXPECT_GT(atlas->getTextures().size(), 2u);

    // One flag for each pixel of each 512 x 512 page; a pixel claimed by two letters ends the
    // test.
    std::vector<std::vector<bool>> taken(atlas->getTextures().size(), std::vector<bool>(512 * 512));
    for (char32_t character : text) {
        FontLetterDefinition letter;
        ASSERT_TRUE(atlas->getLetterDefinitionForChar(character, letter));
        ASSERT_GT(letter.width, 0);
        ASSERT_LE(letter.U + letter.width, 512);
        ASSERT_LE(letter.V + letter.height, 512);
        for (int y = 0; y < letter.height; ++y) {
            for (int x = 0; x < letter.width; ++x) {
                // With vector<bool>, auto gives a proxy that writes through to the page. A plain
                // bool would be a copy, and no overlap would be noticed.
                auto pixel = taken[letter.textureID][(letter.V + y) * 512 + letter.U + x];
                ASSERT_FALSE(pixel) << "page " << letter.textureID << ", " << letter.U << ", " << letter.V;
                pixel = true;
            }
        }
    }
}

TEST_F(FontAtlasTest, LeavesAGapForWhatIsLargerThanAPage) {
    // At size 900 the block can't fit a page of 512 pixels. It gets no picture but keeps its
    // advance, and the dot after it is still placed.
    FontAtlas* atlas = this->atlas(900);
    atlas->prepareLetterDefinitions(U"■.");
    FontLetterDefinition block, dot;
    EXPECT_TRUE(atlas->getLetterDefinitionForChar(U'■', block));
    EXPECT_TRUE(atlas->getLetterDefinitionForChar('.', dot));
    EXPECT_EQ(block.width, 0);
    EXPECT_EQ(block.xAdvance, 900);
    EXPECT_GT(dot.width, 0);
}

TEST_F(FontAtlasTest, IsSharedByThoseWhoAskForTheSame) {
    FontAtlas* first = atlas(12);
    EXPECT_EQ(atlas(12.004f), first);
    EXPECT_NE(atlas(13), first);
    EXPECT_NE(atlas(12, true), first);
    EXPECT_NE(atlas(12, false, 1), first);
    // Once there is an outline, the distance field flag makes no difference.
    EXPECT_EQ(atlas(12, true, 1), atlas(12, false, 1));
    EXPECT_EQ(first->getFontName(), "mplus-1c-regular.ttf");

    // Makes up for the reference that releaseFontAtlas() gives back, so the cache still has the
    // atlas afterwards.
    first->retain();
    EXPECT_TRUE(FontAtlasCache::releaseFontAtlas(first));
    EXPECT_EQ(atlas(12), first);
    // Keeps the old atlas alive past the unloading; otherwise a new one could get the same address
    // and the comparison would mean nothing.
    first->retain();
    FontAtlasCache::unloadFontAtlasTTF("regular.ttf");
    EXPECT_NE(atlas(12), first);
    // The cache no longer knows this atlas and leaves the reference alone, so the test has to
    // release it itself.
    EXPECT_FALSE(FontAtlasCache::releaseFontAtlas(first));
    first->release();
}

TEST_F(FontAtlasTest, ScalesItsLetters) {
    FontAtlas* atlas = this->atlas(12);
    // Sizes and offsets are halved, while U stays, as the place in the texture doesn't move. The
    // advance of 7 becomes 3.5 and is cut to 3.
    atlas->addLetterDefinition('x', {1, 2, 6, 8, 2, 4, 0, true, 7});
    atlas->scaleFontLetterDefinition(0.5f);
    FontLetterDefinition letter;
    ASSERT_TRUE(atlas->getLetterDefinitionForChar('x', letter));
    EXPECT_EQ(letter.U, 1);
    EXPECT_EQ(letter.width, 3);
    EXPECT_EQ(letter.offsetY, 2);
    EXPECT_EQ(letter.xAdvance, 3);
}

} // namespace
