#include "platform/foundation/Language.h"

#include <cstdlib>

namespace platform {

std::string preferredLanguage() {
    // The first variable that is set decides; each holds a text such as "ja_JP.UTF-8", the first a list.
    for (const char* variable : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(variable);
        if (!value || !*value)
            continue;
        const std::string text = value;
        const std::string code = text.substr(0, text.find_first_of("_.@:-"));
        return code == "C" || code == "POSIX" ? "en" : code;
    }
    return "en";
}

} // namespace platform
