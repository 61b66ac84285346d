/*
 * Times frames of the spectrum and the waterfall without a window, over a history of noise. Plot
 * resets the shared state, picks the band and adds sweeps until the display range is full, then
 * runs an empty scene to which each benchmark adds its views. Two benchmarks measure settled
 * frames, with or without a new sweep before each; the third adds a new waterfall layer every time
 * and so measures its first frame. As the state is shared, settings of a benchmark have to follow
 * the making of its Plot.
 */
#include "analyser/views/plot/CursorsLayer.h"
#include "analyser/views/plot/GridLayer.h"
#include "analyser/views/plot/OverlayLayer.h"
#include "analyser/views/spectrum/RssiLayer.h"
#include "analyser/views/waterfall/WaterfallLayer.h"
#include "analyser/views/waterfall/WaterfallThresholdAndTouchLayer.h"
#include "benchmarks/Allocations.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"

#include <benchmark/benchmark.h>

#include <random>

using namespace engine;
using Settings = SpectrumSettings;

namespace {

constexpr std::int64_t MINUTE = 60000;

/// A plot that fills the window, without the GPU's part, and a history of noise that fills the display.
class Plot {
public:
    Plot(Settings::DisplayFrequencyBand band, std::int64_t minutes) {
        FileUtils::getInstance()->setSearchPaths({"res/desktop/sd", ""});
        AccessoryInfo info;
        info.setProduct(12);
        _state.reset();
        _state.spectrumSettings.frequencyBand = band;
        // Follows from the band set in the line above, so the two cannot change places.
        _band = static_cast<AccessoryInfo::BandIndex>(_state.spectrumSettings.getBandIndex());
        info.setBandCalibration(_band, {0.5f, -110.0f, 0});
        _state.setAccessoryInfo(info);
        _state.resetRssiLimits();
        _state.clearSpectrumData(true);
        _state.misc.beginDisplay(false, 0, 0);
        _state.misc.displayTimeRange = minutes * MINUTE;
        // Seconds become whole milliseconds, and fractions are dropped. The period has to be at
        // least 1 ms, or the loop below would never reach its end.
        _sweepPeriod = static_cast<std::int64_t>(1000 * info.sweepPeriod[_band]);
        // At a period of 100 ms, for example, five minutes take 3,000 sweeps.
        while (_state.misc.displayEndTime < minutes * MINUTE)
            addSweep();
        _director->runWithScene(_scene);
    }

    // Views that select a band learn it before they join the scene. For others the call is not
    // even compiled, as they may have no such method.
    template <class View>
    View* add() {
        View* view = View::create();
        if constexpr (std::is_base_of_v<BandSelection, View>)
            view->selectBand(_state.spectrumSettings.frequencyBand);
        _scene->addChild(view);
        return view;
    }

    void addSweep() {
        MiscellaneousSettingsAndInfo& misc = _state.misc;
        misc.displayEndTime = misc.displayEndTime + _sweepPeriod;
        // The lambda is a template because the type of a group depends on its number of bins,
        // which also sizes the levels.
        _state.withSpectrumGroup(_band, [&]<std::size_t N>(SpectrumGroup<N>& group) {
            std::array<float, N> levels;
            // Levels from -100 to -30.5 in steps of a half: a remainder of 75 gives -62.5.
            for (float& level : levels)
                level = -100 + static_cast<float>(_random() % 140) / 2;
            group.history.addData(levels, misc.displayEndTime);
            // Keeps the history at the length of the display. While it is still filling, the limit
            // would be negative, and 0 takes its place.
            group.history.removeBefore(
                std::max<std::int64_t>(misc.displayEndTime - misc.displayTimeRange, 0));
            group.waterfall.needsRedraw = true;
            // The work on a heat map does not depend on its counts.
            group.heatMap.changeDimension(256, N, 1);
            group.heatMap.updated = true;
        });
    }

    // Drops the draws of the last frame first, so that they do not pile up over a long run.
    void frame() {
        _director.draws().clear();
        _director.frame();
    }

    // Two frames go by first, and measureRepeated adds an untimed pass, so that what is set up
    // once stays out of the times and the allocations.
    void measure(benchmark::State& timing, bool withNewSweep) {
        frame();
        frame();
        measureRepeated(timing, [&] {
            if (withNewSweep)
                addSweep();
            frame();
        });
    }

private:
    // Declared first, so it exists before the scene is created and is destroyed after the other
    // members.
    HeadlessDirector _director;
    AppState& _state = *AppState::sharedInstance();
    Scene* _scene = Scene::create();
    AccessoryInfo::BandIndex _band;
    std::int64_t _sweepPeriod;
    // Starts from the default seed, so each Plot gets the same noise.
    std::minstd_rand _random;
};

Settings::DisplayFrequencyBand getBand(std::int64_t bins) {
    return bins == 768 ? Settings::BAND_6GHZ : Settings::BAND_2P4GHZ;
}

} // namespace

/// The heat map, two traces with their markers, and the cursors.
static void frameOfSpectrum(benchmark::State& timing) {
    // Made before the settings below, which its reset of the state would otherwise undo.
    Plot plot(getBand(timing.range(0)), 5);
    AppState& state = *AppState::sharedInstance();
    state.spectrumSettings.displayWaveTypes[1] = Settings::WAVE_DECAY;
    state.spectrumSettings.displayWaveTypes[2] = Settings::WAVE_AVERAGE;
    state.cursorsDisplay.cursorsActive = true;
    plot.add<GridLayer>();
    plot.add<RssiLayer>();
    plot.add<CursorsLayer>();
    plot.add<OverlayLayer>()->setIs6E(true);
    plot.measure(timing, timing.range(1));
}
BENCHMARK(frameOfSpectrum)
    ->ArgNames({"bins", "newSweep"})
    ->ArgsProduct({{256, 768}, {0, 1}})
    ->Unit(benchmark::kMillisecond);

static void frameOfWaterfall(benchmark::State& timing) {
    Plot plot(getBand(timing.range(1)), timing.range(0));
    AppState::sharedInstance()->cursorsDisplay.cursorsActive = timing.range(3);
    plot.add<GridLayer>();
    plot.add<WaterfallLayer>();
    plot.add<CursorsLayer>()->setWaterfallMode(true);
    plot.add<WaterfallThresholdAndTouchLayer>();
    plot.add<OverlayLayer>()->setWaterfallMode(true);
    plot.measure(timing, timing.range(2));
}
// All combinations, 16 in number.
BENCHMARK(frameOfWaterfall)
    ->ArgNames({"minutes", "bins", "newSweep", "cursors"})
    ->ArgsProduct({{5, 180}, {256, 768}, {0, 1}, {0, 1}})
    ->Unit(benchmark::kMillisecond);

/// What every frame costs while the window is resized.
static void firstFrameOfWaterfall(benchmark::State& timing) {
    Plot plot(getBand(timing.range(1)), timing.range(0));
    measureRepeated(timing, [&] {
        // The scene holds the layer only until it is removed, so the pointer is not used after
        // that.
        Node* waterfall = plot.add<WaterfallLayer>();
        plot.frame();
        waterfall->removeFromParent();
    });
}
BENCHMARK(firstFrameOfWaterfall)
    ->ArgNames({"minutes", "bins"})
    ->ArgsProduct({{5, 180}, {256, 768}})
    ->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
