#include "platform/metal/Display.h"

#include <GLFW/glfw3.h>
#include <X11/Xlib.h>

#include <cstdio>
#include <cstdlib>
#include <unistd.h>

namespace metal {

namespace {

[[noreturn]] void endQuickly() {
    constexpr unsigned PATIENCE = 10; // seconds
    alarm(PATIENCE); // ends the process should a handler want a lock that the broken call holds
    std::quick_exit(EXIT_FAILURE);
}

// Xlib calls these on any thread, from the middle of a call that may hold the locks of GLX. Its own handlers
// run those of exit(), which wait for threads that wait for these locks.

[[noreturn]] int endWithoutDisplay(Display*) {
    std::fputs("The connection to the display is lost.\n", stderr);
    endQuickly();
}

/// Such as when another program has destroyed the window.
int endAfterRefusal(Display*, XErrorEvent* error) {
    if (error->error_code == BadImplementation) // Xlib goes on after this one too
        return 0;
    std::fprintf(stderr, "The display refused request %d.%d with error %d.\n", error->request_code,
                 error->minor_code, error->error_code);
    endQuickly();
}

} // namespace

bool connectToDisplay() {
    XSetIOErrorHandler(endWithoutDisplay);
    XSetErrorHandler(endAfterRefusal);
    return glfwInit();
}

} // namespace metal
