/*
 * Keeps one render queue id on loan from the manager for as long as the command lives.
 */
#include "engine/renderer/GroupCommand.h"

#include "engine/director/Director.h"
#include "engine/renderer/GroupCommandManager.h"
#include "engine/renderer/Renderer.h"

namespace engine {

GroupCommand::GroupCommand()
    : RenderCommand(Type::GROUP_COMMAND),
      _manager(Director::getInstance()->getRenderer()->getGroupCommandManager()),
      _renderQueueID(_manager->getGroupID()) {
    // A node can outlive the renderer.
    _manager->retain();
}

GroupCommand::~GroupCommand() {
    // The id goes back first, since the release may destroy the manager.
    _manager->releaseGroupID(_renderQueueID);
    _manager->release();
}

void GroupCommand::init(float globalZOrder) {
    _globalOrder = globalZOrder;
    // The manager lends the last returned id first, so this order gives the same id again.
    _manager->releaseGroupID(_renderQueueID);
    _renderQueueID = _manager->getGroupID();
}

} // namespace engine
