/*
 * Interface for two-dimensional textures, which adds uploads of whole mipmap levels and of
 * regions, plain or compressed, to what the base class keeps about format, size and sampling.
 */
#pragma once

#include "engine/renderer/backend/TextureBackend.h"

namespace engine::backend {

/// Data is given in rows without gaps, the top one first.
class Texture2DBackend : public TextureBackend {
public:
    std::uint32_t getWidth() const { return _width; }
    std::uint32_t getHeight() const { return _height; }

    virtual void updateData(const std::uint8_t* data, std::uint32_t width, std::uint32_t height,
                            std::uint32_t level) = 0;
    // Compressed formats store blocks of pixels, so the byte count is passed in instead of being
    // worked out from width and height.
    virtual void updateCompressedData(const std::uint8_t* data, std::uint32_t width, std::uint32_t height,
                                      std::size_t dataLength, std::uint32_t level) = 0;
    // The data covers just the region, so its rows are width pixels long, not as long as the
    // texture's.
    virtual void updateSubData(std::uint32_t xOffset, std::uint32_t yOffset, std::uint32_t width,
                               std::uint32_t height, std::uint32_t level, const std::uint8_t* data) = 0;
    virtual void updateCompressedSubData(std::uint32_t xOffset, std::uint32_t yOffset, std::uint32_t width,
                                         std::uint32_t height, std::size_t dataLength, std::uint32_t level,
                                         const std::uint8_t* data) = 0;

protected:
    using TextureBackend::TextureBackend;
};

} // namespace engine::backend
