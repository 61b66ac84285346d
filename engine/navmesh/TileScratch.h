#pragma once

#include "engine/navmesh/LinearAllocator.h"

#include <memory>
#include <vector>

namespace engine {

/// The scratch memory of a mesh, in aligned pieces. It suffices for a usual tile; what a large one needs
/// beyond it comes from the heap.
class TileScratch : public LinearAllocator {
public:
    TileScratch();

    void reset() override;
    void* alloc(size_t size) override;

private:
    std::vector<std::unique_ptr<unsigned char[]>> _overflow;
};

} // namespace engine
