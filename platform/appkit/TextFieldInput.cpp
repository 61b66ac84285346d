/*
 * Turns keys, typed characters and the mouse into changes of the selection and the text. Changes
 * of the text end in replace(), those of the selection in moveCaret() or select(), and places on
 * the screen become character offsets through the layout. The handlers return whether the field
 * took the event; a press outside closes the field and is not taken. A handler may leave the field
 * closed or even destroyed, so none uses a member after it has told the delegate.
 */
#include "platform/appkit/TextField.h"
#include "platform/appkit/TextLayout.h"

#include <utility>

#include <GLFW/glfw3.h>

namespace platform {

namespace {

using Ending = TextFieldDelegate::Ending;
using Stop = TextLayout::Stop;

constexpr float DOUBLE_CLICK_SECONDS = 0.45f;

/// Keys are numbered by their place on an American keyboard, but shortcuts go by the letter written on them.
/// On a keyboard of another script, the place counts. 0 for a key that is no letter.
char letterOf(int key) {
    // For an unknown key GLFW would go by the scancode, and none is at hand here.
    const char* name = key == GLFW_KEY_UNKNOWN ? nullptr : glfwGetKeyName(key, 0);
    if (name && g_ascii_isalpha(name[0]))
        return g_ascii_toupper(name[0]);
    // GLFW numbers the letter keys like the ASCII capitals, so the key is itself the letter.
    return key >= GLFW_KEY_A && key <= GLFW_KEY_Z ? static_cast<char>(key) : '\0';
}

std::string withoutLineBreaks(std::string text) {
    // The search goes on from the gap, because the next break may have moved there: in "a\n\nb"
    // both are found at 1.
    for (const std::string_view lineBreak : {"\n", "\r", "\v", "\f", "\u0085", "\u2028", "\u2029"})
        for (auto at = text.find(lineBreak); at != std::string::npos; at = text.find(lineBreak, at))
            text.erase(at, lineBreak.size());
    return text;
}

} // namespace

// Keys

bool TextField::characterTyped(char32_t character) {
    if (g_unichar_validate(character) && !g_unichar_iscntrl(character)) {
        char bytes[6];
        // g_unichar_to_utf8 writes up to 6 bytes without a closing zero, so the string takes its
        // length from the result.
        replaceSelection(std::string(bytes, static_cast<std::size_t>(g_unichar_to_utf8(character, bytes))));
    }
    return true;
}

bool TextField::keyChanged(int key, int action, int modifiers) {
    // Repeats count as presses, so a key that is held goes on erasing or moving.
    if (action != GLFW_RELEASE)
        keyPressed(key, modifiers);
    return true;
}

// The first case that matches wins, so shortcuts get only what neither edits nor moves. A plain
// letter does nothing here; it arrives through characterTyped().
void TextField::keyPressed(int key, int modifiers) {
    const bool shift = modifiers & GLFW_MOD_SHIFT;
    const bool control = modifiers & GLFW_MOD_CONTROL;
    const bool isReturn = key == GLFW_KEY_ENTER || key == GLFW_KEY_KP_ENTER;
    if (isReturn && _kind == Kind::MULTI_LINE)
        replaceSelection("\n");
    else if (isReturn)
        endEditing(Ending::RETURN);
    else if (key == GLFW_KEY_TAB)
        endEditing(shift ? Ending::BACK_TAB : Ending::TAB);
    else if (key == GLFW_KEY_BACKSPACE || key == GLFW_KEY_DELETE)
        erase(key == GLFW_KEY_BACKSPACE, control);
    else if (const std::optional<int> destination = destinationOf(key, control, shift))
        moveCaret(*destination, shift);
    else if (control)
        runShortcut(letterOf(key));
}

std::optional<int> TextField::destinationOf(int key, bool byWords, bool extend) {
    const TextLayout& text = layout();
    // Without shift, an arrow first gives up the selection: with 2 to 5 selected, left goes to 2
    // and right to 5, wherever the caret is. Moving by words starts from the caret instead.
    const bool leavesSelection = hasSelection() && !extend;
    const bool withinLine = _kind == Kind::MULTI_LINE && !byWords;
    // Aims at the middle of the caret's line. An x outside the text, such as -1 or width + 1,
    // makes Pango settle on the nearer end of that line.
    const auto inThisLine = [&](int x) {
        const TextLayout::Box caret = text.caretAt(_caret);
        return text.offsetAt({x, caret.y + caret.height / 2});
    };
    switch (key) {
    case GLFW_KEY_LEFT:
        if (byWords)
            return text.nextStop(_caret, TextLayout::BACK, Stop::WORD_START);
        return leavesSelection ? selectionStart() : text.gapBeside(_caret, TextLayout::BACK);
    case GLFW_KEY_RIGHT:
        if (byWords)
            return text.nextStop(_caret, TextLayout::FORWARD, Stop::WORD_END);
        return leavesSelection ? selectionEnd() : text.gapBeside(_caret, TextLayout::FORWARD);
    case GLFW_KEY_UP:
        return offsetInNeighbouringLine(TextLayout::BACK);
    case GLFW_KEY_DOWN:
        return offsetInNeighbouringLine(TextLayout::FORWARD);
    case GLFW_KEY_HOME:
        return withinLine ? inThisLine(-1) : 0;
    case GLFW_KEY_END:
        return withinLine ? inThisLine(text.width() + 1) : text.length();
    default:
        return std::nullopt;
    }
}

int TextField::offsetInNeighbouringLine(int way) {
    const TextLayout& text = layout();
    const TextLayout::Box caret = text.caretAt(_caret);
    // For a caret at 40 that is 20 high, the middle is 50, so up aims at 30 and down at 70. Above
    // the first line the caret goes to the start of the text, below the last to its end.
    const int y = caret.y + caret.height / 2 + way * caret.height;
    return y < 0 ? 0 : y >= text.height() ? text.length() : text.offsetAt({caret.x, y});
}

// At either end of the text nextStop() returns the caret itself, and replace() ignores the empty
// range without a report.
void TextField::erase(bool backwards, bool byWords) {
    if (hasSelection())
        replaceSelection("");
    else if (backwards)
        replace(layout().nextStop(_caret, TextLayout::BACK, byWords ? Stop::WORD_START : Stop::CHARACTER),
                _caret, "");
    else
        replace(_caret,
                layout().nextStop(_caret, TextLayout::FORWARD, byWords ? Stop::WORD_END : Stop::CHARACTER),
                "");
}

// Cutting erases only after a copy that succeeded, so a password, which can't be copied, is not
// lost to it.
void TextField::runShortcut(char letter) {
    if (letter == 'A')
        select(0, layout().length());
    else if (letter == 'C')
        copySelection();
    else if (letter == 'X' && copySelection())
        replaceSelection("");
    else if (letter == 'V')
        paste();
}

bool TextField::copySelection() {
    if (!_window || !hasSelection() || _kind == Kind::PASSWORD)
        return false;
    const std::size_t start = toIndex(selectionStart());
    _window->setClipboardText(_text.substr(start, toIndex(selectionEnd()) - start));
    return true;
}

void TextField::paste() {
    std::string text = _window ? makeValidUTF8(_window->getClipboardText()) : "";
    if (_kind != Kind::MULTI_LINE)
        text = withoutLineBreaks(std::move(text));
    // Replacing with nothing would erase the selection, so an empty clipboard must not get that
    // far.
    if (!text.empty())
        replaceSelection(text);
}

// The mouse

bool TextField::mouseButtonChanged(int button, int action, int modifiers, float x, float y) {
    const bool left = button == GLFW_MOUSE_BUTTON_LEFT;
    // A release ends the dragging wherever the pointer is, and is taken even outside the field if
    // the dragging began in it.
    if (action == GLFW_RELEASE)
        return (left && std::exchange(_selectingByMouse, false)) || contains(x, y);
    if (!contains(x, y)) {
        close();
        return false;
    }
    // When this is true the delegate has closed the field and may have destroyed it, so the only
    // thing left is to return.
    if (left && _delegate.textFieldIsCovered(x, y))
        return false;
    if (left)
        click(offsetAt(x, y), modifiers & GLFW_MOD_SHIFT);
    return true;
}

void TextField::click(int offset, bool extend) {
    const bool isDouble = !extend && _clickedOffset == offset && _secondsSinceClick < DOUBLE_CLICK_SECONDS;
    _clickedOffset = offset;
    _secondsSinceClick = 0;
    _selectingByMouse = !isDouble; // a hand that trembles must not undo the selection of a word
    if (isDouble) {
        // Forward to the next edge, then back from there to the one before. In "one two" a double
        // click at 5 finds 7 and then 4, which selects "two".
        const int end = layout().nextStop(offset, TextLayout::FORWARD, Stop::WORD_EDGE);
        select(layout().nextStop(end, TextLayout::BACK, Stop::WORD_EDGE), end);
    } else {
        moveCaret(offset, extend);
    }
}

bool TextField::mouseMoved(float x, float y) {
    // Extending keeps the anchor where the button went down, and moveCaret() scrolls when the
    // pointer leaves the text area.
    if (_selectingByMouse)
        moveCaret(offsetAt(x, y), true);
    return _selectingByMouse;
}

void TextField::windowFocusChanged(bool focused) {
    // The editing goes on: the user may only be fetching something to paste.
    _windowFocused = focused;
    // The release of the button may go to another window, and the selection would then follow the
    // pointer for good.
    _selectingByMouse = false;
    _needsDisplay = true;
}

bool TextField::contains(float x, float y) const {
    // The mouse comes in points, the frame is in pixels: at 2 pixels per point, x = 30 is pixel
    // 60, which is column 10 of a frame that starts at 50.
    const float column = x * _frame.pixelsPerPoint - static_cast<float>(_frame.x);
    const float row = y * _frame.pixelsPerPoint - static_cast<float>(_frame.y);
    return column >= 0 && column <= static_cast<float>(_frame.width) && row >= 0 &&
           row <= static_cast<float>(_frame.height);
}

int TextField::offsetAt(float x, float y) {
    const TextLayout& text = layout();
    return text.offsetAt({static_cast<int>(x * _frame.pixelsPerPoint) - _frame.x - _textX,
                          static_cast<int>(y * _frame.pixelsPerPoint) - _frame.y - _textY});
}

} // namespace platform
