/*
 * Inflates zlib and gzip data and CCZ containers into blocks from malloc. Streams and gzip files
 * are read without knowing their length, so the block grows in steps through resize(); a CCZ
 * header states the length, so its block is claimed once. Enciphered containers are copied,
 * deciphered and checked before they are inflated. Apart from the inflateMemoryWithHint() that
 * returns zlib's code, a failure leaves the caller a null output.
 */
#include "engine/files/ZipUtils.h"

#include "engine/base/Assert.h"
#include "engine/base/Data.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <vector>
#include <zlib.h>

namespace engine {

namespace {

/// The header of a CCZ container; its numbers are big-endian. The zlib stream follows.
constexpr std::int64_t CCZ_HEADER_SIZE = 16;
constexpr std::int64_t CCZ_COMPRESSION_TYPE = 4;
constexpr std::int64_t CCZ_FORMAT_VERSION = 6;
constexpr std::int64_t CCZ_CHECKSUM = 8;
constexpr std::int64_t CCZ_UNCOMPRESSED_SIZE = 12;

// Goes byte by byte, so the host's byte order does not matter: 0x01 0x02 gives 0x0102, which is
// 258.
std::uint32_t readNumber(const unsigned char* bytes, int size) {
    std::uint32_t number = 0;
    for (int i = 0; i < size; ++i)
        number = number << 8 | bytes[i];
    return number;
}

void discard(unsigned char** out) {
    std::free(*out);
    *out = nullptr;
}

/// Without memory the block is gone too.
bool resize(unsigned char** out, std::int64_t size) {
    // realloc() acts like malloc() on a null block and keeps the old block when it fails, so the
    // failure path has to free it.
    void* block = std::realloc(*out, static_cast<std::size_t>(size));
    if (block)
        *out = static_cast<unsigned char*>(block);
    else
        discard(out);
    return block != nullptr;
}

using BufferTest = bool (*)(const unsigned char* buffer, std::int64_t length);

bool testFile(const std::string& path, BufferTest test) {
    const Data data = FileUtils::getInstance()->getDataFromFile(path);
    if (data.isNull())
        log("engine: ZipUtils: loading file failed");
    return !data.isNull() && test(data.getBytes(), data.getSize());
}

} // namespace

std::int64_t ZipUtils::inflateMemory(const unsigned char* in, std::int64_t inLength, unsigned char** out) {
    constexpr std::int64_t usualLength = 256 * 1024;
    return inflateMemoryWithHint(in, inLength, out, usualLength);
}

// Input that breaks off comes back as Z_BUF_ERROR and lands in the default case, so partial output
// is dropped here.
std::int64_t ZipUtils::inflateMemoryWithHint(const unsigned char* in, std::int64_t inLength,
                                             unsigned char** out, std::int64_t outLengthHint) {
    std::int64_t outLength = 0;
    switch (inflateMemoryWithHint(in, inLength, out, &outLength, outLengthHint)) {
    case Z_OK:
        return outLength;
    case Z_MEM_ERROR:
        log("engine: ZipUtils: Out of memory while decompressing map data!");
        break;
    case Z_VERSION_ERROR:
        log("engine: ZipUtils: Incompatible zlib version!");
        break;
    case Z_DATA_ERROR:
        log("engine: ZipUtils: Incorrect zlib compressed data!");
        break;
    default:
        log("engine: ZipUtils: Unknown error while decompressing map data!");
    }
    discard(out);
    return 0;
}

int ZipUtils::inflateMemoryWithHint(const unsigned char* in, std::int64_t inLength, unsigned char** out,
                                    std::int64_t* outLength, std::int64_t outLengthHint) {
    *out = nullptr;
    *outLength = 0;
    z_stream stream{};
    // With 32 added to the window bits zlib finds out by itself which of the two headers it has.
    constexpr int zlibOrGzip = MAX_WBITS + 32;
    int result = inflateInit2(&stream, zlibOrGzip);
    if (result != Z_OK)
        return result;
    stream.next_in = const_cast<unsigned char*>(in);
    stream.avail_in = static_cast<uInt>(inLength);

    // The buffer doubles until the end of the stream; each round fills what the last one added.
    std::int64_t size = 0;
    // A hint of 0 would give zlib no room and the doubling nothing to double. With a hint of 4 the
    // rounds add 4, 4 and 8 bytes, for blocks of 4, 8 and 16.
    std::int64_t added = std::max<std::int64_t>(outLengthHint, 1);
    do {
        if (added > std::numeric_limits<uInt>::max() || !resize(out, size + added)) {
            log("engine: ZipUtils: realloc failed");
            discard(out);
            result = Z_MEM_ERROR;
            break;
        }
        stream.next_out = *out + size;
        stream.avail_out = static_cast<uInt>(added);
        size += added;
        added = size;
        result = inflate(&stream, Z_NO_FLUSH);
    } while (result == Z_OK && stream.avail_out == 0);

    *outLength = *out ? size - stream.avail_out : 0;
    inflateEnd(&stream);
    if (result == Z_STREAM_END)
        return Z_OK;
    if (result == Z_OK) // the input ends before its stream
        return Z_BUF_ERROR;
    // Z_NEED_DICT is not negative like zlib's errors, and there is no dictionary to offer.
    return result == Z_NEED_DICT ? Z_DATA_ERROR : result;
}

int ZipUtils::inflateGZipFile(const std::string& path, unsigned char** out) {
    ENGINE_ASSERT(out, "out can't be nullptr.");
    *out = nullptr;
    const gzFile file = gzopen(FileUtils::getInstance()->getSuitableFOpen(path).c_str(), "rb");
    if (!file) {
        log("engine: ZipUtils: error open gzip file: %s", path.c_str());
        return -1;
    }

    std::int64_t size = 0;
    // The block grows to 512 KiB, then 1.5 MiB, then 3.5 MiB, as each chunk is twice the last.
    std::int64_t chunk = 512 * 1024;
    const char* failure = nullptr;
    for (;;) {
        if (size + chunk > std::numeric_limits<int>::max() || !resize(out, size + chunk)) {
            failure = "engine: ZipUtils: out of memory";
            break;
        }
        // gzread() gives less than asked only at the end of the data or on an error, so a short
        // count ends the loop. Files without a gzip header are passed through as they are.
        const int read = gzread(file, *out + size, static_cast<unsigned>(chunk));
        if (read < 0)
            failure = "engine: ZipUtils: error in gzread";
        else
            size += read;
        if (read < chunk)
            break;
        chunk *= 2;
    }
    // Closing tells whether the file broke off.
    if (gzclose(file) != Z_OK && !failure)
        failure = "engine: ZipUtils: gzclose failed";
    if (!failure)
        return static_cast<int>(size);
    log("%s", failure);
    discard(out);
    return -1;
}

bool ZipUtils::isGZipFile(const std::string& path) {
    return testFile(path, isGZipBuffer);
}

bool ZipUtils::isGZipBuffer(const unsigned char* buffer, std::int64_t length) {
    return length >= 2 && buffer[0] == 0x1F && buffer[1] == 0x8B;
}

int ZipUtils::inflateCCZFile(const std::string& path, unsigned char** out) {
    const Data data = FileUtils::getInstance()->getDataFromFile(path);
    if (!data.isNull())
        return inflateCCZBuffer(data.getBytes(), data.getSize(), out);
    log("engine: Error loading CCZ compressed file");
    *out = nullptr;
    return -1;
}

int ZipUtils::inflateCCZBuffer(const unsigned char* buffer, std::int64_t length, unsigned char** out) {
    *out = nullptr;
    if (!isCCZBuffer(buffer, length)) {
        log("engine: Invalid CCZ file");
        return -1;
    }
    const bool enciphered = buffer[3] == 'p';
    const std::uint32_t newestVersion = enciphered ? 0 : 2;
    if (readNumber(buffer + CCZ_FORMAT_VERSION, 2) > newestVersion) {
        log("engine: Unsupported CCZ header format");
        return -1;
    }
    if (readNumber(buffer + CCZ_COMPRESSION_TYPE, 2) != 0) {
        log("engine: CCZ Unsupported compression method");
        return -1;
    }

    // From the size field on everything may be enciphered.
    const unsigned char* content = buffer + CCZ_UNCOMPRESSED_SIZE;
    // At least 4, since isCCZBuffer() demands the full 16 header bytes; the size field can be read
    // even when no stream follows.
    const std::int64_t contentLength = length - CCZ_UNCOMPRESSED_SIZE;
    std::vector<std::uint32_t> words;
    if (enciphered) {
        // The extra word takes the bytes that do not fill one. For 10 bytes there are 3 words, of
        // which 2 are deciphered; the last 2 bytes stay as they came.
        words.resize(static_cast<std::size_t>(contentLength) / sizeof(std::uint32_t) + 1);
        std::memcpy(words.data(), content, static_cast<std::size_t>(contentLength));
        const std::size_t whole = words.size() - 1;
        if (!decodeEncodedPvr(words.data(), whole))
            return -1;
        // The checksum covers deciphered words, so it is compared after decoding; a mismatch ends
        // here, before any output block is claimed.
        if (checksumPvr(words.data(), whole) != readNumber(buffer + CCZ_CHECKSUM, 4)) {
            log("engine: Can't decrypt image file. Is the decryption key valid?");
            return -1;
        }
        content = reinterpret_cast<const unsigned char*>(words.data());
    }

    const std::uint32_t size = readNumber(content, 4);
    // The length is returned as an int, hence the limit. A size of 0 still claims one byte, so
    // that success never has a null output.
    if (size > std::numeric_limits<int>::max() || !resize(out, std::max<std::int64_t>(size, 1))) {
        log("engine: CCZ: Failed to allocate memory for texture");
        return -1;
    }
    // uncompress() takes the room from this variable and puts the produced length back, so a
    // stream shorter than the header says fails as well.
    uLongf produced = size;
    const int result = uncompress(*out, &produced, content + 4, static_cast<uLong>(contentLength - 4));
    if (result != Z_OK || produced != size) {
        log("engine: CCZ: Failed to uncompress data");
        discard(out);
        return -1;
    }
    return static_cast<int>(size);
}

bool ZipUtils::isCCZFile(const std::string& path) {
    return testFile(path, isCCZBuffer);
}

// The length is tested first, so memcmp() never reads past a short buffer.
bool ZipUtils::isCCZBuffer(const unsigned char* buffer, std::int64_t length) {
    return length >= CCZ_HEADER_SIZE &&
           (std::memcmp(buffer, "CCZ!", 4) == 0 || std::memcmp(buffer, "CCZp", 4) == 0);
}

} // namespace engine
