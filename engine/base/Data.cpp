/*
 * Manages the one malloc block a Data owns: copies allocate a new block, moves hand over the
 * pointer, and clear() frees it and returns the object to the empty state.
 */
#include "engine/base/Data.h"

#include "engine/base/Assert.h"

#include <cstdlib>
#include <cstring>
#include <utility>

namespace engine {

// Initialized at compile time, so static objects in other files can use it during their own
// start-up.
constinit const Data Data::Null{};

Data& Data::operator=(const Data& other) {
    // An empty source never reaches copy(), whose assertion demands a non-null pointer.
    if (other.isNull())
        clear();
    else if (this != &other)
        copy(other._bytes, other._size);
    return *this;
}

Data& Data::operator=(Data&& other) noexcept {
    if (this != &other)
        move(other);
    return *this;
}

void Data::move(Data& other) noexcept {
    // If both objects hold the same block, clearing here would free the bytes about to be taken
    // over.
    if (_bytes != other._bytes)
        clear();
    _bytes = std::exchange(other._bytes, nullptr);
    _size = std::exchange(other._size, 0);
}

std::int64_t Data::copy(const unsigned char* bytes, std::int64_t size) {
    ENGINE_ASSERT(size >= 0, "copy size should be non-negative");
    ENGINE_ASSERT(bytes, "bytes should not be nullptr");
    if (size == 0)
        return 0;
    // For the block already held there is nothing to copy, and only the size below changes.
    if (bytes != _bytes) {
        // The bytes may lie inside the block held, which is therefore released last.
        void* block = std::malloc(static_cast<std::size_t>(size));
        if (block)
            std::memcpy(block, bytes, static_cast<std::size_t>(size));
        clear();
        if (!block)
            return 0;
        _bytes = static_cast<unsigned char*>(block);
    }
    _size = size;
    return size;
}

void Data::fastSet(unsigned char* bytes, std::int64_t size) {
    ENGINE_ASSERT(size >= 0, "fastSet size should be non-negative");
    _bytes = bytes;
    _size = size;
}

unsigned char* Data::takeBuffer(std::int64_t* size) {
    if (size)
        *size = _size;
    _size = 0;
    // The pointer is nulled as it is returned, so the destructor cannot free what the caller now
    // owns.
    return std::exchange(_bytes, nullptr);
}

void Data::clear() {
    std::free(_bytes);
    _bytes = nullptr;
    _size = 0;
}

} // namespace engine
