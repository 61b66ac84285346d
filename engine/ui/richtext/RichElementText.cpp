/*
 * Builds a run of text: create passes its arguments on to init, which packs the look into a Style
 * and leaves tag, colour and opacity to the base class.
 */
#include "engine/ui/richtext/RichElementText.h"

namespace engine::ui {

RichElementText* RichElementText::create(int tag, const Color3B& color, std::uint8_t opacity,
                                         const std::string& text, const std::string& fontName, float fontSize,
                                         std::uint32_t flags, const std::string& url,
                                         const Color3B& outlineColor, int outlineSize,
                                         const Color3B& shadowColor, const Size& shadowOffset,
                                         int shadowBlurRadius, const Color3B& glowColor) {
    auto* element = new RichElementText;
    return finishCreate(element,
                        element->init(tag, color, opacity, text, fontName, fontSize, flags, url, outlineColor,
                                      outlineSize, shadowColor, shadowOffset, shadowBlurRadius, glowColor));
}

bool RichElementText::init(int tag, const Color3B& color, std::uint8_t opacity, const std::string& text,
                           const std::string& fontName, float fontSize, std::uint32_t flags,
                           const std::string& url, const Color3B& outlineColor, int outlineSize,
                           const Color3B& shadowColor, const Size& shadowOffset, int shadowBlurRadius,
                           const Color3B& glowColor) {
    _text = text;
    // The values go by the order of the fields in Style, so a change of order there must be made
    // here too. The three effect colours share a type, so swapping them would still compile. No
    // flag is derived from a value: an outline size without OUTLINE_FLAG is stored but doesn't
    // count.
    _style = {fontName,     fontSize,         flags,    url, outlineColor, outlineSize, shadowColor,
              shadowOffset, shadowBlurRadius, glowColor};
    return RichElement::init(tag, color, opacity);
}

} // namespace engine::ui
