#include "platform/foundation/FolderLock.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace platform {

FolderLock::Result FolderLock::take(const std::string& folder) {
    release();
    _descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (_descriptor >= 0 && flock(_descriptor, LOCK_EX | LOCK_NB) == 0)
        return Result::TAKEN;
    return errno == EWOULDBLOCK ? Result::HELD_BY_ANOTHER : Result::IMPOSSIBLE;
}

void FolderLock::release() {
    if (_descriptor >= 0)
        close(_descriptor);
    _descriptor = -1;
}

} // namespace platform
