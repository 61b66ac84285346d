/*
 * Opens a real font file through FontFreeType and checks the glyph bitmaps, advances and kerning
 * it gives, as well as its refusal of files that hold no font. A letter can be drawn plain, with
 * an outline or as a distance map, and the three are compared with each other instead of with
 * stored pictures. Further tests shut the library down under an open font and rewrite the font's
 * character map to see how characters are looked up without Unicode.
 */
#include "engine/text/FontFreeType.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/base/Held.h"
#include "engine/text/FontAtlas.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <numeric>

using namespace engine;

namespace {

class FontFreeTypeTest : public testing::Test {
protected:
    ~FontFreeTypeTest() override { PoolManager::getInstance()->getCurrentPool()->clear(); }

    static FontFreeType* open(const std::string& file, float size = 40, bool distanceField = false,
                              float outline = 0) {
        return FontFreeType::create(file, size, GlyphCollection::DYNAMIC, "", distanceField, outline);
    }

    const std::string FONT =
        std::filesystem::absolute("resources/fonts/mplus-TESTFLIGHT-063/mplus-1c-regular.ttf");
};

TEST_F(FontFreeTypeTest, DrawsLettersInThreeWays) {
    const char32_t block = U'■';
    const GlyphBitmap plain = open(FONT)->getGlyphBitmap(block);
    const GlyphBitmap outlined = open(FONT, 40, false, 3)->getGlyphBitmap(block);
    const GlyphBitmap distances = open(FONT, 40, true)->getGlyphBitmap(block);
    // A plain glyph has one byte per pixel, an outlined one four.
    ASSERT_EQ(plain.pixels.size(), static_cast<std::size_t>(plain.width * plain.height));
    ASSERT_EQ(outlined.pixels.size(), static_cast<std::size_t>(outlined.width * outlined.height * 4));
    EXPECT_EQ(plain.xAdvance, 40);
    EXPECT_EQ(outlined.xAdvance, 40);

    // The outline grows by its size to all sides; the line moves down by as much, to make room.
    EXPECT_EQ(outlined.width, plain.width + 6);
    EXPECT_EQ(outlined.offsetX, plain.offsetX - 3);
    EXPECT_EQ(outlined.offsetY, plain.offsetY);
    EXPECT_EQ(distances.offsetX, plain.offsetX - 3);

    // Takes the bytes of one pixel in the middle row. Their number follows from the size of the
    // data, so the same code serves one and four bytes per pixel.
    const auto middle = [](const GlyphBitmap& glyph, int x) {
        const std::size_t pixel = glyph.pixels.size() / glyph.width / glyph.height;
        const auto begin = glyph.pixels.begin() + (glyph.height / 2 * glyph.width + x) * pixel;
        return std::vector<unsigned char>(begin, begin + pixel);
    };
    EXPECT_EQ(middle(plain, plain.width / 2), std::vector<unsigned char>{255});
    // The first byte is the coverage of the outline and the last that of the letter. In the middle
    // both are full; column 1 lies within the three pixels of outline, where the letter's byte is
    // 0.
    EXPECT_EQ(middle(outlined, outlined.width / 2), (std::vector<unsigned char>{255, 0, 0, 255}));
    EXPECT_EQ(middle(outlined, 1), (std::vector<unsigned char>{255, 0, 0, 0}));
    EXPECT_EQ(middle(distances, distances.width / 2), std::vector<unsigned char>{255});
    // Column 0 is in the margin outside the block, so its distance lies below the edge value of
    // 128.
    EXPECT_LT(middle(distances, 0)[0], 100);
}

TEST_F(FontFreeTypeTest, KnowsSpacesAndKerning) {
    const FontFreeType* font = open(FONT, 40, false, 2);
    const GlyphBitmap space = font->getGlyphBitmap(' ');
    // A space has nothing to draw, even with an outline, but still moves the text on.
    EXPECT_TRUE(space.pixels.empty());
    EXPECT_GT(space.xAdvance, 0);
    // There is one entry per letter, not one per pair.
    EXPECT_EQ(font->getHorizontalKerningForTextUTF32(U"AV").size(), 2u);
    EXPECT_TRUE(font->getHorizontalKerningForTextUTF32(U"").empty());
}

TEST_F(FontFreeTypeTest, RefusesWhatIsNoFont) {
    const TemporaryFolder folder;
    EXPECT_FALSE(open(folder.path("missing.ttf")));
    EXPECT_FALSE(open(folder.write("empty.ttf", "")));
    EXPECT_FALSE(open(folder.write("text.ttf", "no font")));
}

TEST_F(FontFreeTypeTest, OutlivesTheLibraryAndItsFile) {
    const FontFreeType* font = open(FONT);
    // A part of the file name is enough here. The open font must go on drawing after this and the
    // shutdown, and the open() below has to start the library again.
    FontFreeType::releaseFont("mplus");
    FontFreeType::shutdownFreeType();
    EXPECT_EQ(font->getGlyphBitmap('A').pixels, open(FONT)->getGlyphBitmap('A').pixels);
}

/// Passes the character map for Unicode off as one of another kind, and hides the others.
std::string withoutUnicode(std::string font, char kind) {
    // Font files store numbers with the highest byte first: 00 03 00 01 is read as 0x00030001.
    const auto number = [&font](std::size_t at, int size) {
        return std::accumulate(
            font.begin() + at, font.begin() + at + size, std::size_t{0},
            [](std::size_t sum, char byte) { return sum << 8 | static_cast<unsigned char>(byte); });
    };
    // The first "cmap" is the tag in the table directory. Four bytes of tag and four of checksum
    // come before the table's offset.
    const std::size_t map = number(font.find("cmap") + 8, 4);
    for (std::size_t i = 0; i < number(map + 2, 2); ++i) {
        // The table starts with a version and a count of two bytes each, followed by entries of
        // eight bytes that begin with platform and encoding.
        const std::size_t entry = map + 4 + 8 * i;
        const bool isWindows = number(entry, 4) == 0x00030001;
        // Both replacements are four bytes long, so all offsets in the file stay right. The second
        // needs its explicit length, since it starts with a zero that would otherwise end the
        // string.
        font.replace(entry, 4, isWindows ? std::string{0, 3, 0, kind} : std::string("\0\5\0\0", 4));
    }
    return font;
}

TEST_F(FontFreeTypeTest, TakesAnyCharacterMapButKnowsOnlyTheChineseOne) {
    const TemporaryFolder folder;
    std::filesystem::copy_file(FONT, folder.path("font.ttf"));
    const auto openAs = [&](char kind) {
        return open(
            folder.write(std::to_string(kind) + ".ttf", withoutUnicode(folder.read("font.ttf"), kind)));
    };
    // Encodings of the Windows platform in a character map.
    constexpr char PRC = 3;
    constexpr char BIG5 = 4;
    const FontFreeType* chinese = openAs(PRC);
    const FontFreeType* font = open(FONT);
    // The map's content is still Unicode and just its label says PRC. A character is thus
    // converted to GBK, and that number is looked up as if it were Unicode. 'A' is 0x41 in both
    // and stays itself.
    ASSERT_TRUE(chinese);
    EXPECT_EQ(chinese->getGlyphBitmap('A').pixels, font->getGlyphBitmap('A').pixels);
    // In GBK 帯 is 0x8EA1.
    EXPECT_EQ(chinese->getGlyphBitmap(U'帯').pixels, font->getGlyphBitmap(0x8EA1).pixels);
    // Makes sure the two glyphs differ at all; otherwise the check before would prove nothing.
    EXPECT_NE(font->getGlyphBitmap(U'帯').pixels, font->getGlyphBitmap(0x8EA1).pixels);

    // A font with a Big5 map opens, but no letters can be prepared from it.
    FontFreeType* unreadable = openAs(BIG5);
    ASSERT_TRUE(unreadable);
    const Held<FontAtlas> atlas(unreadable->createFontAtlas());
    atlas->release(); // the creator's
    EXPECT_FALSE(atlas->prepareLetterDefinitions(U"A"));
}

} // namespace
