#pragma once

#include "platform/metal/DepthStencilState.h"
#include "platform/metal/Types.h"

#include <array>
#include <memory>
#include <optional>
#include <span>

namespace metal {

class Buffer;
class RenderPipelineState;
class SamplerState;
class Texture;

/// What an encoder draws into. An attachment without a clear value keeps what it holds.
struct RenderPassDescriptor {
    std::shared_ptr<Texture> colorTexture = nullptr;
    std::optional<std::array<float, 4>> clearColor = std::nullopt;
    std::shared_ptr<Texture> depthStencilTexture = nullptr;
    std::optional<float> clearDepth = std::nullopt;
    std::optional<std::uint32_t> clearStencil = std::nullopt;
};

/// Draws into one set of textures, at once. It begins with nothing set: no culling, no tests, the whole
/// target. One encoder lives at a time.
class RenderCommandEncoder {
public:
    explicit RenderCommandEncoder(const RenderPassDescriptor& descriptor);
    RenderCommandEncoder(const RenderCommandEncoder&) = delete;
    RenderCommandEncoder& operator=(const RenderCommandEncoder&) = delete;

    /// Without a pipeline state, draws do nothing.
    void setRenderPipelineState(std::shared_ptr<const RenderPipelineState> pipeline);

    // Rectangles are in pixels, from the target's upper left corner.
    void setViewport(int x, int y, unsigned int width, unsigned int height);
    void setScissorRect(unsigned int x, unsigned int y, unsigned int width, unsigned int height);
    void setCullMode(CullMode mode);
    void setFrontFacingWinding(Winding winding);
    void setDepthStencilState(const DepthStencilState& state, std::uint32_t frontReference,
                              std::uint32_t backReference);

    void setVertexBuffer(std::shared_ptr<const Buffer> buffer);

    // What is given here has to live until it is drawn with.
    void setUniformBytes(ShaderStage stage, std::span<const char> bytes);
    void setTexture(ShaderStage stage, unsigned int index, const Texture& texture,
                    const SamplerState& sampler);

    void drawPrimitives(PrimitiveType type, std::size_t start, std::size_t count);
    void drawIndexedPrimitives(PrimitiveType type, std::size_t count, IndexType indexType,
                               const Buffer& indices, std::size_t byteOffset);

private:
    void attach(const Texture* color, const Texture* depthStencil);
    void clear();
    bool prepareDraw();

    RenderPassDescriptor _descriptor;
    std::shared_ptr<const RenderPipelineState> _pipeline;
    std::shared_ptr<const Buffer> _vertexBuffer;
    bool _verticesChanged = true;
    std::array<std::span<const char>, 2> _uniformBytes; ///< by stage
};

} // namespace metal
