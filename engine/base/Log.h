#pragma once

#include <functional>

namespace engine {

/// Writes one printf-formatted line to standard output and hands it to the listener. Any thread may call it.
void log(const char* format, ...) __attribute__((format(printf, 1, 2)));

/// Receives every finished line, newline included. The director sets it while it has a console; an empty
/// function takes it away and returns only when no other thread is inside the old one.
void setLogListener(std::function<void(const char* line)> listener);

const char* engineVersion();

} // namespace engine
