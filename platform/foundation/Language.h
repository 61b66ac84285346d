#pragma once

#include <string>

namespace platform {

/// The language that the user prefers to all others, such as "ja"; "en" when none is set.
std::string preferredLanguage();

} // namespace platform
