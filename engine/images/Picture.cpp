/*
 * Gives a picture its memory and applies alpha to its colours. allocate puts all levels one after
 * another into a single block owned by pixels, and the entries of mipmaps point into it.
 */
#include "engine/images/Picture.h"

#include "engine/images/PixelFormat.h"

#include <algorithm>
#include <bit>

namespace engine {

bool Picture::allocate(std::int64_t newWidth, std::int64_t newHeight, backend::PixelFormat newFormat,
                       std::int64_t levels) {
    // bit_width counts the levels down to a side of 1: a longer side of 256 allows 9.
    if (newWidth < 1 || newHeight < 1 || newWidth > MAX_SIDE || newHeight > MAX_SIDE || levels < 1 ||
        levels > std::bit_width(static_cast<unsigned>(std::max(newWidth, newHeight))))
        return false;
    width = static_cast<int>(newWidth);
    height = static_cast<int>(newHeight);
    format = newFormat;
    length = 0;
    mipmaps.assign(static_cast<std::size_t>(levels), {});
    for (std::size_t level = 0; level < mipmaps.size(); ++level) {
        // No side shrinks below 1, so 8 x 2 is followed by 4 x 1, 2 x 1 and 1 x 1.
        mipmaps[level].length = static_cast<int>(
            backend::dataLength(format, std::max(width >> level, 1), std::max(height >> level, 1)));
        length += mipmaps[level].length;
    }

    pixels.reset(static_cast<unsigned char*>(std::malloc(static_cast<std::size_t>(length))));
    unsigned char* next = pixels.get();
    if (!next)
        return false;
    for (_MipmapInfo& level : mipmaps) {
        level.address = next;
        next += level.length;
    }
    return true;
}

void Picture::premultiplyAlpha() {
    for (unsigned char *pixel = pixels.get(), *end = pixel + length; pixel < end; pixel += 4) {
        const unsigned alpha = pixel[3];
        // Adding 127 rounds to the nearest value: 101 at alpha 128 gives 13055 / 255 = 51, not 50.
        for (int channel = 0; channel < 3; ++channel)
            pixel[channel] = static_cast<unsigned char>((pixel[channel] * alpha + 127) / 255);
    }
    premultipliedAlpha = true;
}

} // namespace engine
