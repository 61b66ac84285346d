/*
 * Ties the lifetime of a script function's handle to a reference-counted object, in three kinds: a
 * plain one, one with a timer and one with touch settings. Each create() passes its new object
 * through finishCreate(), and the base destructor gives the handle back to the script engine.
 */
#include "engine/director/ScriptHandlerEntry.h"

#include "engine/director/TimerScriptHandler.h"
#include "engine/script/ScriptEngineManager.h"

namespace engine {

ScriptHandlerEntry::ScriptHandlerEntry(int handler) : _handler(handler) {
    // One counter serves all kinds of entry, so IDs start at 1 and a touch entry does not share
    // its ID with a scheduler entry.
    static int lastEntryId = 0;
    _entryId = ++lastEntryId;
}

ScriptHandlerEntry* ScriptHandlerEntry::create(int handler) {
    return finishCreate(new ScriptHandlerEntry(handler), true);
}

ScriptHandlerEntry::~ScriptHandlerEntry() {
    ScriptEngineProtocol* engine = ScriptEngineManager::getInstance()->getScriptEngine();
    // With no engine or with handler 0 there is no binding to remove.
    if (_handler != 0 && engine)
        engine->removeHandlerBinding(_handler);
}

SchedulerScriptHandlerEntry::SchedulerScriptHandlerEntry(int handler, float interval, bool paused)
    : ScriptHandlerEntry(handler), _timer(new TimerScriptHandler), _paused(paused) {
    _timer->initWithScriptHandler(handler, interval);
}

SchedulerScriptHandlerEntry* SchedulerScriptHandlerEntry::create(int handler, float interval, bool paused) {
    return finishCreate(new SchedulerScriptHandlerEntry(handler, interval, paused), true);
}

SchedulerScriptHandlerEntry::~SchedulerScriptHandlerEntry() {
    // Drops the reference from new. The base destructor runs afterwards, so the timer is let go
    // before the handle.
    _timer->release();
}

TouchScriptHandlerEntry::TouchScriptHandlerEntry(int handler, bool multiTouch, int priority, bool swallows)
    : ScriptHandlerEntry(handler), _multiTouch(multiTouch), _priority(priority), _swallows(swallows) {}

TouchScriptHandlerEntry* TouchScriptHandlerEntry::create(int handler, bool multiTouch, int priority,
                                                         bool swallows) {
    return finishCreate(new TouchScriptHandlerEntry(handler, multiTouch, priority, swallows), true);
}

} // namespace engine
