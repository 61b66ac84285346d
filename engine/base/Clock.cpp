#include "engine/base/Clock.h"

#include <chrono>

namespace engine::utils {

using std::chrono::duration_cast;

double gettime() {
    const auto time = std::chrono::system_clock::now().time_since_epoch();
    return duration_cast<std::chrono::duration<double>>(time).count();
}

std::int64_t getTimeInMilliseconds() {
    return duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
        .count();
}

} // namespace engine::utils
