/*
 * Writes preferences through one object and reads them back through a new one, so the values must
 * come from the disk. A file that cannot be read is set aside as .damaged rather than lost. A
 * failed synchronize keeps the changes for the next call.
 */
#include "platform/foundation/PreferencesDomain.h"

#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

using platform::PreferencesDomain;

TEST(PreferencesDomain, keepsAFileThatItCannotRead) {
    // Nests 200,000 dictionaries, some 5 MB, on which a reader that calls itself for each level
    // could run out of stack.
    std::string deep = "<plist>";
    for (const char* const tag : {"<dict><key>a</key>", "</dict>"})
        for (int i = 0; i < 200'000; ++i)
            deep += tag;
    deep += "</plist>";
    for (const std::string& content : {std::string("<plist><dict><key>"), deep}) {
        const TemporaryFolder folder;
        const std::string path = folder.write("preferences.plist", content);
        PreferencesDomain preferences(path);
        preferences.setInteger("key", 1);
        EXPECT_TRUE(preferences.synchronize());
        EXPECT_TRUE(folder.read("preferences.plist.damaged") == content);
        EXPECT_EQ(PreferencesDomain(path).number("key"), 1);
    }
}

TEST(PreferencesDomain, startsEmptyWhenReadingFails) {
    const TemporaryFolder folder;
    const std::string path = folder.path("preferences.plist");
    std::filesystem::create_directory(path); // opens, and then fails like a bad disk
    EXPECT_EQ(PreferencesDomain(path).number("key"), std::nullopt);
}

TEST(PreferencesDomain, triesAgainAfterAFailure) {
    const TemporaryFolder folder;
    // A file where the folder should be keeps the folder from being made until it is removed.
    const std::string obstacle = folder.write("folder", "a file in the way");
    PreferencesDomain preferences(folder.path("folder/preferences.plist"));
    preferences.setString("key", "text");
    EXPECT_FALSE(preferences.synchronize());
    std::filesystem::remove(obstacle);
    EXPECT_TRUE(preferences.synchronize());
    EXPECT_EQ(PreferencesDomain(folder.path("folder/preferences.plist")).string("key"), "text");
}
