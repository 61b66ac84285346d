/*
 * Checks the search for the place where a text has to be split to fit the room left in a row. A
 * made-up measure of ten units a character stands in for a font, so a room of 95 holds nine
 * characters, and the results do not depend on font metrics.
 */
#include "engine/ui/richtext/LineBreak.h"

#include <gtest/gtest.h>

using namespace engine;
using ui::LineBreak;

namespace {

float tenEach(int count) {
    return 10.0f * static_cast<float>(count);
}

TEST(LineBreakTest, FindsWhatFitsTheRow) {
    const struct {
        const char* text;
        float room;
        bool onNewRow;
        int estimate;
        const char* byWord;
        const char* byCharacter;
    } cases[] = {
        {"one two three", 95, false, 0, "one two", "one two t"},
        {"one two three", 95, false, 13, "one two ", "one two t"},
        {"one two three", 70, false, 5, "one two", "one two"},
        {"日本語です", 35, false, 0, "日本語", "日本語"},
        {"日本語です", 35, false, 5, "日本語", "日本語"},
        {"unbroken", 35, false, 3, "", "unb"},
        {"unbroken", 35, true, 3, "unbroken", "unb"},
        {"long word", 5, true, 0, "long", "l"},
        {"long word", 5, false, 0, "", ""},
    };
    for (const auto& [text, room, onNewRow, estimate, byWord, byCharacter] : cases) {
        // Positions count characters and not bytes, which the Japanese cases would show.
        const StringUtils::StringUTF8 characters(text);
        const LineBreak search{characters, tenEach, room, onNewRow};
        // The estimate is just where the search begins. It may lie before or beyond the split, and
        // on a new row at least one word or character is taken so that the text gets on.
        EXPECT_EQ(characters.getAsCharSequence(0, search.findSplitPositionForWord(estimate)), byWord);
        EXPECT_EQ(characters.getAsCharSequence(0, search.findSplitPositionForChar(estimate)), byCharacter);
    }
}

TEST(LineBreakTest, EstimatesWithinTheText) {
    const StringUtils::StringUTF8 text("0123456789");
    const LineBreak search{text, tenEach, 45, true};
    // If the text's width is known, its share is taken: 10 * 45 / 100 = 4.5, cut to 4. If it is 0,
    // the font size serves as the width of a character: 45 / 12 gives 3, and 45 / 1 is capped at
    // the length of 10.
    EXPECT_EQ(search.estimate(100, 12), 4);
    EXPECT_EQ(search.estimate(0, 12), 3);
    EXPECT_EQ(search.estimate(0, 1), 10);
    EXPECT_EQ(search.estimate(0, 0), 0);
    EXPECT_EQ((LineBreak{text, tenEach, -45, false}.estimate(100, 12)), 0);
}

} // namespace
