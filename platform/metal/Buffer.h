#pragma once

#include <cstddef>

namespace metal {

/// Bytes for vertices or indices. Writes and draws take effect in the order in which they are called.
class Buffer {
public:
    explicit Buffer(std::size_t length);
    ~Buffer();
    Buffer(const Buffer&) = delete;
    Buffer& operator=(const Buffer&) = delete;

    void write(const void* bytes, std::size_t offset, std::size_t length);
    void copyFrom(const Buffer& source, std::size_t offset, std::size_t length);

private:
    friend class RenderCommandEncoder;

    unsigned int _name = 0;
};

} // namespace metal
