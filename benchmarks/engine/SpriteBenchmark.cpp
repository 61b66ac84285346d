/*
 * Measures a frame of moving sprites on the processor, either as children of a plain node or of a
 * batch node. Both cases share one texture and the same loop, so they differ in the parent alone.
 * A recording device stands in for the GPU and yields the number of draws in the last frame.
 */
#include "benchmarks/Allocations.h"
#include "engine/base/AutoreleasePool.h"
#include "engine/director/Director.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/sprites/Sprite.h"
#include "engine/sprites/SpriteBatchNode.h"
#include "tests/support/RecordingDevice.h"

#include <benchmark/benchmark.h>

using namespace engine;

/// A frame in which every sprite moves, without the GPU's part.
static void frameOfSprites(benchmark::State& state, bool inABatch) {
    RecordingDevice device;
    Renderer* renderer = Director::getInstance()->getRenderer();
    renderer->init();
    // Declared after the device, so what the pool releases at the end goes while the device still
    // exists.
    const AutoreleasePool pool;
    auto* texture = new Texture2D;
    texture->autorelease();
    Node* parent = inABatch ? SpriteBatchNode::createWithTexture(texture, state.range(0)) : Node::create();
    for (std::int64_t i = 0; i < state.range(0); ++i)
        parent->addChild(Sprite::createWithTexture(texture, {0, 0, 8, 8}));

    float place = 0;
    const auto drawFrame = [&] {
        // A new place in each frame gives every sprite a changed position, so none can rest on the
        // result of the frame before.
        ++place;
        for (Node* sprite : parent->getChildren())
            sprite->setPosition(place, place);
        parent->visit();
        device.draws.clear();
        renderer->render();
        renderer->endFrame();
    };

    measureRepeated(state, drawFrame);
    state.counters["draws"] = static_cast<double>(device.draws.size());
}
BENCHMARK_CAPTURE(frameOfSprites, loose, false)
    ->Arg(2500)
    ->Arg(5000)
    ->Arg(10000)
    ->Arg(20000)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(frameOfSprites, inABatch, true)
    ->Arg(2500)
    ->Arg(5000)
    ->Arg(10000)
    ->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
