/*
 * Times a frame of the power view without a window, and reports its draws, its allocations and the
 * longest single call of the trace layer. The shared state is first given a power meter and an
 * empty history, then the trace layer and its overlay join a scene. Frames with new sweeps fill
 * the history before the measured ones, which either go on receiving sweeps or repeat a frame in
 * which no time passes.
 */
#include "analyser/state/AppState.h"
#include "analyser/views/power/PowerLayer.h"
#include "analyser/views/power/PowerUIAndTouchLayer.h"
#include "benchmarks/Allocations.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <ctime>

using namespace engine;

namespace {

constexpr int FADING_SWEEPS = 200;
constexpr float PERSISTENCE = 20;
// 20 s / 200 sweeps = 0.1 s, so the sweeps just span the persistence.
constexpr float SWEEP_INTERVAL = PERSISTENCE / FADING_SWEEPS;

/// Data mutexes are held only within update and draw, so no hold is longer than the longest of these calls.
struct TimedLayer : PowerLayer {
    void update(float dt) override {
        time([&] { PowerLayer::update(dt); });
    }
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override {
        time([&] { PowerLayer::draw(renderer, transform, flags); });
    }

    template <class Work>
    void time(const Work& work) {
        // std::clock counts the processor time of the process, so a pause in which the system runs
        // other programs does not lengthen a call.
        const std::clock_t start = std::clock();
        work();
        longestCall = std::max(longestCall, std::clock() - start);
    }

    std::clock_t longestCall = 0;
};

void connectPowerMeter(AppState& state) {
    AccessoryInfo info;
    info.setProduct(6);
    info.powerMinLevel = -40;
    info.powerMaxLevel = 0;
    state.setAccessoryInfo(info);
    state.powerSettings.persistence = PERSISTENCE;
    state.powerSettings.measureTypes.fill(Shared(PowerSettings::MEASURE_MEAN));
    state.cursorsDisplay.cursorsActive = true;
    // The state is shared by all runs, so the sweeps of the one before are dropped.
    state.powerHistory.clear();
}

} // namespace

/// A frame with 200 fading sweeps of the greatest length, 1,597 vertices, without the GPU's part.
static void frameOfPowerView(benchmark::State& timing, bool withNewSweep) {
    HeadlessDirector director;
    FileUtils::getInstance()->setSearchPaths({"res/desktop/sd", ""});
    AppState& state = *AppState::sharedInstance();
    connectPowerMeter(state);

    auto* traces = new TimedLayer;
    PowerUIAndTouchLayer* overlay = PowerUIAndTouchLayer::create();
    if (!finishCreate(traces, traces->init()) || !overlay)
        return timing.SkipWithError("the resources are missing");
    Scene* scene = Scene::create();
    scene->addChild(traces);
    scene->addChild(overlay);
    director->runWithScene(scene);

    std::vector<float> sweep(400);
    // Swings between -30 and -10, inside the meter's range of -40 to 0.
    for (std::size_t i = 0; i < sweep.size(); ++i)
        sweep[i] = -20 + 10 * std::sin(static_cast<float>(i) / 7);
    const auto drawFrame = [&](bool receives) {
        if (receives) {
            state.powerHistory.addData(sweep);
            state.powerMeasureData.values[PowerSettings::MEASURE_MEAN] =
                sweep[state.powerHistory.firstSweepNumber % sweep.size()];
        }
        director.draws().clear();
        // Without a new sweep no time may pass, or the old sweeps would fade away during the
        // measurement.
        director.frame(receives ? SWEEP_INTERVAL : 0);
    };
    for (int i = 0; i < FADING_SWEEPS; ++i)
        drawFrame(true);

    // Forgets the calls made while filling. The untimed pass with which measureRepeated begins
    // still counts.
    traces->longestCall = 0;
    measureRepeated(timing, [&] { drawFrame(withNewSweep); });
    timing.counters["draws"] = static_cast<double>(director.draws().size());
    // From clock ticks to milliseconds: at 1,000,000 ticks a second, 2,500 ticks are 2.5 ms.
    timing.counters["mutex_ms_at_most"] = 1000.0 * static_cast<double>(traces->longestCall) / CLOCKS_PER_SEC;
}
BENCHMARK_CAPTURE(frameOfPowerView, withoutNewSweep, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(frameOfPowerView, withNewSweep, true)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
