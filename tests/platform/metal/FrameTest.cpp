/*
 * Draws frames into a layer's drawable, presents them and checks when the window is really given a
 * new picture. A frame equal to the one on show is left out. The fixture holds what a frame
 * depends on, and the tests change parts of it before they call showsFrame. That function marks
 * the window, draws and presents, and then looks whether the mark is still there.
 */
#include "platform/metal/Buffer.h"
#include "platform/metal/CAMetalLayer.h"
#include "platform/metal/CommandBuffer.h"
#include "platform/metal/CommandQueue.h"
#include "platform/metal/Device.h"
#include "platform/metal/Function.h"
#include "platform/metal/RenderCommandEncoder.h"
#include "platform/metal/RenderPipelineState.h"
#include "platform/metal/SamplerState.h"
#include "platform/metal/Texture.h"

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>

#include <functional>

using namespace metal;

namespace {

constexpr char vertexSource[] = R"(
    attribute vec2 a_position;
    void main() { gl_Position = vec4(a_position, 0.0, 1.0); })";
constexpr char fragmentSource[] = R"(
    uniform sampler2D u_texture;
    uniform float u_shade;
    void main() { gl_FragColor = texture2D(u_texture, vec2(0.5)) * u_shade; })";

/// Frames that show a texture in the lower part of a window. It is hidden, so that only the tests expose it.
class FrameTest : public testing::Test {
protected:
    FrameTest() {
        std::string error;
        RenderPipelineDescriptor descriptor;
        descriptor.vertexFunction = device.newFunction({ShaderStage::Vertex, vertexSource}, error);
        descriptor.fragmentFunction = device.newFunction({ShaderStage::Fragment, fragmentSource}, error);
        descriptor.attributes = {{0, VertexFormat::Float2, 0, 8}};
        pipeline = device.newRenderPipelineState(descriptor, error);
        EXPECT_EQ(error, "");
        layer->setDrawableSize(4, 4);
        fill(200);
        drawUpTo(0);
    }
    ~FrameTest() override {
        layer->close();
        glfwDestroyWindow(window);
    }

    void fill(unsigned char red) {
        const unsigned char pixel[] = {red, 0, 0, 255};
        texture->replaceRegion({0, 0, 1, 1}, 0, 0, pixel, 4);
    }
    void drawUpTo(float top) {
        // A strip over the full width from the bottom edge up to top; the 8 floats fill the 32
        // bytes of the buffer. At top = -1 it has no height and draws nothing.
        const float corners[] = {-1, -1, 1, -1, -1, top, 1, top};
        vertices->write(corners, 0, sizeof corners);
    }

    /// Returns whether the window was given the new picture. The function is called after the drawing.
    bool showsFrame(const std::function<void()>& work = [] {}) {
        // Neither the texture nor the clear colours have any green, so 77 in the green channel is
        // the mark, still there because nothing was presented. 77 / 255 comes back as 77 from 8
        // bits a channel.
        constexpr unsigned char MARK = 77;
        inWindow([] {
            glClearColor(0, MARK / 255.0f, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT);
        });
        const auto commandBuffer = queue.commandBuffer();
        commandBuffer->enqueue();
        picture = layer->nextDrawable();
        draw({picture, clearColor, depthStencil, 1, 0});
        work();
        commandBuffer->presentDrawable(layer, picture);
        commandBuffer->commit();

        unsigned char pixel[4];
        inWindow([&] { glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel); });
        return pixel[1] != MARK;
    }
    void draw(const RenderPassDescriptor& pass) {
        RenderCommandEncoder encoder(pass);
        encoder.setRenderPipelineState(pipeline);
        encoder.setVertexBuffer(vertices);
        encoder.setUniformBytes(ShaderStage::Fragment, {reinterpret_cast<const char*>(&shade), sizeof shade});
        encoder.setTexture(ShaderStage::Fragment, 0, texture, sampler);
        encoder.drawPrimitives(PrimitiveType::TriangleStrip, 0, 4);
    }

    /// What the frame that is being drawn has in its lower left corner.
    int readRed() {
        const auto copy = device.newTexture({picture->pixelFormat(), picture->width(), picture->height()});
        copy->copyFrom(*picture);
        unsigned char pixel[4];
        // Rows count from the top, so the last one is the bottom of the picture; the drawable
        // keeps blue first, which puts red at index 2.
        copy->getBytes(pixel, {0, picture->height() - 1, 1, 1});
        return pixel[2];
    }

    // The order matters: members are set up as declared, and the window needs the device, the
    // layer the window.
    Device& device = *Device::systemDefault();
    GLFWwindow* window = openWindow();
    std::shared_ptr<CAMetalLayer> layer = std::make_shared<CAMetalLayer>(window);
    CommandQueue queue;
    std::shared_ptr<Texture> picture;
    std::shared_ptr<Texture> depthStencil = device.newTexture({PixelFormat::Depth24Unorm_Stencil8, 8, 8});
    std::shared_ptr<RenderPipelineState> pipeline;
    std::shared_ptr<Buffer> vertices = device.newBuffer(32);
    std::shared_ptr<Texture> texture = device.newTexture({PixelFormat::RGBA8Unorm, 1, 1});
    std::shared_ptr<SamplerState> sampler = device.newSamplerState({});
    std::optional<std::array<float, 4>> clearColor{{0, 0, 0, 1}};
    float shade = 1;

private:
    GLFWwindow* openWindow() {
        // Window hints hold for later windows too, so they are put back afterwards.
        glfwWindowHint(GLFW_VISIBLE, GLFW_FALSE);
        GLFWwindow* hidden = device.newWindow(8, 8, "", nullptr);
        glfwDefaultWindowHints();
        return hidden;
    }
    /// The software renderer of the virtual display copies the back buffer to the screen and keeps it.
    void inWindow(const std::function<void()>& work) {
        GLFWwindow* context = glfwGetCurrentContext();
        glfwMakeContextCurrent(window);
        work();
        glfwMakeContextCurrent(context);
    }
};

TEST_F(FrameTest, IsShownOnlyWhenItDiffersFromTheOneOnShow) {
    const struct {
        const char* what;
        std::function<void()> change;
    } cases[] = {{"the first", [] {}},
                 {"clear colour",
                  [&] {
                      clearColor = {{0, 0, 1, 1}};
                  }},
                 {"uniform", [&] { shade = 0.5f; }},
                 {"vertices", [&] { drawUpTo(0.5f); }},
                 {"pixels of a texture", [&] { fill(100); }},
                 {"size", [&] { layer->setDrawableSize(5, 4); }},
                 {"exposure", [&] {
                      // GLFW hands out a callback only when another replaces it, so it is taken
                      // out, put back and called as for an exposed window.
                      const auto refresh = glfwSetWindowRefreshCallback(window, nullptr);
                      glfwSetWindowRefreshCallback(window, refresh);
                      refresh(window);
                  }}};
    // Changes add up from case to case. After each one the first frame differs and is shown, and
    // the second repeats it and is not.
    for (const auto& [what, change] : cases) {
        change();
        EXPECT_TRUE(showsFrame()) << what;
        EXPECT_FALSE(showsFrame()) << what;
    }
}

TEST_F(FrameTest, IsAlwaysShownWhenItGoesOnWithWhatWasDrawnBefore) {
    // Without clear values the pass starts from what the picture and the depth texture hold.
    const auto goOn = [&] { draw({picture, {}, depthStencil}); };
    const auto drawElsewhere = [&] {
        draw({device.newTexture({PixelFormat::RGBA8Unorm, 4, 4}), {}, depthStencil});
        goOn();
    };
    // Going on in the same picture can still be compared, as the frame has cleared it first; only
    // the first is new.
    for (int frame = 0; frame < 3; ++frame)
        EXPECT_EQ(showsFrame(goOn), frame == 0);
    for (int frame = 0; frame < 3; ++frame)
        EXPECT_TRUE(showsFrame(drawElsewhere)) << "another pass may have changed the depth";
    // Now the frame's own first pass keeps the old content too, so no two frames can be taken for
    // equal.
    clearColor = {};
    for (int frame = 0; frame < 3; ++frame)
        EXPECT_TRUE(showsFrame());
}

TEST_F(FrameTest, IsCopiedAsItWasDrawnThoughItIsNotShown) {
    EXPECT_TRUE(showsFrame());
    EXPECT_FALSE(showsFrame([&] { EXPECT_EQ(readRed(), 200); }));
    EXPECT_FALSE(showsFrame([&] {
        // Both changes come after the drawing, so the picture keeps 200. They first show in the
        // next frame, where the strip has no height and the corner has the clear colour, with red
        // 0.
        fill(100);
        drawUpTo(-1);
        EXPECT_EQ(readRed(), 200) << "changes hold for what is drawn after them";
    }));
    EXPECT_TRUE(showsFrame([&] { EXPECT_EQ(readRed(), 0); }));
}

} // namespace
