/*
 * Turns the events of a SAX parser into elements of a rich text. A start tag is looked up in the
 * static tag table, and its handler returns a style, an element or both. The style of a font
 * element is laid over the one in force and pushed on a stack, which the matching end tag pops;
 * text and images take their look from the top of that stack. The table is shared by all visitors,
 * while each has a stack of its own.
 */
#include "engine/ui/richtext/MyXMLVisitor.h"

#include "engine/base/ValueLookup.h"

namespace engine::ui {

namespace {

// Both factors apply to the size around the tag, so they multiply when nested: 12 becomes 15 in
// one big tag and 18.75 in two.
constexpr float SMALL_FACTOR = 0.8f;
constexpr float BIG_FACTOR = 1.25f;
constexpr std::uint8_t OPAQUE = 255;

// A missing key gives absent, but a string of a length that color3BWithString doesn't know gives
// white.
Color3B colorAt(const ValueMap& style, const char* key, const Color3B& absent) {
    const Value* value = scalarAt(style, key);
    return value ? RichText::color3BWithString(value->asString()) : absent;
}

} // namespace

TagTable MyXMLVisitor::_tagTables;

MyXMLVisitor::MyXMLVisitor(RichText* richText) : _richText(richText) {
    addBuiltInTags(_tagTables);
}

void MyXMLVisitor::setTagDescription(const std::string& tag, bool isFontElement,
                                     RichText::TagHandler handler) {
    // Replaces an earlier entry of that name, a built-in one included. An empty handler makes
    // findTag treat the tag as unknown.
    _tagTables[tag] = {isFontElement, std::move(handler)};
}

void MyXMLVisitor::removeTagDescription(const std::string& tag) {
    _tagTables.erase(tag);
}

const TagBehavior* MyXMLVisitor::findTag(const char* name) {
    const auto entry = _tagTables.find(name);
    return entry != _tagTables.end() && entry->second.handler ? &entry->second : nullptr;
}

ValueMap MyXMLVisitor::tagAttrMapWithXMLElement(const char** atts) {
    ValueMap attributes;
    // Names and values alternate up to a null name: "size", "20", null gives one entry.
    for (; atts && atts[0]; atts += 2)
        if (atts[1])
            attributes[atts[0]] = atts[1];
    return attributes;
}

// What the parser reports

void MyXMLVisitor::startElement(void*, const char* name, const char** atts) {
    const TagBehavior* found = findTag(name);
    if (!found)
        return;
    const TagBehavior tag = *found; // its handler may change the table
    const auto [style, element] = tag.handler(tagAttrMapWithXMLElement(atts));
    // The style goes first, so that an image made by the same tag already gets the tag's colour
    // and URL.
    if (tag.isFontElement)
        pushBackFontElement(style);
    if (element)
        pushBackElement(element);
}

void MyXMLVisitor::endElement(void*, const char* name) {
    const TagBehavior* tag = findTag(name);
    // Only font elements have pushed a style, so only they take one away.
    if (tag && tag->isFontElement)
        popBackFontElement();
}

void MyXMLVisitor::textHandler(void*, const char* text, std::size_t len) {
    const auto& [color, style] = _styles.back();
    // The flag follows from the URL in force, so text in a tag nested within a link belongs to the
    // link too.
    const std::uint32_t flags = style.flags | (style.url.empty() ? 0u : RichElementText::URL_FLAG);
    pushBackElement(RichElementText::create(0, color, OPAQUE, std::string(text, len), style.fontName,
                                            style.fontSize, flags, style.url, style.outlineColor,
                                            style.outlineSize, style.shadowColor, style.shadowOffset,
                                            style.shadowBlurRadius, style.glowColor));
}

void MyXMLVisitor::pushBackElement(RichElement* element) {
    auto* image = dynamic_cast<RichElementImage*>(element);
    // Replaces the URL the image was made with, even by an empty one outside a link.
    if (image)
        image->setUrl(_styles.back().text.url);
    // Text has been given its colour on creation, and a custom node keeps its own.
    if (image || element->equalType(RichElement::Type::NEWLINE))
        element->setColor(_styles.back().color);
    _richText->pushBackElement(element);
}

// Styles

void MyXMLVisitor::pushBackFontElement(const ValueMap& style) {
    // Within one tag, the look of a link goes before the tag's own font and line, but not before its effect.
    ValueMap font = style;
    // Font and effect are kept apart because the link's look overrides the first but only fills in
    // for the second. A tag with both a URL and a colour is drawn in the link's colour, yet keeps
    // an outline of its own.
    ValueMap effect = style;
    // Beginning with a copy lets the tag inherit what it doesn't mention, and popping it brings
    // the outer style back whole.
    Attributes attributes = _styles.back();
    if (const Value* url = scalarAt(style, KEY_URL)) {
        // An empty URL leaves that of an enclosing link in force, though the look of a link is
        // applied all the same.
        if (!url->asString().empty())
            attributes.text.url = url->asString();
        const ValueMap anchor = anchorStyle();
        for (const auto& [key, value] : anchor)
            font[key] = value;
        if (!style.contains(KEY_TEXT_STYLE))
            effect = anchor;
    }
    applyFont(font, attributes);
    applyEffect(effect, attributes.text);
    _styles.push_back(std::move(attributes));
}

void MyXMLVisitor::popBackFontElement() {
    // The first entry must stay, since text outside all tags reads the back of the stack as well.
    if (_styles.size() > 1) // end tags come unchecked
        _styles.pop_back();
}

void MyXMLVisitor::applyFont(const ValueMap& style, Attributes& attributes) {
    RichElementText::Style& text = attributes.text;
    const Value* size = scalarAt(style, KEY_FONT_SIZE);
    // The mere presence of the big key wins over the small one, and either wins over a number. A
    // size of -1 keeps the one around the tag.
    if (style.contains(KEY_FONT_BIG))
        text.fontSize *= BIG_FACTOR;
    else if (style.contains(KEY_FONT_SMALL))
        text.fontSize *= SMALL_FACTOR;
    else if (size && size->asFloat() != -1)
        text.fontSize = size->asFloat();

    attributes.color = colorAt(style, KEY_FONT_COLOR_STRING, attributes.color);
    if (std::string face = stringAt(style, KEY_FONT_FACE, ""); !face.empty())
        text.fontName = std::move(face);
    // Flags are only ever added, so a nested tag can't switch off the bold, italic or line of one
    // around it.
    if (style.contains(KEY_TEXT_BOLD))
        text.flags |= RichElementText::BOLD_FLAG;
    if (style.contains(KEY_TEXT_ITALIC))
        text.flags |= RichElementText::ITALICS_FLAG;

    const std::string line = stringAt(style, KEY_TEXT_LINE, "");
    if (line == VALUE_TEXT_LINE_UNDER)
        text.flags |= RichElementText::UNDERLINE_FLAG;
    else if (line == VALUE_TEXT_LINE_DEL)
        text.flags |= RichElementText::STRIKETHROUGH_FLAG;
}

// An effect takes nothing over from one of its kind around it.
void MyXMLVisitor::applyEffect(const ValueMap& style, RichElementText::Style& text) {
    const std::string effect = stringAt(style, KEY_TEXT_STYLE, "");
    if (effect == VALUE_TEXT_STYLE_OUTLINE) {
        // Effects of different kinds add up: a shadow within an outline has both flags.
        text.flags |= RichElementText::OUTLINE_FLAG;
        text.outlineColor = colorAt(style, KEY_TEXT_OUTLINE_COLOR, Color3B::BLACK);
        text.outlineSize = integerAt(style, KEY_TEXT_OUTLINE_SIZE, -1);
    } else if (effect == VALUE_TEXT_STYLE_SHADOW) {
        const Value* width = scalarAt(style, KEY_TEXT_SHADOW_OFFSET_WIDTH);
        const Value* height = scalarAt(style, KEY_TEXT_SHADOW_OFFSET_HEIGHT);
        text.flags |= RichElementText::SHADOW_FLAG;
        text.shadowColor = colorAt(style, KEY_TEXT_SHADOW_COLOR, Color3B::BLACK);
        // An offset needs both parts; a width alone counts as no offset.
        text.shadowOffset = width && height ? Size(width->asFloat(), height->asFloat()) : Size::ZERO;
        text.shadowBlurRadius = integerAt(style, KEY_TEXT_SHADOW_BLUR_RADIUS, 0);
    } else if (effect == VALUE_TEXT_STYLE_GLOW) {
        text.flags |= RichElementText::GLOW_FLAG;
        text.glowColor = colorAt(style, KEY_TEXT_GLOW_COLOR, Color3B::BLACK);
    }
}

ValueMap MyXMLVisitor::anchorStyle() const {
    const RichText& text = *_richText;
    ValueMap style;
    // Written with the same keys and value forms as a tag's attributes, so that applyFont and
    // applyEffect can read either.
    style[KEY_FONT_COLOR_STRING] = text.getAnchorFontColor();
    if (text.isAnchorTextBoldEnabled())
        style[KEY_TEXT_BOLD] = true;
    if (text.isAnchorTextItalicEnabled())
        style[KEY_TEXT_ITALIC] = true;
    if (text.isAnchorTextUnderlineEnabled())
        style[KEY_TEXT_LINE] = VALUE_TEXT_LINE_UNDER;
    // Shares its key with the underline and comes later, so a link with both enabled is only
    // struck through.
    if (text.isAnchorTextDelEnabled())
        style[KEY_TEXT_LINE] = VALUE_TEXT_LINE_DEL;

    // There is one key for the effect, so the first one enabled counts: outline, then shadow, then
    // glow.
    if (text.isAnchorTextOutlineEnabled()) {
        style[KEY_TEXT_STYLE] = VALUE_TEXT_STYLE_OUTLINE;
        style[KEY_TEXT_OUTLINE_COLOR] = RichText::stringWithColor3B(text.getAnchorTextOutlineColor3B());
        style[KEY_TEXT_OUTLINE_SIZE] = text.getAnchorTextOutlineSize();
    } else if (text.isAnchorTextShadowEnabled()) {
        style[KEY_TEXT_STYLE] = VALUE_TEXT_STYLE_SHADOW;
        style[KEY_TEXT_SHADOW_COLOR] = RichText::stringWithColor3B(text.getAnchorTextShadowColor3B());
        style[KEY_TEXT_SHADOW_OFFSET_WIDTH] = text.getAnchorTextShadowOffset().width;
        style[KEY_TEXT_SHADOW_OFFSET_HEIGHT] = text.getAnchorTextShadowOffset().height;
        style[KEY_TEXT_SHADOW_BLUR_RADIUS] = text.getAnchorTextShadowBlurRadius();
    } else if (text.isAnchorTextGlowEnabled()) {
        style[KEY_TEXT_STYLE] = VALUE_TEXT_STYLE_GLOW;
        style[KEY_TEXT_GLOW_COLOR] = RichText::stringWithColor3B(text.getAnchorTextGlowColor3B());
    }
    return style;
}

} // namespace engine::ui
