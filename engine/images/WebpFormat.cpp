/*
 * Decodes a still WebP image directly into the picture's memory, as premultiplied RGBA if it has
 * alpha and as RGB if not. The features are read first, because the picture must have its size and
 * format before the decoder can be pointed at it.
 */
#include "engine/images/Decoders.h"
#include "engine/images/Picture.h"
#include "engine/images/PixelFormat.h"

#include <webp/decode.h>

namespace engine {

using backend::PixelFormat;

bool decodeWebp(FileBytes file, Picture& picture) {
    WebPDecoderConfig config;
    if (!WebPInitDecoderConfig(&config) ||
        WebPGetFeatures(file.data(), file.size(), &config.input) != VP8_STATUS_OK ||
        config.input.has_animation)
        return false;
    const bool alpha = config.input.has_alpha;
    if (!picture.allocate(config.input.width, config.input.height,
                          alpha ? PixelFormat::RGBA8888 : PixelFormat::RGB888))
        return false;
    picture.premultipliedAlpha = alpha;

    config.output.colorspace = alpha ? MODE_rgbA : MODE_RGB;
    // The decoder writes to the picture's memory and allocates no output of its own, so there is
    // none to free afterwards.
    config.output.is_external_memory = 1;
    config.output.u.RGBA.rgba = picture.pixels.get();
    config.output.u.RGBA.stride = picture.width * (alpha ? 4 : 3);
    config.output.u.RGBA.size = static_cast<std::size_t>(picture.length);
    return WebPDecode(file.data(), file.size(), &config) == VP8_STATUS_OK;
}

} // namespace engine
