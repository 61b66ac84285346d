/*
 * Drives the display clock with made-up times and checks which stretch of the recording is shown
 * and which part of it is kept. The constructor records one event and starts the display at its
 * time; frameAt() then advances the clock by one frame, and isKept() tells whether that event is
 * still in the recording. Times are in milliseconds.
 */
#include "analyser/scene/DisplayClock.h"

#include "tests/support/CleanState.h"

#include <gtest/gtest.h>

namespace {

constexpr std::int64_t SECOND = 1000;
constexpr std::int64_t MINUTE = 60 * SECOND;
constexpr std::int64_t HOUR = 60 * MINUTE;
constexpr std::int64_t DAY = 24 * HOUR;

/// The newest event of the recording was made at the time "recorded".
struct DisplayClockTest : testing::Test, CleanState {
    DisplayClockTest() {
        recording.addClearWaveFormsEvent();
        recorded = recording.getMaxTimestamp();
        misc.beginDisplay(false, recorded, recorded);
    }
    // The frame always lasts 1/60 s, however far now has moved since the last call.
    void frameAt(std::int64_t now) { clock.advance(misc, recording, now, 1.0f / 60); }
    bool isKept() { return recording.getMaxTimestamp() == recorded; }

    MiscellaneousSettingsAndInfo& misc = state.misc;
    DatabaseController& recording = *state.liveDatabase;
    std::int64_t recorded;
    DisplayClock clock;
};

TEST_F(DisplayClockTest, FollowsHoldsAndTrailsTheData) {
    frameAt(recorded + 10 * SECOND);
    EXPECT_EQ(misc.displayEndTime, recorded + 10 * SECOND);

    misc.isTimelinePaused = 1;
    misc.displayFollowsDataEnd = false;
    frameAt(recorded + 30 * SECOND);
    EXPECT_EQ(misc.displayEndTime, recorded + 10 * SECOND);
    EXPECT_EQ(misc.trimEndTime, recorded + 30 * SECOND);

    misc.isTimelinePaused = 0;
    frameAt(recorded + 35 * SECOND);
    // Five seconds passed since the last frame, so the end moves from 10 to 15 s and stays 20 s
    // behind the data.
    EXPECT_EQ(misc.displayEndTime, recorded + 15 * SECOND);
}

TEST_F(DisplayClockTest, ReplaysAtTheSpeedOfTheClockUpToTheEnd) {
    misc.isPlaybackMode = true;
    misc.displayFollowsDataEnd = false;
    misc.dataEndTime = recorded + 90 * SECOND;
    // 3600 frames of 1/60 s make a minute. now stays 0, so only the frame time can move the
    // replay. Fractions of a millisecond must be carried over: 16 ms a frame would lose 2.4 s.
    const auto playOneMinute = [this] {
        for (int frame = 0; frame < 3600; ++frame)
            frameAt(0);
    };
    playOneMinute();
    EXPECT_NEAR(misc.displayEndTime - recorded, MINUTE, 1);
    playOneMinute();
    // The second minute would lead to 120 s, but the data end at 90 s.
    EXPECT_EQ(misc.displayEndTime, misc.dataEndTime);
}

TEST_F(DisplayClockTest, KeepsADayOfData) {
    misc.trimStartFollowsDataStart = false;
    frameAt(recorded + DAY);
    EXPECT_TRUE(isKept());
    frameAt(recorded + DAY + 2 * MINUTE);
    EXPECT_EQ(misc.dataStartTime, recorded + 2 * MINUTE);
    // The start of the trim is pushed along although it does not follow the data, as it may not
    // lie before them.
    EXPECT_EQ(misc.trimStartTime, misc.dataStartTime);
    EXPECT_FALSE(isKept());
}

TEST_F(DisplayClockTest, ShowsAndKeepsWhatIsRecordedAfterTheClockWasSetBack) {
    // The display starts an hour ahead, so the next frame sees the clock 50 minutes back.
    misc.beginDisplay(false, recorded + HOUR, recorded + HOUR);
    // No frame is drawn for a while, as in a minimised window.
    frameAt(recorded + 10 * MINUTE);
    EXPECT_EQ(misc.dataStartTime, recording.getMinTimestamp());
    EXPECT_EQ(misc.displayEndTime, recorded + 10 * MINUTE);
    frameAt(recorded + 2 * HOUR);
    EXPECT_TRUE(isKept());
}

TEST_F(DisplayClockTest, LosesNothingWhenTheClockLeapsAheadAndReturns) {
    // The event is 400 days old by this clock, yet it may not be dropped, even after another hour,
    // since the clock may return.
    frameAt(recorded + 400 * DAY);
    frameAt(recorded + 400 * DAY + HOUR);
    frameAt(recorded + HOUR);
    frameAt(recorded + 2 * HOUR);
    EXPECT_EQ(misc.dataStartTime, recording.getMinTimestamp());
    EXPECT_TRUE(isKept());
}

} // namespace
