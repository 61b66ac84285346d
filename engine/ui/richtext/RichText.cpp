/*
 * Keeps the list of elements, opens links and converts colours to and from strings. Changing the
 * list only marks the format as pending; nothing is laid out here.
 */
#include "engine/ui/richtext/RichText.h"

#include "engine/base/CallIfSet.h"
#include "engine/base/StringUtils.h"
#include "engine/window/Application.h"

#include <charconv>

namespace engine::ui {

namespace {

/// 0 for what is no such number.
std::uint8_t readHex(const std::string& text, std::size_t position, std::size_t digits) {
    std::uint8_t value = 0;
    // Where the first character is no hex digit, from_chars leaves value alone, hence the 0 it
    // starts with.
    std::from_chars(text.data() + position, text.data() + position + digits, value, 16);
    return value;
}

} // namespace

RichText::RichText() : _defaults(initialDefaults()) {}

RichText* RichText::create() {
    auto* text = new RichText;
    return finishCreate(text, text->init());
}

void RichText::pushBackElement(RichElement* element) {
    _elements.pushBack(element);
    _formatPending = true;
}

void RichText::insertElement(RichElement* element, int index) {
    _elements.insert(index, element);
    _formatPending = true;
}

void RichText::removeElement(int index) {
    _elements.erase(index);
    _formatPending = true;
}

void RichText::removeElement(RichElement* element) {
    _elements.eraseObject(element);
    _formatPending = true;
}

void RichText::ignoreContentAdaptWithSize(bool ignore) {
    if (_ignoreSize == ignore)
        return;
    // Set before the base class is called, so whatever that sets off already finds the format
    // pending.
    _formatPending = true;
    Widget::ignoreContentAdaptWithSize(ignore);
}

void RichText::openUrl(const std::string& url) {
    // The handler may drop the last other reference to this text.
    const Held<RichText> held(this);
    if (_handleOpenUrl)
        callIfSet(_handleOpenUrl, url);
    else
        Application::getInstance()->openURL(url);
}

Color3B RichText::color3BWithString(const std::string& color) {
    // Repeats the digit: 8 becomes 0x88 and f becomes 0xff.
    const auto doubled = [&](std::size_t position) {
        return static_cast<std::uint8_t>(readHex(color, position, 1) * 0x11);
    };
    // Only the length, 4, 7 or 9, picks the form, which also keeps the reads within the string.
    // Alpha is ignored.
    switch (color.size()) {
    case std::string_view("#rgb").size():
        return {doubled(1), doubled(2), doubled(3)};
    case std::string_view("#rrggbb").size():
    case std::string_view("#rrggbbaa").size():
        return {readHex(color, 1, 2), readHex(color, 3, 2), readHex(color, 5, 2)};
    default:
        return Color3B::WHITE;
    }
}

std::string RichText::stringWithColor3B(const Color3B& color) {
    // Two digits each, so (255, 8, 0) gives "#ff0800", which color3BWithString turns back into the
    // same colour.
    return StringUtils::format("#%02x%02x%02x", color.r, color.g, color.b);
}

std::string RichText::stringWithColor4B(const Color4B& color) {
    return StringUtils::format("#%02x%02x%02x%02x", color.r, color.g, color.b, color.a);
}

} // namespace engine::ui
