/*
 * Checks how the renderer merges queued quads into draws and when it changes buffers or makes
 * pipelines. The fixture queues quad commands that share one program state and one array of quads,
 * lets the renderer render them, and reads the resulting draws from a recording device. Draws of
 * one frame follow each other in the same buffers while there is room; endFrame() makes the next
 * frame start again at the front.
 */
#include "engine/math/Vertex.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/QuadCommand.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"
#include "tests/support/RecordingDevice.h"

#include <gmock/gmock.h>

#include <array>
#include <deque>
#include <memory>
#include <utility>
#include <vector>

using namespace engine;

namespace {

class TriangleBatchingTest : public testing::Test {
protected:
    TriangleBatchingTest() { renderer->init(); }
    ~TriangleBatchingTest() override {
        for (Texture2D* texture : _textures)
            texture->release();
        _programState->release();
    }

    void queueQuads(std::int64_t count, int texture = 0,
                    const BlendFunc& blend = BlendFunc::ALPHA_PREMULTIPLIED) {
        // The renderer gets a pointer to the command, so the commands live in a deque, which does
        // not move its elements when it grows at the end.
        QuadCommand& command = _quadCommands.emplace_back();
        command.getPipelineDescriptor().programState = _programState;
        command.init(0, _textures[texture], blend, _quads.data(), count, Mat4::IDENTITY, 0);
        renderer->addCommand(&command);
    }

    /// The byte offset and the count of each draw that renders the queued commands.
    std::vector<std::pair<std::size_t, std::size_t>> render() {
        // Forgets earlier draws, so that the result and device.draws hold those of this call
        // alone.
        device.draws.clear();
        renderer->render();
        std::vector<std::pair<std::size_t, std::size_t>> draws;
        for (const RecordingDevice::Draw& draw : device.draws)
            draws.emplace_back(draw.start, draw.count);
        return draws;
    }

    // Declared before the renderer, so it is built earlier and destroyed later.
    RecordingDevice device;
    std::unique_ptr<Renderer> renderer = std::make_unique<Renderer>();
    CallbackCommand callback;

private:
    std::array<Texture2D*, 2> _textures{new Texture2D, new Texture2D};
    backend::ProgramState* _programState =
        new backend::ProgramState(positionTextureColor_vert, positionTextureColor_frag);
    // One command reads up to count quads from here, so no test may queue more than 20000 at once.
    std::vector<V3F_C4B_T2F_Quad> _quads{20000};
    std::deque<QuadCommand> _quadCommands;
};

TEST_F(TriangleBatchingTest, DrawsNeighboursOfOneMaterialTogether) {
    // A quad has 6 indices of 2 bytes, so each quad moves the offset by 12 bytes. In "00|01" the
    // first two quads form a draw of 12 indices, the callback ends it, and the next draws start at
    // bytes 24 and 36.
    const struct {
        const char* commands; // quads by texture; a bar is a callback
        std::vector<std::pair<std::size_t, std::size_t>> draws;
    } cases[] = {
        {"000", {{0, 18}}},
        {"010", {{0, 6}, {12, 6}, {24, 6}}},
        {"00|01", {{0, 12}, {24, 6}, {36, 6}}},
        {"", {}},
    };
    for (const auto& [commands, draws] : cases) {
        for (const char* command = commands; *command; ++command) {
            if (*command == '|')
                renderer->addCommand(&callback);
            else
                queueQuads(1, *command - '0');
        }
        EXPECT_EQ(render(), draws) << commands;
        // The expected offsets of each case begin at 0, which needs a new frame.
        renderer->endFrame();
    }
}

TEST_F(TriangleBatchingTest, IndicesFollowTheVerticesAlreadyDrawn) {
    queueQuads(3);
    render();
    queueQuads(1);
    render();
    const RecordingDevice::Draw& draw = device.draws.back();
    const auto* indices = reinterpret_cast<const unsigned short*>(draw.indices->bytes.data() + draw.start);
    // Three quads have used the vertices 0 to 11, so the fourth starts at 12. Its triangles are
    // 12, 13, 14 and 15, 14, 13.
    EXPECT_THAT(std::vector<int>(indices, indices + draw.count),
                testing::ElementsAre(12, 13, 14, 15, 14, 13));
}

TEST_F(TriangleBatchingTest, TakesNewBuffersWhenTheCurrentAreFull) {
    queueQuads(10000);
    // Together 16384 quads have 65536 vertices, just as many as 16-bit indices can tell apart. One
    // more quad needs another vertex buffer.
    queueQuads(6384);
    EXPECT_EQ(render().size(), 1u);
    const auto* firstVertices = device.draws.back().vertices;

    queueQuads(1);
    EXPECT_THAT(render(), testing::ElementsAre(std::pair(0, 6)));
    EXPECT_NE(device.draws.back().vertices, firstVertices);

    renderer->endFrame();
    queueQuads(1);
    EXPECT_THAT(render(), testing::ElementsAre(std::pair(0, 6)));
    EXPECT_EQ(device.draws.back().vertices, firstVertices);
}

TEST_F(TriangleBatchingTest, QuadsBeyondTheReachOfIndicesAreLeftOut) {
    queueQuads(20000);
    // 10922 quads take 65532 indices; one more would make 65538, past 65536.
    EXPECT_THAT(render(), testing::ElementsAre(std::pair<std::size_t, std::size_t>(0, 10922 * 6)));
}

TEST_F(TriangleBatchingTest, MakesOnePipelineForEachWayOfDrawing) {
    for (int frame = 0; frame < 2; ++frame) {
        queueQuads(1, 0);
        queueQuads(1, 1);
        queueQuads(1, 0, BlendFunc::ADDITIVE);
        render();
        renderer->endFrame();
    }
    // The two blend functions need one pipeline each. Another texture needs none, and the second
    // frame uses the pipelines of the first.
    EXPECT_EQ(device.pipelines, 2);
}

} // namespace
