/*
 * Checks what command buffers draw, by capturing the window or reading a texture and comparing the
 * pixels as rows of letters. A test sets up the painter's viewport, scissor, stencil and pass,
 * then draws between beginFrame() and endFrame(). Captures arrive later on another thread, and a
 * Picture blocks its reader until then. The window's layer is shared through the device, so the
 * fixture sets its size before each test.
 */
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/metal/DeviceMTL.h"
#include "platform/metal/CAMetalLayer.h"
#include "tests/engine/renderer/backend/Painter.h"

#include <gmock/gmock.h>

#include <atomic>
#include <thread>

using namespace engine::backend;
using testing::ElementsAre;

namespace {

class CommandBufferTest : public testing::Test {
protected:
    CommandBufferTest() { setDrawableSize(4, 4); }

    static void setDrawableSize(unsigned int width, unsigned int height) {
        // Called for its effect alone: the device has to exist before its layer is used.
        Device::getInstance();
        DeviceMTL::getCAMetalLayer()->setDrawableSize(width, height);
        // Drops a drawable that was taken at the old size, so that the next frame gets one of the
        // new size.
        DeviceMTL::resetCurrentDrawable();
    }

    /// Clears colour, depth and stencil of the window's picture.
    void clear() {
        // Separate from painter.pass, so the draws that follow keep what is there instead of
        // clearing it again.
        RenderPassDescriptor everything;
        everything.depthTestEnabled = everything.stencilTestEnabled = true;
        everything.needClearColor = everything.needClearDepth = everything.needClearStencil = true;
        everything.clearDepthValue = 1;
        // The pass holds no draw, as beginning it is enough to clear. Call this between
        // beginFrame() and endFrame().
        painter.commands->beginRenderPass(everything);
        painter.commands->endRenderPass();
    }

    /// Lets draws write a 1 into the stencil, or pass only where it is 1.
    void setStencil(bool writes) {
        painter.pass.stencilTestEnabled = true;
        StencilDescriptor face;
        // To write, the comparison always fails: no colour is drawn, and the failure operation
        // stores the reference value, which Painter::draw() sets to 1. To test, EQUAL lets a pixel
        // pass where the stencil holds that 1, and KEEP leaves the stencil unchanged.
        face.stencilFailureOperation = writes ? StencilOperation::REPLACE : StencilOperation::KEEP;
        face.stencilCompareFunction = writes ? CompareFunction::NEVER : CompareFunction::EQUAL;
        face.readMask = face.writeMask = 1;
        painter.depthStencil.stencilTestEnabled = true;
        // Both faces get the same rules, so the winding of the rectangle does not matter.
        painter.depthStencil.frontFaceStencil = painter.depthStencil.backFaceStencil = face;
    }

    Painter painter;
    Owned<ProgramState> red = newColorState({1, 0, 0, 1});
    Owned<ProgramState> green = newColorState({0, 1, 0, 1});
};

TEST_F(CommandBufferTest, DrawsATexturedScissoredStencilledRectangle) {
    const std::uint8_t pixels[] = {255, 0, 0, 255, 0, 0, 255, 255}; // red above blue
    const auto texture = newTexture(PixelFormat::RGBA8888, 1, 2);
    texture->updateData(pixels, 1, 2, 0);
    // Without filtering between texels, the border of red and blue stays sharp.
    texture->updateSamplerDescriptor({SamplerFilter::NEAREST, SamplerFilter::NEAREST,
                                      SamplerAddressMode::DONT_CARE, SamplerAddressMode::DONT_CARE});
    const auto textured = newProgramState(engine::positionTexture_vert, engine::positionTexture_frag);
    textured->setTexture(textured->getUniformLocation("u_texture"), 0, texture.get());
    Picture picture;

    painter.commands->beginFrame();
    clear();
    setStencil(true);
    // Marks the left half of the window, columns 0 and 1, in the stencil.
    painter.viewport = {0, 0, 2, 4};
    painter.draw(*green);
    setStencil(false);
    painter.viewport = {0, 0, 4, 4};
    // Leaves out column 0 and, counted from below, row 0. Together with the stencil only column 1
    // of the upper three rows remains; the texture makes the upper two red and the third blue.
    painter.scissor = {1, 1, 3, 3};
    painter.draw(*textured);
    painter.commands->captureScreen(picture.receiver());
    painter.commands->endFrame();

    EXPECT_THAT(picture.rows(), ElementsAre(".R..", ".R..", ".B..", "...."));
}

TEST_F(CommandBufferTest, CountsRectanglesFromTheLowerLeftCornerAndCutsThem) {
    // Rows are listed from the top but y counts from the bottom: a viewport with y = 1 and height
    // 1 fills the third string. The scissor {-1, 2, 3, 9} spans x from -1 to 2 and y from 2 to 11,
    // which the window cuts to columns 0 and 1 of the upper two rows. A rectangle beside the
    // window or with a negative width lets nothing through.
    const struct {
        std::array<int, 4> viewport;
        std::array<float, 4> scissor;
        std::vector<std::string> rows;
    } cases[] = {
        {{0, 1, 2, 1}, {0, 0, 4, 4}, {"....", "....", "RR..", "...."}},
        {{0, 0, 4, 4}, {-1, 2, 3, 9}, {"RR..", "RR..", "....", "...."}},
        {{0, 0, 4, 4}, {3, -2, 5, 3}, {"....", "....", "....", "...R"}},
        {{0, 0, 4, 4}, {6, 0, 2, 2}, {"....", "....", "....", "...."}},
        {{0, 0, 4, 4}, {0, 0, -2, 2}, {"....", "....", "....", "...."}},
    };
    for (const auto& [viewport, scissor, rows] : cases) {
        Picture picture;
        painter.commands->beginFrame();
        clear();
        painter.viewport = viewport;
        painter.scissor = scissor;
        painter.draw(*red);
        painter.commands->captureScreen(picture.receiver());
        painter.commands->endFrame();
        EXPECT_EQ(picture.rows(), rows);
    }
}

TEST_F(CommandBufferTest, StencilReachesTheEdgesOfAWindowThatHasGrown) {
    // As large as the largest window below, so the window's edges are the limit.
    painter.viewport = {0, 0, 6, 5};
    painter.scissor = {0, 0, 6, 5};
    for (const unsigned int size : {4u, 5u}) {
        // Grows from 4 x 4 to 5 x 4, then to 6 x 5. A stencil left at the former size would miss
        // the new columns or rows.
        setDrawableSize(size + 1, size);
        Picture picture;
        painter.commands->beginFrame();
        clear();
        setStencil(true);
        painter.draw(*red);
        setStencil(false);
        painter.draw(*red);
        painter.commands->captureScreen(picture.receiver());
        painter.commands->endFrame();
        EXPECT_EQ(picture.rows(), std::vector<std::string>(size, std::string(size + 1, 'R')));
    }
}

TEST_F(CommandBufferTest, CapturesTheirOwnFrameOnAnotherThread) {
    Picture first;
    Picture second;
    std::atomic<std::thread::id> thread;
    // Both frames are submitted before either picture is read, so a capture that took the latest
    // frame would show green twice.
    for (Picture* picture : {&first, &second}) {
        // The capture has to read the drawable, which a layer limited to use as a framebuffer does
        // not allow.
        Device::getInstance()->setFrameBufferOnly(false);
        painter.commands->beginFrame();
        // Asked for before the draw, yet the picture contains it: the capture is taken when the
        // frame ends. The receiver is copied into the callback, which outlives this turn of the
        // loop.
        painter.commands->captureScreen([&, receive = picture->receiver()](auto... arguments) {
            // Stored before receive() wakes the reader, so the value is there once rows() returns.
            thread = std::this_thread::get_id();
            receive(arguments...);
        });
        painter.draw(picture == &first ? *red : *green);
        painter.commands->endFrame();
    }
    EXPECT_THAT(first.rows(), ElementsAre("RRRR", "RRRR", "RRRR", "RRRR"));
    EXPECT_THAT(second.rows(), ElementsAre("GGGG", "GGGG", "GGGG", "GGGG"));
    EXPECT_NE(thread.load(), std::this_thread::get_id());

    painter.commands = nullptr; // waits for what follows the captures
    EXPECT_TRUE(DeviceMTL::getCAMetalLayer()->framebufferOnly());
}

TEST_F(CommandBufferTest, ReadsATextureAfterTheFrameThatIsBeingDrawn) {
    const auto target = newTexture(PixelFormat::RGBA8888, 4, 4, TextureUsage::RENDER_TARGET);
    painter.pass.colorAttachmentsTexture[0] = target.get();
    Picture picture;
    painter.commands->beginFrame();
    painter.draw(*red);
    // Requested between two draws, but the answer is green: the read waits for the whole frame.
    target->getBytes(0, 0, 4, 4, true, picture.receiver());
    painter.draw(*green);
    painter.commands->endFrame();
    EXPECT_THAT(picture.rows(), ElementsAre("GGGG", "GGGG", "GGGG", "GGGG"));
}

TEST_F(CommandBufferTest, WaitsForFramesUnderWayWhenDestroyed) {
    std::atomic<int> captured = 0;
    for (int frame = 0; frame < 5; ++frame) {
        painter.commands->beginFrame();
        painter.draw(*red);
        painter.commands->captureScreen([&captured](auto...) { ++captured; });
        painter.commands->endFrame();
    }
    // A sixth frame stays open, without a capture, so destruction also has to cope with a frame
    // that was never ended.
    painter.commands->beginFrame();
    painter.draw(*red);
    // Must happen inside the test, as the callbacks refer to the local counter. All five have run
    // when the destructor returns.
    painter.commands = nullptr;
    EXPECT_EQ(captured, 5);
}

TEST_F(CommandBufferTest, FillsAValueThatIsTooShortWithZeros) {
    // One float fills 4 of the 16 bytes of u_color. Drawn over green, it would show G if the
    // remaining bytes kept an earlier value.
    const auto black = newColorState({0});
    Picture picture;
    painter.commands->beginFrame();
    painter.draw(*green);
    painter.draw(*black);
    painter.commands->captureScreen(picture.receiver());
    painter.commands->endFrame();
    EXPECT_THAT(picture.rows(), ElementsAre("....", "....", "....", "...."));
}

TEST_F(CommandBufferTest, AsksForAValueThatIsBoundToAName) {
    // Takes part by existing, as nothing below hands it over, so it has to be alive when the
    // bindings are set.
    struct Blue : ProgramState::AutoBindingResolver {
        bool resolveAutoBinding(ProgramState* state, const std::string& uniform,
                                const std::string& binding) override {
            // Refusing an unknown binding is what makes setParameterAutoBinding() return false for
            // "yellow".
            if (binding != "blue")
                return false;
            state->setCallbackUniform(state->getUniformLocation(uniform),
                                      [](ProgramState* drawn, const UniformLocation& location) {
                                          const float blue[] = {0, 0, 1, 1};
                                          drawn->setUniform(location, blue, sizeof blue);
                                          drawn->setCallbackUniform(location, nullptr); // the value stays
                                      });
            return true;
        }
    } resolver;
    EXPECT_FALSE(red->setParameterAutoBinding("u_color", "yellow"));
    EXPECT_TRUE(red->setParameterAutoBinding("u_color", "blue"));

    Picture picture;
    painter.commands->beginFrame();
    painter.draw(*red);
    // The callback removed itself during the first draw, so this one relies on the stored value.
    painter.draw(*red);
    painter.commands->captureScreen(picture.receiver());
    painter.commands->endFrame();
    EXPECT_THAT(picture.rows(), ElementsAre("BBBB", "BBBB", "BBBB", "BBBB"));
}

TEST_F(CommandBufferTest, AsksForEveryValueAlsoWhenOneBindsMore) {
    int asked = 0;
    const auto bindMore = [&asked](ProgramState* drawn, const UniformLocation&) {
        ++asked;
        // Changes the callbacks of 98 other locations while the draw is still going through them.
        // That must neither skip nor repeat one of the two real callbacks, hence the count of 2.
        for (int location = 2; location < 100; ++location)
            drawn->setCallbackUniform({location, ShaderStage::VERTEX}, nullptr);
    };
    for (int location : {0, 1})
        red->setCallbackUniform({location, ShaderStage::VERTEX}, bindMore);
    painter.commands->beginFrame();
    painter.draw(*red);
    painter.commands->endFrame();
    EXPECT_EQ(asked, 2);
}

TEST_F(CommandBufferTest, KeepsTheRestOfAVertexBufferThatIsUpdatedInParts) {
    const Painter::Vertex unchanged{1, 1, 1, 0};
    Picture picture;
    for (int frame = 0; frame < 2; ++frame) {
        painter.commands->beginFrame();
        // Writes the fourth corner again with its own values. The other three come from the
        // painter's constructor and have to survive in whatever memory the buffer uses for this
        // frame.
        painter.vertices->updateSubData(&unchanged, 3 * sizeof unchanged, sizeof unchanged);
        // Draws only after partial updates in two frames; a lost corner would leave part of the
        // window empty.
        if (frame == 1) {
            clear();
            painter.draw(*red);
            painter.commands->captureScreen(picture.receiver());
        }
        painter.commands->endFrame();
    }
    EXPECT_THAT(picture.rows(), ElementsAre("RRRR", "RRRR", "RRRR", "RRRR"));
}

} // namespace
