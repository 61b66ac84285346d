#pragma once

#include <array>
#include <ctime>
#include <string>

/// The time of day as std::strftime prints it. The default is the stamp in the names of the user's files.
inline std::string getLocalTime(const char* format = "%Y%m%d_%H%M%S", std::time_t when = std::time(nullptr)) {
    std::tm time{};
    localtime_r(&when, &time);
    std::array<char, 64> text;
    return {text.data(), std::strftime(text.data(), text.size(), format, &time)};
}
