/*
 * Turns bytes into Base64 text and back. The functions with an underscore work in a buffer they
 * are given; the others work out its size, allocate it with malloc and pass it to the caller. Both
 * directions go through a group of 24 bits, which is three bytes or four characters.
 */
#include "engine/base/Base64.h"

#include <array>
#include <cstdio>
#include <cstdlib>
#include <limits>
#include <string_view>

namespace engine {

static constexpr std::string_view ALPHABET =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

void _base64Encode(const unsigned char* in, std::uint32_t inLength, char* out) {
    for (std::uint32_t i = 0; i < inLength; i += 3) {
        const std::uint32_t left = inLength - i;
        // Missing bytes count as 0 and their characters become "=". The single byte 0x4D gives the
        // group 0x4D0000 and the text "TQ==".
        const std::uint32_t group =
            in[i] << 16 | (left > 1 ? in[i + 1] << 8 : 0) | (left > 2 ? in[i + 2] : 0);
        *out++ = ALPHABET[group >> 18];
        *out++ = ALPHABET[group >> 12 & 0x3F];
        *out++ = left > 1 ? ALPHABET[group >> 6 & 0x3F] : '=';
        *out++ = left > 2 ? ALPHABET[group & 0x3F] : '=';
    }
    *out = '\0';
}

int base64Encode(const unsigned char* in, std::uint32_t inLength, char** out) {
    *out = nullptr;
    // Rounds up to whole groups, so 4 bytes need 8 characters. The 64 bits keep the sum and the
    // product from overflowing; a length that doesn't fit the int result is refused below.
    const std::uint64_t length = (std::uint64_t(inLength) + 2) / 3 * 4;
    if (length > std::numeric_limits<int>::max())
        return 0;
    *out = static_cast<char*>(std::malloc(length + 1));
    if (*out)
        _base64Encode(in, inLength, *out);
    return static_cast<int>(length);
}

/// The six bits of each character, -1 for those outside the alphabet.
static constexpr auto SIX_BITS = [] {
    std::array<std::int8_t, 256> bits;
    bits.fill(-1);
    for (std::size_t i = 0; i < ALPHABET.size(); ++i)
        bits[static_cast<unsigned char>(ALPHABET[i])] = static_cast<std::int8_t>(i);
    return bits;
}();

int _base64Decode(const unsigned char* in, std::uint32_t inLength, unsigned char* out,
                  std::uint32_t* outLength) {
    const unsigned char* const start = out;
    const unsigned char* const end = in + inLength;
    std::uint32_t group = 0;
    int inGroup = 0;
    for (; in != end && *in != '='; ++in) {
        if (SIX_BITS[*in] < 0)
            continue;
        // The group is never reset: older bits move up beyond the 24 in use, and the casts to a
        // byte cut them off.
        group = group << 6 | static_cast<std::uint32_t>(SIX_BITS[*in]);
        if (++inGroup == 4) {
            *out++ = static_cast<unsigned char>(group >> 16);
            *out++ = static_cast<unsigned char>(group >> 8);
            *out++ = static_cast<unsigned char>(group);
            inGroup = 0;
        }
    }
    *outLength = static_cast<std::uint32_t>(out - start);
    // Without a "=" the text must end on a whole group: "TQ" is refused, while "TQ=" passes.
    if (in == end && inGroup > 0) {
        std::fprintf(stderr, "base64 encoding incomplete: at least %d bits truncated", (4 - inGroup) * 6);
        return 1;
    }
    // One character holds 6 bits, too few for a byte.
    if (inGroup == 1) {
        std::fputs("base64Decode: encoding incomplete: at least 2 bits missing", stderr);
        return 1;
    }
    // Two characters hold 12 bits, of which the lower 4 are padding; three hold 18 with 2 of
    // padding. "TQ" gives 1232, and shifted by 4 that is 0x4D.
    if (inGroup == 2) {
        *out++ = static_cast<unsigned char>(group >> 4);
    } else if (inGroup == 3) {
        *out++ = static_cast<unsigned char>(group >> 10);
        *out++ = static_cast<unsigned char>(group >> 2);
    }
    *outLength = static_cast<std::uint32_t>(out - start);
    return 0;
}

// The extra byte in the buffer is for text such as "TQ=", which has no four characters yet yields
// a byte. Empty text returns 0 too, but with a buffer to free, so the pointer tells it from a
// failure.
int base64Decode(const unsigned char* in, std::uint32_t inLength, unsigned char** out) {
    *out = static_cast<unsigned char*>(std::malloc(inLength / 4 * std::size_t{3} + 1));
    if (!*out)
        return 0;
    std::uint32_t length = 0;
    if (_base64Decode(in, inLength, *out, &length) == 0)
        return static_cast<int>(length);
    std::fputs("Base64Utils: error decoding", stdout);
    std::free(*out);
    *out = nullptr;
    return 0;
}

} // namespace engine
