#pragma once

#include <string>

namespace platform {

/// Hands an http, https or mailto address to the user's own program for it. Returns whether one was started.
bool openURL(const std::string& url);

} // namespace platform
