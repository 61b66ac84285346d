/*
 * Writes and reads whole files in a temporary folder, and checks both that the bytes survive and
 * that failures are reported.
 */
#include "engine/files/FileUtils.h"
#include "engine/files/FileUtilsApple.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <string>

using engine::Data;
using engine::FileUtils;

namespace {

std::string textOf(const Data& data) {
    // Builds the string from a range, so zero bytes don't cut it short.
    return {data.getBytes(), data.getBytes() + data.getSize()};
}

} // namespace

TEST(FileUtilsContents, comeBackAsWritten) {
    const TemporaryFolder folder;
    const engine::FileUtilsApple files;
    // The explicit length of 13 keeps the zero byte and what follows it; without it the string
    // would end after 7 characters.
    const std::string content("with a \0 byte", 13);
    const std::string path = folder.path("file");
    // The longer text goes first to show that writing replaces the old content and leaves no tail
    // of it.
    EXPECT_TRUE(files.writeStringToFile("a longer text that was there before", path));
    EXPECT_TRUE(files.writeStringToFile(content, path));
    EXPECT_EQ(files.getStringFromFile(path), content);

    const Data data = files.getDataFromFile(path);
    EXPECT_EQ(textOf(data), content);
    EXPECT_TRUE(files.writeDataToFile(data, folder.path("copy")));
    EXPECT_EQ(folder.read("copy"), content);
}

// A relative name that is found nowhere stays unresolved, whereas an absolute path is taken as it
// is and fails only on reading. An empty file is read successfully, yet its data is null like that
// of the failures, so only the status tells them apart.
TEST(FileUtilsContents, tellWhyTheyCannotBeRead) {
    const TemporaryFolder folder;
    const engine::FileUtilsApple files;
    const std::string empty = folder.write("empty", "");
    const struct {
        std::string path;
        FileUtils::Status status;
    } cases[] = {
        {"", FileUtils::Status::NameUnresolved},
        {"missing", FileUtils::Status::NameUnresolved},
        {folder.path("missing"), FileUtils::Status::ReadError},
        {folder.path(), FileUtils::Status::NotAFile},
        {empty, FileUtils::Status::Success},
    };
    for (const auto& [path, status] : cases) {
        std::string text;
        EXPECT_EQ(files.getContents(path, &text), status) << path;
        EXPECT_EQ(text, "");
        EXPECT_TRUE(files.getDataFromFile(path).isNull());
    }
}

TEST(FileUtilsContents, reportWhatWasNotWritten) {
    const TemporaryFolder folder;
    const engine::FileUtilsApple files;
    EXPECT_FALSE(files.writeStringToFile("text", folder.path("missing/file")));
    EXPECT_FALSE(files.writeStringToFile("text", ""));
    // Empty text counts as not written and leaves no file behind.
    EXPECT_FALSE(files.writeStringToFile("", folder.path("file")));
    EXPECT_FALSE(files.isFileExist(folder.path("file")));
    // On Linux this device can be opened but fails every write for lack of room. With buffered
    // output, such a short text may fail only when it is flushed.
    EXPECT_FALSE(files.writeStringToFile("a disk without room", "/dev/full"));
}
