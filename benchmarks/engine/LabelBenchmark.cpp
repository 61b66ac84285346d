/*
 * Times changing the text of many labels and visiting them, with the labels made beforehand.
 */
#include "engine/renderer/Renderer.h"
#include "engine/text/Label.h"
#include "tests/support/HeadlessDirector.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

/// Gives every label a new text and lays it out, as readouts do, without the GPU's part.
void changeTexts(benchmark::State& state) {
    const HeadlessDirector director;
    Node* root = Node::create();
    std::vector<Label*> labels;
    for (int i = 0; i < state.range(0); ++i) {
        labels.push_back(Label::createWithTTF("", "fonts/mplus-TESTFLIGHT-063/mplus-1c-regular.ttf", 14));
        labels.back()->setPosition(100, 100);
        root->addChild(labels.back());
    }
    int number = 0;
    for (auto _ : state) {
        // The number runs on over labels and iterations, so no text comes twice: of 500 labels the
        // first gets 1, then 501.
        for (Label* label : labels)
            label->setString("チャンネル " + std::to_string(++number) + ": -67.5 dBm");
        root->visit(director->getRenderer(), Mat4::IDENTITY, 0);
        // Drops what the visit has queued, or it would build up over the iterations.
        director->getRenderer()->clean();
    }
}

} // namespace

BENCHMARK(changeTexts)->Arg(500)->Arg(1000)->Arg(2000)->Arg(4000)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
