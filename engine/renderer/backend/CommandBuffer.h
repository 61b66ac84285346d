#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/backend/Types.h"

namespace engine::backend {

class Buffer;
class DepthStencilState;
class ProgramState;
class RenderPipeline;
struct RenderPassDescriptor;

/// Takes the draws of a frame. Each draw stands in a render pass and is preceded by all the state it needs.
class CommandBuffer : public Ref {
public:
    /// Waits while too many frames are on their way.
    virtual void beginFrame() = 0;
    virtual void beginRenderPass(const RenderPassDescriptor& descriptor) = 0;
    virtual void setRenderPipeline(RenderPipeline* renderPipeline) = 0;
    /// In pixels, from the lower left corner of the target.
    virtual void setViewport(int x, int y, unsigned int width, unsigned int height) = 0;
    virtual void setCullMode(CullMode mode) = 0;
    virtual void setWinding(Winding winding) = 0;
    virtual void setVertexBuffer(unsigned int index, Buffer* buffer) = 0;
    virtual void setProgramState(ProgramState* programState) = 0;
    virtual void setIndexBuffer(Buffer* buffer) = 0;
    virtual void drawArrays(PrimitiveType primitiveType, std::size_t start, std::size_t count) = 0;
    /// offset is in bytes.
    virtual void drawElements(PrimitiveType primitiveType, IndexFormat indexType, std::size_t count,
                              std::size_t offset) = 0;
    virtual void endRenderPass() = 0;
    /// Shows the picture.
    virtual void endFrame() = 0;
    virtual void setLineWidth(float lineWidth) = 0;
    /// In pixels, from the lower left corner of the target.
    virtual void setScissorRect(bool isEnabled, float x, float y, float width, float height) = 0;
    virtual void setDepthStencilState(DepthStencilState* depthStencilState) = 0;
    /// Hands over the picture of the current frame once it is finished, on another thread.
    virtual void captureScreen(PixelCallback callback) = 0;

    void setStencilReferenceValue(std::uint32_t value) { setStencilReferenceValue(value, value); }
    void setStencilReferenceValue(std::uint32_t frontRef, std::uint32_t backRef) {
        _stencilReferenceValueFront = frontRef;
        _stencilReferenceValueBack = backRef;
    }

protected:
    CommandBuffer() = default;

    std::uint32_t _stencilReferenceValueFront = 0;
    std::uint32_t _stencilReferenceValueBack = 0;
};

} // namespace engine::backend
