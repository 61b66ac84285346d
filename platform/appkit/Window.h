#pragma once

struct GLFWwindow;

namespace platform {

/// A view laid over the window, such as a text field, that wants the user's input before the program gets it.
/// Every call answers whether the view used it up. Keys, buttons, actions and modifiers are GLFW's numbers.
class Responder {
public:
    virtual ~Responder() = default;

    virtual bool characterTyped(char32_t character) = 0;
    virtual bool keyChanged(int key, int action, int modifiers) = 0;
    /// The position is in the window's points, from its top left.
    virtual bool mouseButtonChanged(int button, int action, float x, float y) = 0;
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

    /// The one view that gets the input first, or null. It takes itself away before it is destroyed.
    void makeFirstResponder(Responder* responder) { _firstResponder = responder; }
    Responder* getFirstResponder() const { return _firstResponder; }

private:
    GLFWwindow* _handle;
    Responder* _firstResponder = nullptr;
};

} // namespace platform
