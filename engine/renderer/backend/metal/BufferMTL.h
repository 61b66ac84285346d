#pragma once

#include "engine/renderer/backend/Buffer.h"

#include <array>
#include <memory>

namespace metal {
class Buffer;
class Device;
} // namespace metal

namespace engine::backend {

/// A dynamic buffer has three GPU buffers and moves on to the next at the first update of a frame, so that
/// the frames under way keep what they draw.
class BufferMTL : public Buffer {
public:
    BufferMTL(metal::Device& mtlDevice, std::size_t size, BufferType type, BufferUsage usage);
    ~BufferMTL() override;

    void updateData(const void* data, std::size_t size) override;
    void updateSubData(const void* data, std::size_t offset, std::size_t size) override;
    void usingDefaultStoredData(bool needDefaultStoredData) override {
        _keepsOldData = needDefaultStoredData;
    }

    void beginFrame() { _indexUpdated = false; }

    /// Null when the GPU had no memory for the buffer.
    const std::shared_ptr<metal::Buffer>& getMTLBuffer() const { return _mtlBuffer; }

private:
    /// Returns whether the buffer moved on.
    bool updateIndex();

    std::shared_ptr<metal::Buffer> _mtlBuffer;
    std::array<std::shared_ptr<metal::Buffer>, 3> _dynamicDataBuffers; ///< empty in a static buffer
    std::size_t _currentFrameIndex = 0;
    bool _indexUpdated = false;
    bool _keepsOldData = true;
};

} // namespace engine::backend
