#pragma once

#include <cstddef>

namespace engine {

/// Bytes of a texture compressed as PVRTC with 2 or 4 bits per pixel. Its sides are powers of two.
std::size_t pvrtcLength(int width, int height, int bitsPerPixel);

/// Unpacks it into width x height RGBA pixels.
void decodePvrtc(const unsigned char* blocks, int width, int height, int bitsPerPixel, unsigned char* rgba);

} // namespace engine
