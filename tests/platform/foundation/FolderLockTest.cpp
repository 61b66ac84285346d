/*
 * Takes the same folder through several FolderLock objects and checks that only one holds it, that
 * taking it again leaves no gap, and that the lock belongs to the folder itself rather than to its
 * path.
 */
#include "platform/foundation/FolderLock.h"

#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <thread>

namespace {

using platform::FolderLock;

TEST(FolderLock, IsNeverLetGoWhileItIsTakenAgain) {
    const TemporaryFolder folder;
    FolderLock first;
    ASSERT_EQ(first.take(folder.path()), FolderLock::Result::TAKEN);
    std::atomic<bool> isOver = false;
    int stolen = 0;
    std::thread other([&] {
        while (!isOver)
            stolen += FolderLock().take(folder.path()) != FolderLock::Result::HELD_BY_ANOTHER;
    });
    for (int i = 0; i < 20000; ++i)
        ASSERT_EQ(first.take(folder.path()), FolderLock::Result::TAKEN);
    isOver = true;
    other.join();
    EXPECT_EQ(stolen, 0);
}

TEST(FolderLock, FollowsTheFolderOfThatName) {
    const TemporaryFolder folder;
    const std::string path = folder.path("records");
    FolderLock first, second;
    EXPECT_EQ(first.take(path), FolderLock::Result::IMPOSSIBLE);
    std::filesystem::create_directory(path);
    EXPECT_EQ(first.take(path), FolderLock::Result::TAKEN);
    EXPECT_EQ(second.take(path), FolderLock::Result::HELD_BY_ANOTHER);
    // The lock goes along with the renamed folder, so take must notice that the path now names
    // another one, lock that and let the old one go.
    std::filesystem::rename(path, folder.path("renamed"));
    std::filesystem::create_directory(path);
    EXPECT_EQ(first.take(path), FolderLock::Result::TAKEN);
    EXPECT_EQ(second.take(folder.path("renamed")), FolderLock::Result::TAKEN);
}

} // namespace
