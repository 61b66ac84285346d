#pragma once

#include "engine/files/ResizableBuffer.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct unz_file_info_s;

namespace engine {

struct ZipFilePrivate;

/// Reads the entries of a zip archive.
class ZipFile {
public:
    /// Knows only the entries whose names begin with the filter.
    explicit ZipFile(const std::string& zipFile, const std::string& filter = "");
    /// An archive in memory, which must outlive the object; null when the bytes are no archive.
    static std::unique_ptr<ZipFile> createWithBuffer(const void* buffer, std::size_t size);
    virtual ~ZipFile();

    bool setFilter(const std::string& filter);
    bool fileExists(const std::string& fileName) const;
    /// The names directly inside a folder of the archive, sorted; folders end in "/".
    std::vector<std::string> listFiles(const std::string& dirname) const;

    /// The content of an entry in a block that the caller frees, or null.
    unsigned char* getFileData(const std::string& fileName, std::int64_t* size);
    bool getFileData(const std::string& fileName, ResizableBuffer& buffer);

    /// Walk over all entries; empty after the last.
    std::string getFirstFilename();
    std::string getNextFilename();
    /// The entry that the walk has reached. Returns minizip's result code.
    int getCurrentFileInfo(std::string* filename, unz_file_info_s* info);

private:
    ZipFile();
    bool initWithBuffer(const void* buffer, std::size_t size);

    std::unique_ptr<ZipFilePrivate> _private;
};

} // namespace engine
