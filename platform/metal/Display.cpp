#include "platform/metal/Display.h"

#include <GLFW/glfw3.h>
#include <X11/Xlib.h>

#include <cstdio>
#include <cstdlib>

namespace metal {

namespace {

// Xlib calls these on any thread, from the middle of a call that may hold the locks of GLX. Its own handlers
// run those of exit(), which wait for threads that wait for these locks.

[[noreturn]] int endWithoutDisplay(Display*) {
    std::fputs("The connection to the display is lost.\n", stderr);
    std::_Exit(EXIT_FAILURE);
}

/// Such as when another program has destroyed the window.
int endAfterRefusal(Display*, XErrorEvent* error) {
    if (error->error_code == BadImplementation) // Xlib goes on after this one too
        return 0;
    std::fprintf(stderr, "The display refused request %d.%d with error %d.\n", error->request_code,
                 error->minor_code, error->error_code);
    std::_Exit(EXIT_FAILURE);
}

} // namespace

bool connectToDisplay() {
    XSetIOErrorHandler(endWithoutDisplay);
    XSetErrorHandler(endAfterRefusal);
    return glfwInit();
}

} // namespace metal
