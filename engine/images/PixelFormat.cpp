/*
 * Tells how much memory pixels of a format take. dataLength builds on bytesPerRow, which builds on
 * bitsPerElement, and Picture::allocate sizes its levels with the result. The map is a separate
 * table with fewer formats, so a change to a format found in both has to be made twice.
 */
#include "engine/images/PixelFormat.h"

namespace engine::backend {

namespace {

/// S3TC formats store blocks of 4 x 4 pixels.
std::uint32_t blocks(std::uint32_t pixels) {
    // Rounds up, since a block is stored whole: 5 pixels take 2 blocks.
    return (pixels + 3) / 4;
}

bool isS3TC(PixelFormat format) {
    // Relies on the S3TC formats standing next to each other in the enum.
    return format >= PixelFormat::S3TC_DXT1 && format <= PixelFormat::S3TC_DXT5;
}

} // namespace

const std::unordered_map<PixelFormat, PixelFormatInfo>& getPixelFormatInfoMap() {
    // Built once, on the first call. The values are the bits per pixel, whether the format is
    // compressed and whether it has alpha.
    static const std::unordered_map<PixelFormat, PixelFormatInfo> infos = {
        {PixelFormat::BGRA8888, {32, false, true}}, {PixelFormat::RGBA8888, {32, false, true}},
        {PixelFormat::RGBA4444, {16, false, true}}, {PixelFormat::RGB5A1, {16, false, true}},
        {PixelFormat::RGB565, {16, false, false}},  {PixelFormat::RGB888, {24, false, false}},
        {PixelFormat::A8, {8, false, false}},       {PixelFormat::I8, {8, false, false}},
        {PixelFormat::AI88, {16, false, true}},     {PixelFormat::S3TC_DXT1, {4, true, false}},
        {PixelFormat::S3TC_DXT3, {8, true, false}}, {PixelFormat::S3TC_DXT5, {8, true, false}},
    };
    return infos;
}

std::uint8_t bitsPerElement(PixelFormat format) {
    switch (format) {
    case PixelFormat::BGRA8888:
    case PixelFormat::RGBA8888:
    case PixelFormat::DEPTH_STENCIL:
        return 32;
    case PixelFormat::RGB888:
        return 24;
    case PixelFormat::RGB565:
    case PixelFormat::AI88:
    case PixelFormat::RGBA4444:
    case PixelFormat::RGB5A1:
    case PixelFormat::MTL_RGB565:
    case PixelFormat::MTL_BGR5A1:
    case PixelFormat::MTL_ABGR4:
        return 16;
    case PixelFormat::A8:
    case PixelFormat::I8:
    case PixelFormat::S3TC_DXT3:
    case PixelFormat::S3TC_DXT5:
    case PixelFormat::ATC_EXPLICIT_ALPHA:
    case PixelFormat::ATC_INTERPOLATED_ALPHA:
        return 8;
    case PixelFormat::PVRTC4:
    case PixelFormat::PVRTC4A:
    case PixelFormat::ETC:
    case PixelFormat::S3TC_DXT1:
    case PixelFormat::ATC_RGB:
        return 4;
    case PixelFormat::PVRTC2:
    case PixelFormat::PVRTC2A:
        return 2;
    case PixelFormat::NONE:
    case PixelFormat::AUTO:
        // Without a real format the result is 0 bits, which makes dataLength 0 as well.
        break;
    }
    return 0;
}

std::size_t bytesPerRow(PixelFormat format, std::uint32_t width) {
    const std::size_t bits = bitsPerElement(format);
    // A block has 16 pixels, so 10 pixels of S3TC_DXT1 take 3 blocks of 4 * 16 / 8 = 8 bytes, 24
    // in all. Other rows are packed without padding: 10 pixels of RGB888 take 30 bytes.
    return isS3TC(format) ? blocks(width) * bits * 16 / 8 : width * bits / 8;
}

std::size_t dataLength(PixelFormat format, std::uint32_t width, std::uint32_t height) {
    // An S3TC row is a row of blocks, four pixels high: 10 x 6 pixels of S3TC_DXT1 take 24 * 2 =
    // 48 bytes.
    return bytesPerRow(format, width) * (isS3TC(format) ? blocks(height) : height);
}

} // namespace engine::backend
