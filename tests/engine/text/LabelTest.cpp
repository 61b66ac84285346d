/*
 * Drives Label through line breaking, overflow, effects, single letters and failing fonts, and
 * compares what it draws with small pictures made of characters. Before a test the fixture writes
 * two bitmap fonts into a temporary folder, one with letters of 1 pixel and one with letters of 4;
 * afterwards it empties the static font caches and the autorelease pool. A test sets a text,
 * changes the label and calls paint() with the columns and rows to look at, where a dot stands for
 * nothing drawn. With the small font one letter fills one character of the picture, so expected
 * positions can be counted off.
 */
#include "engine/text/Label.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/FontAtlasCache.h"
#include "engine/text/FontFNT.h"
#include "tests/support/PixelArt.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <functional>

using namespace engine;

namespace {

/// A font whose letters are squares of the colour that they stand for, so that a drawn text reads like
/// itself.
class LabelTest : public testing::Test {
protected:
    LabelTest() {
        Configuration::getInstance()->gatherGPUInfo();
        font = writeFont("small.fnt", 1);
        largeFont = writeFont("large.fnt", 4);
    }
    // The body runs before the members are destroyed, so the caches are emptied while the folder
    // of the fonts still exists. Labels made by a test are left to the autorelease pool, which is
    // cleared here so that they don't live on into the next test.
    ~LabelTest() override {
        FontAtlasCache::purgeCachedData();
        FontFNT::purgeCachedData();
        PoolManager::getInstance()->getCurrentPool()->clear();
    }

    // Writes a font description and the picture that it names, and returns the path of the
    // description. The picture is a strip of eight letters, `side` pixels wide and high each: with
    // side 4 the letter B is cell 2 and starts at x=8.
    std::string writeFont(const std::string& name, int side) const {
        const std::string letters = "RGBCMYWK";
        // The advance is `side` whatever the size of the glyph, so a space of size 0 draws nothing
        // and still takes the room of a letter.
        const auto letter = [side](int id, std::size_t cell, int size) {
            return "char id=" + std::to_string(id) + " x=" + std::to_string(cell * side) +
                   " y=0 width=" + std::to_string(size) + " height=" + std::to_string(size) +
                   " xoffset=0 yoffset=0 xadvance=" + std::to_string(side) + "\n";
        };
        std::string row;
        std::string file = "info face=\"squares\" size=" + std::to_string(side) +
                           "\ncommon lineHeight=" + std::to_string(side) +
                           " scaleW=64 scaleH=64 pages=1\npage id=0 file=\"" + name + ".png\"\n" +
                           letter(' ', 0, 0);
        for (std::size_t i = 0; i < letters.size(); ++i) {
            row += std::string(side, letters[i]);
            file += letter(letters[i], i, side);
        }
        // 87 and 77 are W and M: an M right behind a W stands one pixel further away, which makes
        // the gap in "GW.M".
        file += "kerning first=87 second=77 amount=1\n";
        // The two ideographs borrow the cells of R and G, so text that may break without white
        // space needs no pictures of its own.
        file += letter(U'赤', 0, side) + letter(U'緑', 1, side);
        savePicture(PixelArt(side, row), folder.path(name + ".png"));
        return folder.write(name, file);
    }

    // An anchor of zero puts the lower left corner of the label on its origin, so that the box and
    // the painted window start at the same point.
    Label* label(const std::string& text) const {
        Label* label = Label::createWithBMFont(font, text);
        label->setAnchorPoint(Vec2::ZERO);
        return label;
    }

    const TemporaryFolder folder;
    std::string font;
    std::string largeFont;
};

TEST_F(LabelTest, LaysOutLines) {
    // A width of 0 sets no limit, so lines end at \n alone. With 5, "RG BCM" would need 6 columns
    // and breaks at the space, which is dropped however long it is, while "RG BC" fills exactly 5
    // and stays whole. The ideographs break without a space: M and two of them fill 3 columns, the
    // other two go to the next line.
    const struct {
        const char* text;
        float width;
        PixelArt expected;
    } cases[] = {
        {"RGB", 0, {"RGB"}},
        {"RG\nB", 0, {"RG", "B."}},
        {"R\n", 0, {"R", "."}},
        {"RG BCM", 5, {"RG...", "BCM.."}},
        {"RG   BCM", 5, {"RG...", "BCM.."}},
        {"RG BC", 5, {"RG.BC"}},
        {"RG\u00A0B", 3, {"RG.", "B.."}}, // longer than a line, so that it breaks all the same
        {"M RG\u00A0B", 5, {"M....", "RG.B."}},
        {"RGBCMYW", 3, {"RGB", "CMY", "W.."}},
        {"M赤緑赤緑", 3, {"MRG", "RG."}},
        {"R\bGBC", 0, {"RBC"}}, // the letter behind a backspace doesn't move the next one
        {"R\rG", 0, {"RG"}},
        {"R?G", 0, {"RG"}}, // unknown to the font
    };
    for (const auto& [text, width, expected] : cases) {
        // The variable already hides the method of the same name in its own initialiser, hence
        // this->.
        Label* label = this->label(text);
        // Height 0 leaves the height to the lines, so the rows of the picture are the expected
        // height too. "R\n" counts its empty second line.
        label->setDimensions(width, 0);
        const int columns = static_cast<int>(expected.front().size());
        const int rows = static_cast<int>(expected.size());
        EXPECT_EQ(label->getContentSize().width, columns) << text;
        EXPECT_EQ(label->getContentSize().height, rows) << text;
        EXPECT_EQ(label->getStringNumLines(), rows) << text;
        EXPECT_EQ(paint(*label, columns, rows), expected) << text;
    }
}

TEST_F(LabelTest, SpacesLettersAndLines) {
    Label* label = this->label("GWM\nB");
    EXPECT_EQ(paint(*label, 4, 2), (PixelArt{"GW.M", "B..."}));
    label->setLineSpacing(1);
    label->setAdditionalKerning(1);
    // The extra kerning adds to what the font says: W follows G after 1+1 columns, M follows W
    // after 1+1 and 1 more for the kerning pair, so they stand in columns 0, 2 and 5.
    EXPECT_EQ(paint(*label, 6, 3), (PixelArt{"G.W..M", "......", "B....."}));
    label->setLineHeight(2);
    // Two lines of 2 and one spacing of 1 between them; nothing is added below the last line.
    EXPECT_EQ(label->getContentSize().height, 5);
}

TEST_F(LabelTest, MeasuresInPoints) {
    Director* director = Director::getInstance();
    // One point is now two pixels, so a letter of 4 pixels covers 2 by 2 points and the font size
    // reads 4 / 2.
    director->setContentScaleFactor(2);
    Label* label = Label::createWithBMFont(largeFont, "RG\nB");
    label->setAnchorPoint(Vec2::ZERO);
    EXPECT_EQ(paint(*label, 4, 4), (PixelArt{"RRGG", "RRGG", "BB..", "BB.."}));
    EXPECT_EQ(label->getBMFontSize(), 2);
    // The director is a singleton, so a factor left at 2 would change the measures of later tests.
    director->setContentScaleFactor(1);
}

TEST_F(LabelTest, AlignsTextInItsBox) {
    using H = TextHAlignment;
    using V = TextVAlignment;
    const struct {
        H horizontal;
        V vertical;
        PixelArt expected;
    } cases[] = {
        {H::LEFT, V::TOP, {"RGB..", "C....", ".....", "....."}},
        {H::CENTER, V::CENTER, {".....", ".RGB.", "..C..", "....."}},
        {H::RIGHT, V::BOTTOM, {".....", ".....", "..RGB", "....C"}},
    };
    // One label takes the alignments in turn, so each change has to move letters that are already
    // placed. The text is 3 by 2 in a box of 5 by 4: centred, its first line starts at column
    // (5-3)/2 = 1 and row (4-2)/2 = 1, while C is centred by itself at column (5-1)/2 = 2.
    Label* label = this->label("RGB\nC");
    label->setDimensions(5, 4);
    for (const auto& [horizontal, vertical, expected] : cases) {
        label->setAlignment(horizontal, vertical);
        EXPECT_EQ(paint(*label, 5, 4), expected);
    }
}

TEST_F(LabelTest, TreatsTextThatIsTooLargeAsAsked) {
    using Overflow = Label::Overflow;
    const struct {
        Overflow overflow;
        bool wrap;
        PixelArt expected;
    } cases[] = {
        {Overflow::NONE, false, {"......", "RG.BCM", "......"}},
        {Overflow::NONE, true, {"......", "RG....", "BCM..."}},
        {Overflow::CLAMP, false, {"......", "RG.B..", "......"}},
        {Overflow::CLAMP, true, {"......", "RG....", "BCM..."}},
        {Overflow::RESIZE_HEIGHT, false, {"RG....", "BCM...", "YWK..."}},
    };
    // The window of 6 by 3 is larger than the box, so letters that leave the box to the right or
    // at the top show up. The box fills the lower two rows; a third line without a taller box
    // would lie below the window.
    for (const auto& [overflow, wrap, expected] : cases) {
        Label* label = this->label("RG BCM YWK");
        label->enableWrap(wrap);
        label->setDimensions(4, 2);
        label->setOverflow(overflow);
        EXPECT_EQ(paint(*label, 6, 3), expected) << static_cast<int>(overflow) << wrap;
        // RESIZE_HEIGHT breaks the lines although its case turns wrapping off, and the box grows
        // from 2 to the three lines.
        EXPECT_EQ(label->getContentSize().height, overflow == Overflow::RESIZE_HEIGHT ? 3 : 2);
    }
}

TEST_F(LabelTest, ShrinksUntilTheTextFitsAndGrowsBack) {
    Label* label = Label::createWithBMFont(largeFont, "RGBC");
    label->setOverflow(Label::Overflow::SHRINK);
    // The label is shared and the order matters: after a case that shrank the letters, the next
    // one has to find the way back to 4. Four letters of 4 need 16, so a width of 15 takes a
    // second line if the height is 8, but size 3 if it is 4. Twelve letters don't fit into 5 even
    // at size 1, which is where the shrinking stops.
    const struct {
        const char* text;
        Size dimensions;
        bool wrap;
        float expected;
    } cases[] = {
        {"RGBC", {16, 4}, true, 4},  {"RGBC", {15, 8}, true, 4},         {"RGBC", {15, 4}, true, 3},
        {"RGBC", {10, 4}, false, 2}, {"RG", {11, 4}, false, 4},          {"R\nG\nB", {11, 4}, false, 1},
        {"RG", {11, 4}, false, 4},   {"RG    ", {11, 4}, false, 4}, // white space needs no room
        {"", {5, 2}, false, 4},      {"RGBCMYRGBCMY", {5, 5}, false, 1},
    };
    for (const auto& [text, dimensions, wrap, expected] : cases) {
        label->setString(text);
        label->setDimensions(dimensions.width, dimensions.height);
        label->enableWrap(wrap);
        // The result is dropped: the call is here so that the text is laid out before the size of
        // its letters is read.
        label->getContentSize();
        EXPECT_EQ(label->getRenderingFontSize(), expected) << text << dimensions.width;
    }
    // Shrinking changes the letters and leaves the dimensions that were asked for as they are.
    EXPECT_EQ(label->getDimensions().width, 5);
}

TEST_F(LabelTest, FollowsAParentThatMovedWhileItWasEmpty) {
    /// Tells only of its own changes, as in a scene; a painted node is always told that it has moved.
    struct Parent : Node {
        void visit(Renderer* renderer, const Mat4& transform, std::uint32_t) override {
            Node::visit(renderer, transform, 0);
        }
    };
    Node* parent = finishCreate(new Parent, true);
    Label* label = this->label("R");
    parent->addChild(label);
    EXPECT_EQ(paint(*parent, 3, 1), PixelArt{"R.."});
    label->setString("");
    // The label has nothing to draw while this happens, and the parent tells of its move in the
    // next paint alone. If the empty label missed that, G would later appear in column 0 instead
    // of 2.
    parent->setPosition(2, 0);
    EXPECT_EQ(paint(*parent, 3, 1), PixelArt{"..."});
    label->setString("G");
    EXPECT_EQ(paint(*parent, 3, 1), PixelArt{"..G"});
}

TEST_F(LabelTest, UnderlinesItsTextWhereverThatStands) {
    Label* label = Label::createWithBMFont(largeFont, "R");
    label->setAnchorPoint(Vec2::ZERO);
    label->setDimensions(4, 12);
    label->enableStrikethrough();
    const PixelArt art = paint(*label, 4, 12);
    // The letter is 4 high and stands at the top of a box of 12. The line must cross one of its
    // two middle rows, and the 8 rows below must stay empty, so the line follows the letter and
    // not the middle of the box.
    EXPECT_TRUE(art[1] != "RRRR" || art[2] != "RRRR");
    EXPECT_EQ(PixelArt(art.begin() + 4, art.end()), PixelArt(8, "...."));
}

TEST_F(LabelTest, NeverShowsLettersOfAnEarlierText) {
    Label* label = this->label("RGB");
    EXPECT_EQ(paint(*label, 3, 1), PixelArt{"RGB"});
    // Broken UTF-8: FF can't begin a character, and E6 97 is a sequence of three bytes without its
    // last. Each counts as one character that draws nothing, which gives the length of 2, while
    // getString() returns the bytes unchanged.
    label->setString("\xFF\xE6\x97");
    EXPECT_EQ(paint(*label, 3, 1), PixelArt{"..."});
    EXPECT_EQ(label->getStringLength(), 2);
    EXPECT_EQ(label->getString(), "\xFF\xE6\x97");
    // The literal is split because \xC0B would be read as a single escape. The broken byte takes
    // no room, so B moves up to G.
    label->setString("G\xC0"
                     "B");
    EXPECT_EQ(paint(*label, 3, 1), PixelArt{"GB."});
    // An underline without letters must draw nothing, and an empty text has no lines at all,
    // unlike "R\n" with its empty second one.
    label->enableUnderline();
    label->setString("");
    EXPECT_EQ(paint(*label, 3, 1), PixelArt{"..."});
    EXPECT_TRUE(label->getContentSize().equals(Size::ZERO));
    EXPECT_EQ(label->getStringNumLines(), 0);
}

TEST_F(LabelTest, HandsOutItsLetters) {
    Label* label = this->label("RG B");
    // There is no sprite for white space (2), for the index just past the end (4) or for a
    // negative one.
    EXPECT_FALSE(label->getLetter(2));
    EXPECT_FALSE(label->getLetter(4));
    EXPECT_FALSE(label->getLetter(-1));

    Sprite* red = label->getLetter(0);
    Sprite* blue = label->getLetter(3);
    ASSERT_TRUE(red && blue);
    EXPECT_EQ(label->getLetter(0), red);
    red->addChild(Sprite::create()); // as invisible as the letter's own sprite
    // The steps build on each other: red stays hidden until "show", and the tint turns blue into
    // black because the colours are multiplied. A new text puts the letters back in their places,
    // so the moved sprite shows Y in column 3 again.
    const struct {
        const char* change;
        std::function<void()> apply;
        const char* expected;
    } steps[] = {
        {"none", [] {}, "RG.B."},
        {"hide", [&] { red->setVisible(false); }, ".G.B."},
        {"move", [&] { blue->setPositionX(4.5f); }, ".G..B"},
        {"tint the label",
         [&] {
             label->setColor({0, 255, 0});
         },
         ".G..K"},
        {"show", [&] { red->setVisible(true); }, "KG..K"},
        {"undo the tint", [&] { label->setColor(Color3B::WHITE); }, "RG..B"},
        {"other text", [&] { label->setString("MC Y"); }, "MC.Y."},
        {"shorter text", [&] { label->setString("YW"); }, "YW..."},
    };
    // The label may drop its letter sprites when the text gets shorter, so the test needs
    // references of its own to look at them afterwards.
    red->retain();
    blue->retain();
    for (const auto& [change, apply, expected] : steps) {
        apply();
        EXPECT_EQ(paint(*label, 5, 1), PixelArt{expected}) << change;
    }
    // "YW" has no letter at index 3, so the label has let go of that sprite.
    EXPECT_FALSE(blue->getParent());

    // Letters that someone holds survive the label and its fonts.
    label->setBMFontFilePath(largeFont);
    red->setColor(Color3B::RED);
    // Nobody has retained the label, so it goes with the pool, and the two sprites have to work
    // without it from here on.
    PoolManager::getInstance()->getCurrentPool()->clear();
    for (Sprite* letter : {red, blue}) {
        letter->setOpacity(1);
        letter->updateTransform();
        letter->release();
    }
}

TEST_F(LabelTest, ShadesBitmapLettersByTheirVertices) {
    Label* label = this->label("RW");
    // The shadow is moved 2 to the right and 1 up and multiplied by blue: red becomes black and
    // white becomes blue. A hidden letter takes its shadow along, and stays hidden when the shadow
    // is turned off.
    label->enableShadow(Color4B(0, 0, 255, 255), Size(2, 1), 0);
    EXPECT_EQ(paint(*label, 4, 2), (PixelArt{"..KB", "RW.."}));
    label->getLetter(1)->setVisible(false);
    EXPECT_EQ(paint(*label, 4, 2), (PixelArt{"..K.", "R..."}));
    label->disableEffect(LabelEffect::SHADOW);
    EXPECT_EQ(paint(*label, 4, 2), (PixelArt{"....", "R..."}));
}

TEST_F(LabelTest, MakesANewShadowOnlyWhenTheLettersChange) {
    Label* label = this->label("RW");
    label->enableShadow(Color4B(0, 0, 255, 255), Size(2, 1), 0);
    // Object ids are handed out in rising order, so the difference between two new nodes tells how
    // many objects a frame has made in between. What paint() makes for itself is included, hence
    // the comparison with an unchanged frame instead of 0.
    const auto objectsOfAFrame = [label] {
        const unsigned int first = Node::create()->getObjectId();
        paint(*label, 4, 2);
        return Node::create()->getObjectId() - first;
    };
    // The first frame makes the shadow and isn't counted.
    objectsOfAFrame();
    const unsigned int withoutChange = objectsOfAFrame();
    EXPECT_EQ(objectsOfAFrame(), withoutChange);
    label->setString("WR");
    EXPECT_GT(objectsOfAFrame(), withoutChange);
    EXPECT_EQ(paint(*label, 4, 2), (PixelArt{"..BK", "WR.."}));
    label->enableShadow(Color4B(255, 0, 0, 255), Size(2, 1), 0);
    EXPECT_EQ(paint(*label, 4, 2), (PixelArt{"..RR", "WR.."}));
}

TEST_F(LabelTest, PrintsBoldLettersTwiceAsTheyAre) {
    Label* label = Label::createWithCharMap(textureFrom(PixelArt(4, "WWWW")), 4, 4, 'a');
    label->setString("a");
    label->setAnchorPoint(Vec2::ZERO);
    label->setColor(Color3B::RED);
    label->enableBold();
    // The second print lies one column to the right of the first: columns 0 to 3 and 1 to 4 make
    // 5. The rows stay 4, and the letters keep the red of the label.
    EXPECT_EQ(paint(*label, 6, 4), PixelArt(4, "RRRRR."));
}

TEST_F(LabelTest, TakesPicturesAsCharacterMaps) {
    Texture2D* texture = textureFrom({"RGBC?", "MYWK?", "?????"});
    // Cells are counted from 'a' along the rows of five: d is cell 3 (C), f is cell 5 and so the
    // first of the second row (M), h is cell 7 (W).
    Label* label = Label::createWithCharMap(texture, 1, 1, 'a');
    ASSERT_TRUE(label);
    label->setAnchorPoint(Vec2::ZERO);
    label->setString("adfh");
    EXPECT_EQ(paint(*label, 4, 1), PixelArt{"RCMW"});
    label->setOverflow(Label::Overflow::SHRINK);
    // Letters from a character map have a fixed size, so the request to shrink is turned down.
    EXPECT_EQ(label->getOverflow(), Label::Overflow::NONE);
    EXPECT_FALSE(Label::createWithCharMap(texture, 0, 1, 'a'));

    // A label that already shrinks draws letters that can't.
    Label* shrinking = this->label("RGB");
    shrinking->setOverflow(Label::Overflow::SHRINK);
    shrinking->setCharMap(texture, 1, 1, 'a');
    shrinking->setDimensions(2, 1);
    shrinking->setString("adfh");
    // The letters keep their size although the label was set to shrink, and those beyond the width
    // of 2 are left out.
    EXPECT_EQ(paint(*shrinking, 4, 1), PixelArt{"RC.."});
}

TEST_F(LabelTest, OnlyNewLabelsShowAReloadedFont) {
    const Label* before = label("RG");
    writeFont("small.fnt", 2);
    FontAtlasCache::reloadFontAtlasFNT(font, Vec2::ZERO);
    EXPECT_EQ(paint(*label("RG"), 4, 2), (PixelArt{"RRGG", "RRGG"}));
    // Two letters of the old width 1. With the reloaded font it would be 4.
    EXPECT_EQ(before->getContentSize().width, 2);
}

TEST_F(LabelTest, IsAsGoodAsNewWithoutItsFont) {
    Label* label = this->label("RGB");
    label->setAlignment(TextHAlignment::RIGHT);
    label->enableShadow(Color4B::WHITE, Size(1, 1), 0);
    // A font that can't be loaded resets the label: its text, alignment and shadow from above are
    // gone, not just its letters.
    EXPECT_FALSE(label->setBMFontFilePath(folder.path("missing.fnt")));
    EXPECT_EQ(label->getLabelType(), Label::LabelType::STRING_TEXTURE);
    EXPECT_EQ(label->getString(), "");
    EXPECT_EQ(label->getHorizontalAlignment(), TextHAlignment::LEFT);
    EXPECT_FALSE(label->isShadowEnabled());
    EXPECT_TRUE(label->getContentSize().equals(Size::ZERO));
    EXPECT_EQ(paint(*label, 3, 1), PixelArt{"..."});
    EXPECT_FALSE(Label::createWithBMFont(folder.path("missing.fnt"), ""));
    EXPECT_FALSE(Label::createWithTTF("", folder.path("missing.ttf"), 12));
    EXPECT_FALSE(Label::createWithTTF(_ttfConfig(font), ""));
    // Here the file exists but is no TrueType font: this overload still returns a label, without
    // its text, whereas a missing file gives null above.
    EXPECT_EQ(Label::createWithTTF("text", font, 12)->getString(), "");
}

} // namespace
