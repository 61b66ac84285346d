/*
 * Stores shapes as vertices in three batches, for triangles, points and lines, and turns each
 * batch that isn't empty into one render command per draw. Shape methods reserve room, write their
 * vertices and only then raise the batch's count. Drawing first sends the GPU what was added since
 * the last upload, then queues the command with the current matrix and opacity. init has to run
 * before shapes are added, as it sets up the shaders, vertex layout and first arrays.
 */
#include "engine/scene/DrawNode.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"

#include <cstddef>
#include <new>

namespace engine {

DrawNode* DrawNode::create(float lineWidth) {
    auto* node = new DrawNode(lineWidth);
    return finishCreate(node, node->init());
}

bool DrawNode::init() {
    using backend::PrimitiveType;
    // Stops at the first batch that can't get its memory, and init then fails.
    return setUp(_triangles, positionColorLengthTexture_vert, positionColorLengthTexture_frag,
                 PrimitiveType::TRIANGLE, 512) &&
           setUp(_points, positionColorTextureAsPointsize_vert, positionColor_frag, PrimitiveType::POINT,
                 64) &&
           setUp(_lines, positionColorLengthTexture_vert, positionColorLengthTexture_frag,
                 PrimitiveType::LINE, 256);
}

bool DrawNode::setUp(Batch& batch, const char* vertexShader, const char* fragmentShader,
                     backend::PrimitiveType primitiveType, std::int64_t capacity) {
    PipelineDescriptor& pipeline = batch.command.getPipelineDescriptor();
    // The node owns this reference until its destructor releases it.
    pipeline.programState = new backend::ProgramState(vertexShader, fragmentShader);
    pipeline.setVertexAttribute("a_position", backend::VertexFormat::FLOAT2, offsetof(Vertex, position));
    pipeline.setVertexAttribute("a_color", backend::VertexFormat::UBYTE4, offsetof(Vertex, color), true);
    pipeline.setVertexAttribute("a_texCoord", backend::VertexFormat::FLOAT2, offsetof(Vertex, texCoord));
    pipeline.vertexLayout.setLayout(sizeof(Vertex), backend::VertexStepMode::VERTEX);
    batch.command.setDrawType(CustomCommand::DrawType::ARRAY);
    batch.command.setPrimitiveType(primitiveType);
    return reserve(batch, capacity) != nullptr;
}

DrawNode::~DrawNode() {
    // A batch that setUp never reached has no state to release.
    for (Batch* batch : {&_triangles, &_points, &_lines})
        if (backend::ProgramState* state = batch->command.getPipelineDescriptor().programState)
            state->release();
}

// The arrays and GPU buffers stay allocated for the next shapes, which overwrite them from the
// start.
void DrawNode::clear() {
    for (Batch* batch : {&_triangles, &_points, &_lines})
        batch->count = batch->uploaded = 0;
    _lineWidth = 0;
}

DrawNode::Vertex* DrawNode::reserve(Batch& batch, std::int64_t count) {
    // Keeps a batch's size in bytes within 32 bits.
    constexpr std::int64_t MAX_VERTICES = std::numeric_limits<std::uint32_t>::max() / sizeof(Vertex);
    if (batch.count + count > batch.capacity) {
        // At least doubles, so that many small shapes cause few copies. With a capacity of 512 and
        // 510 vertices in use, 6 more give 1024, while 2000 more give 2512.
        const std::int64_t capacity = batch.capacity + std::max(batch.capacity, count);
        std::unique_ptr<Vertex[]> vertices(capacity <= MAX_VERTICES ? new (std::nothrow) Vertex[capacity]
                                                                    : nullptr);
        if (!vertices) {
            log("engine: DrawNode: no room for %lld more vertices, a shape is left out",
                static_cast<long long>(count));
            return nullptr;
        }
        std::copy_n(batch.vertices.get(), batch.count, vertices.get());
        batch.vertices = std::move(vertices);
        batch.capacity = capacity;
    }
    // The count is left alone: the caller raises it after writing. The pointer holds only until
    // the next reserve, which may move the array.
    return &batch.vertices[batch.count];
}

// Sends only the vertices the GPU lacks. With 6 uploaded and 24 counted, 18 go out, at an offset
// of 6 vertices. Returns false when there is no buffer, and draw then skips the batch.
bool DrawNode::upload(Batch& batch) {
    CustomCommand& command = batch.command;
    if (command.getVertexCapacity() < batch.count) {
        command.createVertexBuffer(sizeof(Vertex), batch.capacity, backend::BufferUsage::STATIC);
        // The new buffer holds nothing yet, so every vertex has to be sent again.
        batch.uploaded = 0;
        if (!command.getVertexBuffer())
            log("engine: DrawNode: no GPU memory for %lld vertices", static_cast<long long>(batch.capacity));
    }
    if (!command.getVertexBuffer())
        return false;
    if (batch.uploaded < batch.count)
        command.updateVertexBuffer(&batch.vertices[batch.uploaded], batch.uploaded * sizeof(Vertex),
                                   (batch.count - batch.uploaded) * sizeof(Vertex));
    batch.uploaded = batch.count;
    command.setVertexDrawInfo(0, batch.count);
    return true;
}

void DrawNode::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    Node::visit(renderer, _isolated ? Mat4::IDENTITY : parentTransform, parentFlags);
}

void DrawNode::draw(Renderer* renderer, const Mat4& transform, std::uint32_t) {
    // One width serves the whole batch, so the value at draw time also applies to lines added
    // earlier.
    _lines.command.setLineWidth(_lineWidth);
    for (Batch* batch : {&_triangles, &_points, &_lines})
        if (batch->count > 0 && upload(*batch))
            queue(*batch, renderer, transform);
}

void DrawNode::queue(Batch& batch, Renderer* renderer, const Mat4& transform) {
    // The shaders multiply alpha into the colour, whatever the blend function.
    batch.command.init(_globalZOrder, BlendFunc::ALPHA_PREMULTIPLIED);
    backend::ProgramState* state = batch.command.getPipelineDescriptor().programState;
    const Mat4 mvp = _director->getMatrix(PROJECTION_STACK) * transform;
    state->setUniform(state->getUniformLocation("u_MVPMatrix"), mvp.m, sizeof mvp.m);
    // Being a uniform, the opacity can change without touching the uploaded vertices.
    const float alpha = _displayedOpacity / 255.0f;
    state->setUniform(state->getUniformLocation("u_alpha"), &alpha, sizeof alpha);
    renderer->addCommand(&batch.command);
}

} // namespace engine
