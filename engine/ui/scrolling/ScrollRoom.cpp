#include "engine/ui/scrolling/ScrollRoom.h"

#include <cmath>

namespace engine::ui {

namespace {

/// The position of a long container is a coarse number. A gap that it cannot close is none, or the container
/// would spring back for ever.
float gap(float boundary, float edge, float position) {
    const float distance = boundary - edge;
    return std::abs(distance) <= ScrollRoom::TOLERANCE || position + distance == position ? 0 : distance;
}

} // namespace

ScrollRoom::ScrollRoom(const Rect& container, const Rect& boundaries)
    : toLeftEdge(gap(boundaries.getMinX(), container.getMinX(), container.origin.x)),
      toRightEdge(gap(boundaries.getMaxX(), container.getMaxX(), container.origin.x)),
      toTopEdge(gap(boundaries.getMaxY(), container.getMaxY(), container.origin.y)),
      toBottomEdge(gap(boundaries.getMinY(), container.getMinY(), container.origin.y)) {}

Vec2 ScrollRoom::getCorrection(const Vec2& move) const {
    Vec2 correction;
    if (move.x > toLeftEdge)
        correction.x = toLeftEdge - move.x;
    else if (move.x < toRightEdge)
        correction.x = toRightEdge - move.x;
    if (move.y < toTopEdge)
        correction.y = toTopEdge - move.y;
    else if (move.y > toBottomEdge)
        correction.y = toBottomEdge - move.y;
    return correction;
}

} // namespace engine::ui
