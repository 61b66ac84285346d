#pragma once

#include <cstddef>
#include <cstdint>
#include <unordered_map>

namespace engine::backend {

/// How the pixels of an image, a texture or an attachment are stored.
enum class PixelFormat : std::int32_t {
    NONE = -1,
    AUTO = 0, ///< the source's own format
    BGRA8888,
    RGBA8888,
    RGB888,
    RGB565,
    A8,
    I8,
    AI88,
    RGBA4444,
    RGB5A1,
    PVRTC4,
    PVRTC4A,
    PVRTC2,
    PVRTC2A,
    ETC,
    S3TC_DXT1,
    S3TC_DXT3,
    S3TC_DXT5,
    ATC_RGB,
    ATC_EXPLICIT_ALPHA,
    ATC_INTERPOLATED_ALPHA,
    MTL_RGB565,
    MTL_BGR5A1,
    MTL_ABGR4,
    DEPTH_STENCIL, ///< packed depth and stencil of a render target
};

struct PixelFormatInfo {
    int bpp;
    bool compressed;
    bool alpha;
};

/// The formats that a texture can be made from.
const std::unordered_map<PixelFormat, PixelFormatInfo>& getPixelFormatInfoMap();

/// 0 for NONE and AUTO.
std::uint8_t bitsPerElement(PixelFormat format);

/// Bytes of one row of pixels without gaps; for S3TC formats, of one row of blocks.
std::size_t bytesPerRow(PixelFormat format, std::uint32_t width);

/// Bytes of a whole image without gaps.
std::size_t dataLength(PixelFormat format, std::uint32_t width, std::uint32_t height);

} // namespace engine::backend
