#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/backend/TextureDescriptor.h"
#include "engine/renderer/backend/Types.h"

namespace engine::backend {

/// A picture in the GPU's memory, with the way in which shaders sample it.
class TextureBackend : public Ref {
public:
    virtual void updateSamplerDescriptor(const SamplerDescriptor& sampler) = 0;

    /// Reads a region and calls back later, on another thread. Rows come from the top down when flipped is
    /// true, from the bottom up when it is false.
    virtual void getBytes(int x, int y, int width, int height, bool flipped, PixelCallback callback) = 0;

    virtual void generateMipmaps() = 0;

    /// Gives the texture new storage.
    virtual void updateTextureDescriptor(const TextureDescriptor& descriptor);

    PixelFormat getTextureFormat() const { return _textureFormat; }
    TextureType getTextureType() const { return _textureType; }
    bool hasMipmaps() const { return _hasMipmaps; }

protected:
    explicit TextureBackend(const TextureDescriptor& descriptor);

    std::uint8_t _bitsPerElement = 0;
    bool _hasMipmaps = false;
    std::uint32_t _width = 0;
    std::uint32_t _height = 0;
    TextureType _textureType = TextureType::TEXTURE_2D;
    PixelFormat _textureFormat = PixelFormat::RGBA8888;
    TextureUsage _textureUsage = TextureUsage::READ;
};

} // namespace engine::backend
