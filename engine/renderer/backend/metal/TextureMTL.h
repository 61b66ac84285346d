/*
 * Gives 2D textures their uploads on top of the shared base for sampled textures. The whole-image
 * methods and the compressed ones all lead to updateSubData, so conversion and the case of a
 * missing texture are dealt with once.
 */
#pragma once

#include "engine/renderer/backend/metal/SampledTexture.h"

namespace engine::backend {

class TextureMTL : public SampledTexture<Texture2DBackend> {
public:
    TextureMTL(metal::Device& mtlDevice, const TextureDescriptor& descriptor)
        : SampledTexture(mtlDevice, descriptor) {}

    void updateData(const std::uint8_t* data, std::uint32_t width, std::uint32_t height,
                    std::uint32_t level) override;
    /// Data that is too short is refused, here and below.
    void updateCompressedData(const std::uint8_t* data, std::uint32_t width, std::uint32_t height,
                              std::size_t dataLength, std::uint32_t level) override;
    // RGB888 data comes in as 3 bytes a pixel without padding between rows; a level above 0 marks
    // the texture as having mipmaps.
    void updateSubData(std::uint32_t xOffset, std::uint32_t yOffset, std::uint32_t width,
                       std::uint32_t height, std::uint32_t level, const std::uint8_t* data) override;
    void updateCompressedSubData(std::uint32_t xOffset, std::uint32_t yOffset, std::uint32_t width,
                                 std::uint32_t height, std::size_t dataLength, std::uint32_t level,
                                 const std::uint8_t* data) override;
};

} // namespace engine::backend
