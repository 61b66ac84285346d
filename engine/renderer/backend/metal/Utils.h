#pragma once

#include "engine/images/PixelFormat.h"
#include "engine/renderer/backend/Types.h"
#include "platform/metal/Types.h"

#include <memory>

namespace metal {
class CommandBuffer;
class Texture;
struct Region;
} // namespace metal

namespace engine::backend {

/// What the classes on the GPU's interface share about its textures.
class Utils {
public:
    /// Invalid for formats in which the GPU keeps no textures.
    static metal::PixelFormat toMTLPixelFormat(PixelFormat textureFormat);
    static metal::PixelFormat getDefaultColorAttachmentPixelFormat();
    static metal::PixelFormat getDefaultDepthStencilAttachmentPixelFormat();

    /// The texture that depth and stencil tests use where none is given: always the same one, at least as
    /// large as the window's picture and as the size given. Null when the GPU has no memory for it.
    static const std::shared_ptr<metal::Texture>& getDefaultDepthStencilTexture(std::uint32_t width,
                                                                                std::uint32_t height);

    /// Null when the GPU has no memory for it.
    static std::shared_ptr<metal::Texture> createDepthStencilAttachmentTexture(std::uint32_t width,
                                                                               std::uint32_t height);
    /// Keeps the texture. Passes do not look at it: where they name none, they draw into the window's
    /// picture.
    static void updateDefaultColorAttachmentTexture(std::shared_ptr<metal::Texture> texture);

    static void generateMipmaps(std::shared_ptr<metal::Texture> texture);

    /// Turns BGRA pixels into RGBA; leaves other formats alone.
    static void swizzleImage(unsigned char* image, int width, int height, metal::PixelFormat format);

    /// Reads a region after all that was drawn before, and after the rest of a frame that is being drawn.
    static void getTextureBytes(const metal::Region& region, std::shared_ptr<metal::Texture> texture,
                                PixelCallback callback);

    /// The same as a part of the work in the command buffer.
    static void getTextureBytes(metal::CommandBuffer& commandBuffer, const metal::Region& region,
                                std::shared_ptr<metal::Texture> texture, PixelCallback callback);
};

} // namespace engine::backend
