/*
 * Applies a pass's clears to the draw framebuffer that is already bound, then leaves both textures
 * attached for the draws. Before clearing, begin() lifts the scissor and the write masks; colour
 * and depth-stencil are cleared separately when their sizes differ.
 */
#include "platform/metal/RenderPassDescriptor.h"

#include "platform/metal/Texture.h"

namespace metal {

void RenderPassDescriptor::attach(const Texture* color, const Texture* depthStencil) {
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color ? color->_name : 0,
                           0);
    // In OpenGL 3.3 a draw buffer that names an empty attachment makes the framebuffer incomplete.
    glDrawBuffer(color ? GL_COLOR_ATTACHMENT0 : GL_NONE);
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D,
                           depthStencil ? depthStencil->_name : 0, 0);
}

void RenderPassDescriptor::begin() const {
    // Clearing obeys the scissor and the masks.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glStencilMask(0xFFFFFFFF);

    const Texture* color = colorTexture.get();
    const Texture* depthStencil = depthStencilTexture.get();
    // Together is faster, but clears them only where they overlap.
    const bool together = color && depthStencil && color->width() == depthStencil->width() &&
                          color->height() == depthStencil->height();
    if (clearColor) {
        // An 800x600 colour and a 1024x1024 depth texture overlap only in 800x600, so each is then
        // cleared alone.
        attach(color, together ? depthStencil : nullptr);
        glClearBufferfv(GL_COLOR, 0, clearColor->data());
    }
    if (clearDepth || clearStencil)
        attach(together ? color : nullptr, depthStencil);
    if (clearDepth)
        glClearBufferfv(GL_DEPTH, 0, &*clearDepth);
    if (clearStencil) {
        const auto value = static_cast<GLint>(*clearStencil);
        glClearBufferiv(GL_STENCIL, 0, &value);
    }
    // The clears may have left one texture detached.
    attach(color, depthStencil);
    glEnable(GL_SCISSOR_TEST);
}

} // namespace metal
