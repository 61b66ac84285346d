/*
 * Turns short resource names into full paths and remembers the answers. A file name is first
 * swapped through the lookup dictionary, then tried in the search paths combined with the
 * resolution folders, and the first hit is cached under the name the caller used. Paths, orders,
 * dictionary and caches share one recursive mutex, so that methods can call one another while
 * holding it. init supplies the starting search path and resolution order, without which the loops
 * have nothing to try; setDelegate does not call it.
 */
#include "engine/files/FileUtils.h"

#include "engine/base/Log.h"
#include "engine/base/ValueLookup.h"
#include "engine/files/FileUtilsApple.h"

#include <atomic>

namespace engine {

namespace {

// Shared by all instances, so the choice outlives a change of delegate; atomic because _stateMutex
// does not cover it.
std::atomic<bool> s_popupNotify = true;

// An empty folder stays empty, for "/" alone would turn a relative path into an absolute one.
std::string withSlash(const std::string& folder) {
    return folder.empty() || folder.ends_with('/') ? folder : folder + "/";
}

/// How much of the path names its folder, "/" included.
std::size_t folderLength(const std::string& path) {
    // Without a "/", rfind gives npos and adding 1 wraps to 0; "ui/button.png" gives 3.
    return path.rfind('/') + 1;
}

} // namespace

FileUtils* FileUtils::s_sharedFileUtils = nullptr;

// Gives null when init fails; the next call then tries again.
FileUtils* FileUtils::getInstance() {
    if (!s_sharedFileUtils) {
        s_sharedFileUtils = new FileUtilsApple;
        if (!s_sharedFileUtils->init()) {
            destroyInstance();
            log("ERROR: Could not init FileUtilsApple");
        }
    }
    return s_sharedFileUtils;
}

void FileUtils::destroyInstance() {
    setDelegate(nullptr);
}

// Setting the current instance again keeps it alive; otherwise the old one is deleted, and
// pointers to it end there.
void FileUtils::setDelegate(FileUtils* delegate) {
    if (delegate != s_sharedFileUtils)
        delete s_sharedFileUtils;
    s_sharedFileUtils = delegate;
}

bool FileUtils::init() {
    std::lock_guard lock(_stateMutex);
    _searchPaths.push_back(_defaultRootPath);
    _resolutionOrders.push_back("");
    return true;
}

std::string FileUtils::fullPathForFilename(const std::string& filename) const {
    if (filename.empty() || isAbsolutePath(filename))
        return filename;
    std::lock_guard lock(_stateMutex);
    if (const auto known = _fileCache.find(filename); known != _fileCache.end())
        return known->second;

    const std::string newName = getNewFilename(filename);
    // The search path is the outer loop: a file in the first path wins over one in the second,
    // whatever their resolution folders.
    for (const std::string& searchPath : _searchPaths) {
        for (const std::string& resolution : _resolutionOrders) {
            const std::string path = getPathForFilename(newName, resolution, searchPath);
            if (!path.empty())
                return _fileCache[filename] = path;
        }
    }
    // A name that led nowhere is not cached, so a file that appears later is still found.
    if (isPopupNotify())
        log("engine: fullPathForFilename: No file found at %s. Possible missing file.", filename.c_str());
    return "";
}

std::string FileUtils::fullPathForDirectory(const std::string& dirPath) const {
    if (dirPath.empty() || isAbsolutePath(dirPath))
        return dirPath;
    std::lock_guard lock(_stateMutex);
    if (const auto known = _directoryCache.find(dirPath); known != _directoryCache.end())
        return known->second;

    for (const std::string& searchPath : _searchPaths) {
        for (const std::string& resolution : _resolutionOrders) {
            // The resolution folder goes last here: "/data/", "ui" and "hd/" give "/data/ui/hd/".
            const std::string path = searchPath + withSlash(dirPath) + resolution;
            if (isDirectoryExistInternal(path))
                return _directoryCache[dirPath] = path;
        }
    }
    if (isPopupNotify())
        log("engine: fullPathForDirectory: No directory found at %s. Possible missing directory.",
            dirPath.c_str());
    return "";
}

std::string FileUtils::getPathForFilename(const std::string& filename, const std::string& resolutionDirectory,
                                          const std::string& searchPath) const {
    // The resolution folder goes between folder and file: "ui/button.png" with "hd/" in "/data/"
    // is looked for as "button.png" in "/data/ui/hd/".
    const std::size_t length = folderLength(filename);
    return getFullPathForFilenameWithinDirectory(
        searchPath + filename.substr(0, length) + resolutionDirectory, filename.substr(length));
}

std::string FileUtils::fullPathFromRelativeFile(const std::string& filename,
                                                const std::string& relativeFile) const {
    return relativeFile.substr(0, folderLength(relativeFile)) + getNewFilename(filename);
}

std::string FileUtils::getNewFilename(const std::string& filename) const {
    std::lock_guard lock(_stateMutex);
    return stringAt(_lookupDictionary, filename, filename);
}

void FileUtils::setFilenameLookupDictionary(const ValueMap& filenameLookupDict) {
    std::lock_guard lock(_stateMutex);
    // Cached answers came from the old names; purging under the same lock keeps a search on
    // another thread from storing one in between.
    purgeCachedEntries();
    _lookupDictionary = filenameLookupDict;
}

void FileUtils::loadFilenameLookupDictionaryFromFile(const std::string& filename) {
    const std::string path = fullPathForFilename(filename);
    const ValueMap file = path.empty() ? ValueMapNull : getValueMapFromFile(path);
    // An unresolved or empty file leaves the present dictionary in place.
    if (file.empty())
        return;
    const int version = integerAt(mapAt(file, "metadata"), "version", 0);
    if (version == 1)
        setFilenameLookupDictionary(mapAt(file, "filenames"));
    else
        log("engine: ERROR: Invalid filenameLookup dictionary version: %d. Filename: %s", version,
            filename.c_str());
}

// The given paths are kept beside the finished ones, so that a new root can be applied to them
// later. With the root "/app/", {"res"} becomes {"/app/res/", "/app/"}: the root is searched last
// unless the caller placed it.
void FileUtils::setSearchPaths(const std::vector<std::string>& searchPaths) {
    std::lock_guard lock(_stateMutex);
    purgeCachedEntries();
    _givenSearchPaths = searchPaths;
    _searchPaths.clear();
    bool rootSeen = false;
    for (const std::string& path : _givenSearchPaths) {
        _searchPaths.push_back((isAbsolutePath(path) ? "" : _defaultRootPath) + withSlash(path));
        rootSeen |= path == _defaultRootPath;
    }
    if (!rootSeen)
        _searchPaths.push_back(_defaultRootPath);
}

void FileUtils::addSearchPath(const std::string& path, bool front) {
    std::lock_guard lock(_stateMutex);
    _givenSearchPaths.insert(front ? _givenSearchPaths.begin() : _givenSearchPaths.end(), path);
    // The back lies behind the default root too, so a path added there is searched after it.
    _searchPaths.insert(front ? _searchPaths.begin() : _searchPaths.end(),
                        (isAbsolutePath(path) ? "" : _defaultRootPath) + withSlash(path));
}

std::vector<std::string> FileUtils::getSearchPaths() const {
    std::lock_guard lock(_stateMutex);
    return _searchPaths;
}

std::vector<std::string> FileUtils::getOriginalSearchPaths() const {
    std::lock_guard lock(_stateMutex);
    return _givenSearchPaths;
}

void FileUtils::setSearchResolutionsOrder(const std::vector<std::string>& searchResolutionsOrder) {
    std::lock_guard lock(_stateMutex);
    if (searchResolutionsOrder == _resolutionOrders)
        return;
    purgeCachedEntries();
    _resolutionOrders.clear();
    // {"hd"} becomes {"hd/", ""}. The empty order stands for the search folder itself and keeps
    // files outside resolution folders within reach.
    bool emptySeen = false;
    for (const std::string& order : searchResolutionsOrder) {
        _resolutionOrders.push_back(withSlash(order));
        emptySeen |= order.empty();
    }
    if (!emptySeen)
        _resolutionOrders.push_back("");
}

void FileUtils::addSearchResolutionsOrder(const std::string& order, bool front) {
    std::lock_guard lock(_stateMutex);
    _resolutionOrders.insert(front ? _resolutionOrders.begin() : _resolutionOrders.end(), withSlash(order));
}

std::vector<std::string> FileUtils::getSearchResolutionsOrder() const {
    std::lock_guard lock(_stateMutex);
    return _resolutionOrders;
}

void FileUtils::setDefaultResourceRootPath(const std::string& path) {
    std::lock_guard lock(_stateMutex);
    if (path == _defaultRootPath)
        return;
    _defaultRootPath = withSlash(path);
    // The finished paths already contain the old root, so they are rebuilt from the given ones,
    // which also purges the caches.
    setSearchPaths(_givenSearchPaths);
}

std::string FileUtils::getDefaultResourceRootPath() const {
    std::lock_guard lock(_stateMutex);
    return _defaultRootPath;
}

void FileUtils::setPopupNotify(bool notify) {
    s_popupNotify = notify;
}

bool FileUtils::isPopupNotify() const {
    return s_popupNotify;
}

void FileUtils::purgeCachedEntries() {
    std::lock_guard lock(_stateMutex);
    _fileCache.clear();
    _directoryCache.clear();
}

std::unordered_map<std::string, std::string> FileUtils::getFullPathCache() const {
    std::lock_guard lock(_stateMutex);
    return _fileCache;
}

void FileUtils::setWritablePath(const std::string& writablePath) {
    std::lock_guard lock(_stateMutex);
    _writablePathOverride = writablePath;
}

} // namespace engine
