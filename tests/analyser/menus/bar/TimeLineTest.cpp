/*
 * Checks the arithmetic of `TimeLine`, which lays the time from the start to the end of the data
 * on a track with a given left edge and width. The track's own start is rounded back first, and
 * places and times are then converted against it.
 */
#include "analyser/menus/bar/TimeLine.h"

#include <gtest/gtest.h>

namespace {

constexpr std::int64_t SECOND = 1000;
constexpr std::int64_t HOUR = 3600 * SECOND;
constexpr std::int64_t NOW = 1'700'000'000'000;

TEST(TimeLineTest, ReachesARoundTimeBeyondTheData) {
    // A length that is exactly round already takes the next step: 60 seconds less a millisecond
    // fit 60 seconds, but 60 seconds get 120. Data of 10 hours get just their own length, and a
    // start after the end gets 6 hours.
    const struct {
        std::int64_t data;
        std::int64_t track;
    } cases[] = {
        {0, 60 * SECOND},         {60 * SECOND - 1, 60 * SECOND}, {60 * SECOND, 120 * SECOND},
        {3 * HOUR - 1, 3 * HOUR}, {3 * HOUR, 6 * HOUR},           {10 * HOUR, 10 * HOUR},
        {-1, 6 * HOUR},
    };
    for (const auto& [data, track] : cases)
        EXPECT_EQ(TimeLine(NOW - data, NOW, 10, 400).start(), NOW - track) << data;
}

TEST(TimeLineTest, TurnsTimesIntoPlacesAndBack) {
    // 90 seconds get a track of 120, so 400 points are 300 milliseconds each. The data begin 30
    // seconds in, at 10 + 100 = 110.
    const TimeLine line(NOW - 90 * SECOND, NOW, 10, 400);
    EXPECT_EQ(line.x(NOW - 90 * SECOND), 110);
    EXPECT_EQ(line.x(NOW), 410);
    EXPECT_EQ(line.t(210), NOW - 60 * SECOND);
    EXPECT_EQ(line.t(410), NOW);
}

TEST(TimeLineTest, MovesOnByWholePoints) {
    const auto getPlace = [](std::int64_t end) { // 300 milliseconds are a point
        return TimeLine(NOW - 90 * SECOND, end, 10, 400).inWholePoints().x(NOW - 60 * SECOND);
    };
    // The next multiple of 300 after NOW, here NOW + 100. For the following 299 milliseconds a
    // fixed time stays in its place; on reaching the multiple it had moved one point left.
    const std::int64_t step = NOW / 300 * 300 + 300;
    EXPECT_EQ(getPlace(step), getPlace(step + 299));
    EXPECT_FLOAT_EQ(getPlace(step), getPlace(step - 1) - 1);
}

} // namespace
