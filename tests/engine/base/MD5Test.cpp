/*
 * Compares digests of known messages with their published values, feeding each message in pieces
 * of several sizes, since the result must not depend on how the bytes are divided.
 */
#include "engine/base/MD5.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

using namespace engine;

/// Appends the message in pieces of the given size.
static std::string digestOf(const std::string& message, std::size_t piece) {
    md5_state_t state;
    md5_init(&state);
    // The last piece may be shorter: 80 bytes in pieces of 63 are appended as 63 and 17. An empty
    // message is finished without an append.
    for (std::size_t i = 0; i < message.size(); i += piece)
        md5_append(&state, reinterpret_cast<const unsigned char*>(message.data()) + i,
                   static_cast<int>(std::min(piece, message.size() - i)));
    unsigned char digest[16];
    md5_finish(&state, digest);

    std::string text;
    for (const unsigned char byte : digest) {
        // The high half of the byte comes first, so 0xd4 gives "d4".
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

TEST(MD5, givesThePublishedDigests) {
    const std::pair<std::string, const char*> cases[] = {
        {"", "d41d8cd98f00b204e9800998ecf8427e"},
        {"abc", "900150983cd24fb0d6963f7d28e17f72"},
        {"abcdefghijklmnopqrstuvwxyz", "c3fcd3d76192e4007dfb496cca67e13b"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         "57edf4a22be3c955ac49da2e2107b67a"},
        {std::string(1000000, 'a'), "7707d6ae4e027c70eea2a935c2296f21"},
    };
    for (const auto& [message, digest] : cases) {
        // MD5 works on blocks of 64 bytes. Pieces of 63 straddle the blocks, and 200 covers three
        // of them with 8 bytes left over.
        for (const std::size_t piece : {1u, 63u, 200u, 1000000u})
            EXPECT_EQ(digestOf(message, piece), digest) << message.substr(0, 30) << " in pieces of " << piece;
    }
}
