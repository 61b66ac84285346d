/*
 * Holds the text, the selection and the open or closed state of the field. Edits go through
 * replace(), which checks the limit, drops the layout, moves the caret and tells the delegate
 * last. Anchor and caret count characters, while std::string counts bytes, so toIndex() stands
 * between them. As the delegate may destroy the field, no member is touched after a call that
 * reports to it.
 */
#include "platform/appkit/TextField.h"

#include "platform/appkit/TextLayout.h"

#include <utility>

namespace platform {

namespace {

int countCharacters(const std::string& text) {
    return static_cast<int>(g_utf8_strlen(text.c_str(), -1));
}

// The letter a followed by U+1F600 is 2 characters with 1 such lead byte, so 3 units.
int countUTF16Units(const std::string& text) {
    constexpr unsigned char FIRST_LEAD_OF_FOUR_BYTES = 0xF0; // such a character takes two units
    const auto pairs =
        std::ranges::count_if(text, [](unsigned char byte) { return byte >= FIRST_LEAD_OF_FOUR_BYTES; });
    return countCharacters(text) + static_cast<int>(pairs);
}

} // namespace

TextField::TextField(TextFieldDelegate& delegate) : _delegate(delegate) {
    _style.font = SYSTEM_FONT;
    _style.horizontal = TextStyle::Horizontal::LEFT;
}

TextField::~TextField() {
    // Closed first, so that a resignation set off by leaving the window finds nothing to end and
    // the delegate isn't called.
    _open = false;
    leaveWindow();
}

void TextField::setKind(Kind kind) {
    _kind = kind;
    invalidateLayout();
}

void TextField::setFrame(const Frame& frame) {
    if (std::exchange(_frame, frame) != frame)
        invalidateLayout();
}

void TextField::setStyle(const TextStyle& style) {
    if (std::exchange(_style, style) != style)
        invalidateLayout();
}

void TextField::setText(const std::string& text) {
    if (text == _text)
        return;
    _text = makeValidUTF8(text);
    _anchor = _caret = countCharacters(_text);
    invalidateLayout();
    if (_open)
        scrollToCaret();
}

void TextField::open(Window* window) {
    // A long text goes on showing its beginning, though the caret is at its end.
    _textX = _frame.inset;
    _textY = textAreaTop();
    invalidateLayout();
    select(0, countCharacters(_text));
    // A field that is open already is only scrolled back and selected anew; the delegate hears of
    // no second beginning.
    if (std::exchange(_open, true))
        return;
    _windowFocused = true;
    _window = window;
    if (window)
        window->makeFirstResponder(this);
    // The delegate of the field that had the input may have closed this one meanwhile.
    if (_open)
        _delegate.textFieldDidBeginEditing();
}

void TextField::endEditing(TextFieldDelegate::Ending ending) {
    // Cleared before leaveWindow(), since didResignFirstResponder() leads back here and must not
    // report the end twice.
    if (!std::exchange(_open, false))
        return;
    _selectingByMouse = false;
    _clickedOffset.reset();
    leaveWindow();
    _delegate.textFieldDidEndEditing(ending);
}

void TextField::leaveWindow() {
    Window* window = std::exchange(_window, nullptr);
    if (window && window->getFirstResponder() == this)
        window->makeFirstResponder(nullptr);
}

std::size_t TextField::toIndex(int offset) const {
    return static_cast<std::size_t>(g_utf8_offset_to_pointer(_text.c_str(), offset) - _text.c_str());
}

void TextField::select(int anchor, int caret) {
    _anchor = anchor;
    _caret = caret;
    _blinkPhase = 0;
    _needsDisplay = true;
}

void TextField::moveCaret(int offset, bool extend) {
    select(extend ? _anchor : offset, offset);
    scrollToCaret();
}

void TextField::replace(int start, int end, const std::string& text) {
    if (start == end && text.empty())
        return;
    std::string changed = _text.substr(0, toIndex(start)) + text + _text.substr(toIndex(end));
    // A text that the program has set can be above the limit, and must not be stuck there.
    const int length = countUTF16Units(changed);
    // Such a change is dropped whole, not cut to fit. With a limit of 5 and a text of 8 units,
    // deleting one passes, as 7 is less than 8, but swapping one letter for another does not.
    if (_maxLength >= 0 && length > _maxLength && length >= countUTF16Units(_text))
        return;
    _text = std::move(changed);
    invalidateLayout();
    moveCaret(start + countCharacters(text), false);
    _delegate.textFieldDidChange();
}

} // namespace platform
