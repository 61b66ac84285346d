/*
 * Checks that replaceFile puts in the new content, or fails and leaves nothing beside the target.
 */
#include "platform/foundation/AtomicFile.h"

#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

TEST(AtomicFile, changesAsAWholeOrNotAtAll) {
    const TemporaryFolder folder;
    const std::string path = folder.write("file", "the old content");
    EXPECT_TRUE(platform::replaceFile(path, "new", 3));
    EXPECT_EQ(folder.read("file"), "new");

    folder.write("folder/entry", "");
    EXPECT_FALSE(platform::replaceFile(folder.path("folder"), "new", 3));
    EXPECT_FALSE(platform::replaceFile(folder.path("missing/file"), "new", 3));
    // Only file and folder may be there; a temporary file left by a failed call would be a third
    // entry.
    const std::filesystem::directory_iterator entries(folder.path());
    EXPECT_EQ(std::distance(begin(entries), end(entries)), 2) << "something was left behind";
}
