/*
 * Creates the GPU texture and sampler for 2D and cube textures, makes mipmaps and reads pixels
 * back. The constructor goes through the same update method as later changes, and that one updates
 * the sampler too. The texture can be null, because the format is unsupported or the GPU refused
 * it, so the methods that use it check first. The backend's sampler settings may say DONT_CARE,
 * for which the last Metal settings are kept as a member.
 */
#include "engine/renderer/backend/metal/SampledTexture.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/renderer/backend/metal/Utils.h"
#include "platform/metal/Device.h"

#include <vector>

namespace engine::backend {

namespace {

// DONT_CARE gives back the current mode, so an update can change one axis and leave the other.
metal::SamplerAddressMode toMTLAddressMode(SamplerAddressMode mode, metal::SamplerAddressMode current) {
    switch (mode) {
    case SamplerAddressMode::REPEAT:
        return metal::SamplerAddressMode::Repeat;
    case SamplerAddressMode::MIRROR_REPEAT:
        return metal::SamplerAddressMode::MirrorRepeat;
    case SamplerAddressMode::CLAMP_TO_EDGE:
        return metal::SamplerAddressMode::ClampToEdge;
    case SamplerAddressMode::DONT_CARE:
        return current;
    }
    ENGINE_ASSERT(false, "");
}

metal::SamplerFilter toMTLFilter(SamplerFilter filter, metal::SamplerFilter current) {
    // Has to be tested before the comparison below, which would give DONT_CARE a filter by its
    // number. The comparison relies on the enumeration's order: what comes before LINEAR is
    // Nearest, the rest Linear.
    if (filter == SamplerFilter::DONT_CARE)
        return current;
    return filter < SamplerFilter::LINEAR ? metal::SamplerFilter::Nearest : metal::SamplerFilter::Linear;
}

// Formats for which generateMipmaps does its work; it ignores the others.
bool isColorRenderable(PixelFormat format) {
    switch (format) {
    case PixelFormat::RGBA8888:
    case PixelFormat::RGB888:
    case PixelFormat::RGB565:
    case PixelFormat::RGBA4444:
    case PixelFormat::RGB5A1:
    case PixelFormat::MTL_RGB565:
    case PixelFormat::MTL_BGR5A1:
    case PixelFormat::MTL_ABGR4:
        return true;
    default:
        return false;
    }
}

// Wraps the callback so that it gets the rows last to first: with a height of 3 they are copied in
// the order 2, 1, 0. Null pixels are passed on as null, with no row touched. The copy lives only
// during the call, so the callback must not keep the pointer.
PixelCallback withRowsReversed(PixelCallback callback, std::size_t bytesPerPixel) {
    return
        [callback = std::move(callback), bytesPerPixel](const unsigned char* pixels, int width, int height) {
            std::vector<unsigned char> reversed;
            const std::size_t rowLength = static_cast<std::size_t>(width) * bytesPerPixel;
            for (auto row = static_cast<std::size_t>(pixels ? height : 0); row-- > 0;)
                reversed.insert(reversed.end(), pixels + row * rowLength, pixels + (row + 1) * rowLength);
            callback(pixels ? reversed.data() : nullptr, width, height);
        };
}

} // namespace

template <class Base>
SampledTexture<Base>::SampledTexture(metal::Device& mtlDevice, const TextureDescriptor& descriptor)
    : Base(descriptor), _mtlDevice(mtlDevice) {
    // Virtual calls in a constructor do not reach derived classes; the qualified name makes plain
    // which version runs.
    SampledTexture::updateTextureDescriptor(descriptor);
}

template <class Base>
void SampledTexture<Base>::updateTextureDescriptor(const TextureDescriptor& descriptor) {
    TextureBackend::updateTextureDescriptor(descriptor);
    const metal::PixelFormat format = Utils::toMTLPixelFormat(descriptor.textureFormat);
    if (format != metal::PixelFormat::Invalid) {
        const bool isCube = descriptor.textureType == TextureType::TEXTURE_CUBE;
        // Cube faces are square, so the width counts for both: 256 x 128 asks for faces of 256 x
        // 256.
        const std::uint32_t height = isCube ? descriptor.width : descriptor.height;
        // Replaces the old texture even when the new one fails, which leaves null.
        _mtlTexture = _mtlDevice.newTexture({format, descriptor.width, height, isCube});
        if (!_mtlTexture)
            log("engine: WARNING: the GPU can not make a texture of %u x %u", descriptor.width, height);
    }
    // Done for unsupported formats as well, so the sampler state does not depend on the texture.
    updateSamplerDescriptor(descriptor.samplerDescriptor);
    // The GPU keeps these pixels with an alpha channel.
    if (descriptor.textureFormat == PixelFormat::RGB888)
        this->_bitsPerElement = 32;
}

template <class Base>
void SampledTexture<Base>::updateSamplerDescriptor(const SamplerDescriptor& sampler) {
    // The old settings are read while the new value is being built and overwritten only
    // afterwards, which is what lets DONT_CARE keep them.
    _mtlSampler = {
        toMTLAddressMode(sampler.sAddressMode, _mtlSampler.sAddressMode),
        toMTLAddressMode(sampler.tAddressMode, _mtlSampler.tAddressMode),
        toMTLFilter(sampler.minFilter, _mtlSampler.minFilter),
        toMTLFilter(sampler.magFilter, _mtlSampler.magFilter),
    };
    _mtlSamplerState = _mtlDevice.newSamplerState(_mtlSampler);
}

template <class Base>
void SampledTexture<Base>::generateMipmaps() {
    // Render targets and formats outside the list are left alone, and so is a texture that already
    // has mipmaps.
    if (this->_textureUsage == TextureUsage::RENDER_TARGET || !isColorRenderable(this->_textureFormat) ||
        this->_hasMipmaps)
        return;
    this->_hasMipmaps = true;
    if (_mtlTexture)
        Utils::generateMipmaps(_mtlTexture);
}

template <class Base>
void SampledTexture<Base>::getBytes(int x, int y, int width, int height, bool flipped,
                                    PixelCallback callback) {
    // The callback is called even without a texture, with null pixels, so a caller waiting for it
    // gets an answer.
    if (!_mtlTexture) {
        callback(nullptr, width, height);
        return;
    }
    // Adds in 64 bits, so a large offset and length can not overflow into a small sum. With a
    // limit of 256, offset 200 and length 56 fit and length 57 does not. Negative values are
    // refused before the casts below would turn them into huge ones.
    const auto fits = [](int offset, int length, std::uint32_t limit) {
        return offset >= 0 && length >= 0 && std::int64_t{offset} + length <= limit;
    };
    ENGINE_ASSERT(fits(x, width, _mtlTexture->width()) && fits(y, height, _mtlTexture->height()),
                  "width <= _width && height <= _height");
    const metal::Region region{static_cast<std::uint32_t>(x), static_cast<std::uint32_t>(y),
                               static_cast<std::uint32_t>(width), static_cast<std::uint32_t>(height)};
    // Rows are reversed when flipped is false. The division gives bytes per pixel: RGB888 counts
    // as 32 bits here, hence 4 bytes, to match what the GPU keeps.
    if (!flipped)
        callback = withRowsReversed(std::move(callback), this->_bitsPerElement / 8);
    Utils::getTextureBytes(region, _mtlTexture, std::move(callback));
}

// The member definitions are in this source file, so each base needs an instantiation here and its
// extern counterpart in the header.
template class SampledTexture<Texture2DBackend>;
template class SampledTexture<TextureCubemapBackend>;

} // namespace engine::backend
