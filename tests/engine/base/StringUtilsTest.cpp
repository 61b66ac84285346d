/*
 * Covers formatting, conversion between the three Unicode encodings, the classes of characters,
 * trimming, and a string that is edited by character. Conversions return whether they succeeded,
 * and most checks here concern the text that must be refused and the state left behind.
 */
#include "engine/base/StringUtils.h"

#include <gtest/gtest.h>

using namespace engine::StringUtils;

TEST(StringUtils, formatsTextsOfAnyLength) {
    EXPECT_EQ(format("%d of %s", 5, "five"), "5 of five");
    // Lengths just below, at and above 512 would reveal a terminator forgotten at a buffer of that
    // size.
    for (const std::size_t length : {511u, 512u, 513u, 5000u})
        EXPECT_EQ(format("%s", std::string(length, 'x').c_str()), std::string(length, 'x'));
}

TEST(StringUtils, convertsBetweenEncodings) {
    // One character of each length, and the last one of all.
    const std::string utf8 = "A\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80\xF4\x8F\xBF\xBF";
    const std::u16string utf16 = u"A\u00E9\u20AC\U0001F600\U0010FFFF";
    const std::u32string utf32 = U"A\u00E9\u20AC\U0001F600\U0010FFFF";
    std::string out8;
    std::u16string out16;
    std::u32string out32;
    // The outputs are reused from line to line, so a conversion must replace the old content and
    // not append to it.
    EXPECT_TRUE(UTF8ToUTF16(utf8, out16) && out16 == utf16);
    EXPECT_TRUE(UTF8ToUTF32(utf8, out32) && out32 == utf32);
    EXPECT_TRUE(UTF16ToUTF8(utf16, out8) && out8 == utf8);
    EXPECT_TRUE(UTF32ToUTF16(utf32, out16) && out16 == utf16);
    EXPECT_TRUE(UTF32ToUTF8(utf32, out8) && out8 == utf8);
    EXPECT_TRUE(UTF16ToUTF32(utf16, out32) && out32 == utf32);
    // Empty text succeeds and clears the output, which still held the text from before.
    EXPECT_TRUE(UTF8ToUTF16("", out16) && out16.empty());
    // Counts characters, not bytes: 1 + 2 + 3 + 4 + 4 = 14 bytes make 5.
    EXPECT_EQ(getCharacterCountInUTF8String(utf8), 5);
}

TEST(StringUtils, refusesIllFormedText) {
    const std::string illFormed8[] = {
        "a\xC3",            // cut short
        "\x80",             // no lead byte
        "\xC3(",            // no trailing byte
        "\xC0\xAF",         // overlong, two bytes
        "\xE0\x9F\xBF",     // overlong, three bytes
        "\xF0\x8F\xBF\xBF", // overlong, four bytes
        "\xED\xA0\x80",     // a surrogate
        "\xF4\x90\x80\x80", // above the last character
        "\xF8\x88\x80\x80\x80",
        "\xFF",
    };
    for (const std::string& text : illFormed8) {
        // Starts with content to show that a failed conversion leaves the output alone, even when
        // the text begins well, as "a\xC3" does.
        std::u32string out = U"unchanged";
        EXPECT_FALSE(UTF8ToUTF32(text, out)) << testing::PrintToString(text);
        EXPECT_EQ(out, U"unchanged");
        // One bad byte makes the whole count 0, including good characters before it.
        EXPECT_EQ(getCharacterCountInUTF8String(text), 0);
    }
    std::string out8 = "unchanged";
    // A high surrogate at the end, one followed by a letter, and a low one without a high one
    // before it.
    for (const std::u16string& text : {std::u16string{u'a', 0xD83D}, {0xD83D, u'a'}, {0xDE00, u'a'}})
        EXPECT_FALSE(UTF16ToUTF8(text, out8));
    // Both ends of the surrogate range, the first number past the last character, and the largest
    // 32-bit number.
    for (const char32_t character : {0xD800u, 0xDFFFu, 0x110000u, 0xFFFFFFFFu})
        EXPECT_FALSE(UTF32ToUTF8({character, U'a'}, out8));
    EXPECT_EQ(out8, "unchanged");
}

TEST(StringUtils, makesNetworkNamesShowable) {
    EXPECT_EQ(getValidUTF8("Café 日本"), "Café 日本");
    // A sequence cut short becomes one mark however many bytes it has: \xE6\x97 gives one, as do
    // \xFF and the final \xC3.
    EXPECT_EQ(getValidUTF8("a\xFF\xE6\x97z\xC3"), "a\uFFFD\uFFFDz\uFFFD");
}

TEST(StringUtils, knowsCharacterClasses) {
    // The rows show that the classes overlap: 0x3000 is both a space and CJK, 0x2060 forbids a
    // break without being a space, and 0x200B is in none of them. 0x9FBF and 0x9FC0 lie on either
    // side of a range's end, and the emoji 0x1F600 counts as CJK.
    const struct {
        char32_t character;
        bool space;
        bool cjk;
        bool nonBreaking;
    } cases[] = {
        {U' ', true, false, false},    {U'a', false, false, false},   {0x0E, false, false, false},
        {0xA0, true, false, true},     {0x2007, true, false, true},   {0x2060, false, false, true},
        {0x200B, false, false, false}, {0x3000, true, true, false},   {0x3042, false, true, false},
        {0x9FBF, false, true, false},  {0x9FC0, false, false, false}, {0x1F600, false, true, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(static_cast<unsigned int>(c.character));
        EXPECT_EQ(isUnicodeSpace(c.character), c.space);
        EXPECT_EQ(isCJKUnicode(c.character), c.cjk);
        EXPECT_EQ(isUnicodeNonBreaking(c.character), c.nonBreaking);
    }
}

TEST(StringUtils, trimsAndSearchesFromTheEnd) {
    for (const auto& [text, trimmed] :
         {std::pair{U"a \t", U"a"}, {U"   ", U""}, {U" a", U" a"}, {U"", U""}}) {
        const std::u32string from = text;
        const std::u32string to = trimmed;
        std::vector<char32_t> units(from.begin(), from.end());
        // Only blanks at the end go: " a" keeps its first one, and text of nothing but blanks
        // becomes empty.
        trimUTF32Vector(units);
        EXPECT_EQ(std::u32string(units.begin(), units.end()), to);
    }
    // Searching back past both b's finds the a at 0; where no other unit exists the answer is -1.
    EXPECT_EQ(getIndexOfLastNotChar16({u'a', u'b', u'b'}, u'b'), 0);
    EXPECT_EQ(getIndexOfLastNotChar16({u'b', u'b'}, u'b'), -1);
    EXPECT_EQ(getIndexOfLastNotChar16({}, u'b'), -1);
}

TEST(StringUTF8, editsCharactersInsteadOfBytes) {
    StringUTF8 text("h\xC3\xA9llo");
    ASSERT_EQ(text.length(), 5u);
    // Start and length count characters, so the two returned here take three bytes.
    EXPECT_EQ(text.getAsCharSequence(1, 2), "\xC3\xA9l");
    EXPECT_EQ(text.getAsCharSequence(10, 2), "");

    // Five characters have the places 0 to 4. Insertion, unlike deletion, also accepts the place
    // behind the last one, as the lines below show with four characters left.
    EXPECT_FALSE(text.deleteChar(5));
    EXPECT_TRUE(text.deleteChar(1));
    EXPECT_FALSE(text.insert(5, "!"));
    EXPECT_TRUE(text.insert(4, "!"));
    // Inserts the string into itself, so the source must be read before it changes: "h" + "hllo!"
    // + "llo!".
    EXPECT_TRUE(text.insert(1, text));
    EXPECT_EQ(text.getAsCharSequence(), "hhllo!llo!");

    // Ill-formed text leaves the string empty and does not keep the old content.
    text.replace("\xC3");
    EXPECT_EQ(text.length(), 0u);
}
