#pragma once

#include "engine/base/Ref.h"

#include <vector>

namespace engine {

class Renderer;

/// Lends the renderer's queues to group commands. Queues are never removed, their ids are used again.
class GroupCommandManager : public Ref {
public:
    explicit GroupCommandManager(Renderer& renderer) : _renderer(renderer) {}

    int getGroupID();
    void releaseGroupID(int groupID) { _freeIDs.push_back(groupID); }

private:
    Renderer& _renderer;
    std::vector<int> _freeIDs;
};

} // namespace engine
