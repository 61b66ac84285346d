/*
 * Reads zip archives through minizip, from a path or from bytes in memory that a set of callbacks
 * presents as a file. Opening ends in setFilter(), which walks the directory once and notes where
 * each matching entry sits; lookups and getFileData() then go by that map. The walk by
 * getFirstFilename() and getNextFilename() uses minizip's own current entry instead. setFilter()
 * and getFileData() move that same entry, so neither belongs in the middle of a walk.
 */
#include "engine/files/ZipFile.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <minizip/unzip.h>
#include <set>
#include <unordered_map>

namespace engine {

namespace {

/// The caller's bytes, read like a file.
struct MemoryFile {
    const char* bytes;
    std::uint64_t size;
    // Never above size, which keeps the subtraction in readMemory() from wrapping.
    std::uint64_t position;
};

MemoryFile& memoryFile(void* opaque) {
    return *static_cast<MemoryFile*>(opaque);
}

// A request past the end is cut short: with 10 bytes, position 8 and a request for 4, it copies 2
// and returns 2.
uLong readMemory(void* opaque, void*, void* target, uLong size) {
    MemoryFile& file = memoryFile(opaque);
    const std::uint64_t count = std::min<std::uint64_t>(size, file.size - file.position);
    std::memcpy(target, file.bytes + file.position, count);
    file.position += count;
    return count;
}

long seekMemory(void* opaque, void*, ZPOS64_T offset, int origin) {
    MemoryFile& file = memoryFile(opaque);
    const std::uint64_t start = origin == ZLIB_FILEFUNC_SEEK_SET   ? 0
                                : origin == ZLIB_FILEFUNC_SEEK_CUR ? file.position
                                                                   : file.size;
    const std::uint64_t position = start + offset;
    // The end itself is a valid position, and minizip seeks there to learn the length. A refused
    // seek leaves the position as it was.
    if (position > file.size)
        return -1;
    file.position = position;
    return 0;
}

// The callbacks get the address of the MemoryFile as their opaque pointer, so it must stay in
// place until the archive is closed. The table itself may be local, since minizip copies it.
unzFile openMemory(MemoryFile& file) {
    zlib_filefunc64_def functions{};
    functions.opaque = &file;
    functions.zopen64_file = [](void* opaque, const void*, int) { return opaque; };
    functions.zread_file = readMemory;
    functions.ztell64_file = [](void* opaque, void*) -> ZPOS64_T { return memoryFile(opaque).position; };
    functions.zseek64_file = seekMemory;
    functions.zclose_file = [](void*, void*) { return 0; };
    functions.zerror_file = [](void*, void*) { return 0; };
    return unzOpen2_64("", &functions);
}

unz_file_info64 currentInfo(unzFile archive) {
    unz_file_info64 info{};
    unzGetCurrentFileInfo64(archive, &info, nullptr, 0, nullptr, 0, nullptr, 0);
    return info;
}

// Asks twice: first for the length of the name, then for its bytes.
std::string currentName(unzFile archive) {
    std::string name(currentInfo(archive).size_filename, '\0');
    const int result =
        unzGetCurrentFileInfo64(archive, nullptr, name.data(), name.size(), nullptr, 0, nullptr, 0);
    return result == UNZ_OK ? name : "";
}

} // namespace

struct ZipEntryInfo {
    unz64_file_pos directoryPosition;
    std::uint64_t uncompressed_size;
};

struct ZipFilePrivate {
    ~ZipFilePrivate() {
        if (_archive)
            unzClose(_archive);
    }

    unzFile _archive = nullptr;
    MemoryFile _memory{};
    std::unordered_map<std::string, ZipEntryInfo> _entries;
};

ZipFile::ZipFile() : _private(std::make_unique<ZipFilePrivate>()) {}

// A file that does not open leaves the handle null and the map empty; fileExists() then answers
// false for every name.
ZipFile::ZipFile(const std::string& zipFile, const std::string& filter) : ZipFile() {
    _private->_archive = unzOpen64(FileUtils::getInstance()->getSuitableFOpen(zipFile).c_str());
    setFilter(filter);
}

std::unique_ptr<ZipFile> ZipFile::createWithBuffer(const void* buffer, std::size_t size) {
    std::unique_ptr<ZipFile> file(new ZipFile);
    return file->initWithBuffer(buffer, size) ? std::move(file) : nullptr;
}

bool ZipFile::initWithBuffer(const void* buffer, std::size_t size) {
    if (!buffer || size == 0)
        return false;
    _private->_memory = {static_cast<const char*>(buffer), size, 0};
    _private->_archive = openMemory(_private->_memory);
    // A null handle from openMemory() makes this false, which is how bytes that are no archive are
    // turned down.
    return setFilter("");
}

ZipFile::~ZipFile() = default;

bool ZipFile::setFilter(const std::string& filter) {
    const unzFile archive = _private->_archive;
    if (!archive)
        return false;
    _private->_entries.clear();
    for (int result = unzGoToFirstFile(archive); result == UNZ_OK; result = unzGoToNextFile(archive)) {
        const std::string name = currentName(archive);
        ZipEntryInfo entry{{}, currentInfo(archive).uncompressed_size};
        // Of two entries with the same name the first stays.
        if (name.starts_with(filter) && unzGetFilePos64(archive, &entry.directoryPosition) == UNZ_OK)
            _private->_entries.try_emplace(name, entry);
    }
    return true;
}

bool ZipFile::fileExists(const std::string& fileName) const {
    return _private->_entries.contains(fileName);
}

// Entries a/b.txt and a/c/d.txt give b.txt and c/ for the folder a. The set sorts the names and
// keeps c/ once, however many entries lie below it.
std::vector<std::string> ZipFile::listFiles(const std::string& dirname) const {
    // The added slash keeps the folder a from matching ab/x.
    const std::string folder = dirname.empty() || dirname.ends_with('/') ? dirname : dirname + "/";
    std::set<std::string> names;
    for (const auto& [path, entry] : _private->_entries) {
        if (!path.starts_with(folder) || path == folder)
            continue;
        const std::string rest = path.substr(folder.size());
        const std::size_t slash = rest.find('/');
        names.insert(slash == std::string::npos ? rest : rest.substr(0, slash + 1));
    }
    return {names.begin(), names.end()};
}

unsigned char* ZipFile::getFileData(const std::string& fileName, std::int64_t* size) {
    Data data;
    ResizableBufferAdapter<Data> buffer(&data);
    const bool read = getFileData(fileName, buffer);
    if (size)
        *size = read ? data.getSize() : 0;
    if (!read)
        return nullptr;
    // Null means a failure, so an empty entry needs a block as well.
    return data.isNull() ? static_cast<unsigned char*>(std::malloc(1)) : data.takeBuffer(nullptr);
}

bool ZipFile::getFileData(const std::string& fileName, ResizableBuffer& buffer) {
    const unzFile archive = _private->_archive;
    const auto known = _private->_entries.find(fileName);
    if (known == _private->_entries.end())
        return false;
    auto& [directoryPosition, size] = known->second;
    // unzReadCurrentFile() returns its count as an int, hence the limit. The tests run in order,
    // so a buffer that cannot grow stops before the archive is touched.
    if (size > std::numeric_limits<int>::max() || !buffer.resize(size) ||
        unzGoToFilePos64(archive, &directoryPosition) != UNZ_OK || unzOpenCurrentFile(archive) != UNZ_OK)
        return false;

    // A failed read is negative and so never equals the size. The close below stands first in its
    // condition because it must happen after a bad read too.
    const int read = unzReadCurrentFile(archive, buffer.buffer(), static_cast<unsigned>(size));
    // Closing compares the checksum.
    const bool whole = unzCloseCurrentFile(archive) == UNZ_OK && read == static_cast<int>(size);
    if (!whole)
        log("the file size is wrong");
    return whole;
}

std::string ZipFile::getFirstFilename() {
    const unzFile archive = _private->_archive;
    return archive && unzGoToFirstFile(archive) == UNZ_OK ? currentName(archive) : "";
}

std::string ZipFile::getNextFilename() {
    const unzFile archive = _private->_archive;
    return archive && unzGoToNextFile(archive) == UNZ_OK ? currentName(archive) : "";
}

// Without an archive the name is empty and the result is minizip's parameter error.
int ZipFile::getCurrentFileInfo(std::string* filename, unz_file_info* info) {
    const unzFile archive = _private->_archive;
    *filename = currentName(archive);
    return unzGetCurrentFileInfo(archive, info, nullptr, 0, nullptr, 0, nullptr, 0);
}

} // namespace engine
