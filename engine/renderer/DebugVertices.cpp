/*
 * Gathers coloured vertices in memory and copies them into one GPU buffer that custom commands
 * then draw from. init comes first, since both upload and setUp use the program state it makes.
 * After that a frame runs clear, add, upload and setUp; setUp follows upload because upload may
 * replace the buffer whose pointer setUp hands to the command.
 */
#include "engine/renderer/DebugVertices.h"

#include "engine/math/Mat4.h"
#include "engine/renderer/CustomCommand.h"
#include "engine/renderer/backend/Buffer.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/ProgramState.h"

namespace engine {

DebugVertices::~DebugVertices() {
    replaceHeld<backend::Buffer>(_buffer, nullptr);
    replaceHeld<backend::ProgramState>(_programState, nullptr);
}

void DebugVertices::init() {
    replaceHeld<backend::ProgramState>(_programState, nullptr);
    _programState = new backend::ProgramState(positionColor_vert, positionColor_frag);
    _matrixLocation = _programState->getUniformLocation("u_MVPMatrix");
}

void DebugVertices::add(const Vec3& position, const Vec4& color) {
    _vertices.push_back({position, color});
    _changed = true;
}

bool DebugVertices::upload(const Mat4& viewProjection) {
    if (_vertices.empty())
        return false;
    _programState->setUniform(_matrixLocation, viewProjection.m, sizeof viewProjection.m);

    const std::size_t bytes = _vertices.size() * sizeof(Vertex);
    // The buffer is kept while the vertices fit: after 100 vertices, 60 reuse it, but 150 replace
    // it with one of exactly that size.
    if (!_buffer || _buffer->getSize() < bytes) {
        replaceHeld<backend::Buffer>(_buffer, nullptr);
        _buffer = backend::Device::getInstance()->newBuffer(bytes, backend::BufferType::VERTEX, _usage);
        if (!_buffer)
            return false;
        // A new buffer has no contents yet, so it must be filled even if no vertex was added since
        // the last upload.
        _changed = true;
    }
    // Reading the flag also resets it, so a second upload without an add in between sets the
    // matrix but skips the copy.
    if (std::exchange(_changed, false))
        _buffer->updateData(_vertices.data(), bytes);
    return true;
}

void DebugVertices::setUp(CustomCommand& command, const BlendFunc& blendFunc) const {
    PipelineDescriptor& pipeline = command.getPipelineDescriptor();
    // This goes before the attributes, whose names are looked up in the program of this state.
    pipeline.programState = _programState;
    pipeline.setVertexAttribute("a_position", backend::VertexFormat::FLOAT3, offsetof(Vertex, position));
    pipeline.setVertexAttribute("a_color", backend::VertexFormat::FLOAT4, offsetof(Vertex, color));
    pipeline.vertexLayout.setLayout(sizeof(Vertex), backend::VertexStepMode::VERTEX);
    pipeline.setBlendFunc(blendFunc);
    command.setDrawType(CustomCommand::DrawType::ARRAY);
    command.setVertexBuffer(_buffer);
}

} // namespace engine
