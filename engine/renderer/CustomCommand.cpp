/*
 * Makes, shares and fills the buffers of a draw command and keeps the range to draw. Buffers count
 * their own references, so own() and share() wrap one such reference in a shared_ptr that releases
 * it with the last copy of the command. A buffer has to be made or set before it is updated.
 */
#include "engine/renderer/CustomCommand.h"

#include "engine/base/Assert.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/backend/Buffer.h"
#include "engine/renderer/backend/Device.h"

#include <cstddef>

namespace engine {

namespace {

/// Takes over one reference.
std::shared_ptr<backend::Buffer> own(backend::Buffer* buffer) {
    // A shared_ptr built from null with a deleter would still run the deleter, and so call
    // release() on null.
    if (!buffer)
        return nullptr;
    return {buffer, [](backend::Buffer* released) { released->release(); }};
}

std::shared_ptr<backend::Buffer> share(backend::Buffer* buffer) {
    // The caller keeps its own reference; this adds the one that own() takes over.
    if (buffer)
        buffer->retain();
    return own(buffer);
}

std::shared_ptr<backend::Buffer> makeBuffer(unsigned int elementSize, unsigned int capacity,
                                            backend::BufferType type, backend::BufferUsage usage) {
    // Widened before the multiplication, so that a large product does not wrap at 32 bits where
    // size_t is wider.
    return own(backend::Device::getInstance()->newBuffer(std::size_t{elementSize} * capacity, type, usage));
}

} // namespace

void CustomCommand::init(float globalZOrder, const BlendFunc& blendFunc) {
    _globalOrder = globalZOrder;
    _pipelineDescriptor.setBlendFunc(blendFunc);
}

void CustomCommand::createVertexBuffer(unsigned int vertexSize, unsigned int capacity, BufferUsage usage) {
    _vertexCapacity = capacity;
    // The whole buffer is drawn unless setVertexDrawInfo() is called afterwards.
    _vertexDrawCount = capacity;
    _vertexBuffer = makeBuffer(vertexSize, capacity, backend::BufferType::VERTEX, usage);
}

void CustomCommand::createIndexBuffer(IndexFormat format, unsigned int capacity, BufferUsage usage) {
    _indexFormat = format;
    // Reads _indexFormat, so the format has to be stored first.
    _indexSize = computeIndexSize();
    _indexCapacity = capacity;
    _indexDrawCount = capacity;
    _indexBuffer = makeBuffer(_indexSize, capacity, backend::BufferType::INDEX, usage);
}

void CustomCommand::updateVertexBuffer(const void* data, unsigned int length) {
    ENGINE_ASSERT(_vertexBuffer, "_vertexBuffer");
    _vertexBuffer->updateData(data, length);
}

void CustomCommand::updateVertexBuffer(const void* data, unsigned int offset, unsigned int length) {
    ENGINE_ASSERT(_vertexBuffer, "_vertexBuffer");
    _vertexBuffer->updateSubData(data, offset, length);
}

void CustomCommand::updateIndexBuffer(const void* data, unsigned int length) {
    ENGINE_ASSERT(_indexBuffer, "_indexBuffer");
    _indexBuffer->updateData(data, length);
}

void CustomCommand::updateIndexBuffer(const void* data, unsigned int offset, unsigned int length) {
    ENGINE_ASSERT(_indexBuffer, "_indexBuffer");
    _indexBuffer->updateSubData(data, offset, length);
}

void CustomCommand::setVertexBuffer(backend::Buffer* buffer) {
    // Capacity and draw count stay as they were; only the buffer changes.
    if (buffer != _vertexBuffer.get())
        _vertexBuffer = share(buffer);
}

void CustomCommand::setIndexBuffer(backend::Buffer* buffer, IndexFormat format) {
    if (buffer != _indexBuffer.get())
        _indexBuffer = share(buffer);
    // Taken over even when the buffer is the same, as its format may differ.
    _indexFormat = format;
    _indexSize = computeIndexSize();
}

void CustomCommand::setVertexDrawInfo(unsigned int start, unsigned int count) {
    _vertexDrawStart = start;
    _vertexDrawCount = count;
}

void CustomCommand::setIndexDrawInfo(unsigned int start, unsigned int count) {
    // Needs the index size, which is 0 until an index buffer is made or set. With 2-byte indices a
    // start of 6 becomes 12 bytes, and a later change of format does not convert it.
    _indexDrawOffset = start * _indexSize;
    _indexDrawCount = count;
}

} // namespace engine
