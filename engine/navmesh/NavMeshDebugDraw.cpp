/*
 * Records the vertices that Recast emits between begin and end as ranges of one shared buffer,
 * then queues the ranges as commands. Two callback commands around them save and restore the
 * renderer's state. A picture is made by clear, then the batches, then draw. The renderer is given
 * pointers to commands held here, so this object has to stay alive and in place until they have
 * run.
 */
#include "engine/navmesh/NavMeshDebugDraw.h"

#include "engine/director/Director.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

Renderer& directorsRenderer() {
    return *Director::getInstance()->getRenderer();
}

/// All commands lie at one depth, so the renderer keeps their order.
void initAsTransparent3D(RenderCommand& command) {
    command.setTransparent(true);
    command.init(0, Mat4::IDENTITY, Node::FLAGS_RENDER_AS_3D);
}

} // namespace

NavMeshDebugDraw::NavMeshDebugDraw() {
    _vertices.init();
    _beforeCommand.func = [this] { onBeforeVisitCmd(); };
    _afterCommand.func = [this] { onAfterVisitCmd(); };
}

Vec4 NavMeshDebugDraw::getColor(unsigned int color) {
    // Red is the lowest byte: duRGBA(255, 192, 0, 192) gives 1, 0.753, 0 and 0.753.
    const auto channel = [color](int index) { return (color >> 8 * index & 0xff) / 255.0f; };
    return {channel(0), channel(1), channel(2), channel(3)};
}

backend::PrimitiveType NavMeshDebugDraw::getPrimitiveType(duDebugDrawPrimitives kind) {
    switch (kind) {
    case DU_DRAW_LINES:
        return backend::PrimitiveType::LINE;
    case DU_DRAW_TRIS:
        return backend::PrimitiveType::TRIANGLE;
    // Quads end up here too, and queueBatches passes over them.
    default:
        return backend::PrimitiveType::POINT;
    }
}

void NavMeshDebugDraw::begin(duDebugDrawPrimitives kind, float size) {
    // A begin inside an open batch is ignored, and the first end closes that batch. Vertices after
    // it are dropped until the next begin.
    if (!_openBatch)
        _openBatch = {getPrimitiveType(kind), _depthMask, _vertices.size(), 0, size};
}

void NavMeshDebugDraw::vertex(const float* position, unsigned int color) {
    vertex(position[0], position[1], position[2], color);
}

void NavMeshDebugDraw::vertex(float x, float y, float z, unsigned int color) {
    if (_openBatch)
        _vertices.add({x, y, z}, getColor(color));
}

void NavMeshDebugDraw::vertex(const float* position, unsigned int color, const float* uv) {
    vertex(position[0], position[1], position[2], color, uv[0], uv[1]);
}

void NavMeshDebugDraw::end() {
    if (!_openBatch)
        return;
    // The end is exclusive: six vertices added from 10 on give the range 10 to 16.
    _openBatch->end = _vertices.size();
    _batches.push_back(*_openBatch);
    _openBatch.reset();
}

void NavMeshDebugDraw::clear() {
    _vertices.clear();
    _batches.clear();
}

void NavMeshDebugDraw::draw(Renderer* renderer) {
    initAsTransparent3D(_beforeCommand);
    initAsTransparent3D(_afterCommand);
    renderer->addCommand(&_beforeCommand);
    if (_vertices.upload(Director::getInstance()->getMatrix(PROJECTION_STACK)))
        queueBatches(renderer);
    renderer->addCommand(&_afterCommand);
}

void NavMeshDebugDraw::queueBatches(Renderer* renderer) {
    // The vector grows before the first pointer is handed out, since growing it later would move
    // commands that the renderer already knows.
    if (_commands.size() < _batches.size())
        _commands.resize(_batches.size());
    auto next = _commands.begin();
    for (const Primitive& batch : _batches) {
        if (batch.type == backend::PrimitiveType::POINT || batch.end <= batch.start)
            continue;
        // Skipped batches use up no command: points, lines and triangles in this order take only
        // the commands 0 and 1.
        CustomCommand& command = *next++;
        initCustomCommand(command);
        command.setBeforeCallback([depthMask = batch.depthMask] { onBeforeEachCommand(depthMask); });
        if (batch.type == backend::PrimitiveType::LINE)
            command.setLineWidth(batch.size);
        command.setPrimitiveType(batch.type);
        command.setVertexDrawInfo(batch.start, batch.end - batch.start);
        renderer->addCommand(&command);
    }
}

void NavMeshDebugDraw::initCustomCommand(CustomCommand& command) const {
    initAsTransparent3D(command);
    _vertices.setUp(command, BlendFunc::ALPHA_NON_PREMULTIPLIED);
}

void NavMeshDebugDraw::onBeforeVisitCmd() {
    Renderer& renderer = directorsRenderer();
    // The state is read when this command runs, not when it is queued, so it includes what earlier
    // commands have set.
    _saved = {renderer.getDepthTest(), renderer.getDepthCompareFunction(), renderer.getCullMode(),
              renderer.getWinding(), renderer.getDepthWrite()};
    renderer.setCullMode(backend::CullMode::NONE);
    renderer.setDepthTest(true);
}

void NavMeshDebugDraw::onAfterVisitCmd() {
    Renderer& renderer = directorsRenderer();
    renderer.setDepthTest(_saved.depthTest);
    renderer.setDepthCompareFunction(_saved.depthCompareFunction);
    renderer.setCullMode(_saved.cullMode);
    renderer.setWinding(_saved.winding);
    renderer.setDepthWrite(_saved.depthWrite);
}

void NavMeshDebugDraw::onBeforeEachCommand(bool depthMask) {
    // Nothing is put back here, as the next batch sets its own value and onAfterVisitCmd restores
    // the saved one.
    directorsRenderer().setDepthWrite(depthMask);
}

} // namespace engine
