/*
 * Lets several threads share one Database by running its operations under a single mutex. Most
 * methods pass a member function pointer to call(), which locks, runs it and hands the result out
 * by value. Creating, opening, closing and replacing a recording take the lock themselves, so that
 * testing the state and changing it are one step. The mutex is not recursive: code that holds it
 * uses the database directly and must not go through call() or another public method that locks.
 * The dumps fetch their rows first and log them after the lock is released.
 */
#include "analyser/recording/DatabaseController.h"

#include "analyser/recording/PutAside.h"
#include "engine/base/Log.h"

#include <atomic>
#include <cstdio>
#include <ctime>
#include <functional>
#include <mutex>
#include <utility>

using engine::log;

class DatabaseController_pimpl {
public:
    /// Calls an operation of the recording, which does nothing while it is closed.
    template <class Operation, class... Arguments>
    auto call(Operation operation, Arguments&&... arguments) {
        // Held until the result is complete. The return type auto gives a value, never a reference
        // into the database that another thread could change after the unlocking.
        std::scoped_lock lock(mutex);
        return std::invoke(operation, database, std::forward<Arguments>(arguments)...);
    }

    // Callers of these hold the mutex.
    bool create(const std::string& newPath) {
        // Comes first: if the old recording cannot be put aside, nothing is removed and no new one
        // is made.
        bool created = putAside(newPath);
        if (created) {
            std::remove(newPath.c_str());
            // A journal left behind by the old file would be taken by SQLite for one of the new
            // database, and be played back into it.
            removeJournals(newPath);
            created = database.createNew(newPath);
            if (!created) // on a full disk each try would put aside what the one before has begun
                std::remove(newPath.c_str());
        }
        // Also runs after a failure, which leaves the controller closed and without a path.
        return setOpened(created, newPath);
    }
    // Keeps the flag and the path in step: the path is empty whenever isOpen is false. Passes its
    // first argument on, so that callers can return it directly.
    bool setOpened(bool opened, const std::string& openedPath) {
        isOpen = opened;
        path = opened ? openedPath : "";
        return opened;
    }

    // Guards the database and the path, and is held for each change of isOpen.
    std::mutex mutex;
    Database database;
    std::string path;
    // Atomic because isOpen() reads it without the mutex.
    std::atomic<bool> isOpen = false;
};

DatabaseController::DatabaseController() : _pimpl(new DatabaseController_pimpl) {}

DatabaseController::~DatabaseController() = default;

// The answer can be out of date as soon as it is given, so methods that depend on it test the flag
// again under the lock.
bool DatabaseController::isOpen() {
    return _pimpl->isOpen;
}

std::string DatabaseController::getPath() {
    std::scoped_lock lock(_pimpl->mutex);
    return _pimpl->path;
}

bool DatabaseController::createDatabase(const std::string& path) {
    std::scoped_lock lock(_pimpl->mutex);
    // While a recording is open, create is not reached and no file is touched. With the test under
    // the lock, two threads cannot both find the controller closed and create.
    return !_pimpl->isOpen && _pimpl->create(path);
}

// True also when nothing was open or the new recording could not be made; isOpen() then tells
// whether there is one.
bool DatabaseController::recordPresentAccessory() {
    std::scoped_lock lock(_pimpl->mutex);
    if (!_pimpl->isOpen)
        return true;
    if (_pimpl->database.belongsToPresentAccessory()) {
        // The same accessory may have other versions or calibration values by now, so these get a
        // row of their own.
        _pimpl->database.updateHardware();
        return false;
    }
    // The old connection must be gone before its file is moved or removed and the name is used
    // again.
    _pimpl->database.closeDatabase();
    // A copy, because create takes its argument by reference and setOpened writes to the path that
    // it would refer to.
    _pimpl->create(std::string(_pimpl->path));
    return true;
}

bool DatabaseController::openDatabase(const std::string& path) {
    std::scoped_lock lock(_pimpl->mutex);
    // A file that is refused leaves the controller closed with an empty path, ready for another
    // try.
    return !_pimpl->isOpen && _pimpl->setOpened(_pimpl->database.openDatabase(path), path);
}

void DatabaseController::closeDatabase() {
    std::scoped_lock lock(_pimpl->mutex);
    // The flag is read before setOpened clears it, or the message would be the same each time.
    log(_pimpl->isOpen ? "Closed sqlite connection" : "sqlite connection already closed.");
    _pimpl->database.closeDatabase();
    _pimpl->setOpened(false, "");
}

bool DatabaseController::saveToDatabase(const std::string& newPath, std::int64_t from, std::int64_t to) {
    if (newPath.empty())
        return false;
    std::scoped_lock lock(_pimpl->mutex);
    // The open recording stays the current one, and its path does not change.
    return _pimpl->isOpen && _pimpl->database.saveTo(newPath, from, to);
}

void DatabaseController::clearAndResetDatabase() {
    _pimpl->call(&Database::reinitializeDatabase);
}

// Also commits what is due, so calling it now and then gets the last events into the file when no
// more arrive.
std::string DatabaseController::takeFailure() {
    return _pimpl->call(&Database::takeFailure);
}

void DatabaseController::setQuiet(bool quiet) {
    _pimpl->call(&Database::setQuiet, quiet);
}

void DatabaseController::updateHardware() {
    _pimpl->call(&Database::updateHardware);
}

void DatabaseController::updateAppState(bool withEvent) {
    _pimpl->call(&Database::updateAppState, withEvent);
}

void DatabaseController::addClearWaveFormsEvent() {
    _pimpl->call(&Database::addClearWaveFormsEvent);
}

// The levels are encoded before this returns, so the caller's buffer need not outlive the call.
void DatabaseController::addRssiDataEvent(const float* values, unsigned count, Database::SpectrumBand band) {
    _pimpl->call(&Database::addRssiDataEvent, values, count, band);
}

void DatabaseController::addPowerMeterDataEvent(const float* values, unsigned count, bool flag) {
    _pimpl->call(&Database::addPowerMeterDataEvent, values, count, flag);
}

// The access points are read during the call. The mutex here does not guard them, so the caller
// must keep other threads from changing or deleting them until it returns.
void DatabaseController::addAccessPointsReceivedEvent(const std::vector<AccessPoint*>& list) {
    _pimpl->call(&Database::addAccessPointsReceivedEvent, list);
}

void DatabaseController::removeEventsWithinTimeRange(std::int64_t from, std::int64_t to) {
    _pimpl->call(&Database::removeEventsWithTimeRange, from, to);
}

std::int64_t DatabaseController::getMaxTimestamp() {
    return _pimpl->call(&Database::getMaxTimestamp);
}

std::int64_t DatabaseController::getMinTimestamp() {
    return _pimpl->call(&Database::getMinTimestamp);
}

Database::HardwareInfoRow DatabaseController::getHardwareInfoWithId(std::int64_t id) {
    return _pimpl->call(&Database::getHardwareInfoWithId, id);
}

Database::AppStateRow DatabaseController::getAppStateWithId(std::int64_t id) {
    return _pimpl->call(&Database::getAppStateWithId, id);
}

// The rows own their data and stay usable after the recording is changed or closed.
std::vector<Database::EventRow> DatabaseController::getEvents(std::int64_t from, std::int64_t to,
                                                              bool withData) {
    return _pimpl->call(&Database::getEventsWithTimeRange, from, to, withData);
}

std::vector<Database::EventRow> DatabaseController::getAllEvents(bool withData) {
    return _pimpl->call(&Database::getAllEvents, withData);
}

std::vector<Database::EventRow> DatabaseController::getShownEvents(std::int64_t from, std::int64_t to) {
    return _pimpl->call(&Database::getShownEvents, from, to);
}

std::uint64_t DatabaseController::getTakeCount() {
    return _pimpl->call(&Database::getTakeCount);
}

// Works on the row alone and reads nothing from the file, so a row fetched earlier can still be
// decoded after the recording is closed.
void DatabaseController::loadAccessPointListsFromEventRow(std::vector<AccessPoint*>* list,
                                                          const Database::EventRow& row) {
    _pimpl->call(&Database::loadAccessPointListsFromEventRow, list, row);
}

// Dumps

namespace {

// N is deduced from the table, so an index beyond its end gives the fallback: with five event
// names, type 255 is "Unknown.".
template <std::size_t N>
const char* getName(const char* const (&names)[N], std::size_t index, const char* unknown) {
    return index < N ? names[index] : unknown;
}

const char* getSlopeName(bool rising) {
    return rising ? "Rising" : "Falling";
}

} // namespace

void DatabaseController::getHardwareState() {
    // The lock is released once the row is returned, so logging does not hold up the recording.
    const Database::HardwareInfoRow row = _pimpl->call(&Database::getHardwareInfo);
    if (!row.valid) {
        log("Hardware Info: Invalid");
        return;
    }
    log("Hardware Info:");
    log("ID:%lld", static_cast<long long>(row.id));
    log("P:%d V:%d C:%d", row.product, row.version, row.candidate);
    log("FPGA Prot:%d V: %d", row.fpgaProtocol, row.fpgaVersion);
    log("Silicon Id:%s", row.siliconId.c_str());
    log("Support 2.4:%d, 5:%d, 900:%d, 315:%d, 433:%d SSID:%d Power:%d Rssi Zoom:%d", row.supports2p4GHz,
        row.supports5GHz, row.supports900MHz, row.supports315MHz, row.supports433MHz, row.supportsSSID,
        row.supportPower, row.supportsRssiZoom);
    for (std::size_t i = 0; i < row.attenuatorTable.size(); ++i)
        log("Atten[%d]:%f", static_cast<int>(i), row.attenuatorTable[i]);
    // The pairs refer to the calibrations in row and do not copy them.
    const std::pair<const char*, const Database::HardwareInfoRow::Calibration&> bands[] = {
        {"2.4", row.calibration2p4GHz},
        {"5", row.calibration5GHz},
        {"900", row.calibration900MHz},
        {"315", row.calibration315MHz},
        {"433", row.calibration433MHz}};
    for (const auto& [name, calibration] : bands)
        log("%s M:%f B:%f Noise:%f", name, calibration.multiplier, calibration.offset,
            calibration.noiseFloor);
    log("Power M:%f B:%f", row.calibrationPower.multiplier, row.calibrationPower.offset);
}

void DatabaseController::getAppStateInfo() {
    // Indexed by the stored digitalTriggerType, so the order matters: 3 is "A -> B", and 4 or more
    // is "Unknown".
    static constexpr const char* TYPES[] = {"Only A", "A & B", "A | B", "A -> B"};
    int number = 0;
    // The loop keeps the returned list alive to its end, while the mutex is already free in its
    // body.
    for (const Database::AppStateRow& row : _pimpl->call(&Database::getAppStateList)) {
        log("--------------------");
        // Counts the rows from 1 for the log; it is not the id.
        log("AppStateRow[%d] = ", ++number);
        log("id: %lld", static_cast<long long>(row.id));
        log("hardware id: %lld", static_cast<long long>(row.hardwareId));
        log("int. Atten Index: %d", row.internalAttenuation);
        log("Ext. Atten: %f", row.externalAttenuation);
        log("Display Mode: %s", row.spectrumMode ? "Spectrum" : "POWER");
        log("Power Time Index: %d", row.powerTimeIndex);
        log("Power Amplitude Index: %d", row.powerAmplitudeIndex);
        log("Power Trigger Position: %f", row.triggerPosition);
        log("Power Trigger Mode: %s", row.triggerModeNormal ? "Normal" : "Auto");
        log("Power Trigger Type: %s", row.triggerTypeDigital ? "Digital" : "Analog");
        log("Power Trigger Level: %f", row.analogTriggerLevel);
        log("Power Analog Slope: %s", getSlopeName(row.analogTriggerRising));
        log("Power Digital Type: %s", getName(TYPES, row.digitalTriggerType, "Unknown"));
        for (const int i : {0, 1})
            log("Power Digital Source[%d]: %d", i, row.digitalSources[i]);
        for (const int i : {0, 1})
            log("Power Digital Slope[%d]: %s", i, getSlopeName(row.digitalSlopesRising[i]));
    }
}

void DatabaseController::getEventInfo() {
    // In the order of Database::EventType, whose values are the indices.
    static constexpr const char* TYPES[] = {"App State changed.", "Clear waveform", "Rssi data received.",
                                            "Power data received.", "SSID Data Received."};
    // The data are read for their size only. getAllEvents locks, so the mutex must not be held
    // here.
    for (const Database::EventRow& row : getAllEvents(true)) {
        // Times are in milliseconds: 5250 gives 5 seconds here, and the remainder of 250 is
        // printed after the point.
        const std::time_t seconds = row.timestamp / 1000;
        std::tm time{};
        // Fills the local variable, where localtime would use a buffer shared by all threads.
        localtime_r(&seconds, &time);
        log("--------------------");
        log("Event ID: %lld", static_cast<long long>(row.id));
        // tm counts years from 1900 and months from 0, so 1 is added to the month and 1900 to the
        // year.
        log("Timestamp: %lld (%.4d-%.2d-%d %.2d:%.2d:%.2d.%.3d)", static_cast<long long>(row.timestamp),
            time.tm_year + 1900, time.tm_mon + 1, time.tm_mday, time.tm_hour, time.tm_min, time.tm_sec,
            static_cast<int>(row.timestamp % 1000));
        log("appStateIndex: %lld", static_cast<long long>(row.appStateId));
        log("Type: %s", getName(TYPES, row.type, "Unknown."));
        log("Data: %u bytes", static_cast<unsigned>(row.data.size()));
    }
}
