/*
 * Hashes a block of bytes with MD5 and spells the digest in hexadecimal; a file is first read
 * whole into memory.
 */
#include "engine/files/Checksum.h"

#include "engine/base/Data.h"
#include "engine/base/MD5.h"
#include "engine/files/FileUtils.h"

#include <algorithm>

namespace engine::utils {

std::string getFileMD5Hash(const std::string& filename) {
    Data data;
    FileUtils::getInstance()->getContents(filename, &data);
    return getDataMD5Hash(data);
}

std::string getDataMD5Hash(const Data& data) {
    if (data.isNull())
        return "";

    md5_state_t state;
    md5_init(&state);
    constexpr std::int64_t PIECE = 1 << 30; // md5_append counts in int
    // A block of 2^31 bytes, too long for one int, goes in as two pieces of 2^30.
    for (std::int64_t done = 0; done < data.getSize(); done += PIECE)
        md5_append(&state, data.getBytes() + done, static_cast<int>(std::min(PIECE, data.getSize() - done)));
    unsigned char digest[16];
    md5_finish(&state, digest);

    std::string text;
    // The high half comes first: 0x3f becomes "3f".
    for (const unsigned char byte : digest) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

} // namespace engine::utils
