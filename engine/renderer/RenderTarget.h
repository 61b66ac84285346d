#pragma once

#include "engine/images/PixelFormat.h"
#include "engine/renderer/Types.h"

#include <cstdint>

namespace engine {

class Texture2D;

/// What the director's renderer draws into, with the tests that go with it: what clips in one target does not
/// clip in another. It does not hold its textures.
struct RenderTarget {
    /// A texture to draw into, of which the caller owns one reference; null when the GPU cannot make it.
    static Texture2D* newTexture(std::uint32_t width, std::uint32_t height, backend::PixelFormat format);

    /// These two belong in callback commands, since the renderer's state changes while it runs.
    static RenderTarget current();
    static void switchTo(const RenderTarget& target);

    RenderTargetFlag flags = attachment::NONE;
    Texture2D* color = nullptr;
    Texture2D* depth = nullptr;
    Texture2D* stencil = nullptr;
    bool depthTest = false;
    bool stencilTest = false;
    bool scissorTest = false;
    ScissorRect scissorRect{};
};

} // namespace engine
