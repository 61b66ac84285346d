/*
 * Destroys a view's window over a second connection to the X server and expects the process to
 * exit with a failure, although the view does nothing but poll events.
 */
#include "engine/window/GLViewImpl.h"

#include <gtest/gtest.h>

#include <GLFW/glfw3.h>
#include <X11/Xlib.h>

extern "C" Window glfwGetX11Window(GLFWwindow* window);

namespace {

void pollForASecond(engine::GLViewImpl* view) {
    for (int i = 0; i < 100; ++i) {
        view->pollEvents();
        glfwWaitEventsTimeout(0.01);
    }
}

void destroyTheWindowFromOutside() {
    auto* view = engine::GLViewImpl::createWithRect("Test", {0, 0, 400, 300}, true);
    pollForASecond(view); // until the window manager has nothing more to tell
    Display* anotherProgram = XOpenDisplay(nullptr);
    XDestroyWindow(anotherProgram, glfwGetX11Window(view->getWindow()));
    XCloseDisplay(anotherProgram);
    pollForASecond(view);
}

TEST(LostWindowDeathTest, EndsTheProgramThoughNothingIsDrawn) {
    // The statement runs in a child process, so its exit does not end the other tests.
    EXPECT_EXIT(destroyTheWindowFromOutside(), testing::ExitedWithCode(EXIT_FAILURE), "display refused");
}

} // namespace
