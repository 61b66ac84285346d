#include "platform/appkit/Window.h"

#include <utility>

#include <GLFW/glfw3.h>

namespace platform {

Window::~Window() {
    makeFirstResponder(nullptr);
    glfwDestroyWindow(_handle);
}

void Window::makeFirstResponder(Responder* responder) {
    Responder* former = std::exchange(_firstResponder, responder);
    if (former && former != responder)
        former->didResignFirstResponder();
}

std::string Window::getClipboardText() const {
    const char* text = glfwGetClipboardString(_handle);
    return text ? text : "";
}

void Window::setClipboardText(const std::string& text) {
    glfwSetClipboardString(_handle, text.c_str());
}

} // namespace platform
