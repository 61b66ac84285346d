/*
 * Keeps a list of dynamic buffers, which enter at construction and leave at destruction, so that a
 * new frame can reset them all.
 */
#include "engine/renderer/backend/metal/BufferManager.h"

#include "engine/renderer/backend/metal/BufferMTL.h"

#include <algorithm>

namespace engine::backend {

std::vector<BufferMTL*> BufferManager::_buffers;

void BufferManager::addBuffer(BufferMTL* buffer) {
    _buffers.push_back(buffer);
}

void BufferManager::removeBuffer(BufferMTL* buffer) {
    // Does nothing for a static buffer, which was never added.
    std::erase(_buffers, buffer);
}

void BufferManager::beginFrame() {
    for (BufferMTL* buffer : _buffers)
        buffer->beginFrame();
}

} // namespace engine::backend
