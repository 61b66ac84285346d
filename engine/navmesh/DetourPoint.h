#pragma once

#include "engine/math/Vec3.h"

namespace engine {

static_assert(sizeof(Vec3) == 3 * sizeof(float));

/// A point as Detour takes and fills it: three floats.
inline const float* floats(const Vec3& point) {
    return reinterpret_cast<const float*>(&point);
}
inline float* floats(Vec3& point) {
    return reinterpret_cast<float*>(&point);
}

} // namespace engine
