/*
 * Checks when timers fire and what happens when their actions change the schedule. The tests feed
 * chosen time steps to a scheduler and compare the recorded calls. A new timer uses its first
 * update only to start its clock, which is why many tests begin with an update of zero.
 */
#include "engine/director/Scheduler.h"

#include <gmock/gmock.h>

#include <functional>
#include <vector>

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;
using testing::Pointwise;

namespace {

class TimerTest : public testing::Test {
protected:
    ~TimerTest() override { scheduler->release(); }

    void schedule(const std::string& key, const std::function<void()>& action, float interval = 0) {
        scheduler->schedule([action](float) { action(); }, &target, interval, false, key);
    }

    Scheduler* scheduler = new Scheduler;
    // Targets are told apart by address alone, so plain integers will do.
    int target = 0;
    int otherTarget = 0;
};

TEST_F(TimerTest, FiresByIntervalRepeatAndDelay) {
    const struct {
        const char* name;
        float interval;
        // Counts the firings after the first. With 2, the step of 0.15 fires once, the first step
        // of 1 fires twice more, and the last step finds the timer gone.
        unsigned int repeat;
        // Replaces the interval for the first firing. After the ignored first frame, two steps of
        // 0.6 pass the delay of 1 and leave 0.2; another 0.6 makes 0.8 and passes the interval of
        // 0.5.
        float delay;
        // A step of 0.35 with an interval of 0.1 fires three times and leaves 0.05, so the next
        // 0.06 is enough for a fourth. With the tiny interval, 0.016 minus 1e-10 is still 0.016 as
        // a float, so subtracting step by step would never end.
        std::vector<float> frames;
        std::vector<float> fired; // with these delta times
    } cases[] = {
        {"the first frame starts the clock", 0.1f, REPEAT_FOREVER, 0, {5, 0.05f}, {}},
        {"catches up in whole steps and keeps the rest",
         0.1f,
         REPEAT_FOREVER,
         0,
         {0, 0.35f, 0.06f},
         {0.1f, 0.1f, 0.1f, 0.1f}},
        {"no interval: once a frame", 0, REPEAT_FOREVER, 0, {0, 0.2f, 0, 0.3f}, {0.2f, 0, 0.3f}},
        {"two repeats are three times", 0.1f, 2, 0, {0, 0.15f, 1, 1}, {0.1f, 0.1f, 0.1f}},
        {"delay, then interval", 0.5f, REPEAT_FOREVER, 1, {0.6f, 0.6f, 0.6f, 0.6f}, {1, 0.5f}},
        {"once after a delay", 0, 0, 1, {0, 0.6f, 0.6f, 5}, {1}},
        {"an interval too small to be subtracted", 1e-10f, REPEAT_FOREVER, 0, {0, 0.016f}, {1e-10f}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        std::vector<float> fired;
        scheduler->schedule([&fired](float dt) { fired.push_back(dt); }, &target, test.interval, test.repeat,
                            test.delay, false, "timer");
        for (const float dt : test.frames)
            scheduler->update(dt);
        EXPECT_THAT(fired, Pointwise(FloatNear(1e-6f), test.fired));
        // Timers with a limited number of repeats remove themselves after the last one.
        EXPECT_EQ(scheduler->isScheduled("timer", &target), test.repeat == REPEAT_FOREVER);
        // The callback refers to this round's vector, so it has to go before the vector does. The
        // next case also needs a fresh clock.
        scheduler->unscheduleAllForTarget(&target);
    }
}

TEST_F(TimerTest, ScheduledAgainRestartsWithItsFirstAction) {
    std::vector<int> fired;
    schedule(
        "key", [&] { fired.push_back(1); }, 0.5f);
    scheduler->update(0);
    scheduler->update(0.4f);
    // The new interval of 0.3 applies and the 0.4 already elapsed is dropped, but the action
    // passed here is ignored. The next 0.2 starts the clock, and two more make 0.4, which fires
    // the first action.
    schedule(
        "key", [&] { fired.push_back(2); }, 0.3f);
    scheduler->update(0.2f);
    scheduler->update(0.2f);
    EXPECT_THAT(fired, IsEmpty());
    scheduler->update(0.2f);
    EXPECT_THAT(fired, ElementsAre(1));
}

TEST_F(TimerTest, ActionsMayRemoveAndScheduleTimersOfTheirTarget) {
    std::vector<std::string> fired;
    // A timer that fires once schedules its own key again, with and without removing it first.
    for (const bool removesItself : {false, true}) {
        const std::string key = removesItself ? "removed" : "kept";
        const auto again = [&fired, key](float) { fired.push_back(key + " again"); };
        scheduler->schedule(
            [this, removesItself, key, again](float) {
                if (removesItself)
                    scheduler->unschedule(key, &target);
                // After removing its own timer the closure still reads its captures, so the
                // scheduler has to keep a running callback alive until it returns.
                scheduler->schedule(again, &target, 0, 0, 0, false, key);
            },
            &target, 0, 0, 0, false, key);
    }
    schedule("remover", [&] {
        fired.push_back("remover");
        scheduler->unschedule("remover", &target);
        scheduler->unschedule("victim", &target);
    });
    schedule("victim", [&] { fired.push_back("victim"); });
    schedule("last", [&] { fired.push_back("last"); });
    scheduler->update(0);
    scheduler->update(1);
    EXPECT_THAT(fired, ElementsAre("remover", "last"));
    fired.clear();
    scheduler->update(1);
    // The timers scheduled anew were added at the end and had their clocks started in the frame
    // before, so they fire now, after the older one.
    EXPECT_THAT(fired, ElementsAre("last", "kept again", "removed again"));
}

TEST_F(TimerTest, RestartsFromWithinItsAction) {
    int fired = 0;
    schedule(
        "key",
        [&] {
            if (++fired == 1)
                schedule(
                    "key", [] {}, 0.5f);
        },
        0.1f);
    scheduler->update(0);
    // A step of 0.35 would fire three times at 0.1. The restart during the first firing discards
    // the remaining steps.
    scheduler->update(0.35f);
    EXPECT_EQ(fired, 1);
    scheduler->update(0);
    scheduler->update(0.5f);
    EXPECT_EQ(fired, 2);
}

TEST_F(TimerTest, ActionsMayRemoveWholeTargets) {
    std::vector<std::string> fired;
    schedule("first", [&] {
        fired.push_back("first");
        scheduler->unscheduleAllForTarget(&target);
        scheduler->unscheduleAllForTarget(&otherTarget);
    });
    schedule("second", [&] { fired.push_back("second"); });
    scheduler->schedule([&](float) { fired.push_back("other"); }, &otherTarget, 0, false, "other");
    scheduler->schedulePerFrame([&](float) { fired.push_back("update"); }, &target, 1, false);
    scheduler->update(0);
    scheduler->update(1);
    scheduler->update(1);
    // The per-frame update runs before timers, twice until the first timer fires. That timer then
    // removes both targets, so neither the later timers nor another update are called.
    EXPECT_THAT(fired, ElementsAre("update", "update", "first"));
}

TEST_F(TimerTest, CallsMemberFunctions) {
    struct Clock : Ref {
        void tick(float dt) { time += dt; }
        void tock(float) { time = 0; }
        float time = 0;
    } clock;
    const auto tick = static_cast<TimerSelector>(&Clock::tick);
    const auto tock = static_cast<TimerSelector>(&Clock::tock);
    scheduler->schedule(tick, &clock, 0.5f, false);
    EXPECT_TRUE(scheduler->isScheduled(tick, &clock));
    EXPECT_FALSE(scheduler->isScheduled(tock, &clock));
    scheduler->update(0);
    scheduler->update(1);
    // Two firings of 0.5 add up to 1.
    EXPECT_EQ(clock.time, 1);
    scheduler->unschedule(tick, &clock);
    scheduler->update(1);
    EXPECT_EQ(clock.time, 1);
}

TEST_F(TimerTest, RefusesToMixPausedAndRunningTimers) {
    schedule("running", [] {});
    // The target already has a running timer, and pausing applies to a target as a whole, so a
    // paused one beside it is refused by ending the program.
    EXPECT_DEATH(scheduler->schedule([](float) {}, &target, 0, true, "paused"), "");
}

} // namespace
