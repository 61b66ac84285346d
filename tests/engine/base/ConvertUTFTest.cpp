/*
 * Checks how far the Unicode converters get and what they report when a character does not fit, is
 * cut short or is illegal. They advance the source and target pointers passed to them, so the
 * tests read progress from those pointers.
 */
#include "engine/base/ConvertUTF.h"

#include <gtest/gtest.h>

#include <string>

using namespace engine;

TEST(ConvertUTF, stopsAtTheCharacterThatCannotBeConverted) {
    const struct {
        std::u16string source;
        // Bytes available. The accented letter needs two, so "ab" and it fit in 4, but in 3 only
        // "ab" does.
        std::size_t room;
        ConversionResult result;
        // Source units converted before the stop. The pointer stays on the offending character, so
        // a caller can resume there.
        std::ptrdiff_t consumed;
    } cases[] = {
        {u"ab\u00E9", 4, conversionOK, 3},
        {u"ab\u00E9", 3, targetExhausted, 2},
        {{u'a', 0xD83D}, 9, sourceExhausted, 1},
        {{u'a', 0xDE00, u'b'}, 9, sourceIllegal, 1},
    };
    for (const auto& c : cases) {
        std::string room(c.room, '\0');
        const char16_t* source = c.source.data();
        char* target = room.data();
        EXPECT_EQ(ConvertUTF16toUTF8(&source, source + c.source.size(), &target, target + room.size(),
                                     strictConversion),
                  c.result);
        EXPECT_EQ(source - c.source.data(), c.consumed);
    }
}

TEST(ConvertUTF, lenientConversionReplacesWhatIsNoCharacter) {
    // A lone surrogate and a number above the last character, 0x10FFFF, each become one U+FFFD.
    const char32_t characters[] = {U'a', 0xD800, 0x110000, U'b'};
    char16_t room[8];
    const char32_t* source = characters;
    char16_t* target = room;
    EXPECT_EQ(ConvertUTF32toUTF16(&source, std::end(characters), &target, std::end(room), lenientConversion),
              conversionOK);
    EXPECT_EQ(std::u16string(room, target), u"a\uFFFD\uFFFDb");
}
