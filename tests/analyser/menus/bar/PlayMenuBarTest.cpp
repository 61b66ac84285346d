/*
 * Drives a `PlayMenuBar` with simulated touches and reads back its labels, its pixels and the
 * settings that it changes. The tests and the bar share one `misc`: a test writes times into it,
 * draws a frame so that the bar takes them in, touches the bar and then checks `misc` or the
 * picture. Touch places are worked out from seconds before the end of the data, which fits only a
 * track of 120 seconds.
 */
#include "analyser/menus/bar/PlayMenuBar.h"
#include "engine/ui/controls/Text.h"
#include "tests/support/CleanState.h"
#include "tests/support/PlotWindow.h"
#include "tests/support/Touches.h"

#include <gmock/gmock.h>

#include <ctime>

using namespace engine;

namespace {

/// 90 seconds of data on a track of 120 seconds, 4 points each.
class PlayMenuBarTest : public testing::Test {
protected:
    // The data and the trimmed range both begin 90 seconds before END, and the frame shows them
    // before a test touches anything.
    PlayMenuBarTest() {
        misc.beginDisplay(false, END, END);
        misc.dataStartTime = misc.trimStartTime = ago(90);
        window.frame();
    }

    static std::int64_t ago(int seconds) { return END - seconds * 1000; }
    // The track ends at x = 490 and a second is 4 points wide: 90 seconds ago lies at 490 - 360 =
    // 130, the left end of the track, 120 seconds ago, at 10.
    static Vec2 onTrack(float secondsAgo) { return {490 - 4 * secondsAgo, 37}; }
    static Vec2 onPin(float secondsAgo) { return onTrack(secondsAgo) + Vec2(0, 20); }

    void drag(const Vec2& from, const Vec2& to) {
        touches::drag(from, to);
        window.frame();
    }

    // Takes the children in their order and passes over fully transparent texts. A visible text
    // that is empty still counts, as an empty string.
    std::vector<std::string> getLabels() const {
        std::vector<std::string> labels;
        for (Node* child : bar->getChildren()) {
            if (auto* text = dynamic_cast<ui::Text*>(child); text && text->getOpacity() > 0)
                labels.push_back(text->getString());
        }
        return labels;
    }

    static constexpr std::int64_t END = 1'700'000'000'000;
    // The order of these members matters: `misc` refers into `clean`, and `bar` is made by
    // `window`.
    CleanState clean;
    MiscellaneousSettingsAndInfo& misc = clean.state.misc;
    PlotWindow window{557, 75};
    PlayMenuBar* bar = window.add<PlayMenuBar>({0, 0, 557, 75});
};

TEST_F(PlayMenuBarTest, ShowsTheSpanOfTheDataAndItsTimes) {
    // In a strip one point high across the track, the pixels much more blue than red are the span
    // of the data.
    const Rect span = window.find({0, 34, 500, 1}, [](Color3B pixel) { return pixel.b > pixel.r + 100; });
    EXPECT_EQ(span.getMinX(), onTrack(90).x);
    EXPECT_EQ(span.getMaxX(), onTrack(0).x);
    EXPECT_THAT(getLabels(), testing::ElementsAre("2m", "0s"));

    std::tm local{};
    strptime("2024-03-07 09:05", "%Y-%m-%d %H:%M", &local);
    // Lets mktime work out whether summer time applies, so that the time is 09:05 on the local
    // clock in whatever zone the test runs.
    local.tm_isdst = -1;
    const std::int64_t end = std::mktime(&local) * 1000;
    misc.beginDisplay(false, end, end);
    misc.dataStartTime = misc.trimStartTime = end - 90'000;
    // Guides at 90 and 20 seconds before the end give "1m 30s" and "20s", and the 70 seconds
    // between them "1m 10s".
    misc.trimEndTime = end - 20'000;
    misc.isPlaybackMode = misc.showTrimGuides = true;
    window.frame();
    EXPECT_THAT(getLabels(), testing::ElementsAre("", "03/07/2024 09:05", "1m 30s", "20s", "1m 10s"));
}

TEST_F(PlayMenuBarTest, ThePinMovesTheDisplayAndFollowsTheDataAgainAtTheRightEnd) {
    touches::press(onPin(0));
    touches::move(onPin(30));
    misc.dataEndTime = END + 5000; // the track holds still under a drag
    window.frame();
    EXPECT_EQ(misc.displayEndTime, END);
    touches::release(onPin(30));
    // The place is still read against the end that the track had when it was pressed. Read against
    // the new end, the result would be 5 seconds later.
    EXPECT_NEAR(misc.displayEndTime, ago(30), 2);
    EXPECT_FALSE(misc.displayFollowsDataEnd);

    window.frame();
    // The frame has taken in the 5 new seconds, so the pin, 30 seconds before END, now stands 35
    // before the end. Dropped 1 second, or 4 points, short of the end, it counts as being there.
    drag(onPin(35), onPin(1));
    EXPECT_TRUE(misc.displayFollowsDataEnd);

    drag(onPin(0), onPin(30));
    ASSERT_FALSE(misc.displayFollowsDataEnd);
    touches::drag(onPin(30), onPin(0) + Vec2(40, 0), 1); // in one leap past the end
    EXPECT_TRUE(misc.displayFollowsDataEnd);
}

TEST_F(PlayMenuBarTest, ACancelledDragASecondFingerAndHiddenTrimMarkersChangeNothing) {
    // With the markers shown, this would pull the start of the trimmed range from 90 to 60
    // seconds.
    drag(onTrack(90), onTrack(60));
    touches::press(onPin(0));
    touches::press(onPin(0), 1);
    touches::move(onPin(30), 1);
    touches::release(onPin(30), 1);
    touches::move(onPin(60));
    touches::cancel(onPin(60));

    EXPECT_EQ(misc.trimStartTime, ago(90));
    EXPECT_EQ(misc.displayEndTime, END);
    EXPECT_TRUE(misc.displayFollowsDataEnd);
}

TEST_F(PlayMenuBarTest, TrimMarkersAreDraggedSinglyOrAsAPair) {
    misc.showTrimGuides = true;
    const struct {
        // Each case begins with the markers at 60 and 30. A path from 60 takes the start, one from
        // 30 the end, and one from 45, between them, both: {45, 30} shifts the pair by 15 seconds
        // to 45 and 15. In the last case the start ends 14 seconds on, like the finger, and the
        // pair is 29 seconds wide instead of 30.
        std::vector<float> path; // like the results, in seconds before the end
        int start;
        int end;
        bool startFollows;
        bool endFollows;
    } cases[] = {
        {{60, 75}, 75, 30, false, false},
        {{60, 15}, 15, 15, false, false}, // pushes the other
        {{30, 75}, 75, 75, false, false},
        {{60, 119.5f}, 90, 30, true, false}, // not before the data
        {{30, 1}, 60, 1, false, true},
        {{45, 30}, 45, 15, false, false},
        {{45, 0}, 15, 0, false, true},               // squeezed against the end
        {{45, 0, 14, 16, 31}, 46, 17, false, false}, // and about as wide as before when it leaves it
    };
    for (const auto& [path, start, end, startFollows, endFollows] : cases) {
        SCOPED_TRACE(testing::PrintToString(path));
        misc.trimStartTime = ago(60);
        misc.trimEndTime = ago(30);
        window.frame();
        touches::press(onTrack(path.front()));
        for (std::size_t step = 1; step < path.size(); ++step)
            touches::move(onTrack(path[step]));
        touches::release(onTrack(path.back()));

        EXPECT_NEAR(misc.trimStartTime, ago(start), 2);
        EXPECT_NEAR(misc.trimEndTime, ago(end), 2);
        EXPECT_EQ(misc.trimStartFollowsDataStart, startFollows);
        EXPECT_EQ(misc.trimEndFollowsDataEnd, endFollows);
    }
}

TEST_F(PlayMenuBarTest, ThePlayButtonPausesAndFollowsWhoeverElseLetsTimeRun) {
    const std::vector<Color4B> running = window.pixels();
    touches::click({526, 37});
    window.frame();
    EXPECT_EQ(misc.isTimelinePaused, 1);
    EXPECT_EQ(window.pixel(onTrack(45)), Color3B(112, 100, 25));

    // Here time is let run without the button. The next frame must match the first picture in
    // every pixel, so the button has to show the setting and not a state of its own.
    misc.isTimelinePaused = 0;
    window.frame();
    EXPECT_TRUE(window.pixels() == running);
}

} // namespace
