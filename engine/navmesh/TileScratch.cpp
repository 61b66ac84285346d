#include "engine/navmesh/TileScratch.h"

namespace engine {

namespace {

constexpr int CAPACITY = 32000;
constexpr size_t ALIGNMENT = alignof(void*);
constexpr size_t MAX_REGIONS = 255;
/// The list of contours, one for each region.
constexpr size_t LARGEST_UNCHECKED = MAX_REGIONS * sizeof(dtTileCacheContour);

} // namespace

TileScratch::TileScratch() : LinearAllocator(CAPACITY) {}

void TileScratch::reset() {
    LinearAllocator::reset();
    _overflow.clear();
}

void* TileScratch::alloc(size_t size) {
    void* piece = LinearAllocator::alloc((size + ALIGNMENT - 1) / ALIGNMENT * ALIGNMENT);
    if (piece || size > LARGEST_UNCHECKED)
        return piece;
    return _overflow.emplace_back(std::make_unique<unsigned char[]>(size)).get();
}

} // namespace engine
