// What a pass of the loader costs after an hour and after a day of live data: with the same window on show,
// both should cost the same.

#include "analyser/recording/DatabaseController.h"
#include "analyser/recording/MainSceneDataHelper.h"
#include "analyser/state/AppState.h"
#include "tests/support/TemporaryFolder.h"

#include <benchmark/benchmark.h>

#include <sqlite3.h>
#include <vector>

namespace {

// Used for the past sweeps and the new ones, so that all rows have blobs of one length.
constexpr unsigned BINS = 512;
constexpr int SWEEPS_PER_SECOND = 10;
constexpr int HOUR = 3600;
constexpr int DAY = 24 * HOUR;

AppState& makeState() {
    AppState& state = *AppState::sharedInstance();
    AccessoryInfo info;
    info.setProduct(12);
    info.setBandCalibration(AccessoryInfo::INDEX_5GHZ, {0.5f, -110.0f, 20});
    state.setAccessoryInfo(info);
    state.spectrumSettings.frequencyBand = SpectrumSettings::BAND_5GHZ;
    return state;
}

// Levels climb from -95 to -56 and start over every 40 bins: bin 45 gets -95 + 5 = -90.
std::vector<float> makeSweep() {
    std::vector<float> levels(BINS);
    for (unsigned bin = 0; bin < BINS; ++bin)
        levels[bin] = -95.0f + static_cast<float>(bin % 40);
    return levels;
}

/// As if the program had run for that long: its sweeps end now.
void addPast(const std::string& path, int seconds) {
    sqlite3* connection = nullptr;
    sqlite3_open(path.c_str(), &connection);
    const std::string count = std::to_string(seconds * SWEEPS_PER_SECOND);
    const std::string now = std::to_string(AppState::getTimestamp());
    // The recursive query counts i from 1 to the number of sweeps, and sweep i lies (count - i) *
    // 100 ms before now. For an hour, count is 36,000: the first sweep is 3,599,900 ms old and the
    // last is from now. As a single INSERT it is also a single transaction, without a commit for
    // each row.
    const std::string script =
        "PRAGMA synchronous = OFF; WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1"
        " FROM n WHERE i < " +
        count + ") INSERT INTO EVENTS SELECT NULL, " + now + " - (" + count + " - i) * 1000 / " +
        std::to_string(SWEEPS_PER_SECOND) + ", 2, 1, RANDOMBLOB(" + std::to_string(BINS) + ") FROM n;";
    sqlite3_exec(connection, script.c_str(), nullptr, nullptr, nullptr);
    sqlite3_close(connection);
}

void passAfter(benchmark::State& benchmark) {
    const TemporaryFolder folder;
    const std::string path = folder.path("history.db");
    AppState& state = makeState();
    DatabaseController& recorder = *state.liveDatabase;
    recorder.createDatabase(path);
    // Closed while addPast writes through a connection of its own, and opened again on the filled
    // file.
    recorder.closeDatabase();
    addPast(path, static_cast<int>(benchmark.range(0)));
    recorder.openDatabase(path);
    recorder.updateAppState(true);
    state.beginLiveDisplay();
    state.misc.dataStartTime = 0;

    const std::vector<float> sweep = makeSweep();
    MainSceneDataHelper loader;
    // Takes the work that only a first pass has out of the timing.
    loader.processData();
    for (auto _ : benchmark) {
        // Recording the sweep and moving the end of the display are not timed; each timed pass
        // then finds one sweep more.
        benchmark.PauseTiming();
        recorder.addRssiDataEvent(sweep.data(), BINS, Database::SpectrumBand::Band5GHz);
        state.misc.displayEndTime = AppState::getTimestamp();
        benchmark.ResumeTiming();
        loader.processData();
    }
    // Shows whether the runs after an hour and after a day had a like number of sweeps on display,
    // without which their times could not be compared.
    benchmark.counters["sweeps shown"] = state.spectrum5GHz.history.sweepCount.get();
    recorder.closeDatabase();
}
// The iterations are fixed because each adds a row: left to the library, the faster case would
// record more. Every repetition starts over with a new file.
BENCHMARK(passAfter)->Arg(HOUR)->Arg(DAY)->Iterations(500)->Repetitions(5)->ReportAggregatesOnly()->Unit(
    benchmark::kMicrosecond);

} // namespace

BENCHMARK_MAIN();
