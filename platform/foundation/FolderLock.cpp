/*
 * Holds a lock on a folder through an open descriptor, which lives as long as the claim does.
 */
#include "platform/foundation/FolderLock.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace platform {

FolderLock::Result FolderLock::take(const std::string& folder) {
    // A path can come to name another folder, so device and inode are compared, not names.
    struct stat held, named;
    if (_descriptor >= 0 && fstat(_descriptor, &held) == 0 && stat(folder.c_str(), &named) == 0 &&
        held.st_dev == named.st_dev && held.st_ino == named.st_ino)
        return Result::TAKEN;
    release();
    _descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (_descriptor >= 0 && flock(_descriptor, LOCK_EX | LOCK_NB) == 0)
        return Result::TAKEN;
    // Read before release(), since close() may overwrite errno.
    const Result result = errno == EWOULDBLOCK ? Result::HELD_BY_ANOTHER : Result::IMPOSSIBLE;
    release();
    return result;
}

void FolderLock::release() {
    if (_descriptor >= 0)
        close(_descriptor);
    _descriptor = -1;
}

} // namespace platform
