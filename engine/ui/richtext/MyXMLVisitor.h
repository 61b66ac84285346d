#pragma once

#include "engine/files/SAXParser.h"
#include "engine/ui/richtext/RichTextTags.h"

#include <vector>

namespace engine::ui {

/// Reads marked-up text into the elements of a rich text.
class MyXMLVisitor : public SAXDelegator, private RichTextKeys {
public:
    explicit MyXMLVisitor(RichText* richText);

    static void setTagDescription(const std::string& tag, bool isFontElement, RichText::TagHandler handler);
    static void removeTagDescription(const std::string& tag);

    void startElement(void* ctx, const char* name, const char** atts) override;
    void endElement(void* ctx, const char* name) override;
    void textHandler(void* ctx, const char* text, std::size_t len) override;

private:
    /// The style in force within a tag: that around it, with what the tag itself gives.
    struct Attributes {
        Color3B color = Color3B::WHITE;
        RichElementText::Style text{
            "fonts/Marker Felt.ttf", 12, 0, "", Color3B::WHITE, -1, Color3B::BLACK, Size(2, -2), 0,
            Color3B::WHITE};
    };

    /// Null for a tag that is unknown or has no handler.
    static const TagBehavior* findTag(const char* name);
    static ValueMap tagAttrMapWithXMLElement(const char** atts);

    void pushBackFontElement(const ValueMap& style);
    void popBackFontElement();
    void pushBackElement(RichElement* element);
    static void applyFont(const ValueMap& style, Attributes& attributes);
    static void applyEffect(const ValueMap& style, RichElementText::Style& text);
    /// How the rich text wants its links to look, in the words of a tag's style.
    ValueMap anchorStyle() const;

    static TagTable _tagTables;

    std::vector<Attributes> _styles{1}; // innermost last; the first is that outside all tags
    RichText* _richText;
};

} // namespace engine::ui
