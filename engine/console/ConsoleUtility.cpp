#include "engine/console/ConsoleUtility.h"

#include "engine/console/ConsoleClient.h"

#include <algorithm>
#include <cctype>
#include <cstdarg>
#include <cstdio>
#include <sstream>

namespace engine {

namespace {

constexpr int LONGEST_REPLY = 16385;

bool isSpace(unsigned char c) {
    return std::isspace(c);
}

std::size_t sendBytes(int fd, std::string_view bytes, int flags) {
    if (const auto client = ConsoleClient::find(fd))
        return client->send(bytes) ? bytes.size() : 0;
    return ConsoleClient::sendPieces(fd, bytes, flags);
}

} // namespace

std::string& ConsoleUtility::ltrim(std::string& text) {
    text.erase(text.begin(), std::find_if_not(text.begin(), text.end(), isSpace));
    return text;
}

std::string& ConsoleUtility::rtrim(std::string& text) {
    text.erase(std::find_if_not(text.rbegin(), text.rend(), isSpace).base(), text.end());
    return text;
}

std::string& ConsoleUtility::trim(std::string& text) {
    return ltrim(rtrim(text));
}

std::vector<std::string>& ConsoleUtility::split(const std::string& text, char delimiter,
                                                std::vector<std::string>& pieces) {
    std::istringstream stream(text);
    for (std::string piece; std::getline(stream, piece, delimiter);)
        pieces.push_back(piece);
    return pieces;
}

std::vector<std::string> ConsoleUtility::split(const std::string& text, char delimiter) {
    std::vector<std::string> pieces;
    split(text, delimiter, pieces);
    return pieces;
}

bool ConsoleUtility::isFloat(const std::string& text) {
    std::istringstream stream(text);
    float number = 0;
    return stream >> std::noskipws >> number && stream.eof();
}

ssize_t ConsoleUtility::sendToConsole(int fd, const void* buffer, std::size_t length, int flags) {
    const std::string_view bytes(static_cast<const char*>(buffer), length);
    if (bytes == _prompt) {
        std::fputs("bad parameter error: a buffer is the prompt string.\n", stderr);
        return 0;
    }
    return static_cast<ssize_t>(sendBytes(fd, bytes, flags));
}

ssize_t ConsoleUtility::mydprintf(int fd, const char* format, ...) {
    char text[LONGEST_REPLY + 1];
    va_list arguments;
    va_start(arguments, format);
    const int length = std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    return sendToConsole(fd, text, static_cast<std::size_t>(std::clamp(length, 0, LONGEST_REPLY)));
}

void ConsoleUtility::sendPrompt(int fd) {
    sendBytes(fd, _prompt, 0);
}

} // namespace engine
