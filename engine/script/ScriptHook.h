#pragma once

#include "engine/script/ScriptEngineManager.h"

namespace engine {

/// Numbered as a script engine knows them.
enum class NodeEvent { ENTER = 0, EXIT = 1, CLEANUP = 4 };

/// Offers the event to the script that a node may be bound to. True when the script has taken it over.
inline bool isTakenByScript(Node* node, int scriptType, NodeEvent event) {
    constexpr int BINDING_THAT_OVERRIDES = 2;
    return scriptType == BINDING_THAT_OVERRIDES &&
           ScriptEngineManager::sendNodeEventToJSExtended(node, static_cast<int>(event));
}

} // namespace engine
