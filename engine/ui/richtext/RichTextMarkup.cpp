/*
 * Builds a rich text from marked-up text. The defaults become a font tag around the given markup,
 * and a SAX parser then drives a MyXMLVisitor, which holds this rich text, over the result.
 */
#include "engine/ui/richtext/MyXMLVisitor.h"
#include "engine/ui/richtext/RichText.h"

#include <sstream>

namespace engine::ui {

namespace {

/// A font file may have any character in its name.
std::string asAttribute(const std::string& text) {
    // Adds the enclosing quotes as well, so the callers write none around the result.
    std::string value = "\"";
    for (const char character : text)
        value += character == '&' ? "&amp;" : character == '"' ? "&quot;" : std::string(1, character);
    return value + '"';
}

} // namespace

RichText* RichText::createWithXML(const std::string& xml, const ValueMap& defaults,
                                  const OpenUrlHandler& handleOpenUrl) {
    auto* text = new RichText;
    return finishCreate(text, text->initWithXML(xml, defaults, handleOpenUrl));
}

bool RichText::initWithXML(const std::string& xml, const ValueMap& defaults,
                           const OpenUrlHandler& handleOpenUrl) {
    if (!Widget::init())
        return false;
    // Has to come before the font tag below, which is built from the getters.
    setDefaults(defaults);
    setOpenUrlHandler(handleOpenUrl);

    std::ostringstream wrapped;
    wrapped << "<font face=" << asAttribute(getFontFace()) << " size=\"" << getFontSize()
            << "\" color=" << asAttribute(getFontColor()) << ">" << xml << "</font>";
    // parseIntrusive works inside the buffer that it is given, so it gets a writable string that
    // lives until the parse has ended.
    std::string markup = wrapped.str();

    MyXMLVisitor visitor(this);
    SAXParser parser;
    parser.setDelegator(&visitor);
    return parser.parseIntrusive(markup.data(), markup.size());
}

void RichText::setTagDescription(const std::string& tag, bool isFontElement, TagHandler handler) {
    MyXMLVisitor::setTagDescription(tag, isFontElement, std::move(handler));
}

void RichText::removeTagDescription(const std::string& tag) {
    MyXMLVisitor::removeTagDescription(tag);
}

} // namespace engine::ui
