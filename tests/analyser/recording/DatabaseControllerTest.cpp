/*
 * Drives a DatabaseController against real files in a temporary folder: opening, saving a range,
 * logging, and recording from two threads. create() makes a recording, closes it so that
 * RecordingFile can put known rows in by SQL, and opens it again. The tests then save to a second
 * file and read that one back by SQL, independently of the controller. Where saving has to fail,
 * they compare the files and the folder with what was there before.
 */
#include "analyser/recording/DatabaseController.h"

#include "analyser/state/AppState.h"
#include "tests/analyser/recording/FullDisk.h"
#include "tests/analyser/recording/RecordingFile.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

namespace {

using testing::IsEmpty;
using Band = Database::SpectrumBand;

/// Accessory rows 4 and 6, settings rows 5, 7 and 8 that name them, and events under each.
constexpr const char* ROWS =
    "DELETE FROM EVENTS; DELETE FROM APP_STATE; DELETE FROM HARDWARE_INFO;"
    "INSERT INTO HARDWARE_INFO (id, product) VALUES (4, 2), (6, 12);"
    "INSERT INTO APP_STATE (id, hardware_id, internal_atten_index, external_atten, display_mode)"
    "  VALUES (5, 4, 0, 0, 1), (7, 6, 0, 0, 1), (8, 6, 0, 0, 0);"
    "INSERT INTO EVENTS VALUES (11, 1000, 0, 5, x'05'), (12, 2000, 2, 5, x'AA'), (13, 3000, 2, 7, x'BB'),"
    "  (15, 4000, 1, 7, NULL), (16, 5000, 2, 8, x'CC');"
    "ALTER TABLE HARDWARE_INFO ADD note; ALTER TABLE APP_STATE ADD note;";

class DatabaseControllerTest : public testing::Test {
protected:
    void create(const char* rows) {
        ASSERT_TRUE(controller.createDatabase(path));
        controller.closeDatabase();
        RecordingFile(path).run(rows);
        ASSERT_TRUE(controller.openDatabase(path));
    }

    // Declared before the paths, which are made from it, and before the controller, which is
    // therefore destroyed while the folder still exists.
    TemporaryFolder folder;
    const std::string path = folder.path("history.db");
    const std::string saved = folder.path("saved.db");
    DatabaseController controller;
};

TEST_F(DatabaseControllerTest, HoldsOneRecordingAtATime) {
    EXPECT_FALSE(controller.isOpen());
    EXPECT_FALSE(controller.openDatabase(path));
    controller.addClearWaveFormsEvent(); // does nothing
    EXPECT_EQ(controller.getMaxTimestamp(), -1);
    EXPECT_FALSE(controller.saveToDatabase(saved, -1, -1));

    // Creating replaces whatever has the name, even a file that is no database.
    folder.write("history.db", "left by a crash");
    ASSERT_TRUE(controller.createDatabase(path));
    controller.addClearWaveFormsEvent();
    // While a recording is open, another create or open is refused and leaves the open one as it
    // is.
    EXPECT_FALSE(controller.createDatabase(path));
    EXPECT_FALSE(controller.openDatabase(path));
    EXPECT_TRUE(controller.isOpen());
    EXPECT_EQ(controller.getPath(), path);
    // The event that every new recording begins with, and the clear event. After the reset only a
    // new first event is left, and the ids of the settings and the accessory start at 1 again.
    EXPECT_EQ(controller.getAllEvents(false).size(), 2u);
    controller.clearAndResetDatabase();
    EXPECT_EQ(controller.getAllEvents(false).size(), 1u);
    EXPECT_EQ(controller.getAppStateWithId(1).hardwareId, 1);

    controller.closeDatabase();
    EXPECT_FALSE(controller.isOpen());
    EXPECT_EQ(controller.getPath(), "");
    EXPECT_THAT(controller.getAllEvents(false), IsEmpty());
    EXPECT_TRUE(controller.openDatabase(path));
}

TEST_F(DatabaseControllerTest, SavesATimeRangeWithTheRowsItNeeds) {
    create(ROWS);
    struct Case {
        std::int64_t from, to;
        const char *events, *appStates, *hardware;
    };
    // Both ends of a range are included, and ids are shifted so that the first one saved in each
    // table becomes 1, with the gaps kept. In the first case events 12 and 13 become 1 and 2,
    // settings 5 and 7 become 1 and 3, accessories 4 and 6 become 1 and 3, and the references
    // follow. Rows that no saved event needs are left out. A start of -1 takes everything,
    // whatever the end is.
    const Case cases[] = {{2000, 3000, "1 2000 2 1 AA\n2 3000 2 3 BB\n", "1 1\n3 3\n", "1 2\n3 12\n"},
                          {3000, 5000, "1 3000 2 1 BB\n3 4000 1 1 \n4 5000 2 2 CC\n", "1 1\n2 1\n", "1 12\n"},
                          {6000, 9000, "", "", ""}, // replaces what an earlier one left
                          {-1, 0, "1 1000 0 1 05\n2 2000 2 1 AA\n3 3000 2 3 BB\n5 4000 1 3 \n6 5000 2 4 CC\n",
                           "1 1\n3 3\n4 3\n", "1 2\n3 12\n"}};
    for (const auto& [from, to, events, appStates, hardware] : cases) {
        SCOPED_TRACE(from);
        ASSERT_TRUE(controller.saveToDatabase(saved, from, to));
        RecordingFile file(saved);
        EXPECT_EQ(file.run("SELECT id, timestamp, event_type, appstate_index, HEX(data) FROM EVENTS"),
                  events);
        EXPECT_EQ(file.run("SELECT id, hardware_id FROM APP_STATE"), appStates);
        EXPECT_EQ(file.run("SELECT id, product FROM HARDWARE_INFO"), hardware);
        EXPECT_EQ(file.run("SELECT COUNT(*) FROM INFO"), "3\n");
    }
    // The last case saved event 16 as 6, and the sequence has to agree so that a further event
    // would get a new id.
    EXPECT_EQ(RecordingFile(saved).run("SELECT seq FROM sqlite_sequence WHERE name = 'EVENTS'"), "6\n");
    EXPECT_EQ(controller.getAllEvents(false).size(), 5u);
}

TEST_F(DatabaseControllerTest, SavesWhatWasJustRecorded) {
    ASSERT_TRUE(controller.createDatabase(path));
    // Nothing is flushed by hand before saving, so the save itself has to include what was only
    // just recorded.
    controller.addClearWaveFormsEvent();
    ASSERT_TRUE(controller.saveToDatabase(saved, -1, -1));
    DatabaseController copy;
    ASSERT_TRUE(copy.openDatabase(saved));
    EXPECT_EQ(copy.getAllEvents(false).size(), 2u);
}

TEST_F(DatabaseControllerTest, SavesWhatIsOpenWhateverItsNameIsNow) {
    create(ROWS);
    // The open file stays the same file under its new name. A save that looked the path up again
    // would fail here, and further down would copy the other recording, which has one event
    // instead of five.
    std::filesystem::rename(path, folder.path("renamed.db"));
    ASSERT_TRUE(controller.saveToDatabase(saved, -1, -1));
    DatabaseController other; // takes the old name
    ASSERT_TRUE(other.createDatabase(path));
    other.closeDatabase();
    // From here on the recording has no name at all and exists only through the controller's open
    // file.
    std::filesystem::remove(folder.path("renamed.db"));
    ASSERT_TRUE(controller.saveToDatabase(folder.path("again.db"), -1, -1));
    for (const std::string& copy : {saved, folder.path("again.db")})
        EXPECT_EQ(RecordingFile(copy).run("SELECT COUNT(*) FROM EVENTS"), "5\n");
}

TEST_F(DatabaseControllerTest, InheritsNothingFromTheFileThatItReplaces) {
    create(ROWS);
    ASSERT_TRUE(controller.saveToDatabase(saved, -1, -1));
    // The trigger silently drops each inserted event. Had the second save reused the old file, the
    // count would be 0 and the trigger's name would follow it.
    RecordingFile(saved).run("CREATE TRIGGER lose BEFORE INSERT ON EVENTS BEGIN SELECT RAISE(IGNORE); END");
    ASSERT_TRUE(controller.saveToDatabase(saved, -1, -1));
    EXPECT_EQ(RecordingFile(saved).run("SELECT COUNT(*) FROM EVENTS;"
                                       "SELECT name FROM sqlite_master WHERE type = 'trigger'"),
              "5\n");
}

// A few bytes for each event, whose data is the column's default
TEST_F(DatabaseControllerTest, SavesNoFileManyTimesAsLarge) {
    // Two digits make a byte, so the default has 10000 bytes. SQLite stores it once in the schema
    // instead of in each row, yet a copy of the 999 events would write it out each time, about 10
    // MB.
    const std::string data(20000, '0');
    create(("ALTER TABLE EVENTS DROP data;"
            "WITH RECURSIVE n(i) AS (SELECT 2 UNION ALL SELECT i + 1 FROM n WHERE i < 999)"
            "INSERT INTO EVENTS SELECT i, i, 2, 1 FROM n;"
            "ALTER TABLE EVENTS ADD data BLOB DEFAULT x'" +
            data + "'")
               .c_str());
    EXPECT_FALSE(controller.saveToDatabase(saved, -1, -1));
}

// Whatever goes wrong, it is told, and both files are what they were.
TEST_F(DatabaseControllerTest, SavesAllOrNothing) {
    create(ROWS);
    // Five events of 100000 bytes are more than the full disk below has room for, while the single
    // event saved next fits.
    RecordingFile(path).run("UPDATE EVENTS SET data = ZEROBLOB(100000)");
    ASSERT_TRUE(controller.saveToDatabase(saved, 1000, 1000));
    folder.write("text.db", "somebody's letter");
    // A second name for the open recording, which a comparison of paths would not recognise.
    std::filesystem::create_hard_link(path, folder.path("link.db"));
    const std::string before = folder.read("saved.db");

    // The recording under three names, a file that is no recording, a folder that does not exist,
    // and a folder in place of a file.
    for (const char* name : {"history.db", "./history.db", "link.db", "text.db", "no folder/new.db", "."}) {
        SCOPED_TRACE(name);
        EXPECT_FALSE(controller.saveToDatabase(folder.path(name), -1, -1));
    }
    EXPECT_FALSE(controller.saveToDatabase("", -1, -1));
    EXPECT_EQ(folder.read("text.db"), "somebody's letter");
    EXPECT_EQ(controller.getAllEvents(false).size(), 5u);
    {
        const FullDisk fullDisk(200000);
        EXPECT_FALSE(controller.saveToDatabase(saved, -1, -1));
        EXPECT_FALSE(controller.saveToDatabase(folder.path("new.db"), -1, -1));
    }
    // Only history.db, saved.db, text.db and link.db may be there, so a failed save has to remove
    // its unfinished file.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path()), {}), 4)
        << "no file is left over";
    {
        RecordingFile other(saved);
        // Another connection holds the write lock on the target, so the save must fail instead of
        // replacing a file in use.
        other.run("BEGIN IMMEDIATE");
        EXPECT_FALSE(controller.saveToDatabase(saved, -1, -1));
    }
    EXPECT_EQ(folder.read("saved.db"), before);

    // The source is overwritten under the open controller. The save has to notice that it cannot
    // be read and leave no target behind.
    folder.write("history.db", "damaged while it was open");
    EXPECT_FALSE(controller.saveToDatabase(folder.path("new.db"), -1, -1));
    EXPECT_FALSE(std::filesystem::exists(folder.path("new.db")));
}

TEST_F(DatabaseControllerTest, TakesEventsFromSeveralThreads) {
    constexpr std::size_t EVENTS = 500;
    ASSERT_TRUE(controller.createDatabase(path));
    const auto record = [this] {
        const float sweep[256] = {};
        for (std::size_t i = 0; i < EVENTS; ++i)
            controller.addRssiDataEvent(sweep, 256, Band::Band2p4GHz);
    };
    std::thread first(record), second(record);
    std::size_t seen = 0;
    // Reads while both threads write, and ends only when every event has been seen: 500 from each
    // and the one the recording begins with. An event that got lost would keep the loop going.
    while (seen < 2 * EVENTS + 1)
        seen = controller.getEvents(0, AppState::getTimestamp(), true).size();
    first.join();
    second.join();
    EXPECT_EQ(controller.getAllEvents(false).size(), 2 * EVENTS + 1);
}

TEST_F(DatabaseControllerTest, DescribesARecordingInTheLog) {
    create(ROWS);
    // The three calls print to standard output, which is captured and searched for sample lines
    // only, not compared as a whole.
    testing::internal::CaptureStdout();
    controller.getHardwareState();
    controller.getAppStateInfo();
    controller.getEventInfo();
    const std::string text = testing::internal::GetCapturedStdout();
    for (const char* line :
         {"P:12 V:0 C:0\n", "AppStateRow[3] = \n", "Display Mode: POWER\n", "Power Digital Type: Only A\n",
          "Event ID: 15\n", "Type: Clear waveform\n", "Timestamp: 4000 (", "Data: 1 bytes\n"})
        EXPECT_THAT(text, testing::HasSubstr(line));
}

} // namespace
