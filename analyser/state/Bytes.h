/*
 * Turns numbers into bytes and back in a byte order set by a template argument instead of by the
 * machine. Writer and reader both reduce enumerations to their underlying integer and floats to
 * their 32-bit pattern, then shift single bytes to or from the positions getBitOffset names.
 * Neither types nor lengths are stored, so the reader must ask for the same types in the same
 * sequence as they were put.
 */
#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <utility>
#include <vector>

/// Position of byte i of a number of some size, counted in bits from its low end.
template <std::endian ORDER>
constexpr std::size_t getBitOffset(std::size_t i, std::size_t size) {
    // Byte 0 of a four-byte number sits at bit 0 in little endian, but at bit 24 in big endian: 8
    // * (4 - 1 - 0).
    return 8 * (ORDER == std::endian::little ? i : size - 1 - i);
}

/// Writes numbers, enumerations and flags one after the other, in the same order on every machine.
template <std::endian ORDER>
class OrderedByteWriter {
public:
    template <class T>
    void put(T value) {
        if constexpr (std::is_enum_v<T>) {
            put(std::underlying_type_t<T>(value));
        } else if constexpr (std::is_floating_point_v<T>) {
            // Stops a double at compile time, since the bit pattern below has room for four bytes
            // only.
            static_assert(sizeof(T) == sizeof(std::uint32_t));
            put(std::bit_cast<std::uint32_t>(value));
        } else {
            // Widening extends the sign, but the cast keeps just the eight bits wanted: a 16-bit
            // -2 becomes FE FF in little endian.
            for (std::size_t i = 0; i < sizeof(T); ++i)
                _bytes.push_back(static_cast<std::uint8_t>(static_cast<std::uint64_t>(value) >>
                                                           getBitOffset<ORDER>(i, sizeof(T))));
        }
    }
    void putZeros(std::size_t count) { _bytes.resize(_bytes.size() + count); }

    // Hands the buffer over without a copy, so it belongs after the last put.
    std::vector<std::uint8_t> take() { return std::move(_bytes); }

private:
    std::vector<std::uint8_t> _bytes;
};

/// Reads what such a writer wrote. What reaches beyond the end is not read, nor is anything after it.
template <std::endian ORDER>
class OrderedByteReader {
public:
    // Borrows the bytes; they must outlive the reader.
    OrderedByteReader(const std::uint8_t* bytes, std::size_t size) : _bytes(bytes), _left(size) {}

    // On failure the value keeps what it held before, whatever its type.
    template <class T>
    bool get(T& value) {
        if constexpr (std::is_enum_v<T>) {
            std::underlying_type_t<T> number;
            if (!get(number))
                return false;
            value = T(number);
        } else if constexpr (std::is_floating_point_v<T>) {
            std::uint32_t bits;
            if (!get(bits))
                return false;
            value = std::bit_cast<T>(bits);
        } else {
            std::uint64_t bits = 0;
            // skip() moves _bytes on, so the start of the number is remembered first.
            const std::uint8_t* bytes = _bytes;
            if (!skip(sizeof(T)))
                return false;
            for (std::size_t i = 0; i < sizeof(T); ++i)
                bits |= std::uint64_t{bytes[i]} << getBitOffset<ORDER>(i, sizeof(T));
            value = static_cast<T>(bits);
        }
        return true;
    }
    bool skip(std::size_t count) {
        if (count > _left) {
            // Dropping the rest makes the failure last: with 3 bytes left, a failed four-byte read
            // is not followed by a one-byte read from the wrong place.
            _left = 0;
            return false;
        }
        _bytes += count;
        _left -= count;
        return true;
    }

    std::size_t getBytesLeft() const { return _left; }

private:
    const std::uint8_t* _bytes;
    std::size_t _left;
};

using ByteWriter = OrderedByteWriter<std::endian::little>;
using ByteReader = OrderedByteReader<std::endian::little>;
using BigEndianWriter = OrderedByteWriter<std::endian::big>;
using BigEndianReader = OrderedByteReader<std::endian::big>;
