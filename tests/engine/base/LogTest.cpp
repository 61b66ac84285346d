/*
 * Checks that a logged line reaches standard output and the listener alike, ended by a newline and
 * not cut when long, and that a failed assertion logs its reason before the process dies.
 */
#include "engine/base/Log.h"

#include "engine/base/Assert.h"

#include <gtest/gtest.h>

#include <string>

namespace {

/// Runs the function and returns what it wrote to standard output.
template <class Function>
std::string outputOf(Function function) {
    testing::internal::CaptureStdout();
    function();
    return testing::internal::GetCapturedStdout();
}

} // namespace

TEST(Log, writesWholeLinesAndHandsThemOn) {
    std::string heard;
    engine::setLogListener([&heard](const char* line) { heard += line; });
    const std::string longText(20000, 'x');
    const std::string output = outputOf([&] {
        engine::log("%d of %s", 3, "five");
        engine::log("%s", longText.c_str());
    });
    // The listener refers to the local string, so it must be removed before the test ends. The
    // next line logged proves that it is gone.
    engine::setLogListener({});
    outputOf([] { engine::log("unheard"); });

    EXPECT_EQ(output, "3 of five\n" + longText + "\n");
    EXPECT_EQ(heard, output);
}

TEST(LogDeathTest, failedAssertionSaysWhy) {
    const auto assertToStandardError = [](bool condition) {
        // Death tests match standard error, so the listener repeats the log there.
        engine::setLogListener([](const char* line) { std::fputs(line, stderr); });
        ENGINE_ASSERT(condition, "the reason");
    };
    assertToStandardError(true);
    engine::setLogListener({});
    // Runs in a child process, so the listener set inside does not remain in this one.
    EXPECT_DEATH(assertToStandardError(false), "Assert failed: the reason");
}
