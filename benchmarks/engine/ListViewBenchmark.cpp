/*
 * Times list views filled with rows of text: building one from nothing, and drawing a frame after
 * a jump to another row. Both get their list from makeWheel(), which lays out the rows before it
 * sets the magnetic type.
 */
#include "engine/scene/Scene.h"
#include "engine/ui/controls/Text.h"
#include "engine/ui/scrolling/ListView.h"
#include "tests/support/HeadlessDirector.h"

#include <benchmark/benchmark.h>

#include <filesystem>

using namespace engine;
using namespace engine::ui;

namespace {

// Made absolute when the program starts, so it depends on the working directory at that moment.
const std::string FONT =
    std::filesystem::absolute("resources/fonts/mplus-TESTFLIGHT-063/mplus-1c-regular.ttf");

/// A wheel of a picker.
ListView* makeWheel(std::int64_t rows) {
    ListView* list = ListView::create();
    list->setContentSize({200, 300});
    list->setClippingType(Layout::ClippingType::SCISSOR);
    for (std::int64_t row = 0; row < rows; ++row)
        list->pushBackCustomItem(Text::create(std::to_string(row), FONT, 16));
    list->doLayout();
    list->setMagneticType(ListView::MagneticType::CENTER);
    return list;
}

void fillList(benchmark::State& state) {
    HeadlessDirector director;
    director->runWithScene(Scene::create());
    for (auto _ : state) {
        makeWheel(state.range(0));
        director.frame();
    }
}
BENCHMARK(fillList)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);

/// A whole frame, without the GPU's part.
void frameOfScrollingList(benchmark::State& state) {
    HeadlessDirector director;
    Scene* scene = Scene::create();
    ListView* list = makeWheel(state.range(0));
    scene->addChild(list);
    director->runWithScene(scene);
    director.frame();

    // The cast holds only while the headless director's recording device is the current one.
    auto& draws = static_cast<RecordingDevice*>(backend::Device::getInstance())->draws;
    std::int64_t row = 0;
    for (auto _ : state) {
        // Each frame shows another row: with 100 rows it goes 1, 2, up to 99, then 0 again.
        list->jumpToItem(++row % state.range(0), Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE);
        // The device records every draw, so the list would otherwise grow from frame to frame.
        draws.clear();
        director.frame();
    }
}
BENCHMARK(frameOfScrollingList)->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
