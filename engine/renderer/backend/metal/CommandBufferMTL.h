/*
 * Declares the command buffer through which a frame is recorded for Metal, with passes, state
 * setters and draws as separate calls. What the setters receive has to outlast the call that
 * brings it, so the pipeline, program state, index buffer and depth state each have a member here.
 * Several frames may be on their way to the GPU at once, which a counting semaphore is there to
 * limit.
 */
#pragma once

#include "engine/renderer/backend/CommandBuffer.h"
#include "engine/renderer/backend/RenderPassDescriptor.h"
#include "platform/metal/RenderCommandEncoder.h"

#include <memory>
#include <optional>
#include <semaphore>
#include <unordered_map>
#include <vector>

namespace metal {
class CommandBuffer;
}

namespace engine::backend {

class DepthStencilStateMTL;
class DeviceMTL;
class RenderPipelineMTL;
struct TextureInfo;

class CommandBufferMTL : public CommandBuffer {
public:
    explicit CommandBufferMTL(DeviceMTL& deviceMTL);
    /// Waits for the frames on their way, whose handlers may use what is destroyed next.
    ~CommandBufferMTL() override;

    void beginFrame() override;
    void beginRenderPass(const RenderPassDescriptor& descriptor) override;
    void setRenderPipeline(RenderPipeline* renderPipeline) override;
    void setViewport(int x, int y, unsigned int width, unsigned int height) override;
    void setCullMode(CullMode mode) override;
    void setWinding(Winding winding) override;
    void setVertexBuffer(unsigned int index, Buffer* buffer) override;
    void setProgramState(ProgramState* programState) override;
    void setIndexBuffer(Buffer* buffer) override;
    void drawArrays(PrimitiveType primitiveType, std::size_t start, std::size_t count) override;
    void drawElements(PrimitiveType primitiveType, IndexFormat indexType, std::size_t count,
                      std::size_t offset) override;
    void endRenderPass() override;
    void endFrame() override;
    // Has no effect: a width given here is dropped.
    void setLineWidth(float) override {}
    void setScissorRect(bool isEnabled, float x, float y, float width, float height) override;
    void setDepthStencilState(DepthStencilState* depthStencilState) override;
    void captureScreen(PixelCallback callback) override;

private:
    // Serves as both the bound and the starting count of the semaphore. With 3, three acquires
    // pass without a release and a fourth blocks.
    static constexpr int FRAMES_IN_FLIGHT = 3;

    void finishFrame();
    void prepareDrawing();
    void setUniforms();
    void setTextures(metal::ShaderStage stage, const std::unordered_map<int, TextureInfo>& textures);

    DeviceMTL& _device;
    std::shared_ptr<metal::CommandBuffer> _mtlCommandBuffer; ///< of the frame that is being drawn
    // Empty while there is no encoder, so check it before use.
    std::optional<metal::RenderCommandEncoder> _mtlRenderEncoder;
    std::shared_ptr<metal::Buffer> _mtlIndexBuffer;
    // This pointer and the next two start out null, and their raw type does not show who keeps the
    // objects alive.
    RenderPipelineMTL* _renderPipeline = nullptr;
    ProgramState* _programState = nullptr;
    DepthStencilStateMTL* _depthStencilState = nullptr;
    RenderPassDescriptor _prevRenderPassDescriptor;
    std::shared_ptr<metal::Texture> _renderTarget;
    unsigned int _renderTargetWidth = 0;
    unsigned int _renderTargetHeight = 0;
    std::vector<PixelCallback> _captures;
    // Members go in reverse order, so this one is destroyed first. A handler that released it
    // after the destructor's body had ended would touch a dead object.
    std::counting_semaphore<FRAMES_IN_FLIGHT> _frameBoundarySemaphore{FRAMES_IN_FLIGHT};
};

} // namespace engine::backend
