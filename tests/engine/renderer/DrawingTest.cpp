/*
 * Draws through the renderer and reads pixels back to check order, clipping by scissor, batching
 * and screen capture. Commands are queued by pointer and take effect only when the canvas or the
 * renderer renders, so each command must live until then. Queued order counts among commands of
 * equal global order, while a lower global order comes first.
 */
#include "engine/math/Mat4.h"
#include "engine/renderer/CallbackCommand.h"
#include "engine/renderer/CaptureScreenCallbackCommand.h"
#include "engine/renderer/CustomCommand.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"
#include "tests/support/Canvas.h"

#include <gtest/gtest.h>

#include <future>
#include <limits>
#include <tuple>
#include <vector>

using namespace engine;

namespace {

/// Covers the lower left half of the target.
class Corner {
public:
    explicit Corner(const Color4B& color) {
        // With the identity as matrix, the positions below are clip coordinates. Its 16 floats
        // take 64 bytes.
        _programState->setUniform(_programState->getUniformLocation("u_MVPMatrix"), Mat4::IDENTITY.m, 64);
        // The long side runs from the lower right to the upper left, so a pixel is covered when
        // its x + y stays below the size of a square target.
        const V3F_C4B_T2F vertices[] = {
            {{-1, -1, 0}, color, {}}, {{1, -1, 0}, color, {}}, {{-1, 1, 0}, color, {}}};

        PipelineDescriptor& pipeline = command.getPipelineDescriptor();
        pipeline.programState = _programState;
        pipeline.setVertexAttribute("a_position", backend::VertexFormat::FLOAT3, 0);
        // The colour follows the position directly in the vertex, hence the offset of one Vec3.
        pipeline.setVertexAttribute("a_color", backend::VertexFormat::UBYTE4, sizeof(Vec3), true);
        pipeline.vertexLayout.setLayout(sizeof(V3F_C4B_T2F), backend::VertexStepMode::VERTEX);
        command.setDrawType(CustomCommand::DrawType::ARRAY);
        command.createVertexBuffer(sizeof(V3F_C4B_T2F), 3, backend::BufferUsage::STATIC);
        command.updateVertexBuffer(vertices, sizeof(vertices));
    }
    ~Corner() { _programState->release(); }

    CustomCommand command;

private:
    // Exists before the constructor body, which needs it. The destructor gives back the reference
    // that new began with.
    backend::ProgramState* _programState = new backend::ProgramState(positionColor_vert, positionColor_frag);
};

TEST(DrawingTest, CommandsOfAllKindsCoverEachOtherInOrder) {
    Canvas canvas(16, 16);
    Renderer& renderer = canvas.renderer();
    Corner corner(Color4B::GREEN);
    CallbackCommand scissorOn;
    // Runs during rendering, between the draws queued before and after it. Switching the scissor
    // test while queueing would not tie it to the blue rectangle alone.
    scissorOn.func = [&renderer] {
        renderer.setScissorTest(true);
        renderer.setScissorRect(0, 0, 8, 16);
    };
    CallbackCommand scissorOff;
    scissorOff.func = [&renderer] { renderer.setScissorTest(false); };

    canvas.fill(Color4B::RED);
    renderer.addCommand(&corner.command);
    renderer.addCommand(&scissorOn);
    canvas.fill(Rect(4, 4, 8, 4), Color4B::BLUE);
    renderer.addCommand(&scissorOff);
    canvas.fill(Rect(12, 0, 4, 2), Color4B::WHITE);
    // Queued last but drawn first because of its order of -1. If the order were ignored, yellow
    // would cover the whole canvas.
    canvas.fill(Rect(0, 0, 16, 16), Color4B::YELLOW, -1);
    canvas.render();

    EXPECT_EQ(canvas.pixel(14, 14), Color4B::RED);
    EXPECT_EQ(canvas.pixel(1, 1), Color4B::GREEN);
    EXPECT_EQ(canvas.pixel(6, 6), Color4B::BLUE);
    // Inside the blue rectangle, which spans x from 4 to 12, but right of the scissor edge at 8.
    // The green corner shows, as 9 + 5 is below 16.
    EXPECT_EQ(canvas.pixel(9, 5), Color4B::GREEN) << "outside of the scissor rectangle";
    EXPECT_EQ(canvas.pixel(13, 1), Color4B::WHITE);
}

TEST(DrawingTest, ACommandWithoutVerticesDrawsNothing) {
    Canvas canvas(4, 4);
    Corner corner(Color4B::GREEN);
    corner.command.setVertexBuffer(nullptr); // there may have been no memory for it
    canvas.fill(Color4B::RED);
    canvas.renderer().addCommand(&corner.command);
    canvas.render();
    EXPECT_EQ(canvas.pixel(0, 0), Color4B::RED);
}

TEST(DrawingTest, BatchesShowEveryQuad) {
    // More quads than one pair of buffers holds, one for each pixel.
    const int width = 160;
    const int height = 128;
    // Red and green hold x and y, which stay below 160 and 128, so no two pixels share a colour
    // and a misplaced quad shows.
    const auto color = [](int x, int y) { return Color4B(x, y, x ^ y, 255); };
    Canvas canvas(width, height);
    // Queues the 20480 quads as two fills of 10240: rows 0 to 63, then rows 64 to 127.
    for (int half = 0; half < 2; ++half) {
        std::vector<V3F_C4B_T2F_Quad> quads;
        for (int y = half * height / 2; y < (half + 1) * height / 2; ++y)
            for (int x = 0; x < width; ++x)
                quads.push_back(Canvas::quad(Rect(x, y, 1, 1), color(x, y)));
        canvas.fill(std::move(quads));
    }
    canvas.render();

    // Counted and checked once, so that a failure gives one message and not thousands.
    int wrong = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            wrong += canvas.pixel(x, y) != color(x, y);
    EXPECT_EQ(wrong, 0);
}

TEST(DrawingTest, CapturesTheFrameShown) {
    Canvas canvas(960, 640);
    Renderer& renderer = canvas.renderer();
    std::promise<std::tuple<Color4B, Color4B, int, int>> captured;
    CaptureScreenCallbackCommand capture;
    // The highest order puts the capture behind the drawing it has to show.
    capture.init(std::numeric_limits<float>::max());
    capture.func = [&captured](const unsigned char* bytes, int width, int height) {
        const auto* pixels = reinterpret_cast<const Color4B*>(bytes);
        captured.set_value({pixels[0], pixels[width * height - 1], width, height});
    };

    renderer.setRenderTarget(attachment::COLOR, nullptr, nullptr, nullptr);
    renderer.setViewPort(0, 0, 960, 640);
    // An order of -1 lets the clear come before the orange fill.
    renderer.clear(attachment::COLOR, Color4F::BLUE, 1, 0, -1);
    canvas.fill(Rect(0, 320, 480, 320), Color4B::ORANGE);
    renderer.addCommand(&capture);
    renderer.beginFrame();
    renderer.render();
    renderer.endFrame();

    // Waits until the callback has delivered. Orange fills the upper left quarter, so the first
    // pixel is the top left one and the last is the bottom right one.
    EXPECT_EQ(captured.get_future().get(), std::tuple(Color4B::ORANGE, Color4B::BLUE, 960, 640));
}

} // namespace
