#pragma once

#include "platform/metal/Types.h"

#include <cstddef>

namespace metal {

struct TextureDescriptor {
    PixelFormat pixelFormat = PixelFormat::RGBA8Unorm;
    unsigned int width = 0;
    unsigned int height = 0;
    bool isCube = false;
};

struct Region {
    unsigned int x = 0;
    unsigned int y = 0;
    unsigned int width = 0;
    unsigned int height = 0;
};

/// A picture in the GPU's memory. Row 0 is its top row, whether it was uploaded or drawn.
class Texture {
public:
    explicit Texture(const TextureDescriptor& descriptor);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    PixelFormat pixelFormat() const { return _descriptor.pixelFormat; }
    unsigned int width() const { return _descriptor.width; }
    unsigned int height() const { return _descriptor.height; }

    /// Of compressed formats, bytesPerRow counts a row of blocks. slice is the face of a cube.
    void replaceRegion(const Region& region, unsigned int level, unsigned int slice, const void* bytes,
                       std::size_t bytesPerRow);

    /// Copies a region of level 0, slice 0, in rows without gaps. Completion handlers may call it too.
    void getBytes(void* bytes, const Region& region) const;

    /// Fills the levels above 0 from level 0.
    void generateMipmaps();

    /// Copies level 0, slice 0 of a texture of the same format and size.
    void copyFrom(const Texture& source);

    /// Gives the texture new storage of that size; what it held is lost.
    void resize(unsigned int width, unsigned int height);

private:
    friend class CAMetalLayer;
    friend class RenderCommandEncoder;
    friend struct Draw;
    friend struct RenderPassDescriptor;

    /// Makes a texture the source of copies in the current context while it lives.
    class Reading {
    public:
        explicit Reading(const Texture& texture);
        ~Reading();
        Reading(const Reading&) = delete;
        Reading& operator=(const Reading&) = delete;

    private:
        unsigned int _framebuffer = 0;
    };

    GLenum target() const { return _descriptor.isCube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D; }
    GLenum faceTarget(unsigned int slice) const;
    /// Where the texture is attached to a framebuffer.
    GLenum attachment() const;
    void defineLevel(unsigned int level);
    /// Due before the pixels change.
    void beginChange();

    TextureDescriptor _descriptor;
    unsigned int _name = 0;
    unsigned int _levels = 0;   ///< those that have storage
    std::uint64_t _version = 0; ///< changes with the pixels
};

} // namespace metal
