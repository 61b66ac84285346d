#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/TrianglesCommand.h"
#include "engine/renderer/backend/Buffer.h"
#include "engine/renderer/backend/CommandBuffer.h"
#include "engine/renderer/backend/Device.h"

#include <algorithm>

namespace engine {

Renderer::TriangleCommandBufferManager::~TriangleCommandBufferManager() {
    for (const auto* pool : {&_vertexBufferPool, &_indexBufferPool})
        for (backend::Buffer* buffer : *pool)
            buffer->release();
}

void Renderer::TriangleCommandBufferManager::prepareNextBuffer() {
    if (++_currentBufferIndex == _vertexBufferPool.size())
        createBuffer();
}

void Renderer::TriangleCommandBufferManager::createBuffer() {
    const auto newBuffer = [](std::size_t size, backend::BufferType type) {
        backend::Buffer* buffer =
            backend::Device::getInstance()->newBuffer(size, type, backend::BufferUsage::DYNAMIC);
        if (!buffer)
            log("engine: Renderer: the GPU has no room for another %zu bytes of triangles", size);
        ENGINE_ASSERT(buffer, "no buffer for triangles");
        // A frame writes all that it draws.
        buffer->usingDefaultStoredData(false);
        return buffer;
    };
    _vertexBufferPool.push_back(newBuffer(VBO_SIZE * sizeof(V3F_C4B_T2F), backend::BufferType::VERTEX));
    _indexBufferPool.push_back(
        newBuffer(INDEX_VBO_SIZE * sizeof(unsigned short), backend::BufferType::INDEX));
}

void Renderer::useCurrentBuffers() {
    _vertexBuffer = _triangleCommandBufferManager.getVertexBuffer();
    _indexBuffer = _triangleCommandBufferManager.getIndexBuffer();
    _drawnVertexCount = _drawnIndexCount = 0;
}

void Renderer::queueTriangles(const TrianglesCommand* command) {
    const unsigned int vertexCount = command->getVertexCount();
    const unsigned int indexCount = command->getIndexCount();
    if (vertexCount > VBO_SIZE - _drawnVertexCount - _queuedVertexCount ||
        indexCount > INDEX_VBO_SIZE - _drawnIndexCount - _queuedIndexCount) {
        ENGINE_ASSERT(vertexCount < VBO_SIZE,
                      "VBO for vertex is not big enough, please break the data down or "
                      "use customized render command");
        ENGINE_ASSERT(indexCount < INDEX_VBO_SIZE,
                      "VBO for index is not big enough, please break the data down "
                      "or use customized render command");
        drawBatchedTriangles();
        _triangleCommandBufferManager.prepareNextBuffer();
        useCurrentBuffers();
    }

    if (_triBatchesToDraw.empty() ||
        _triBatchesToDraw.back().cmd->getMaterialID() != command->getMaterialID())
        _triBatchesToDraw.push_back({command, 0, _drawnIndexCount + _queuedIndexCount});
    _triBatchesToDraw.back().cmd = command;
    _triBatchesToDraw.back().indicesToDraw += indexCount;

    fillVerticesAndIndices(command);
    _queuedVertexCount += vertexCount;
    _queuedIndexCount += indexCount;
}

void Renderer::fillVerticesAndIndices(const TrianglesCommand* command) {
    // Positions are transformed here, so that nodes with different transforms share a draw call.
    const Mat4& modelView = command->getModelView();
    std::transform(command->getVertices(), command->getVertices() + command->getVertexCount(),
                   _verts.begin() + _queuedVertexCount, [&modelView](V3F_C4B_T2F vertex) {
                       modelView.transformPoint(&vertex.position);
                       return vertex;
                   });

    const unsigned int firstVertex = _drawnVertexCount + _queuedVertexCount;
    std::transform(command->getIndices(), command->getIndices() + command->getIndexCount(),
                   _indices.begin() + _queuedIndexCount, [firstVertex](unsigned int index) {
                       return static_cast<unsigned short>(firstVertex + index);
                   });
}

void Renderer::drawBatchedTriangles() {
    if (_triBatchesToDraw.empty())
        return;

    // Behind what this frame has drawn from these buffers already.
    _vertexBuffer->updateSubData(_verts.data(), _drawnVertexCount * sizeof(V3F_C4B_T2F),
                                 _queuedVertexCount * sizeof(V3F_C4B_T2F));
    _indexBuffer->updateSubData(_indices.data(), _drawnIndexCount * sizeof(unsigned short),
                                _queuedIndexCount * sizeof(unsigned short));

    for (const TriBatchToDraw& batch : _triBatchesToDraw) {
        beginRenderPass(batch.cmd);
        _commandBuffer->setVertexBuffer(0, _vertexBuffer);
        _commandBuffer->setIndexBuffer(_indexBuffer);
        _commandBuffer->setProgramState(batch.cmd->getPipelineDescriptor().programState);
        _commandBuffer->drawElements(backend::PrimitiveType::TRIANGLE, backend::IndexFormat::U_SHORT,
                                     batch.indicesToDraw, batch.offset * sizeof(unsigned short));
        _commandBuffer->endRenderPass();
        ++_drawnBatches;
        _drawnVertices += batch.indicesToDraw;
    }
    _triBatchesToDraw.clear();

    _drawnVertexCount += _queuedVertexCount;
    _drawnIndexCount += _queuedIndexCount;
    _queuedVertexCount = _queuedIndexCount = 0;
}

} // namespace engine
