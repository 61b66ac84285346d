/*
 * Presents a picture through a CAMetalLayer and reads the window's pixels back. The present helper
 * sends it through a command buffer, as a caller would, and is used again once the window is gone
 * to check that this does no harm. The second test needs no window: its layer only hands out
 * drawables.
 */
#include "platform/metal/CAMetalLayer.h"
#include "platform/metal/CommandBuffer.h"
#include "platform/metal/CommandQueue.h"
#include "platform/metal/Device.h"
#include "platform/metal/Texture.h"

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>

#include <array>

using namespace metal;

namespace {

void present(const std::shared_ptr<CAMetalLayer>& layer, const std::shared_ptr<Texture>& picture) {
    CommandQueue queue;
    const auto commandBuffer = queue.commandBuffer();
    commandBuffer->presentDrawable(layer, picture);
    commandBuffer->commit();
}

TEST(CAMetalLayerTest, ShowsThePictureUprightInItsWindow) {
    GLFWwindow* window = Device::systemDefault()->newWindow(64, 48, "", nullptr);
    ASSERT_NE(window, nullptr);
    const auto layer = std::make_shared<CAMetalLayer>(window);
    layer->setDrawableSize(64, 48);
    const std::shared_ptr<Texture> picture =
        Device::systemDefault()->newTexture({PixelFormat::BGRA8Unorm, 1, 2});
    // The bytes of BGRA8Unorm run blue, green, red, alpha, so the first pixel is blue and the
    // second red.
    const unsigned char blueAboveRed[] = {255, 0, 0, 255, 0, 0, 255, 255};
    picture->replaceRegion({0, 0, 1, 2}, 0, 0, blueAboveRed, 4);
    present(layer, picture);

    // The software renderer of the virtual display copies the back buffer to the screen and keeps it.
    GLFWwindow* device = glfwGetCurrentContext();
    glfwMakeContextCurrent(window);
    std::array<unsigned char, 4> top;
    std::array<unsigned char, 4> bottom;
    // OpenGL counts rows from the bottom: of 48 rows, 45 lies near the top and 2 near the bottom.
    glReadPixels(5, 45, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, top.data());
    glReadPixels(5, 2, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, bottom.data());
    glfwMakeContextCurrent(device);
    EXPECT_EQ(top, (std::array<unsigned char, 4>{0, 0, 255, 255}));
    EXPECT_EQ(bottom, (std::array<unsigned char, 4>{255, 0, 0, 255}));

    layer->close();
    glfwDestroyWindow(window);
    present(layer, picture); // shows nothing
    std::array<unsigned char, 8> bytes;
    picture->getBytes(bytes.data(), {0, 0, 1, 2});
    EXPECT_TRUE(std::equal(bytes.begin(), bytes.end(), blueAboveRed)) << "pictures outlive the window";
}

TEST(CAMetalLayerTest, KeepsTheLastSizeOfAMinimisedWindow) {
    CAMetalLayer layer;
    layer.setDrawableSize(3, 2);
    const std::shared_ptr<Texture> first = layer.nextDrawable();
    // A size of zero is passed over, so the next drawable is a new texture that is still 3 x 2.
    layer.setDrawableSize(0, 0);
    const std::shared_ptr<Texture> second = layer.nextDrawable();
    EXPECT_NE(first, second);
    EXPECT_EQ(second->width(), 3);
    EXPECT_EQ(second->height(), 2);
}

} // namespace
