#pragma once

#include "platform/metal/Frame.h"

#include <array>
#include <atomic>
#include <memory>

struct GLFWwindow;

namespace metal {

class Texture;

/// The picture in a window: hands out the textures that frames are drawn into, and shows them.
class CAMetalLayer {
public:
    /// The window is one made by Device::newWindow. Without one, frames can be drawn and copied, but are not
    /// shown.
    explicit CAMetalLayer(GLFWwindow* window = nullptr) : _window(window) {}

    /// To be called just before the window is destroyed; the layer itself may live on.
    void close() { _window = nullptr; }

    /// The size of the window's picture in pixels. A minimised window has none: the last one holds then.
    void setDrawableSize(unsigned int width, unsigned int height);
    unsigned int drawableWidth() const { return _width; }
    unsigned int drawableHeight() const { return _height; }

    /// Whether frames are only shown and never read. Any thread may ask and set it.
    bool framebufferOnly() const { return _framebufferOnly; }
    void setFramebufferOnly(bool framebufferOnly) { _framebufferOnly = framebufferOnly; }

    /// The picture for the next frame, to be drawn and then handed to CommandBuffer::presentDrawable. To be
    /// read it has to be copied. Null when the GPU has no memory left.
    std::shared_ptr<Texture> nextDrawable();

private:
    friend class CommandBuffer;

    void show(const std::shared_ptr<Texture>& picture);

    GLFWwindow* _window;
    unsigned int _width = 960;
    unsigned int _height = 640;
    std::atomic<bool> _framebufferOnly = true;
    std::array<std::shared_ptr<Texture>, 3> _drawables;
    std::size_t _next = 0;
    Frame _shown; ///< the last one that changed the window
};

} // namespace metal
