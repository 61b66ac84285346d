/*
 * Measures the renderer's work on the processor for many small quad commands. Commands are built
 * once and then initialised, queued and rendered anew in each frame, while a recording device
 * takes the draws in place of a GPU. Texture, program state and quad are shared, and the number of
 * draws in the last frame is reported beside the time.
 */
#include "benchmarks/Allocations.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/QuadCommand.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"
#include "tests/support/RecordingDevice.h"

#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

using namespace engine;

/// A frame of nodes that draw one quad each, all from one texture, without the GPU's part.
static void frameOfQuads(benchmark::State& state) {
    RecordingDevice device;
    const auto renderer = std::make_unique<Renderer>();
    renderer->init();
    auto* texture = new Texture2D;
    auto* programState = new backend::ProgramState(positionTextureColor_vert, positionTextureColor_frag);
    V3F_C4B_T2F_Quad quad;
    // The vector gets its full size here, because the renderer is handed pointers to its elements
    // and they mustn't move.
    std::vector<QuadCommand> commands(state.range(0));
    for (QuadCommand& command : commands)
        command.getPipelineDescriptor().programState = programState;

    const auto drawFrame = [&] {
        renderer->clear(attachment::ALL, Color4F::BLACK, 1, 0, -10000);
        for (QuadCommand& command : commands) {
            command.init(0, texture, BlendFunc::ALPHA_PREMULTIPLIED, &quad, 1, Mat4::IDENTITY, 0);
            renderer->addCommand(&command);
        }
        // Without this the record would grow from frame to frame, and the counter below would show
        // a sum instead of one frame's draws.
        device.draws.clear();
        renderer->render();
        renderer->endFrame();
    };

    measureRepeated(state, drawFrame);
    state.counters["draws"] = static_cast<double>(device.draws.size());

    // These give up the references from the two calls of new, while the device and the renderer
    // still exist.
    programState->release();
    texture->release();
}
BENCHMARK(frameOfQuads)->Arg(10000)->Arg(20000)->Arg(40000)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
