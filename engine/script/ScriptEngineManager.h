#pragma once

#include "engine/base/ScriptBinding.h"

#include <memory>

namespace engine {

class Action;
class Node;
class Ref;

enum class ScriptEventType : int {
    NODE = 0,
    MENU_ITEM = 1,
    SCHEDULE = 3,
    TOUCH = 4,
    TOUCHES = 5,
    ACCELEROMETER = 6,
    KEY_RELEASED = 7,
    EDIT_BOX = 9,
    COMPONENT = 10,
    RESTART = 11,
    ACTION = 12,
};

/// What a script engine is told: the kind of event and the record that belongs to it. Senders build both on
/// their stack; they own nothing.
struct ScriptEvent {
    ScriptEventType type;
    void* data;
};

struct BasicScriptData {
    void* nativeObject;
    void* value;
};

struct SchedulerScriptData {
    int handler;
    float elapse;
    Node* node;
};

struct ActionObjectScriptData {
    void* nativeObject;
    int* eventType;
    void* param;
};

struct CommonScriptData {
    int handler;
    char eventName[64];
    Ref* eventSource;
    char eventSourceClassName[64];
};

/// What an embedded scripting language offers the engine.
class ScriptEngineProtocol : public ScriptBinding {
public:
    virtual void removeHandlerBinding(int handler) = 0;
    /// Non-zero when the script side handled the event.
    virtual int dispatchScriptEvent(ScriptEvent* event) = 0;
    virtual void setInScriptCall(bool inScriptCall) = 0;
    virtual bool isInScriptCall() = 0;
    virtual void afterTransitionExit() = 0;
};

/// Holds the installed script engine, if there is one. Without one every sender reports "not handled".
class ScriptEngineManager {
public:
    static ScriptEngineManager* getInstance();
    static void destroyInstance();

    ScriptEngineProtocol* getScriptEngine() const { return _scriptEngine.get(); }
    /// Takes ownership of the engine.
    void setScriptEngine(ScriptEngineProtocol* engine);
    void removeScriptEngine();

    static bool sendNodeEventToJS(Node* node, int action);
    static bool sendNodeEventToJSExtended(Node* node, int action);
    static void sendNodeEventToLua(Node* node, int action);
    static bool sendActionEventToJS(Action* action, int eventType, void* param);

private:
    static ScriptEngineManager* s_pSharedScriptEngineManager;
    std::unique_ptr<ScriptEngineProtocol> _scriptEngine;
};

} // namespace engine
