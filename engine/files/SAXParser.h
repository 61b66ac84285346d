#pragma once

#include <cstddef>
#include <string>

namespace engine {

/// Receives what a SAXParser reads. `ctx` is the parser.
class SAXDelegator {
public:
    virtual ~SAXDelegator() = default;
    /// `atts` holds name, value, name, value and so on, and a null pointer at the end.
    virtual void startElement(void* ctx, const char* name, const char** atts) = 0;
    virtual void endElement(void* ctx, const char* name) = 0;
    virtual void textHandler(void* ctx, const char* text, std::size_t len) = 0;
};

/// Reads XML and tells its delegator about every element and every run of text, in the order of the document.
class SAXParser {
public:
    bool init(const char* encoding);
    void setDelegator(SAXDelegator* delegator) { _delegator = delegator; }

    /// False for malformed XML; what came before the fault has been reported.
    bool parse(const char* xmlData, std::size_t dataLength);
    bool parse(const std::string& filename);

    /// Reads without copying and writes into the buffer while it does. The buffer ends in a NUL byte; a
    /// length of 0 means that only this byte ends the text. Closing tags are not compared with the opening
    /// ones, and CDATA sections are left out.
    bool parseIntrusive(char* xmlData, std::size_t dataLength);

private:
    SAXDelegator* _delegator = nullptr;
};

} // namespace engine
