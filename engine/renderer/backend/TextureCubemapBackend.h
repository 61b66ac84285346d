#pragma once

#include "engine/renderer/backend/TextureBackend.h"

namespace engine::backend {

enum class TextureCubeFace : std::uint32_t {
    POSITIVE_X,
    NEGATIVE_X,
    POSITIVE_Y,
    NEGATIVE_Y,
    POSITIVE_Z,
    NEGATIVE_Z,
};

class TextureCubemapBackend : public TextureBackend {
public:
    /// data fills the face. RGB888 faces are given with four bytes for each pixel.
    virtual void updateFaceData(TextureCubeFace side, const void* data) = 0;

protected:
    using TextureBackend::TextureBackend;
};

} // namespace engine::backend
