/*
 * Writes small font descriptions to a temporary folder, has BMFontConfiguration read them back,
 * and compares the result with one known font. The same font is described twice, as lines of text
 * and as binary blocks, and both must pass the checks in expectFont(). Around these come damaged
 * or unsupported descriptions, which must either give null or leave the known font unchanged. The
 * helpers bytes() and block() build the binary form from plain numbers.
 */
#include "engine/text/BMFontConfiguration.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/director/Configuration.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

/// Little-endian numbers of so many bytes.
std::string bytes(std::initializer_list<std::pair<int, int>> numbers) {
    std::string text;
    // The pairs are copied, so size and number can be used up. Shifting a negative number keeps
    // its sign: {2, -2} becomes FE FF, and {5, 0} gives five zero bytes.
    for (auto [size, number] : numbers)
        for (; size > 0; --size, number >>= 8)
            text += static_cast<char>(number);
    return text;
}

// The length counts the content without the five bytes in front of it: block(2, "short") starts
// with 02 05 00 00 00.
std::string block(int type, const std::string& content) {
    return bytes({{1, type}, {4, static_cast<int>(content.size())}}) + content;
}

class BMFontConfigurationTest : public testing::Test {
protected:
    BMFontConfigurationTest() { Configuration::getInstance()->gatherGPUInfo(); }
    ~BMFontConfigurationTest() override { PoolManager::getInstance()->getCurrentPool()->clear(); }

    // Each call writes to the same name, so the tests rely on create() reading the file again
    // instead of keeping a result by path.
    const BMFontConfiguration* read(const std::string& content) const {
        return BMFontConfiguration::create(folder.write("font.fnt", content));
    }
    // A failed ASSERT leaves just this helper, and the calling test goes on. The one on the
    // character set must come before at('A'), which throws if the letter is missing.
    void expectFont(const BMFontConfiguration* font) const {
        ASSERT_TRUE(font);
        EXPECT_EQ(font->getFontSize(), 32);
        EXPECT_EQ(font->getCommonHeight(), 40);
        // The description names the bare file; the font gives it with the folder of the .fnt file
        // in front.
        EXPECT_EQ(font->getAtlasName(), folder.path("font.png"));
        // Kerning belongs to an ordered pair, so the reverse pair has none.
        EXPECT_EQ(font->getKerning('A', 'V'), -2);
        EXPECT_EQ(font->getKerning('V', 'A'), 0);
        ASSERT_EQ(font->getCharacterSet(), std::set<unsigned int>{'A'});
        const _BMFontDef& letter = font->getFontDefinitions().at('A');
        EXPECT_TRUE(letter.rect.equals({10, 20, 8, 12}));
        EXPECT_EQ(letter.xOffset, -1);
        EXPECT_EQ(letter.yOffset, 3);
        EXPECT_EQ(letter.xAdvance, 9);
    }

    const TemporaryFolder folder;
};

TEST_F(BMFontConfigurationTest, ReadsText) {
    const std::string info = "info face=\"Any\" size=-32 bold=0 padding=1,2,3,4\n";
    const std::string common = "common lineHeight=40 base=30 scaleW=64 scaleH=64 pages=1 packed=0\n";
    const std::string page = "page id=0 file=\"font.png\"\nchars count=1\n";
    const std::string letters =
        "char id=65 x=10 y=20 width=8 height=12 xoffset=-1 yoffset=3 xadvance=9 page=0 chnl=0\n";
    const std::string kerning = "kernings count=1\nkerning first=65 second=86 amount=-2\n";
    // The second call adds letter 66 without most of its fields, 67 with an offset too large for a
    // signed 16-bit number, and a complete 68 that lacks the line end. The character set must
    // still be just 'A'.
    expectFont(read(info + common + page + letters + kerning));
    // What isn't whole is passed over, and so is a line without an end.
    expectFont(read(info + common + page + letters + kerning +
                    "char id=66 x=1\nchar id=67 x=1 y=1 width=1 height=1 xoffset=99999 yoffset=0 xadvance=1\n"
                    "kerning first=\ncommon lineHeight\ninfo face\n" +
                    std::string(1000, 'x') +
                    "\nchar id=68 x=1 y=1 width=1 height=1 xoffset=0 yoffset=0 xadvance=1"));

    EXPECT_FALSE(read("common lineHeight=40 scaleW=99999 scaleH=64 pages=1\n"));
    EXPECT_FALSE(read("common lineHeight=40 scaleW=64 scaleH=64 pages=2\n"));
    EXPECT_FALSE(read("page id=1 file=\"font.png\"\n"));
    EXPECT_FALSE(read(std::string(10, '\0')));
    EXPECT_FALSE(read(""));
}

TEST_F(BMFontConfigurationTest, ReadsBinaryFiles) {
    const std::string head = "BMF\3";
    // The size is negative here as in the text form, and is expected as 32 from both.
    const std::string info = block(1, bytes({{2, -32}, {9, 0}}));
    const std::string common = block(2, bytes({{2, 40}, {2, 30}, {2, 64}, {2, 64}, {2, 1}, {5, 0}}));
    // The closing zero is part of the block; without it the same name is refused at the end of
    // this test.
    const std::string page = block(3, std::string("font.png") + '\0');
    // One letter takes 4 + 8 * 2 = 20 bytes, in the order of the text line. The offset of -1 is
    // stored as FF FF and has to be read as signed.
    const std::string letters =
        block(4, bytes({{4, 65}, {2, 10}, {2, 20}, {2, 8}, {2, 12}, {2, -1}, {2, 3}, {2, 9}, {2, 0}}));
    const std::string kerning = block(5, bytes({{4, 65}, {4, 86}, {2, -2}}));
    const std::string whole = head + info + common + page + letters + kerning;
    expectFont(read(whole));
    expectFont(read(whole + block(9, "unknown")));

    // The result isn't compared, because a cut between two blocks can leave a usable font; what
    // counts is that reading gets through every length.
    for (std::size_t length = 4; length < whole.size(); ++length)
        read(whole.substr(0, length)); // cut off anywhere, it is refused or read as far as it goes
    // The stored length is FF FF FF FF, far more than what follows, and this spoils the font
    // although all blocks before it are whole.
    EXPECT_FALSE(read(whole + bytes({{1, 4}, {4, -1}})));
    EXPECT_FALSE(read("BMF\2"));
    EXPECT_FALSE(read("BMF"));
    EXPECT_FALSE(read(head + block(1, "")));
    EXPECT_FALSE(read(head + block(2, "short")));
    EXPECT_FALSE(read(head + block(3, "font.png")));
}

} // namespace
