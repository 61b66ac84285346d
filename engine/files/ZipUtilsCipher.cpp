/*
 * Deciphers the words of an enciphered CCZ container by XOR with a key stream. The stream is
 * derived from four key parts, and both are kept in file-wide state; setting a part only marks the
 * stream as stale, and the next decodeEncodedPvr() computes it anew. The key therefore has to be
 * complete before decoding, and checksumPvr() takes the words after it.
 */
#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/files/ZipUtils.h"

#include <algorithm>
#include <array>
#include <functional>
#include <numeric>

namespace engine {

namespace {

constexpr std::size_t KEY_STREAM_LENGTH = 1024;
/// Of a long container only the first words are enciphered one by one, then one in every 64.
constexpr std::size_t DENSE_WORDS = 512;
constexpr std::size_t SPARSE_STEP = 64;
constexpr std::size_t CHECKED_WORDS = 128;

std::array<std::uint32_t, 4> s_uEncryptedPvrKeyParts{};
std::array<std::uint32_t, KEY_STREAM_LENGTH> s_uEncryptionKey{};
bool s_bEncryptionKeyIsValid = false;

/// Enciphers a block of zeros with XXTEA under the key parts.
void computeKeyStream() {
    constexpr std::uint32_t delta = 0x9E3779B9;
    // The division gives 0 for 1024 words, which leaves 6 rounds.
    constexpr int rounds = 6 + 52 / KEY_STREAM_LENGTH;
    auto& v = s_uEncryptionKey;
    v.fill(0);
    std::uint32_t sum = 0;
    std::uint32_t z = v.back();
    for (int round = 0; round < rounds; ++round) {
        sum += delta;
        const std::uint32_t e = sum >> 2 & 3;
        for (std::size_t p = 0; p < v.size(); ++p) {
            // The block is a ring: the last word's right neighbour is word 0, already changed in
            // this round, and z starts as the last word for word 0.
            const std::uint32_t y = v[(p + 1) % v.size()];
            const std::uint32_t key = s_uEncryptedPvrKeyParts[(p & 3) ^ e];
            z = v[p] += ((z >> 5 ^ y << 2) + (y >> 3 ^ z << 4)) ^ ((sum ^ y) + (key ^ z));
        }
    }
    s_bEncryptionKeyIsValid = true;
}

} // namespace

void ZipUtils::setPvrEncryptionKeyPart(int index, std::uint32_t value) {
    ENGINE_ASSERT(index >= 0, "Engine: key part index cannot be less than 0");
    ENGINE_ASSERT(index <= 3, "Engine: key part index cannot be greater than 3");
    s_uEncryptedPvrKeyParts[static_cast<std::size_t>(index)] = value;
    s_bEncryptionKeyIsValid = false;
}

void ZipUtils::setPvrEncryptionKey(std::uint32_t part0, std::uint32_t part1, std::uint32_t part2,
                                   std::uint32_t part3) {
    s_uEncryptedPvrKeyParts = {part0, part1, part2, part3};
    s_bEncryptionKeyIsValid = false;
}

bool ZipUtils::decodeEncodedPvr(std::uint32_t* words, std::size_t count) {
    const auto missing = std::find(s_uEncryptedPvrKeyParts.begin(), s_uEncryptedPvrKeyParts.end(), 0u);
    if (missing != s_uEncryptedPvrKeyParts.end()) {
        log("Engine: CCZ file is encrypted but key part %d is not set. Did you call "
            "ZipUtils::setPvrEncryptionKeyPart(...)?",
            static_cast<int>(missing - s_uEncryptedPvrKeyParts.begin()));
        return false;
    }
    if (!s_bEncryptionKeyIsValid)
        computeKeyStream();
    std::size_t key = 0;
    // Words 0 to 511 are all treated, then 512, 576, 640 and so on. The key index moves by one
    // each time, so word 576 takes key word 513.
    for (std::size_t i = 0; i < count; i += i < DENSE_WORDS ? 1 : SPARSE_STEP)
        words[i] ^= s_uEncryptionKey[key++ % KEY_STREAM_LENGTH];
    return true;
}

// Only the first 128 words count, or all of a shorter block; none give 0.
std::uint32_t ZipUtils::checksumPvr(const std::uint32_t* words, std::size_t count) {
    return std::accumulate(words, words + std::min(count, CHECKED_WORDS), 0u, std::bit_xor<>());
}

} // namespace engine
