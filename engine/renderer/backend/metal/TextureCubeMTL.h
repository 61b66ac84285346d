/*
 * Adds the upload of single faces to the shared base for sampled textures, to which the
 * constructor passes everything else.
 */
#pragma once

#include "engine/renderer/backend/metal/SampledTexture.h"

namespace engine::backend {

/// Reads back its first face.
class TextureCubeMTL : public SampledTexture<TextureCubemapBackend> {
public:
    TextureCubeMTL(metal::Device& mtlDevice, const TextureDescriptor& descriptor)
        : SampledTexture(mtlDevice, descriptor) {}

    void updateFaceData(TextureCubeFace side, const void* data) override;
};

} // namespace engine::backend
