/*
 * Reads the system's clock in seconds or milliseconds; a time held in one atomic value replaces
 * the milliseconds, while gettime ignores it.
 */
#include "engine/base/Clock.h"

#include <atomic>
#include <chrono>

namespace engine::utils {

using std::chrono::duration_cast;

namespace {

std::atomic<std::int64_t> heldTime = 0;

} // namespace

double gettime() {
    const auto time = std::chrono::system_clock::now().time_since_epoch();
    return duration_cast<std::chrono::duration<double>>(time).count();
}

std::int64_t getTimeInMilliseconds() {
    // Read once, so that the value tested is the value returned even if another thread changes it
    // in between.
    if (const std::int64_t held = heldTime)
        return held;
    return duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
        .count();
}

void holdTimeInMilliseconds(std::int64_t time) {
    heldTime = time;
}

} // namespace engine::utils
