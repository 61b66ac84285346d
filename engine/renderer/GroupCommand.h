#pragma once

#include "engine/renderer/RenderCommand.h"

namespace engine {

class GroupCommandManager;

/// Executes a render queue of its own at its place in the order of drawing. Commands enter that queue between
/// Renderer::pushGroup(getRenderQueueID()) and popGroup. The director's renderer exists before the first one.
class GroupCommand : public RenderCommand {
public:
    GroupCommand();
    ~GroupCommand() override;
    GroupCommand(const GroupCommand&) = delete;
    GroupCommand& operator=(const GroupCommand&) = delete;

    using RenderCommand::init;
    void init(float globalZOrder);

    int getRenderQueueID() const { return _renderQueueID; }

private:
    GroupCommandManager* _manager;
    int _renderQueueID;
};

} // namespace engine
