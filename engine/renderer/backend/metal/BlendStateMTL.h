/*
 * Holds a blend state that is already converted for Metal and is handed out by reference, so the
 * reference is good only while the object lives.
 */
#pragma once

#include "engine/renderer/backend/BlendState.h"
#include "platform/metal/RenderPipelineState.h"

namespace engine::backend {

using BlendDescriptorMTL = metal::BlendState;

class BlendStateMTL : public BlendState {
public:
    explicit BlendStateMTL(const BlendDescriptor& descriptor);

    const BlendDescriptorMTL& getBlendDescriptorMTL() const { return _blendDescriptorMTL; }

private:
    BlendDescriptorMTL _blendDescriptorMTL;
};

} // namespace engine::backend
