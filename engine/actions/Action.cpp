#include "engine/actions/Action.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/script/ScriptEngineManager.h"

namespace engine {

Action::Action() {
    if (ScriptEngineProtocol* script = ScriptEngineManager::getInstance()->getScriptEngine())
        _scriptType = script->getScriptKind();
}

std::string Action::description() const {
    return "<Action | Tag = " + std::to_string(_tag);
}

Action* Action::clone() const {
    // A string literal is never null, so the condition is false and this fails whenever it is
    // reached.
    ENGINE_ASSERT(!"overridden", "");
    return nullptr;
}

Action* Action::reverse() const {
    ENGINE_ASSERT(!"overridden", "");
    return nullptr;
}

bool Action::isDone() const {
    return true;
}

void Action::startWithTarget(Node* target) {
    _originalTarget = _target = target;
}

void Action::stop() {
    // The original target stays, because ActionManager::removeAction looks up a stopped action by
    // it.
    _target = nullptr;
}

void Action::step(float) {
    log("[Action step]. override me");
}

void Action::update(float) {
    log("[Action update]. override me");
}

bool Action::sendUpdateEventToScript(float t, Action* action) const {
    constexpr int SCRIPT_WITH_ACTIONS = 2;
    constexpr int UPDATE_EVENT = 0;
    return _scriptType == SCRIPT_WITH_ACTIONS &&
           ScriptEngineManager::sendActionEventToJS(action, UPDATE_EVENT, &t);
}

} // namespace engine
