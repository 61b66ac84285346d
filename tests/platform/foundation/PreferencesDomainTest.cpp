#include "platform/foundation/PreferencesDomain.h"

#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

using platform::PreferencesDomain;

TEST(PreferencesDomain, keepsAFileThatItCannotRead) {
    const TemporaryFolder folder;
    const std::string path = folder.write("preferences.plist", "<plist><dict><key>");
    PreferencesDomain preferences(path);
    preferences.setInteger("key", 1);
    EXPECT_TRUE(preferences.synchronize());
    EXPECT_EQ(folder.read("preferences.plist.damaged"), "<plist><dict><key>");
    EXPECT_EQ(PreferencesDomain(path).number("key"), 1);
}

TEST(PreferencesDomain, startsEmptyWhenReadingFails) {
    const TemporaryFolder folder;
    const std::string path = folder.path("preferences.plist");
    std::filesystem::create_directory(path); // opens, and then fails like a bad disk
    EXPECT_EQ(PreferencesDomain(path).number("key"), std::nullopt);
}

TEST(PreferencesDomain, triesAgainAfterAFailure) {
    const TemporaryFolder folder;
    const std::string obstacle = folder.write("folder", "a file in the way");
    PreferencesDomain preferences(folder.path("folder/preferences.plist"));
    preferences.setString("key", "text");
    EXPECT_FALSE(preferences.synchronize());
    std::filesystem::remove(obstacle);
    EXPECT_TRUE(preferences.synchronize());
    EXPECT_EQ(PreferencesDomain(folder.path("folder/preferences.plist")).string("key"), "text");
}
