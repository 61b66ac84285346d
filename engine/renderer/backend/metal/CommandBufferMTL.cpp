/*
 * Records a frame into one Metal command buffer, from waiting for a free frame slot to presenting
 * and committing. Pipeline, viewport, culling, scissor and vertex buffer go straight to the open
 * encoder, while program state, index buffer and depth-stencil state are kept and applied at each
 * draw. Calls therefore run in the order beginFrame, beginRenderPass, setters and draws,
 * endRenderPass, endFrame. The GPU's completion handler gives the frame slot back.
 */
#include "engine/renderer/backend/metal/CommandBufferMTL.h"

#include "engine/base/Assert.h"
#include "engine/base/CallIfSet.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/renderer/backend/metal/BufferMTL.h"
#include "engine/renderer/backend/metal/BufferManager.h"
#include "engine/renderer/backend/metal/DepthStencilStateMTL.h"
#include "engine/renderer/backend/metal/DeviceMTL.h"
#include "engine/renderer/backend/metal/RenderPipelineMTL.h"
#include "engine/renderer/backend/metal/TextureCubeMTL.h"
#include "engine/renderer/backend/metal/TextureMTL.h"
#include "engine/renderer/backend/metal/Utils.h"
#include "platform/metal/CAMetalLayer.h"
#include "platform/metal/CommandBuffer.h"
#include "platform/metal/CommandQueue.h"

#include <algorithm>
#include <ranges>

namespace engine::backend {

namespace {

// Refers to the pointers without sharing ownership, so it must be used before the texture is
// destroyed or given new storage.
struct MTLTexture {
    const std::shared_ptr<metal::Texture>& texture;
    const std::shared_ptr<metal::SamplerState>& sampler;
};

MTLTexture toMTLTexture(TextureBackend* texture) {
    const auto partsOf = [](auto* sampled) {
        return MTLTexture{sampled->getMTLTexture(), sampled->getMTLSamplerState()};
    };
    // The casts are unchecked and rely on the texture type matching the object's class.
    switch (texture->getTextureType()) {
    case TextureType::TEXTURE_2D:
        return partsOf(static_cast<TextureMTL*>(texture));
    case TextureType::TEXTURE_CUBE:
        return partsOf(static_cast<TextureCubeMTL*>(texture));
    }
    ENGINE_ASSERT(false, "");
}

metal::PrimitiveType toMTLPrimitive(PrimitiveType primitiveType) {
    switch (primitiveType) {
    case PrimitiveType::POINT:
        return metal::PrimitiveType::Point;
    case PrimitiveType::LINE:
        return metal::PrimitiveType::Line;
    case PrimitiveType::LINE_STRIP:
        return metal::PrimitiveType::LineStrip;
    case PrimitiveType::TRIANGLE_STRIP:
        return metal::PrimitiveType::TriangleStrip;
    // TRIANGLE ends up here too.
    default:
        return metal::PrimitiveType::Triangle;
    }
}

metal::CullMode toMTLCullMode(CullMode mode) {
    switch (mode) {
    case CullMode::BACK:
        return metal::CullMode::Back;
    case CullMode::FRONT:
        return metal::CullMode::Front;
    default:
        return metal::CullMode::None;
    }
}

} // namespace

CommandBufferMTL::CommandBufferMTL(DeviceMTL& deviceMTL) : _device(deviceMTL) {}

// Commits a frame that is still open, so that its slot comes back, then takes every slot to wait
// for the GPU. Without the wait, a completion handler could release the semaphore of a destroyed
// object.
CommandBufferMTL::~CommandBufferMTL() {
    if (_mtlCommandBuffer)
        finishFrame();
    for (int i = 0; i < FRAMES_IN_FLIGHT; ++i)
        _frameBoundarySemaphore.acquire();
    endRenderPass();
    replaceHeld<RenderPipelineMTL>(_renderPipeline, nullptr);
    replaceHeld<DepthStencilStateMTL>(_depthStencilState, nullptr);
}

void CommandBufferMTL::beginFrame() {
    // Blocks while FRAMES_IN_FLIGHT frames are unfinished. This has to come before the buffers are
    // told of the new frame, since they then go on to reuse GPU buffers that an older frame may
    // still be reading.
    _frameBoundarySemaphore.acquire();
    _mtlCommandBuffer = _device.getMTLCommandQueue().commandBuffer();
    // Reserves the place in the queue now, so the order of execution does not depend on when the
    // buffer is committed.
    _mtlCommandBuffer->enqueue();
    BufferManager::beginFrame();
}

// Goes on with the open encoder when descriptor and target are both unchanged, in which case
// nothing is cleared again. Otherwise it starts a new encoder, which has none of the state set on
// the previous one.
void CommandBufferMTL::beginRenderPass(const RenderPassDescriptor& descriptor) {
    std::shared_ptr<metal::Texture> target;
    // Without a color attachment the target stays null and its size counts as 0.
    if (descriptor.needColorAttachment) {
        TextureBackend* texture = descriptor.colorAttachmentsTexture[0];
        target = texture ? toMTLTexture(texture).texture : DeviceMTL::getCurrentDrawable();
    }
    // A texture may have been given new storage since.
    if (_mtlRenderEncoder && descriptor == _prevRenderPassDescriptor && target == _renderTarget)
        return;
    _prevRenderPassDescriptor = descriptor;
    _renderTarget = std::move(target);
    _renderTargetWidth = _renderTarget ? _renderTarget->width() : 0;
    _renderTargetHeight = _renderTarget ? _renderTarget->height() : 0;
    // Metal allows one open encoder per command buffer, so the old one has to end before the next
    // is made.
    _mtlRenderEncoder.reset();

    metal::RenderPassDescriptor mtlDescriptor;
    mtlDescriptor.colorTexture = _renderTarget;
    if (descriptor.needClearColor)
        mtlDescriptor.clearColor = descriptor.clearColorValue;
    if (descriptor.depthTestEnabled || descriptor.stencilTestEnabled) {
        // Depth and stencil always share a texture.
        TextureBackend* texture = descriptor.depthAttachmentTexture ? descriptor.depthAttachmentTexture
                                                                    : descriptor.stencilAttachmentTexture;
        // The window's depth-stencil texture is requested in the size of the render target, as the
        // attachments are used together.
        mtlDescriptor.depthStencilTexture =
            texture ? toMTLTexture(texture).texture
                    : Utils::getDefaultDepthStencilTexture(_renderTargetWidth, _renderTargetHeight);
        if (descriptor.needClearDepth)
            mtlDescriptor.clearDepth = descriptor.clearDepthValue;
        if (descriptor.needClearStencil)
            mtlDescriptor.clearStencil = static_cast<std::uint32_t>(descriptor.clearStencilValue);
    }
    _mtlRenderEncoder.emplace(mtlDescriptor);
}

void CommandBufferMTL::setRenderPipeline(RenderPipeline* renderPipeline) {
    // The pipeline is also held for later, because setUniforms writes into its uniform bytes at
    // each draw.
    replaceHeld(_renderPipeline, static_cast<RenderPipelineMTL*>(renderPipeline));
    _mtlRenderEncoder->setRenderPipelineState(_renderPipeline ? _renderPipeline->getMTLRenderPipelineState()
                                                              : nullptr);
}

void CommandBufferMTL::setViewport(int x, int y, unsigned int width, unsigned int height) {
    // The engine counts y from the bottom, Metal from the top. In a target 600 high, y 50 and
    // height 200 give 600 - 50 - 200 = 350. The casts keep the sum signed, as the result may be
    // negative.
    _mtlRenderEncoder->setViewport(x, static_cast<int>(_renderTargetHeight) - y - static_cast<int>(height),
                                   width, height);
}

void CommandBufferMTL::setCullMode(CullMode mode) {
    _mtlRenderEncoder->setCullMode(toMTLCullMode(mode));
}

void CommandBufferMTL::setWinding(Winding winding) {
    _mtlRenderEncoder->setFrontFacingWinding(
        winding == Winding::CLOCK_WISE ? metal::Winding::Clockwise : metal::Winding::CounterClockwise);
}

void CommandBufferMTL::setVertexBuffer(unsigned int, Buffer* buffer) {
    // Without a buffer, as when there was no memory for it, nothing is drawn.
    _mtlRenderEncoder->setVertexBuffer(buffer ? static_cast<BufferMTL*>(buffer)->getMTLBuffer() : nullptr);
}

void CommandBufferMTL::setProgramState(ProgramState* programState) {
    // Only held here: uniforms and textures are read from it at the draw, so values changed after
    // this call still count.
    replaceHeld(_programState, programState);
}

void CommandBufferMTL::setIndexBuffer(Buffer* buffer) {
    ENGINE_ASSERT(buffer != nullptr, "buffer != nullptr");
    // Takes the GPU buffer that is current now. A dynamic buffer may switch to another at its next
    // update, so it has to be set after updating.
    _mtlIndexBuffer = static_cast<BufferMTL*>(buffer)->getMTLBuffer();
}

void CommandBufferMTL::drawArrays(PrimitiveType primitiveType, std::size_t start, std::size_t count) {
    prepareDrawing();
    _mtlRenderEncoder->drawPrimitives(toMTLPrimitive(primitiveType), start, count);
}

// Needs setIndexBuffer earlier in the same pass, as the index buffer is dereferenced here and
// endRenderPass drops it.
void CommandBufferMTL::drawElements(PrimitiveType primitiveType, IndexFormat indexType, std::size_t count,
                                    std::size_t offset) {
    prepareDrawing();
    _mtlRenderEncoder->drawIndexedPrimitives(toMTLPrimitive(primitiveType), count,
                                             indexType == IndexFormat::U_SHORT ? metal::IndexType::UInt16
                                                                               : metal::IndexType::UInt32,
                                             *_mtlIndexBuffer, offset);
}

// Leaves the encoder open, so that a following pass with the same descriptor and target can
// continue in it. A different pass or the end of the frame closes it.
void CommandBufferMTL::endRenderPass() {
    _mtlIndexBuffer = nullptr;
    replaceHeld<ProgramState>(_programState, nullptr);
}

// Waits in a list until endFrame, when everything for the window has been recorded.
void CommandBufferMTL::captureScreen(PixelCallback callback) {
    _captures.push_back(std::move(callback));
}

void CommandBufferMTL::endFrame() {
    const std::shared_ptr<metal::CAMetalLayer>& layer = DeviceMTL::getCAMetalLayer();
    const std::shared_ptr<metal::Texture>& drawable = DeviceMTL::getCurrentDrawable();
    for (PixelCallback& callback : _captures) {
        // Without a drawable there are no pixels to read, so the callback hears of the failure at
        // once.
        if (!drawable) {
            callback(nullptr, 0, 0);
            continue;
        }
        Utils::getTextureBytes(*_mtlCommandBuffer, {0, 0, drawable->width(), drawable->height()}, drawable,
                               std::move(callback));
        // Metal cannot read back from the textures of a framebuffer-only layer, so the flag is set
        // only after the GPU is done. The handler has its own copy of the shared pointer, which
        // keeps the layer alive until then.
        _mtlCommandBuffer->addCompletedHandler([layer] { layer->setFramebufferOnly(true); });
    }
    _captures.clear();
    // Metal requires the presentation to be scheduled before the commit in finishFrame.
    _mtlCommandBuffer->presentDrawable(layer, drawable);
    finishFrame();
    DeviceMTL::resetCurrentDrawable();
}

// Shared by endFrame and the destructor. Metal wants the encoder ended and the handlers added
// before the commit. The null pointer left at the end tells the destructor that no frame is open.
void CommandBufferMTL::finishFrame() {
    _mtlRenderEncoder.reset();
    _renderTarget = nullptr;
    _mtlCommandBuffer->addCompletedHandler([this] { _frameBoundarySemaphore.release(); });
    _mtlCommandBuffer->commit();
    _mtlCommandBuffer = nullptr;
}

// Cuts the rectangle to the target, since Metal rejects one that reaches outside, and then turns y
// over. In a target of 800 by 600, x -10 and width 50 become 0 and 40; y 500 and height 200 become
// 500 and 100, which puts the top edge at 600 - 500 - 100 = 0.
void CommandBufferMTL::setScissorRect(bool isEnabled, float x, float y, float width, float height) {
    const auto targetWidth = static_cast<float>(_renderTargetWidth);
    const auto targetHeight = static_cast<float>(_renderTargetHeight);
    if (!isEnabled) {
        _mtlRenderEncoder->setScissorRect(0, 0, _renderTargetWidth, _renderTargetHeight);
        return;
    }
    const auto limit = [](float& origin, float& length, float targetLength) {
        if (origin < 0) {
            // The part before the edge is lost. The length may turn negative here, which the clamp
            // below makes 0.
            length += origin;
            origin = 0;
        }
        // An origin past the far edge moves onto it, leaving a length of 0. This also keeps the
        // upper bound of the clamp from going below its lower one.
        origin = std::min(origin, targetLength);
        length = std::clamp(length, 0.0f, targetLength - origin);
    };
    limit(x, width, targetWidth);
    limit(y, height, targetHeight);
    _mtlRenderEncoder->setScissorRect(static_cast<std::uint32_t>(x),
                                      static_cast<std::uint32_t>(targetHeight - y - height),
                                      static_cast<std::uint32_t>(width), static_cast<std::uint32_t>(height));
}

void CommandBufferMTL::setDepthStencilState(DepthStencilState* depthStencilState) {
    // Reaches the encoder at the next draw, together with the stencil reference values.
    replaceHeld(_depthStencilState, static_cast<DepthStencilStateMTL*>(depthStencilState));
}

// Runs before each draw, because uniform values and textures may have changed since the last one.
// Both a program state and a pipeline are needed: one has the values, the other the bytes they are
// laid out in.
void CommandBufferMTL::prepareDrawing() {
    if (_programState && _renderPipeline) {
        setUniforms();
        setTextures(metal::ShaderStage::Vertex, _programState->getVertexTextureInfos());
        setTextures(metal::ShaderStage::Fragment, _programState->getFragmentTextureInfos());
    }
    if (_depthStencilState && _depthStencilState->getMTLDepthStencilState())
        _mtlRenderEncoder->setDepthStencilState(*_depthStencilState->getMTLDepthStencilState(),
                                                _stencilReferenceValueFront, _stencilReferenceValueBack);
}

void CommandBufferMTL::setUniforms() {
    // A callback may bind others meanwhile.
    auto& callbacks = _programState->getCallbackUniforms();
    // The keys are copied first, because the view walks the live map and a callback that adds an
    // entry could invalidate its iterators.
    const auto locations = std::views::keys(callbacks);
    for (const UniformLocation& location : std::vector(locations.begin(), locations.end()))
        callIfSet(callbacks[location], _programState, location);

    // Places each value at its offset in the pipeline's byte block, then sends the whole block for
    // the stage. Objects drawn with the same pipeline share this block.
    const auto set = [this](metal::ShaderStage stage, const std::vector<UniformBuffer>& values,
                            const std::shared_ptr<std::vector<char>>& bytes) {
        // A stage without a block is given empty bytes in place of those from an earlier draw.
        if (!bytes) {
            _mtlRenderEncoder->setUniformBytes(stage, {});
            return;
        }
        for (const UniformBuffer& value : values) {
            // An unused entry has location -1, which would point in front of the block.
            if (!value.isValid())
                continue;
            const UniformInfo& info = value.uniformInfo;
            ENGINE_ASSERT(value.data.size() <= info.bufferSize,
                          "iter.data.size() <= bindUniformInfo.bufferSize");
            // The bytes behind a short value may be those of another object.
            const auto begin = bytes->begin() + info.location;
            // std::copy returns where the value ended, and the rest is zeroed from there. At
            // location 16 with bufferSize 16, a value of 12 bytes fills 16 to 27 and zeros go to
            // 28 to 31.
            std::fill(std::copy(value.data.begin(), value.data.end(), begin), begin + info.bufferSize, '\0');
        }
        _mtlRenderEncoder->setUniformBytes(stage, *bytes);
    };
    set(metal::ShaderStage::Vertex, _programState->getVertexUniformInfos(),
        _renderPipeline->getVertexUniformBuffer());
    set(metal::ShaderStage::Fragment, _programState->getFragmentUniformInfos(),
        _renderPipeline->getFragmentUniformBuffer());
}

// The map's key is the sampler's texture index, and only the first texture of each entry is bound.
void CommandBufferMTL::setTextures(metal::ShaderStage stage,
                                   const std::unordered_map<int, TextureInfo>& textures) {
    for (const auto& [location, info] : textures) {
        // An entry may be empty or hold null, and toMTLTexture dereferences what it is given.
        if (info.textures.empty() || !info.textures[0])
            continue;
        const auto& [texture, sampler] = toMTLTexture(info.textures[0]);
        if (texture && sampler)
            _mtlRenderEncoder->setTexture(stage, static_cast<std::uint32_t>(location), texture, sampler);
    }
}

} // namespace engine::backend
