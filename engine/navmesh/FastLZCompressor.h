#pragma once

#include <recastnavigation/DetourTileCacheBuilder.h>

namespace engine {

/// Packs tiles in the FastLZ format: inputs from 65,536 bytes in its level 2, others in level 1.
///
/// A control byte below 32 is followed by that many literal bytes and one more. Any other begins a match:
/// its top three bits are the length less 2 (when they are 7, the next byte is added), its low five bits and
/// the byte after the length are the distance less 1. The top three bits of the very first byte are the level
/// less 1.
///
/// In level 2, a byte of length that is 255 is followed by another to add, and a distance whose 13 bits are
/// all set by two bytes to add, the higher first.
class FastLZCompressor : public dtTileCacheCompressor {
public:
    /// An estimate: a few dozen bytes that do not repeat can need more.
    int maxCompressedSize(int bufferSize) override;
    /// Both fail, with a size of 0, when the output does not fit.
    dtStatus compress(const unsigned char* buffer, int bufferSize, unsigned char* compressed,
                      int maxCompressedSize, int* compressedSize) override;
    dtStatus decompress(const unsigned char* compressed, int compressedSize, unsigned char* buffer,
                        int maxBufferSize, int* bufferSize) override;
};

} // namespace engine
