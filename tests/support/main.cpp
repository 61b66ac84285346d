#include "tests/support/UseAsHome.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

// Fontconfig keeps its caches behind encoded pointers, which the leak sanitizer takes for leaks.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig";
}

// The leak sanitizer misreads, and crashes on, thread-local memory of libraries that were loaded later.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

// Libraries with threads of their own are not built with the thread sanitizer.
extern "C" const char* __tsan_default_suppressions() {
    return "race:_dri.so\n"
           "race:libgallium\n"
           "race:libudev.so\n"
           "mutex:_dri.so\n"
           "race:libfontconfig\n"
           "race:libglib";
}

// Every test program runs in user folders of its own, so that no test reads or changes those of the user. A
// death test starts the program again, which then keeps to the same folders.
int main(int argc, char** argv) {
    std::filesystem::current_path(BUILD_FOLDER); // where the resources are laid out, wherever it was started
    std::string home;
    if (!std::getenv("TEST_HOME")) {
        home = (std::filesystem::temp_directory_path() / "test-home-XXXXXX").string();
        if (!mkdtemp(home.data()))
            return 1;
        setenv("TEST_HOME", home.c_str(), 1);
        useAsHome(home);
    }

    testing::InitGoogleTest(&argc, argv);
    testing::GTEST_FLAG(death_test_style) = "threadsafe";
    const int result = RUN_ALL_TESTS();

    std::error_code ignored;
    if (!home.empty())
        std::filesystem::remove_all(home, ignored);
    return result;
}
