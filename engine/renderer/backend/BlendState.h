/*
 * Holds blending settings as a plain value that can be compared, next to a reference-counted base
 * that only derived classes can construct.
 */
#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/backend/Types.h"

namespace engine::backend {

struct BlendDescriptor {
    ColorWriteMask writeMask = ColorWriteMask::ALL;
    bool blendEnabled = false;
    BlendOperation rgbBlendOperation = BlendOperation::ADD;
    BlendOperation alphaBlendOperation = BlendOperation::ADD;
    // ONE and ZERO with ADD give source * 1 + destination * 0, so the drawn colour simply replaces
    // the old one.
    BlendFactor sourceRGBBlendFactor = BlendFactor::ONE;
    BlendFactor destinationRGBBlendFactor = BlendFactor::ZERO;
    BlendFactor sourceAlphaBlendFactor = BlendFactor::ONE;
    BlendFactor destinationAlphaBlendFactor = BlendFactor::ZERO;

    bool operator==(const BlendDescriptor&) const = default;
};

/// How drawn pixels mix with those already there.
class BlendState : public Ref {
protected:
    BlendState() = default;
};

} // namespace engine::backend
