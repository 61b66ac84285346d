#include "engine/renderer/CustomCommand.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/backend/CommandBuffer.h"
#include "engine/renderer/backend/TextureBackend.h"

namespace engine {

namespace {

backend::TextureBackend* backendTexture(const Texture2D* texture) {
    return texture ? texture->getBackendTexture() : nullptr;
}

} // namespace

void Renderer::setDepthTest(bool value) {
    _depthStencilDescriptor.depthTestEnabled = value;
    _renderPassDescriptor.depthTestEnabled = value;
}

void Renderer::setStencilTest(bool value) {
    _depthStencilDescriptor.stencilTestEnabled = value;
    _renderPassDescriptor.stencilTestEnabled = value;
}

void Renderer::setStencilCompareFunction(backend::CompareFunction function, unsigned int ref,
                                         unsigned int readMask) {
    _stencilRef = ref;
    backend::StencilDescriptor& front = _depthStencilDescriptor.frontFaceStencil;
    front.stencilCompareFunction = function;
    front.readMask = readMask;
    _depthStencilDescriptor.backFaceStencil = front;
}

void Renderer::setStencilOperation(backend::StencilOperation stencilFailureOp,
                                   backend::StencilOperation depthFailureOp,
                                   backend::StencilOperation stencilDepthPassOp) {
    backend::StencilDescriptor& front = _depthStencilDescriptor.frontFaceStencil;
    front.stencilFailureOperation = stencilFailureOp;
    front.depthFailureOperation = depthFailureOp;
    front.depthStencilPassOperation = stencilDepthPassOp;
    _depthStencilDescriptor.backFaceStencil = front;
}

void Renderer::setStencilWriteMask(unsigned int mask) {
    _depthStencilDescriptor.frontFaceStencil.writeMask = mask;
    _depthStencilDescriptor.backFaceStencil.writeMask = mask;
}

void Renderer::setRenderTarget(RenderTargetFlag flags, Texture2D* colorAttachment, Texture2D* depthAttachment,
                               Texture2D* stencilAttachment) {
    _renderTargetFlag = flags;
    _colorAttachment = flags & attachment::COLOR ? colorAttachment : nullptr;
    _depthAttachment = flags & attachment::DEPTH ? depthAttachment : nullptr;
    _stencilAttachment = flags & attachment::STENCIL ? stencilAttachment : nullptr;

    _renderPassDescriptor.needColorAttachment = flags & attachment::COLOR;
    _renderPassDescriptor.depthTestEnabled = flags & attachment::DEPTH;
    _renderPassDescriptor.stencilTestEnabled = flags & attachment::STENCIL;
    _renderPassDescriptor.colorAttachmentsTexture[0] = backendTexture(_colorAttachment);
    _renderPassDescriptor.depthAttachmentTexture = backendTexture(_depthAttachment);
    _renderPassDescriptor.stencilAttachmentTexture = backendTexture(_stencilAttachment);
}

void Renderer::clear(ClearFlag flags, const Color4F& color, float depth, unsigned int stencil,
                     float globalOrder) {
    _clearFlag = flags;

    if (_queuedClearCommands == _clearCommands.size()) {
        ClearCommand& command = _clearCommands.emplace_back();
        command.func = [this, &command] { executeClear(command); };
    }
    ClearCommand& command = _clearCommands[_queuedClearCommands++];
    command.init(globalOrder);
    command.flags = flags;
    command.color = color;
    command.depth = depth;
    command.stencil = stencil;
    addCommand(&command);
}

void Renderer::executeClear(const ClearCommand& command) {
    // A pass that draws nothing; what it doesn't clear it keeps.
    backend::RenderPassDescriptor pass = _renderPassDescriptor;
    if (command.flags & attachment::COLOR) {
        _clearColor = command.color;
        pass.clearColorValue = {command.color.r, command.color.g, command.color.b, command.color.a};
        pass.needColorAttachment = pass.needClearColor = true;
    }
    pass.depthTestEnabled = pass.needClearDepth = command.flags & attachment::DEPTH;
    pass.clearDepthValue = command.depth;
    pass.stencilTestEnabled = pass.needClearStencil = command.flags & attachment::STENCIL;
    pass.clearStencilValue = static_cast<float>(command.stencil);

    _commandBuffer->beginRenderPass(pass);
    _commandBuffer->endRenderPass();
}

void Renderer::beginRenderPass(const RenderCommand* command) {
    _commandBuffer->beginRenderPass(_renderPassDescriptor);
    _commandBuffer->setViewport(_viewport.x, _viewport.y, _viewport.width, _viewport.height);
    _commandBuffer->setCullMode(_cullMode);
    _commandBuffer->setWinding(_winding);
    const ScissorRect& scissor = _scissorState.rect;
    _commandBuffer->setScissorRect(_scissorState.isEnabled, scissor.x, scissor.y, scissor.width,
                                   scissor.height);
    setRenderPipeline(command->getPipelineDescriptor());
    _commandBuffer->setStencilReferenceValue(_stencilRef);
}

void Renderer::setRenderPipeline(const PipelineDescriptor& pipelineDescriptor) {
    const backend::RenderPassDescriptor& pass = _renderPassDescriptor;
    const auto format = [](const backend::TextureBackend* texture, backend::PixelFormat windowFormat) {
        return texture ? texture->getTextureFormat() : windowFormat;
    };

    RenderPipelineCache::AttachmentFormats formats;
    if (pass.needColorAttachment)
        formats.color = format(pass.colorAttachmentsTexture[0], formats.color);
    const bool testsDepthOrStencil = pass.depthTestEnabled || pass.stencilTestEnabled;
    if (testsDepthOrStencil) {
        formats.depth = format(pass.depthAttachmentTexture, backend::PixelFormat::DEPTH_STENCIL);
        formats.stencil = format(pass.stencilAttachmentTexture, backend::PixelFormat::DEPTH_STENCIL);
    }

    _commandBuffer->setRenderPipeline(_pipelines.getRenderPipeline(pipelineDescriptor, formats));
    _commandBuffer->setDepthStencilState(
        testsDepthOrStencil ? _pipelines.getDepthStencilState(_depthStencilDescriptor) : nullptr);
}

void Renderer::drawCustomCommand(const CustomCommand* command) {
    if (command->getBeforeCallback())
        command->getBeforeCallback()();

    beginRenderPass(command);
    _commandBuffer->setVertexBuffer(0, command->getVertexBuffer());
    _commandBuffer->setProgramState(command->getPipelineDescriptor().programState);
    _commandBuffer->setLineWidth(command->getLineWidth());
    if (command->getDrawType() == CustomCommand::DrawType::ELEMENT) {
        _commandBuffer->setIndexBuffer(command->getIndexBuffer());
        _commandBuffer->drawElements(command->getPrimitiveType(), command->getIndexFormat(),
                                     command->getIndexDrawCount(), command->getIndexDrawOffset());
        _drawnVertices += command->getIndexDrawCount();
    } else {
        _commandBuffer->drawArrays(command->getPrimitiveType(), command->getVertexDrawStart(),
                                   command->getVertexDrawCount());
        _drawnVertices += command->getVertexDrawCount();
    }
    ++_drawnBatches;
    _commandBuffer->endRenderPass();

    if (command->getAfterCallback())
        command->getAfterCallback()();
}

} // namespace engine
