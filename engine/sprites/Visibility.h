#pragma once

#include <cstdint>

namespace engine {

class Mat4;
class Renderer;
class Size;

/// Tells whether a node can be seen in the window, and remembers the answer while neither the node nor the
/// camera moves.
class Visibility {
public:
    /// flags are those that the node was visited with.
    bool check(const Renderer& renderer, const Mat4& transform, const Size& size, std::uint32_t flags);

private:
    bool _insideBounds = true;
};

} // namespace engine
