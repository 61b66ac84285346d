#pragma once

#include "analyser/recording/Database.h"

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

class DatabaseController;

/// Rebuilds the histories that the views show from the recording, live and in replay.
class MainSceneDataHelper {
public:
    static constexpr std::int64_t ACCESS_POINT_LIFE = 180000; // ms after it was last heard

    /// One pass; on the data-processing thread alone.
    void processData();
    /// The next pass loads the whole display window again. Any thread.
    void shouldReloadData() { _reload = true; }
    bool getShouldReloadData() const { return _reload; }

private:
    /// What a pass finds in the recording.
    struct Events {
        std::vector<Database::EventRow> sweeps;
        std::vector<Database::EventRow> reports;
        bool isClearDue = false; // before these
        std::int64_t settingsId = 0;
    };

    /// The events of the display window that were not read yet.
    Events _readEvents(DatabaseController& database, std::int64_t windowStart, std::int64_t windowEnd);
    void _clearAllData();
    void _pruneOldData(std::int64_t oldestTimestamp);
    void _loadRssiData(DatabaseController& database, const std::vector<Database::EventRow>& sweeps,
                       bool reload);
    void _loadSSIDData(DatabaseController& database, const std::vector<Database::EventRow>& reports,
                       bool reload);
    void calculateNoiseFloor(); // caller holds data mutexes 1 and 0

    std::atomic<bool> _reload = true;
    std::string _path;             // of the recording on show
    std::int64_t _newestTime = -1; // of the events read
    std::int64_t _newestId = -1;
};
