#pragma once

#include "engine/files/FileUtils.h"

#include <memory>

namespace platform {
class Bundle;
}

namespace engine {

/// Relative names lead into the program's resources, and the writable folder is the user's documents folder.
class FileUtilsApple : public FileUtils {
public:
    FileUtilsApple();
    ~FileUtilsApple() override;

    std::string getWritablePath() const override;

    /// Looks for relative names in other resources than the program's own.
    void setBundle(const platform::Bundle& bundle);

protected:
    bool isFileExistInternal(const std::string& path) const override;
    std::string getFullPathForFilenameWithinDirectory(const std::string& directory,
                                                      const std::string& filename) const override;

private:
    std::unique_ptr<platform::Bundle> _bundle;
};

} // namespace engine
