#pragma once

#include "engine/renderer/backend/Device.h"

#include <memory>

namespace metal {
class CAMetalLayer;
class CommandQueue;
class Device;
class Texture;
} // namespace metal

namespace engine::backend {

class DeviceMTL : public Device {
public:
    /// The layer that frames are shown in. Until one is set, frames are drawn without being shown.
    static void setCAMetalLayer(std::shared_ptr<metal::CAMetalLayer> metalLayer);
    static const std::shared_ptr<metal::CAMetalLayer>& getCAMetalLayer();

    /// The picture that the current frame is drawn into. Null when the GPU has no memory for it.
    static const std::shared_ptr<metal::Texture>& getCurrentDrawable();
    /// Takes a new picture for what is drawn from now on, as is due when the layer's size has changed.
    static void resetCurrentDrawable();

    DeviceMTL();
    ~DeviceMTL() override;

    CommandBuffer* newCommandBuffer() override;
    Buffer* newBuffer(std::size_t size, BufferType type, BufferUsage usage) override;
    TextureBackend* newTexture(const TextureDescriptor& descriptor) override;
    DepthStencilState* createDepthStencilState(const DepthStencilDescriptor& descriptor) override;
    BlendState* createBlendState(const BlendDescriptor& descriptor) override;
    RenderPipeline* newRenderPipeline(const RenderPipelineDescriptor& descriptor) override;
    void setFrameBufferOnly(bool frameBufferOnly) override;

    metal::Device* getMTLDevice() const { return _mtlDevice; }
    metal::CommandQueue& getMTLCommandQueue() const { return *_mtlCommandQueue; }

protected:
    ShaderModule* newShaderModule(ShaderStage stage, const std::string& source) override;
    Program* newProgram(const std::string& vertexShader, const std::string& fragmentShader) override;

private:
    static std::shared_ptr<metal::CAMetalLayer> _metalLayer;
    static std::shared_ptr<metal::Texture> _currentDrawable;

    metal::Device* _mtlDevice;
    std::unique_ptr<metal::CommandQueue> _mtlCommandQueue;
};

} // namespace engine::backend
