/*
 * Turns an alignment on each axis into the position of a node's anchor point, so that its bounding
 * box ends up where it was asked for.
 */
#include "engine/ui/layout/Placement.h"

namespace engine::ui {

namespace {

// With low 0, high 100, length 20 and anchor 0.25, BEFORE gives -15, LOW 5, CENTER 45, HIGH 85 and
// AFTER 105.
float align(Alignment alignment, float low, float high, float length, float anchor) {
    switch (alignment) {
    case Alignment::BEFORE:
        return low - (1 - anchor) * length;
    case Alignment::LOW:
        return low + anchor * length;
    case Alignment::CENTER:
        return (low + high) / 2 - (0.5f - anchor) * length;
    case Alignment::HIGH:
        return high - (1 - anchor) * length;
    case Alignment::AFTER:
        break;
    }
    return high + anchor * length;
}

} // namespace

Vec2 alignedPosition(const Node& node, const Rect& reference, Alignment x, Alignment y) {
    const Size size = node.getBoundingBox().size;
    const Vec2& anchor = node.getAnchorPoint();
    return {align(x, reference.getMinX(), reference.getMaxX(), size.width, anchor.x),
            align(y, reference.getMinY(), reference.getMaxY(), size.height, anchor.y)};
}

} // namespace engine::ui
