/*
 * Turns settings, hardware data and measurements into rows of an SQLite file and reads them back
 * as plain structs. The public methods encode values and choose conditions, and Database_pimpl
 * holds the connection and runs the SQL. A recording starts with createNew or openDatabase. A new
 * one gets its hardware row and then its settings row before any measurement, because events are
 * tied to the current settings row and that row to the hardware. Levels are stored as single
 * bytes, so they can be turned back into dBm only with the calibration in the hardware row.
 */
#include "analyser/recording/Database.h"

#include "analyser/accessory/AccessPointRecords.h"
#include "analyser/recording/Database_pimpl.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "analyser/state/Bytes.h"
#include "engine/base/Log.h"

#include <sqlite3.h>

#include <algorithm>
#include <utility>

Database::Database() : _pimpl(new Database_pimpl) {}

// Defined here and not in the header, where Database_pimpl is incomplete and unique_ptr could not
// delete it.
Database::~Database() = default;

// Files

bool Database::createNew(const std::string& path) {
    // These flags also open a file that exists already, with its contents, so a caller that wants
    // an empty recording removes the old file first.
    if (!_pimpl->open(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE))
        return false;
    // Live data need neither survive the machine nor be wiped from the disk.
    _pimpl->execute("PRAGMA synchronous = OFF; PRAGMA secure_delete = OFF");
    // Tells a recording of a real accessory from one of the demo; belongsToPresentAccessory
    // compares it with the present state.
    _pimpl->markAsMeasured(AppState::sharedInstance()->misc.isAccessoryConnected);
    if (_pimpl->createTables()) {
        _pimpl->log("Inserting a value into MyTable ...");
        reinitializeDatabase();
    }
    // Without settings nothing that is recorded can be read.
    if (_pimpl->appStateId > 0)
        return true;
    closeDatabase();
    return false;
}

// Compares the last hardware row with the accessory's state. A missing or invalid row gives false.
// Versions and calibration are not compared, so a change in these alone keeps the recording.
bool Database::belongsToPresentAccessory() {
    AppState& state = *AppState::sharedInstance();
    const AccessoryInfo info = state.getAccessoryInfo();
    const HardwareInfoRow row = getHardwareInfo();
    return _pimpl->isMeasured() == state.misc.isAccessoryConnected && row.valid &&
           row.product == info.productId && row.siliconId == info.siliconId.data() &&
           row.supports900MHz == info.supports900MHz && row.supports433MHz == info.supports433MHz &&
           row.supports315MHz == info.supports315MHz;
}

bool Database::openDatabase(const std::string& path) {
    takeFailure(); // of another file
    // Without SQLITE_OPEN_CREATE a missing file is an error and no empty one appears under its
    // name.
    if (!_pimpl->open(path, SQLITE_OPEN_READWRITE))
        return false;
    // The tables are checked first, as the check of the events reads from them. A file that fails
    // either check is closed again, so that another can be opened.
    if (_pimpl->hasOrdinaryTables() && _pimpl->hasFiniteEvents())
        return true;
    engine::log("%s is no recording", path.c_str());
    closeDatabase();
    return false;
}

void Database::closeDatabase() {
    _pimpl->closeConnection();
}

bool Database::flush() {
    return _pimpl->commit();
}

std::string Database::takeFailure() {
    _pimpl->commitWhenDue(); // nothing else may come for long
    // The exchange leaves the text empty, so one failure is reported once.
    return std::exchange(_pimpl->failure, {});
}

void Database::setQuiet(bool quiet) {
    _pimpl->isQuiet = quiet;
}

// Deletes all rows and starts again with the present hardware and settings. The transaction begins
// before the deletion, so the old rows go and the new ones come in one commit, which
// updateAppState makes through flush. The hardware row comes before the settings row, which refers
// to it by hardware_id.
void Database::reinitializeDatabase() {
    if (!_pimpl->connection)
        return;
    _pimpl->begin();
    clearAllTablesInDatabase();
    _pimpl->execute(Database_pimpl::INSERT_INFO);
    updateHardware();
    updateAppState(true);
}

void Database::clearAllTablesInDatabase() {
    if (_pimpl->connection)
        _pimpl->deleteRows();
}

// Writing

namespace {

AccessoryInfo::Calibration getCalibration(const AccessoryInfo& info, Database::SpectrumBand band) {
    // Recordings have one calibration for 5 and 6 GHz.
    const AccessoryInfo::BandIndex index = getBand(band).index;
    return info.bandCalibration[index == AccessoryInfo::INDEX_6GHZ ? AccessoryInfo::INDEX_5GHZ : index];
}

/// One byte for each level; 0 for all while there is no calibration.
void encodeLevels(const float* values, std::size_t count, const AccessoryInfo::Calibration& calibration,
                  std::uint8_t* codes) {
    // The inverse of code * multiplier + offset, rounded. With offset -100 and multiplier 0.5, -60
    // dBm gives (-60 + 100) / 0.5 = 80, and -110 gives -20, stored as 0. The limit of 255 is
    // applied before the cast, as converting a float outside the byte's range is undefined. NaN
    // fails the comparison and becomes 0 too.
    std::transform(values, values + count, codes, [&calibration](float value) {
        const float code = (value - calibration.offset) / calibration.multiplier;
        return code > 0.0f ? static_cast<std::uint8_t>(std::min(code, 255.0f) + 0.5f) : std::uint8_t{0};
    });
}

} // namespace

// Adds a row and leaves earlier ones alone, so older settings rows keep the hardware they were
// recorded with. getHardwareInfo reads the newest.
void Database::updateHardware() {
    if (_pimpl->connection && !_pimpl->insertHardwareInfoValuesFromAppState())
        _pimpl->log("Error logging Hardware Info");
}

// Adds a settings row and makes it the one for later events. When the insertion fails or the id
// cannot be read, appStateId keeps its old value and events stay with the former settings.
void Database::updateAppState(bool withEvent) {
    if (!_pimpl->connection)
        return;
    if (!_pimpl->insertAppStateValues()) {
        _pimpl->log("Error logging app state");
        return;
    }
    // Events must never name a row that a full disk takes back.
    flush();
    // Ids grow with each insertion, so the highest is that of the row just added.
    const std::int64_t id = _pimpl->getNumber("SELECT MAX(id) FROM APP_STATE");
    if (id < 0)
        return;
    // Set before the event is inserted, so that the event already belongs to the new settings.
    _pimpl->appStateId = id;
    if (withEvent) {
        BigEndianWriter payload;
        payload.put(id);
        _pimpl->insertEvent(EVENT_APP_STATE_CHANGED, payload.take());
    }
}

void Database::addClearWaveFormsEvent() {
    if (_pimpl->connection)
        _pimpl->insertEvent(EVENT_CLEAR_WAVEFORM, {});
}

// The band only selects the calibration and is not stored in the event; a reader finds it in the
// settings row, which must therefore be up to date before a sweep of another band is added.
void Database::addRssiDataEvent(const float* values, unsigned count, SpectrumBand band) {
    if (!_pimpl->connection)
        return;
    std::vector<std::uint8_t> codes(count);
    encodeLevels(values, count, getCalibration(AppState::sharedInstance()->getAccessoryInfo(), band),
                 codes.data());
    _pimpl->insertEvent(EVENT_RSSI_DATA, codes);
}

void Database::addPowerMeterDataEvent(const float* values, unsigned count, bool flag) {
    if (!_pimpl->connection)
        return;
    // The flag takes the first byte and the levels follow, so 3 levels make 4 bytes. The sum is
    // formed in size_t, because in unsigned the largest count would wrap to 0.
    std::vector<std::uint8_t> codes(1 + std::size_t{count});
    codes[0] = flag;
    encodeLevels(values, count, AppState::sharedInstance()->getAccessoryInfo().powerCalibration,
                 codes.data() + 1);
    _pimpl->insertEvent(EVENT_POWER_DATA, codes);
}

void Database::addAccessPointsReceivedEvent(const std::vector<AccessPoint*>& list) {
    if (_pimpl->connection)
        _pimpl->insertEvent(EVENT_SSID_DATA, encodeAccessPoints(list));
}

void Database::removeEventsWithTimeRange(std::int64_t from, std::int64_t to) {
    if (_pimpl->connection)
        _pimpl->removeEvents(from, to);
}

// Reading

namespace {

// The timeline is laid out between the first and the last time, so both must be ones that a clock shows.
const std::string FROM_EVENTS = " FROM EVENTS NOT INDEXED WHERE timestamp BETWEEN 0 AND 253402300799999";

// Without rows this gives a default one, whose id of -1 means that there is no such row.
template <class Row>
Row getLast(std::vector<Row> rows) {
    return rows.empty() ? Row() : std::move(rows.back());
}

} // namespace

Database::HardwareInfoRow Database::getHardwareInfo() {
    return getLast(_pimpl->getHardwareInfos("true", {}));
}

Database::HardwareInfoRow Database::getHardwareInfoWithId(std::int64_t id) {
    return getLast(_pimpl->getHardwareInfos("rowid = ?", {id}));
}

std::vector<Database::AppStateRow> Database::getAppStateList() {
    return _pimpl->getAppStates("true", {});
}

Database::AppStateRow Database::getAppStateWithId(std::int64_t id) {
    return getLast(_pimpl->getAppStates("rowid = ?", {id}));
}

std::vector<Database::EventRow> Database::getAllEvents(bool withData) {
    return _pimpl->getEvents("true", {}, withData);
}

std::vector<Database::EventRow> Database::getEventsWithAppStateId(std::int64_t id, bool withData) {
    return _pimpl->getEvents("appstate_index = ?", {id}, withData);
}

std::vector<Database::EventRow> Database::getEventsWithTimeRange(std::int64_t from, std::int64_t to,
                                                                 bool withData) {
    return _pimpl->getEvents(from, to, "true", withData);
}

std::vector<Database::EventRow> Database::getEventsWithAppStateIdAndTimeRange(std::int64_t id,
                                                                              std::int64_t from,
                                                                              std::int64_t to,
                                                                              bool withData) {
    // This overload takes a condition without values to bind, so the id is written into the text;
    // as an integer it needs no quoting.
    return _pimpl->getEvents(from, to, "appstate_index = " + std::to_string(id), withData);
}

std::vector<Database::EventRow> Database::getEventsWithEventType(int type, bool withData) {
    return _pimpl->getEvents("event_type = ?", {type}, withData);
}

std::vector<Database::EventRow> Database::getShownEvents(std::int64_t from, std::int64_t to) {
    return _pimpl->getShownEvents(from, to);
}

std::uint64_t Database::getTakeCount() {
    // The time index is built from the open file, hence the test for a connection.
    return _pimpl->connection ? _pimpl->getTimeIndex().getTakeCount() : 0;
}

Database::EventRow Database::getEventWithId(std::int64_t id) {
    return getLast(_pimpl->getEvents("id = ?", {id}, true));
}

std::int64_t Database::getMaxTimestamp() {
    return _pimpl->getNumber("SELECT MAX(timestamp)" + FROM_EVENTS);
}

std::int64_t Database::getMinTimestamp() {
    return _pimpl->getNumber("SELECT MIN(timestamp)" + FROM_EVENTS);
}

// The row must have been read with its data, or there is nothing to decode. Events of other types
// leave the list as it is.
void Database::loadAccessPointListsFromEventRow(std::vector<AccessPoint*>* list, const EventRow& row) {
    if (row.type != EVENT_SSID_DATA)
        return;
    decodeAccessPoints(row.data.data(), row.data.size(), list);
    for (AccessPoint* accessPoint : *list)
        accessPoint->timestamp = row.timestamp;
}

// Row changes

void Database::setRowChangedCallback(RowChangedCallback callback) {
    _pimpl->rowChanged = std::move(callback);
}

Database::RowChangedCallback Database::getRowChangedCallback() {
    return _pimpl->rowChanged;
}

void Database::row_changed(void* context, int operation, const char* databaseName, const char* tableName,
                           long long rowId) {
    const char* name = operation == SQLITE_DELETE   ? "SQLITE_DELETE"
                       : operation == SQLITE_INSERT ? "SQLITE_INSERT"
                       : operation == SQLITE_UPDATE ? "SQLITE_UPDATE"
                                                    : "UNKNOWN";
    engine::log(" %s on database '%s' table '%s' rowid %lld", name, databaseName, tableName, rowId);
    // The context must have been passed as a Database*, since a cast from void* cannot check or
    // adjust the type.
    auto* database = static_cast<Database*>(context);
    if (database && database->_pimpl->rowChanged)
        database->_pimpl->rowChanged(database, 0, rowId);
}
