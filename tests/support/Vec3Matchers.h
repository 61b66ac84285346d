/*
 * Compares vectors by straight-line distance, so the tolerance, 0.001 in IsAt3D, holds for the
 * three axes together.
 */
#pragma once

#include "engine/math/Vec3.h"

#include <gmock/gmock.h>

namespace engine {

MATCHER_P4(IsNear3D, x, y, z, tolerance, "") {
    *result_listener << "which is (" << arg.x << ", " << arg.y << ", " << arg.z << ")";
    return arg.distance(Vec3(x, y, z)) <= tolerance;
}

inline auto IsAt3D(float x, float y, float z) {
    return IsNear3D(x, y, z, 0.001f);
}

} // namespace engine
