/*
 * Keeps the Metal form of a depth and stencil descriptor, fixed at construction and handed out by
 * const reference, so the reference is good only while this object lives.
 */
#pragma once

#include "engine/renderer/backend/DepthStencilState.h"
#include "platform/metal/DepthStencilState.h"

namespace engine::backend {

class DepthStencilStateMTL : public DepthStencilState {
public:
    explicit DepthStencilStateMTL(const DepthStencilDescriptor& descriptor);

    /// Nothing when the descriptor enables nothing.
    const std::optional<metal::DepthStencilState>& getMTLDepthStencilState() const {
        return _mtlDepthStencilState;
    }

private:
    std::optional<metal::DepthStencilState> _mtlDepthStencilState;
};

} // namespace engine::backend
