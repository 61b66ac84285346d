#pragma once

#include "engine/math/Rect.h"

namespace engine::ui {

/// How far a container can move along each axis while it still covers a rectangle. Out of bounds, the range
/// of moves does not include 0.
struct ScrollRoom {
    /// Distances up to this many points count as none.
    static constexpr float TOLERANCE = 0.0001f;

    ScrollRoom(const Rect& container, const Rect& boundaries);

    /// What has to be added to a move so that it ends within the bounds.
    Vec2 getCorrection(const Vec2& move) const;

    float toLeftEdge;   // the move that brings the container's left edge onto the boundary: the most in x
    float toRightEdge;  // the least in x
    float toTopEdge;    // the least in y
    float toBottomEdge; // the most in y
};

} // namespace engine::ui
