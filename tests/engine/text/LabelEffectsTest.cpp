/*
 * Paints labels into a small picture and looks at single pixels, rows or counts of a colour to
 * check effects, colours and changes of font. Labels drawn from font files use atlases shared
 * through FontAtlasCache, so some tests first fill or purge that cache to put letters in other
 * places. Others let the system draw the whole text, or switch a label from one way to the other.
 * Each test begins with an empty cache, because the fixture purges it at the end of the one
 * before.
 */
#include "engine/base/AutoreleasePool.h"
#include "engine/director/Configuration.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/FontAtlasCache.h"
#include "engine/text/Label.h"
#include "tests/support/PixelArt.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <functional>

using namespace engine;

namespace {

const Color4B RED(255, 0, 0, 255);
const Color4B BLUE(0, 0, 255, 255);

/// Draws in an area of 100 x 100 pixels.
class LabelEffectsTest : public testing::Test {
protected:
    LabelEffectsTest() { Configuration::getInstance()->gatherGPUInfo(); }
    ~LabelEffectsTest() override {
        FontAtlasCache::purgeCachedData();
        PoolManager::getInstance()->getCurrentPool()->clear();
    }

    Label* label(const std::string& text, float size = 40) {
        Label* label = Label::createWithTTF(text, FONT, size);
        // Puts the middle of the text at the middle of the painted area, which the fixed rows and
        // columns in the tests depend on.
        label->setPosition(50, 50);
        return label;
    }
    static PixelArt paint(Label* label) { return engine::paint(*label, 100, 100); }
    /// Whether something was drawn in these columns.
    static bool isDrawn(const PixelArt& art, int left = 0, int right = 100) {
        // A '.' stands for a pixel on which nothing was drawn. The column at right is no longer
        // part of the range.
        return std::any_of(art.begin(), art.end(), [&](const std::string& row) {
            return row.substr(left, right - left).find_first_not_of('.') != std::string::npos;
        });
    }

    const std::string FONT =
        std::filesystem::absolute("resources/fonts/mplus-TESTFLIGHT-063/mplus-1c-regular.ttf");
};

TEST_F(LabelEffectsTest, DrawsShadowOutlineAndTextOverEachOther) {
    // Each case starts from a green block on a label of its own. A '.' in the expected letters
    // means that nothing may be drawn there, and '?' a colour that is none of the plain ones, as
    // where the glow fades.
    const struct {
        const char* name;
        std::function<void(Label*)> apply;
        std::string expected; // in the middle of a block, 2 pixels left of it and 5 pixels right of it
    } cases[] = {
        {"plain", [](Label*) {}, "G.."},
        {"outline", [](Label* label) { label->enableOutline(RED, 3); }, "GR."},
        {"shadow", [](Label* label) { label->enableShadow(BLUE, Size(7, -7), 0); }, "G.B"},
        {"outline and shadow",
         [](Label* label) {
             label->enableOutline(RED, 3);
             label->enableShadow(BLUE, Size(7, -7), 0);
         },
         "GRB"},
        {"glow", [](Label* label) { label->enableGlow(RED); }, "G?."},
        {"bold",
         [](Label* label) {
             // Bold is switched on and off again, so no second print may be left beside the block.
             label->enableBold();
             label->disableEffect(LabelEffect::BOLD);
         },
         "G.."},
        {"everything off again",
         [](Label* label) {
             // Without an argument, disableEffect() takes away all of these together.
             label->enableOutline(RED, 3);
             label->enableShadow(BLUE, Size(7, -7), 0);
             label->enableStrikethrough();
             label->disableEffect();
         },
         "G.."},
        {"tinted",
         [](Label* label) {
             // The two colours are multiplied, so white text on a green label comes out green.
             label->setTextColor(Color4B::WHITE);
             label->setColor(Color3B::GREEN);
         },
         "G.."},
        {"faded out",
         [](Label* label) {
             // An opacity of 0 has to hide the outline and the line as well as the letter.
             label->enableOutline(RED, 3);
             label->enableUnderline();
             label->setOpacity(0);
         },
         "..."},
    };
    for (const auto& [name, apply, expected] : cases) {
        Label* label = this->label("■");
        label->setTextColor(Color4B::GREEN);
        apply(label);
        const std::string row = paint(label)[50];
        // The block covers columns 35 to 64. Column 33 is within reach of an outline of 3, while
        // column 69 is beyond it (64 + 3 = 67) but within the shadow moved by 7 (64 + 7 = 71).
        // Each sample therefore shows one effect.
        const int left = 35, right = 64;
        EXPECT_EQ(std::string({row[50], row[left - 2], row[right + 5]}), expected) << name << "\n" << row;
    }
}

TEST_F(LabelEffectsTest, DrawsLinesAndBoldInTheColourOfTheText) {
    for (Label* label : {this->label("■"), Label::createWithSystemFont("■", "Helvetica", 40)}) {
        label->setPosition(50.1f, 50); // so that the second print, 0.9 further on, fills whole pixels
        label->enableBold();
        label->enableUnderline();
        const auto count = [label](char letter) {
            std::int64_t pixels = 0;
            for (const std::string& row : paint(label))
                pixels += std::ranges::count(row, letter);
            return pixels;
        };
        // The text is white at first. If the underline or the second print kept a colour of its
        // own, the counts after each change would be smaller than this one.
        const std::int64_t white = count('W');
        EXPECT_GT(white, 0);
        label->setTextColor(Color4B::GREEN);
        EXPECT_EQ(count('G'), white);
        // Black times the green of the text is black, which still counts as drawn.
        label->setColor(Color3B::BLACK);
        EXPECT_EQ(count('K'), white);
    }
}

TEST_F(LabelEffectsTest, ShowsLettersOfEveryPage) {
    std::string characters;
    // Builds the UTF-8 form of 200 characters from U+4E00 on. The last byte holds six bits, so
    // after 64 characters the middle one goes up: i = 64 gives E4 B9 80, or U+4E40.
    for (int i = 0; i < 200; ++i)
        characters += {'\xE4', static_cast<char>(0xB8 + i / 64), static_cast<char>(0x80 + i % 64)};
    const std::string first = characters.substr(0, 3);
    const std::string last = "■";
    // Letters of about 40 pixels fit some 12 x 12 times on a page of 512, so 200 of them fill more
    // than one. The first letter and the block, which has index 200, end up on different pages.
    Label* all = label(characters + last);
    EXPECT_TRUE(all->getLetter(200));
    EXPECT_TRUE(isDrawn(paint(label(last))));
    const PixelArt both = paint(label(first + last));
    // Two letters of 40 pixels around column 50 take columns 10 to 50 and 50 to 90. Each half is
    // checked, so a page left out shows up.
    EXPECT_TRUE(isDrawn(both, 10, 50));
    EXPECT_TRUE(isDrawn(both, 50, 90));
}

TEST_F(LabelEffectsTest, MeasuresANoBreakSpaceLikeASpace) {
    const float width = label("A\u00A0B")->getContentSize().width; // before the font meets any other space
    EXPECT_EQ(width, label("A B")->getContentSize().width);
}

TEST_F(LabelEffectsTest, TakesNewLettersWhenTheFontsArePurged) {
    Label* label = this->label("■g");
    label->enableGlow(RED);
    label->getLetter(1)->setVisible(false);
    const PixelArt before = paint(label);
    FontAtlasCache::purgeCachedData();
    // Asking for the size makes this label lay out its text, and its letters take the first places
    // in the new atlas. A label that kept its old places would now show the wrong letters.
    this->label("other letters first")->getContentSize();
    // The picture to compare with lacks the g, so it is hidden again after the purge.
    label->getLetter(1)->setVisible(false);
    EXPECT_EQ(paint(label), before);
}

TEST_F(LabelEffectsTest, KeepsEffectsWhileItShrinks) {
    Label* label = this->label("■■■■");
    label->enableGlow(RED);
    label->setOverflow(Label::Overflow::SHRINK);
    label->setDimensions(100, 30);
    EXPECT_TRUE(isDrawn(paint(label)));
    // Four letters of 40 are 160 wide. To fit into 100 they must shrink to 40 * 100 / 160 = 25 or
    // less.
    EXPECT_LT(label->getRenderingFontSize(), 25);
    EXPECT_EQ(label->getLabelEffectType(), LabelEffect::GLOW);
    _ttfConfig config = label->getTTFConfig();
    // The configuration comes from the shrunken label, so the full size is put back by hand.
    // Setting it also ends the glow.
    config.fontSize = 40;
    label->setTTFConfig(config);
    EXPECT_EQ(label->getLabelEffectType(), LabelEffect::NORMAL);
    label->enableOutline(RED, 1);
    label->setString("■");
    label->setDimensions(100, 100);
    // A single letter fits at full size, so the label grows back to 40 and keeps its outline.
    EXPECT_EQ(label->getRenderingFontSize(), 40);
    EXPECT_EQ(label->getLabelEffectType(), LabelEffect::OUTLINE);
}

TEST_F(LabelEffectsTest, LetsTheSystemDrawText) {
    Label* label = Label::createWithSystemFont("■", "Helvetica", 40);
    label->setPosition(50, 50);
    label->setTextColor(RED);
    EXPECT_EQ(paint(label)[50][50], 'R');
    label->enableShadow(BLUE, Size(30, 0), 0);
    EXPECT_NE(paint(label)[50].find('B'), std::string::npos);
    label->setString("■\n■");
    EXPECT_EQ(label->getStringNumLines(), 2);
    // The system draws the text as one picture, so there are no single letters to hand out.
    EXPECT_FALSE(label->getLetter(0));
    // This byte isn't valid UTF-8. Something must still be drawn, unlike with the empty text
    // below.
    label->setString("\xFF");
    EXPECT_TRUE(isDrawn(paint(label)));
    label->setString("");
    EXPECT_FALSE(isDrawn(paint(label)));

    Label* changing = this->label("■");
    changing->setTextColor(RED);
    changing->enableGlow(BLUE);
    // Setting a system font size turns a label with a font file into one drawn by the system. The
    // text colour has to come along, and disabling effects doesn't turn the label back.
    changing->setSystemFontSize(30);
    EXPECT_EQ(paint(changing)[50][50], 'R');
    changing->disableEffect();
    EXPECT_EQ(changing->getLabelType(), Label::LabelType::STRING_TEXTURE);
}

} // namespace
