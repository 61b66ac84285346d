/*
 * Serves pieces from one fixed buffer, then from heap blocks that live until the next reset.
 */
#include "engine/navmesh/TileScratch.h"

namespace engine {

namespace {

constexpr int CAPACITY = 32000;
constexpr size_t ALIGNMENT = alignof(void*);

} // namespace

TileScratch::TileScratch() : LinearAllocator(CAPACITY) {}

void TileScratch::reset() {
    LinearAllocator::reset();
    _overflow.clear();
}

void* TileScratch::alloc(size_t size) {
    // Rounds up to whole pointers: with 8 bytes each, 13 becomes 16.
    void* piece = LinearAllocator::alloc((size + ALIGNMENT - 1) / ALIGNMENT * ALIGNMENT);
    return piece ? piece : _overflow.emplace_back(std::make_unique<unsigned char[]>(size)).get();
}

} // namespace engine
