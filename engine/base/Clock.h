#pragma once

#include <cstdint>

namespace engine::utils {

/// The wall clock, since 1970.
double gettime();
std::int64_t getTimeInMilliseconds();
/// Has getTimeInMilliseconds stand at a time, so that a test can move it; 0 returns to the system's clock.
void holdTimeInMilliseconds(std::int64_t time);

} // namespace engine::utils
