#pragma once

#include <cstdint>

namespace engine {

/// A digest in the making.
struct md5_state_t {
    std::uint32_t count[2]; ///< bits seen so far, low word first
    std::uint32_t abcd[4];
    std::uint8_t buf[64]; ///< the block not yet full
};

void md5_init(md5_state_t* state);
void md5_append(md5_state_t* state, const unsigned char* data, int nbytes);
void md5_finish(md5_state_t* state, unsigned char digest[16]);

} // namespace engine
