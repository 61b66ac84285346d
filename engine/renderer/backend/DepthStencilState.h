/*
 * Describes depth and stencil tests as plain values that can be compared whole, and gives state
 * objects a base that keeps its own copy of the description.
 */
#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/backend/Types.h"

namespace engine::backend {

// The defaults let all fragments pass and write nothing. Whoever turns the stencil test on has to
// set the masks too: with a readMask of 0 both sides of a comparison become 0, so EQUAL would hold
// for any reference value.
struct StencilDescriptor {
    StencilOperation stencilFailureOperation = StencilOperation::KEEP;
    StencilOperation depthFailureOperation = StencilOperation::KEEP;
    StencilOperation depthStencilPassOperation = StencilOperation::KEEP;
    CompareFunction stencilCompareFunction = CompareFunction::ALWAYS;
    std::uint32_t readMask = 0;
    std::uint32_t writeMask = 0;

    bool operator==(const StencilDescriptor&) const = default;
};

struct DepthStencilDescriptor {
    CompareFunction depthCompareFunction = CompareFunction::LESS;
    bool depthWriteEnabled = false;
    bool depthTestEnabled = false;
    bool stencilTestEnabled = false;
    StencilDescriptor backFaceStencil;
    StencilDescriptor frontFaceStencil;

    bool operator==(const DepthStencilDescriptor&) const = default;
};

/// How draws test and change depth and stencil.
class DepthStencilState : public Ref {
protected:
    explicit DepthStencilState(const DepthStencilDescriptor& descriptor) : _depthStencilInfo(descriptor) {}

    DepthStencilDescriptor _depthStencilInfo;
};

} // namespace engine::backend
