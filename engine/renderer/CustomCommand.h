/*
 * Describes one draw call: which buffers, which part of them, and how the vertices form
 * primitives. The setters only store values, so their order matters where one builds on another:
 * first the buffers, then the draw ranges. Creating a buffer sets the draw count to its full
 * capacity, and the byte offset of the indices follows from the index size known at the time.
 */
#pragma once

#include "engine/renderer/RenderCommand.h"
#include "engine/renderer/backend/Types.h"

#include <functional>
#include <memory>

namespace engine {

struct BlendFunc;

namespace backend {
// Declaring it is enough here, since each shared_ptr gets its deleter in the source file.
class Buffer;
}

/// Draws from GPU buffers of its own. Copies share the buffers.
class CustomCommand : public RenderCommand {
public:
    enum class DrawType { ARRAY, ELEMENT };
    using PrimitiveType = backend::PrimitiveType;
    using IndexFormat = backend::IndexFormat;
    using BufferUsage = backend::BufferUsage;

    CustomCommand() : RenderCommand(Type::CUSTOM_COMMAND) {}

    using RenderCommand::init;
    // The overloads here would hide those of the base class without the using line above.
    void init(float globalZOrder) { _globalOrder = globalZOrder; }
    // Also stores the blend function in the pipeline descriptor, which the overload above leaves
    // alone.
    void init(float globalZOrder, const BlendFunc& blendFunc);

    /// The buffers made here replace those that the command had.
    void createVertexBuffer(unsigned int vertexSize, unsigned int capacity, BufferUsage usage);
    // Sets the index format and size along with the buffer.
    void createIndexBuffer(IndexFormat format, unsigned int capacity, BufferUsage usage);

    /// Offsets and lengths are in bytes.
    void updateVertexBuffer(const void* data, unsigned int length);
    void updateVertexBuffer(const void* data, unsigned int offset, unsigned int length);
    void updateIndexBuffer(const void* data, unsigned int length);
    void updateIndexBuffer(const void* data, unsigned int offset, unsigned int length);

    // Lends the pointer without adding a reference, so whoever keeps it has to retain it.
    backend::Buffer* getVertexBuffer() const { return _vertexBuffer.get(); }
    // Adds a reference of its own to the buffer. Null lets go of the present one.
    void setVertexBuffer(backend::Buffer* buffer);
    backend::Buffer* getIndexBuffer() const { return _indexBuffer.get(); }
    void setIndexBuffer(backend::Buffer* buffer, IndexFormat format);

    DrawType getDrawType() const { return _drawType; }
    void setDrawType(DrawType drawType) { _drawType = drawType; }
    PrimitiveType getPrimitiveType() const { return _primitiveType; }
    void setPrimitiveType(PrimitiveType primitiveType) { _primitiveType = primitiveType; }
    float getLineWidth() const { return _lineWidth; }
    void setLineWidth(float lineWidth) { _lineWidth = lineWidth; }

    // Counts in vertices and is not checked against the capacity.
    void setVertexDrawInfo(unsigned int start, unsigned int count);
    unsigned int getVertexDrawStart() const { return _vertexDrawStart; }
    unsigned int getVertexDrawCount() const { return _vertexDrawCount; }

    /// start counts indices; the offset that is kept counts bytes.
    void setIndexDrawInfo(unsigned int start, unsigned int count);
    unsigned int getIndexDrawOffset() const { return _indexDrawOffset; }
    unsigned int getIndexDrawCount() const { return _indexDrawCount; }

    IndexFormat getIndexFormat() const { return _indexFormat; }
    unsigned int getIndexSize() const { return _indexSize; }
    // Works the size out from the present format, while getIndexSize() returns what was stored
    // when the buffer was made or set.
    unsigned int computeIndexSize() const { return _indexFormat == IndexFormat::U_INT ? 4 : 2; }
    // Counts elements, not bytes, and tells what the last create call asked for; setting a foreign
    // buffer does not change it.
    unsigned int getVertexCapacity() const { return _vertexCapacity; }
    unsigned int getIndexCapacity() const { return _indexCapacity; }

    /// Run by the renderer just before the command's render pass and just after it.
    void setBeforeCallback(const std::function<void()>& callback) { _beforeCallback = callback; }
    // Empty when none was set, and calling an empty std::function throws, so test it first.
    const std::function<void()>& getBeforeCallback() const { return _beforeCallback; }
    void setAfterCallback(const std::function<void()>& callback) { _afterCallback = callback; }
    const std::function<void()>& getAfterCallback() const { return _afterCallback; }

private:
    // An update through one copy of the command is seen by the others, until one of them makes or
    // sets another buffer.
    std::shared_ptr<backend::Buffer> _vertexBuffer;
    std::shared_ptr<backend::Buffer> _indexBuffer;

    unsigned int _vertexDrawStart = 0;
    unsigned int _vertexDrawCount = 0;
    // In bytes, unlike the vertex start above, which counts vertices.
    unsigned int _indexDrawOffset = 0;
    unsigned int _indexDrawCount = 0;

    // A command that draws without indices has to be switched to ARRAY.
    DrawType _drawType = DrawType::ELEMENT;
    PrimitiveType _primitiveType = PrimitiveType::TRIANGLE;
    // Two bytes for each index reach vertex 65535 at most; larger meshes need U_INT.
    IndexFormat _indexFormat = IndexFormat::U_SHORT;
    float _lineWidth = 0;
    // Stays 0 until an index buffer is made or set, although the default format would give 2.
    unsigned int _indexSize = 0;
    unsigned int _vertexCapacity = 0;
    unsigned int _indexCapacity = 0;

    // Copied along with the command, so what a callback captures by reference has to outlive the
    // copies too.
    std::function<void()> _beforeCallback;
    std::function<void()> _afterCallback;
};

} // namespace engine
