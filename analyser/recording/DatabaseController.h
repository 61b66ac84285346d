#pragma once

#include "analyser/recording/Database.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class DatabaseController_pimpl;

/// One recording for several threads. Its lock is the innermost: callers may hold those of the state.
/// Without an open recording every operation does nothing and returns its empty result.
class DatabaseController {
public:
    DatabaseController();
    ~DatabaseController();
    DatabaseController(const DatabaseController&) = delete;
    DatabaseController& operator=(const DatabaseController&) = delete;

    bool isOpen(); // takes no lock
    std::string getPath();

    /// What an accessory has recorded in a file of that name is put aside, any other is removed. False while
    /// a recording is open, as below.
    bool createDatabase(const std::string& path);
    /// Makes a new recording in the place of the open one; false when that belongs to the present accessory,
    /// which goes on in it.
    bool recordPresentAccessory();
    bool openDatabase(const std::string& path);
    void closeDatabase();
    /// Saves a time range as a recording of its own; recording waits meanwhile.
    bool saveToDatabase(const std::string& newPath, std::int64_t from, std::int64_t to);
    void clearAndResetDatabase();
    std::string takeFailure();
    void setQuiet(bool quiet);

    void updateHardware();
    void updateAppState(bool withEvent);
    void addClearWaveFormsEvent();
    void addRssiDataEvent(const float* values, unsigned count, Database::SpectrumBand band);
    void addPowerMeterDataEvent(const float* values, unsigned count, bool flag);
    void addAccessPointsReceivedEvent(const std::vector<AccessPoint*>& list);
    void removeEventsWithinTimeRange(std::int64_t from, std::int64_t to);

    std::int64_t getMaxTimestamp(); // -1 without events
    std::int64_t getMinTimestamp();
    Database::HardwareInfoRow getHardwareInfoWithId(std::int64_t id);
    Database::AppStateRow getAppStateWithId(std::int64_t id);
    std::vector<Database::EventRow> getEvents(std::int64_t from, std::int64_t to, bool withData);
    std::vector<Database::EventRow> getAllEvents(bool withData);
    std::vector<Database::EventRow> getShownEvents(std::int64_t from, std::int64_t to);
    std::uint64_t getTakeCount();
    void loadAccessPointListsFromEventRow(std::vector<AccessPoint*>* list, const Database::EventRow& row);

    // Dumps to the log
    void getHardwareState();
    void getAppStateInfo();
    void getEventInfo();

private:
    std::unique_ptr<DatabaseController_pimpl> _pimpl;
};
