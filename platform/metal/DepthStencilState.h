/*
 * Plain values for the depth and stencil tests, compared field by field as part of a Draw. The
 * defaults let every pixel pass and change neither depth nor stencil.
 */
#pragma once

#include "platform/metal/Types.h"

#include <optional>

namespace metal {

struct StencilFace {
    StencilOperation stencilFailure = StencilOperation::Keep;
    StencilOperation depthFailure = StencilOperation::Keep;
    StencilOperation depthStencilPass = StencilOperation::Keep;
    CompareFunction compareFunction = CompareFunction::Always;
    std::uint32_t readMask = 0xFFFFFFFF;
    std::uint32_t writeMask = 0xFFFFFFFF;
    bool operator==(const StencilFace&) const = default;
};

/// How draws test and change depth and stencil.
struct DepthStencilState {
    CompareFunction depthCompareFunction = CompareFunction::Always;
    bool isDepthWriteEnabled = false;
    std::optional<StencilFace> frontFace = std::nullopt; ///< without one, stencils are not tested
    // If just one face is set, Draw.cpp gives the other a default StencilFace.
    std::optional<StencilFace> backFace = std::nullopt;
    bool operator==(const DepthStencilState&) const = default;
};

} // namespace metal
