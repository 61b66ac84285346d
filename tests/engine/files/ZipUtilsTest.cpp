/*
 * Compresses known texts with zlib and checks that ZipUtils inflates them to the same bytes, from
 * memory, gzip files and CCZ containers, and gives no block for damaged input. deflated() makes
 * the streams, ccz() puts a header before one, and resultOf() turns a block and its length into a
 * string, so results and refusals are compared alike. The key for enciphered containers is kept
 * between calls, so the test that sets it also resets it.
 */
#include "engine/files/ZipUtils.h"

#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <cstdlib>
#include <memory>
#include <string>
#include <zlib.h>

using engine::ZipUtils;

namespace {

constexpr int ZLIB = MAX_WBITS;
// For zlib, 16 on top of the window bits asks for a gzip wrapper instead of its own.
constexpr int GZIP = MAX_WBITS + 16;

std::string deflated(const std::string& text, int format) {
    z_stream stream{};
    deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, format, 8, Z_DEFAULT_STRATEGY);
    // deflateBound() gives room for the worst case, so the single deflate() call with Z_FINISH
    // below can complete the stream.
    std::string out(deflateBound(&stream, text.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = static_cast<uInt>(out.size());
    deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}

std::string bigEndian(std::uint32_t number, int size) {
    std::string bytes;
    // The highest byte comes first: for the number 7 in 4 bytes the shifts are 24, 16, 8 and 0,
    // which gives 0, 0, 0, 7.
    while (size-- > 0)
        bytes += static_cast<char>(number >> 8 * size);
    return bytes;
}

std::string ccz(const std::string& body, std::uint32_t size, std::uint32_t version = 2,
                std::uint32_t type = 0) {
    // The header is 4 + 2 + 2 + 4 + 4 = 16 bytes long, and size is the length of the inflated
    // content, not of the body.
    return "CCZ!" + bigEndian(type, 2) + bigEndian(version, 2) + bigEndian(0, 4) + bigEndian(size, 4) + body;
}

const unsigned char* bytesOf(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

/// What a function gives, "failed" when it gives no block.
template <class Function>
std::string resultOf(Function function) {
    unsigned char* out = nullptr;
    const std::int64_t length = function(&out);
    // Takes the block over before the string is made, so it is released on every way out.
    const std::unique_ptr<unsigned char, decltype(&std::free)> owner(out, &std::free);
    return out ? std::string(out, out + length) : "failed";
}

std::string inflated(const std::string& in) {
    return resultOf([&](unsigned char** out) {
        return ZipUtils::inflateMemory(bytesOf(in), static_cast<std::int64_t>(in.size()), out);
    });
}

std::string inflatedCCZ(const std::string& in) {
    return resultOf([&](unsigned char** out) {
        return ZipUtils::inflateCCZBuffer(bytesOf(in), static_cast<std::int64_t>(in.size()), out);
    });
}

} // namespace

TEST(ZipUtils, inflatesMemoryOfAnyLength) {
    // The two middle lengths are 2^18 and one more. Length 0 must give an empty block rather than
    // none, since a null pointer would read as "failed".
    for (const std::size_t length : {0, 5, 262144, 262145, 3000000}) {
        const std::string text(length, 'x');
        EXPECT_EQ(inflated(deflated(text, ZLIB)), text);
        EXPECT_EQ(inflated(deflated(text, GZIP)), text);
    }
    const std::string stream = deflated("text", ZLIB);
    // A hint of 0 must not limit the result.
    EXPECT_EQ(resultOf([&](unsigned char** out) {
                  return ZipUtils::inflateMemoryWithHint(bytesOf(stream),
                                                         static_cast<std::int64_t>(stream.size()), out, 0);
              }),
              "text");
}

TEST(ZipUtils, refusesDamagedMemory) {
    const std::string stream = deflated(std::string(300000, 'x'), ZLIB);
    // Two bytes are just the zlib header. Without its last byte the stream still holds all the
    // content, but its checksum is incomplete, and that has to be refused too.
    for (const std::string& in : {std::string("neither zlib nor gzip"), std::string(), stream.substr(0, 2),
                                  stream.substr(0, stream.size() - 1)})
        EXPECT_EQ(inflated(in), "failed");
}

TEST(ZipUtils, inflatesGZipFiles) {
    const TemporaryFolder folder;
    const auto inflatedFile = [](const std::string& path) {
        return resultOf([&](unsigned char** out) { return ZipUtils::inflateGZipFile(path, out); });
    };
    const std::string text(524288, 'x'); // as long as the first read
    const std::string stream = deflated(text, GZIP);
    const std::string path = folder.write("whole.gz", stream);
    EXPECT_TRUE(ZipUtils::isGZipFile(path));
    EXPECT_EQ(inflatedFile(path), text);
    EXPECT_EQ(inflatedFile(folder.write("cut.gz", stream.substr(0, stream.size() / 2))), "failed");
    EXPECT_EQ(inflatedFile(folder.path("missing.gz")), "failed");
    EXPECT_FALSE(ZipUtils::isGZipFile(folder.write("plain", "text")));
}

TEST(ZipUtils, inflatesContainers) {
    const std::string body = deflated("texture", ZLIB);
    EXPECT_EQ(inflatedCCZ(ccz(body, 7)), "texture");
    // Each one is the good container with one thing changed, so nothing else can cause the
    // refusal. "texture" has 7 characters, which makes 6 and 8 wrong by one. The largest 32-bit
    // size announces about 4 GiB for these 7 bytes.
    const std::string refused[] = {
        ccz(body, 7).substr(0, 15), // shorter than the header
        ccz(body, 7, 3),            // a version to come
        ccz(body, 7, 2, 1),         // another compression
        ccz(body, 6),               // more than announced
        ccz(body, 8),               // less than announced
        ccz(body, 0xFFFFFFFF),
        "CCZ?" + ccz(body, 7).substr(4),
    };
    for (const std::string& container : refused)
        EXPECT_EQ(inflatedCCZ(container), "failed");

    const TemporaryFolder folder;
    const std::string path = folder.write("image.ccz", ccz(body, 7));
    EXPECT_TRUE(ZipUtils::isCCZFile(path));
    EXPECT_EQ(resultOf([&](unsigned char** out) { return ZipUtils::inflateCCZFile(path, out); }), "texture");
}

TEST(ZipUtils, deciphersContainersWithTheirKey) {
    // The length is given because the header contains zero bytes.
    const std::string container("CCZp\x00\x00\x00\x00\x6F\x02\xF7\x9F\xC8\x4C\x92\x83\xBD\x88\x80\x41"
                                "\xB7\x82\x0B\x38\x35\x51\xF7\x3A\x61\x03\x12",
                                31);
    EXPECT_EQ(inflatedCCZ(container), "failed");
    // The first try has no key set, and this one is wrong in its last part alone. Parts count from
    // 0, so setting part 3 to 4 completes the key 1, 2, 3, 4; the parts set earlier must be kept.
    ZipUtils::setPvrEncryptionKey(1, 2, 3, 5);
    EXPECT_EQ(inflatedCCZ(container), "failed");
    ZipUtils::setPvrEncryptionKeyPart(3, 4);
    EXPECT_EQ(inflatedCCZ(container), "texture");
    // The key would otherwise stay set for tests that run later in this process.
    ZipUtils::setPvrEncryptionKey(0, 0, 0, 0);
}
