#pragma once

#include <cstddef>
#include <cstdio>
#include <mutex>
#include <string>

/// The file of the CSV log. Any thread may call it.
class DataLogger {
public:
    static DataLogger* sharedInstance();

    /// Opens the file when none is open; true when one is open afterwards.
    bool startDataLogging(const std::string& path, const std::string& mode);
    bool getIsLogging();
    /// Whether that is the open file, under whatever name it was opened.
    bool isLoggingTo(const std::string& path);
    void stopDataLogging();

    /// False without a file; a short write closes the log.
    bool logString(const std::string& text);
    bool logBytes(const unsigned char* bytes, std::size_t length);

private:
    void close();

    std::mutex _mutex; // guards the rest
    std::string _path; // of the last file
    std::FILE* _file = nullptr;
};
