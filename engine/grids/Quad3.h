#pragma once

#include "engine/math/Vec3.h"

#include <array>

namespace engine {

/// The corners of a tile.
struct Quad3 {
    std::array<Vec3*, 4> corners() { return {&bottomLeft, &bottomRight, &topLeft, &topRight}; }

    Quad3 movedBy(const Vec3& offset) const {
        return {bottomLeft + offset, bottomRight + offset, topLeft + offset, topRight + offset};
    }
    /// With the left and right edge moved inwards by dx, the lower and upper one by dy.
    Quad3 insetBy(float dx, float dy) const {
        return {bottomLeft + Vec3(dx, dy, 0), bottomRight + Vec3(-dx, dy, 0), topLeft + Vec3(dx, -dy, 0),
                topRight + Vec3(-dx, -dy, 0)};
    }

    Vec3 bottomLeft;
    Vec3 bottomRight;
    Vec3 topLeft;
    Vec3 topRight;
};

} // namespace engine
