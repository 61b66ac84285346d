#pragma once

#include <array>

namespace engine::backend {

class TextureBackend;

/// What a render pass draws into and what it clears first. The textures are not owned.
struct RenderPassDescriptor {
    float clearDepthValue = 0;
    float clearStencilValue = 0;
    std::array<float, 4> clearColorValue{};
    bool needColorAttachment = true;
    bool depthTestEnabled = false;
    bool stencilTestEnabled = false;
    bool needClearColor = false;
    bool needClearDepth = false;
    bool needClearStencil = false;
    /// Null stands for the depth-stencil texture that goes with the window.
    TextureBackend* depthAttachmentTexture = nullptr;
    TextureBackend* stencilAttachmentTexture = nullptr;
    /// Null stands for the window's picture.
    std::array<TextureBackend*, 1> colorAttachmentsTexture{};

    bool operator==(const RenderPassDescriptor&) const = default;
};

} // namespace engine::backend
