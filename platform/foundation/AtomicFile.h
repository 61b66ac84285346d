#pragma once

#include <cstddef>
#include <string>

namespace platform {

/// Gives the file a new content, or leaves it as it was. After success the content survives a crash.
bool replaceFile(const std::string& path, const char* bytes, std::size_t size);

} // namespace platform
