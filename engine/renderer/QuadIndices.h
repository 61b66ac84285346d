#pragma once

#include <cstddef>
#include <span>

namespace engine {

/// Two triangles for each quad, which share the edge from its second to its third vertex.
constexpr void fillQuadIndices(std::span<unsigned short> indices) {
    constexpr unsigned short pattern[] = {0, 1, 2, 3, 2, 1};
    for (std::size_t i = 0; i < indices.size(); ++i)
        indices[i] = static_cast<unsigned short>(i / 6 * 4 + pattern[i % 6]);
}

} // namespace engine
