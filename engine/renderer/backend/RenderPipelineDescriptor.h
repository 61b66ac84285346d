#pragma once

#include "engine/images/PixelFormat.h"

#include <array>
#include <span>

namespace engine::backend {

class BlendState;
class ProgramState;
class VertexLayout;

/// What a render pipeline is made of. Nothing in it is owned.
struct RenderPipelineDescriptor {
    ProgramState* programState = nullptr;
    /// Null writes all channels without blending.
    BlendState* blendState = nullptr;
    std::span<const VertexLayout> vertexLayouts;
    /// NONE stands for no attachment.
    std::array<PixelFormat, 1> colorAttachmentsFormat{PixelFormat::AUTO};
    PixelFormat depthAttachmentFormat = PixelFormat::NONE;
    PixelFormat stencilAttachmentFormat = PixelFormat::NONE;
};

} // namespace engine::backend
