/*
 * Checks how a text control sizes, wraps, scales and copies its label. Sizes are compared with a
 * few units of tolerance, because they depend on the metrics of the fonts. Where the exact look
 * matters, two controls are drawn and their pictures compared, so no picture of the glyphs has to
 * be stored.
 */
#include "engine/ui/controls/Text.h"

#include "tests/engine/ui/Pictures.h"

using namespace engine;
using namespace engine::ui;

namespace {

using TextTest = PictureTest;

TEST_F(TextTest, IsAsLargeAsItsTextInEitherKindOfFont) {
    for (const auto& [font, type] : {std::pair{FONT, Text::Type::TTF}, {"Sans", Text::Type::SYSTEM}}) {
        Text* text = Text::create("ab", font, 20);
        EXPECT_EQ(text->getType(), type);
        const Size size = text->getContentSize();
        EXPECT_GT(size.height, 19);
        text->setString("abab");
        EXPECT_NEAR(text->getContentSize().width, 2 * size.width, 3);
        text->setFontSize(40);
        EXPECT_NEAR(text->getContentSize().height, 2 * size.height, 3);
    }
}

TEST_F(TextTest, KeepsItsFontSizeFromOneKindOfFontToTheOther) {
    Text* text = Text::create("ab", FONT, 10);
    text->setFontSize(40);
    text->setFontName("Sans");
    // The size was set on a font file and must carry over to the system font, so a control created
    // at 40 serves as the model.
    EXPECT_EQ(look(text), look(Text::create("ab", "Sans", 40)));
}

TEST_F(TextTest, WrapsInASizeOfItsOwn) {
    Text* text = Text::create("one two three", FONT, 20);
    const Size natural = text->getContentSize();
    text->ignoreContentAdaptWithSize(false);
    text->setContentSize({60, 100});
    // The picture is not used; drawing brings the label up to date before it is measured.
    look(text);
    EXPECT_EQ(static_cast<Label*>(text->getVirtualRenderer())->getStringNumLines(), 3);
    EXPECT_TRUE(text->getVirtualRenderer()->getBoundingBox().equals({0, 0, 60, 100}));
    // The automatic size still reports the text on one line, whatever area it is wrapped in.
    EXPECT_TRUE(text->getAutoRenderSize().equals(natural));
    EXPECT_TRUE(text->getTextAreaSize().equals({60, 100}));
}

TEST_F(TextTest, GrowsWhilePressedOnlyWhenAskedTo) {
    Text* text = Text::create("a", FONT, 20);
    for (const bool grows : {false, true}) {
        text->setTouchScaleChangeEnabled(grows);
        text->setHighlighted(true);
        EXPECT_EQ(text->getVirtualRenderer()->getScale(), grows ? 1.5f : 1);
        text->setHighlighted(false);
        EXPECT_EQ(text->getVirtualRenderer()->getScale(), 1);
    }
}

TEST_F(TextTest, ACloneLooksTheSame) {
    Text* text = Text::create("日本 ab", FONT, 24);
    text->setTextAreaSize({120, 60});
    text->setTextHorizontalAlignment(TextHAlignment::RIGHT);
    text->setTextVerticalAlignment(TextVAlignment::CENTER);
    text->setTextColor(Color4B::GREEN);
    text->enableOutline(Color4B::RED, 2);
    text->enableShadow(Color4B::BLUE, {4, -4}, 0);
    const PixelArt picture = look(text);
    // A blank picture would make the comparison with the clone pass without proving anything.
    EXPECT_NE(picture, PixelArt(60, std::string(120, '.')));
    EXPECT_EQ(look(text->clone()), picture);
}

} // namespace
