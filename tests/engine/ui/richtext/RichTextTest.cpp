/*
 * Checks how rich text breaks into rows, how large it gets, how its rows are aligned and how its
 * links react. Wrapping is read from the labels that formatText makes, alignment from small
 * pictures in which a letter is a pixel's colour, and links from clicks on a stage that collects
 * notes. Expected widths and heights are measured with labels of the same font and size, so the
 * tests hold whatever the font's metrics are.
 */
#include "engine/ui/richtext/RichText.h"

#include "engine/scene/LayerColor.h"
#include "engine/text/Label.h"
#include "engine/ui/richtext/ListenerComponent.h"
#include "tests/engine/ui/Pictures.h"
#include "tests/engine/ui/WidgetStage.h"

using namespace engine;
using namespace engine::ui;

namespace {

using Alignment = RichText::HorizontalAlignment;
using Texts = std::vector<std::string>;

/// Lets the tests see the renderers.
struct OpenRichText : RichText {
    static OpenRichText* create(float wrapWidth) {
        auto* text = new OpenRichText;
        finishCreate(text, text->init());
        // The text wraps at its content width once it no longer adapts that size to what it holds.
        text->ignoreContentAdaptWithSize(false);
        text->setContentSize({wrapWidth, 0});
        return text;
    }

    /// The texts of the labels, joined where they stand side by side.
    Texts rows() {
        // Formatting has to come first, as it makes the renderers. A renderer at x 0 begins a row,
        // so this works for rows aligned to the left, and the unchecked cast for texts made of
        // text runs alone.
        formatText();
        Texts texts;
        for (Node* renderer : _protectedChildren) {
            if (renderer->getPositionX() == 0)
                texts.emplace_back();
            texts.back() += static_cast<Label*>(renderer)->getString();
        }
        return texts;
    }
};

class RichTextTest : public PictureTest {
protected:
    // The default size has to agree with the one in widthOf, or a run would not fit the width
    // measured for it.
    RichElement* run(const std::string& text, float size = 20) const {
        return RichElementText::create(0, Color3B::WHITE, 255, text, FONT, size);
    }
    float widthOf(const std::string& text) const {
        return Label::createWithTTF(text, FONT, 20)->getContentSize().width;
    }
    static RichElement* block(const Color3B& color, float width) {
        return RichElementCustomNode::create(0, color, 255, LayerColor::create(Color4B(color), width, 1));
    }
};

TEST_F(RichTextTest, WrapsEnglishAndJapanese) {
    const struct {
        Texts runs;
        const char* widest;
        Texts expected;
        RichText::WrapMode mode = RichText::WrapMode::WRAP_PER_WORD;
    } cases[] = {
        {{"00 11 ", "2222 33"}, "00 11 22", {"00 11 ", "2222 33"}},
        {{"00 11 ", "2222 33"}, "00 11 22", {"00 11 22", "22 33"}, RichText::WrapMode::WRAP_PER_CHAR},
        {{"電波の強さを測る"}, "電波の.", {"電波の", "強さを", "測る"}},
        {{"000000", "1"}, "000", {"000000", "1"}},
        {{"日\xFF本"}, "日", {"日", "\uFFFD", "本"}},
    };
    for (const auto& [runs, widest, expected, mode] : cases) {
        // The row is as wide as a sample string. In the first case "2222" does not fit behind "00
        // 11 " and moves on whole, while wrapping by character leaves "22" behind. The full stop
        // in the Japanese sample leaves some slack, but too little for a fourth character. A word
        // wider than the row stays whole, and a byte that is not UTF-8 becomes a replacement
        // character.
        OpenRichText* text = OpenRichText::create(widthOf(widest));
        text->setWrapMode(mode);
        for (const std::string& each : runs)
            text->pushBackElement(run(each));
        EXPECT_EQ(text->rows(), expected);
    }
}

TEST_F(RichTextTest, IsAsHighAsItsWrappedRows) {
    const float line = Label::createWithTTF("a", FONT, 20)->getContentSize().height;
    for (const auto& [string, height] :
         {std::pair{"", 12.0f}, {"a\n", line}, {"a\n\nb", 2 * line + 20 + 2 * 3}}) {
        RichText* text = OpenRichText::create(100);
        text->setVerticalSpace(3);
        text->pushBackElement(run(string));
        text->formatText();
        // A line feed at the end opens no further row. The empty row in the middle of the last
        // string is as high as the font size, 20, and three rows have two gaps of 3.
        EXPECT_TRUE(text->getContentSize().equals({100, height})) << string;
    }
}

TEST_F(RichTextTest, AlignsItsRowsAndLaysThemOutOnlyWhenAsked) {
    RichText* text = OpenRichText::create(5);
    for (RichElement* element : {block(Color3B::RED, 2), block(Color3B::GREEN, 1), block(Color3B::BLUE, 3)})
        text->pushBackElement(element);
    text->formatText();
    // Red and green take 2 + 1 = 3 of 5 pixels, so blue with 3 more goes to the next row. Centring
    // then leaves (5 - 3) / 2 = 1 pixel on the left.
    EXPECT_EQ(look(text), (PixelArt{"RRG..", "BBB.."}));
    text->setHorizontalAlignment(Alignment::CENTER);
    EXPECT_EQ(look(text), (PixelArt{".RRG.", ".BBB."}));

    text->setContentSize({7, 2});
    // All three blocks would fit into 7 pixels, yet the old rows stay until setting the alignment
    // lays them out anew.
    EXPECT_EQ(look(text), (PixelArt{".RRG...", ".BBB..."}));
    text->setHorizontalAlignment(Alignment::RIGHT);
    EXPECT_EQ(look(text), (PixelArt{".......", ".RRGBBB"}));
    text->removeElement(0);
    EXPECT_EQ(look(text), PixelArt{"...GBBB"});
}

TEST_F(RichTextTest, UnwrappedRowsGoDownwardsAndImagesTakeTheirGivenSize) {
    RichText* text = RichText::createWithXML("<img src='" + file({"R"}) +
                                             "' width='2'/><img src='no frame' type='1'/><br/><img src='" +
                                             file({"G"}) + "'/>");
    text->formatText();
    EXPECT_TRUE(text->getContentSize().equals({3, 2}));
    text->setAnchorPoint(Vec2::ZERO);
    // The rows go down from the text's own position, so it is raised by 1 to keep the second row
    // inside the picture.
    text->setPosition(0, 1);
    EXPECT_EQ(paint(*text, 5, 2), (PixelArt{"RR...", "G...."}));
}

TEST_F(RichTextTest, ReadsColours) {
    // Three digits are doubled, f80 to ff8800, and eight lose their alpha. Four digits are no
    // accepted form and give white.
    EXPECT_EQ(RichText::color3BWithString("#f80"), Color3B(255, 136, 0));
    EXPECT_EQ(RichText::color3BWithString("#1F6FEB80"), Color3B(0x1F, 0x6F, 0xEB));
    EXPECT_EQ(RichText::color3BWithString("#1234"), Color3B::WHITE);
    EXPECT_EQ(RichText::stringWithColor4B({1, 171, 3, 4}), "#01ab0304");
}

using RichTextLinkTest = StageTest;

TEST_F(RichTextLinkTest, OpensALinkThatCanBeSeen) {
    // The pointer is declared first because the listener captures it by reference and uses it
    // after the assignment.
    RichText* text = nullptr;
    text = RichText::createWithXML("<a href='here'>link</a> and more", {}, [&](const std::string& url) {
        note(url);
        text->removeFromParent();
    });
    text->setAnchorPoint(Vec2::ZERO);
    scene->addChild(text);
    director.frame();

    // The right end belongs to the words behind the link, so this click must open nothing.
    touches::click({text->getContentSize().width - 2, 5});
    text->setVisible(false);
    touches::click({5, 5});
    EXPECT_EQ(heard(), "");
    text->setVisible(true);
    touches::click({5, 5});
    // The first click has removed the text, so a second "here" would mean that it still listens.
    touches::click({5, 5});
    EXPECT_EQ(heard(), "here");
}

TEST_F(RichTextLinkTest, ALinkMayEndItself) {
    // The string is long enough to be kept on the heap. The listener reads it after removing the
    // component that called it, so the address has to outlive that component.
    const std::string address = "longer than a string without memory of its own";
    Node* node = Node::create();
    node->setContentSize({10, 10});
    scene->addChild(node);
    node->addComponent(ListenerComponent::create(node, address, [&](const std::string& url) {
        node->removeComponent(ListenerComponent::COMPONENT_NAME);
        note(url);
    }));
    director.frame();
    touches::click({5, 5});
    touches::click({5, 5});
    EXPECT_EQ(heard(), address);
}

} // namespace
