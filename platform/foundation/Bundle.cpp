#include "platform/foundation/Bundle.h"

#include <filesystem>

namespace platform {

namespace {

std::filesystem::path mainResourceFolder() {
    std::error_code error;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
    const auto beside = program.parent_path() / "resources";
    return std::filesystem::is_directory(beside, error) ? beside : INSTALLED_RESOURCES;
}

} // namespace

const Bundle& Bundle::main() {
    static const Bundle bundle(mainResourceFolder());
    return bundle;
}

Bundle::Bundle(const std::string& resourceFolder)
    : _resourceFolder(std::filesystem::absolute(resourceFolder)) {}

std::string Bundle::pathForResource(const std::string& name, const std::string& folder) const {
    const std::filesystem::path path = std::filesystem::path(_resourceFolder) / folder / name;
    std::error_code error;
    return !name.empty() && std::filesystem::exists(path, error) ? path.string() : "";
}

} // namespace platform
