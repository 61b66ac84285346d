/*
 * Looks up, creates, removes, renames and lists files and folders through std::filesystem, the C
 * library and nftw. Existence checks, sizes and listings resolve the path with fullPathForFilename
 * or fullPathForDirectory first, while removing, renaming and creating use the path as given.
 * Listed folders end in a slash, which tells them from files.
 */
#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <filesystem>
#include <ftw.h>
#include <sys/stat.h>

namespace engine {

namespace {

// "a//" becomes "a", but "/" stays, because the root without its only slash would be an empty
// path.
std::string withoutSlash(std::string folder) {
    while (folder.size() > 1 && folder.ends_with('/'))
        folder.pop_back();
    return folder;
}

/// Appends what the folder holds, and what its folders hold. Links that lead nowhere are left out.
void appendEntries(const std::string& folder, bool recursively, std::vector<std::string>& files) {
    std::error_code error;
    std::filesystem::directory_iterator entries(withoutSlash(folder), error);
    // The error code overload does not throw: a folder that fails halfway ends the loop, and the
    // entries found so far stay in the list.
    for (; !error && entries != std::filesystem::directory_iterator(); entries.increment(error)) {
        std::error_code missing;
        const std::string path = entries->path().string();
        // The check follows links, so a link to a folder gets the slash and is entered in a
        // recursive listing.
        if (!entries->is_directory(missing)) {
            if (!missing)
                files.push_back(path);
            continue;
        }
        files.push_back(path + "/");
        if (recursively)
            appendEntries(path, true, files);
    }
}

int removeEntry(const char* path, const struct stat*, int, FTW*) {
    const int result = std::remove(path);
    if (result != 0)
        log("Fail to remove: %s ", path);
    return result;
}

} // namespace

bool FileUtils::isAbsolutePath(const std::string& path) const {
    return path.starts_with('/');
}

// The dot belongs to the result, in lower case: "Hero.PNG" gives ".png" and "a.tar.gz" gives
// ".gz".
std::string FileUtils::getFileExtension(const std::string& filePath) const {
    const std::size_t dot = filePath.rfind('.');
    if (dot == std::string::npos)
        return "";
    std::string extension = filePath.substr(dot);
    // The lambda takes an unsigned char because std::tolower is undefined for negative values,
    // which bytes above 127 have where char is signed.
    std::transform(extension.begin(), extension.end(), extension.begin(),
                   [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    return extension;
}

bool FileUtils::isFileExist(const std::string& filename) const {
    return isAbsolutePath(filename) ? isFileExistInternal(filename) : !fullPathForFilename(filename).empty();
}

bool FileUtils::isDirectoryExistInternal(const std::string& dirPath) const {
    std::error_code error;
    return std::filesystem::is_directory(dirPath, error);
}

bool FileUtils::isDirectoryExist(const std::string& dirPath) const {
    ENGINE_ASSERT(!dirPath.empty(), "Invalid path");
    return isDirectoryExistInternal(fullPathForDirectory(dirPath));
}

bool FileUtils::createDirectory(const std::string& dirPath) const {
    if (isDirectoryExist(dirPath))
        return true;
    std::error_code error;
    // Missing parents are created too. The result rests on the error code, as create_directories
    // also returns false when there was nothing to create.
    std::filesystem::create_directories(dirPath, error);
    if (error)
        log("Fail to create directory \"%s\": %s", dirPath.c_str(), error.message().c_str());
    return !error;
}

bool FileUtils::removeDirectory(const std::string& dirPath) const {
    if (dirPath.empty()) {
        log("Fail to remove directory, path is empty!");
        return false;
    }
    constexpr int maxOpenFolders = 64;
    // FTW_DEPTH visits the contents before their folder, which could not be removed while it holds
    // something. FTW_PHYS does not follow links, so a link goes and its target stays. The first
    // failure of removeEntry ends the walk.
    return nftw(dirPath.c_str(), removeEntry, maxOpenFolders, FTW_DEPTH | FTW_PHYS) == 0;
}

bool FileUtils::removeFile(const std::string& filepath) const {
    return std::remove(filepath.c_str()) == 0;
}

// The parts are joined without a separator, so the path must bring its own slash: "saves/" and "a"
// make "saves/a".
bool FileUtils::renameFile(const std::string& path, const std::string& oldname,
                           const std::string& name) const {
    ENGINE_ASSERT(!path.empty(), "Invalid path");
    return renameFile(path + oldname, path + name);
}

bool FileUtils::renameFile(const std::string& oldfullpath, const std::string& newfullpath) const {
    ENGINE_ASSERT(!oldfullpath.empty() && !newfullpath.empty(), "Invalid path");
    const int result = std::rename(oldfullpath.c_str(), newfullpath.c_str());
    if (result != 0)
        log("Fail to rename file %s to %s !Error code is %d", oldfullpath.c_str(), newfullpath.c_str(),
            result);
    return result == 0;
}

std::int64_t FileUtils::getFileSize(const std::string& filepath) const {
    ENGINE_ASSERT(!filepath.empty(), "Invalid path");
    const std::string fullPath = fullPathForFilename(filepath);
    struct stat status;
    // A name that cannot be resolved counts as 0 bytes; -1 means that the path was resolved but
    // stat failed.
    if (fullPath.empty())
        return 0;
    return stat(fullPath.c_str(), &status) == 0 ? status.st_size : -1;
}

std::vector<std::string> FileUtils::listFiles(const std::string& dirPath) const {
    const std::string folder = withoutSlash(fullPathForDirectory(dirPath));
    if (!isDirectoryExistInternal(folder))
        return {};
    std::vector<std::string> files = {folder + "/./", folder + "/../"};
    appendEntries(folder, false, files);
    return files;
}

void FileUtils::listFilesRecursively(const std::string& dirPath, std::vector<std::string>* files) const {
    appendEntries(fullPathForDirectory(dirPath), true, *files);
}

} // namespace engine
