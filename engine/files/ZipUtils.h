#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace engine {

/// Turns compressed bytes into plain ones: zlib and gzip streams, gzip files, and CCZ containers, plain or
/// enciphered. Every output block comes from malloc and belongs to the caller, who frees it.
class ZipUtils {
public:
    /// The length of the output, or 0 with a null output. The hint is the expected length.
    static std::int64_t inflateMemory(const unsigned char* in, std::int64_t inLength, unsigned char** out);
    static std::int64_t inflateMemoryWithHint(const unsigned char* in, std::int64_t inLength,
                                              unsigned char** out, std::int64_t outLengthHint);
    /// The result code of zlib. After an error the output may hold what came before it.
    static int inflateMemoryWithHint(const unsigned char* in, std::int64_t inLength, unsigned char** out,
                                     std::int64_t* outLength, std::int64_t outLengthHint);

    /// The other forms give the length of the output, or -1 with a null output.
    static int inflateGZipFile(const std::string& path, unsigned char** out);
    static bool isGZipFile(const std::string& path);
    static bool isGZipBuffer(const unsigned char* buffer, std::int64_t length);

    static int inflateCCZFile(const std::string& path, unsigned char** out);
    static int inflateCCZBuffer(const unsigned char* buffer, std::int64_t length, unsigned char** out);
    static bool isCCZFile(const std::string& path);
    static bool isCCZBuffer(const unsigned char* buffer, std::int64_t length);

    /// The key of enciphered containers has four parts, 0 to 3. A part of 0 counts as not set.
    static void setPvrEncryptionKeyPart(int index, std::uint32_t value);
    static void setPvrEncryptionKey(std::uint32_t part0, std::uint32_t part1, std::uint32_t part2,
                                    std::uint32_t part3);

private:
    /// False when a part of the key is missing.
    static bool decodeEncodedPvr(std::uint32_t* words, std::size_t count);
    static std::uint32_t checksumPvr(const std::uint32_t* words, std::size_t count);
};

} // namespace engine
