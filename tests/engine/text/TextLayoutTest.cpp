/*
 * Places text with TextLayout alone, without a label or any drawing, and compares the resulting
 * letter boxes. A made-up font fills an atlas with letters of simple sizes; draw() lays a text out
 * with it and turns the boxes into rows of characters. The tests on pixels and on shrinking call
 * place() themselves and check its numbers. All measures are small enough to be worked out by
 * hand.
 */
#include "engine/text/TextLayout.h"

#include "engine/director/Director.h"
#include "engine/text/Font.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

using H = TextHAlignment;
using Overflow = TextLayoutSettings::Overflow;
using Art = std::vector<std::string>;

/// Letters are squares of one point, but "W" is three points wide, "d" rises above its line, and "g" reaches
/// below it.
struct SquareFont : Font {
    // The caller owns the atlas that is returned. "d" is 2 high and starts 1 above its line; "g"
    // is as high but starts at the top of the line and so ends 1 below.
    FontAtlas* createFontAtlas() override {
        auto* atlas = new FontAtlas(*this);
        for (const char letter : std::string("abcdefgW "))
            atlas->addLetterDefinition(letter, {.width = letter == 'W'   ? 3.0f
                                                         : letter == ' ' ? 0.0f
                                                                         : 1.0f,
                                                .height = letter == 'd' || letter == 'g' ? 2.0f : 1.0f,
                                                .offsetY = letter == 'd' ? -1.0f : 0.0f,
                                                .validDefinition = true,
                                                .xAdvance = letter == 'W' ? 3 : 1});
        return atlas;
    }
    // An empty list stands for a font without kerning pairs, so distances come from the advances
    // and the settings alone.
    std::vector<int> getHorizontalKerningForTextUTF32(const std::u32string&) const override { return {}; }
};

class TextLayoutTest : public testing::Test {
protected:
    TextLayoutTest() {
        auto* font = new SquareFont;
        _atlas = font->createFontAtlas();
        // The fixture keeps just the atlas; the font lives on as long as the atlas holds it.
        font->release();
    }
    ~TextLayoutTest() override { _atlas->release(); }

    /// What is shown in the box and in a margin of one point around it.
    Art draw(const std::u32string& text, TextLayoutSettings settings) {
        // The settings are a copy, so the cases can leave out the line height and the width at
        // which lines break.
        settings._lineHeight = 1;
        settings._maxLineWidth = settings._dimensions.width;
        TextLayout layout;
        layout.place(text, *_atlas, settings, 0);
        Art art(static_cast<std::size_t>(layout.size.height) + 2,
                std::string(static_cast<std::size_t>(layout.size.width) + 2, '.'));
        for (std::size_t i = 0; i < text.size(); ++i) {
            const TextLayout::Letter& letter = layout.letters[i];
            // Heights count upwards from the bottom of the box, rows downwards from the margin: in
            // a box 2 high the first line has its top at 2 and lands in row 2 + 1 - 2 = 1. A
            // letter whose shown height is 0 draws nothing. at() throws if a letter leaves the
            // margin.
            for (float y = letter.shownTop; y > letter.shownBottom; --y)
                for (float x = 0; x < letter.definition.width; ++x)
                    art.at(static_cast<std::size_t>(layout.size.height + 1 - y))
                        .at(static_cast<std::size_t>(letter.left + x + 1)) = static_cast<char>(text[i]);
        }
        return art;
    }

    FontAtlas* _atlas;
};

TEST_F(TextLayoutTest, PlacesLettersInAndAroundTheirBox) {
    // In "aaWb" the W spans 2 to 5 in a box of 4; its middle, 3.5, is inside, so it is shown whole
    // and sticks out, while b is left out. Centred in a box of 3, "abcef" starts at -1: the
    // middles of a (-0.5) and f (3.5) are outside. With a kerning of 1, a and b fill 3 and c would
    // start at 4, so it goes to the next line.
    const struct {
        const char* what;
        std::u32string text;
        TextLayoutSettings settings;
        Art expected;
    } cases[] = {
        {"white space where a line breaks counts for nothing",
         U"ab  c ",
         {._dimensions = {3, 0}, ._hAlignment = H::RIGHT},
         {".....", "..ab.", "...c.", "....."}},
        {"elsewhere it does",
         U"a \nb",
         {._dimensions = {3, 0}, ._hAlignment = H::RIGHT},
         {".....", "..a..", "...b.", "....."}},
        {"long words break with their spacing",
         U"abc",
         {._dimensions = {3, 0}, ._additionalKerning = 1},
         {".....", ".a.b.", ".c...", "....."}},
        {"letters rise above the first line and reach below the last",
         U"dg",
         {._dimensions = {2, 1}},
         {".d..", ".dg.", "..g."}},
        {"letters are clamped once their middle is outside",
         U"aaWb",
         {._dimensions = {4, 1}, ._overflow = Overflow::CLAMP, ._wrapEnabled = false},
         {"......", ".aaWWW", "......"}},
        {"on both sides",
         U"abcef",
         {._dimensions = {3, 1},
          ._hAlignment = H::CENTER,
          ._overflow = Overflow::CLAMP,
          ._wrapEnabled = false},
         {".....", ".bce.", "....."}},
    };
    for (const auto& [what, text, settings, expected] : cases)
        EXPECT_EQ(draw(text, settings), expected) << what;
}

TEST_F(TextLayoutTest, TakesLineSpacingInPointsButLineHeightAndKerningInPixels) {
    Director::getInstance()->setContentScaleFactor(2);
    TextLayout layout;
    layout.place(U"ab\nc", *_atlas,
                 {._dimensions = {0, 0}, ._lineHeight = 4, ._lineSpacing = 1, ._additionalKerning = 2}, 0);
    // The factor is put back before the checks, which read numbers that are already worked out.
    Director::getInstance()->setContentScaleFactor(1);
    // Two lines of 4 pixels are 2 points each, with 1 point between them. The advance of 1 and the
    // kerning of 2 are pixels, so b starts at 3 / 2. The line break has an entry of its own, so c
    // is letter 3, with its top at 5 - 2 - 1.
    EXPECT_EQ(layout.size.height, 5);
    EXPECT_EQ(layout.letters[1].left, 1.5f);
    EXPECT_EQ(layout.letters[3].top, 2);
}

TEST_F(TextLayoutTest, ShrinksForLettersThatCanFit) {
    const TextLayoutSettings settings{
        ._dimensions = {2, 1}, ._overflow = Overflow::SHRINK, ._wrapEnabled = false, ._lineHeight = 1};
    // The middle of the last letter lies at 2.5 in both texts, outside the width of 2. For c, 2.5
    // * 8/9 is still too far and 2.5 * 7/9 is about 1.9, hence 7. W is wider than the whole box
    // and doesn't count, so the size stays at 9.
    EXPECT_EQ(TextLayout().place(U"abc", *_atlas, settings, 9), 7);
    EXPECT_EQ(TextLayout().place(U"aW", *_atlas, settings, 9), 9);
}

} // namespace
