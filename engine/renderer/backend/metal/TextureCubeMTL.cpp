/*
 * Uploads one square face of a cube map at mip level 0, choosing the texture slice by the face's
 * number.
 */
#include "engine/renderer/backend/metal/TextureCubeMTL.h"

namespace engine::backend {

void TextureCubeMTL::updateFaceData(TextureCubeFace side, const void* data) {
    if (getMTLTexture())
        getMTLTexture()->replaceRegion({0, 0, _width, _width}, 0, static_cast<std::uint32_t>(side), data,
                                       std::size_t{_width} * _bitsPerElement / 8);
}

} // namespace engine::backend
