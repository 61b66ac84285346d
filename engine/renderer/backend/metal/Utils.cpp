/*
 * Chooses the GPU's pixel formats, keeps the default depth and stencil texture, and runs mipmap
 * generation and pixel readback through command buffers. Readback copies the texture on the GPU
 * and leaves the rest to the command buffer's completed handler, which fetches the bytes, turns
 * BGRA into RGBA and calls back. The device instance must exist before depth formats, textures or
 * command buffers are asked for.
 */
#include "engine/renderer/backend/metal/Utils.h"

#include "engine/base/Assert.h"
#include "engine/renderer/backend/DeviceInfo.h"
#include "engine/renderer/backend/metal/DeviceMTL.h"
#include "platform/metal/CAMetalLayer.h"
#include "platform/metal/CommandBuffer.h"
#include "platform/metal/CommandQueue.h"
#include "platform/metal/Device.h"
#include "platform/metal/RenderCommandEncoder.h"
#include "platform/metal/Texture.h"

#include <algorithm>
#include <new>
#include <utility>

namespace engine::backend {

namespace {

DeviceMTL& device() {
    return *static_cast<DeviceMTL*>(Device::getInstance());
}

// Sizes the buffer of getTextureBytes. Only textures in the formats listed here can be read back,
// which excludes the block-compressed ones.
std::size_t getBitsPerElementMTL(metal::PixelFormat format) {
    switch (format) {
    case metal::PixelFormat::A8Unorm:
    case metal::PixelFormat::R8Unorm:
        return 8;
    case metal::PixelFormat::RGBA8Unorm:
    case metal::PixelFormat::BGRA8Unorm:
    case metal::PixelFormat::Depth32Float:
    case metal::PixelFormat::Depth24Unorm_Stencil8:
        return 32;
    case metal::PixelFormat::Depth32Float_Stencil8:
        return 64;
    default:
        ENGINE_ASSERT(false, "");
    }
}

} // namespace

metal::PixelFormat Utils::toMTLPixelFormat(PixelFormat textureFormat) {
    switch (textureFormat) {
    case PixelFormat::AUTO:
        return getDefaultColorAttachmentPixelFormat();
    case PixelFormat::BGRA8888:
        return metal::PixelFormat::BGRA8Unorm;
    // RGB888 shares the four-byte format, so its pixels need an alpha byte before the upload,
    // which TextureMTL::updateSubData adds.
    case PixelFormat::RGBA8888:
    case PixelFormat::RGB888:
        return metal::PixelFormat::RGBA8Unorm;
    case PixelFormat::A8:
        return metal::PixelFormat::A8Unorm;
    case PixelFormat::S3TC_DXT1:
        return metal::PixelFormat::BC1_RGBA;
    case PixelFormat::S3TC_DXT3:
        return metal::PixelFormat::BC2_RGBA;
    case PixelFormat::S3TC_DXT5:
        return metal::PixelFormat::BC3_RGBA;
    case PixelFormat::DEPTH_STENCIL:
        return getDefaultDepthStencilAttachmentPixelFormat();
    default:
        return metal::PixelFormat::Invalid;
    }
}

metal::PixelFormat Utils::getDefaultColorAttachmentPixelFormat() {
    return metal::PixelFormat::BGRA8Unorm;
}

metal::PixelFormat Utils::getDefaultDepthStencilAttachmentPixelFormat() {
    return device().getDeviceInfo()->checkForFeatureSupported(FeatureType::PACKED_DEPTH_STENCIL)
               ? metal::PixelFormat::Depth24Unorm_Stencil8
               : metal::PixelFormat::Depth32Float_Stencil8;
}

const std::shared_ptr<metal::Texture>& Utils::getDefaultDepthStencilTexture(std::uint32_t width,
                                                                            std::uint32_t height) {
    static std::shared_ptr<metal::Texture> texture;
    const auto& layer = DeviceMTL::getCAMetalLayer();
    width = std::max(width, layer->drawableWidth());
    height = std::max(height, layer->drawableHeight());
    // Grows but never shrinks, each side on its own: with 800 x 600 kept, a need for 1024 x 300
    // resizes to 1024 x 600. After a failed creation the pointer stays null, so the next call
    // tries again.
    if (!texture)
        texture = createDepthStencilAttachmentTexture(width, height);
    else if (texture->width() < width || texture->height() < height)
        texture->resize(std::max(texture->width(), width), std::max(texture->height(), height));
    else
        return texture;
    // Reached only with a new or resized texture; one that was large enough has returned above.
    if (texture)
        metal::RenderCommandEncoder({nullptr, {}, texture, 1.0f, 0});
    return texture;
}

std::shared_ptr<metal::Texture> Utils::createDepthStencilAttachmentTexture(std::uint32_t width,
                                                                           std::uint32_t height) {
    return device().getMTLDevice()->newTexture(
        {getDefaultDepthStencilAttachmentPixelFormat(), width, height});
}

void Utils::updateDefaultColorAttachmentTexture(std::shared_ptr<metal::Texture> texture) {
    static std::shared_ptr<metal::Texture> kept;
    kept = std::move(texture);
}

void Utils::generateMipmaps(std::shared_ptr<metal::Texture> texture) {
    const auto commandBuffer = device().getMTLCommandQueue().commandBuffer();
    commandBuffer->generateMipmaps(std::move(texture));
    commandBuffer->commit();
}

void Utils::swizzleImage(unsigned char* image, int width, int height, metal::PixelFormat format) {
    if (!image || format != metal::PixelFormat::BGRA8Unorm)
        return;
    // Widened before multiplying, so a large picture does not overflow int.
    const std::size_t length = static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4;
    // Swaps bytes 0 and 2 and leaves green and alpha: 10, 20, 30, 255 becomes 30, 20, 10, 255. A
    // second run would undo the first.
    for (std::size_t i = 0; i < length; i += 4)
        std::swap(image[i], image[i + 2]);
}

void Utils::getTextureBytes(const metal::Region& region, std::shared_ptr<metal::Texture> texture,
                            PixelCallback callback) {
    const auto commandBuffer = device().getMTLCommandQueue().commandBuffer();
    // The handler is registered before the commit that sets the work going; the overload leaves
    // that commit to its caller.
    getTextureBytes(*commandBuffer, region, std::move(texture), std::move(callback));
    commandBuffer->commit();
}

void Utils::getTextureBytes(metal::CommandBuffer& commandBuffer, const metal::Region& region,
                            std::shared_ptr<metal::Texture> texture, PixelCallback callback) {
    const metal::PixelFormat format = texture->pixelFormat();
    // For 100 x 50 pixels of 32 bits this is 400 bytes a row and 20000 in all.
    const std::size_t length = region.width * getBitsPerElementMTL(format) / 8 * region.height;
    // Later frames may draw into the texture before the handler runs.
    auto copy = device().getMTLDevice()->newTexture({format, texture->width(), texture->height()});
    if (copy)
        commandBuffer.copy(std::move(texture), copy);
    // Captures by value, since the arguments may be gone when the handler runs; the shared pointer
    // keeps the copy alive until then.
    commandBuffer.addCompletedHandler([=, callback = std::move(callback)] {
        const auto width = static_cast<int>(region.width);
        const auto height = static_cast<int>(region.height);
        const std::unique_ptr<unsigned char[]> image(copy ? new (std::nothrow) unsigned char[length]
                                                          : nullptr);
        if (image) {
            copy->getBytes(image.get(), region);
            swizzleImage(image.get(), width, height, format);
        }
        // Null tells the callback that the copy or the memory was missing. The pixels are freed
        // soon after it returns, so it must copy what it wants to keep.
        callback(image.get(), width, height);
    });
}

} // namespace engine::backend
