/*
 * Checks what Database writes, how it reads recordings back, and what it does with odd or damaged
 * files, a full disk and a killed program. Many tests write through Database and inspect the file
 * by SQL through RecordingFile, or change the closed file by SQL or byte by byte and open it
 * again. Rows refer to each other by id: an event names a settings row, and that one an accessory
 * row. What goes into them comes from the shared AppState, which the fixture gives a known
 * accessory and resets afterwards.
 */
#include "analyser/recording/Database.h"

#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "analyser/state/Bytes.h"
#include "tests/analyser/recording/FullDisk.h"
#include "tests/analyser/recording/RecordingFile.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <limits>
#include <memory>
#include <numeric>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Band = Database::SpectrumBand;

// Only the 2.4 GHz band is calibrated, with multiplier 0.5, offset -110 and noise floor 20. Tests
// that need another band add it themselves, and some rely on its absence.
AccessoryInfo makeAccessory(int product) {
    AccessoryInfo info;
    info.setProduct(static_cast<std::uint8_t>(product));
    info.setBandCalibration(AccessoryInfo::INDEX_2P4GHZ, {0.5f, -110.0f, 20});
    return info;
}

class DatabaseTest : public testing::Test {
protected:
    DatabaseTest() { state.setAccessoryInfo(makeAccessory(12)); }
    ~DatabaseTest() override {
        // The state is shared by all tests of the program, so settings, misc and accessory are
        // each put back.
        state.reset();
        state.misc = {};
        state.setAccessoryInfo({});
    }

    AppState& state = *AppState::sharedInstance();
    // Comes before the database, so that the database is destroyed first and the folder last.
    TemporaryFolder folder;
    const std::string path = folder.path("recording.db");
    Database database;
};

TEST_F(DatabaseTest, BeginsWithTheAccessoryAndTheSettings) {
    AccessoryInfo info = makeAccessory(2);
    info.version = 3;
    std::string("AB12").copy(info.siliconId.data(), 32);
    info.attenuatorTable.push_back(0.0f);
    info.attenuatorTable.push_back(4.0f);
    info.setPowerCalibration({0.25f, -60.0f});
    state.setAccessoryInfo(info);
    ASSERT_TRUE(database.createNew(path));
    database.closeDatabase();

    RecordingFile file(path);
    // The time of creation differs on each run, so it is left out here and matched by a pattern in
    // the next query.
    EXPECT_EQ(file.run("SELECT type, value FROM INFO WHERE type <> 'created'"), "version 1\nOS Mac OS X\n");
    EXPECT_EQ(file.run("SELECT value GLOB '20*-*-* *:*:*.*' FROM INFO WHERE type = 'created'"), "1\n");
    // The attenuator table is stored as big-endian floats: 0.0 is 00000000 and 4.0 is 40800000.
    // The dash is the multiplier of the 5 GHz band, which has no calibration.
    EXPECT_EQ(file.run("SELECT id, product, version, silicon_id, HEX(calib_attenuation),"
                       "calib_2p4GHz_multiplier, calib_2p4GHz_offset, calib_2p4GHz_noise_floor,"
                       "calib_5GHz_multiplier, calib_power_offset, support_2p4GHz, support_5GHz,"
                       "support_ssid, support_power, support_6E FROM HARDWARE_INFO"),
              "1 2 3 AB12 0000000040800000 0.5 -110.0 20.0 - -60.0 1 0 1 1 0\n");
    EXPECT_EQ(file.run("SELECT * FROM APP_STATE"), "1 1 0 0.0 1 0 -1 -1 0.0 0 0 0.0 0 0 0 0 0 0\n");
    // The first event names settings row 1, and its data is the number 1 in eight big-endian
    // bytes.
    EXPECT_EQ(file.run("SELECT id, event_type, appstate_index, HEX(data) FROM EVENTS"),
              "1 0 1 0000000000000001\n");
}

TEST_F(DatabaseTest, KeepsTheSettingsOfBothApplications) {
    ASSERT_TRUE(database.createNew(path));
    const std::pair<SpectrumSettings::DisplayFrequencyBand, Band> bands[] = {
        {SpectrumSettings::BAND_5GHZ, Band::Band5GHz},
        {SpectrumSettings::BAND_6GHZ, Band::Band6GHz},
        {SpectrumSettings::BAND_SUB1GHZ, Band(7)}};
    // With this region, the sub-1 GHz display is recorded as band 7.
    state.spectrumSettings.sub1GHzBand = SpectrumSettings::REGION_SINGAPORE;
    for (const auto& [displayed, recorded] : bands) {
        state.spectrumSettings.frequencyBand = displayed;
        database.updateAppState(false);
        // Each update appends a row, so the newest is at the back.
        const Database::AppStateRow row = database.getAppStateList().back();
        EXPECT_TRUE(row.spectrumMode);
        EXPECT_EQ(row.spectrumBand, recorded);
        // These rows belong to the spectrum mode, where no time index of the power mode applies.
        EXPECT_EQ(row.powerTimeIndex, 255);
    }

    state.commonSettings.spectrumMode = false;
    state.commonSettings.externalAttenuation = -1.5f;
    state.misc.isAccessoryConnected = true; // the demo's levels are shown as they are
    state.powerSettings.timeScaleIndex = 7;
    state.powerSettings.triggerDelay = 0.25f;
    state.powerSettings.autoMode = false;
    state.powerSettings.analogTriggerMode = false;
    state.powerSettings.digitalTriggerType = PowerSettings::TRIGGER_A_THEN_B;
    state.powerSettings.digitalSourceA = std::uint8_t{2};
    state.powerSettings.digitalSourceBSlopeRising = true;
    database.updateAppState(true);
    const Database::AppStateRow row = database.getAppStateList().back();
    EXPECT_FALSE(row.spectrumMode);
    // The display is still set to sub-1 GHz from the last round of the loop, but in power mode the
    // band is recorded as 2.4 GHz.
    EXPECT_EQ(row.spectrumBand, Band::Band2p4GHz);
    EXPECT_EQ(row.externalAttenuation, -1.5f);
    EXPECT_EQ(row.powerTimeIndex, 7);
    EXPECT_EQ(row.triggerPosition, 0.25f);
    // Auto mode off is recorded as the normal trigger mode, and analog trigger mode off as the
    // digital type.
    EXPECT_TRUE(row.triggerModeNormal && row.triggerTypeDigital && row.analogTriggerRising);
    EXPECT_EQ(row.digitalTriggerType, 3);
    EXPECT_THAT(row.digitalSources, ElementsAre(2, 1));
    EXPECT_THAT(row.digitalSlopesRising, ElementsAre(true, true));
    EXPECT_EQ(database.getAllEvents(true).back().appStateId, row.id);
}

TEST_F(DatabaseTest, WritesLevelsInTheCodesOfTheAccessory) {
    AccessoryInfo info = makeAccessory(12);
    info.setBandCalibration(AccessoryInfo::INDEX_5GHZ, {1.0f, -120.0f});
    state.setAccessoryInfo(info);
    ASSERT_TRUE(database.createNew(path));
    // A code is (level - offset) / multiplier, rounded and kept within 0 to 255. At 2.4 GHz -99.8
    // gives 10.2 / 0.5 = 20.4, so 20, while 18.0 gives 256 and is cut to 255. At 5 GHz 17.5 gives
    // 137.5, so 138. 6 GHz uses the calibration of 5 GHz, and NAN becomes 0.
    const float levels[] = {-110.5f, -110.0f, -99.8f, 17.5f, 18.0f, NAN};
    const std::pair<Band, std::vector<std::uint8_t>> cases[] = {
        {Band::Band2p4GHz, {0, 0, 20, 255, 255, 0}},
        {Band::Band5GHz, {10, 10, 20, 138, 138, 0}},
        {Band::Band6GHz, {10, 10, 20, 138, 138, 0}},
        {Band::FirstSub1GHz, {0, 0, 0, 0, 0, 0}}}; // not calibrated
    for (const auto& [band, codes] : cases) {
        database.addRssiDataEvent(levels, std::size(levels), band);
        const Database::EventRow event = database.getAllEvents(true).back();
        EXPECT_EQ(event.type, Database::EVENT_RSSI_DATA);
        EXPECT_EQ(event.data, codes);
        // Times are in milliseconds; a minute is allowed for a slow run.
        EXPECT_NEAR(event.timestamp, AppState::getTimestamp(), 60000);
    }
    database.addPowerMeterDataEvent(levels, 1, true);
    EXPECT_THAT(database.getAllEvents(true).back().data, ElementsAre(1, 0));
    database.addClearWaveFormsEvent();
    EXPECT_THAT(database.getAllEvents(true).back().data, IsEmpty());
}

TEST_F(DatabaseTest, GivesReportsBackAsAccessPoints) {
    ASSERT_TRUE(database.createNew(path));
    AccessPoint accessPoint;
    accessPoint.bssid = {1, 2, 3, 4, 5, 6};
    accessPoint.rssi = -40.0f;
    database.addAccessPointsReceivedEvent({&accessPoint});
    const Database::EventRow report = database.getEventsWithEventType(Database::EVENT_SSID_DATA, true).at(0);
    std::vector<AccessPoint*> list;
    database.loadAccessPointListsFromEventRow(&list, report);
    ASSERT_EQ(list.size(), 1u);
    // The list holds plain pointers that the caller has to delete, so the test takes this one
    // over.
    const std::unique_ptr<AccessPoint> loaded(list.front());
    EXPECT_EQ(*loaded, accessPoint);
    EXPECT_EQ(loaded->rssi, -40.0f);
    // The time comes from the event that carried the report.
    EXPECT_EQ(loaded->timestamp, report.timestamp);

    list.clear();
    // Event 1 is no report, so nothing is added to the list.
    database.loadAccessPointListsFromEventRow(&list, database.getEventWithId(1));
    EXPECT_THAT(list, IsEmpty());
}

TEST_F(DatabaseTest, ReadsWhatItWouldNotWrite) {
    ASSERT_TRUE(database.createNew(path));
    database.closeDatabase();
    // Puts in values that Database itself would not write: an unknown event type, band and trigger
    // type, missing numbers and text, and times at both ends of the 64-bit range. Reading must
    // replace them with defaults instead of passing them on.
    RecordingFile(path).run(
        "UPDATE EVENTS SET event_type = 9;"
        "UPDATE APP_STATE SET spectrum_band = 42, power_digital_type = 200;"
        "UPDATE HARDWARE_INFO SET silicon_id = NULL, calib_2p4GHz_multiplier = NULL,"
        "calib_attenuation = x'3F80000040000000FFFF';"
        "INSERT INTO EVENTS VALUES (7, 9223372036854775807, 1, 1, NULL), (8, 5, 1, 1, NULL),"
        "(9, -9223372036854775808, 1, 1, NULL)");
    ASSERT_TRUE(database.openDatabase(path));
    EXPECT_EQ(database.getEventWithId(1).type, Database::EVENT_UNKNOWN);
    EXPECT_EQ(database.getAppStateWithId(1).spectrumBand, Band::Band2p4GHz);
    EXPECT_EQ(database.getAppStateWithId(1).digitalTriggerType, 0);
    const Database::HardwareInfoRow hardware = database.getHardwareInfo();
    EXPECT_TRUE(hardware.valid);
    EXPECT_EQ(hardware.siliconId, "");
    EXPECT_EQ(hardware.calibration2p4GHz.multiplier, 0.0f);
    // The bytes hold 1.0, 2.0 and then two more, too few for another float. They are dropped and
    // the remaining entries are 0.
    EXPECT_THAT(hardware.attenuatorTable, ElementsAre(1, 2, 0, 0, 0, 0, 0, 0));
    EXPECT_FALSE(database.getHardwareInfoWithId(7).valid);
    // The extreme times of events 7 and 9 are passed over. The least is therefore that of event 8,
    // and the greatest that of event 1, which was written just now.
    EXPECT_EQ(database.getMinTimestamp(), 5);
    EXPECT_NEAR(database.getMaxTimestamp(), AppState::getTimestamp(), 60000);
    EXPECT_EQ(database.getAppStateWithId(7).id, -1);
}

// The ids have gaps, and the clock is corrected now and then, set back by ten minutes, and once far ahead.
TEST_F(DatabaseTest, FindsTheEventsOfATimeRange) {
    ASSERT_TRUE(database.createNew(path));
    database.closeDatabase();
    // Event i gets the id 1000 + 3i, each eleventh is missing, and time advances by 500 per event.
    // Every other hundred lies 5000 earlier, so i = 99 is at 5049500 but i = 100 at 5045000. From
    // i = 2001 on, 600000 is taken off, and i = 700 lies far in the future. Times therefore do not
    // rise with the ids, and a search that assumes so would miss events.
    RecordingFile(path).run("DELETE FROM EVENTS;"
                            "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 3000)"
                            "INSERT INTO EVENTS SELECT 1000 + 3 * i, 5000000 + 500 * i"
                            "  - (i / 100 % 2) * 5000 - (i > 2000) * 600000 + (i = 700) * 9000000000, 1, 1, "
                            "NULL FROM n WHERE i % 11 <> 0");
    ASSERT_TRUE(database.openDatabase(path));
    // The complete list, filtered by a plain comparison, is the reference for the search by time.
    const std::vector<Database::EventRow> events = database.getAllEvents(false);
    const auto getIds = [](const std::vector<Database::EventRow>& rows, auto isWanted) {
        std::vector<std::int64_t> ids;
        for (const Database::EventRow& row : rows) {
            if (isWanted(row.timestamp))
                ids.push_back(row.id);
        }
        return ids;
    };
    constexpr std::int64_t FIRST = std::numeric_limits<std::int64_t>::min();
    constexpr std::int64_t LAST = std::numeric_limits<std::int64_t>::max();
    // Among them are everything, the first event alone, a single moment, a stretch that the clock
    // passed twice (5700000 to 5900000), one without events, and one whose end lies before its
    // start.
    const std::pair<std::int64_t, std::int64_t> ranges[] = {
        {FIRST, LAST},   {0, 5000500},       {5100000, 5100000}, {5049000, 5051000}, {5700000, 5900000},
        {6400000, LAST}, {6500000, 6500500}, {7000000, LAST},    {5900000, 5700000}};
    for (const auto& [from, to] : ranges) {
        SCOPED_TRACE(from);
        const auto isInside = [from = from, to = to](std::int64_t time) {
            return time >= from && time <= to;
        };
        const std::vector<std::int64_t> inside = getIds(events, isInside);
        EXPECT_EQ(getIds(database.getEventsWithTimeRange(from, to, false), [](auto) { return true; }),
                  inside);
        // Starts at 0 instead of a negative time. No event is earlier than 0, so the number to
        // expect stays the same.
        ASSERT_TRUE(database.saveTo(folder.path("part.db"), std::max<std::int64_t>(from, 0), to));
        EXPECT_EQ(RecordingFile(folder.path("part.db")).run("SELECT COUNT(*) FROM EVENTS"),
                  std::to_string(inside.size()) + "\n");
    }

    EXPECT_EQ(database.getMinTimestamp(), 5000500);
    // The latest ordinary event is at exactly 6000000 and goes as well, as the end is included.
    // Only the one far ahead, i = 700, remains.
    database.removeEventsWithTimeRange(0, 6000000);
    EXPECT_EQ(getIds(database.getAllEvents(false), [](auto) { return true; }),
              getIds(events, [](std::int64_t time) { return time > 6000000; }));
    database.clearAllTablesInDatabase();
    EXPECT_EQ(database.getMaxTimestamp(), -1);
    EXPECT_THAT(database.getEventsWithTimeRange(0, LAST, false), IsEmpty());
}

TEST_F(DatabaseTest, FindsByTimeWhatWasWrittenAfterALoss) {
    ASSERT_TRUE(database.createNew(path));
    const float sweep[256] = {};
    // Writes so many sweeps, flushes, and checks that the search by time finds as many events as
    // the plain list. With a count of 0 it only checks. What the search remembers about ids and
    // times must not survive the rows it was taken from.
    const auto record = [&](int count) {
        for (int i = 0; i < count; ++i)
            database.addRssiDataEvent(sweep, 256, Band::Band2p4GHz);
        database.flush();
        EXPECT_EQ(database.getEventsWithTimeRange(0, INT64_MAX, false).size(),
                  database.getAllEvents(false).size());
    };
    record(300);
    {
        const FullDisk fullDisk(1000);
        record(300); // their ids are given out again
        database.removeEventsWithTimeRange(0, INT64_MAX);
        record(0);
        database.reinitializeDatabase();
        record(0);
    }
    record(300);
    // The first event and twice 300. Nothing written, removed or reset on the full disk has left a
    // trace.
    EXPECT_EQ(database.getAllEvents(false).size(), 601u);
    database.reinitializeDatabase();
    record(1);
}

TEST_F(DatabaseTest, RefusesFilesThatComputeTheirRows) {
    // Each change replaces stored rows by computed ones: a view without an end, a small view, a
    // generated column of 900 MB per row, and a virtual table. Opening has to refuse them, since
    // merely reading such a table would run the computation.
    for (const char* change :
         {"DROP TABLE EVENTS; CREATE VIEW EVENTS AS WITH RECURSIVE n(id) AS (SELECT 1 UNION ALL SELECT id + 1"
          "  FROM n) SELECT id, id AS timestamp, 2, 1, NULL FROM n",
          "DROP TABLE INFO; CREATE VIEW INFO AS SELECT 1, 2",
          "ALTER TABLE EVENTS DROP data; ALTER TABLE EVENTS ADD data AS (ZEROBLOB(900000000))",
          "DROP TABLE APP_STATE; CREATE VIRTUAL TABLE APP_STATE USING fts5(id)"}) {
        std::filesystem::remove(path);
        // The temporary is gone at the end of the statement, before SQL changes the file.
        ASSERT_TRUE(Database().createNew(path));
        RecordingFile(path).run(change);
        EXPECT_FALSE(Database().openDatabase(path)) << change;
    }
}

// Pages whose children are all the same one, and so on, have rows without an end.
TEST_F(DatabaseTest, ReadsWhatHasAnEnd) {
    // The page size of these files, and the length of the header of an inner page in SQLite's
    // format. The numbers of the child pages stand behind it.
    constexpr std::size_t PAGE = 4096, HEADER = 12;
    // Damage in a table that holds the recording itself prevents opening. An index or the
    // statistics may be damaged, as the rows can be read without them.
    for (const auto& [name, isOpened] :
         {std::pair("EVENTS", false), {"APP_STATE", false}, {"by_time", true}, {"sqlite_stat1", true}}) {
        SCOPED_TRACE(name);
        std::filesystem::remove(path);
        ASSERT_TRUE(Database().createNew(path));
        // About 2000 rows make each of the four trees so large that its root is an inner page with
        // children. The query at the end returns the number of that root page.
        const int root = std::stoi(RecordingFile(path).run(
            "CREATE TEMP TABLE n AS WITH RECURSIVE n(i) AS (SELECT 2 UNION ALL SELECT i + 1 FROM n WHERE i < "
            "2000)"
            "  SELECT i FROM n;"
            "INSERT INTO EVENTS SELECT i, i, 1, 1, NULL FROM n;"
            "INSERT INTO APP_STATE (id, internal_atten_index, external_atten, display_mode)"
            "  SELECT i, 0, 0, 0 FROM n;"
            "CREATE INDEX by_time ON EVENTS (timestamp); ANALYZE;"
            "INSERT INTO sqlite_stat1 SELECT 'EVENTS', 'by_time', i FROM n;"
            "SELECT rootpage FROM sqlite_master WHERE name = '" +
            std::string(name) + "'"));
        std::string bytes = folder.read("recording.db");
        // Writes the lower two of the four big-endian bytes of a page number, which is enough
        // below page 65536.
        const auto put = [&bytes](std::size_t at, std::size_t page) {
            bytes[at + 2] = static_cast<char>(page >> 8);
            bytes[at + 3] = static_cast<char>(page);
        };
        std::size_t page = (root - 1) * PAGE;
        // Each round appends a copy of the page and makes all children of the page point to that
        // copy: the rightmost one at offset 8, and those named at the start of each cell. The
        // paths multiply with the depth; with only four children per page, 15 levels give 4^15,
        // about a billion. No page is its own ancestor, so looking for loops would not find this.
        for (int depth = 0; depth < 15; ++depth) {
            const std::size_t child = bytes.size();
            bytes += bytes.substr(page, PAGE);
            put(page + 8, child / PAGE + 1);
            for (std::size_t i = 0; i < static_cast<unsigned char>(bytes[page + 4]); ++i) {
                const auto* offset = reinterpret_cast<unsigned char*>(&bytes[page + HEADER + 2 * i]);
                put(page + (offset[0] << 8 | offset[1]), child / PAGE + 1);
            }
            page = child;
        }
        // The file header holds the number of pages at offset 28; without this the appended ones
        // would lie beyond the end of the database.
        put(28, bytes.size() / PAGE);
        folder.write("recording.db", bytes);

        Database recording;
        ASSERT_EQ(recording.openDatabase(path), isOpened);
        if (!isOpened)
            continue;
        // Event i has the time i, so 3 to 5 are three events. They have to come from the table,
        // not by way of the damaged index.
        EXPECT_EQ(recording.getEventsWithTimeRange(3, 5, false).size(), 3u);
        EXPECT_EQ(recording.getMinTimestamp(), 2);
        EXPECT_TRUE(recording.saveTo(folder.path("saved.db"), 3, 5));
    }
}

TEST_F(DatabaseTest, ReadsTheLongestReportAndNothingLonger) {
    ASSERT_TRUE(database.createNew(path));
    AccessPoint accessPoint;
    // The longest list tried, with the same access point 65535 times.
    database.addAccessPointsReceivedEvent(std::vector(UINT16_MAX, &accessPoint));
    database.closeDatabase();
    RecordingFile(path).run("INSERT INTO EVENTS VALUES (3, 0, 2, 1, ZEROBLOB(6000000))");
    ASSERT_TRUE(database.openDatabase(path));
    EXPECT_GT(database.getEventWithId(2).data.size(), 4000000u);
    // A row over the size limit is treated like one that does not exist, with the id -1.
    EXPECT_EQ(database.getEventWithId(3).id, -1);
}

TEST_F(DatabaseTest, ReadsNoMoreEventsThanADisplayCanUse) {
    ASSERT_TRUE(database.createNew(path));
    database.closeDatabase();
    // 299999 events at the same moment, all within the range asked for below, of which no more
    // than 200000 are returned.
    RecordingFile(path).run("WITH RECURSIVE n(i) AS (SELECT 2 UNION ALL SELECT i + 1 FROM n WHERE i < 300000)"
                            "INSERT INTO EVENTS SELECT i, 1, 1, 1, NULL FROM n");
    ASSERT_TRUE(database.openDatabase(path));
    EXPECT_EQ(database.getShownEvents(0, 60000).size(), 200000u);
}

TEST_F(DatabaseTest, OpensRecordingsAlone) {
    ASSERT_TRUE(database.createNew(path));
    EXPECT_FALSE(database.openDatabase(path)); // one is open
    std::vector<float> sweep(768);
    // 100 sweeps of 768 codes make the file longer than the 20000 bytes to which it is cut for
    // damaged.db.
    for (int i = 0; i < 100; ++i)
        database.addRssiDataEvent(sweep.data(), 768, Band::Band6GHz);
    database.closeDatabase();
    ASSERT_TRUE(database.openDatabase(path));
    database.closeDatabase();

    RecordingFile(folder.path("foreign.db")).run("CREATE TABLE EVENTS (id INTEGER)");
    folder.write("text.db", "no database, but long enough to be taken for the header of one if nobody looks");
    folder.write("damaged.db", folder.read("recording.db").substr(0, 20000));
    for (const char* name : {"missing.db", "foreign.db", "text.db", "damaged.db"}) {
        SCOPED_TRACE(name);
        EXPECT_FALSE(database.openDatabase(folder.path(name)));
        // A failed open leaves nothing open, so the next name can be tried with the same object.
        EXPECT_EQ(database.getMaxTimestamp(), -1);
    }
    // SQLite can create a file on opening it; looking for a recording must not leave an empty one
    // behind.
    EXPECT_NE(access(folder.path("missing.db").c_str(), F_OK), 0);

    RecordingFile other(path);
    // Another connection has locked the file. Opening is refused while it does and succeeds once
    // the lock is gone.
    other.run("BEGIN EXCLUSIVE");
    EXPECT_FALSE(database.openDatabase(path));
    other.run("ROLLBACK");
    EXPECT_TRUE(database.openDatabase(path));
    EXPECT_FALSE(Database().createNew(folder.path("no folder/recording.db")));
}

// A forked child records and reports the time after each sweep through a pipe. The parent kills it
// after 1300 ms of sweeps, and compares the last time it read with what the file holds.
TEST_F(DatabaseTest, LosesTheLastSecondAtMostWhenTheProgramIsKilled) {
    int times[2];
    ASSERT_EQ(pipe(times), 0);
    const pid_t program = fork();
    if (program == 0) {
        const float sweep[256] = {};
        std::int64_t now = 0;
        database.createNew(path);
        do {
            database.addRssiDataEvent(sweep, 256, Band::Band2p4GHz);
            now = AppState::getTimestamp();
            usleep(1000);
        } while (write(times[1], &now, sizeof now) == sizeof now);
        // Leaves without running destructors or the rest of the tests, which belong to the parent,
        // as does the folder.
        _exit(1);
    }
    // With its own writing end closed, the parent gets an end of file if the child dies early,
    // instead of waiting forever.
    close(times[1]);
    std::int64_t first = 0, last = 0;
    while (last - first < 1300 && read(times[0], &last, sizeof last) == sizeof last)
        first = first ? first : last;
    // This signal cannot be caught, so the child has no chance to flush anything.
    kill(program, SIGKILL);
    waitpid(program, nullptr, 0);
    close(times[0]);

    // The next start makes a new recording beside what SQLite left of this one.
    std::error_code ignored; // killed right after a commit, it leaves nothing
    // The journal is given the name that SQLite would look for beside next.db. Played back into
    // the new recording it would spoil it, so createNew() has to get rid of it.
    std::filesystem::copy(path + "-journal", folder.path("next.db-journal"), ignored);
    Database next;
    EXPECT_TRUE(next.createNew(folder.path("next.db")));
    EXPECT_EQ(next.getAllEvents(false).size(), 1u);

    ASSERT_TRUE(database.openDatabase(path));
    EXPECT_GE(database.getMaxTimestamp(), last - 1000);
}

TEST_F(DatabaseTest, PlaysBackNoJournalThatNamesAnotherFile) {
    ASSERT_TRUE(database.createNew(path));
    database.closeDatabase();
    const std::string mark = "\xD9\xD5\x05\xF9\x20\xA1\x63\xD7";
    // Each number becomes four big-endian bytes, the way a SQLite journal stores them.
    const auto toText = [](std::initializer_list<std::uint32_t> numbers) {
        BigEndianWriter bytes;
        for (const std::uint32_t number : numbers)
            bytes.put(number);
        const std::vector<std::uint8_t> taken = bytes.take();
        return std::string(taken.begin(), taken.end());
    };
    const auto pages = static_cast<std::uint32_t>(std::filesystem::file_size(path) / 4096);
    // The header gives the present number of pages and is filled up to its 512 bytes. Playing it
    // back changes nothing, so opening succeeds and the journal is gone afterwards.
    std::string journal = mark + toText({0, 1, pages, 512, 4096});
    journal.resize(512);
    folder.write("recording.db-journal", journal);
    EXPECT_TRUE(database.openDatabase(path));
    database.closeDatabase();
    EXPECT_FALSE(std::filesystem::exists(path + "-journal")) << "played back";

    folder.write("letter", "");
    const std::string letter = folder.path("letter");
    const auto size = static_cast<std::uint32_t>(letter.size());
    const std::uint32_t sum = std::accumulate(letter.begin(), letter.end(), 0u);
    // The journal now ends with the path of another file, the length of that path and the sum of
    // its bytes, which have to match for SQLite to take the name seriously. Playback can delete
    // the file that is named, so opening must refuse and the letter must still be there.
    folder.write("recording.db-journal", journal + toText({0x40001}) + letter + toText({size, sum}) + mark);
    EXPECT_FALSE(database.openDatabase(path));
    EXPECT_TRUE(std::filesystem::exists(letter));

    std::filesystem::remove(path + "-journal");
    // Opening a pipe that nobody writes to would block, so the journal's kind has to be checked
    // before it is read.
    ASSERT_EQ(mkfifo((path + "-journal").c_str(), 0600), 0);
    EXPECT_FALSE(database.openDatabase(path));
}

TEST_F(DatabaseTest, GoesOnAfterAFullDisk) {
    ASSERT_TRUE(database.createNew(path));
    const float sweep[256] = {};
    {
        // 200 sweeps of 256 codes are more than 50000 bytes and cannot fit.
        const FullDisk fullDisk(20000);
        EXPECT_FALSE(Database().createNew(folder.path("other.db")));
        for (int i = 0; i < 200; ++i)
            database.addRssiDataEvent(sweep, 256, Band::Band2p4GHz);
        EXPECT_FALSE(database.flush());
        // Settings that change while the disk is full may not reach the file.
        database.updateAppState(true);
    }
    database.addRssiDataEvent(sweep, 256, Band::Band2p4GHz);
    EXPECT_TRUE(database.flush());
    const Database::EventRow event = database.getAllEvents(true).back();
    EXPECT_EQ(event.type, Database::EVENT_RSSI_DATA);
    // The first event after the loss must name a settings row that is really in the file, not one
    // that was lost with the full disk.
    EXPECT_EQ(database.getAppStateWithId(event.appStateId).id, event.appStateId);
}

TEST_F(DatabaseTest, TellsOfChangedRows) {
    std::int64_t changed = 0;
    database.setRowChangedCallback([&changed](Database*, int, std::int64_t rowId) { changed = rowId; });
    // Called directly, with the arguments SQLite passes to an update hook; the first one leads
    // back to the database whose callback is to run.
    Database::row_changed(&database, SQLITE_INSERT, "main", "EVENTS", 5);
    EXPECT_EQ(changed, 5);
}

} // namespace
