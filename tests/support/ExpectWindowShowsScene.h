#pragma once

#include "tests/support/WindowedDirector.h"

#include <epoxy/gl.h>

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>

namespace engine {

/// Draws the scene in full, whether or not it has changed, and compares what the window then shows.
inline void expectWindowShowsScene() {
    GLFWwindow* window = static_cast<GLViewImpl*>(Director::getInstance()->getOpenGLView())->getWindow();
    WindowPicture scene;
    WindowPicture shown;
    do {
        scene = shown = WindowedDirector::photograph(0);
        // The software renderer of the virtual display copies the back buffer to the screen and keeps it.
        GLFWwindow* context = glfwGetCurrentContext();
        glfwMakeContextCurrent(window);
        glReadPixels(0, 0, shown.width, shown.height, GL_RGBA, GL_UNSIGNED_BYTE, shown.pixels.data());
        glfwSwapBuffers(window); // else the driver would not ask for the window's size again
        glfwMakeContextCurrent(context);
        glfwGetFramebufferSize(window, &shown.width, &shown.height);
    } while (shown.width != scene.width || shown.height != scene.height); // it was just being resized

    int differences = 0;
    for (int y = 0; y < scene.height; ++y)
        for (int x = 0; x < scene.width; ++x)
            differences += scene.pixel(x, y) != shown.pixel(x, scene.height - 1 - y);
    EXPECT_EQ(differences, 0) << "pixels of the window are not those of the scene";
}

} // namespace engine
