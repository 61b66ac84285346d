/*
 * Tests saving, trimming, replaying and opening recordings against a running program that records
 * live sweeps. Each test starts once four sweeps are in, with the history menu open. A save goes
 * through the text input and ends in an alert; the tests then read the sweep times back from the
 * file and compare them with those of the live database. `misc` and the history in `state` show
 * whether the program is live or in a replay.
 */
#include "analyser/menus/files/HistoryMenu.h"

#include "analyser/state/UserFiles.h"
#include "tests/support/MenuTest.h"

using testing::ElementsAre;

namespace {

class HistoryMenuTest : public MenuTest {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        // The tests index the second and third sweep and expect at least four in a file, so they
        // can't start earlier. If the wait fails, the body of the test is not run.
        ASSERT_TRUE(waitForSweeps(4));
        open(MenuController::HISTORY_MENU);
    }

    [[nodiscard]] bool waitForSweeps(unsigned count) {
        return program->waitUntil([&] { return state.spectrum2p4GHz.history.sweepCount >= count; });
    }

    void save(const std::string& label) {
        press("SAVE RECORDING");
        enter(label);
    }

    // Other kinds of events in the recording are passed over, so that two recordings can be
    // compared by their sweeps alone.
    static std::vector<std::int64_t> getSweepTimes(DatabaseController& recording) {
        std::vector<std::int64_t> times;
        for (const Database::EventRow& event : recording.getAllEvents(false))
            if (event.type == Database::EVENT_RSSI_DATA)
                times.push_back(event.timestamp);
        return times;
    }
    static std::vector<std::int64_t> getSweepTimes(const std::string& name) {
        DatabaseController recording;
        EXPECT_TRUE(recording.openDatabase(pathOf(name))) << name;
        return getSweepTimes(recording);
    }

    MiscellaneousSettingsAndInfo& misc = state.misc;
};

} // namespace

TEST_F(HistoryMenuTest, ARangeIsTrimmedReplayedAndSavedAgainAndLiveDataReturn) {
    EXPECT_THAT(rows(), ElementsAre("REPLAY | [LIVE]", "OPEN RECORDING", "TRIM MARKERS | (SAVE TRIMMED)",
                                    "SAVE RECORDING"));
    // Enables SAVE TRIMMED, which is in round brackets until the markers are shown.
    press("TRIM MARKERS");
    const std::vector<std::int64_t> live = getSweepTimes(*state.liveDatabase);
    // Without this the markers would go with the ends of the data instead of staying at the times
    // set below.
    misc.trimStartFollowsDataStart = misc.trimEndFollowsDataEnd = false;
    misc.trimStartTime = live.at(1);
    misc.trimEndTime = live.at(2);
    std::vector<std::int64_t> trimmed = live;
    // Both ends belong to the range. Filtering by time, instead of taking two entries, also keeps
    // sweeps that share a time with one of the ends.
    std::erase_if(trimmed, [&](std::int64_t time) { return time < live[1] || time > live[2]; });
    misc.isTimelinePaused = 1;

    press("SAVE TRIMMED");
    enter("part");
    acknowledge("Recording saved");
    EXPECT_EQ(getSweepTimes("part.db"), trimmed);
    // Saving a trimmed range opens the new file as a replay, unlike saving a whole recording. The
    // display goes to its end even though time was paused.
    EXPECT_EQ(rows()[0], "[REPLAY] | LIVE");
    EXPECT_EQ(misc.dataStartTime, live[1]);
    EXPECT_EQ(misc.dataEndTime, live[2]);
    EXPECT_TRUE(program->waitUntil([&] {
        return misc.displayEndTime == live[2] && state.spectrum2p4GHz.history.sweepCount == trimmed.size();
    }));

    // With the live database emptied, the sweeps in the second file can only come from the
    // recording being replayed.
    state.liveDatabase->clearAndResetDatabase();
    save("again");
    acknowledge("Recording saved");
    EXPECT_EQ(getSweepTimes("again.db"), trimmed);

    misc.isTimelinePaused = 1;
    press("LIVE");
    EXPECT_EQ(rows()[0], "REPLAY | [LIVE]");
    EXPECT_EQ(misc.isTimelinePaused, 0);
    // One sweep more than the replay had, so the history must have received live data.
    EXPECT_TRUE(waitForSweeps(trimmed.size() + 1));
    EXPECT_TRUE(program->plugIn(12));
}

TEST_F(HistoryMenuTest, ThePickerListsRecordingsAndOnlySelectOpensOne) {
    save("a");
    acknowledge("Recording saved");
    EXPECT_FALSE(misc.isPlaybackMode);
    // The ending counts in upper case too, while a bare "db" without a dot, another ending and the
    // folder below are left out.
    for (const char* name : {"B.DB", "notes.txt", "db"})
        writeFile(name, "no recording");
    std::filesystem::create_directory(pathOf("x.db"));
    ASSERT_TRUE(program->plugIn(12));

    press("REPLAY");
    EXPECT_THAT(wheel(), ElementsAre("a.db", "B.DB"));
    tapBeside();
    press("OPEN RECORDING");
    press("CANCEL");
    EXPECT_FALSE(misc.isPlaybackMode);

    press("REPLAY");
    // Clicked directly, with CANCEL pressed right after it: the selection that came first stands,
    // and the recording opens.
    engine::touches::click(program->findButton("SELECT"));
    press("CANCEL");
    EXPECT_EQ(rows()[0], "[REPLAY] | LIVE");
    // A replay lets go of the accessory. The failed opening below goes back to live data and
    // connects it again.
    EXPECT_TRUE(program->waitUntil([&] { return !misc.isAccessoryConnected; }));
    open(MenuController::SETTINGS_MENU);
    EXPECT_EQ(rows().back(), "MANAGE FILES");

    open(MenuController::HISTORY_MENU);
    press("OPEN RECORDING");
    turnTo({"B.DB"});
    press("SELECT");
    acknowledge("Recording not opened");
    EXPECT_EQ(rows()[0], "REPLAY | [LIVE]");
    EXPECT_EQ(readFile("B.DB"), "no recording");
    EXPECT_TRUE(program->waitUntil([&] { return misc.isAccessoryConnected.get(); }));
}

TEST_F(HistoryMenuTest, SelectingFromNoRecordingsLeavesTheLiveDataAlone) {
    // Remembered to show that a selection without a file does not begin a new display.
    const std::int64_t start = misc.dataStartTime;
    press("REPLAY");
    press("SELECT");
    acknowledge("Recording not opened");
    EXPECT_FALSE(misc.isPlaybackMode);
    EXPECT_EQ(misc.dataStartTime, start);
}

TEST_F(HistoryMenuTest, ALabelNeitherLeavesTheFolderNorReplacesAFile) {
    writeFile("old.db", "kept");
    press("SAVE RECORDING");
    for (const auto& [label, refusal] :
         {std::pair{"../out", "Invalid name"}, {"a\\b", "Invalid name"}, {" old", "“old.db” already exists"}})
        enterInVain(label, refusal);
    enter("old");
    press("Cancel");
    EXPECT_EQ(rows().back(), "SAVE RECORDING");
    press("SAVE RECORDING");
    enter("  ");
    acknowledge("No name entered");
    EXPECT_EQ(rows().back(), "SAVE RECORDING");
    EXPECT_THAT(listUserFiles(), ElementsAre("old.db"));
    EXPECT_EQ(readFile("old.db"), "kept");
}

TEST_F(HistoryMenuTest, AFailedSaveSaysSoAndOpensNothing) {
    press("TRIM MARKERS");
    press("SAVE TRIMMED");
    std::string tooLong; // for the file system, though not for the text input
    // 99 characters of 3 bytes in UTF-8 make 297 bytes, while common file systems allow 255 in a
    // name.
    for (int i = 0; i < 99; ++i)
        tooLong += "あ";
    enterInVain(tooLong, "Recording not saved");
    EXPECT_FALSE(misc.isPlaybackMode);
    EXPECT_THAT(listUserFiles(), ElementsAre());
    // The live recording must outlast the failed save with its sweeps intact.
    EXPECT_GE(getSweepTimes(*state.liveDatabase).size(), 4u);
}

TEST_F(HistoryMenuTest, ARecordingThatEndedWhileItWasNamedIsNotSaved) {
    press("SAVE RECORDING");
    // Connecting an accessory ends the recording for which the input was opened. The label entered
    // afterwards must not be given to the one that follows.
    ASSERT_TRUE(program->plugIn(12));
    enter("late");
    acknowledge("The recording ended");
    EXPECT_THAT(listUserFiles(), ElementsAre());
}

TEST_F(HistoryMenuTest, ANameThatWasTypedIsStillSavedUnderWhenTheProgramEnds) {
    press("TRIM MARKERS");
    press("SAVE TRIMMED");
    // The name is only typed, not confirmed; destroying the program has to finish the save and
    // then leave the live database closed.
    input().setString("last");
    program.reset();
    EXPECT_GE(getSweepTimes("last.db").size(), 4u);
    EXPECT_FALSE(state.liveDatabase->isOpen());
}
