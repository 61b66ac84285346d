/*
 * Runs the sweep scene for a few frames on a real recording and checks by the latest timestamp
 * whether the recorded event survives.
 */
#include "analyser/scene/SweepScene.h"

#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AppState.h"
#include "tests/support/HeadlessDirector.h"

#include <gtest/gtest.h>

namespace {

TEST(SweepScene, RemovesFromTheRecordingWhatIsOlderThanItsData) {
    constexpr std::int64_t MINUTE = 60000;
    AppState* state = AppState::sharedInstance();
    DatabaseController& recording = *state->liveDatabase;
    ASSERT_TRUE(recording.createDatabase(AppState::getWritableTempPath() + "history.db"));
    recording.addClearWaveFormsEvent();
    ASSERT_GT(recording.getMaxTimestamp(), 0);

    const engine::HeadlessDirector director;
    state->misc.resetDisplayWindow(AppState::getTimestamp());
    director->runWithScene(SweepScene::create());
    director.frame();
    director.frame();
    EXPECT_GT(recording.getMaxTimestamp(), 0);

    // With the data starting two minutes from now, the event is older than the data. An emptied
    // recording reports -1.
    state->misc.dataStartTime = AppState::getTimestamp() + 2 * MINUTE;
    director->replaceScene(SweepScene::create());
    director.frame();
    director.frame();
    EXPECT_EQ(recording.getMaxTimestamp(), -1);
}

} // namespace
