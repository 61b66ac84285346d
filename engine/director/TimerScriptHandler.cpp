/*
 * Passes the handle of a script function and the timer's step to the script engine when the timer
 * fires.
 */
#include "engine/director/TimerScriptHandler.h"

#include "engine/script/ScriptEngineManager.h"

namespace engine {

// The repeat count stays 0, so Timer::fire() reports exhaustion after each call: at most one call
// per update.
bool TimerScriptHandler::initWithScriptHandler(int handler, float seconds) {
    _scriptHandler = handler;
    _elapsed = NOT_STARTED;
    _interval = seconds;
    return true;
}

void TimerScriptHandler::trigger(float dt) {
    ScriptEngineProtocol* script = ScriptEngineManager::getInstance()->getScriptEngine();
    if (!script || _scriptHandler == 0)
        return;
    SchedulerScriptData data{_scriptHandler, dt, nullptr};
    ScriptEvent event{ScriptEventType::SCHEDULE, &data};
    script->dispatchScriptEvent(&event);
}

} // namespace engine
