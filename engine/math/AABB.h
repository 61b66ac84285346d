#pragma once

#include "engine/math/Vec3.h"

namespace engine {

/// A box along the axes.
struct AABB {
    Vec3 _min;
    Vec3 _max;
};

} // namespace engine
