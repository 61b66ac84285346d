#pragma once

#include <set>
#include <string>

struct GLFWwindow;

namespace platform {

/// A view laid over the window, such as a text field, that wants the user's input before the program gets it.
/// An answer tells whether the view used it up. Keys, buttons, actions and modifiers are GLFW's numbers.
class Responder {
public:
    virtual ~Responder() = default;

    virtual bool characterTyped(char32_t character) = 0;
    virtual bool keyChanged(int key, int action, int modifiers) = 0;
    /// The position is in the window's points, from its top left.
    virtual bool mouseButtonChanged(int button, int action, int modifiers, float x, float y) = 0;
    virtual bool mouseMoved(float /*x*/, float /*y*/) { return false; }
    /// The user turned to another window, or came back.
    virtual void windowFocusChanged(bool /*focused*/) {}
    /// Another view took its place, or the window is about to close.
    virtual void didResignFirstResponder() {}
};

/// The program's window as the views laid over it know it.
class Window {
public:
    /// Takes over the window and closes it in the end.
    explicit Window(GLFWwindow* handle) : _handle(handle) {}
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    GLFWwindow* getHandle() const { return _handle; }

    /// Of a window that GLFW reports as iconified. Many window managers say that of one on another desktop
    /// too.
    bool isMinimised() const;

    /// The one view that gets the input first, or null. It takes itself away before it is destroyed.
    void makeFirstResponder(Responder* responder);
    Responder* getFirstResponder() const { return _firstResponder; }
    /// Offers the view a key. The answer for the release is that for the press, wherever the view has gone.
    bool keyChanged(int key, int action, int modifiers);

    /// The text that programs hand to each other. Empty when there is none; nothing says that it is
    /// well-formed.
    std::string getClipboardText() const;
    void setClipboardText(const std::string& text);

private:
    GLFWwindow* _handle;
    Responder* _firstResponder = nullptr;
    std::set<int> _usedKeys; // that are down
};

} // namespace platform
