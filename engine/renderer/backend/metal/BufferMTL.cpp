/*
 * Writes data into GPU buffers. Both update methods first call updateIndex, which switches a
 * dynamic buffer to its next GPU buffer at the first write after beginFrame; further writes in
 * that frame stay in the same one.
 */
#include "engine/renderer/backend/metal/BufferMTL.h"

#include "engine/base/Assert.h"
#include "engine/renderer/backend/metal/BufferManager.h"
#include "platform/metal/Buffer.h"
#include "platform/metal/Device.h"

#include <algorithm>

namespace engine::backend {

BufferMTL::BufferMTL(metal::Device& mtlDevice, std::size_t size, BufferType type, BufferUsage usage)
    : Buffer(size, type, usage) {
    if (usage != BufferUsage::DYNAMIC) {
        _mtlBuffer = mtlDevice.newBuffer(size);
        return;
    }
    for (auto& buffer : _dynamicDataBuffers)
        buffer = mtlDevice.newBuffer(size);
    // If one of the three allocations failed, _mtlBuffer stays null, which reports the failure for
    // the whole buffer.
    if (std::find(_dynamicDataBuffers.begin(), _dynamicDataBuffers.end(), nullptr) ==
        _dynamicDataBuffers.end())
        _mtlBuffer = _dynamicDataBuffers[0];
    BufferManager::addBuffer(this);
}

BufferMTL::~BufferMTL() {
    BufferManager::removeBuffer(this);
}

void BufferMTL::updateData(const void* data, std::size_t size) {
    ENGINE_ASSERT(size <= _size, "size <= _size");
    updateIndex();
    _mtlBuffer->write(data, 0, size);
}

void BufferMTL::updateSubData(const void* data, std::size_t offset, std::size_t size) {
    // Subtracting avoids an overflow of offset + size, and the first test keeps the subtraction
    // from wrapping.
    ENGINE_ASSERT(size <= _size && offset <= _size - size, "offset + size <= _size");
    const std::shared_ptr<metal::Buffer> old = _mtlBuffer;
    if (updateIndex() && _keepsOldData) {
        // Carries over what the write leaves alone: with 100 bytes, offset 20 and size 30, these
        // are bytes 0 to 19 and 50 to 99.
        _mtlBuffer->copyFrom(*old, 0, offset);
        _mtlBuffer->copyFrom(*old, offset + size, _size - offset - size);
    }
    _mtlBuffer->write(data, offset, size);
}

bool BufferMTL::updateIndex() {
    if (_usage != BufferUsage::DYNAMIC || _indexUpdated)
        return false;
    _currentFrameIndex = (_currentFrameIndex + 1) % _dynamicDataBuffers.size();
    _mtlBuffer = _dynamicDataBuffers[_currentFrameIndex];
    _indexUpdated = true;
    return true;
}

} // namespace engine::backend
