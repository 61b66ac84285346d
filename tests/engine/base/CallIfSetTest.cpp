/*
 * Checks that a callback called through the helper keeps its state and may overwrite itself while
 * running.
 */
#include "engine/base/CallIfSet.h"

#include <gtest/gtest.h>
#include <string>

using namespace engine;

TEST(CallIfSetTest, WhatACallbackKeepsInItselfLasts) {
    std::function<int()> count = [calls = 0]() mutable { return ++calls; };
    EXPECT_EQ(callIfSet(count), 1);
    // The copy starts from a count of 1, so both reach 2 independently.
    std::function<int()> copy = count;
    EXPECT_EQ(callIfSet(count), 2);
    EXPECT_EQ(callIfSet(copy), 2) << "it goes on by itself";
}

TEST(CallIfSetTest, ACallbackMayReplaceItself) {
    std::function<std::string()> callback;
    callback = [&callback, name = std::string("the first of two callbacks")] {
        // This assignment drops the stored lambda that is still running, yet name is read
        // afterwards; the helper has to keep it alive.
        callback = [] { return std::string("the second"); };
        return name;
    };
    EXPECT_EQ(callIfSet(callback), "the first of two callbacks");
    EXPECT_EQ(callIfSet(callback), "the second");
    callback = nullptr;
    // An empty callback yields a default value.
    EXPECT_EQ(callIfSet(callback), "");
}
