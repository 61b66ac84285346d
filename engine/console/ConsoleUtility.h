#pragma once

#include <string>
#include <sys/types.h>
#include <vector>

namespace engine {

/// What the console's commands take their arguments apart with, and answer with.
class ConsoleUtility {
public:
    /// Remove white space, in place.
    static std::string& ltrim(std::string& text);
    static std::string& rtrim(std::string& text);
    static std::string& trim(std::string& text);
    /// A delimiter at the very end adds no piece; any other may yield an empty one.
    static std::vector<std::string>& split(const std::string& text, char delimiter,
                                           std::vector<std::string>& pieces);
    static std::vector<std::string> split(const std::string& text, char delimiter);
    /// Whether the text is one number and nothing else.
    static bool isFloat(const std::string& text);

    /// Any thread may send, and none waits for a client of a console; the flags are for other sockets.
    /// Returns the number of bytes accepted. The prompt is refused, so that no reply is taken for it.
    static ssize_t sendToConsole(int fd, const void* buffer, std::size_t length, int flags = 0);
    /// A long text is cut.
    static ssize_t mydprintf(int fd, const char* format, ...) __attribute__((format(printf, 2, 3)));
    static void sendPrompt(int fd);

    /// Only while no console listens.
    static void setPrompt(const std::string& prompt) { _prompt = prompt; }
    static const std::string& getPrompt() { return _prompt; }

private:
    static inline std::string _prompt = "> ";
};

} // namespace engine
