/*
 * Makes the Metal versions of the backend's objects and manages the layer and the picture that
 * frames are drawn into. The layer and picture are static, shared by all devices, and both are
 * fetched on first need. The picture is then kept until it is reset, so callers in between draw
 * into the same one. Objects from the "new" methods go to the caller with their reference, while
 * those from the "create" methods are autoreleased.
 */
#include "engine/renderer/backend/metal/DeviceMTL.h"

#include "engine/base/Assert.h"
#include "engine/renderer/backend/metal/BlendStateMTL.h"
#include "engine/renderer/backend/metal/BufferMTL.h"
#include "engine/renderer/backend/metal/CommandBufferMTL.h"
#include "engine/renderer/backend/metal/DepthStencilStateMTL.h"
#include "engine/renderer/backend/metal/DeviceInfoMTL.h"
#include "engine/renderer/backend/metal/ProgramMTL.h"
#include "engine/renderer/backend/metal/RenderPipelineMTL.h"
#include "engine/renderer/backend/metal/ShaderModuleMTL.h"
#include "engine/renderer/backend/metal/TextureCubeMTL.h"
#include "engine/renderer/backend/metal/TextureMTL.h"
#include "engine/renderer/backend/metal/Utils.h"
#include "platform/metal/CAMetalLayer.h"
#include "platform/metal/CommandQueue.h"
#include "platform/metal/Device.h"

namespace engine::backend {

std::shared_ptr<metal::CAMetalLayer> DeviceMTL::_metalLayer;
std::shared_ptr<metal::Texture> DeviceMTL::_currentDrawable;

void DeviceMTL::setCAMetalLayer(std::shared_ptr<metal::CAMetalLayer> metalLayer) {
    _metalLayer = std::move(metalLayer);
    // The cached picture came from the former layer, so it has to go; the next getCurrentDrawable
    // asks the new layer.
    resetCurrentDrawable();
}

const std::shared_ptr<metal::CAMetalLayer>& DeviceMTL::getCAMetalLayer() {
    // Makes a layer of its own when none has been set, so callers need no null check.
    if (!_metalLayer)
        _metalLayer = std::make_shared<metal::CAMetalLayer>();
    return _metalLayer;
}

const std::shared_ptr<metal::Texture>& DeviceMTL::getCurrentDrawable() {
    // A null from the layer is not remembered as an answer: the next call asks again.
    if (!_currentDrawable)
        _currentDrawable = getCAMetalLayer()->nextDrawable();
    return _currentDrawable;
}

void DeviceMTL::resetCurrentDrawable() {
    _currentDrawable = nullptr;
}

DeviceMTL::DeviceMTL()
    : _mtlDevice(metal::Device::systemDefault()), _mtlCommandQueue(std::make_unique<metal::CommandQueue>()) {
    // Has to come before the next line, which dereferences the device.
    ENGINE_ASSERT(_mtlDevice, "There is no display with OpenGL 3.3");
    _deviceInfo = new DeviceInfoMTL(*_mtlDevice);
    _deviceInfo->init();
}

// Defined here because the unique_ptr needs the complete CommandQueue to delete it, and the header
// only declares that class.
DeviceMTL::~DeviceMTL() = default;

CommandBuffer* DeviceMTL::newCommandBuffer() {
    return new CommandBufferMTL(*this);
}

Buffer* DeviceMTL::newBuffer(std::size_t size, BufferType type, BufferUsage usage) {
    auto* buffer = new BufferMTL(*_mtlDevice, size, type, usage);
    // A buffer without GPU storage is given up at once, so the caller has to check for null.
    if (buffer->getMTLBuffer())
        return buffer;
    buffer->release();
    return nullptr;
}

TextureBackend* DeviceMTL::newTexture(const TextureDescriptor& descriptor) {
    // Null is returned only when Metal has the format and the GPU still made no texture. With a
    // format that Metal lacks, the missing GPU texture is expected and the object is returned
    // without one.
    const auto unlessFailed = [&](auto* texture) -> TextureBackend* {
        if (texture->getMTLTexture() ||
            Utils::toMTLPixelFormat(descriptor.textureFormat) == metal::PixelFormat::Invalid)
            return texture;
        texture->release();
        return nullptr;
    };
    switch (descriptor.textureType) {
    case TextureType::TEXTURE_2D:
        return unlessFailed(new TextureMTL(*_mtlDevice, descriptor));
    case TextureType::TEXTURE_CUBE:
        return unlessFailed(new TextureCubeMTL(*_mtlDevice, descriptor));
    }
    ENGINE_ASSERT(false, "invalidate texture type");
}

DepthStencilState* DeviceMTL::createDepthStencilState(const DepthStencilDescriptor& descriptor) {
    auto* state = new DepthStencilStateMTL(descriptor);
    // The caller has to retain the state to keep it beyond the autorelease.
    state->autorelease();
    return state;
}

BlendState* DeviceMTL::createBlendState(const BlendDescriptor& descriptor) {
    auto* state = new BlendStateMTL(descriptor);
    state->autorelease();
    return state;
}

RenderPipeline* DeviceMTL::newRenderPipeline(const RenderPipelineDescriptor& descriptor) {
    return new RenderPipelineMTL(*_mtlDevice, descriptor);
}

void DeviceMTL::setFrameBufferOnly(bool frameBufferOnly) {
    // The setting belongs to the layer in use now; a layer set later does not take it over.
    getCAMetalLayer()->setFramebufferOnly(frameBufferOnly);
}

ShaderModule* DeviceMTL::newShaderModule(ShaderStage stage, const std::string& source) {
    return new ShaderModuleMTL(*_mtlDevice, stage, source);
}

Program* DeviceMTL::newProgram(const std::string& vertexShader, const std::string& fragmentShader) {
    return new ProgramMTL(vertexShader, fragmentShader);
}

} // namespace engine::backend
