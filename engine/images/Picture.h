#pragma once

#include <cstdint>
#include <cstdlib>
#include <memory>
#include <vector>

namespace engine {

namespace backend {
enum class PixelFormat;
}

/// One level of detail of a picture. The bytes belong to the picture.
struct _MipmapInfo {
    unsigned char* address = nullptr;
    int length = 0;
};

/// What the decoders make of a file: packed pixels, rows from the top.
struct Picture {
    struct Free {
        void operator()(unsigned char* block) const { std::free(block); }
    };

    /// The largest side that any graphics device takes as a texture.
    static constexpr int MAX_SIDE = 16384;

    /// Takes the size and makes room for the pixels, also of further levels, each half as wide and high as
    /// the one before. False for a size that no texture could have.
    bool allocate(std::int64_t width, std::int64_t height, backend::PixelFormat format,
                  std::int64_t levels = 1);
    /// Multiplies the colours of RGBA pixels by their alpha.
    void premultiplyAlpha();

    int width = 0;
    int height = 0;
    backend::PixelFormat format{};
    bool premultipliedAlpha = false;
    std::int64_t length = 0;
    std::unique_ptr<unsigned char[], Free> pixels;
    /// The full size first.
    std::vector<_MipmapInfo> mipmaps;
};

} // namespace engine
