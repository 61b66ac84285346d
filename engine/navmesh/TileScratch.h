#pragma once

#include "engine/navmesh/LinearAllocator.h"

#include <memory>
#include <vector>

namespace engine {

/// The scratch memory of a mesh, in aligned pieces. Detour gives up a tile when it is refused one of its
/// large arrays, but uses its small records unchecked; those come from the heap when the buffer is used up.
class TileScratch : public LinearAllocator {
public:
    TileScratch();

    void reset() override;
    void* alloc(size_t size) override;

private:
    std::vector<std::unique_ptr<unsigned char[]>> _overflow;
};

} // namespace engine
