#pragma once

#include <cstdint>

namespace engine {

/// Returns the length of the text. The caller frees the text, which ends in a zero and is null without
/// memory.
int base64Encode(const unsigned char* in, std::uint32_t inLength, char** out);

/// Returns the number of bytes. The caller frees them. Text that breaks off gives 0 and null; characters
/// outside the alphabet are skipped, and all after the first "=".
int base64Decode(const unsigned char* in, std::uint32_t inLength, unsigned char** out);

/// The same into the caller's buffer, which is large enough. Decoding returns 1 for text that breaks off,
/// else 0.
void _base64Encode(const unsigned char* in, std::uint32_t inLength, char* out);
int _base64Decode(const unsigned char* in, std::uint32_t inLength, unsigned char* out,
                  std::uint32_t* outLength);

} // namespace engine
