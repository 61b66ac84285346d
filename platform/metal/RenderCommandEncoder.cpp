#include "platform/metal/RenderCommandEncoder.h"

#include "platform/metal/Buffer.h"
#include "platform/metal/Device.h"
#include "platform/metal/Program.h"
#include "platform/metal/RenderPipelineState.h"
#include "platform/metal/SamplerState.h"
#include "platform/metal/Texture.h"

namespace metal {

RenderCommandEncoder::RenderCommandEncoder(const RenderPassDescriptor& descriptor) : _descriptor(descriptor) {
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, Device::systemDefault()->_framebuffer);
    // Clearing obeys the scissor and the masks.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glStencilMask(0xFFFFFFFF);
    clear();

    const Texture* color = descriptor.colorTexture.get();
    const Texture* depthStencil = descriptor.depthStencilTexture.get();
    attach(color, depthStencil);
    if (const Texture* target = color ? color : depthStencil) {
        setViewport(0, 0, target->width(), target->height());
        setScissorRect(0, 0, target->width(), target->height());
    }
    glEnable(GL_SCISSOR_TEST);
    setCullMode(CullMode::None);
    setFrontFacingWinding(Winding::Clockwise);
    setDepthStencilState({}, 0, 0);
}

void RenderCommandEncoder::attach(const Texture* color, const Texture* depthStencil) {
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color ? color->_name : 0,
                           0);
    glDrawBuffer(color ? GL_COLOR_ATTACHMENT0 : GL_NONE);
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D,
                           depthStencil ? depthStencil->_name : 0, 0);
}

void RenderCommandEncoder::clear() {
    const Texture* color = _descriptor.colorTexture.get();
    const Texture* depthStencil = _descriptor.depthStencilTexture.get();
    // Together is faster, but clears them only where they overlap.
    const bool together = color && depthStencil && color->width() == depthStencil->width() &&
                          color->height() == depthStencil->height();
    if (_descriptor.clearColor) {
        attach(color, together ? depthStencil : nullptr);
        glClearBufferfv(GL_COLOR, 0, _descriptor.clearColor->data());
    }
    if (_descriptor.clearDepth || _descriptor.clearStencil)
        attach(together ? color : nullptr, depthStencil);
    if (_descriptor.clearDepth)
        glClearBufferfv(GL_DEPTH, 0, &*_descriptor.clearDepth);
    if (_descriptor.clearStencil) {
        const auto value = static_cast<GLint>(*_descriptor.clearStencil);
        glClearBufferiv(GL_STENCIL, 0, &value);
    }
}

void RenderCommandEncoder::setRenderPipelineState(std::shared_ptr<const RenderPipelineState> pipeline) {
    if (pipeline == _pipeline)
        return;
    _pipeline = std::move(pipeline);
    _verticesChanged = true;
    if (_pipeline)
        _pipeline->applyBlendState();
}

void RenderCommandEncoder::setViewport(int x, int y, unsigned int width, unsigned int height) {
    glViewport(x, y, static_cast<GLsizei>(width), static_cast<GLsizei>(height));
}

void RenderCommandEncoder::setScissorRect(unsigned int x, unsigned int y, unsigned int width,
                                          unsigned int height) {
    glScissor(static_cast<GLint>(x), static_cast<GLint>(y), static_cast<GLsizei>(width),
              static_cast<GLsizei>(height));
}

void RenderCommandEncoder::setCullMode(CullMode mode) {
    if (mode == CullMode::None) {
        glDisable(GL_CULL_FACE);
        return;
    }
    glEnable(GL_CULL_FACE);
    glCullFace(static_cast<GLenum>(mode));
}

void RenderCommandEncoder::setFrontFacingWinding(Winding winding) {
    glFrontFace(static_cast<GLenum>(winding));
}

void RenderCommandEncoder::setDepthStencilState(const DepthStencilState& state, std::uint32_t frontReference,
                                                std::uint32_t backReference) {
    // Without the test, depth would not be written either.
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(static_cast<GLenum>(state.depthCompareFunction));
    glDepthMask(state.isDepthWriteEnabled);

    const auto setFace = [](GLenum side, const StencilFace& face, std::uint32_t reference) {
        glStencilFuncSeparate(side, static_cast<GLenum>(face.compareFunction), static_cast<GLint>(reference),
                              face.readMask);
        glStencilOpSeparate(side, static_cast<GLenum>(face.stencilFailure),
                            static_cast<GLenum>(face.depthFailure),
                            static_cast<GLenum>(face.depthStencilPass));
        glStencilMaskSeparate(side, face.writeMask);
    };
    if (!state.frontFace && !state.backFace) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    setFace(GL_FRONT, state.frontFace.value_or(StencilFace()), frontReference);
    setFace(GL_BACK, state.backFace.value_or(StencilFace()), backReference);
}

void RenderCommandEncoder::setVertexBuffer(std::shared_ptr<const Buffer> buffer) {
    if (buffer == _vertexBuffer)
        return;
    _vertexBuffer = std::move(buffer);
    _verticesChanged = true;
}

void RenderCommandEncoder::setUniformBytes(ShaderStage stage, std::span<const char> bytes) {
    _uniformBytes[static_cast<std::size_t>(stage)] = bytes;
}

void RenderCommandEncoder::setTexture(ShaderStage stage, unsigned int index, const Texture& texture,
                                      const SamplerState& sampler) {
    const unsigned int unit = index + (stage == ShaderStage::Vertex ? Program::VERTEX_TEXTURE_UNITS : 0);
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(texture.target(), texture._name);
    glBindSampler(unit, sampler._name);
}

bool RenderCommandEncoder::prepareDraw() {
    if (!_pipeline || !_vertexBuffer)
        return false;
    _pipeline->_program->use(_uniformBytes[0], _uniformBytes[1]);
    glBindVertexArray(_pipeline->_vertexArray);
    if (_verticesChanged) {
        glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer->_name);
        _pipeline->readVertices();
        _verticesChanged = false;
    }
    return true;
}

void RenderCommandEncoder::drawPrimitives(PrimitiveType type, std::size_t start, std::size_t count) {
    if (prepareDraw())
        glDrawArrays(static_cast<GLenum>(type), static_cast<GLint>(start), static_cast<GLsizei>(count));
}

void RenderCommandEncoder::drawIndexedPrimitives(PrimitiveType type, std::size_t count, IndexType indexType,
                                                 const Buffer& indices, std::size_t byteOffset) {
    if (!prepareDraw())
        return;
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices._name);
    glDrawElements(static_cast<GLenum>(type), static_cast<GLsizei>(count), static_cast<GLenum>(indexType),
                   reinterpret_cast<const void*>(byteOffset));
}

} // namespace metal
