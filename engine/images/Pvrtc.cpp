/*
 * Unpacks PVRTC blocks of 2 or 4 bits per pixel into RGBA. A Texture first reads all the blocks
 * into two colours per block and one weight per pixel. writePixel then blends each of the two
 * colours between the four nearest blocks and mixes the results by the pixel's weight. A pixel
 * thus depends on neighbouring blocks, which wrap around at the edges, so no pixel can be written
 * before all the blocks are read.
 */
#include "engine/images/Pvrtc.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <vector>

namespace engine {

namespace {

constexpr int BLOCK_HEIGHT = 4;
// The bytes are the same for both sizes, as 8 x 4 pixels of 2 bits and 4 x 4 pixels of 4 bits both
// make 64 bits.
constexpr int BLOCK_SIZE = 8;

int blockWidth(int bitsPerPixel) {
    return bitsPerPixel == 2 ? 8 : 4;
}

/// 5 bits of red, green and blue, 4 of alpha.
struct Colour {
    int channels[4];
};

// Repeats the highest bits in the new low ones, so that the largest value becomes 31 and 0 stays
// 0: 10 of 4 bits gives 20 | 1 = 21. Works for 3 to 5 bits.
int widen(int value, int bits) {
    return value << (5 - bits) | value >> (2 * bits - 5);
}

/// The low half of the colour word has one bit of blue less, which the mode of the block takes.
Colour unpackColour(unsigned half, int blueBits) {
    // The highest bit marks an opaque colour, with the other bits all spent on red, green and
    // blue.
    if (half & 0x8000)
        return {{static_cast<int>(half >> 10 & 31), static_cast<int>(half >> 5 & 31),
                 widen((half & 31) >> (5 - blueBits), blueBits), 15}};
    // Three bits go to alpha and the colours get fewer. Doubled, alpha reaches 14 at most, so full
    // opacity needs the other form.
    return {{widen(half >> 8 & 15, 4), widen(half >> 4 & 15, 4),
             widen((half & 15) >> (5 - blueBits), blueBits - 1), static_cast<int>(half >> 12 & 7) << 1}};
}

/// The whole picture lies between two small ones, A and B, whose pixels are the blocks' colours. Each pixel
/// says how many eighths of B it takes.
class Texture {
public:
    // A side has at least two blocks, even if the picture is smaller; a 4 x 4 picture at 4 bits is
    // stored as 8 x 8 pixels, of which its top left part is used.
    Texture(const unsigned char* blocks, int width, int height, int bitsPerPixel)
        : _blockWidth(blockWidth(bitsPerPixel)),
          _columns(std::max(width / _blockWidth, 2)),
          _rows(std::max(height / BLOCK_HEIGHT, 2)),
          _colours(static_cast<std::size_t>(_columns) * _rows),
          _weights(_colours.size() * _blockWidth * BLOCK_HEIGHT) {
        for (int row = 0; row < _rows; ++row)
            for (int column = 0; column < _columns; ++column)
                readBlock(blocks + BLOCK_SIZE * blockIndex(column, row), column, row);
    }

    // Adding the full size keeps the distances positive for the division. In a texture 16 pixels
    // wide at 4 bits, x = 0 gives 14, so column 3 and 2 to the right: halfway between the last
    // block and, since coloursAt wraps column 4 to 0, the first.
    void writePixel(int x, int y, unsigned char* rgba) const {
        // Colours belong to the middle of their block; between the middles they blend.
        const int fromMiddleX = x + width() - _blockWidth / 2;
        const int fromMiddleY = y + height() - BLOCK_HEIGHT / 2;
        const int column = fromMiddleX / _blockWidth;
        const int row = fromMiddleY / BLOCK_HEIGHT;
        const int right = fromMiddleX % _blockWidth;
        const int below = fromMiddleY % BLOCK_HEIGHT;
        const Pair* corners[] = {&coloursAt(column, row), &coloursAt(column + 1, row),
                                 &coloursAt(column, row + 1), &coloursAt(column + 1, row + 1)};
        // The shares sum up to 16 or 32, the pixels of a block, which toByte divides out. At 4
        // bits, 2 to the right and 1 below give 6, 6, 2 and 2.
        const int shares[] = {(_blockWidth - right) * (BLOCK_HEIGHT - below), right * (BLOCK_HEIGHT - below),
                              (_blockWidth - right) * below, right * below};

        const int weight = weightAt(x, y);
        const int eighths = weight & ~TRANSPARENT;
        for (int channel = 0; channel < 4; ++channel) {
            int a = 0;
            int b = 0;
            for (int corner = 0; corner < 4; ++corner) {
                a += corners[corner]->a.channels[channel] * shares[corner];
                b += corners[corner]->b.channels[channel] * shares[corner];
            }
            const int bits = channel == 3 ? 4 : 5;
            rgba[channel] =
                static_cast<unsigned char>((toByte(a, bits) * (8 - eighths) + toByte(b, bits) * eighths) / 8);
        }
        if (weight & TRANSPARENT)
            rgba[3] = 0;
    }

private:
    struct Pair {
        Colour a;
        Colour b;
    };

    static constexpr int WEIGHTS[] = {0, 3, 5, 8};
    static constexpr int WEIGHTS_WITH_HOLES[] = {0, 4, 4 | 16, 8};
    // Lies above the largest weight, 8, so that it can be added as a flag and masked off again.
    static constexpr int TRANSPARENT = 16;
    // Pixels without a weight of their own take the mean of their neighbours'.
    static constexpr int FROM_ALL = -1;
    static constexpr int FROM_SIDES = -2;
    static constexpr int FROM_ABOVE_AND_BELOW = -3;

    int width() const { return _columns * _blockWidth; }
    int height() const { return _rows * BLOCK_HEIGHT; }

    /// Blocks are stored along a Z-shaped curve; the longer side goes on alone where the shorter one ends.
    int blockIndex(int column, int row) const {
        // Bits of row and column alternate, the row's lowest. With 8 x 4 blocks, column 5 and row
        // 2 give 6 from their two low bits, and the column's remaining bit adds 1 << 4, so 22. In
        // a square texture nothing remains to be added.
        int index = 0;
        int shift = 0;
        for (int bit = 1; bit < std::min(_columns, _rows); bit <<= 1, ++shift)
            index |= (row & bit) << shift | (column & bit) << (shift + 1);
        return index | (std::max(column, row) >> shift) << (2 * shift);
    }

    const Pair& coloursAt(int column, int row) const {
        return _colours[static_cast<std::size_t>(row % _rows) * _columns + column % _columns];
    }

    std::int8_t& storedWeight(int x, int y) { return _weights[static_cast<std::size_t>(y) * width() + x]; }
    int storedWeight(int x, int y) const {
        return _weights[static_cast<std::size_t>(y % height()) * width() + x % width()];
    }

    int weightAt(int x, int y) const {
        const int weight = storedWeight(x, y);
        if (weight >= 0)
            return weight;
        // Pixels without their own weight have an odd x + y, so all four neighbours have an even
        // one and hold real weights, whatever the mode of their block. Adding the size less 1
        // steps back by one without going negative at the edge.
        const int sides = storedWeight(x + width() - 1, y) + storedWeight(x + 1, y);
        const int aboveAndBelow = storedWeight(x, y + height() - 1) + storedWeight(x, y + 1);
        if (weight == FROM_SIDES)
            return (sides + 1) / 2;
        if (weight == FROM_ABOVE_AND_BELOW)
            return (aboveAndBelow + 1) / 2;
        return (sides + aboveAndBelow + 2) / 4;
    }

    /// The shares of a blend sum up to the pixels of a block.
    int toByte(int sum, int bits) const {
        // Divides out the shares and widens to 8 bits by repeating the highest bits. For 5 bits at
        // 4 bits per pixel the largest sum is 31 * 16 = 496, and 248 + 7 = 255.
        const int shift = (_blockWidth == 8 ? 5 : 4) + bits - 8;
        return (sum >> shift) + (sum >> (shift + bits));
    }

    void readBlock(const unsigned char* bytes, int column, int row) {
        std::uint32_t weights;
        std::uint32_t colours;
        std::memcpy(&weights, bytes, sizeof weights);
        std::memcpy(&colours, bytes + sizeof weights, sizeof colours);
        _colours[static_cast<std::size_t>(row) * _columns + column] = {unpackColour(colours & 0xFFFF, 4),
                                                                       unpackColour(colours >> 16, 5)};

        // The lowest bit of the colours is the mode, which is why the first colour has a bit of
        // blue less.
        const bool otherMode = colours & 1;
        const bool checkered = _blockWidth == 8 && otherMode;
        int between = FROM_ALL;
        if (checkered) {
            // Two pixels keep one bit only; their other bit says where the pixels between take their weights.
            const auto copyBit = [&weights](int from, int to) {
                weights = (weights & ~(1u << to)) | (weights >> from & 1) << to;
            };
            // Bit 20 must be read before copyBit replaces it. It is the low bit of the pixel at 4,
            // 2, which then has weight 0 or 8, as does the first pixel.
            if (weights & 1) {
                between = weights >> 20 & 1 ? FROM_ABOVE_AND_BELOW : FROM_SIDES;
                copyBit(21, 20);
            }
            copyBit(1, 0);
        }
        // Weights are taken from the lowest bits up, row by row. Each mode uses up exactly 32
        // bits: 32 pixels of one, or 16 of two, with the pixels between taking none.
        for (int y = 0; y < BLOCK_HEIGHT; ++y) {
            for (int x = 0; x < _blockWidth; ++x) {
                std::int8_t& weight = storedWeight(column * _blockWidth + x, row * BLOCK_HEIGHT + y);
                if (checkered && (x + y) % 2) {
                    weight = static_cast<std::int8_t>(between);
                } else if (_blockWidth == 8 && !otherMode) {
                    weight = weights & 1 ? 8 : 0;
                    weights >>= 1;
                } else {
                    const int* table = otherMode && !checkered ? WEIGHTS_WITH_HOLES : WEIGHTS;
                    weight = static_cast<std::int8_t>(table[weights & 3]);
                    weights >>= 2;
                }
            }
        }
    }

    // The constructor computes each of these from the ones above it, so their order matters.
    int _blockWidth;
    int _columns;
    int _rows;
    std::vector<Pair> _colours;
    std::vector<std::int8_t> _weights;
};

} // namespace

// Must count blocks as Texture does, which reads this many bytes. Even a 1 x 1 level takes 2 x 2
// blocks, so 32 bytes.
std::size_t pvrtcLength(int width, int height, int bitsPerPixel) {
    return std::size_t{BLOCK_SIZE} * std::max(width / blockWidth(bitsPerPixel), 2) *
           std::max(height / BLOCK_HEIGHT, 2);
}

void decodePvrtc(const unsigned char* blocks, int width, int height, int bitsPerPixel, unsigned char* rgba) {
    const Texture texture(blocks, width, height, bitsPerPixel);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x, rgba += 4)
            texture.writePixel(x, y, rgba);
}

} // namespace engine
