#pragma once

#include <cstdlib>
#include <string>

/// Puts all user folders of this process, and of those that it starts, into one folder.
inline void useAsHome(const std::string& folder) {
    for (const char* name :
         {"HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "XDG_DATA_HOME", "XDG_DOCUMENTS_DIR"})
        setenv(name, folder.c_str(), 1);
}
