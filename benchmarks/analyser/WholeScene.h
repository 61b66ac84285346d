#pragma once

#include "analyser/state/AccessPoint.h"
#include "engine/base/Clock.h"
#include "tests/support/RunningProgram.h"

#include <chrono>
#include <cmath>
#include <cstdint>
#include <memory>
#include <thread>
#include <utility>
#include <vector>

/// The program as it stands after its demo has streamed for some time, all of which is on display: the
/// spectrum with its heat map and access points, the waterfall and the bar. The stream goes on.
class WholeScene : public RunningProgram {
public:
    using Clock = std::chrono::steady_clock;
    using Milliseconds = std::chrono::duration<double, std::milli>;

    static std::unique_ptr<WholeScene> after(std::chrono::minutes time,
                                             DemoState::Hardware hardware = DemoState::DEMO_HDWR_SKARVO_6E) {
        StoredState settings;
        settings.demoState.hardware = hardware;
        settings.save(0);
        AppState::sharedInstance()->recordFirstHardwareConnect(); // or an alert asks for an accessory
        engine::utils::holdTimeInMilliseconds(getSystemTime() - std::chrono::milliseconds(time).count());
        std::unique_ptr<WholeScene> scene(new WholeScene);
        scene->catchUp();
        scene->frame(); // moves the display to the present
        scene->show(time);
        return scene;
    }

    /// Returns once so much of the newest data has been read anew from the recording, and drawn.
    void show(std::chrono::minutes time) {
        const std::int64_t range = std::chrono::milliseconds(time).count();
        const auto sweeps = static_cast<double>(range / getSweepPeriod());
        const std::uint64_t end = getHistoryEnds().second;
        state.misc.displayTimeRange = range;
        scene().reloadDataProcessing();
        // The demo is a little slower than the accessory that it plays.
        while (getHistoryEnds().first <= end ||
               std::abs(state.spectrum2p4GHz.history.sweepCount / sweeps - 1) > 0.1)
            timeFrame();
        timeFrame();
    }

    /// Draws a frame when it is due, as the application's loop does, and returns its milliseconds.
    double timeFrame() {
        std::this_thread::sleep_until(_frameBegan + FRAME_PERIOD);
        _frameBegan = Clock::now();
        frame();
        return Milliseconds(Clock::now() - _frameBegan).count();
    }

    /// Draws frames until the loader has had a few passes.
    void rest() {
        for (int count = 0; count < 40; ++count)
            timeFrame();
    }

private:
    static constexpr std::chrono::milliseconds FRAME_PERIOD{16};

    WholeScene() : RunningProgram(RESTART) {}

    static std::int64_t getSystemTime() { return static_cast<std::int64_t>(1000 * engine::utils::gettime()); }

    std::int64_t getSweepPeriod() const {
        return std::lround(1000 * state.getAccessoryInfo().sweepPeriod[AccessoryInfo::INDEX_2P4GHZ]);
    }

    /// The numbers of the oldest sweep and of the next one. Sweeps that are read anew have new numbers.
    std::pair<std::uint64_t, std::uint64_t> getHistoryEnds() const {
        const AppState::DataLock lock({AppState::SPECTRUM_DATA});
        const auto& history = state.spectrum2p4GHz.history;
        return {history.firstNumber, history.getEndNumber()};
    }

    static void advanceClock(std::int64_t milliseconds) {
        engine::utils::holdTimeInMilliseconds(AppState::getTimestamp() + milliseconds);
    }

    /// The demo's first sweeps, which come with its first access points.
    std::vector<std::vector<float>> hearSweeps() {
        constexpr std::size_t COUNT = 10;
        const auto& history = state.spectrum2p4GHz.history;
        const bool heard = waitUntilStreaming() && waitUntil([&] {
                               advanceClock(getSweepPeriod() / 2);
                               const AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
                               return history.sweepCount >= COUNT && !state.accessPoints.empty();
                           });
        ENGINE_ASSERT(heard, "the demo does not play");
        const AppState::DataLock lock({AppState::SPECTRUM_DATA});
        std::vector<std::vector<float>> sweeps;
        for (const auto& sweep : history.entries)
            sweeps.emplace_back(sweep.values.begin(), sweep.values.begin() + history.getBinCount());
        return sweeps;
    }

    /// Hurries the held clock to the present, and records at the accessory's rates what the demo has played.
    void catchUp() {
        const std::vector<std::vector<float>> sweeps = hearSweeps();
        const std::int64_t period = getSweepPeriod();
        const auto sweepsPerReport =
            static_cast<std::size_t>(1000 * state.getAccessoryInfo().ssidReportInterval) / period;
        const AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        for (std::size_t i = 0; AppState::getTimestamp() + period < getSystemTime(); ++i) {
            advanceClock(period);
            const std::vector<float>& levels = sweeps[i % sweeps.size()];
            state.liveDatabase->addRssiDataEvent(levels.data(), static_cast<unsigned>(levels.size()),
                                                 Database::SpectrumBand::Band2p4GHz);
            if (i % sweepsPerReport == 0)
                state.liveDatabase->addAccessPointsReceivedEvent(state.accessPoints);
        }
        engine::utils::holdTimeInMilliseconds(0);
    }

    Clock::time_point _frameBegan;
};
