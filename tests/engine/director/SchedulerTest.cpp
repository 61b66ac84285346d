/*
 * Checks in which order a frame calls what was scheduled: updates by priority, then timers, then
 * functions handed over for the main thread. Targets write their names into a shared list, and the
 * fixture's frame function runs one update and returns that list. Other tests change the schedule
 * from inside a callback, pause and remove targets, and queue functions from several threads.
 */
#include "engine/director/Scheduler.h"

#include <gmock/gmock.h>

#include <atomic>
#include <memory>
#include <string>
#include <thread>
#include <vector>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

class SchedulerTest : public testing::Test {
protected:
    struct Target {
        std::string name;
        std::vector<std::string>* calls;
        // Does nothing by default, so update can call it without checking whether it is set.
        std::function<void()> action = [] {};

        void update(float) {
            calls->push_back(name);
            action();
        }
    };

    // This body runs before the members are destroyed, so the fixture lets go of the scheduler
    // while the targets it points to still exist.
    ~SchedulerTest() override { scheduler->release(); }

    Target* add(const std::string& name, int priority) {
        // The scheduler keeps plain pointers, so each target is allocated on its own and stays in
        // place when the vector grows.
        _targets.push_back(std::make_unique<Target>(name, &calls));
        scheduler->scheduleUpdate(_targets.back().get(), priority, false);
        return _targets.back().get();
    }

    /// The names of the targets that one frame calls.
    std::vector<std::string> frame() {
        calls.clear();
        scheduler->update(0.1f);
        return calls;
    }

    Scheduler* scheduler = new Scheduler;
    std::vector<std::string> calls;

private:
    std::vector<std::unique_ptr<Target>> _targets;
};

TEST_F(SchedulerTest, CallsUpdatesByPriorityThenTimersThenFunctions) {
    scheduler->performFunctionInMainThread([this] { calls.push_back("function"); });
    scheduler->schedule([this](float) { calls.push_back("timer"); }, this, 0, false, "timer");
    add("5", 5);
    add("0", 0);
    add("-3", -3);
    add("system", Scheduler::PRIORITY_SYSTEM);
    add("1", 1);
    add("5 again", 5);
    add("0 again", 0);
    // The timer is missing because its first frame only starts its clock. In the second frame it
    // fires, while the function, which runs once, is gone. Equal priorities keep the order in
    // which they were added.
    EXPECT_THAT(frame(), ElementsAre("system", "-3", "0", "0 again", "1", "5", "5 again", "function"));
    EXPECT_THAT(frame(), ElementsAre("system", "-3", "0", "0 again", "1", "5", "5 again", "timer"));
}

TEST_F(SchedulerTest, ATargetHasOneUpdate) {
    Target* mover = add("mover", 0);
    add("other", 0);
    // The target is already scheduled with this priority, so the call changes nothing: it is not
    // called twice, and the paused flag does not stop it. A different priority, as below, moves
    // it.
    scheduler->scheduleUpdate(mover, 0, true);
    EXPECT_THAT(frame(), ElementsAre("mover", "other"));
    scheduler->scheduleUpdate(mover, 1, false);
    EXPECT_THAT(frame(), ElementsAre("other", "mover"));
}

TEST_F(SchedulerTest, UpdatesMayChangeTheListTheyAreCalledFrom) {
    Target* first = add("first", 1);
    Target* second = add("second", 1);
    Target* third = add("third", 1);
    add("fourth", 1);
    first->action = [&] {
        scheduler->unscheduleUpdate(first);
        scheduler->unscheduleUpdate(second);
        scheduler->unscheduleUpdate(third);
        // The walk has reached priority 1, so the place at -1 has passed and third waits for the
        // next frame.
        scheduler->scheduleUpdate(third, -1, false);
    };
    EXPECT_THAT(frame(), ElementsAre("first", "fourth"));
    EXPECT_THAT(frame(), ElementsAre("third", "fourth"));

    // Here the walk is at -1 and the new target has priority 0. It still lies ahead, so it is
    // called in the same frame.
    third->action = [&] { add("new", 0); };
    EXPECT_THAT(frame(), ElementsAre("third", "new", "fourth"));
}

TEST_F(SchedulerTest, PausesAndResumesTargets) {
    Target* one = add("one", 0);
    Target* two = add("two", -1);
    scheduler->schedule([this](float) { calls.push_back("timer"); }, one, 0, false, "timer");
    frame();

    scheduler->pauseTarget(one);
    EXPECT_TRUE(scheduler->isTargetPaused(one));
    EXPECT_THAT(frame(), ElementsAre("two"));
    scheduler->resumeTarget(one);
    EXPECT_THAT(frame(), ElementsAre("two", "one", "timer"));

    const auto paused = scheduler->pauseAllTargetsWithMinPriority(0);
    EXPECT_THAT(paused, UnorderedElementsAre(one));
    EXPECT_THAT(frame(), ElementsAre("two"));
    scheduler->pauseTarget(two);
    // Two was already paused on its own, yet it is in the returned set as well, so resuming the
    // set wakes it too.
    scheduler->resumeTargets(scheduler->pauseAllTargets());
    EXPECT_THAT(frame(), ElementsAre("two", "one", "timer"));
}

TEST_F(SchedulerTest, RemovesFromAPriorityOn) {
    add("system", Scheduler::PRIORITY_SYSTEM);
    Target* withTimer = add("with timer", -5);
    scheduler->schedule([](float) {}, withTimer, 0, false, "timer");
    add("0", 0);
    add("7", 7);
    // The target with priority -5 goes as well, although its update lies below the limit, because
    // it also has a timer. Only the system target stays.
    scheduler->unscheduleAllWithMinPriority(0);
    EXPECT_THAT(frame(), ElementsAre("system"));
    scheduler->unscheduleAll();
    EXPECT_THAT(frame(), IsEmpty());
}

TEST_F(SchedulerTest, RunsFunctionsOfOtherThreadsInOrderOnThisOne) {
    constexpr int THREADS = 4;
    constexpr int FUNCTIONS = 500;
    const auto mainThread = std::this_thread::get_id();
    std::vector<int> done(THREADS);
    std::atomic<int> running = THREADS;
    std::vector<std::thread> threads;
    for (int t = 0; t < THREADS; ++t)
        threads.emplace_back([&, t] {
            for (int i = 0; i < FUNCTIONS; ++i)
                scheduler->performFunctionInMainThread([&, t, i] {
                    EXPECT_EQ(std::this_thread::get_id(), mainThread);
                    // Each thread's functions must arrive in the order they were queued. The
                    // counters need no lock, since they are touched only on this thread.
                    EXPECT_EQ(done[t]++, i);
                });
            --running;
        });
    while (running > 0)
        scheduler->update(0);
    for (std::thread& thread : threads)
        thread.join();
    // A thread may have queued functions after the last update in the loop began. With the threads
    // joined, this update runs whatever is left.
    scheduler->update(0);
    EXPECT_THAT(done, testing::Each(FUNCTIONS));
}

TEST_F(SchedulerTest, AFunctionQueuedByAFunctionWaitsForTheNextFrame) {
    scheduler->performFunctionInMainThread([this] {
        calls.push_back("outer");
        scheduler->performFunctionInMainThread([this] { calls.push_back("inner"); });
    });
    // The functions to run are settled before the first one is called, so one that queues another
    // cannot prolong its own frame.
    EXPECT_THAT(frame(), ElementsAre("outer"));
    EXPECT_THAT(frame(), ElementsAre("inner"));

    scheduler->performFunctionInMainThread([this] { calls.push_back("discarded"); });
    scheduler->removeAllFunctionsToBePerformedInMainThread();
    EXPECT_THAT(frame(), IsEmpty());
}

} // namespace
