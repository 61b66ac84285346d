/*
 * Checks how markup becomes a list of rich text elements. A text is parsed with optional defaults,
 * and its elements are written out as one string, a semicolon after each, so that a case is a pair
 * of strings. What equals the usual look, such as the Verdana font or white, is left out of the
 * string, so whatever appears there was set by a tag or a default. Tags registered by a test are
 * shared by later texts and have to be removed again.
 */
#include "engine/base/StringUtils.h"
#include "engine/ui/richtext/RichText.h"
#include "tests/support/HeadlessDirector.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace engine::ui;

namespace {

std::string describeText(const RichElementText& element) {
    const RichElementText::Style& style = element.getStyle();
    // The flags are printed in hexadecimal, where the cases below show italic as 01, bold 02,
    // underline 04, strike-through 08, link 10, outline 20, shadow 40 and glow 80.
    std::string text =
        StringUtils::format("%s %g %02X", element.getText().c_str(), style.fontSize, style.flags);
    if (style.fontName != "Verdana")
        text += " " + style.fontName;
    // Url, outline and shadow are printed under their flag alone, so values without effect do not
    // clutter the expected strings.
    if (style.flags & RichElementText::URL_FLAG)
        text += " " + style.url;
    if (style.flags & RichElementText::OUTLINE_FLAG)
        text +=
            " " + RichText::stringWithColor3B(style.outlineColor) + "/" + std::to_string(style.outlineSize);
    if (style.flags & RichElementText::SHADOW_FLAG)
        text += StringUtils::format(" %g,%g", style.shadowOffset.width, style.shadowOffset.height);
    return text;
}

/// The elements, each with what is special about it.
std::string parse(const std::string& xml, const ValueMap& defaults = {}) {
    const RichText* richText = RichText::createWithXML(xml, defaults);
    // Markup that cannot be parsed gives no text at all, and "malformed" keeps that apart from a
    // text without elements.
    if (!richText)
        return "malformed";
    std::string text;
    for (const RichElement* element : richText->getElements()) {
        // The kind is told by the dynamic type; what is neither text nor image counts as a new
        // line.
        if (const auto* run = dynamic_cast<const RichElementText*>(element))
            text += describeText(*run);
        else if (const auto* image = dynamic_cast<const RichElementImage*>(element))
            text += StringUtils::format("%s %dx%d %s", image->getFilePath().c_str(), image->getWidth(),
                                        image->getHeight(), image->getUrl().c_str());
        else
            text += "new line";
        text += element->getColor() == Color3B::WHITE
                    ? ";"
                    : " " + RichText::stringWithColor3B(element->getColor()) + ";";
    }
    return text;
}

class RichTextMarkupTest : public testing::Test {
    HeadlessDirector _director;
};

TEST_F(RichTextMarkupTest, TurnsTagsIntoStyles) {
    const std::pair<const char*, const char*> cases[] = {
        {"a &amp; b", "a & b 12 00;"},
        {"<u><b>a</b><del>b</del></u><i>c</i>", "a 12 06;b 12 0C;c 12 01;"},
        {"<font size='20' face='serif'><big>a</big><small><small>b</small></small></font>",
         "a 25 00 serif;b 12.8 00 serif;"},
        {"<font color='#f00'><a>a</a><font>b</font><what>c</what><br/></font>",
         "a 12 00 #ff0000;b 12 00 #ff0000;c 12 00 #ff0000;new line #ff0000;"},
        {"<a href='u'>a<img src='p' width='8' height='-5'/></a><img/>",
         "a 12 10 u #0000ff;p 8x-1 u #0000ff;"},
        {"<shadow offsetWidth='3'><outline color='#0f0' size='2'>a<outline>b</outline></outline></shadow>",
         "a 12 60 #00ff00/2 0,0;b 12 60 #000000/-1 0,0;"},
        {"<shadow offsetWidth='3' offsetHeight='-1'><glow>a</glow></shadow>", "a 12 C0 3,-1;"},
        {"<b", "malformed"},
    };
    // Sizes multiply through nested tags: big makes 20 * 1.25 = 25, and small twice 20 * 0.8 * 0.8
    // = 12.8. An anchor without href is no link and keeps the colour around it. An image without
    // src adds no element, and a negative height becomes -1. The shadow's offset counts if both
    // parts are given, and an inner outline starts from its own defaults instead of the outer
    // one's values.
    for (const auto& [xml, expected] : cases)
        EXPECT_EQ(parse(xml), expected);
}

TEST_F(RichTextMarkupTest, BeginsWithTheDefaults) {
    const ValueMap defaults = {
        {RichText::KEY_FONT_FACE, Value("\"Q\" &amp; A")},
        {RichText::KEY_FONT_SIZE, Value("9.5")},
        {RichText::KEY_FONT_COLOR_STRING, Value(ValueMap())},
        {RichText::KEY_ANCHOR_FONT_COLOR_STRING, Value("#123")},
        {RichText::KEY_ANCHOR_TEXT_BOLD, Value(1)},
        {RichText::KEY_ANCHOR_TEXT_LINE, Value(RichText::VALUE_TEXT_LINE_UNDER)},
        {RichText::KEY_ANCHOR_TEXT_STYLE, Value(RichText::VALUE_TEXT_STYLE_SHADOW)},
    };
    // The flags add up to 10 + 40 + 04 + 02 = 56 for link, shadow, underline and bold. The face
    // comes through literally, with its quotes and its undecoded entity, so a default must not be
    // read as markup.
    EXPECT_EQ(parse("<a href='u'>a</a>", defaults), "a 9.5 56 \"Q\" &amp; A u 2,-2 #112233;");
}

TEST_F(RichTextMarkupTest, SwitchingOffOneLookOfLinksLeavesAnotherOn) {
    RichText* text = RichText::create();
    text->setAnchorTextUnderline(true);
    text->setAnchorTextDel(true);
    // Switching one look off must clear that look alone and not whatever is set for links.
    text->setAnchorTextUnderline(false);
    EXPECT_TRUE(text->isAnchorTextDelEnabled());
    text->setAnchorTextDel(false);
    EXPECT_FALSE(text->isAnchorTextDelEnabled() || text->isAnchorTextUnderlineEnabled());
}

TEST_F(RichTextMarkupTest, LearnsTagsButKeepsItsOwn) {
    // The return type is spelled out because it cannot be deduced from a braced list. A handler
    // returns the attributes for its tag and, if it makes one, an element.
    const auto italic = [](const ValueMap&) -> std::pair<ValueMap, RichElement*> {
        return {{{RichText::KEY_TEXT_ITALIC, Value(true)}}, nullptr};
    };
    RichText::setTagDescription("em", true, italic);
    RichText::setTagDescription("b", true, italic);
    RichText::setTagDescription("idle", true, nullptr);
    // A tag without a handler passes its text through in the style around it, so b stays italic.
    // The handler for "b" is not used: d is bold, 02, and not italic.
    EXPECT_EQ(parse("<em>a<idle>b</idle>c</em><b>d</b>"), "a 12 01;b 12 01;c 12 01;d 12 02;");
    // The tags are registered for the class and not for one text, so they would otherwise reach
    // other tests.
    RichText::removeTagDescription("em");
    RichText::removeTagDescription("idle");
    EXPECT_EQ(parse("<em>a</em>"), "a 12 00;");
}

} // namespace
