/*
 * Drives a RecordingKeeper by hand, with a time that the tests move on themselves. A test claims
 * the path, creates the recording and calls record(), which writes a sweep, commits it and lets
 * the keeper watch; the outcome is read from the label on the scene and from the lines of the log.
 * A FullDisk makes writing fail for as long as it lives. AppState outlives each test, so the
 * destructor resets it.
 */
#include "analyser/recording/RecordingKeeper.h"

#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AppState.h"
#include "analyser/state/ScreenLog.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Scene.h"
#include "engine/text/Label.h"
#include "tests/analyser/recording/FullDisk.h"
#include "tests/analyser/recording/RecordingFile.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>

#include <filesystem>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class RecordingKeeperTest : public testing::Test {
protected:
    RecordingKeeperTest() {
        engine::FileUtils::getInstance()->setSearchPaths({std::filesystem::absolute("resources")});
        director->runWithScene(engine::Scene::create());
        director.frame();
        engine::setLogListener([this](const char* line) { lines.push_back(line); });
    }
    ~RecordingKeeperTest() override {
        AppState::sharedInstance()->misc = {};
        AppState::sharedInstance()->setAccessoryInfo({});
        AppState::sharedInstance()->reset();
    }

    /// Records for twenty seconds of the keeper's time.
    void record() {
        const float sweep[4096] = {};
        // The order matters: watch() comes after the commit, whose failure it is to notice, and
        // the frame comes last, so that getShown() finds what the keeper has decided.
        for (int second = 0; second < 20; ++second) {
            recording.addRssiDataEvent(sweep, std::size(sweep), Database::SpectrumBand::Band2p4GHz);
            recording.updateAppState(false); // commits
            keeper.watch(screenLog, now += std::chrono::seconds(1));
            director.frame(1);
        }
    }

    std::string getShown() const {
        // The notice is looked for as the last child of the scene, which must have at least one.
        // Any other node in that place counts as no notice.
        const auto* label = dynamic_cast<engine::Label*>(director->getRunningScene()->getChildren().back());
        return label ? label->getString() : "";
    }

    const std::string notice = AppState::getLocalizedString("RECORDING_FAILED_NOTICE");
    std::vector<std::string> lines; // of the log
    const engine::HeadlessDirector director;
    const TemporaryFolder folder;
    const std::string path = folder.path("TEMP/history.db");
    ScreenLog screenLog;
    DatabaseController recording;
    // Declared after recording and path, which it is constructed from, and therefore destroyed
    // before them.
    RecordingKeeper keeper{recording, path};
    RecordingKeeper::Time now;
};

TEST_F(RecordingKeeperTest, LeavesTheFolderToTheFirstCopy) {
    {
        RecordingKeeper first(recording, path);
        EXPECT_TRUE(first.claim());
        // A claim belongs to a keeper, not to the process: a second keeper is refused the same
        // path even within one program, while one for another folder is not. The end of the block
        // destroys first and frees the path.
        EXPECT_FALSE(keeper.claim());
        EXPECT_TRUE(RecordingKeeper(recording, folder.path("another user/history.db")).claim());
    }
    EXPECT_TRUE(keeper.claim());
}

TEST_F(RecordingKeeperTest, MakesTheRecordingAsSoonAsItCan) {
    folder.write("TEMP", "a file where the folder should be");
    EXPECT_TRUE(keeper.claim());
    keeper.create();
    record();
    EXPECT_EQ(getShown(), notice);

    // The first round removes the file that blocks the folder, the second removes the folder with
    // the recording in it. create() is not called again, so the calls in record() have to bring
    // the recording back.
    for (const char* when : {"at first", "after it was removed"}) {
        std::filesystem::remove_all(folder.path("TEMP"));
        record();
        EXPECT_EQ(getShown(), "") << when;
        EXPECT_TRUE(recording.saveToDatabase(folder.path("saved.db"), -1, -1)) << when;
    }
}

TEST_F(RecordingKeeperTest, TellsOnceOfAFullDiskAndShowsItWhileItLasts) {
    ASSERT_TRUE(keeper.claim());
    keeper.create();
    record();
    EXPECT_EQ(getShown(), "");
    lines.clear();
    {
        // The limit is the size that the file has already, so it cannot grow.
        const FullDisk fullDisk(std::filesystem::file_size(path));
        record();
        EXPECT_EQ(getShown(), notice);
        AppState::sharedInstance()->spectrumSettings.frequencyBand = SpectrumSettings::BAND_5GHZ;
    }
    // No sweep is written here: five seconds of watching must be enough to find that there is room
    // again.
    for (int second = 0; second < 5; ++second)
        keeper.watch(screenLog, now += std::chrono::seconds(1));
    director.frame();
    EXPECT_EQ(getShown(), "");
    // Twenty passes on the full disk give one line of each kind, not twenty.
    EXPECT_THAT(lines, ElementsAre(HasSubstr("SQLite3"), HasSubstr("Nothing is being recorded"),
                                   HasSubstr("Recording goes on")));

    // The band changed while nothing could be written, and the test does not call updateAppState()
    // afterwards. The next event must refer to the new band all the same.
    recording.addClearWaveFormsEvent();
    EXPECT_EQ(recording.getAppStateWithId(recording.getAllEvents(false).back().appStateId).spectrumBand,
              Database::SpectrumBand::Band5GHz)
        << "what was set meanwhile";
}

TEST_F(RecordingKeeperTest, RecordsNoAccessoryOfAReplay) {
    ASSERT_TRUE(keeper.claim());
    keeper.create();
    {
        const FullDisk fullDisk(std::filesystem::file_size(path));
        record();
    }
    AppState& state = *AppState::sharedInstance();
    state.misc.isPlaybackMode = true;
    AccessoryInfo replayed;
    replayed.setProduct(2);
    state.setAccessoryInfo(replayed);
    for (int second = 0; second < 5; ++second)
        keeper.watch(screenLog, now += std::chrono::seconds(1));
    recording.closeDatabase();
    EXPECT_EQ(RecordingFile(path).run("SELECT COUNT(*) FROM HARDWARE_INFO WHERE product = 2"), "0\n");
    // There is room again, but the notice stays, because during a replay the keeper does not take
    // up recording.
    EXPECT_EQ(getShown(), notice);
}

} // namespace
