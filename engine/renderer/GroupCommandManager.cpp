/*
 * Lends the most recently returned queue id first and creates a queue only when none is free.
 */
#include "engine/renderer/GroupCommandManager.h"

#include "engine/renderer/Renderer.h"

namespace engine {

int GroupCommandManager::getGroupID() {
    if (_freeIDs.empty())
        return _renderer.createRenderQueue();
    const int groupID = _freeIDs.back();
    _freeIDs.pop_back();
    return groupID;
}

} // namespace engine
