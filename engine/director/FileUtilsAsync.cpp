/*
 * Gives the file operations a variant that takes a callback and does the work on the pool's thread
 * for files. Each method packs copies of its arguments into a lambda that calls the synchronous
 * overload, and performOperationOffthread queues it together with the callback. Relative names are
 * resolved before queueing in the methods that resolve them at all; the others use the path as it
 * was given.
 */
#include "engine/base/Assert.h"
#include "engine/director/AsyncTaskPool.h"
#include "engine/files/FileUtils.h"

#include <memory>
#include <utility>

namespace engine {

namespace {

/// Runs the operation on the background thread for files and hands its result to the callback.
template <class Operation, class Callback>
void performOperationOffthread(Operation operation, Callback callback) {
    using Result = decltype(operation(*FileUtils::getInstance()));
    // Both lambdas own the result: the task fills it and the callback empties it, so it lives
    // until the later of them is gone. It starts out default-constructed, so an operation's return
    // type must allow that.
    auto result = std::make_shared<Result>();
    // The task asks for the shared instance when it runs and doesn't capture the object on which
    // the method was called. The operation therefore works on FileUtils::getInstance(), even if
    // the call came through another object.
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::FILES,
        [result, callback = std::move(callback)](void*) { callback(std::move(*result)); }, nullptr,
        [result, operation = std::move(operation)] { *result = operation(*FileUtils::getInstance()); });
}

} // namespace

// The path is looked up in the capture, on the calling thread, so a later change to the lookup
// settings doesn't affect a request already queued. The captured string also frees the caller from
// keeping filename alive.
void FileUtils::getStringFromFile(const std::string& filename,
                                  std::function<void(std::string)> callback) const {
    performOperationOffthread([path = fullPathForFilename(filename)](
                                  const FileUtils& files) { return files.getStringFromFile(path); },
                              std::move(callback));
}

void FileUtils::getDataFromFile(const std::string& filename, std::function<void(Data)> callback) const {
    performOperationOffthread([path = fullPathForFilename(filename)](
                                  const FileUtils& files) { return files.getDataFromFile(path); },
                              std::move(callback));
}

// The text is taken by value and moved into the task, so a caller that passes a temporary or moves
// its string in avoids a copy here. fullPath isn't resolved; the bool from the synchronous write
// goes to the callback.
void FileUtils::writeStringToFile(std::string dataStr, const std::string& fullPath,
                                  BoolCallback callback) const {
    performOperationOffthread([text = std::move(dataStr), fullPath](
                                  const FileUtils& files) { return files.writeStringToFile(text, fullPath); },
                              std::move(callback));
}

// Same path as for strings: the task owns the bytes until it is destroyed, so the caller may let
// go of its own at once.
void FileUtils::writeDataToFile(Data data, const std::string& fullPath, BoolCallback callback) const {
    performOperationOffthread([data = std::move(data), fullPath](
                                  const FileUtils& files) { return files.writeDataToFile(data, fullPath); },
                              std::move(callback));
}

// The map is a snapshot. Changes the caller makes to its own map after the call don't reach the
// file.
void FileUtils::writeValueMapToFile(ValueMap dict, const std::string& fullPath, BoolCallback callback) const {
    performOperationOffthread(
        [dict = std::move(dict), fullPath](const FileUtils& files) {
            return files.writeValueMapToFile(dict, fullPath);
        },
        std::move(callback));
}

// As with the map, the task writes the vector as it was at the time of the call.
void FileUtils::writeValueVectorToFile(ValueVector vecData, const std::string& fullPath,
                                       BoolCallback callback) const {
    performOperationOffthread(
        [vector = std::move(vecData), fullPath](const FileUtils& files) {
            return files.writeValueVectorToFile(vector, fullPath);
        },
        std::move(callback));
}

// Resolves the name first, so the background thread only checks the one path that was found.
void FileUtils::isFileExist(const std::string& filename, BoolCallback callback) const {
    performOperationOffthread(
        [path = fullPathForFilename(filename)](const FileUtils& files) { return files.isFileExist(path); },
        std::move(callback));
}

// No lookup is done here, unlike for files, so a relative path has nothing to be resolved against.
// The assertion runs on the calling thread, before anything is queued.
void FileUtils::isDirectoryExist(const std::string& fullPath, BoolCallback callback) const {
    ENGINE_ASSERT(isAbsolutePath(fullPath), "Async isDirectoryExist only accepts absolute file paths");
    performOperationOffthread([fullPath](const FileUtils& files) { return files.isDirectoryExist(fullPath); },
                              std::move(callback));
}

void FileUtils::createDirectory(const std::string& dirPath, BoolCallback callback) const {
    performOperationOffthread([dirPath](const FileUtils& files) { return files.createDirectory(dirPath); },
                              std::move(callback));
}

// The directory is passed on unresolved, whereas removeFile looks its name up first.
void FileUtils::removeDirectory(const std::string& dirPath, BoolCallback callback) const {
    performOperationOffthread([dirPath](const FileUtils& files) { return files.removeDirectory(dirPath); },
                              std::move(callback));
}

void FileUtils::removeFile(const std::string& filepath, BoolCallback callback) const {
    performOperationOffthread(
        [path = fullPathForFilename(filepath)](const FileUtils& files) { return files.removeFile(path); },
        std::move(callback));
}

// Captures all three strings by copy, since the references may be gone when the task runs. Neither
// name is resolved here; joining them with path is left to the synchronous overload.
void FileUtils::renameFile(const std::string& path, const std::string& oldname, const std::string& name,
                           BoolCallback callback) const {
    performOperationOffthread(
        [path, oldname, name](const FileUtils& files) { return files.renameFile(path, oldname, name); },
        std::move(callback));
}

// Takes two complete paths, so source and destination may lie in different directories.
void FileUtils::renameFile(const std::string& oldfullpath, const std::string& newfullpath,
                           BoolCallback callback) const {
    performOperationOffthread(
        [oldfullpath, newfullpath](const FileUtils& files) {
            return files.renameFile(oldfullpath, newfullpath);
        },
        std::move(callback));
}

void FileUtils::getFileSize(const std::string& filepath, std::function<void(std::int64_t)> callback) const {
    performOperationOffthread(
        [path = fullPathForFilename(filepath)](const FileUtils& files) {
            // A name that resolves to an empty path reports size 0 without asking the file system.
            return path.empty() ? 0 : files.getFileSize(path);
        },
        std::move(callback));
}

// Directories are resolved by their own lookup, fullPathForDirectory, again before queueing. The
// name differs from the synchronous listFiles, which the task calls.
void FileUtils::listFilesAsync(const std::string& dirPath, ListCallback callback) const {
    performOperationOffthread(
        [path = fullPathForDirectory(dirPath)](const FileUtils& files) { return files.listFiles(path); },
        std::move(callback));
}

void FileUtils::listFilesRecursivelyAsync(const std::string& dirPath, ListCallback callback) const {
    performOperationOffthread(
        [path = fullPathForDirectory(dirPath)](const FileUtils& files) {
            // The synchronous version fills a list through a pointer. Returning a local list lets
            // performOperationOffthread deduce the result type and hand it on as it does for the
            // others.
            std::vector<std::string> list;
            files.listFilesRecursively(path, &list);
            return list;
        },
        std::move(callback));
}

} // namespace engine
