#pragma once

#include "platform/appkit/TextBitmap.h"
#include "platform/appkit/Window.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <string>

namespace platform {

class TextLayout;

/// Hears what the user does in a text field. It may destroy the field in any of these calls.
class TextFieldDelegate {
public:
    enum class Ending { OTHER, TAB, BACK_TAB, RETURN };

    virtual ~TextFieldDelegate() = default;

    virtual void textFieldDidBeginEditing() = 0;
    virtual void textFieldDidChange() = 0;
    virtual void textFieldDidEndEditing(Ending ending) = 0;
    /// Whether something that is drawn over the field takes a click at this point of the window. If so, the
    /// delegate closes the field.
    virtual bool textFieldIsCovered(float /*x*/, float /*y*/) { return false; }
};

/// A text that the user edits with keys, mouse and clipboard. While it is open it takes the window's input.
/// It draws itself into a bitmap, which its owner shows at the field's frame.
class TextField : public Responder {
public:
    enum class Kind { SINGLE_LINE, PASSWORD, MULTI_LINE };

    /// In the window's pixels, from its top left.
    struct Frame {
        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;
        int inset = 0; ///< left and right of the text, and above several lines
        float pixelsPerPoint = 1;

        bool operator==(const Frame&) const = default;
    };

    /// Stands for a character of a password.
    static constexpr const char* MASK = "\u25CF";

    explicit TextField(TextFieldDelegate& delegate);
    /// Reports nothing.
    ~TextField() override;
    TextField(const TextField&) = delete;
    TextField& operator=(const TextField&) = delete;

    Kind getKind() const { return _kind; }
    void setKind(Kind kind);
    const Frame& getFrame() const { return _frame; }
    void setFrame(const Frame& frame);
    /// Of the style, only font, size, colour and horizontal alignment count.
    const TextStyle& getStyle() const { return _style; }
    void setStyle(const TextStyle& style);
    /// The user can't lengthen the text beyond this many UTF-16 units. Negative for no limit.
    void setMaxLength(int maxLength) { _maxLength = maxLength; }

    /// Always well-formed UTF-8. Setting it is no change to report.
    const std::string& getText() const { return _text; }
    void setText(const std::string& text);

    /// Begins the editing with all the text selected. Without a window no input arrives.
    void open(Window* window);
    /// Ends the editing, if it goes on.
    void close() { endEditing(TextFieldDelegate::Ending::OTHER); }
    bool isOpen() const { return _open; }

    /// The field's only clock: it makes the caret blink and tells a double click from two clicks.
    void advance(float seconds);
    /// Whether it looks different from when it was last drawn.
    bool needsDisplay() const { return _needsDisplay; }
    /// As large as the frame, and clear behind the text.
    TextBitmap draw();

    bool characterTyped(char32_t character) override;
    bool keyChanged(int key, int action, int modifiers) override;
    bool mouseButtonChanged(int button, int action, int modifiers, float x, float y) override;
    bool mouseMoved(float x, float y) override;
    void windowFocusChanged(bool focused) override;
    void didResignFirstResponder() override { close(); }

private:
    void endEditing(TextFieldDelegate::Ending ending);
    void leaveWindow();

    // The text. Offsets count characters.
    int selectionStart() const { return std::min(_anchor, _caret); }
    int selectionEnd() const { return std::max(_anchor, _caret); }
    bool hasSelection() const { return _anchor != _caret; }
    std::size_t toIndex(int offset) const;
    void select(int anchor, int caret);
    void moveCaret(int offset, bool extend);
    void replace(int start, int end, const std::string& text);
    void replaceSelection(const std::string& text) { replace(selectionStart(), selectionEnd(), text); }

    // Input
    void keyPressed(int key, int modifiers);
    std::optional<int> destinationOf(int key, bool byWords, bool extend);
    int offsetInNeighbouringLine(int way);
    void erase(bool backwards, bool byWords);
    void runShortcut(char letter);
    bool copySelection();
    void paste();
    bool contains(float x, float y) const;
    int offsetAt(float x, float y);
    void click(int offset, bool extend);

    // The look
    const TextLayout& layout();
    void invalidateLayout();
    int textAreaWidth() const { return std::max(_frame.width - 2 * _frame.inset, 1); }
    int textAreaTop() const { return _kind == Kind::MULTI_LINE ? _frame.inset : 0; }
    int textAreaHeight() const { return _frame.height - textAreaTop(); }
    void scrollToCaret();
    bool isCaretLit() const;

    TextFieldDelegate& _delegate;
    Window* _window = nullptr; // while the field is its first responder
    bool _open = false;
    Kind _kind = Kind::MULTI_LINE;
    Frame _frame;
    TextStyle _style;
    int _maxLength = -1;

    std::string _text;
    int _anchor = 0; // the end of the selection that stays
    int _caret = 0;

    bool _selectingByMouse = false;
    std::optional<int> _clickedOffset; // while a second click there would be a double click
    float _secondsSinceClick = 0;

    std::unique_ptr<TextLayout> _layout; // made when it is needed
    int _textX = 0;                      // where the corner of the layout lies in the frame
    int _textY = 0;
    float _blinkPhase = 0; // seconds
    bool _windowFocused = true;
    bool _needsDisplay = true;
};

} // namespace platform
