#include "analyser/menus/files/HistoryMenu.h"
#include "analyser/state/UserFiles.h"
#include "tests/analyser/recording/RecordingFile.h"
#include "tests/support/MenuTest.h"

namespace {

using testing::IsEmpty;
using testing::SizeIs;
using Misc = MiscellaneousSettingsAndInfo;

constexpr std::uint8_t DUAL_BAND = 7;
constexpr std::uint8_t TRI_BAND = 12;

/// An accessory's sweeps outlast everything that can come between.
class KeptRecordingsTest : public MenuTest {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        ASSERT_TRUE(program->plugIn(TRI_BAND));
        ASSERT_TRUE(waitForSweeps(5));
    }

    [[nodiscard]] bool waitForSweeps(std::size_t count) {
        return program->waitUntil([&] { return getRecordedIds().size() >= count; });
    }
    /// Of the live recording's sweeps.
    std::vector<std::int64_t> getRecordedIds() const {
        std::vector<std::int64_t> ids;
        for (const Database::EventRow& event : state.liveDatabase->getAllEvents(false)) {
            if (event.type == Database::EVENT_RSSI_DATA)
                ids.push_back(event.id);
        }
        return ids;
    }
    static int countSweeps(const std::string& name) {
        return std::stoi(RecordingFile(pathOf(name)).run("SELECT COUNT(*) FROM EVENTS WHERE event_type = 2"));
    }

    /// It goes on in the same file, and the display reaches back to its beginning.
    void expectToGoOn(const std::vector<std::int64_t>& before) {
        const std::int64_t now = AppState::getTimestamp();
        ASSERT_TRUE(program->waitUntil([&] { return state.misc.isAccessoryConnected.get(); }));
        ASSERT_TRUE(waitForSweeps(before.size() + 3));
        EXPECT_EQ(getRecordedIds().front(), before.front());
        const auto events = state.liveDatabase->getAllEvents(false);
        const auto first = std::ranges::find(events, Database::EVENT_RSSI_DATA, &Database::EventRow::type);
        EXPECT_TRUE(program->waitUntil([&] {
            const AppState::DataLock lock({AppState::SPECTRUM_DATA});
            const auto& sweeps = state.spectrum2p4GHz.history.entries;
            return !sweeps.empty() && std::cmp_equal(sweeps.front().timestamp, first->timestamp) &&
                   std::cmp_greater(sweeps.back().timestamp, now);
        }));
        EXPECT_NEAR(state.misc.dataStartTime, state.liveDatabase->getMinTimestamp(), 100);
        EXPECT_THAT(listUserFiles(), IsEmpty());
    }
};

TEST_F(KeptRecordingsTest, AReplayInterrupts) {
    ASSERT_TRUE(state.liveDatabase->saveToDatabase(pathOf("old.db"), -1, -1));
    const std::vector<std::int64_t> before = getRecordedIds();
    HistoryMenu* menu = HistoryMenu::create();
    menu->openFileForPlayback(pathOf("old.db"));
    ASSERT_TRUE(program->waitUntil([&] { return !state.misc.isAccessoryConnected; }));
    std::filesystem::remove(pathOf("old.db"));
    HistoryMenu::changeToLiveMode();
    expectToGoOn(before);
}

TEST_F(KeptRecordingsTest, AMinimisedWindowInterrupts) {
    const std::vector<std::int64_t> before = getRecordedIds();
    engine::Application& application = *program;
    application.applicationDidEnterBackground();
    ASSERT_TRUE(program->waitUntil([&] { return !state.misc.isAccessoryConnected; }));
    application.applicationWillEnterForeground();
    expectToGoOn(before);
}

TEST_F(KeptRecordingsTest, ALooseCableInterrupts) {
    const std::vector<std::int64_t> before = getRecordedIds();
    program->bus.unplug();
    ASSERT_TRUE(program->waitUntil([&] { return !state.misc.isAccessoryConnected; }));
    program->bus.plugIn(TRI_BAND);
    expectToGoOn(before);
}

TEST_F(KeptRecordingsTest, WhateverTakesItsPlacePutsItAside) {
    program->bus.unplug();
    ASSERT_TRUE(program->waitUntil([] { return listUserFiles().size() == 1; })) << "by the demo";
    EXPECT_GE(countSweeps(listUserFiles()[0]), 5);

    ASSERT_TRUE(program->plugIn(DUAL_BAND));
    EXPECT_THAT(listUserFiles(), SizeIs(1)) << "the demo's is not kept";
    ASSERT_TRUE(waitForSweeps(5));
    program->bus.plugIn(TRI_BAND);
    ASSERT_TRUE(program->waitUntil([] { return listUserFiles().size() == 2; })) << "by another accessory";

    ASSERT_TRUE(program->waitUntilStreaming() && waitForSweeps(5));
    program.emplace(RunningProgram::RESTART);
    EXPECT_THAT(listUserFiles(), SizeIs(3)) << "by the next start";
    for (const std::string& name : listUserFiles())
        EXPECT_GE(countSweeps(name), 5) << name;
}

} // namespace
