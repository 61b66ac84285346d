#pragma once

#include "platform/metal/Draw.h"
#include "platform/metal/RenderPassDescriptor.h"

#include <span>

namespace metal {

class Buffer;
class Frame;

/// Draws into one set of textures: into a window's picture by the time that it is shown or copied, else at
/// once. It begins with nothing set: no culling, no tests, the whole target. One encoder lives at a time.
class RenderCommandEncoder {
public:
    explicit RenderCommandEncoder(const RenderPassDescriptor& descriptor);
    RenderCommandEncoder(const RenderCommandEncoder&) = delete;
    RenderCommandEncoder& operator=(const RenderCommandEncoder&) = delete;

    /// Without a pipeline state, draws do nothing.
    void setRenderPipelineState(std::shared_ptr<const RenderPipelineState> pipeline) {
        _draw.pipeline = std::move(pipeline);
    }

    // Rectangles are in pixels, from the target's upper left corner.
    void setViewport(int x, int y, unsigned int width, unsigned int height) {
        _draw.viewport = {x, y, width, height};
    }
    void setScissorRect(unsigned int x, unsigned int y, unsigned int width, unsigned int height) {
        _draw.scissor = {static_cast<int>(x), static_cast<int>(y), width, height};
    }
    void setCullMode(CullMode mode) { _draw.cullMode = mode; }
    void setFrontFacingWinding(Winding winding) { _draw.frontFacingWinding = winding; }
    void setDepthStencilState(const DepthStencilState& state, std::uint32_t frontReference,
                              std::uint32_t backReference);

    void setVertexBuffer(std::shared_ptr<const Buffer> buffer) { _vertexBuffer = std::move(buffer); }
    void setUniformBytes(ShaderStage stage, std::span<const char> bytes);
    void setTexture(ShaderStage stage, unsigned int index, std::shared_ptr<const Texture> texture,
                    std::shared_ptr<const SamplerState> sampler);

    void drawPrimitives(PrimitiveType type, std::size_t start, std::size_t count);
    void drawIndexedPrimitives(PrimitiveType type, std::size_t count, IndexType indexType,
                               const Buffer& indices, std::size_t byteOffset);

private:
    void draw(PrimitiveType type, std::vector<std::uint32_t> indices, std::size_t firstVertex,
              std::size_t vertexCount);

    Frame* _frame = nullptr; ///< where draws wait, if they do
    Draw _draw;              ///< the next one, so far
    std::shared_ptr<const Buffer> _vertexBuffer;
};

} // namespace metal
