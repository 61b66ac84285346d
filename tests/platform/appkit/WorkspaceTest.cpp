/*
 * Puts a script named xdg-open first in PATH and checks through a pipe that openURL hands it a
 * link as its one argument, with no shell to expand it, and that it turns down strings that are
 * not links of a kind it knows.
 */
#include "platform/appkit/Workspace.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include <gtest/gtest.h>
#include <sys/stat.h>

using platform::openURL;

TEST(Workspace, handsLinksToTheDesktop) {
    // In place of the desktop's launcher, one that sends what it was given through a pipe.
    const std::string folder = std::string(std::getenv("HOME")) + "/bin";
    std::filesystem::create_directory(folder);
    ASSERT_EQ(mkfifo((folder + "/pipe").c_str(), 0600), 0);
    std::ofstream(folder + "/xdg-open") << "#!/bin/sh\nprintf '%s ' $# \"$1\" > " << folder << "/pipe\n";
    chmod((folder + "/xdg-open").c_str(), 0700);
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder + ":" + path).c_str(), 1);

    const std::string hostile = "https://example.org/$(touch x)?a=1&b='2';\"3\"";
    for (const std::string& url : {std::string("mailto:a@example.org"), hostile}) {
        ASSERT_TRUE(openURL(url));
        // Opening waits until the script opens its end, and reading ends when the script closes
        // it, so no sleep is needed.
        std::ifstream pipe(folder + "/pipe");
        EXPECT_EQ(std::string(std::istreambuf_iterator<char>(pipe), {}), "1 " + url + " ");
    }

    for (const char* url : {"", "file:///etc/passwd", "-version", "httpx://example.org", "/bin/sh"})
        EXPECT_FALSE(openURL(url)) << url;
    setenv("PATH", "/nowhere", 1);
    EXPECT_FALSE(openURL("https://example.org")) << "there is no launcher";
    setenv("PATH", path.c_str(), 1);
}
