#pragma once

#include "engine/base/Data.h"
#include "engine/base/Value.h"
#include "engine/files/ResizableBuffer.h"

#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

/// The way to the file system: finds resources by short names, reads and writes whole files.
///
/// A name such as "ui/button.png" is looked for in every search path, and there in every resolution folder. A
/// path that begins with "/" is taken as it stands. An empty answer means that nothing was found.
///
/// The forms with a callback do their work on a background thread, one after another, and hand the result to
/// the callback on the main thread.
class FileUtils {
public:
    enum class Status { Success = 0, NameUnresolved = 1, CannotOpen = 2, ReadError = 3, NotAFile = 7 };

    using BoolCallback = std::function<void(bool)>;
    using ListCallback = std::function<void(std::vector<std::string>)>;

    /// The first call belongs to the main thread, before any other thread reads files.
    static FileUtils* getInstance();
    static void destroyInstance();
    /// Puts another implementation in place of the current one and takes ownership of it.
    static void setDelegate(FileUtils* delegate);

    virtual ~FileUtils() = default;
    FileUtils(const FileUtils&) = delete;
    FileUtils& operator=(const FileUtils&) = delete;
    virtual bool init();

    // Finding files
    virtual std::string fullPathForFilename(const std::string& filename) const;
    virtual std::string fullPathForDirectory(const std::string& dirPath) const;
    /// The path of a file beside another file that names it.
    virtual std::string fullPathFromRelativeFile(const std::string& filename,
                                                 const std::string& relativeFile) const;
    /// The name to look for in place of this one, as the lookup dictionary has it.
    virtual std::string getNewFilename(const std::string& filename) const;
    virtual void setFilenameLookupDictionary(const ValueMap& filenameLookupDict);
    virtual void loadFilenameLookupDictionaryFromFile(const std::string& filename);

    virtual void setSearchPaths(const std::vector<std::string>& searchPaths);
    void addSearchPath(const std::string& path, bool front = false);
    virtual std::vector<std::string> getSearchPaths() const;
    /// The search paths as the caller gave them.
    virtual std::vector<std::string> getOriginalSearchPaths() const;
    virtual void setSearchResolutionsOrder(const std::vector<std::string>& searchResolutionsOrder);
    virtual void addSearchResolutionsOrder(const std::string& order, bool front = false);
    virtual std::vector<std::string> getSearchResolutionsOrder() const;
    /// The folder that relative search paths start from.
    void setDefaultResourceRootPath(const std::string& path);
    std::string getDefaultResourceRootPath() const;

    /// Whether a name that leads nowhere is logged.
    virtual void setPopupNotify(bool notify);
    virtual bool isPopupNotify() const;
    /// Forgets where names led so far.
    virtual void purgeCachedEntries();
    std::unordered_map<std::string, std::string> getFullPathCache() const;

    /// The folder for the program's own files, ending in "/".
    virtual std::string getWritablePath() const = 0;
    virtual void setWritablePath(const std::string& writablePath);

    // Whole files: reading takes resource names and full paths, writing takes full paths
    virtual Status getContents(const std::string& filename, ResizableBuffer& buffer) const;
    /// Reads into a std::string or a Data.
    template <class T>
    Status getContents(const std::string& filename, T* target) const {
        ResizableBufferAdapter<T> buffer(target);
        return getContents(filename, buffer);
    }
    virtual std::string getStringFromFile(const std::string& filename) const;
    void getStringFromFile(const std::string& filename, std::function<void(std::string)> callback) const;
    virtual Data getDataFromFile(const std::string& filename) const;
    void getDataFromFile(const std::string& filename, std::function<void(Data)> callback) const;
    /// One entry of an archive, in a block that the caller frees; null when it cannot be read.
    virtual unsigned char* getFileDataFromZip(const std::string& zipFilePath, const std::string& filename,
                                              std::int64_t* size) const;

    virtual bool writeStringToFile(const std::string& dataStr, const std::string& fullPath) const;
    void writeStringToFile(std::string dataStr, const std::string& fullPath, BoolCallback callback) const;
    virtual bool writeDataToFile(const Data& data, const std::string& fullPath) const;
    void writeDataToFile(Data data, const std::string& fullPath, BoolCallback callback) const;

    /// The path as the C library's fopen wants it.
    virtual std::string getSuitableFOpen(const std::string& filename) const;

    // Property lists
    virtual ValueMap getValueMapFromFile(const std::string& filename) const;
    virtual ValueMap getValueMapFromData(const void* bytes, int size) const;
    virtual ValueVector getValueVectorFromFile(const std::string& filename) const;
    virtual bool writeToFile(const ValueMap& dict, const std::string& fullPath) const;
    /// Null values stay out of the file and are removed from the caller's map as well.
    virtual bool writeValueMapToFile(const ValueMap& dict, const std::string& fullPath) const;
    void writeValueMapToFile(ValueMap dict, const std::string& fullPath, BoolCallback callback) const;
    /// Fails when there is a null value in the vector.
    virtual bool writeValueVectorToFile(const ValueVector& vecData, const std::string& fullPath) const;
    void writeValueVectorToFile(ValueVector vecData, const std::string& fullPath,
                                BoolCallback callback) const;
    /// Both remove null values, at any depth.
    virtual void valueMapCompact(ValueMap& valueMap) const;
    virtual void valueVectorCompact(ValueVector& valueVector) const;

    // Files and folders
    virtual bool isAbsolutePath(const std::string& path) const;
    /// The last "." of the path and what follows it, in lower case.
    virtual std::string getFileExtension(const std::string& filePath) const;

    virtual bool isFileExist(const std::string& filename) const;
    void isFileExist(const std::string& filename, BoolCallback callback) const;
    virtual bool isDirectoryExist(const std::string& dirPath) const;
    void isDirectoryExist(const std::string& fullPath, BoolCallback callback) const;
    /// Makes missing parents too. True when the folder exists afterwards.
    virtual bool createDirectory(const std::string& dirPath) const;
    void createDirectory(const std::string& dirPath, BoolCallback callback) const;
    /// Removes the folder with all that is in it, but nothing that its links lead to.
    virtual bool removeDirectory(const std::string& dirPath) const;
    void removeDirectory(const std::string& dirPath, BoolCallback callback) const;
    virtual bool removeFile(const std::string& filepath) const;
    void removeFile(const std::string& filepath, BoolCallback callback) const;
    /// `path` must end in "/". An existing file of the new name is replaced.
    virtual bool renameFile(const std::string& path, const std::string& oldname,
                            const std::string& name) const;
    void renameFile(const std::string& path, const std::string& oldname, const std::string& name,
                    BoolCallback callback) const;
    virtual bool renameFile(const std::string& oldfullpath, const std::string& newfullpath) const;
    void renameFile(const std::string& oldfullpath, const std::string& newfullpath,
                    BoolCallback callback) const;
    /// 0 for a resource that is not found, -1 for a path that cannot be asked.
    virtual std::int64_t getFileSize(const std::string& filepath) const;
    void getFileSize(const std::string& filepath, std::function<void(std::int64_t)> callback) const;

    /// Full paths of what the folder holds, "." and ".." included; folders end in "/".
    virtual std::vector<std::string> listFiles(const std::string& dirPath) const;
    void listFilesAsync(const std::string& dirPath, ListCallback callback) const;
    /// Appends everything below the folder, each folder before what it holds.
    virtual void listFilesRecursively(const std::string& dirPath, std::vector<std::string>* files) const;
    void listFilesRecursivelyAsync(const std::string& dirPath, ListCallback callback) const;

protected:
    FileUtils() = default;

    /// Asks the system, without the search paths.
    virtual bool isFileExistInternal(const std::string& path) const = 0;
    virtual bool isDirectoryExistInternal(const std::string& dirPath) const;
    virtual std::string getPathForFilename(const std::string& filename,
                                           const std::string& resolutionDirectory,
                                           const std::string& searchPath) const;
    /// The path of a file in a folder, which may be relative, or nothing when it is not there.
    virtual std::string getFullPathForFilenameWithinDirectory(const std::string& directory,
                                                              const std::string& filename) const = 0;

    static FileUtils* s_sharedFileUtils;

    mutable std::recursive_mutex _stateMutex; // guards all that follows
    ValueMap _lookupDictionary;
    std::vector<std::string> _resolutionOrders;
    std::vector<std::string> _searchPaths;
    std::vector<std::string> _givenSearchPaths;
    std::string _defaultRootPath;
    mutable std::unordered_map<std::string, std::string> _fileCache;
    mutable std::unordered_map<std::string, std::string> _directoryCache;
    std::string _writablePathOverride;

private:
    void compact(Value& value) const;
};

} // namespace engine
