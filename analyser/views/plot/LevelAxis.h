#pragma once

#include "engine/math/Size.h"

#include <cmath>

/// Sizes come from the window and level ranges from an accessory or a recording: nothing is drawn unless they
/// pass these.
inline bool isUsableLength(float length) {
    return std::isfinite(length) && length > 0;
}
inline bool isUsableSize(const engine::Size& size) {
    return isUsableLength(size.width) && isUsableLength(size.height);
}

/// The levels from the bottom edge of a plot to its top edge.
struct LevelAxis {
    float bottom = NAN; // dBm
    float top = NAN;
    float height = 0; // points

    bool operator==(const LevelAxis&) const = default;

    bool isUsable() const { return isUsableLength(top - bottom) && isUsableLength(height); }
    float getPointsPerDb() const { return height / (top - bottom); }
    float getY(float level) const { return (level - bottom) * getPointsPerDb(); }
};
