#pragma once

#include <cstddef>
#include <stdexcept>
#include <string_view>
#include <vector>

namespace engine {

class SAXDelegator;

/// Reads XML inside the caller's buffer: expands character references where they stand, ends names, values
/// and texts with a NUL byte there, and hands out pointers to them.
class InPlaceXmlReader {
public:
    struct Error : std::runtime_error {
        Error(const char* message, std::string_view rest) : std::runtime_error(message), where(rest) {}
        std::string_view where;
    };

    /// `context` is passed on to the delegator. The buffer ends in a NUL byte; a length of 0 means up to
    /// there.
    InPlaceXmlReader(char* text, std::size_t length, SAXDelegator& delegator, void* context);

    /// Throws an Error at the first fault.
    void read();

private:
    std::string_view rest() const { return {_at, static_cast<std::size_t>(_end - _at)}; }
    char peek() const { return _at == _end ? '\0' : *_at; }
    [[noreturn]] void fail(const char* message) const { throw Error(message, rest()); }

    void skip(bool (*belongs)(char));
    void skipPast(std::string_view marker);
    void expect(char byte, const char* complaint);

    void readNode();
    void skipDeclaration();
    void readElement();
    void readAttributes();
    void readContents();
    /// Returns the end of the text, which may have become shorter.
    char* readText(char stop);
    char* expandReference(char* target);

    char* _at;
    char* _end;
    SAXDelegator& _delegator;
    void* _context;
    std::vector<const char*> _attributes;
    int _depth = 0;
};

} // namespace engine
