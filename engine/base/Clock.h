#pragma once

#include <cstdint>

namespace engine::utils {

/// The wall clock, since 1970.
double gettime();
std::int64_t getTimeInMilliseconds();

} // namespace engine::utils
