#pragma once

#include <cstddef>
#include <vector>

namespace metal {

/// Bytes for vertices or indices. A draw takes along those that it uses, so they can change at any time.
class Buffer {
public:
    explicit Buffer(std::size_t length) : _bytes(length) {}

    void write(const void* bytes, std::size_t offset, std::size_t length);
    void copyFrom(const Buffer& source, std::size_t offset, std::size_t length);

    /// What the buffer holds of that range.
    std::vector<char> read(std::size_t offset, std::size_t length) const;

private:
    std::vector<char> _bytes;
};

} // namespace metal
