/*
 * Hands out consecutive pieces of one buffer by moving an offset that reset returns to zero.
 */
#include "engine/navmesh/LinearAllocator.h"

#include <algorithm>

namespace engine {

void LinearAllocator::resize(int capacity) {
    dtFree(_buffer);
    _capacity = std::max(capacity, 0);
    _buffer = static_cast<unsigned char*>(dtAlloc(_capacity, DT_ALLOC_PERM));
}

void LinearAllocator::reset() {
    _high = std::max(_high, _top);
    _top = 0;
}

void* LinearAllocator::alloc(size_t size) {
    // Comparing size with the capacity first keeps the subtraction from wrapping below zero.
    if (!_buffer || size > _capacity || _top > _capacity - size)
        return nullptr;
    void* piece = _buffer + _top;
    _top += size;
    return piece;
}

} // namespace engine
