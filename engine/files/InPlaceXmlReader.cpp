/*
 * Parses XML by recursive descent and reports it to a delegator while it reads, without building a
 * tree. One position moves forward through the buffer: readElement reads the attributes, reports
 * the start, lets readContents handle text and nested nodes, and reports the end. NUL bytes are
 * written over markup, so each method must have read a byte, or saved it, before it is
 * overwritten. Any fault leaves through fail as an exception.
 */
#include "engine/files/InPlaceXmlReader.h"

#include "engine/base/StringUtils.h"
#include "engine/files/SAXParser.h"

#include <algorithm>
#include <cstring>
#include <string>
#include <utility>

namespace engine {

namespace {

// Every nested element takes a round of readElement, readContents and readNode on the call stack,
// which this limit bounds. Level 500 is still read, level 501 fails.
constexpr int MAX_DEPTH = 500;

bool isOneOf(char byte, std::string_view bytes) {
    return bytes.find(byte) != std::string_view::npos;
}

// The NUL byte that ends the text belongs to no class.
bool isWhitespace(char byte) {
    return isOneOf(byte, " \t\r\n");
}
bool isElementNameByte(char byte) {
    return byte && !isWhitespace(byte) && !isOneOf(byte, "/>?");
}
bool isAttributeNameByte(char byte) {
    return byte && !isWhitespace(byte) && !isOneOf(byte, "!/<=>?");
}

/// The value of a hexadecimal digit, -1 for any other byte.
int digitValue(char byte) {
    if (byte >= '0' && byte <= '9')
        return byte - '0';
    // Setting this bit turns capitals into small letters: 'F' is 0x46, becomes 0x66, which is 'f',
    // and yields 15.
    const char lower = static_cast<char>(byte | 0x20);
    return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

} // namespace

InPlaceXmlReader::InPlaceXmlReader(char* text, std::size_t length, SAXDelegator& delegator, void* context)
    : _at(text),
      _end(text + (length > 0 ? strnlen(text, length) : std::strlen(text))),
      _delegator(delegator),
      _context(context) {
    _attributes.reserve(64);
}

void InPlaceXmlReader::read() {
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (rest().starts_with(byteOrderMark))
        _at += byteOrderMark.size();
    for (skip(isWhitespace); _at != _end; skip(isWhitespace)) {
        expect('<', "expected <");
        readNode();
    }
}

// Ends at the end of the text without a check of its own, because peek gives NUL there and no
// class may contain NUL.
void InPlaceXmlReader::skip(bool (*belongs)(char)) {
    while (belongs(peek()))
        ++_at;
}

void InPlaceXmlReader::skipPast(std::string_view marker) {
    const std::size_t position = rest().find(marker);
    if (position == std::string_view::npos)
        fail("unexpected end of data");
    _at += position + marker.size();
}

void InPlaceXmlReader::expect(char byte, const char* complaint) {
    if (peek() != byte)
        fail(complaint);
    ++_at;
}

void InPlaceXmlReader::readNode() {
    if (peek() == '?')
        skipPast("?>");
    else if (peek() == '!')
        skipDeclaration();
    else
        readElement();
}

void InPlaceXmlReader::skipDeclaration() {
    for (const auto& [start, end] : {std::pair("!--", "-->"), std::pair("![CDATA[", "]]>")}) {
        if (rest().starts_with(start)) {
            // The start is passed before the search, so its dashes cannot serve as the end too:
            // "<!-->" is an unfinished comment.
            _at += std::strlen(start);
            skipPast(end);
            return;
        }
    }
    // A document type may hold declarations of its own in brackets.
    for (int brackets = 0; brackets > 0 || peek() != '>'; ++_at) {
        if (_at == _end)
            fail("unexpected end of data");
        brackets += *_at == '[' ? 1 : *_at == ']' ? -1 : 0;
    }
    ++_at;
}

void InPlaceXmlReader::readElement() {
    if (++_depth > MAX_DEPTH)
        fail("elements nested too deeply");
    char* const name = _at;
    skip(isElementNameByte);
    char* const nameEnd = _at;
    if (nameEnd == name)
        fail("expected element name");
    readAttributes();

    // In "<a>" the byte behind the name is the '>' that is still to be read, so it is put back
    // after the call.
    const char behindName = std::exchange(*nameEnd, '\0');
    _delegator.startElement(_context, name, _attributes.data());
    *nameEnd = behindName;

    const bool empty = peek() == '/';
    if (empty)
        ++_at;
    expect('>', "expected >");
    if (!empty)
        readContents();
    *nameEnd = '\0';
    // The name is ended once more for this call, now for good, as the byte behind it has been
    // read.
    _delegator.endElement(_context, name);
    --_depth;
}

void InPlaceXmlReader::readAttributes() {
    // The vector is shared by all elements, so the array given to startElement holds only until
    // the next element is read.
    _attributes.clear();
    for (skip(isWhitespace); isAttributeNameByte(peek()); skip(isWhitespace)) {
        _attributes.push_back(_at);
        skip(isAttributeNameByte);
        char* const nameEnd = _at;
        skip(isWhitespace);
        // The name can be ended only after this, since in a="1" the NUL byte replaces the '='
        // itself. The closing quote of the value is treated likewise.
        expect('=', "expected =");
        *nameEnd = '\0';

        skip(isWhitespace);
        const char quote = peek();
        if (quote != '\'' && quote != '"')
            fail("expected ' or \"");
        _attributes.push_back(++_at);
        char* const valueEnd = readText(quote);
        expect(quote, "expected ' or \"");
        *valueEnd = '\0';
    }
    _attributes.push_back(nullptr);
}

void InPlaceXmlReader::readContents() {
    for (;;) {
        char* const start = _at;
        // Blanks between tags are not reported. Text with anything else in it is read again from
        // the start, so " hi " keeps its blanks.
        skip(isWhitespace);
        char stop = peek();
        if (stop != '<' && stop != '\0') {
            _at = start;
            char* const textEnd = readText('<');
            stop = peek(); // the NUL byte may take its place
            *textEnd = '\0';
            _delegator.textHandler(_context, start, static_cast<std::size_t>(textEnd - start));
        }
        if (stop != '<')
            fail("unexpected end of data");
        // Steps over the '<' by position, as the byte may already be NUL; that is why the checks
        // use the saved one.
        ++_at;
        if (peek() == '/')
            break;
        readNode();
    }
    ++_at;
    skip(isElementNameByte);
    skip(isWhitespace);
    expect('>', "expected >");
}

// The write position never overtakes the read position, because no reference is shorter than the
// character it stands for. "a&lt;b" shrinks to "a<b" inside its own space.
char* InPlaceXmlReader::readText(char stop) {
    char* target = _at;
    while (_at != _end && *_at != stop) {
        if (*_at == '&')
            target = expandReference(target);
        else
            *target++ = *_at++;
    }
    return target;
}

char* InPlaceXmlReader::expandReference(char* target) {
    constexpr std::pair<std::string_view, char> named[] = {
        {"&amp;", '&'}, {"&apos;", '\''}, {"&quot;", '"'}, {"&gt;", '>'}, {"&lt;", '<'}};
    for (const auto& [reference, byte] : named) {
        if (rest().starts_with(reference)) {
            _at += reference.size();
            *target = byte;
            return target + 1;
        }
    }
    // An ampersand that starts no known reference is kept as plain text. Expanded bytes are not
    // read again, so "&amp;lt;" ends as "&lt;".
    if (!rest().starts_with("&#")) {
        *target = *_at++;
        return target + 1;
    }

    _at += 2;
    const int base = peek() == 'x' ? 16 : 10;
    if (base == 16)
        ++_at;
    int code = 0;
    for (int digit = digitValue(peek()); digit >= 0; digit = digitValue(peek())) {
        constexpr int beyondUnicode = 0x110000;
        // "&#x41;" gives 4 * 16 + 1 = 65, the letter A. The cap, one above the last code point,
        // keeps long digit runs from overflowing an int.
        code = std::min(code * base + digit, beyondUnicode);
        ++_at;
    }
    expect(';', "expected ;");
    std::string character;
    if (!StringUtils::UTF32ToUTF8(std::u32string(1, static_cast<char32_t>(code)), character))
        fail("invalid numeric character entity");
    return std::copy(character.begin(), character.end(), target);
}

} // namespace engine
