/*
 * Unpacks ETC1 textures into RGB888 pixels on the CPU. decodeEtc1 takes the size from the
 * big-endian header, makes sure that all blocks are there, then goes through them row by row; a
 * Block reads 8 bytes and writes the pixels they stand for.
 */
#include "engine/images/Decoders.h"
#include "engine/images/Picture.h"
#include "engine/images/PixelFormat.h"

#include <algorithm>

namespace engine {

namespace {

constexpr std::size_t HEADER_SIZE = 16;
constexpr std::size_t BLOCK_SIZE = 8;

constexpr int MODIFIERS[8][2] = {{2, 8},   {5, 17},  {9, 29},   {13, 42},
                                 {18, 60}, {24, 80}, {33, 106}, {47, 183}};

int bigEndian16(const unsigned char* bytes) {
    return bytes[0] << 8 | bytes[1];
}

/// 4 x 4 pixels in two halves, each of one base colour that every pixel makes lighter or darker.
class Block {
public:
    explicit Block(const unsigned char* bytes) {
        const bool differential = bytes[3] & 2;
        for (int channel = 0; channel < 3; ++channel) {
            const int byte = bytes[channel];
            if (differential) {
                const int first = byte >> 3;
                // The low three bits are a signed number from -4 to 3: 6 means 6 - 8 = -2.
                const int difference = (byte & 7) - (byte & 4 ? 8 : 0);
                const int second = std::clamp(first + difference, 0, 31);
                // Repeating the top three bits widens five bits to eight, so that 31 becomes 255
                // and 0 stays 0.
                _base[0][channel] = first << 3 | first >> 2;
                _base[1][channel] = second << 3 | second >> 2;
            } else {
                // Each half has four bits of its own, spread over 0 to 255: 0xA3 gives 170 and 51.
                _base[0][channel] = (byte >> 4) * 17;
                _base[1][channel] = (byte & 15) * 17;
            }
        }
        _modifiers[0] = MODIFIERS[bytes[3] >> 5];
        _modifiers[1] = MODIFIERS[bytes[3] >> 2 & 7];
        _halvesAreRows = bytes[3] & 1;
        _signs = bigEndian16(bytes + 4);
        _sizes = bigEndian16(bytes + 6);
    }

    void writePixel(int x, int y, unsigned char* rgb) const {
        const int half = (_halvesAreRows ? y : x) / 2;
        // Pixels are numbered down the columns: x = 2, y = 1 has bit 9 in both _signs and _sizes.
        const int bit = x * 4 + y;
        const int amount = _modifiers[half][_sizes >> bit & 1];
        for (int channel = 0; channel < 3; ++channel) {
            const int value = _base[half][channel] + (_signs >> bit & 1 ? -amount : amount);
            rgb[channel] = static_cast<unsigned char>(std::clamp(value, 0, 255));
        }
    }

private:
    int _base[2][3];
    const int* _modifiers[2];
    bool _halvesAreRows;
    int _signs;
    int _sizes;
};

} // namespace

bool decodeEtc1(FileBytes file, Picture& picture) {
    if (file.size() < HEADER_SIZE)
        return false;
    const int width = bigEndian16(&file[12]);
    const int height = bigEndian16(&file[14]);
    // Sides are rounded up to whole blocks: 10 x 5 pixels take 3 x 2 = 6.
    const std::size_t blocks = static_cast<std::size_t>((width + 3) / 4) * ((height + 3) / 4);
    // A header that claims more blocks than the file holds is turned down before memory is taken
    // for the pixels.
    if ((file.size() - HEADER_SIZE) / BLOCK_SIZE < blocks ||
        !picture.allocate(width, height, backend::PixelFormat::RGB888))
        return false;

    const unsigned char* bytes = file.data() + HEADER_SIZE;
    for (int top = 0; top < picture.height; top += 4) {
        for (int left = 0; left < picture.width; left += 4, bytes += BLOCK_SIZE) {
            const Block block(bytes);
            // Blocks at the right and bottom edges may reach beyond the picture; their surplus
            // pixels are left out.
            for (int y = 0; y < std::min(4, picture.height - top); ++y)
                for (int x = 0; x < std::min(4, picture.width - left); ++x)
                    block.writePixel(x, y, &picture.pixels[3 * ((top + y) * picture.width + left + x)]);
        }
    }
    return true;
}

} // namespace engine
