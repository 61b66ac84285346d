#include "analyser/acquisition/DataLogger.h"

#include "engine/base/Log.h"

#include <sys/stat.h>

DataLogger* DataLogger::sharedInstance() {
    static DataLogger& instance = *new DataLogger;
    return &instance;
}

bool DataLogger::startDataLogging(const std::string& path, const std::string& mode) {
    std::scoped_lock lock(_mutex);
    if (!_file && !path.empty()) {
        _file = std::fopen(path.c_str(), mode.c_str());
        _path = path;
    }
    return _file;
}

bool DataLogger::getIsLogging() {
    std::scoped_lock lock(_mutex);
    return _file;
}

bool DataLogger::isLoggingTo(const std::string& path) {
    std::scoped_lock lock(_mutex);
    struct stat opened, named;
    return _file && fstat(fileno(_file), &opened) == 0 && stat(path.c_str(), &named) == 0 &&
           opened.st_dev == named.st_dev && opened.st_ino == named.st_ino;
}

void DataLogger::stopDataLogging() {
    std::scoped_lock lock(_mutex);
    close();
}

void DataLogger::close() {
    if (_file && std::fclose(_file) != 0)
        engine::log("The end of the data log %s could not be written", _path.c_str());
    _file = nullptr;
}

bool DataLogger::logString(const std::string& text) {
    return logBytes(reinterpret_cast<const unsigned char*>(text.data()), text.size());
}

bool DataLogger::logBytes(const unsigned char* bytes, std::size_t length) {
    std::scoped_lock lock(_mutex);
    if (!_file || !bytes)
        return false;
    // At once, or a crash would take the last rows along and cut the one before them.
    if (std::fwrite(bytes, 1, length, _file) == length && std::fflush(_file) == 0)
        return true;
    close();
    return false;
}
