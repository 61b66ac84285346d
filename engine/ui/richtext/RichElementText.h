/*
 * Holds a run of text together with the one style it is drawn in. The text colour and the opacity
 * aren't part of that style; they lie in the base class. Both text and style are set by init and
 * can only be read afterwards.
 */
#pragma once

#include "engine/math/Size.h"
#include "engine/ui/richtext/RichElement.h"

#include <string>

namespace engine::ui {

/// A run of text in one style.
class RichElementText : public RichElement {
public:
    // One bit each, so they combine with a bitwise or: a bold, underlined link has 0x02 | 0x04 |
    // 0x10 = 0x16.
    enum Flag : std::uint32_t {
        ITALICS_FLAG = 0x01,
        BOLD_FLAG = 0x02,
        UNDERLINE_FLAG = 0x04,
        STRIKETHROUGH_FLAG = 0x08,
        URL_FLAG = 0x10,
        OUTLINE_FLAG = 0x20,
        SHADOW_FLAG = 0x40,
        GLOW_FLAG = 0x80,
    };

    /// The URL and the values of an effect count only where the flags say so.
    struct Style {
        std::string fontName; ///< a TrueType file, or else a font of the system
        float fontSize = 0;
        std::uint32_t flags = 0;
        std::string url;
        Color3B outlineColor;
        int outlineSize = 0;
        Color3B shadowColor;
        Size shadowOffset;
        int shadowBlurRadius = 0;
        Color3B glowColor;
    };

    // A URL alone makes no link; URL_FLAG must be among the flags as well. The defaults of the
    // effects equal those of the outermost style in MyXMLVisitor.
    static RichElementText* create(int tag, const Color3B& color, std::uint8_t opacity,
                                   const std::string& text, const std::string& fontName, float fontSize,
                                   std::uint32_t flags = 0, const std::string& url = "",
                                   const Color3B& outlineColor = Color3B::WHITE, int outlineSize = -1,
                                   const Color3B& shadowColor = Color3B::BLACK,
                                   const Size& shadowOffset = Size(2, -2), int shadowBlurRadius = 0,
                                   const Color3B& glowColor = Color3B::WHITE);
    bool init(int tag, const Color3B& color, std::uint8_t opacity, const std::string& text,
              const std::string& fontName, float fontSize, std::uint32_t flags, const std::string& url,
              const Color3B& outlineColor, int outlineSize, const Color3B& shadowColor,
              const Size& shadowOffset, int shadowBlurRadius, const Color3B& glowColor);

    const std::string& getText() const { return _text; }
    // The reference is good only as long as the element lives, and a new init changes what it
    // shows.
    const Style& getStyle() const { return _style; }

protected:
    RichElementText() : RichElement(Type::TEXT) {}

private:
    std::string _text;
    Style _style;
};

} // namespace engine::ui
