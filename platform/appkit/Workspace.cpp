#include "platform/appkit/Workspace.h"

#include <algorithm>
#include <spawn.h>
#include <strings.h>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace platform {

namespace {

bool hasOpenableScheme(const std::string& url) {
    const char* schemes[] = {"http://", "https://", "mailto:"};
    return std::any_of(std::begin(schemes), std::end(schemes), [&url](const char* scheme) {
        return strncasecmp(url.c_str(), scheme, std::char_traits<char>::length(scheme)) == 0;
    });
}

/// The launcher can stay for as long as the program it opened, so nobody waits for it.
void rememberChild(pid_t started) {
    static std::vector<pid_t> children;
    std::erase_if(children, [](pid_t child) { return waitpid(child, nullptr, WNOHANG) != 0; });
    children.push_back(started);
}

} // namespace

bool openURL(const std::string& url) {
    if (!hasOpenableScheme(url))
        return false;
    char launcher[] = "xdg-open";
    std::string address = url;
    char* arguments[] = {launcher, address.data(), nullptr};

    posix_spawnattr_t attributes;
    if (posix_spawnattr_init(&attributes) != 0)
        return false;
    // A session of its own lets the browser outlive this program.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
    pid_t child;
    const int error = posix_spawnp(&child, launcher, nullptr, &attributes, arguments, environ);
    posix_spawnattr_destroy(&attributes);
    if (error != 0)
        return false;
    rememberChild(child);
    return true;
}

} // namespace platform
