/*
 * Turns a recorded Draw into OpenGL calls. It sets culling, tests, textures and uniforms anew each
 * time, so a draw does not depend on what the one before had set. It draws into the framebuffer
 * that is bound, and its vertices go into the array buffer that Device leaves bound.
 */
#include "platform/metal/Draw.h"

#include "platform/metal/RenderPipelineState.h"
#include "platform/metal/SamplerState.h"
#include "platform/metal/Texture.h"

namespace metal {

namespace {

void setCullMode(CullMode mode) {
    if (mode == CullMode::None) {
        glDisable(GL_CULL_FACE);
        return;
    }
    glEnable(GL_CULL_FACE);
    // The enum's values are OpenGL's own constants, so a cast is enough here and below.
    glCullFace(static_cast<GLenum>(mode));
}

// The read mask applies to both the reference and the stored stencil before they are compared; the
// write mask limits which bits an operation can change.
void setStencilFace(GLenum side, const StencilFace& face, std::uint32_t reference) {
    glStencilFuncSeparate(side, static_cast<GLenum>(face.compareFunction), static_cast<GLint>(reference),
                          face.readMask);
    glStencilOpSeparate(side, static_cast<GLenum>(face.stencilFailure),
                        static_cast<GLenum>(face.depthFailure), static_cast<GLenum>(face.depthStencilPass));
    glStencilMaskSeparate(side, face.writeMask);
}

void setDepthStencilState(const DepthStencilState& state, std::uint32_t frontReference,
                          std::uint32_t backReference) {
    // Without the test, depth would not be written either.
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(static_cast<GLenum>(state.depthCompareFunction));
    glDepthMask(state.isDepthWriteEnabled);
    if (!state.frontFace && !state.backFace) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    setStencilFace(GL_FRONT, state.frontFace.value_or(StencilFace()), frontReference);
    // A missing face passes every pixel and keeps its stencil.
    setStencilFace(GL_BACK, state.backFace.value_or(StencilFace()), backReference);
}

template <class Value>
void upload(GLenum target, const std::vector<Value>& values) {
    // Replaces the whole store, so earlier draws can still read the old contents while the new
    // ones are filled in.
    glBufferData(target, static_cast<GLsizeiptr>(values.size() * sizeof(Value)), values.data(),
                 GL_STREAM_DRAW);
}

} // namespace

void Draw::carryOut() const {
    glViewport(viewport.x, viewport.y, static_cast<GLsizei>(viewport.width),
               static_cast<GLsizei>(viewport.height));
    glScissor(scissor.x, scissor.y, static_cast<GLsizei>(scissor.width),
              static_cast<GLsizei>(scissor.height));
    setCullMode(cullMode);
    glFrontFace(static_cast<GLenum>(frontFacingWinding));
    setDepthStencilState(depthStencil, frontReference, backReference);

    for (const auto& [unit, sampled] : textures) {
        glActiveTexture(GL_TEXTURE0 + unit);
        glBindTexture(sampled.texture->target(), sampled.texture->_name);
        // Samplers are bound by plain unit number, textures to the unit made active above.
        glBindSampler(unit, sampled.sampler->_name);
    }
    pipeline->use(uniforms[0], uniforms[1]);
    upload(GL_ARRAY_BUFFER, vertices);
    if (indices.empty()) {
        glDrawArrays(static_cast<GLenum>(type), 0, static_cast<GLsizei>(vertexCount));
        return;
    }
    upload(GL_ELEMENT_ARRAY_BUFFER, indices);
    // Counts indices, not vertices: a square of 4 vertices and 6 indices passes 6. The null
    // pointer means the start of the bound index buffer.
    glDrawElements(static_cast<GLenum>(type), static_cast<GLsizei>(indices.size()), GL_UNSIGNED_INT, nullptr);
}

} // namespace metal
