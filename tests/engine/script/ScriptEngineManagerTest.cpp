/*
 * Puts a recording script engine into the ScriptEngineManager singleton and checks which calls
 * reach it from node and action events, script handler entries and the scheduler. The singleton
 * carries its engine from one test to the next, so a test that installs one removes it at its end.
 * Autoreleased entries end when the current pool is cleared, which is why the tests clear it
 * before they look at what the engine wrote down.
 */
#include "engine/script/ScriptEngineManager.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/base/Ref.h"
#include "engine/director/Scheduler.h"
#include "engine/director/ScriptHandlerEntry.h"

#include <gtest/gtest.h>

#include <vector>

using namespace engine;

namespace {

/// Writes down what it is told.
struct ScriptEngine : ScriptEngineProtocol {
    int getScriptKind() override { return 2; }
    void removeObjectBinding(Ref*) override { ++removedObjects; }
    void removeHandlerBinding(int handler) override { removedHandlers.push_back(handler); }
    int dispatchScriptEvent(ScriptEvent* event) override {
        events.push_back(event->type);
        return 1;
    }
    bool takeAssertion(const char*) override { return true; }
    void setInScriptCall(bool value) override { inScriptCall = value; }
    bool isInScriptCall() override { return inScriptCall; }
    void onObjectReleased(Ref*) override { ++releasedObjects; }
    void afterTransitionExit() override {}

    std::vector<ScriptEventType> events;
    std::vector<int> removedHandlers;
    int removedObjects = 0;
    int releasedObjects = 0;
    bool inScriptCall = false;
};

} // namespace

TEST(ScriptEngineManager, handlesNothingWithoutAnEngine) {
    EXPECT_EQ(ScriptEngineManager::getInstance()->getScriptEngine(), nullptr);
    EXPECT_FALSE(ScriptEngineManager::sendNodeEventToJS(nullptr, 0));
    EXPECT_FALSE(ScriptEngineManager::sendNodeEventToJSExtended(nullptr, 0));
    EXPECT_FALSE(ScriptEngineManager::sendActionEventToJS(nullptr, 0, nullptr));
    EXPECT_FALSE(engine_assert_script_compatible("message"));

    // With no engine to tell, the entry for handler 7 still has to end quietly when the pool lets
    // go of it.
    TouchScriptHandlerEntry::create(7, false, 0, false);
    PoolManager::getInstance()->getCurrentPool()->clear();
}

TEST(ScriptEngineManager, tellsTheEngine) {
    auto* script = new ScriptEngine;
    ScriptEngineManager::getInstance()->setScriptEngine(script);
    ScriptEngineManager::getInstance()->setScriptEngine(script);

    EXPECT_TRUE(ScriptEngineManager::sendNodeEventToJS(nullptr, 0));
    EXPECT_TRUE(ScriptEngineManager::sendActionEventToJS(nullptr, 0, nullptr));
    EXPECT_EQ(script->events, (std::vector{ScriptEventType::NODE, ScriptEventType::ACTION}));

    // An event that a script brought about does not go back to it.
    script->inScriptCall = true;
    EXPECT_FALSE(ScriptEngineManager::sendNodeEventToJSExtended(nullptr, 0));
    // The flag must still be up here: were it down, this call would reach the engine and return
    // true as before. So the extended call leaves the flag alone and this one takes it down.
    EXPECT_FALSE(ScriptEngineManager::sendNodeEventToJS(nullptr, 0));
    EXPECT_FALSE(script->inScriptCall);
    EXPECT_EQ(script->events.size(), 2u);

    const int id = TouchScriptHandlerEntry::create(7, false, 0, false)->getEntryId();
    EXPECT_EQ(ScriptHandlerEntry::create(0)->getEntryId(), id + 1);
    PoolManager::getInstance()->getCurrentPool()->clear();
    // Two entries end, but the one with handler 0 has no handler to remove.
    EXPECT_EQ(script->removedHandlers, std::vector{7});
    EXPECT_EQ(script->releasedObjects, 2);
    EXPECT_EQ(script->removedObjects, 2);

    ScriptEngineManager::getInstance()->removeScriptEngine();
    EXPECT_EQ(ScriptEngineManager::getInstance()->getScriptEngine(), nullptr);
}

TEST(ScriptEngineManager, callsAScriptFunctionUntilItIsUnscheduled) {
    auto* script = new ScriptEngine;
    ScriptEngineManager::getInstance()->setScriptEngine(script);
    Scheduler scheduler;
    const unsigned int entry = scheduler.scheduleScriptFunc(7, 1, false);
    scheduler.scheduleScriptFunc(8, 1, true);
    PoolManager::getInstance()->getCurrentPool()->clear();

    // The first update only starts the clock.
    for (int frame = 0; frame < 5; ++frame)
        scheduler.update(0.5f);
    // Four frames of 0.5 are left after the first, 2 seconds in all, which gives two calls at an
    // interval of 1. Handler 8 is paused and adds none.
    EXPECT_EQ(script->events, std::vector(2, ScriptEventType::SCHEDULE));

    scheduler.unscheduleScriptEntry(entry);
    scheduler.update(1);
    EXPECT_EQ(script->events.size(), 2u);
    EXPECT_EQ(script->removedHandlers, std::vector{7});

    // Handler 8 is still scheduled, and the scheduler is destroyed after this line, so that entry
    // ends with no engine installed.
    ScriptEngineManager::getInstance()->removeScriptEngine();
}
