/*
 * Keeps the bytes in ordinary memory; copyFrom goes through write and uses one offset for both
 * buffers.
 */
#include "platform/metal/Buffer.h"

#include <algorithm>
#include <cstring>

namespace metal {

void Buffer::write(const void* bytes, std::size_t offset, std::size_t length) {
    std::memcpy(_bytes.data() + offset, bytes, length);
}

void Buffer::copyFrom(const Buffer& source, std::size_t offset, std::size_t length) {
    write(source._bytes.data() + offset, offset, length);
}

// Of 100 bytes, offset 90 with length 20 gives the last 10; offset 120 gives none.
std::vector<char> Buffer::read(std::size_t offset, std::size_t length) const {
    offset = std::min(offset, _bytes.size());
    const char* begin = _bytes.data() + offset;
    return {begin, begin + std::min(length, _bytes.size() - offset)};
}

} // namespace metal
