/*
 * Reads and writes whole files through the C library. Reading resolves the name, checks for a
 * regular file, sizes the caller's buffer and fills it in one call. The string and Data forms drop
 * the status, so an unresolved name gives an empty result. Strings are written by way of the Data
 * form.
 */
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/ZipFile.h"

#include <cstdio>
#include <cstdlib>
#include <memory>
#include <sys/stat.h>

namespace engine {

namespace {

struct CloseFile {
    void operator()(std::FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<std::FILE, CloseFile>;

} // namespace

bool ResizableBufferAdapter<Data>::resize(std::size_t size) {
    if (size == static_cast<std::size_t>(_target->getSize()))
        return true;
    if (size == 0) {
        _target->clear();
        return true;
    }
    // realloc keeps the leading bytes, which getContents relies on when it shortens the buffer
    // after a short read. On failure the old block still belongs to the target.
    auto* block = static_cast<unsigned char*>(std::realloc(_target->getBytes(), size));
    if (block)
        _target->fastSet(block, static_cast<std::int64_t>(size));
    return block != nullptr;
}

FileUtils::Status FileUtils::getContents(const std::string& filename, ResizableBuffer& buffer) const {
    const std::string fullPath = fullPathForFilename(filename);
    if (fullPath.empty())
        return Status::NameUnresolved;

    const std::string path = getSuitableFOpen(fullPath);
    struct stat status;
    if (stat(path.c_str(), &status) != 0)
        return Status::ReadError;
    // Asked before opening, because opening a pipe could block.
    if (!S_ISREG(status.st_mode))
        return Status::NotAFile;

    const File file(std::fopen(path.c_str(), "rb"));
    if (!file)
        return Status::CannotOpen;
    const auto size = static_cast<std::size_t>(status.st_size);
    if (!buffer.resize(size))
        return Status::ReadError;
    const std::size_t read = std::fread(buffer.buffer(), 1, size, file.get());
    if (read == size)
        return Status::Success;
    // The file can shrink after stat; what did arrive is kept, but the status is still an error.
    buffer.resize(read);
    return Status::ReadError;
}

std::string FileUtils::getStringFromFile(const std::string& filename) const {
    std::string text;
    getContents(filename, &text);
    return text;
}

Data FileUtils::getDataFromFile(const std::string& filename) const {
    Data data;
    getContents(filename, &data);
    return data;
}

unsigned char* FileUtils::getFileDataFromZip(const std::string& zipFilePath, const std::string& filename,
                                             std::int64_t* size) const {
    return ZipFile(zipFilePath, filename).getFileData(filename, size);
}

bool FileUtils::writeStringToFile(const std::string& dataStr, const std::string& fullPath) const {
    // The bytes are lent for the time of the call.
    Data data;
    data.fastSet(reinterpret_cast<unsigned char*>(const_cast<char*>(dataStr.data())),
                 static_cast<std::int64_t>(dataStr.size()));
    const bool written = writeDataToFile(data, fullPath);
    // Must happen before data is destroyed, or it would free memory that belongs to the string.
    data.fastSet(nullptr, 0);
    return written;
}

bool FileUtils::writeDataToFile(const Data& data, const std::string& fullPath) const {
    // Empty data is refused before fopen, which would cut an existing file to nothing.
    if (fullPath.empty() || data.getSize() == 0) {
        log("Assert failed: %s", "Invalid parameters.");
        return false;
    }
    File file(std::fopen(getSuitableFOpen(fullPath).c_str(), "wb"));
    if (!file)
        return false;
    const auto size = static_cast<std::size_t>(data.getSize());
    const bool written = std::fwrite(data.getBytes(), 1, size, file.get()) == size;
    // Buffered bytes may be written only at closing, so its result counts too. release hands the
    // file over, so that it is not closed twice.
    return std::fclose(file.release()) == 0 && written;
}

std::string FileUtils::getSuitableFOpen(const std::string& filename) const {
    return filename;
}

} // namespace engine
