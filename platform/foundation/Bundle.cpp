/*
 * Finds resources below one folder, whose path is made absolute at construction so that a later
 * change of the working directory doesn't matter.
 */
#include "platform/foundation/Bundle.h"

#include <filesystem>

namespace platform {

const Bundle& Bundle::main() {
    static const Bundle bundle(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "resources");
    return bundle;
}

Bundle::Bundle(const std::string& resourceFolder)
    : _resourceFolder(std::filesystem::absolute(resourceFolder)) {}

std::string Bundle::pathForResource(const std::string& name, const std::string& folder) const {
    const std::filesystem::path path = std::filesystem::path(_resourceFolder) / folder / name;
    std::error_code error;
    // An empty name would otherwise yield the folder itself, which exists. The error code keeps
    // exists() from throwing.
    return !name.empty() && std::filesystem::exists(path, error) ? path.string() : "";
}

} // namespace platform
