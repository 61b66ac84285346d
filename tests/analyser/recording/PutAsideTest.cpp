/*
 * Checks what becomes of a recording when the next one is made at the same path. record() closes
 * the open database and creates another in its place, so the fate of one recording shows after the
 * following call, when getKept() lists the files beside history.db. The held clock and the
 * accessory flag are shared state, set before each creation. Damaged files are made by hand after
 * closeDatabase(), while nothing holds them open.
 */
#include "analyser/recording/PutAside.h"

#include "analyser/state/LocalTime.h"
#include "analyser/state/UserFiles.h"
#include "engine/base/Clock.h"
#include "tests/analyser/recording/FullDisk.h"
#include "tests/analyser/recording/RecordingFile.h"
#include "tests/support/CleanState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

constexpr std::int64_t HOUR = 3600 * 1000;

class PutAsideTest : public testing::Test {
protected:
    ~PutAsideTest() override { engine::utils::holdTimeInMilliseconds(0); }

    /// In the place of the recording before.
    void record(bool isMeasured, int sweeps = 1) {
        // The clock moves an hour before the creation and another before the sweeps, so a name
        // that carries the time of the sweeps can be told from one made at the creation or when
        // the file is put aside.
        engine::utils::holdTimeInMilliseconds(now += HOUR);
        state.misc.isAccessoryConnected = isMeasured;
        state.liveDatabase->closeDatabase();
        ASSERT_TRUE(state.liveDatabase->createDatabase(path));
        engine::utils::holdTimeInMilliseconds(now += HOUR);
        for (; sweeps > 0; --sweeps) {
            const float level = -50;
            state.liveDatabase->addRssiDataEvent(&level, 1, Database::SpectrumBand::Band2p4GHz);
        }
    }
    static std::vector<std::string> getKept() {
        std::vector<std::string> names = listUserFiles();
        std::erase(names, "history.db");
        return names;
    }

    const CleanState clean;
    AppState& state = clean.state;
    const std::string path = clean.folder.path("history.db");
    std::int64_t now = 1'700'000'000'000;
};

TEST_F(PutAsideTest, KeepsWhatAnAccessoryHasMeasured) {
    record(false);
    record(true, 0);
    record(true, 3);
    EXPECT_THAT(getKept(), IsEmpty()) << "neither the demo's nor an empty one";
    // Has to be taken here: now is still the time of the three sweeps, and the next record() moves
    // it on.
    const std::string name = "Skarvo_" + getLocalTime("%Y%m%d_%H%M%S", now / 1000) + ".db";
    record(false);
    record(false);
    EXPECT_THAT(getKept(), ElementsAre(name));
    EXPECT_EQ(RecordingFile(AppState::getWritablePath() + name)
                  .run("SELECT COUNT(*) FROM EVENTS WHERE event_type = 2"),
              "3\n");
}

TEST_F(PutAsideTest, RemovesNothing) {
    for (int i = 0; i < 13; ++i)
        record(true);
    // Each call puts aside the recording before it, and the thirteenth is still history.db: 13 - 1
    // = 12.
    EXPECT_EQ(getKept().size(), 12u);
}

TEST_F(PutAsideTest, LeavesOutWhatCouldNotBeMade) {
    state.misc.isAccessoryConnected = true;
    state.liveDatabase->closeDatabase();
    {
        const FullDisk fullDisk(4096); // which takes the first page
        EXPECT_FALSE(state.liveDatabase->createDatabase(path));
    }
    EXPECT_TRUE(state.liveDatabase->createDatabase(path));
    EXPECT_THAT(getKept(), IsEmpty());
}

TEST_F(PutAsideTest, KeepsWhatCannotBeRead) {
    for (const int damageBegin : {4096, 0}) {
        const std::size_t kept = getKept().size();
        // With 2000 sweeps the file is longer than 4096 bytes, which the first round needs, as it
        // spares that much and overwrites the rest. The second round begins at 0 and leaves
        // nothing readable.
        record(true, 2000);
        state.liveDatabase->closeDatabase();
        std::string bytes = clean.folder.read("history.db");
        std::fill(bytes.begin() + damageBegin, bytes.end(), 'x');
        clean.folder.write("history.db", bytes);
        EXPECT_TRUE(putAside(path));
        EXPECT_EQ(getKept().size(), kept + 1) << damageBegin;
    }
}

TEST_F(PutAsideTest, KeepsWhatIsNotSurelyTheDemos) {
    record(true);
    state.liveDatabase->closeDatabase();
    // The temporary closes its connection at the end of this statement, before record() works on
    // the same file.
    RecordingFile(path).run("PRAGMA user_version = 120"); // a damaged header
    record(false);
    EXPECT_EQ(getKept().size(), 1u);
}

TEST_F(PutAsideTest, KeepsWhatIsNotOpenedWithItsJournal) {
    record(true);
    state.liveDatabase->closeDatabase();
    const std::string namesAnotherFile = "\xD9\xD5\x05\xF9\x20\xA1\x63\xD7";
    clean.folder.write("history.db-journal", namesAnotherFile);
    EXPECT_TRUE(state.liveDatabase->createDatabase(path));
    EXPECT_THAT(getKept(), ElementsAre(EndsWith(".db"), EndsWith(".db-journal")));

    state.liveDatabase->closeDatabase();
    // Now the journal lies there without its recording, and must not keep a new one from being
    // made.
    std::filesystem::remove(path);
    clean.folder.write("history.db-journal", namesAnotherFile);
    EXPECT_TRUE(state.liveDatabase->createDatabase(path)) << "in the place of one that somebody has removed";
}

} // namespace
