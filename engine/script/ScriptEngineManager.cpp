/*
 * Passes node and action events to the installed script engine and reports whether it handled
 * them. The senders wrap their arguments in a record, and dispatch delivers it, answering false
 * when no engine is installed.
 */
#include "engine/script/ScriptEngineManager.h"

namespace engine {

namespace {

ScriptEngineProtocol* installedEngine() {
    return ScriptEngineManager::getInstance()->getScriptEngine();
}

// The event and its record lie on the stack, so their pointers hold only until the engine returns.
bool dispatch(ScriptEventType type, void* data) {
    ScriptEvent event{type, data};
    ScriptEngineProtocol* engine = installedEngine();
    return engine && engine->dispatchScriptEvent(&event) != 0;
}

bool sendNodeEvent(Node* node, int action) {
    BasicScriptData data{node, &action};
    return dispatch(ScriptEventType::NODE, &data);
}

} // namespace

ScriptEngineManager* ScriptEngineManager::s_pSharedScriptEngineManager = nullptr;

ScriptEngineManager* ScriptEngineManager::getInstance() {
    if (!s_pSharedScriptEngineManager)
        s_pSharedScriptEngineManager = new ScriptEngineManager;
    return s_pSharedScriptEngineManager;
}

// The binding is cleared first, or it would point to an engine that is deleted with the manager. A
// later getInstance makes a new manager without an engine.
void ScriptEngineManager::destroyInstance() {
    ScriptBinding::install(nullptr);
    delete s_pSharedScriptEngineManager;
    s_pSharedScriptEngineManager = nullptr;
}

void ScriptEngineManager::setScriptEngine(ScriptEngineProtocol* engine) {
    ScriptBinding::install(engine);
    // Resetting to the pointer already held would delete the engine that is being installed.
    if (engine != _scriptEngine.get())
        _scriptEngine.reset(engine);
}

void ScriptEngineManager::removeScriptEngine() {
    setScriptEngine(nullptr);
}

// An event raised during a script call is not sent back to the script. The flag is used up here,
// so the next event goes through.
bool ScriptEngineManager::sendNodeEventToJS(Node* node, int action) {
    ScriptEngineProtocol* engine = installedEngine();
    if (engine && engine->isInScriptCall()) {
        engine->setInScriptCall(false);
        return false;
    }
    return sendNodeEvent(node, action);
}

// Holds back the event as sendNodeEventToJS does, but leaves the flag set.
bool ScriptEngineManager::sendNodeEventToJSExtended(Node* node, int action) {
    ScriptEngineProtocol* engine = installedEngine();
    return !(engine && engine->isInScriptCall()) && sendNodeEvent(node, action);
}

void ScriptEngineManager::sendNodeEventToLua(Node* node, int action) {
    sendNodeEvent(node, action);
}

bool ScriptEngineManager::sendActionEventToJS(Action* action, int eventType, void* param) {
    ActionObjectScriptData data{action, &eventType, param};
    return dispatch(ScriptEventType::ACTION, &data);
}

} // namespace engine
