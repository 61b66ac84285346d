#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/backend/Types.h"

namespace engine::backend {

/// Vertices or indices in the GPU's memory.
class Buffer : public Ref {
public:
    /// Replaces the contents. Bytes behind size are undefined afterwards.
    virtual void updateData(const void* data, std::size_t size) = 0;
    virtual void updateSubData(const void* data, std::size_t offset, std::size_t size) = 0;

    /// Whether a partial update keeps the other bytes, which is so until false is given. False spares a
    /// dynamic buffer the copying when its owner writes all that a frame draws.
    virtual void usingDefaultStoredData(bool needDefaultStoredData) = 0;

    std::size_t getSize() const { return _size; }

protected:
    Buffer(std::size_t size, BufferType type, BufferUsage usage) : _usage(usage), _type(type), _size(size) {}

    BufferUsage _usage;
    BufferType _type;
    std::size_t _size;
};

} // namespace engine::backend
