#pragma once

#include <string>

/// Where the desktop wants the user's files. No path ends in "/".
namespace platform {

/// Made when it is missing.
std::string documentsFolder();

/// The program's own folders; whoever writes there first makes them.
std::string cachesFolder();
std::string configurationFolder();

} // namespace platform
