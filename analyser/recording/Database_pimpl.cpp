/*
 * Keeps a recording in four SQLite tables, written from the app's current state and read back as
 * plain structs. insertEvent opens a transaction when there is none and leaves it to
 * commitWhenDue, so that many events share one commit. Reading goes through select, which binds
 * the values and hands each row to a row reader; for a time range, the index of ids and timestamps
 * first tells which rows to visit. That index is kept up by hand for this connection's inserts and
 * removals, and made anew when another connection has changed the file.
 */
#include "analyser/recording/Database_pimpl.h"

#include "analyser/state/AppState.h"
#include "analyser/state/Bytes.h"
#include "engine/base/Log.h"

#include <sqlite3.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <limits>
#include <string_view>
#include <utility>

using namespace std::chrono_literals;

namespace {

// Counts from the first event of a transaction, not from the last: with events at 0, 200, 400 and
// 600 ms, the one at 600 ms brings the commit of all four.
constexpr auto COMMIT_INTERVAL = 500ms;
// Bytes. The longest event, a report of 65,535 access points, has 4.5 million.
constexpr int LONGEST_VALUE = 5000000;
constexpr std::size_t LONGEST_SWEEP = 769;   // one more than any band can hold, so that it shows
constexpr std::size_t MOST_BYTES = 64 << 20; // read at once; a minute seldom has one
constexpr std::size_t MOST_EVENTS = 200000;  // the same; a minute has a few thousand

// Insertions name no columns, and the row readers take SELECT * from left to right, so a column
// that is moved or added here must be moved or added in both. A table that exists already keeps
// the columns it has.
constexpr const char* CREATE_TABLES = R"(
CREATE TABLE IF NOT EXISTS INFO (type TEXT PRIMARY KEY, value TEXT);
CREATE TABLE IF NOT EXISTS HARDWARE_INFO (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    product TINYINT(4), version TINYINT(4), candidate TINYINT(4),
    fpga_protocol TINYINT(4), fpga_version TINYINT(4),
    silicon_id TEXT, calib_attenuation BLOB,
    calib_2p4GHz_multiplier REAL, calib_2p4GHz_offset REAL, calib_2p4GHz_noise_floor REAL,
    calib_5GHz_multiplier REAL, calib_5GHz_offset REAL, calib_5GHz_noise_floor REAL,
    calib_900MHz_multiplier REAL, calib_900MHz_offset REAL, calib_900MHz_noise_floor REAL,
    calib_315MHz_multiplier REAL, calib_315MHz_offset REAL, calib_315MHz_noise_floor REAL,
    calib_433MHz_multiplier REAL, calib_433MHz_offset REAL, calib_433MHz_noise_floor REAL,
    calib_power_multiplier REAL, calib_power_offset REAL,
    support_2p4GHz TINYINT(1), support_5GHz TINYINT(1),
    support_900MHz TINYINT(1), support_315MHz TINYINT(1), support_433MHz TINYINT(1),
    support_ssid TINYINT(1), support_power TINYINT(1), support_rssi_zoom TINYINT(1),
    support_6E TINYINT(1));
CREATE TABLE IF NOT EXISTS APP_STATE (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    hardware_id INTEGER,
    internal_atten_index TINYINT(4) NOT NULL, external_atten REAL NOT NULL,
    display_mode TINYINT(1) NOT NULL, spectrum_band TINYINT(3),
    power_time_index TINYINT(4), power_amplitude_index TINYINT(4),
    power_trigger_position REAL, power_trigger_mode TINYINT(1), power_trigger_type TINYINT(1),
    power_analog_level REAL, power_analog_slope TINYINT(1), power_digital_type TINYINT(1),
    power_digital_source1 TINYINT(2), power_digital_slope1 TINYINT(1),
    power_digital_source2 TINYINT(2), power_digital_slope2 TINYINT(1));
CREATE TABLE IF NOT EXISTS EVENTS (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    timestamp INTEGER NOT NULL, event_type TINYINT(4) NOT NULL, appstate_index INTEGER NOT NULL,
    data BLOB);
)";

// SQLite makes sqlite_sequence with the first AUTOINCREMENT table, so on a new file this must run
// after CREATE_TABLES. Emptying it lets the ids start at 1 again.
const std::string DELETE_ROWS =
    "DELETE FROM INFO; DELETE FROM HARDWARE_INFO; DELETE FROM APP_STATE; DELETE FROM EVENTS;"
    "DELETE FROM sqlite_sequence;";

// A virtual table has no root page, and a generated column counts as hidden.
constexpr const char* COUNT_ORDINARY_TABLES = R"(
SELECT COUNT(DISTINCT UPPER(entry.name)) FROM sqlite_master AS entry
WHERE entry.type = 'table' AND entry.rootpage > 0
    AND UPPER(entry.name) IN ('INFO', 'HARDWARE_INFO', 'APP_STATE', 'EVENTS')
    AND NOT EXISTS (SELECT 1 FROM pragma_table_xinfo(entry.name) WHERE hidden <> 0 OR UPPER(name) = 'ROWID')
)";

// Settings and accessories are found by the number of their row.
constexpr const char* COUNT_MISPLACED_ROWS = R"(
SELECT (SELECT COUNT(*) FROM APP_STATE NOT INDEXED WHERE id IS NOT rowid) +
    (SELECT COUNT(*) FROM HARDWARE_INFO NOT INDEXED WHERE id IS NOT rowid)
)";

// Engineers add indices to their recordings. What is read does not depend on them.
const std::string SELECT_EVENTS = "SELECT * FROM EVENTS NOT INDEXED WHERE ";
// The placeholders are first id, last id, from and to, all inclusive. The ids let SQLite go
// straight to the rows; timestamps are still compared, as rows of another time can lie between two
// ids.
const std::string IN_TIME_RANGE = "rowid BETWEEN ? AND ? AND timestamp BETWEEN ? AND ?";

/// Recordings come from other people: nothing that a file brings along is run.
void distrust(sqlite3* connection) {
    sqlite3_db_config(connection, SQLITE_DBCONFIG_DEFENSIVE, 1, nullptr);
    for (const int option :
         {SQLITE_DBCONFIG_TRUSTED_SCHEMA, SQLITE_DBCONFIG_ENABLE_VIEW, SQLITE_DBCONFIG_ENABLE_TRIGGER})
        sqlite3_db_config(connection, option, 0, nullptr);
    sqlite3_drop_modules(connection, nullptr);
    sqlite3_limit(connection, SQLITE_LIMIT_LENGTH, LONGEST_VALUE);
}

/// What a crash has left beside a file is played back. But such a journal can name another file, which SQLite
/// then removes, and a pipe would never answer.
bool isHarmless(const std::filesystem::path& journal) {
    constexpr std::string_view MARK = "\xD9\xD5\x05\xF9\x20\xA1\x63\xD7"; // behind that name
    std::error_code ignored;
    // Looks at a link itself, so a link is neither regular nor missing, and is refused. So is a
    // path whose type cannot be found out.
    const std::filesystem::file_type type = std::filesystem::symlink_status(journal, ignored).type();
    // Stays zero when the journal is missing or shorter than eight bytes, since nothing is read
    // then. Zeros differ from the mark, so both cases pass.
    std::array<char, MARK.size()> end{};
    if (type == std::filesystem::file_type::regular)
        std::ifstream(journal, std::ios::binary).seekg(-8, std::ios::end).read(end.data(), end.size());
    else if (type != std::filesystem::file_type::not_found)
        return false;
    return std::string_view(end.data(), end.size()) != MARK;
}

} // namespace

const std::string Database_pimpl::INSERT_INFO =
    "INSERT INTO INFO VALUES ('version', 1), ('created', STRFTIME('%Y-%m-%d %H:%M:%f', 'NOW')),"
    "('OS', 'Mac OS X');";

// Connection

bool Database_pimpl::open(const std::string& path, int flags) {
    if (connection)
        return false;
    // SQLite usually hands back a connection even when opening fails. It holds the message that
    // fail reads, and has to be closed like a working one.
    if (sqlite3_open_v2(path.c_str(), &connection, flags, nullptr) == SQLITE_OK) {
        distrust(connection);
        // Both journals are looked at before the first statement runs, because SQLite plays one
        // back when it first reads the file. A refusal is only logged, and leaves failure as it
        // was.
        const char* file = sqlite3_db_filename(connection, "main");
        if (!isHarmless(sqlite3_filename_journal(file)) || !isHarmless(sqlite3_filename_wal(file)))
            log(path + " is not opened with the journal beside it");
        else if (execute("PRAGMA cell_size_check = ON"))
            return true;
    } else {
        fail("Cannot open " + path);
    }
    closeConnection();
    return false;
}

void Database_pimpl::closeConnection() {
    // sqlite3_close refuses a connection that still has a prepared statement, so the kept
    // insertion goes first.
    _eventInsertion.reset();
    commit();
    sqlite3_close(connection);
    connection = nullptr;
    appStateId = 0;
    _indexedVersion.reset();
}

bool Database_pimpl::execute(const std::string& statements) {
    if (sqlite3_exec(connection, statements.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK)
        return true;
    fail();
    return false;
}

bool Database_pimpl::execute(Statement& statement, const char* complaint) {
    if (statement.step() == SQLITE_DONE)
        return true;
    // Must come before fail, which sets failure and thereby silences log.
    log(complaint);
    fail();
    return false;
}

bool Database_pimpl::createTables() {
    log("Creating Info Table ...");
    if (!execute(CREATE_TABLES + DELETE_ROWS))
        return false;
    log("Created Info Table.");
    return true;
}

void Database_pimpl::deleteRows() {
    execute(DELETE_ROWS);
    // A connection's own changes do not move its data version, so without this getTimeIndex would
    // go on using the entries of deleted rows.
    _indexedVersion.reset();
}

bool Database_pimpl::hasOrdinaryTables() {
    // Pages that name each other have no end, also those with the statistics that SQLite reads by itself.
    constexpr int MOST_STEPS = 10000000;
    // Returning 1 interrupts the query that has taken this many steps. getNumber then gives -1,
    // which is neither the 4 nor the 0 expected below.
    sqlite3_progress_handler(
        connection, MOST_STEPS, [](void*) { return 1; }, nullptr);
    // The order matters: rows are looked at only once the tables are known to be ordinary. The
    // last query is there to fail if EVENTS has no id; its result is not used.
    const bool hasTables = getNumber(COUNT_ORDINARY_TABLES) == 4 && getNumber(COUNT_MISPLACED_ROWS) == 0 &&
                           execute("SELECT rowid + id FROM EVENTS LIMIT 1");
    sqlite3_progress_handler(connection, 0, nullptr, nullptr);
    return hasTables;
}

// getTimeIndex leaves the version unset when a read fails or the ids do not ascend, and that is
// the answer here.
bool Database_pimpl::hasFiniteEvents() {
    getTimeIndex();
    return _indexedVersion.has_value();
}

void Database_pimpl::markAsMeasured(bool isMeasured) {
    execute(isMeasured ? "PRAGMA user_version = 1" : "PRAGMA user_version = 0");
}

bool Database_pimpl::isMeasured() {
    return getNumber("PRAGMA user_version") != 0;
}

// Failures

void Database_pimpl::log(const std::string& line) const {
    if (!isQuiet && failure.empty())
        engine::log("%s", line.c_str());
}

void Database_pimpl::fail(const std::string& text) {
    // Copied at once, as the next call on the connection can overwrite SQLite's text. A later
    // failure replaces one not yet taken, but is not logged.
    const std::string reason = sqlite3_errmsg(connection);
    log(text + ": " + reason);
    failure = reason;
}

// Transactions

void Database_pimpl::begin() {
    // SQLite itself ends a transaction when the disk is full.
    if (!connection || !sqlite3_get_autocommit(connection))
        return;
    execute("BEGIN");
    _commitDue = std::chrono::steady_clock::now() + COMMIT_INTERVAL;
}

// Having nothing to commit counts as success, so true means that no change is left waiting.
bool Database_pimpl::commit() {
    if (!connection || sqlite3_get_autocommit(connection))
        return true;
    _commitDue = std::chrono::steady_clock::now() + COMMIT_INTERVAL; // of another try, should this one fail
    return execute("COMMIT");
}

void Database_pimpl::commitWhenDue() {
    if (std::chrono::steady_clock::now() >= _commitDue)
        commit();
}

void Database_pimpl::rollBack() {
    if (!sqlite3_get_autocommit(connection))
        execute("ROLLBACK");
}

// Writing

namespace {

// For EVENTS, NULL and 4 this gives INSERT INTO EVENTS VALUES (NULL, ?, ?, ?, ?). NULL in the
// place of the id makes SQLite choose the next one.
std::string makeInsertion(const std::string& table, const std::string& firstValues, int parameters) {
    std::string text = "INSERT INTO " + table + " VALUES (" + firstValues;
    for (int i = 0; i < parameters; ++i)
        text += ", ?";
    return text + ")";
}

// Fills three placeholders in either case, or the values after it would land in the wrong columns.
// SQLite stores NaN as NULL.
void putCalibration(Statement& row, bool isSupported, const AccessoryInfo::Calibration& calibration) {
    if (isSupported && !std::isnan(calibration.multiplier))
        row.put(calibration.multiplier, calibration.offset, calibration.noiseFloor);
    else
        row.put(NAN, NAN, NAN);
}

// The bands below 1 GHz share one entry in the settings, and sub1GHzBand tells them apart: with 2,
// the result lies two past FirstSub1GHz.
Database::SpectrumBand getDisplayedBand(const SpectrumSettings& settings) {
    const Database::SpectrumBand band = getBand(settings.frequencyBand).recorded;
    return band == Database::SpectrumBand::FirstSub1GHz
               ? Database::SpectrumBand(static_cast<int>(band) + settings.sub1GHzBand)
               : band;
}

} // namespace

bool Database_pimpl::insertHardwareInfoValuesFromAppState() {
    const AccessoryInfo info = AppState::sharedInstance()->getAccessoryInfo();
    const std::string siliconId = info.siliconId.data();
    BigEndianWriter attenuators;
    for (const float step : info.attenuatorTable)
        attenuators.put(step);
    const std::vector<std::uint8_t> attenuatorTable = attenuators.take();
    const AccessoryInfo::Calibration& sub1GHz = info.bandCalibration[AccessoryInfo::INDEX_SUB1GHZ];
    const AccessoryInfo::Calibration& power = info.powerCalibration;
    const bool hasPower = !std::isnan(power.multiplier);
    const bool reportsAccessPoints = info.ssidCapabilityFlags[AccessoryInfo::INDEX_2P4GHZ] ||
                                     info.ssidCapabilityFlags[AccessoryInfo::INDEX_5GHZ] || info.supportsSSID;

    // The 33 are 7 values about the device, 3 for each of 5 bands, 2 for power and 9 flags. The
    // puts below follow the order of the columns.
    Statement row(connection, makeInsertion("HARDWARE_INFO", "NULL", 33));
    row.put(info.productId, info.version, info.candidate, info.fpgaProtocol, info.fpgaVersion, siliconId,
            attenuatorTable);
    putCalibration(row, true, info.bandCalibration[AccessoryInfo::INDEX_2P4GHZ]);
    putCalibration(row, true, info.bandCalibration[AccessoryInfo::INDEX_5GHZ]);
    // One calibration serves these three bands, and is stored only for those that the accessory
    // supports.
    putCalibration(row, info.supports900MHz, sub1GHz);
    putCalibration(row, info.supports315MHz, sub1GHz);
    putCalibration(row, info.supports433MHz, sub1GHz);
    row.put(power.multiplier, hasPower ? power.offset : NAN);
    row.put(info.supports2p4GHz, info.supports5GHz, info.supports900MHz, info.supports315MHz,
            info.supports433MHz, reportsAccessPoints, info.supportPower, info.supportsRssiZoom,
            info.supports6E);
    return execute(row, "Error inserting row for Hardware Info table");
}

// The row refers to the newest row of HARDWARE_INFO, which must therefore be inserted first;
// without one, MAX gives NULL. appStateId, which insertEvent writes with its events, is not
// changed here.
bool Database_pimpl::insertAppStateValues() {
    AppState& state = *AppState::sharedInstance();
    const CommonSettings& common = state.commonSettings;
    const PowerSettings& power = state.powerSettings;
    // The demo's levels are shown without attenuation.
    const bool isAttenuated = state.misc.isAccessoryConnected;
    const bool hasAttenuator = isAttenuated && !state.getAccessoryInfo().attenuatorTable.empty();

    Statement row(connection, makeInsertion("APP_STATE", "NULL, (SELECT MAX(id) FROM HARDWARE_INFO)", 16));
    row.put(hasAttenuator ? common.internalAttenuation.get() : 0,
            isAttenuated ? common.externalAttenuation.get() : 0.0f, common.spectrumMode.get());
    // Either branch puts 13 values after the first 3, which makes 16. Those of the mode not in use
    // are fillers: a -1 comes back as 255 when takeByte reads it.
    if (common.spectrumMode) {
        row.put(static_cast<int>(getDisplayedBand(state.spectrumSettings)), -1, -1, 0.0f);
        row.put(0, 0, 0.0f, 0, 0, 0, 0, 0, 0);
    } else {
        row.put(0, power.timeScaleIndex.get(), power.amplitudeScaleIndex.get(), power.triggerDelay.get());
        // The first two flags are stored the other way round than the settings have them: 1 means
        // not automatic, and not analog.
        row.put(!power.autoMode, !power.analogTriggerMode, power.analogTriggerLevel.get(),
                power.analogTriggerRising.get(), power.digitalTriggerType.get(), power.digitalSourceA.get(),
                power.digitalSourceASlopeRising.get(), power.digitalSourceB.get(),
                power.digitalSourceBSlopeRising.get());
    }
    return execute(row, "Error inserting row for App State table");
}

void Database_pimpl::insertEvent(Database::EventType type, const std::vector<std::uint8_t>& data) {
    begin();
    if (!_eventInsertion)
        _eventInsertion = std::make_unique<Statement>(connection, makeInsertion("EVENTS", "NULL", 4));
    const std::int64_t now = AppState::getTimestamp();
    _eventInsertion->put(now, type, appStateId, data);
    // After a failed insertion, sqlite3_last_insert_rowid would still give an earlier row, so the
    // index learns only of rows that were written.
    if (execute(*_eventInsertion, "Error inserting row for Events table"))
        _timeIndex.add(sqlite3_last_insert_rowid(connection), now);
    // A statement has to be reset before it can take new values, also after a step that failed.
    _eventInsertion->reset();
    commitWhenDue();
}

// Reading

namespace {

// Each take moves on to the next column, so these lines follow the order of CREATE_TABLES and none
// can be left out, even for a value that nobody needs.
Database::HardwareInfoRow getHardwareInfoRowFromStatement(Statement& columns) {
    Database::HardwareInfoRow row;
    row.id = columns.takeInteger();
    row.valid = true;
    for (std::uint8_t* value :
         {&row.product, &row.version, &row.candidate, &row.fpgaProtocol, &row.fpgaVersion})
        *value = static_cast<std::uint8_t>(columns.takeInteger());
    row.siliconId = columns.takeText().substr(0, AccessoryInfo().siliconId.size() - 1);
    const std::vector<std::uint8_t> attenuators = columns.takeBytes();
    BigEndianReader steps(attenuators.data(), attenuators.size());
    for (float& step : row.attenuatorTable)
        steps.get(step);
    for (auto* calibration : {&row.calibration2p4GHz, &row.calibration5GHz, &row.calibration900MHz,
                              &row.calibration315MHz, &row.calibration433MHz}) {
        calibration->multiplier = columns.takeReal();
        calibration->offset = columns.takeReal();
        calibration->noiseFloor = columns.takeReal();
    }
    row.calibrationPower.multiplier = columns.takeReal();
    row.calibrationPower.offset = columns.takeReal();
    // Only the low byte decides: 1 and 255 are true, 256 is false.
    for (bool* flag :
         {&row.supports2p4GHz, &row.supports5GHz, &row.supports900MHz, &row.supports315MHz,
          &row.supports433MHz, &row.supportsSSID, &row.supportPower, &row.supportsRssiZoom, &row.supports6E})
        *flag = (columns.takeInteger() & 0xFF) != 0;
    return row;
}

Database::AppStateRow getAppStateRowFromStatement(Statement& columns) {
    const auto takeByte = [&columns] { return static_cast<std::uint8_t>(columns.takeInteger()); };
    // Stricter than the test for spectrumMode below: 2 is false here, but true there.
    const auto isOne = [&columns] { return columns.takeInteger() == 1; };
    Database::AppStateRow row;
    row.id = columns.takeInteger();
    row.hardwareId = columns.takeInteger();
    row.internalAttenuation = takeByte();
    row.externalAttenuation = columns.takeReal();
    row.spectrumMode = columns.takeInteger() != 0;
    // Checked in full width before the cast, so that 256 cannot pass for 0. A value out of range
    // leaves the default of the row, but is taken all the same to stay in step with the columns.
    const std::int64_t band = columns.takeInteger();
    if (band >= 0 && band <= static_cast<int>(Database::SpectrumBand::Band6GHz))
        row.spectrumBand = Database::SpectrumBand(band);
    row.powerTimeIndex = takeByte();
    row.powerAmplitudeIndex = takeByte();
    row.triggerPosition = columns.takeReal();
    row.triggerModeNormal = isOne();
    row.triggerTypeDigital = isOne();
    row.analogTriggerLevel = columns.takeReal();
    row.analogTriggerRising = isOne();
    const std::int64_t digitalType = columns.takeInteger();
    if (digitalType >= 0 && digitalType <= PowerSettings::TRIGGER_A_THEN_B)
        row.digitalTriggerType = static_cast<std::uint8_t>(digitalType);
    for (const std::size_t i : {0, 1}) {
        row.digitalSources[i] = takeByte();
        row.digitalSlopesRising[i] = isOne();
    }
    return row;
}

Database::EventRow getEventRowFromStatement(Statement& columns, bool withData) {
    Database::EventRow row;
    row.id = columns.takeInteger();
    row.timestamp = columns.takeInteger();
    const auto type = static_cast<std::uint8_t>(columns.takeInteger());
    if (type <= Database::EVENT_SSID_DATA)
        row.type = Database::EventType(type);
    row.appStateId = columns.takeInteger();
    // The type decides how much may be read, so it is settled before the data is taken.
    if (withData)
        row.data = columns.takeBytes(row.type == Database::EVENT_RSSI_DATA ? LONGEST_SWEEP : LONGEST_VALUE);
    return row;
}

} // namespace

template <class Read>
auto Database_pimpl::select(const std::string& query, std::initializer_list<std::int64_t> values, Read read) {
    std::vector<decltype(read(std::declval<Statement&>()))> rows;
    if (!connection)
        return rows;
    // Done before the query starts, so an overdue commit is also made when events have stopped
    // coming and only reads go on.
    commitWhenDue();
    Statement statement(connection, query);
    for (const std::int64_t value : values)
        statement.put(value);
    int result = statement.step();
    // Rows read before an error are still returned; the caller can tell only by failure that some
    // may be lacking.
    for (; result == SQLITE_ROW; result = statement.step()) {
        // MAX over an empty table gives one row that holds NULL. Skipping it leaves the result
        // empty, which getNumber turns into -1.
        if (!statement.isNull(0))
            rows.push_back(read(statement));
    }
    if (result != SQLITE_DONE)
        fail("Error preparing statement");
    return rows;
}

std::int64_t Database_pimpl::getNumber(const std::string& query) {
    const auto numbers = select(query, {}, [](Statement& row) { return row.takeInteger(); });
    return numbers.empty() ? -1 : numbers.front();
}

// The condition becomes part of the SQL text and only the values are bound, so whatever comes from
// outside belongs in the values.
std::vector<Database::HardwareInfoRow>
Database_pimpl::getHardwareInfos(const std::string& condition, std::initializer_list<std::int64_t> values) {
    return select("SELECT * FROM HARDWARE_INFO NOT INDEXED WHERE " + condition, values,
                  getHardwareInfoRowFromStatement);
}

std::vector<Database::AppStateRow> Database_pimpl::getAppStates(const std::string& condition,
                                                                std::initializer_list<std::int64_t> values) {
    return select("SELECT * FROM APP_STATE NOT INDEXED WHERE " + condition, values,
                  getAppStateRowFromStatement);
}

std::vector<Database::EventRow> Database_pimpl::getEvents(const std::string& condition,
                                                          std::initializer_list<std::int64_t> values,
                                                          bool withData) {
    return select(SELECT_EVENTS + condition, values,
                  [withData](Statement& row) { return getEventRowFromStatement(row, withData); });
}

// Time ranges

const TimeIndex& Database_pimpl::getTimeIndex() {
    // Changes when another connection commits, but not with writes of this one. It is read before
    // the events: should someone commit in between, the version kept is already outdated, and the
    // next call reads them again.
    const std::int64_t version = getNumber("PRAGMA data_version");
    // A negative version means that the query failed; an index made earlier is then kept.
    if (_indexedVersion && (version == *_indexedVersion || version < 0))
        return _timeIndex;
    _timeIndex.clear();
    // Stays unset if the reading below breaks off, so a partial index is made anew at the next
    // call.
    _indexedVersion.reset();
    Statement events(connection, "SELECT rowid, timestamp FROM EVENTS NOT INDEXED ORDER BY rowid");
    int result = events.step();
    std::int64_t lastId = std::numeric_limits<std::int64_t>::min();
    for (; result == SQLITE_ROW; result = events.step()) {
        const std::int64_t id = events.takeInteger();
        if (id <= lastId) { // pages that name each other have no end
            log("Error reading events: they come in no order");
            return _timeIndex;
        }
        _timeIndex.add(lastId = id, events.takeInteger());
    }
    if (result == SQLITE_DONE)
        _indexedVersion = version;
    else
        fail();
    return _timeIndex;
}

// The condition is joined with AND and without parentheses: one that contains OR needs its own, or
// it would reach outside the time range. Events come range by range as the index gives them, and
// are not sorted by time.
std::vector<Database::EventRow> Database_pimpl::getEvents(std::int64_t from, std::int64_t to,
                                                          const std::string& condition, bool withData) {
    std::vector<Database::EventRow> events;
    if (!connection)
        return events;
    for (const auto& [first, last] : getTimeIndex().findIds(from, to)) {
        auto found = getEvents(IN_TIME_RANGE + " AND " + condition, {first, last, from, to}, withData);
        std::move(found.begin(), found.end(), std::back_inserter(events));
    }
    return events;
}

std::vector<Database::EventRow> Database_pimpl::getShownEvents(std::int64_t from, std::int64_t to) {
    std::vector<Database::EventRow> events;
    if (!connection)
        return events;
    // Called to bring _timeIndex up to date. The member is used from here on, since followClock
    // changes it and the reference returned is const.
    getTimeIndex();
    if (appStateId > 0)
        _timeIndex.followClock(AppState::getTimestamp());
    std::size_t bytes = 0;
    const auto read = [&bytes](Statement& row) {
        // Tested before the data is taken, so the event that crosses the limit is still complete.
        // Those after it are listed too, but with empty data.
        Database::EventRow event = getEventRowFromStatement(row, bytes < MOST_BYTES);
        bytes += event.data.size();
        return event;
    };
    for (const auto& [first, last] : _timeIndex.findIds(from, to)) {
        // Cannot fall below zero, as a query adds at most this many; SQLite would take a negative
        // LIMIT for no limit. After 150,000 events, the next range may give 50,000. Replaced
        // events use up a query's limit, but not the total.
        const auto room = static_cast<std::int64_t>(MOST_EVENTS - events.size());
        for (Database::EventRow& event :
             select(SELECT_EVENTS + IN_TIME_RANGE + " LIMIT ?", {first, last, from, to, room}, read)) {
            if (!_timeIndex.isReplaced(event.id, event.timestamp))
                events.push_back(std::move(event));
        }
    }
    // Events with equal timestamps stay in the order in which they were read.
    std::ranges::stable_sort(events, {}, &Database::EventRow::timestamp);
    return events;
}

// The index changes only after all deletions and the commit have succeeded. When a deletion fails,
// the method returns at once and leaves both the index and an open transaction as they are.
void Database_pimpl::removeEvents(std::int64_t from, std::int64_t to) {
    for (const auto& [first, last] : getTimeIndex().findIds(from, to)) {
        Statement deletion(connection, "DELETE FROM EVENTS WHERE " + IN_TIME_RANGE);
        deletion.put(first, last, from, to);
        if (!execute(deletion, "Error preparing statement"))
            return;
    }
    // Until the commit, a full disk could bring them back.
    if (commit())
        _timeIndex.remove(from, to);
}
