/*
 * Lays out the field's text, keeps the caret in view and paints the result. A changed text, style,
 * kind or frame only drops the layout; layout() builds it again on demand and fits the scroll
 * position to its new size. So _textX and _textY hold good only once layout() has run, and code
 * that reads them calls it first. _needsDisplay gathers the reasons to paint until draw() clears
 * it.
 */
#include "platform/appkit/TextField.h"
#include "platform/appkit/TextLayout.h"

#include <cmath>

namespace platform {

namespace {

constexpr float BLINK_SECONDS = 1.0f; // lit for the first half
constexpr int FONT_SIZE_PER_CARET_WIDTH = 16;

/// Thin enough for dark and for light letters to be read on it.
constexpr struct {
    double red = 0.12;
    double green = 0.44;
    double blue = 0.92;
    double alpha = 0.4;
} SELECTION_COLOUR;

// One mark for each character, so that an offset means the same place in the mask and in the text.
std::string masked(const std::string& text) {
    std::string mask;
    for (auto count = g_utf8_strlen(text.c_str(), -1); count > 0; --count)
        mask += TextField::MASK;
    return mask;
}

/// Along one axis: a text that fits stands where it is aligned, a longer one is scrolled and leaves no gap.
int placeText(int aligned, int scrolled, int textLength, int areaLength) {
    // In an area of 100, a text of 250 can lie from -150, its end showing, to 0, its beginning
    // showing.
    return textLength <= areaLength ? aligned : std::clamp(scrolled, areaLength - textLength, 0);
}

} // namespace

void TextField::invalidateLayout() {
    _layout.reset();
    _needsDisplay = true;
}

const TextLayout& TextField::layout() {
    if (_layout)
        return *_layout;
    TextStyle style = _style;
    style.size = std::max(style.size, 1);
    style.width = textAreaWidth();
    style.wrap = _kind == Kind::MULTI_LINE;
    style.shrink = false;
    style.vertical = style.wrap ? TextStyle::Vertical::TOP : TextStyle::Vertical::CENTRE;
    _layout = std::make_unique<TextLayout>(_kind == Kind::PASSWORD ? masked(_text) : _text, style);

    const TextLayout::Point aligned = _layout->placeIn(textAreaWidth(), textAreaHeight());
    // placeText() counts from the text area but _textX from the frame, so the inset comes off
    // before and goes on again after.
    _textX = _frame.inset + placeText(aligned.x, _textX - _frame.inset, _layout->width(), textAreaWidth());
    _textY = textAreaTop() +
             (style.wrap ? placeText(aligned.y, _textY - textAreaTop(), _layout->height(), textAreaHeight())
                         : aligned.y);
    return *_layout;
}

void TextField::scrollToCaret() {
    const TextLayout::Box caret = layout().caretAt(_caret);
    // The top of the caret is checked last and so wins when the caret is taller than the area. In
    // a frame 100 high, a caret at 120 that is 20 high pulls _textY down to -40 or less.
    if (_kind == Kind::MULTI_LINE)
        _textY = std::max(std::min(_textY, _frame.height - caret.y - caret.height), textAreaTop() - caret.y);
    else
        _textX = std::clamp(_textX, _frame.inset - caret.x, _frame.inset + textAreaWidth() - caret.x);
}

bool TextField::isCaretLit() const {
    return _windowFocused && !hasSelection() && _blinkPhase < BLINK_SECONDS / 2;
}

void TextField::advance(float seconds) {
    const bool wasLit = isCaretLit();
    _blinkPhase = std::fmod(_blinkPhase + seconds, BLINK_SECONDS);
    _secondsSinceClick += seconds;
    if (isCaretLit() != wasLit)
        _needsDisplay = true;
}

TextBitmap TextField::draw() {
    _needsDisplay = false;
    if (_frame.width < 1 || _frame.height < 1)
        return {};
    const TextLayout& text = layout();
    // A font size of 40 gives 2 pixels, and 12 gives 1 rather than 0.
    const int caretWidth = std::max(_style.size / FONT_SIZE_PER_CARET_WIDTH, 1);
    return paintBitmap(_frame.width, _frame.height, [&](cairo_t* target) {
        const auto fill = [&](const TextLayout::Box& box) {
            cairo_rectangle(target, _textX + box.x, _textY + box.y, box.width, box.height);
            cairo_fill(target);
        };
        // Wider than the text area by the caret, which may stand exactly at its right edge.
        cairo_rectangle(target, _frame.inset, textAreaTop(), textAreaWidth() + caretWidth, textAreaHeight());
        cairo_clip(target);

        if (hasSelection()) {
            cairo_set_source_rgba(target, SELECTION_COLOUR.red, SELECTION_COLOUR.green, SELECTION_COLOUR.blue,
                                  SELECTION_COLOUR.alpha);
            for (const TextLayout::Box& box : text.boxesBetween(selectionStart(), selectionEnd()))
                fill(box);
        }
        text.draw(target, {_textX, _textY});
        if (isCaretLit()) {
            const TextLayout::Box caret = text.caretAt(_caret);
            fill({caret.x, caret.y, caretWidth, caret.height});
        }
    });
}

} // namespace platform
