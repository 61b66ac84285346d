#include "platform/foundation/UserFolders.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <pwd.h>
#include <sstream>
#include <string_view>
#include <unistd.h>

namespace platform {

namespace {

/// The path that a variable of the environment holds, or nothing. Relative ones do not count.
std::string pathFromEnvironment(const char* variable) {
    const char* path = std::getenv(variable);
    return path && *path == '/' ? path : "";
}

std::string homeFolder() {
    const std::string home = pathFromEnvironment("HOME");
    const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr;
    return user ? user->pw_dir : home;
}

std::string baseFolder(const char* variable, const char* nameInHome) {
    const std::string path = pathFromEnvironment(variable);
    return path.empty() ? homeFolder() + nameInHome : path;
}

/// The desktop keeps the user's choice in a line such as XDG_DOCUMENTS_DIR="$HOME/Documents".
std::string chosenDocumentsFolder() {
    constexpr std::string_view start = "XDG_DOCUMENTS_DIR=";
    constexpr std::string_view home = "$HOME";
    std::ifstream choices(baseFolder("XDG_CONFIG_HOME", "/.config") + "/user-dirs.dirs");
    for (std::string line; std::getline(choices, line);) {
        if (!line.starts_with(start))
            continue;
        std::string path;
        std::istringstream(line.substr(start.size())) >> std::quoted(path);
        return path.starts_with(home) ? homeFolder() + path.substr(home.size()) : path;
    }
    return "";
}

} // namespace

std::string documentsFolder() {
    std::string path = pathFromEnvironment("XDG_DOCUMENTS_DIR");
    if (path.empty())
        path = chosenDocumentsFolder();
    if (path.empty())
        path = homeFolder() + "/Documents";
    while (path.ends_with('/'))
        path.pop_back();

    std::error_code ignored; // a folder that cannot be made shows at the first write
    std::filesystem::create_directories(path, ignored);
    return path;
}

std::string cachesFolder() {
    return baseFolder("XDG_CACHE_HOME", "/.cache") + "/" APPLICATION_NAME;
}

std::string configurationFolder() {
    return baseFolder("XDG_CONFIG_HOME", "/.config") + "/" APPLICATION_NAME;
}

} // namespace platform
