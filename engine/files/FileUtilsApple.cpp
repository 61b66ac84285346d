/*
 * Serves relative names from an application bundle and absolute ones from the file system; the
 * folder passed in decides which way a lookup goes.
 */
#include "engine/files/FileUtilsApple.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/UserFolders.h"

#include <filesystem>

namespace engine {

FileUtilsApple::FileUtilsApple() : _bundle(std::make_unique<platform::Bundle>(platform::Bundle::main())) {}

// Defined here, where Bundle is a complete type, as the unique_ptr needs its destructor.
FileUtilsApple::~FileUtilsApple() = default;

std::string FileUtilsApple::getWritablePath() const {
    std::lock_guard lock(_stateMutex);
    return _writablePathOverride.empty() ? platform::documentsFolder() + "/" : _writablePathOverride;
}

void FileUtilsApple::setBundle(const platform::Bundle& bundle) {
    std::lock_guard lock(_stateMutex);
    *_bundle = bundle;
    // Cached paths may lead into the old bundle.
    purgeCachedEntries();
}

bool FileUtilsApple::isFileExistInternal(const std::string& path) const {
    return !getPathForFilename(path, "", "").empty();
}

std::string FileUtilsApple::getFullPathForFilenameWithinDirectory(const std::string& directory,
                                                                  const std::string& filename) const {
    if (!isAbsolutePath(directory))
        return _bundle->pathForResource(filename, directory);
    // With an error code, exists does not throw; a path that cannot be examined counts as absent.
    std::error_code error;
    return std::filesystem::exists(directory + filename, error) ? directory + filename : "";
}

} // namespace engine
