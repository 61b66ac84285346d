/*
 * Builds a small archive with minizip in a temporary folder and checks how ZipFile lists, reads
 * and filters its entries, from a path and from memory, and how FileUtils reads the same archive.
 * Every entry contains its own name, so a mix-up of entries shows in the content. Damage is made
 * by changing or cutting the archive's bytes before they are handed over as a buffer.
 */
#include "engine/files/ZipFile.h"

#include "engine/files/FileUtils.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>
#include <minizip/unzip.h>
#include <minizip/zip.h>
#include <string>

using engine::ZipFile;
using testing::ElementsAre;

namespace {

// 302 characters, so a name cut off at 256 would show.
const std::string longName = "a/" + std::string(300, 'n');

/// An archive with a few entries, each holding its own name.
struct ZipFileTest : testing::Test {
    ZipFileTest() {
        const zipFile archive = zipOpen64(path.c_str(), APPEND_STATUS_CREATE);
        for (const std::string& name :
             {std::string("a/x"), std::string("a/b/y"), std::string("a/b/z"), longName}) {
            zipOpenNewFileInZip(archive, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                                Z_BEST_SPEED);
            zipWriteInFileInZip(archive, name.data(), static_cast<unsigned>(name.size()));
            zipCloseFileInZip(archive);
        }
        zipClose(archive, nullptr);
    }

    TemporaryFolder folder;
    // Must stay below folder, which has to exist when this is initialised.
    std::string path = folder.path("archive.zip");
};

std::string contentOf(ZipFile& archive, const std::string& name) {
    std::string content;
    engine::ResizableBufferAdapter<std::string> buffer(&content);
    // No entry contains the word "failed", so it cannot be mistaken for content.
    return archive.getFileData(name, buffer) ? content : "failed";
}

} // namespace

TEST_F(ZipFileTest, listsAndReadsEntries) {
    ZipFile archive(path);
    // Only direct children are listed, by their names within the folder and in sorted order: a/b/y
    // and a/b/z together give one "b/". The slash at the end of the folder's name is optional.
    EXPECT_THAT(archive.listFiles("a"), ElementsAre("b/", longName.substr(2), "x"));
    EXPECT_THAT(archive.listFiles("a/b/"), ElementsAre("y", "z"));
    EXPECT_EQ(archive.getFirstFilename(), "a/x");
    EXPECT_EQ(archive.getNextFilename(), "a/b/y");
    std::string current;
    unz_file_info info{};
    // Tells about the entry that getNextFilename() has just moved to.
    EXPECT_EQ(archive.getCurrentFileInfo(&current, &info), UNZ_OK);
    EXPECT_EQ(current, "a/b/y");
    EXPECT_EQ(info.uncompressed_size, current.size());
    for (const std::string& name : {std::string("a/b/z"), longName})
        EXPECT_EQ(contentOf(archive, name), name);
    EXPECT_EQ(contentOf(archive, "a/b"), "failed");

    EXPECT_TRUE(archive.setFilter("a/b/"));
    EXPECT_TRUE(archive.fileExists("a/b/y"));
    EXPECT_FALSE(archive.fileExists("a/x"));
}

TEST_F(ZipFileTest, readsFromMemory) {
    const std::string bytes = folder.read("archive.zip");
    const auto archive = ZipFile::createWithBuffer(bytes.data(), bytes.size());
    ASSERT_TRUE(archive);
    EXPECT_EQ(contentOf(*archive, "a/b/y"), "a/b/y");
    EXPECT_FALSE(ZipFile::createWithBuffer("no archive", 10));
    EXPECT_FALSE(ZipFile::createWithBuffer(nullptr, 0));
}

TEST_F(ZipFileTest, refusesDamagedEntries) {
    std::string bytes = folder.read("archive.zip");
    // The first hit is the name in the first entry's local header. That header has no extra field,
    // so the compressed content follows right after the 3 bytes of the name. The directory at the
    // end stays whole, and so the archive still opens.
    const std::size_t firstContent = bytes.find("a/x") + 3;
    bytes[firstContent + 1] ^= 0x10;
    const auto damaged = ZipFile::createWithBuffer(bytes.data(), bytes.size());
    ASSERT_TRUE(damaged);
    EXPECT_EQ(contentOf(*damaged, "a/x"), "failed");
    EXPECT_EQ(contentOf(*damaged, "a/b/y"), "a/b/y");

    // Nothing is expected of the results; the calls just have to return, wherever the archive is
    // cut.
    for (std::size_t length = 0; length < bytes.size(); length += 7) {
        if (const auto cut = ZipFile::createWithBuffer(bytes.data(), length))
            contentOf(*cut, longName);
    }
}

TEST_F(ZipFileTest, servesFileUtils) {
    const auto* files = engine::FileUtils::getInstance();
    std::int64_t size = -1;
    // The caller owns the block and releases it with free().
    const std::unique_ptr<unsigned char, decltype(&std::free)> data(
        files->getFileDataFromZip(path, "a/b/y", &size), &std::free);
    ASSERT_TRUE(data);
    EXPECT_EQ(std::string(data.get(), data.get() + size), "a/b/y");
    EXPECT_EQ(files->getFileDataFromZip(path, "missing", &size), nullptr);
    EXPECT_EQ(size, 0);
    EXPECT_EQ(files->getFileDataFromZip(folder.path("missing.zip"), "a/x", &size), nullptr);
}
