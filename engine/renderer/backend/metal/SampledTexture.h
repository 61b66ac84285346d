#pragma once

#include "engine/renderer/backend/Texture2DBackend.h"
#include "engine/renderer/backend/TextureCubemapBackend.h"
#include "platform/metal/SamplerState.h"
#include "platform/metal/Texture.h"

#include <memory>

namespace metal {
class Device;
}

namespace engine::backend {

/// All that 2D and cube textures have in common: everything but the upload of pixels.
template <class Base>
class SampledTexture : public Base {
public:
    /// The old pixels stay when the GPU keeps no textures of that format.
    void updateTextureDescriptor(const TextureDescriptor& descriptor) override;
    void updateSamplerDescriptor(const SamplerDescriptor& sampler) override;
    void generateMipmaps() override;
    void getBytes(int x, int y, int width, int height, bool flipped, PixelCallback callback) override;

    /// Null for formats in which the GPU keeps no textures, and when it has no memory left.
    const std::shared_ptr<metal::Texture>& getMTLTexture() const { return _mtlTexture; }
    const std::shared_ptr<metal::SamplerState>& getMTLSamplerState() const { return _mtlSamplerState; }

protected:
    SampledTexture(metal::Device& mtlDevice, const TextureDescriptor& descriptor);

private:
    metal::Device& _mtlDevice;
    metal::SamplerDescriptor _mtlSampler;
    std::shared_ptr<metal::Texture> _mtlTexture;
    std::shared_ptr<metal::SamplerState> _mtlSamplerState;
};

extern template class SampledTexture<Texture2DBackend>;
extern template class SampledTexture<TextureCubemapBackend>;

} // namespace engine::backend
