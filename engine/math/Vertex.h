#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vec3.h"

namespace engine {

/// A texture coordinate.
struct Tex2F {
    float u = 0;
    float v = 0;
};

/// A vertex as the shaders read it: 24 bytes without gaps.
struct V3F_C4B_T2F {
    Vec3 position;
    Color4B color;
    Tex2F texCoord;
};
static_assert(sizeof(V3F_C4B_T2F) == 24);

/// The corners of a quad; top is where y is larger.
struct V3F_C4B_T2F_Quad {
    V3F_C4B_T2F topLeft;
    V3F_C4B_T2F bottomLeft;
    V3F_C4B_T2F topRight;
    V3F_C4B_T2F bottomRight;
};

} // namespace engine
