#pragma once

#include <cstdint>

namespace engine {

/// A block of bytes from malloc, owned.
class Data {
public:
    static const Data Null;

    constexpr Data() = default;
    Data(const Data& other) { *this = other; }
    Data(Data&& other) noexcept { move(other); }
    ~Data() { clear(); }
    Data& operator=(const Data& other);
    Data& operator=(Data&& other) noexcept;

    /// Returns the number of bytes now held: 0, and nothing held, when memory runs out. A size of 0 changes
    /// nothing. Given the block already held, it only shortens the size.
    std::int64_t copy(const unsigned char* bytes, std::int64_t size);
    /// Takes a block from malloc as it is. The one held before is not released.
    void fastSet(unsigned char* bytes, std::int64_t size);
    /// Hands the block to the caller, who frees it. The size may be null.
    unsigned char* takeBuffer(std::int64_t* size);
    void clear();

    unsigned char* getBytes() const { return _bytes; }
    std::int64_t getSize() const { return _size; }
    bool isNull() const { return _bytes == nullptr || _size == 0; }

private:
    void move(Data& other) noexcept;

    unsigned char* _bytes = nullptr;
    std::int64_t _size = 0;
};

} // namespace engine
