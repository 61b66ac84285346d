#include "platform/metal/CAMetalLayer.h"

#include "platform/metal/Device.h"
#include "platform/metal/Texture.h"

#include <GLFW/glfw3.h>

namespace metal {

void CAMetalLayer::setDrawableSize(unsigned int width, unsigned int height) {
    if (width == 0 || height == 0)
        return;
    _width = width;
    _height = height;
}

std::shared_ptr<Texture> CAMetalLayer::nextDrawable() {
    std::shared_ptr<Texture>& drawable = _drawables[_next];
    _next = (_next + 1) % _drawables.size();
    if (!drawable || drawable->width() != _width || drawable->height() != _height)
        drawable = Device::systemDefault()->newTexture({PixelFormat::BGRA8Unorm, _width, _height});
    Device* device = Device::systemDefault();
    device->_frame->carryOut();
    *device->_frame = Frame(drawable, device->_exposures);
    return drawable;
}

void CAMetalLayer::show(const std::shared_ptr<Texture>& picture) {
    Frame& frame = *Device::systemDefault()->_frame;
    _shown = frame.isFor(picture) ? std::exchange(frame, {}) : Frame();
    if (!_window)
        return;
    // Textures are shared between contexts, but each context has to wait for what the other did to them.
    const auto switchTo = [](GLFWwindow* context) {
        const GLsync done = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
        glFlush();
        glfwMakeContextCurrent(context);
        glWaitSync(done, 0, GL_TIMEOUT_IGNORED);
        glDeleteSync(done);
    };
    switchTo(_window);
    {
        const Texture::Reading reading(*picture);
        // The window's first row is its lowest. With a filter, a software renderer would draw and not copy.
        glBlitFramebuffer(0, 0, static_cast<GLint>(picture->width()), static_cast<GLint>(picture->height()),
                          0, static_cast<GLint>(_height), static_cast<GLint>(_width), 0, GL_COLOR_BUFFER_BIT,
                          GL_NEAREST);
    }
    glfwSwapBuffers(_window);
    switchTo(Device::systemDefault()->_context);
}

} // namespace metal
