#pragma once

#include <string>

namespace platform {

/// The folder that holds the program's resource files. Any thread may ask it.
class Bundle {
public:
    /// The folder `resources` beside the executable.
    static const Bundle& main();

    explicit Bundle(const std::string& resourceFolder);

    const std::string& resourceFolder() const { return _resourceFolder; }

    /// Absolute path of the entry `name` in that folder of the resources, or nothing when it is not there.
    std::string pathForResource(const std::string& name, const std::string& folder) const;

private:
    std::string _resourceFolder;
};

} // namespace platform
