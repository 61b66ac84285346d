#include "engine/renderer/Renderer.h"

#include "engine/base/Assert.h"
#include "engine/director/Director.h"
#include "engine/math/Rect.h"
#include "engine/renderer/CaptureScreenCallbackCommand.h"
#include "engine/renderer/CustomCommand.h"
#include "engine/renderer/GroupCommand.h"
#include "engine/renderer/GroupCommandManager.h"
#include "engine/renderer/TrianglesCommand.h"
#include "engine/renderer/backend/CommandBuffer.h"
#include "engine/renderer/backend/Device.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Scene.h"

#include <cmath>

namespace engine {

Renderer::Renderer() : _groupCommandManager(new GroupCommandManager(*this)) {
    createRenderQueue();
}

Renderer::~Renderer() {
    _groupCommandManager->release();
    if (_commandBuffer)
        _commandBuffer->release();
}

void Renderer::init() {
    if (_commandBuffer)
        return;
    _triangleCommandBufferManager.init();
    useCurrentBuffers();
    _commandBuffer = backend::Device::getInstance()->newCommandBuffer();
}

void Renderer::addCommand(RenderCommand* command) {
    addCommand(command, _commandGroupStack.back());
}

void Renderer::addCommand(RenderCommand* command, int renderQueueID) {
    ENGINE_ASSERT(!_isRendering, "Cannot add command while rendering");
    ENGINE_ASSERT(renderQueueID >= 0 && static_cast<std::size_t>(renderQueueID) < _renderGroups.size(),
                  "Invalid render queue");
    ENGINE_ASSERT(command->getType() != RenderCommand::Type::UNKNOWN_COMMAND, "Invalid Command Type");
    _renderGroups[renderQueueID].push_back(command);
}

void Renderer::pushGroup(int renderQueueID) {
    ENGINE_ASSERT(!_isRendering, "Cannot change render queue while rendering");
    _commandGroupStack.push_back(renderQueueID);
}

void Renderer::popGroup() {
    ENGINE_ASSERT(!_isRendering, "Cannot change render queue while rendering");
    _commandGroupStack.pop_back();
}

int Renderer::createRenderQueue() {
    _renderGroups.emplace_back();
    return static_cast<int>(_renderGroups.size()) - 1;
}

void Renderer::beginFrame() {
    _commandBuffer->beginFrame();
}

void Renderer::render() {
    _isRendering = true;
    for (RenderQueue& queue : _renderGroups)
        queue.sort();
    visitRenderQueue(_renderGroups[DEFAULT_RENDER_QUEUE]);
    clean();
    _isRendering = false;
}

void Renderer::endFrame() {
    _commandBuffer->endFrame();
    _triangleCommandBufferManager.putbackAllBuffers();
    useCurrentBuffers();
}

void Renderer::clean() {
    for (RenderQueue& queue : _renderGroups)
        queue.clear();
    _queuedClearCommands = 0;
}

void Renderer::visitRenderQueue(const RenderQueue& queue) {
    doVisitRenderQueue(queue.getSubQueue(RenderQueue::QUEUE_GROUP::GLOBALZ_NEG));

    pushStateBlock();
    setDepthTest(true);
    setDepthWrite(true);
    setCullMode(backend::CullMode::BACK);
    doVisitRenderQueue(queue.getSubQueue(RenderQueue::QUEUE_GROUP::OPAQUE_3D));
    setDepthWrite(false);
    doVisitRenderQueue(queue.getSubQueue(RenderQueue::QUEUE_GROUP::TRANSPARENT_3D));
    popStateBlock();

    doVisitRenderQueue(queue.getSubQueue(RenderQueue::QUEUE_GROUP::GLOBALZ_ZERO));
    doVisitRenderQueue(queue.getSubQueue(RenderQueue::QUEUE_GROUP::GLOBALZ_POS));
}

void Renderer::doVisitRenderQueue(const std::vector<RenderCommand*>& commands) {
    for (RenderCommand* command : commands)
        processRenderCommand(command);
    drawBatchedTriangles();
}

void Renderer::processRenderCommand(RenderCommand* command) {
    using Type = RenderCommand::Type;
    if (command->getType() == Type::TRIANGLES_COMMAND) {
        queueTriangles(static_cast<const TrianglesCommand*>(command));
        return;
    }

    drawBatchedTriangles();
    switch (command->getType()) {
    case Type::CUSTOM_COMMAND:
    case Type::MESH_COMMAND:
        drawCustomCommand(static_cast<const CustomCommand*>(command));
        break;
    case Type::GROUP_COMMAND:
        processGroupCommand(static_cast<const GroupCommand*>(command));
        break;
    case Type::CALLBACK_COMMAND:
        static_cast<const CallbackCommand*>(command)->execute();
        break;
    case Type::CAPTURE_SCREEN_COMMAND:
        _commandBuffer->captureScreen(static_cast<const CaptureScreenCallbackCommand*>(command)->func);
        break;
    default:
        ENGINE_ASSERT(false, "");
    }
}

void Renderer::processGroupCommand(const GroupCommand* command) {
    pushStateBlock();
    setDepthTest(false);
    setDepthWrite(false);
    setCullMode(backend::CullMode::NONE);
    visitRenderQueue(_renderGroups[command->getRenderQueueID()]);
    popStateBlock();
}

void Renderer::pushStateBlock() {
    _stateBlockStack.push_back({getDepthTest(), getDepthWrite(), getCullMode()});
}

void Renderer::popStateBlock() {
    const StateBlock& block = _stateBlockStack.back();
    setDepthTest(block.depthTest);
    setDepthWrite(block.depthWrite);
    setCullMode(block.cullMode);
    _stateBlockStack.pop_back();
}

bool Renderer::checkVisibility(const Mat4& transform, const Size& size) const {
    const Director* director = Director::getInstance();
    const Scene* scene = director->getRunningScene();
    const Camera* camera = Camera::getVisitingCamera();
    if (!scene || !camera || camera != scene->getDefaultCamera())
        return true;

    // A box that holds the node, whichever way it is turned.
    const float halfWidth = size.width / 2;
    const float halfHeight = size.height / 2;
    const float reachX = std::abs(halfWidth * transform.m[0]) + std::abs(halfHeight * transform.m[4]);
    const float reachY = std::abs(halfWidth * transform.m[1]) + std::abs(halfHeight * transform.m[5]);

    Vec3 centre(halfWidth, halfHeight, 0);
    transform.transformPoint(&centre);

    const Vec2 origin = director->getVisibleOrigin();
    const Size visible = director->getVisibleSize();
    const Rect reachable(origin.x - reachX, origin.y - reachY, visible.width + 2 * reachX,
                         visible.height + 2 * reachY);
    return reachable.containsPoint(camera->projectGL(centre));
}

} // namespace engine
