/*
 * Types, clicks and drags in a text field without showing a window, and checks its text, its
 * reports and its pixels. The fixture is the field's delegate and logs each report in heard. Keys
 * go through the window's first responder, as in a program, while characters and mouse events go
 * straight to the field. The position of the caret cannot be asked for, so the tests type a bar
 * and look where it lands, or compare two drawings.
 */
#include "platform/appkit/TextField.h"

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>

#include <functional>
#include <utility>

using namespace platform;

namespace {

using Kind = TextField::Kind;

constexpr int SHIFT = GLFW_MOD_SHIFT;
constexpr int CONTROL = GLFW_MOD_CONTROL;

struct Key {
    int key;
    int modifiers = 0;
};
constexpr Key LEFT{GLFW_KEY_LEFT}, RIGHT{GLFW_KEY_RIGHT}, UP{GLFW_KEY_UP}, DOWN{GLFW_KEY_DOWN};
constexpr Key HOME{GLFW_KEY_HOME}, END{GLFW_KEY_END}, BACKSPACE{GLFW_KEY_BACKSPACE}, DELETE{GLFW_KEY_DELETE};
constexpr Key COPY{GLFW_KEY_C, CONTROL}, CUT{GLFW_KEY_X, CONTROL}, PASTE{GLFW_KEY_V, CONTROL};

// Lets a case read like a key chord, as in SHIFT + LEFT. The modifiers replace those of the key,
// so two of them have to be joined first, as in (CONTROL | SHIFT) + LEFT.
constexpr Key operator+(int modifiers, Key key) {
    return {key.key, modifiers};
}

/// A field of 200 by 60 pixels at (100, 50), two to a point. Where the caret or the selection is shows when a
/// bar is typed.
class TextFieldTest : public testing::Test, public TextFieldDelegate {
protected:
    TextFieldTest() {
        EXPECT_TRUE(glfwInit()) << "the clipboard needs a display";
        field->setFrame({100, 50, 200, 60, 5, 2});
        TextStyle style = field->getStyle();
        style.size = 20;
        field->setStyle(style);
    }

    void open(const std::string& text, Kind kind = Kind::SINGLE_LINE) {
        // Closes the field first, so that a test can open it repeatedly with another kind and
        // text. The reports of closing and opening are cleared at the end, which leaves heard to
        // what the test does itself.
        field->close();
        field->setKind(kind);
        field->setText(text);
        field->open(window.get());
        heard.clear();
    }
    void press(const std::vector<Key>& keys) {
        for (const Key& key : keys)
            for (const int action : {GLFW_PRESS, GLFW_RELEASE})
                if (Responder* responder = window->getFirstResponder())
                    responder->keyChanged(key.key, action, key.modifiers);
    }
    /// So many pixels from the field's left edge.
    bool mouse(int action, float x, int modifiers = 0) {
        // The field expects points, of which there is one for two pixels. The height of 40 points
        // is pixel 80, inside the field's 50 to 110.
        return field->mouseButtonChanged(GLFW_MOUSE_BUTTON_LEFT, action, modifiers, (100 + x) / 2, 40);
    }
    void click(float x, int modifiers = 0) {
        mouse(GLFW_PRESS, x, modifiers);
        mouse(GLFW_RELEASE, x, modifiers);
    }
    std::string typeBar() {
        // The bar replaces a selection or goes in at the caret: with "bc" selected in "abcd" the
        // result is "a|d".
        field->characterTyped('|');
        return field->getText();
    }
    /// Where the caret is drawn: the column that changes when it blinks. -1 when there is none.
    int caretColumn() {
        const TextBitmap lit = field->draw();
        // Lets enough time pass for the caret to change between shown and hidden. Apart from it,
        // the two drawings are the same.
        field->advance(0.6f);
        EXPECT_TRUE(field->needsDisplay());
        const auto differing = std::ranges::mismatch(lit.pixels, field->draw().pixels).in1;
        // The index counts bytes, four to a pixel. In a bitmap 200 wide, byte 8040 is pixel 2010,
        // which lies in column 10.
        return differing == lit.pixels.end()
                   ? -1
                   : static_cast<int>(differing - lit.pixels.begin()) / 4 % lit.width;
    }

    void textFieldDidBeginEditing() override { heard += "began "; }
    void textFieldDidChange() override { heard += "changed "; }
    void textFieldDidEndEditing(Ending ending) override {
        heard += "ended " + std::to_string(static_cast<int>(ending)) + " ";
    }

    // Stands before the window and the field, and so is destroyed after them. A report sent while
    // they go still finds its log.
    std::string heard;
    std::unique_ptr<Window> window = std::make_unique<Window>(nullptr);
    std::unique_ptr<TextField> field = std::make_unique<TextField>(*this);
};

TEST_F(TextFieldTest, MovesSelectsAndErasesByWholeCharactersAndWords) {
    // Opening selects the whole text, so a bar typed at once replaces it. The first LEFT or RIGHT
    // just drops the selection at its start or end: LEFT, LEFT, RIGHT in "abc" goes to 0, stays at
    // 0 and ends at 1. An accent is erased together with its letter. A password counts as one
    // word, so that moving by words does not tell where its words end.
    const struct {
        const char* text;
        std::vector<Key> keys;
        const char* expected;
        Kind kind = Kind::SINGLE_LINE;
    } cases[] = {
        {"all", {}, "|"},
        {"abc", {LEFT, LEFT, RIGHT}, "a|bc"},
        {"abc", {RIGHT, RIGHT, LEFT}, "ab|c"},
        {"日本語", {END, LEFT, BACKSPACE}, "日|語"},
        {"ae\u0301😀", {HOME, RIGHT, DELETE}, "a|😀"},
        {"ab", {HOME, BACKSPACE, END, DELETE}, "ab|"},
        {"abcd", {HOME, RIGHT, SHIFT + RIGHT, SHIFT + RIGHT}, "a|d"},
        {"abcd", {END, LEFT, SHIFT + HOME, DELETE}, "|d"},
        {"one two three", {END, CONTROL + LEFT, (CONTROL | SHIFT) + LEFT}, "one |three"},
        {"one two three", {HOME, CONTROL + RIGHT, CONTROL + DELETE}, "one| three"},
        {"one two", {END, CONTROL + BACKSPACE}, "one |"},
        {"abc", {HOME, {GLFW_KEY_A, CONTROL}}, "|"},
        {"one two", {END, CONTROL + LEFT}, "|one two", Kind::PASSWORD},
        {"日本", {END, BACKSPACE}, "日|", Kind::PASSWORD},
        {"ab", {HOME, RIGHT, {GLFW_KEY_ENTER}}, "a\n|b", Kind::MULTI_LINE},
        {"11\n22\n33", {RIGHT, LEFT, UP}, "11\n2|2\n33", Kind::MULTI_LINE},
        {"11\n22\n33", {LEFT, DOWN, END}, "11\n22|\n33", Kind::MULTI_LINE},
        {"11\n22\n33", {RIGHT, HOME}, "11\n22\n|33", Kind::MULTI_LINE},
        {"11\n22\n33", {RIGHT, CONTROL + HOME, UP}, "|11\n22\n33", Kind::MULTI_LINE},
    };
    for (const auto& [text, keys, expected, kind] : cases) {
        open(text, kind);
        press(keys);
        EXPECT_EQ(typeBar(), expected) << text;
    }
}

TEST_F(TextFieldTest, UsesTheClipboard) {
    open("日本語");
    // Cuts the last character and pastes it in front. The caret then stands behind it, so SHIFT +
    // END selects the other two for the copy.
    press({END, SHIFT + LEFT, CUT, HOME, PASTE, SHIFT + END, COPY});
    EXPECT_EQ(field->getText(), "語日本");
    EXPECT_EQ(window->getClipboardText(), "日本");

    open("secret", Kind::PASSWORD);
    // Neither key may let a password out or change it, so the clipboard still holds the text
    // copied above.
    press({COPY, CUT});
    EXPECT_EQ(window->getClipboardText(), "日本");
    EXPECT_EQ(field->getText(), "secret");

    // Holds a line break of two characters and a byte that is not UTF-8. A single line drops the
    // break and several lines keep it as it is, while the stray byte becomes U+FFFD in both.
    window->setClipboardText("a\r\nb\xFF");
    for (const auto& [kind, expected] :
         {std::pair{Kind::SINGLE_LINE, "ab\uFFFD"}, {Kind::MULTI_LINE, "a\r\nb\uFFFD"}}) {
        open("", kind);
        press({PASTE});
        EXPECT_EQ(field->getText(), expected);
    }
}

TEST_F(TextFieldTest, RefusesWhatWouldPassTheLimit) {
    // The limit counts UTF-16 units, not bytes: the two characters below take 2 of the 3. Pasting
    // "ab" would make 4 and is refused as a whole instead of being cut, and so is the emoji. The
    // bar makes 3 and fits.
    field->setMaxLength(3);
    open("日本");
    window->setClipboardText("ab");
    press({END, PASTE});
    field->characterTyped(U'😀'); // two units
    EXPECT_EQ(heard, "");
    EXPECT_EQ(typeBar(), "日本|");

    // setText takes a text above the limit. Erasing brings it from 8 to 7, which is still too long
    // for the bar to be added.
    open("too long");
    press({END, BACKSPACE});
    EXPECT_EQ(typeBar(), "too lon") << "a text above the limit can only get shorter";
}

TEST_F(TextFieldTest, SelectsWithTheMouse) {
    // Two quick clicks select the word under them, but with a second between them they count as
    // single clicks. A drag goes on outside the field, and its release there still ends it. Moving
    // without a button held selects nothing.
    const struct {
        std::function<void()> gesture;
        const char* expected;
    } cases[] = {
        {[&] { click(1); }, "|one two"},
        {[&] { click(190); }, "one two|"},
        {[&] { click(15), click(15); }, "| two"},
        {[&] { click(190), click(190); }, "one |"},
        {[&] { click(1), field->advance(1), click(1); }, "|one two"},
        {[&] {
             // The caret stands at 6 and the click lands at 0, so the first six characters are
             // selected and the bar leaves just the "o".
             press({END, LEFT}), click(1, SHIFT);
         },
         "|o"},
        {[&] { mouse(GLFW_PRESS, 190), field->mouseMoved(0, 0), mouse(GLFW_RELEASE, -100); }, "|"},
        {[&] { click(190), field->mouseMoved(0, 0); }, "one two|"},
    };
    for (const auto& [gesture, expected] : cases) {
        open("one two");
        gesture();
        EXPECT_EQ(typeBar(), expected);
    }
}

TEST_F(TextFieldTest, ReportsEachEndOnce) {
    // Reports to the same delegate, so the last case also shows the order: the old field ends
    // before the new one begins.
    TextField other(*this);
    const struct {
        std::function<void()> end;
        const char* expected;
    } cases[] = {
        {[&] { press({{GLFW_KEY_ENTER}}); }, "ended 3 "},
        {[&] { press({{GLFW_KEY_KP_ENTER}}); }, "ended 3 "},
        {[&] { press({{GLFW_KEY_TAB}}); }, "ended 1 "},
        {[&] {
             press({{GLFW_KEY_TAB, SHIFT}});
         },
         "ended 2 "},
        {[&] { EXPECT_FALSE(mouse(GLFW_PRESS, 210)) << "the click goes on to the scene"; }, "ended 0 "},
        {[&] { other.open(window.get()); }, "ended 0 began "},
    };
    for (const auto& [end, expected] : cases) {
        open("text");
        // Neither a text set by the program nor the loss of the window's focus is reported, so
        // nothing may stand before the expected ending.
        field->setText("no change to report");
        field->windowFocusChanged(false);
        end();
        EXPECT_NE(window->getFirstResponder(), field.get());
        // The field is closed already, so closing it again must not add a second ending.
        field->close();
        EXPECT_EQ(heard, expected);
    }
}

TEST_F(TextFieldTest, MayOutliveItsWindowOrGoBeforeIt) {
    open("text");
    // A field that is destroyed leaves the window without a responder and reports no ending.
    field.reset();
    EXPECT_EQ(window->getFirstResponder(), nullptr);
    EXPECT_EQ(heard, "");

    field = std::make_unique<TextField>(*this);
    open("text");
    // Here the window goes first, which ends the editing like any other loss of the field's place,
    // with ending 0.
    window.reset();
    EXPECT_EQ(heard, "ended 0 ");
}

TEST_F(TextFieldTest, KeepsTheBlinkingCaretInView) {
    // A hundred wide letters are far longer than the field, so END has to scroll. The caret then
    // stands 5 pixels from the right edge, at 200 - 5 = 195, and HOME brings it back to 5 from the
    // left.
    open(std::string(100, 'm'));
    press({END});
    EXPECT_NEAR(caretColumn(), 195, 1);
    press({HOME});
    EXPECT_NEAR(caretColumn(), 5, 1);

    // The 21 lines do not fit into 60 pixels. Had the view not followed the caret down, no pixel
    // would blink and the column would be -1.
    open(std::string(20, '\n'), Kind::MULTI_LINE);
    press({RIGHT});
    EXPECT_NEAR(caretColumn(), 5, 1);
}

TEST_F(TextFieldTest, DrawsNothingOfAPassword) {
    open("iii", Kind::PASSWORD);
    const TextBitmap first = field->draw();
    // Three characters again, but with other widths and another number of bytes. Equal drawings
    // show that nothing but their count can be seen.
    open("W日W", Kind::PASSWORD);
    EXPECT_EQ(field->draw().pixels, first.pixels);
}

} // namespace
