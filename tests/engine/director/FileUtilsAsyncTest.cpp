/*
 * Checks the file operations that answer through a callback. The fixture starts an operation, runs
 * frames until the answer arrives, and returns it, so that a test can treat it like a direct call.
 * On the way it verifies that the callback comes on the calling thread and not before a frame has
 * run. The tests work through files in a temporary folder, where later steps build on earlier
 * ones.
 */
#include "engine/files/FileUtils.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <thread>
#include <vector>

using engine::Data;
using engine::FileUtils;
using engine::Value;

namespace {

struct FileUtilsAsync : testing::Test {
    /// Hands a callback to the operation and runs frames until it was called.
    template <class Result, class Operation>
    Result resultOf(Operation operation) {
        std::optional<Result> result;
        // The thread's id is taken here, when the callback is made, and compared with the thread
        // that later calls it.
        operation([&, mainThread = std::this_thread::get_id()](Result answer) {
            EXPECT_EQ(std::this_thread::get_id(), mainThread);
            result = std::move(answer);
        });
        // Even an operation that finishes at once may not answer from within the call.
        EXPECT_FALSE(result);
        while (!result)
            director.frame();
        return *result;
    }

    TemporaryFolder folder;
    engine::HeadlessDirector director;
    FileUtils& files = *FileUtils::getInstance();
};

} // namespace

TEST_F(FileUtilsAsync, answerLikeTheDirectForms) {
    const std::string path = folder.path("file");
    EXPECT_TRUE(resultOf<bool>([&](auto callback) { files.writeStringToFile("text", path, callback); }));
    EXPECT_EQ(resultOf<std::string>([&](auto callback) { files.getStringFromFile(path, callback); }), "text");
    EXPECT_EQ(resultOf<Data>([&](auto callback) { files.getDataFromFile(path, callback); }).getSize(), 4);
    EXPECT_TRUE(resultOf<bool>([&](auto callback) { files.isFileExist(path, callback); }));
    EXPECT_EQ(resultOf<std::int64_t>([&](auto callback) { files.getFileSize(path, callback); }), 4);
    // A missing file has the size 0, not a negative number.
    EXPECT_EQ(resultOf<std::int64_t>([&](auto callback) { files.getFileSize("missing", callback); }), 0);

    EXPECT_TRUE(resultOf<bool>([&](auto callback) { files.createDirectory(folder.path("a/b"), callback); }));
    EXPECT_TRUE(resultOf<bool>([&](auto callback) { files.isDirectoryExist(folder.path("a/b"), callback); }));
    EXPECT_TRUE(
        resultOf<bool>([&](auto callback) { files.renameFile(path, folder.path("a/new"), callback); }));
    EXPECT_TRUE(resultOf<bool>(
        [&](auto callback) { files.renameFile(folder.path("a/"), "new", "newer", callback); }));
    using List = std::vector<std::string>;
    // The folder holds only b and newer, yet the flat list has four entries. The recursive list
    // below has just the real ones, with a slash after directories.
    EXPECT_EQ(resultOf<List>([&](auto callback) { files.listFilesAsync(folder.path("a"), callback); }).size(),
              4u);
    EXPECT_THAT(
        resultOf<List>([&](auto callback) { files.listFilesRecursivelyAsync(folder.path(), callback); }),
        testing::UnorderedElementsAre(folder.path("a/"), folder.path("a/b/"), folder.path("a/newer")));
    EXPECT_TRUE(resultOf<bool>([&](auto callback) { files.removeFile(folder.path("a/newer"), callback); }));
    // The directory still contains b, so removing it has to take its contents along.
    EXPECT_TRUE(resultOf<bool>([&](auto callback) { files.removeDirectory(folder.path("a"), callback); }));
}

TEST_F(FileUtilsAsync, writePropertyLists) {
    const std::string path = folder.path("list.plist");
    EXPECT_TRUE(resultOf<bool>([&](auto callback) {
        files.writeValueMapToFile({{"key", Value(1)}}, path, callback);
    }));
    EXPECT_EQ(files.getValueMapFromFile(path).at("key"), Value(1));
    // A list holding a null value cannot be written, but the callback must still come, with false,
    // or the fixture would wait forever.
    EXPECT_FALSE(
        resultOf<bool>([&](auto callback) { files.writeValueVectorToFile({Value()}, path, callback); }));
}
