#pragma once

#include "engine/math/Vec3.h"

namespace engine {

/// A box along axes of its own, which have length 1; the extents reach from its centre to its faces.
struct OBB {
    Vec3 _center;
    Vec3 _xAxis;
    Vec3 _yAxis;
    Vec3 _zAxis;
    Vec3 _extents;
};

} // namespace engine
