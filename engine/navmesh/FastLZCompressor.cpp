/*
 * Compresses and expands byte buffers by replacing repeated runs with references to earlier
 * output. pack looks up each position in a table of recent three-byte groups, collects what does
 * not match as literals and writes them out before the next match. unpack reads the same
 * instructions back and checks each against both buffers before it copies. The compressor class
 * only adapts the two to Detour's sizes and status codes, so a change to the written form must be
 * made in both.
 */
#include "engine/navmesh/FastLZCompressor.h"

#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

namespace {

using Bytes = std::span<const unsigned char>;

constexpr int LENGTH_SHIFT = 5;
constexpr size_t MAX_LITERALS = 1 << LENGTH_SHIFT;
constexpr size_t LENGTH_BIAS = 2;
constexpr size_t LONG_MATCH = 7; // in the control byte: a byte of length follows
constexpr size_t MIN_MATCH = 3;
constexpr size_t MAX_BYTE = 255;
// 2 + 7 + 255 = 264, the longest that a single byte of length can express.
constexpr size_t MAX_MATCH = LENGTH_BIAS + LONG_MATCH + MAX_BYTE;
constexpr size_t MAX_DISTANCE = MAX_LITERALS << 8;
constexpr int HASH_BITS = 13;

constexpr size_t LEVEL_2_INPUT = 1 << 16;
constexpr size_t LEVEL_2_MARK = 1 << LENGTH_SHIFT; // in the first byte
constexpr size_t LEVEL_2_DISTANCE = MAX_DISTANCE + 0xffff;
constexpr size_t MIN_FAR_MATCH = 5; // a shorter one takes as much room as its literals
constexpr size_t CLOSING_LITERALS = 5;

// Three bytes form a 24-bit number; the product wraps at 32 bits and its top 13 bits are kept, so
// the result is a valid index into the table of 8192 entries.
size_t hashOfThree(const unsigned char* bytes) {
    constexpr std::uint32_t GOLDEN_RATIO = 2654435761u;
    return (bytes[0] | bytes[1] << 8 | bytes[2] << 16) * GOLDEN_RATIO >> (32 - HASH_BITS);
}

// The table entry is only a hint, as different bytes can share a hash and an unused entry is 0, so
// the bytes are compared here. At position 0 the entry is not earlier, which gives 0. The match
// may run past position into itself: a row of equal bytes matches at distance 1.
size_t matchLength(Bytes input, size_t earlier, size_t position, bool isLevel2) {
    if (earlier >= position || position - earlier > (isLevel2 ? LEVEL_2_DISTANCE : MAX_DISTANCE))
        return 0;
    const size_t rest = input.size() - position;
    const size_t limit = isLevel2 ? rest : std::min(rest, MAX_MATCH);
    size_t length = 0;
    while (length < limit && input[earlier + length] == input[position + length])
        ++length;
    return length;
}

void writeLiterals(std::vector<unsigned char>& stream, Bytes literals) {
    while (!literals.empty()) {
        const size_t count = std::min(literals.size(), MAX_LITERALS);
        stream.push_back(count - 1);
        stream.insert(stream.end(), literals.begin(), literals.begin() + count);
        literals = literals.subspan(count);
    }
}

// Length 10 at distance 300 in level 1 stores 8 and 299: the control byte is 7 << 5 | 1 = 225,
// then come 8 - 7 = 1 and 299 & 255 = 43. In level 2, distance 9000 fills the 13 bits and adds 808
// as the bytes 3 and 40.
void writeMatch(std::vector<unsigned char>& stream, size_t length, size_t distance, bool isLevel2) {
    const size_t storedLength = length - LENGTH_BIAS;
    const size_t storedDistance = std::min(distance, MAX_DISTANCE) - 1;
    stream.push_back(std::min(storedLength, LONG_MATCH) << LENGTH_SHIFT | storedDistance >> 8);
    if (storedLength >= LONG_MATCH) {
        size_t rest = storedLength - LONG_MATCH;
        // A rest of exactly 255 is written as 255 and 0, because the reader goes on until it finds
        // a smaller byte. In level 1 the limit in matchLength keeps the rest within one byte.
        for (; isLevel2 && rest >= MAX_BYTE; rest -= MAX_BYTE)
            stream.push_back(MAX_BYTE);
        stream.push_back(rest);
    }
    stream.push_back(storedDistance & 0xff);
    if (isLevel2 && distance >= MAX_DISTANCE) {
        stream.push_back((distance - MAX_DISTANCE) >> 8);
        stream.push_back((distance - MAX_DISTANCE) & 0xff);
    }
}

std::vector<unsigned char> pack(Bytes input) {
    const bool isLevel2 = input.size() >= LEVEL_2_INPUT;
    // Others close level 2 with literals, and may count on them.
    const Bytes matched = isLevel2 ? input.first(input.size() - CLOSING_LITERALS) : input;
    std::vector<unsigned char> stream;
    std::vector<size_t> lastSeen(1 << HASH_BITS);
    size_t written = 0;
    for (size_t position = 0; position + MIN_MATCH <= matched.size();) {
        size_t& earlier = lastSeen[hashOfThree(&input[position])];
        const size_t length = matchLength(matched, earlier, position, isLevel2);
        const size_t distance = position - earlier;
        // Updated even when no match is used, so that the entry is the latest place and the
        // distance short. Positions inside a match are skipped and never entered.
        earlier = position;
        if (length < (distance > MAX_DISTANCE ? MIN_FAR_MATCH : MIN_MATCH)) {
            ++position;
            continue;
        }
        writeLiterals(stream, input.subspan(written, position - written));
        writeMatch(stream, length, distance, isLevel2);
        written = position += length;
    }
    writeLiterals(stream, input.subspan(written));
    // Nothing can match at position 0, so the stream begins with a literal run whose control byte
    // is below 32. That leaves its top three bits free for the level.
    if (isLevel2)
        stream.front() |= LEVEL_2_MARK;
    return stream;
}

/// Returns the size of the output; 0 for a stream that is damaged or does not fit. A first byte of another
/// level reads as a match from before the beginning, and is refused as such.
size_t unpack(Bytes stream, std::span<unsigned char> output) {
    size_t read = 0;
    size_t written = 0;
    // Zeros follow the end, so that a match is tested only once it is read.
    const auto next = [&]() -> size_t {
        const size_t position = read++;
        return position < stream.size() ? stream[position] : 0;
    };

    size_t control = next();
    const bool isLevel2 = control >> LENGTH_SHIFT == 1;
    if (isLevel2)
        control -= LEVEL_2_MARK;
    // The control byte has been read already, so read is one past it. After the last instruction
    // next() moves read beyond the size and the loop ends; an empty stream ends it at once and
    // gives 0.
    for (; read <= stream.size(); control = next()) {
        if (control < MAX_LITERALS) {
            const size_t count = control + 1;
            if (count > stream.size() - read || count > output.size() - written)
                return 0;
            std::copy_n(&stream[read], count, &output[written]);
            read += count;
            written += count;
            continue;
        }

        size_t length = (control >> LENGTH_SHIFT) + LENGTH_BIAS;
        if (control >> LENGTH_SHIFT == LONG_MATCH) {
            size_t more = 0;
            // The zeros that follow the end also stop this loop when the stream breaks off within
            // a length.
            do
                length += more = next();
            while (isLevel2 && more == MAX_BYTE);
        }
        size_t distance = ((control % MAX_LITERALS) << 8 | next()) + 1;
        if (isLevel2 && distance == MAX_DISTANCE) {
            distance += next() << 8;
            distance += next();
        }
        // written never exceeds the output size, so the subtraction cannot wrap. A distance
        // greater than written would reach back before the start of the output.
        if (read > stream.size() || distance > written || length > output.size() - written)
            return 0;
        // Byte by byte: a match may run into what it writes.
        for (const size_t end = written + length; written < end; ++written)
            output[written] = output[written - distance];
    }
    return written;
}

size_t sizeOf(int size) {
    return std::max(size, 0);
}

} // namespace

int FastLZCompressor::maxCompressedSize(int bufferSize) {
    constexpr float GROWTH = 1.05f;
    return static_cast<int>(bufferSize * GROWTH);
}

dtStatus FastLZCompressor::compress(const unsigned char* buffer, int bufferSize, unsigned char* compressed,
                                    int maxCompressedSize, int* compressedSize) {
    const std::vector<unsigned char> stream = pack({buffer, sizeOf(bufferSize)});
    *compressedSize = 0;
    // The stream is built in memory of its own, so the caller's buffer is untouched when it does
    // not fit.
    if (stream.size() > sizeOf(maxCompressedSize))
        return DT_FAILURE | DT_BUFFER_TOO_SMALL;
    std::ranges::copy(stream, compressed);
    *compressedSize = stream.size();
    return DT_SUCCESS;
}

dtStatus FastLZCompressor::decompress(const unsigned char* compressed, int compressedSize,
                                      unsigned char* buffer, int maxBufferSize, int* bufferSize) {
    *bufferSize = unpack({compressed, sizeOf(compressedSize)}, {buffer, sizeOf(maxBufferSize)});
    // An empty result counts as a failure too, so a tile of 0 bytes does not survive the round
    // trip.
    return *bufferSize > 0 ? DT_SUCCESS : DT_FAILURE;
}

} // namespace engine
