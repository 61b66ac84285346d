#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/backend/Types.h"

#include <string>

namespace engine::backend {

class BlendState;
class Buffer;
class CommandBuffer;
class DepthStencilState;
class DeviceInfo;
class Program;
class RenderPipeline;
class ShaderModule;
class TextureBackend;
struct BlendDescriptor;
struct DepthStencilDescriptor;
struct RenderPipelineDescriptor;
struct TextureDescriptor;

/// The GPU, and the maker of all that lives on it. What a new function returns belongs to the caller, what a
/// create function returns to the autorelease pool; null stands for a failure.
class Device : public Ref {
public:
    static Device* getInstance();
    ~Device() override;

    virtual CommandBuffer* newCommandBuffer() = 0;
    virtual Buffer* newBuffer(std::size_t size, BufferType type, BufferUsage usage) = 0;
    virtual TextureBackend* newTexture(const TextureDescriptor& descriptor) = 0;
    virtual DepthStencilState* createDepthStencilState(const DepthStencilDescriptor& descriptor) = 0;
    virtual BlendState* createBlendState(const BlendDescriptor& descriptor) = 0;
    virtual RenderPipeline* newRenderPipeline(const RenderPipelineDescriptor& descriptor) = 0;

    /// False makes the window's picture readable, as a screen capture needs it.
    virtual void setFrameBufferOnly(bool frameBufferOnly) = 0;

    DeviceInfo* getDeviceInfo() const { return _deviceInfo; }

protected:
    friend class ProgramCache;
    friend class ShaderCache;

    Device() = default;

    virtual ShaderModule* newShaderModule(ShaderStage stage, const std::string& source) = 0;
    virtual Program* newProgram(const std::string& vertexShader, const std::string& fragmentShader) = 0;

    static Device* _instance;
    DeviceInfo* _deviceInfo = nullptr; ///< owned
};

} // namespace engine::backend
