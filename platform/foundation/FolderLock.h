#pragma once

#include <string>

namespace platform {

/// Claims a folder among the programs that ask for it. It writes nothing, so it works on a full disk, and it
/// ends with its process, however that ends.
class FolderLock {
public:
    enum class Result { TAKEN, HELD_BY_ANOTHER, IMPOSSIBLE };

    FolderLock() = default;
    ~FolderLock() { release(); }
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    /// Takes the place of what was held before, which may be an earlier folder of that name. The same folder
    /// is never let go meanwhile.
    Result take(const std::string& folder);

private:
    void release();

    int _descriptor = -1;
};

} // namespace platform
