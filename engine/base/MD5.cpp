/*
 * Computes an MD5 digest piece by piece. The state must pass through md5_init, then any number of
 * md5_append calls, then md5_finish. Appending gathers bytes into 64-byte blocks and mixes each
 * full block into the four chaining words, while a running bit count tells how full the buffer is.
 */
#include "engine/base/MD5.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace engine {

static constexpr std::uint32_t SINES[64] = {
    0xd76aa478, 0xe8c7b756, 0x242070db, 0xc1bdceee, 0xf57c0faf, 0x4787c62a, 0xa8304613, 0xfd469501,
    0x698098d8, 0x8b44f7af, 0xffff5bb1, 0x895cd7be, 0x6b901122, 0xfd987193, 0xa679438e, 0x49b40821,
    0xf61e2562, 0xc040b340, 0x265e5a51, 0xe9b6c7aa, 0xd62f105d, 0x02441453, 0xd8a1e681, 0xe7d3fbc8,
    0x21e1cde6, 0xc33707d6, 0xf4d50d87, 0x455a14ed, 0xa9e3e905, 0xfcefa3f8, 0x676f02d9, 0x8d2a4c8a,
    0xfffa3942, 0x8771f681, 0x6d9d6122, 0xfde5380c, 0xa4beea44, 0x4bdecfa9, 0xf6bb4b60, 0xbebfbc70,
    0x289b7ec6, 0xeaa127fa, 0xd4ef3085, 0x04881d05, 0xd9d4d039, 0xe6db99e5, 0x1fa27cf8, 0xc4ac5665,
    0xf4292244, 0x432aff97, 0xab9423a7, 0xfc93a039, 0x655b59c3, 0x8f0ccc92, 0xffeff47d, 0x85845dd1,
    0x6fa87e4f, 0xfe2ce6e0, 0xa3014314, 0x4e0811a1, 0xf7537e82, 0xbd3af235, 0x2ad7d2bb, 0xeb86d391};

static void processBlock(std::uint32_t abcd[4], const unsigned char* block) {
    static constexpr int SHIFTS[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    std::uint32_t words[16];
    // Words are assembled low byte first, whatever the byte order of the machine. The cast keeps a
    // high top byte from being shifted into the sign bit of an int.
    for (int i = 0; i < 16; ++i, block += 4)
        words[i] = block[0] | block[1] << 8 | block[2] << 16 | std::uint32_t(block[3]) << 24;

    std::uint32_t a = abcd[0];
    std::uint32_t b = abcd[1];
    std::uint32_t c = abcd[2];
    std::uint32_t d = abcd[3];
    for (int i = 0; i < 64; ++i) {
        std::uint32_t mixed;
        int word;
        // Each group of 16 steps has its own mixing function and its own order of words. At step
        // 17 the index is 5 * 17 + 1 = 86, and 86 % 16 picks word 6.
        switch (i / 16) {
        case 0:
            mixed = (b & c) | (~b & d);
            word = i;
            break;
        case 1:
            mixed = (b & d) | (c & ~d);
            word = 5 * i + 1;
            break;
        case 2:
            mixed = b ^ c ^ d;
            word = 3 * i + 5;
            break;
        default:
            mixed = c ^ (b | ~d);
            word = 7 * i;
        }
        const std::uint32_t rotated =
            std::rotl(a + mixed + words[word % 16] + SINES[i], SHIFTS[i / 16][i % 4]);
        a = d;
        d = c;
        c = b;
        b += rotated;
    }
    // The block's result is added to the earlier state, not stored over it, so each block depends
    // on those before it.
    abcd[0] += a;
    abcd[1] += b;
    abcd[2] += c;
    abcd[3] += d;
}

void md5_init(md5_state_t* state) {
    *state = {{0, 0}, {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476}, {}};
}

void md5_append(md5_state_t* state, const unsigned char* data, int nbytes) {
    if (nbytes <= 0)
        return;
    std::size_t left = static_cast<std::size_t>(nbytes);
    const std::size_t pending = state->count[0] / 8 % 64;
    // Joining both halves lets a carry out of the low word reach the high one.
    const std::uint64_t bits = (std::uint64_t(state->count[1]) << 32 | state->count[0]) + left * 8;
    state->count[0] = static_cast<std::uint32_t>(bits);
    state->count[1] = static_cast<std::uint32_t>(bits >> 32);

    // Bytes left from an earlier call come first. Unless they now fill a block, they just wait in
    // the buffer.
    if (pending > 0) {
        const std::size_t added = std::min(left, 64 - pending);
        std::memcpy(state->buf + pending, data, added);
        data += added;
        left -= added;
        if (pending + added < 64)
            return;
        processBlock(state->abcd, state->buf);
    }
    for (; left >= 64; data += 64, left -= 64)
        processBlock(state->abcd, data);
    // Fewer than 64 bytes remain and the buffer has been used up, so they go to its start.
    std::memcpy(state->buf, data, left);
}

static void writeLittleEndian(const std::uint32_t* words, int count, unsigned char* out) {
    for (int i = 0; i < 4 * count; ++i)
        out[i] = static_cast<unsigned char>(words[i / 4] >> (8 * (i % 4)));
}

void md5_finish(md5_state_t* state, unsigned char digest[16]) {
    static constexpr unsigned char PADDING[64] = {0x80};
    unsigned char length[8];
    // The length is saved before padding, because md5_append also counts the padding bytes.
    writeLittleEndian(state->count, 2, length);
    const int pending = static_cast<int>(state->count[0] / 8 % 64);
    // Padding stops 8 bytes short of a block, leaving room for the length: 3 pending bytes get 53,
    // and 60 get 60, running into a further block. At least one byte is always added.
    md5_append(state, PADDING, pending < 56 ? 56 - pending : 120 - pending);
    md5_append(state, length, 8);
    writeLittleEndian(state->abcd, 4, digest);
}

} // namespace engine
