/*
 * Checks that settings written through the shared UserDefault instance come back with their value,
 * after a normal exit, after a kill and from several threads. Each scenario runs in a forked child
 * whose configuration and cache folders lie in the fixture's temporary folder, and the parent
 * judges it by the wait status alone. Children of one test share that folder, so a second child
 * sees just what the first left on disk. The parent never asks for the settings itself, so each
 * child starts with an instance that has read nothing yet.
 */
#include "engine/files/UserDefault.h"

#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <functional>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

using engine::Data;

namespace {

engine::UserDefault& settings() {
    return *engine::UserDefault::getInstance();
}

Data dataOf(const std::string& text) {
    Data data;
    // Pointer and size are passed, so zero bytes within the text are kept.
    data.copy(reinterpret_cast<const unsigned char*>(text.data()), static_cast<std::int64_t>(text.size()));
    return data;
}

std::string textOf(const Data& data) {
    return {data.getBytes(), data.getBytes() + data.getSize()};
}

/// Settings of a test's own. Since a process reads the file only once, everything happens in child processes.
struct UserDefault : testing::Test {
    /// Returns the child's status: 0 when it ended by itself and found nothing wrong.
    int inProcess(const std::function<void()>& function) {
        // The child works on a copy of the test's memory: what the function changes in captured
        // variables does not reach the parent, only files and the exit status do.
        const pid_t child = fork();
        if (child == 0) {
            // Both folders must be set before the function first asks for the settings, or the
            // child would work on the files of whoever runs the tests.
            setenv("XDG_CONFIG_HOME", folder.path("config").c_str(), 1);
            setenv("XDG_CACHE_HOME", folder.path("cache").c_str(), 1);
            function();
            // A normal exit, with its exit handlers and static destructors. The first test never
            // calls flush(), so its values must be on disk by the end of this call. A failed
            // expectation in the child makes the exit code 1.
            std::exit(HasFailure());
        }
        int status = -1;
        // The raw status is 0 for exit code 0, 256 for exit code 1, and the bare signal number for
        // a child killed by SIGKILL, which is why tests can compare it with SIGKILL. If waiting
        // fails, it stays -1 and matches neither.
        waitpid(child, &status, 0);
        return status;
    }

    TemporaryFolder folder;
};

} // namespace

TEST_F(UserDefault, outlivesTheProcess) {
    // The length is given because the text starts with a zero byte: 3 bytes and the 8 of
    // "<record>" make 11.
    const std::string record("\0\x01\xFF<record>", 11);
    EXPECT_EQ(inProcess([&] {
                  settings().setBoolForKey("bool", true);
                  // The smallest int, written as a difference because 2147483648 does not fit an
                  // int literal.
                  settings().setIntegerForKey("integer", -2147483647 - 1);
                  settings().setFloatForKey("float", 0.1f);
                  settings().setDoubleForKey("double", 0.1);
                  // The outer blank, the line break and the markup characters would suffer if the
                  // text were trimmed or stored unescaped.
                  settings().setStringForKey("string", " \u65E5\u672C & <more>\n");
                  settings().setDataForKey("data", dataOf(record));
                  settings().setIntegerForKey("deleted", 1);
                  settings().deleteValueForKey("deleted");
              }),
              0);
    EXPECT_EQ(inProcess([&] {
                  EXPECT_TRUE(settings().getBoolForKey("bool"));
                  EXPECT_EQ(settings().getIntegerForKey("integer"), -2147483647 - 1);
                  // Compared exactly: 0.1 has no exact binary form, so a value saved with too few
                  // digits would differ here.
                  EXPECT_EQ(settings().getFloatForKey("float"), 0.1f);
                  EXPECT_EQ(settings().getDoubleForKey("double"), 0.1);
                  EXPECT_EQ(settings().getStringForKey("string"), " \u65E5\u672C & <more>\n");
                  EXPECT_EQ(textOf(settings().getDataForKey("data")), record);
                  EXPECT_EQ(settings().getIntegerForKey("deleted", -1), -1);
              }),
              0);
}

TEST_F(UserDefault, survivesAKillRightAfterFlush) {
    EXPECT_EQ(inProcess([] {
                  settings().setStringForKey("key", "saved");
                  settings().flush();
                  settings().setStringForKey("key", "not saved");
                  // SIGKILL cannot be caught, so no exit handler gets to save the second value.
                  raise(SIGKILL);
              }),
              SIGKILL);
    EXPECT_EQ(inProcess([] { EXPECT_EQ(settings().getStringForKey("key"), "saved"); }), 0);
}

TEST_F(UserDefault, givesTheDefaultForWhatIsNotThere) {
    EXPECT_EQ(inProcess([] {
                  EXPECT_TRUE(settings().getBoolForKey("absent", true));
                  EXPECT_EQ(settings().getStringForKey("absent", "default"), "default");
                  EXPECT_TRUE(settings().getDataForKey("absent").isNull());

                  settings().setIntegerForKey("key", 7);
                  // A stored number converts to the other number types and to bool, but not to a
                  // string, which gives the default.
                  EXPECT_TRUE(settings().getBoolForKey("key"));
                  EXPECT_EQ(settings().getFloatForKey("key"), 7.0f);
                  EXPECT_EQ(settings().getStringForKey("key", "default"), "default");
                  settings().setDoubleForKey("key", 2.9);
                  // The fraction is cut off, so 2.9 gives 2, while 1e10 is beyond the range of int
                  // and gives the default.
                  EXPECT_EQ(settings().getIntegerForKey("key"), 2);
                  settings().setDoubleForKey("key", 1e10);
                  EXPECT_EQ(settings().getIntegerForKey("key", -1), -1);
                  settings().setStringForKey("key", "text");
                  EXPECT_EQ(settings().getIntegerForKey("key", -1), -1);
                  EXPECT_EQ(settings().getStringForKey("key"), "text");
                  // Empty data counts as no value when read back.
                  settings().setDataForKey("key", Data());
                  EXPECT_EQ(textOf(settings().getDataForKey("key", dataOf("default"))), "default");
              }),
              0);
}

TEST_F(UserDefault, takesOverTheSettingsOfOlderVersions) {
    EXPECT_EQ(inProcess([] {
                  // The instance exists before the old file is written, so that file has to be
                  // looked for later than in getInstance().
                  const std::string path = settings().getXMLFilePath();
                  std::filesystem::create_directories(std::filesystem::path(path).parent_path());
                  std::ofstream(path) << "<root><flag>1</flag><number>42</number><data>AAEC</data><empty/>"
                                         "<replaced>old</replaced><deleted>5</deleted></root>";
                  EXPECT_TRUE(settings().isXMLFileExist());

                  // The old flag holds 1 and yet reads as false; the default of true shows that
                  // the answer comes from the file.
                  EXPECT_FALSE(settings().getBoolForKey("flag", true));
                  EXPECT_EQ(settings().getIntegerForKey("number"), 42);
                  EXPECT_EQ(textOf(settings().getDataForKey("data")), std::string("\0\x01\x02", 3));
                  EXPECT_EQ(settings().getStringForKey("empty", "default"), "default");
                  settings().setStringForKey("replaced", "new");
                  settings().deleteValueForKey("deleted");
                  // There is no flush() before the kill, yet the next process must find the new
                  // value, the deletion and the untouched number. All of them have to be on disk
                  // by now.
                  raise(SIGKILL);
              }),
              SIGKILL);
    EXPECT_EQ(inProcess([] {
                  EXPECT_EQ(settings().getIntegerForKey("number"), 42);
                  EXPECT_EQ(settings().getStringForKey("replaced"), "new");
                  EXPECT_EQ(settings().getIntegerForKey("deleted", -1), -1);
                  EXPECT_FALSE(settings().isXMLFileExist());
              }),
              0);
}

TEST_F(UserDefault, servesManyThreads) {
    EXPECT_EQ(inProcess([] {
                  std::vector<std::thread> threads;
                  for (int i = 0; i < 4; ++i) {
                      // Each thread has a key of its own, captured by value since i moves on, so
                      // it must read back exactly what it wrote last, whatever the others do.
                      threads.emplace_back([key = "key" + std::to_string(i)] {
                          for (int value = 0; value < 50; ++value) {
                              settings().setIntegerForKey(key.c_str(), value);
                              EXPECT_EQ(settings().getIntegerForKey(key.c_str()), value);
                          }
                          settings().flush();
                      });
                  }
                  // A thread that is still joinable when destroyed ends the program, and the child
                  // asks for failures only after this function returns.
                  for (std::thread& thread : threads)
                      thread.join();
              }),
              0);
}
