/*
 * Formats log lines and passes each to standard output first and then to an optional listener
 * guarded by a shared mutex. Failed assertions are reported through the same path before the
 * process aborts.
 */
#include "engine/base/Log.h"

#include "engine/base/Assert.h"
#include "engine/base/ScriptBinding.h"

#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <new>
#include <shared_mutex>

namespace engine {

namespace {

struct Listener {
    std::shared_mutex mutex;
    std::function<void(const char*)> function;
};

// Never destroyed: threads and static objects may log until the process is gone.
Listener& listener() {
    static Listener& instance = *new Listener;
    return instance;
}

} // namespace

void log(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    // The measuring pass uses up its argument list, so the writing pass needs a copy.
    va_list again;
    va_copy(again, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, arguments);
    va_end(arguments);

    std::unique_ptr<char[]> line;
    // Two extra characters hold the newline and the terminator: "hi" has length 2, takes 4 and
    // writes 3. If formatting or allocation fails, the line is dropped.
    if (length >= 0)
        line.reset(new (std::nothrow) char[static_cast<std::size_t>(length) + 2]);
    if (line)
        std::vsnprintf(line.get(), static_cast<std::size_t>(length) + 1, format, again);
    va_end(again);
    if (!line)
        return;
    line[length] = '\n';
    line[length + 1] = '\0';

    std::fwrite(line.get(), 1, static_cast<std::size_t>(length) + 1, stdout);
    std::fflush(stdout);

    // Threads share this lock while calling the listener. The listener must not call
    // setLogListener, which would wait for this very lock.
    std::shared_lock lock(listener().mutex);
    if (listener().function)
        listener().function(line.get());
}

void setLogListener(std::function<void(const char* line)> function) {
    std::unique_lock lock(listener().mutex);
    listener().function = std::move(function);
}

const char* engineVersion() {
    return "engine-4.0beta";
}

void assertionFailed(const char* expression, const char* message, const char* function, const char* file,
                     int line) {
    if (*message && !engine_assert_script_compatible(message))
        log("Assert failed: %s", message);
    std::fprintf(stderr, "%s:%d: %s: Assertion `%s' failed.\n", file, line, function, expression);
    std::abort();
}

} // namespace engine
