/*
 * Writes the new content to a temporary file beside the old one, then renames it over the old
 * name, so that a reader finds either content whole.
 */
#include "platform/foundation/AtomicFile.h"

#include <atomic>
#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

namespace platform {

namespace {

bool writeAll(int file, const char* bytes, std::size_t size) {
    while (size > 0) {
        const ssize_t written = write(file, bytes, size);
        if (written < 0)
            return false;
        // write() may take fewer bytes than it was given. If it takes 6 of 10, the loop goes on
        // with the last 4.
        bytes += written;
        size -= static_cast<std::size_t>(written);
    }
    return true;
}

} // namespace

bool replaceFile(const std::string& path, const char* bytes, std::size_t size) {
    static std::atomic<unsigned> serial = 0; // other threads may be writing the same file
    const std::string temporary = path + "." + std::to_string(getpid()) + "-" + std::to_string(++serial);
    const int file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (file < 0)
        return false;

    // The bytes must be on the disk before the rename, or a crash could leave the name on an
    // incomplete file.
    const bool written = writeAll(file, bytes, size) && fsync(file) == 0;
    const bool closed = close(file) == 0;
    if (written && closed && std::rename(temporary.c_str(), path.c_str()) == 0)
        return true;
    std::remove(temporary.c_str());
    return false;
}

} // namespace platform
