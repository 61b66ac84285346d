/*
 * Checks making, removing, listing, renaming and measuring on a real temporary folder, with the
 * edge cases of links, trailing slashes and entries that aren't there.
 */
#include "engine/files/FileUtils.h"
#include "engine/files/FileUtilsApple.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <vector>

using testing::UnorderedElementsAre;

namespace {

// Each test gets a new folder, so none sees the entries of another.
struct FileUtilsFolders : testing::Test {
    TemporaryFolder folder;
    engine::FileUtilsApple files;
};

} // namespace

TEST_F(FileUtilsFolders, areMadeWithParentsAndRemovedWithContent) {
    const TemporaryFolder outside;
    const std::string kept = outside.write("kept", "");
    EXPECT_TRUE(files.createDirectory(folder.path("a/b/c")));
    // Making a folder that exists succeeds, with or without the closing slash.
    EXPECT_TRUE(files.createDirectory(folder.path("a/b/c/")));
    folder.write("a/b/file", "");
    // Removal must delete the link itself and not follow it, or the file in the outside folder
    // would be lost.
    std::filesystem::create_directory_symlink(outside.path(), folder.path("a/link"));
    // A file in the middle of the path can't become a parent folder.
    EXPECT_FALSE(files.createDirectory(folder.path("a/b/file/c")));

    EXPECT_TRUE(files.removeDirectory(folder.path("a")));
    EXPECT_FALSE(files.isDirectoryExist(folder.path("a")));
    EXPECT_TRUE(files.isFileExist(kept));
    EXPECT_FALSE(files.removeDirectory(folder.path("a")));
    EXPECT_FALSE(files.removeDirectory(""));
}

// The plain listing names the folder itself and its parent too; the recursive one leaves both out
// and appends to what the vector already holds. Folders end in a slash in both, and the link that
// leads nowhere is in neither.
TEST_F(FileUtilsFolders, listTheirEntries) {
    folder.write("file", "");
    folder.write("sub/deep/file", "");
    std::filesystem::create_symlink("nowhere", folder.path("dangling"));
    EXPECT_THAT(files.listFiles(folder.path() + "/"),
                UnorderedElementsAre(folder.path("./"), folder.path("../"), folder.path("file"),
                                     folder.path("sub/")));

    std::vector<std::string> all = {"before"};
    files.listFilesRecursively(folder.path(), &all);
    EXPECT_THAT(all, UnorderedElementsAre("before", folder.path("file"), folder.path("sub/"),
                                          folder.path("sub/deep/"), folder.path("sub/deep/file")));
    EXPECT_TRUE(files.listFiles("nowhere").empty());
}

TEST_F(FileUtilsFolders, renameAndMeasureFiles) {
    folder.write("old", "12345");
    // This form takes the folder with its slash and two bare names; the other takes two full
    // paths, and fails here because the old file has already moved.
    EXPECT_TRUE(files.renameFile(folder.path() + "/", "old", "new"));
    EXPECT_FALSE(files.renameFile(folder.path("old"), folder.path("new")));
    EXPECT_EQ(files.getFileSize(folder.path("new")), 5);
    // A missing absolute path measures -1, but a relative name that can't be resolved measures 0.
    EXPECT_EQ(files.getFileSize(folder.path("old")), -1);
    EXPECT_EQ(files.getFileSize("old"), 0);
    EXPECT_TRUE(files.removeFile(folder.path("new")));
    EXPECT_FALSE(files.removeFile(folder.path("new")));
}

TEST_F(FileUtilsFolders, knowTheExtension) {
    // Only the part after the last dot counts, and it is put into lower case.
    EXPECT_EQ(files.getFileExtension("folder/Photo.Old.PNG"), ".png");
    EXPECT_EQ(files.getFileExtension("README"), "");
}
