#include "engine/director/AsyncTaskPool.h"

#include "tests/support/HeadlessDirector.h"

#include <gtest/gtest.h>

#include <future>
#include <memory>
#include <thread>
#include <vector>

using engine::AsyncTaskPool;

TEST(AsyncTaskPool, runsTasksInTheirOrderAndAnswersOnTheMainThread) {
    const engine::HeadlessDirector director;
    const std::thread::id mainThread = std::this_thread::get_id();
    std::vector<int> done; // by the one thread for files, until the last answer is there
    std::vector<int> answered;
    int numbers[] = {0, 1, 2, 3};
    for (int& number : numbers) {
        AsyncTaskPool::getInstance()->enqueue(
            AsyncTaskPool::TaskType::FILES,
            [&](void* param) {
                EXPECT_EQ(std::this_thread::get_id(), mainThread);
                answered.push_back(*static_cast<int*>(param));
            },
            &number,
            [&] {
                EXPECT_NE(std::this_thread::get_id(), mainThread);
                done.push_back(number);
            });
    }
    EXPECT_TRUE(answered.empty());
    while (answered.size() < std::size(numbers))
        director.frame();
    EXPECT_EQ(done, (std::vector{0, 1, 2, 3}));
    EXPECT_EQ(answered, done);
}

TEST(AsyncTaskPool, finishesTheRunningTaskAndDropsTheOthers) {
    const engine::HeadlessDirector director;
    std::promise<void> started;
    std::promise<void> othersDropped;
    bool answered = false;
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::OTHER, [&](void*) { answered = true; }, nullptr,
        [&] {
            started.set_value();
            othersDropped.get_future().wait();
        });
    started.get_future().wait();

    const auto fail = [](auto&&...) { ADD_FAILURE() << "a dropped task came to life"; };
    std::shared_ptr<void> witness(nullptr, [&](void*) { othersDropped.set_value(); });
    AsyncTaskPool::getInstance()->enqueue(AsyncTaskPool::TaskType::OTHER, fail, nullptr,
                                          [fail, witness = std::move(witness)] { fail(); });
    AsyncTaskPool::destroyInstance();
    director.frame();
    EXPECT_TRUE(answered);
}
