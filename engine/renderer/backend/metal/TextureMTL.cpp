/*
 * Uploads pixels into a 2D texture, whole or in part. Whole updates are partial ones at offset 0,
 * compressed data first has its length checked, and every path ends in updateSubData, which hands
 * the rows to the GPU's texture.
 */
#include "engine/renderer/backend/metal/TextureMTL.h"

#include "engine/base/Log.h"

#include <cstring>
#include <vector>

namespace engine::backend {

void TextureMTL::updateData(const std::uint8_t* data, std::uint32_t width, std::uint32_t height,
                            std::uint32_t level) {
    updateSubData(0, 0, width, height, level, data);
}

void TextureMTL::updateCompressedData(const std::uint8_t* data, std::uint32_t width, std::uint32_t height,
                                      std::size_t dataLength, std::uint32_t level) {
    updateCompressedSubData(0, 0, width, height, dataLength, level, data);
}

void TextureMTL::updateCompressedSubData(std::uint32_t xOffset, std::uint32_t yOffset, std::uint32_t width,
                                         std::uint32_t height, std::size_t dataLength, std::uint32_t level,
                                         const std::uint8_t* data) {
    // Only a shortage is refused; longer data passes.
    if (dataLength < backend::dataLength(_textureFormat, width, height)) {
        log("engine: WARNING: %zu bytes are too few for a texture of %u x %u", dataLength, width, height);
        return;
    }
    updateSubData(xOffset, yOffset, width, height, level, data);
}

void TextureMTL::updateSubData(std::uint32_t xOffset, std::uint32_t yOffset, std::uint32_t width,
                               std::uint32_t height, std::uint32_t level, const std::uint8_t* data) {
    // Noted even when there is no texture to write to.
    if (level > 0)
        _hasMipmaps = true;
    if (!getMTLTexture())
        return;

    std::size_t rowLength = bytesPerRow(_textureFormat, width);
    std::vector<std::uint8_t> withAlpha;
    // toMTLPixelFormat stores RGB888 as RGBA8Unorm, so each pixel grows from 3 to 4 bytes. Filling
    // with 255 first makes the alpha opaque: a 2 x 1 image goes from 6 bytes to 8, with bytes 3
    // and 7 left at 255.
    if (_textureFormat == PixelFormat::RGB888) {
        rowLength = std::size_t{width} * 4;
        withAlpha.assign(rowLength * height, 255);
        for (std::size_t i = 0; i < std::size_t{width} * height; ++i)
            std::memcpy(&withAlpha[i * 4], data + i * 3, 3);
        data = withAlpha.data();
    }
    getMTLTexture()->replaceRegion({xOffset, yOffset, width, height}, level, 0, data, rowLength);
}

} // namespace engine::backend
