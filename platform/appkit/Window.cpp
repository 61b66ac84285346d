#include "platform/appkit/Window.h"

#include <GLFW/glfw3.h>

namespace platform {

Window::~Window() {
    glfwDestroyWindow(_handle);
}

} // namespace platform
