/*
 * Compares the MD5 of the same three bytes, taken from memory and from a file, with the well-known
 * digest.
 */
#include "engine/files/Checksum.h"

#include "engine/base/Data.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(ChecksumTest, IsTheDigestAsText) {
    const char* digestOfAbc = "900150983cd24fb0d6963f7d28e17f72";
    Data data;
    data.copy(reinterpret_cast<const unsigned char*>("abc"), 3);
    EXPECT_EQ(utils::getDataMD5Hash(data), digestOfAbc);
    // Null data gives an empty text, not the digest of zero bytes, and so does a missing file.
    EXPECT_EQ(utils::getDataMD5Hash(Data::Null), "");

    const TemporaryFolder folder;
    EXPECT_EQ(utils::getFileMD5Hash(folder.write("file", "abc")), digestOfAbc);
    EXPECT_EQ(utils::getFileMD5Hash(folder.path("missing")), "");
}
