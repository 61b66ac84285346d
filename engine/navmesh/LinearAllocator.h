#pragma once

#include <recastnavigation/DetourAlloc.h>
#include <recastnavigation/DetourTileCacheBuilder.h>

namespace engine {

/// Scratch memory for building one tile: handed out piece after piece, and taken back all at once.
class LinearAllocator : public dtTileCacheAlloc {
public:
    explicit LinearAllocator(int capacity) { resize(capacity); }
    ~LinearAllocator() override { dtFree(_buffer); }
    LinearAllocator(const LinearAllocator&) = delete;
    LinearAllocator& operator=(const LinearAllocator&) = delete;

    void resize(int capacity);
    void reset() override;
    /// Null when the rest does not suffice.
    void* alloc(size_t size) override;
    void free(void*) override {}

    /// The most that was in use at a reset.
    size_t getHighWaterMark() const { return _high; }

private:
    unsigned char* _buffer = nullptr;
    size_t _capacity = 0;
    size_t _top = 0;
    size_t _high = 0;
};

} // namespace engine
