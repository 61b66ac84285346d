#pragma once

#include <atomic>
#include <cstdint>
#include <optional>

class DatabaseController;
struct LoadedEvents;

/// Rebuilds the histories that the views show from the recording, live and in replay.
class MainSceneDataHelper {
public:
    static constexpr std::int64_t ACCESS_POINT_LIFE = 180000; // ms after it was last heard

    /// One pass; on the data-processing thread alone.
    void processData();
    /// The next pass loads the whole display window again. Any thread.
    void shouldReloadData() { _reload = true; }
    bool getShouldReloadData() const { return _reload; }
    /// Has the pass under way, and all others, end soon. Any thread.
    void stop() { _isStopped = true; }

private:
    /// What is on show when a pass begins. It counts only while this is so.
    struct Display {
        std::uint32_t number;
        bool isReplay;
        std::int64_t start;
        std::int64_t end;
    };
    /// How far a recording was read. An event is new that is later than all others or has the highest id.
    struct Position {
        std::int64_t time = -1;
        std::int64_t id = -1;
    };

    static Display getDisplay();
    bool isOver(const Display& display) const;
    /// Reads what is new in the display window. False when the pass is over before.
    bool read(DatabaseController& database, const Display& display, Position& position,
              LoadedEvents& loaded) const;

    // These two put it on show, unless the pass is over
    bool showSweeps(const Display& display, bool reload, LoadedEvents& loaded) const;
    bool showReports(DatabaseController& database, const Display& display, bool reload,
                     const LoadedEvents& loaded) const;
    void calculateNoiseFloor(); // caller holds SPECTRUM_DATA and ACCESS_POINT_DATA

    std::atomic<bool> _reload = true;
    std::atomic<bool> _isStopped = false;
    Position _position;
    std::uint32_t _displayNumber = 0; // of the last pass, as the next
    std::uint64_t _takeCount = 0;
    std::optional<std::uint32_t> _refusingDisplay; // whose sweeps were too long, as the log says
};
