/*
 * Formats text, converts it between the UTF encodings, and classifies, trims and splits
 * characters. The converters share one template that writes to a working buffer and replaces the
 * output only on success. The tests for white space and CJK search small tables of ranges, and the
 * trimming functions build on the white space test. StringUTF8 cuts a text into one string per
 * character, so its positions count characters, not bytes.
 */
#include "engine/base/StringUtils.h"

#include "engine/base/ConvertUTF.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace engine {

constinit const std::string STD_STRING_EMPTY;

namespace StringUtils {

std::string format(const char* format, ...) {
    std::string text(512, '\0');
    for (;;) {
        // vsnprintf uses up the argument list, so each pass starts a new one.
        va_list arguments;
        va_start(arguments, format);
        const int length = std::vsnprintf(text.data(), text.size() + 1, format, arguments);
        va_end(arguments);
        if (length < 0)
            return {};
        // The length excludes the terminator, for which std::string has room beyond its size. A
        // text of 600 characters does not fit the first 512, so the buffer grows to 600 and the
        // second pass succeeds.
        const bool isWhole = static_cast<std::size_t>(length) <= text.size();
        text.resize(static_cast<std::size_t>(length));
        if (isWhole)
            return text;
    }
}

template <class From, class To>
static bool utfConvert(const std::basic_string<From>& from, std::basic_string<To>& to,
                       ConversionResult (*converter)(const From**, const From*, To**, To*, ConversionFlags)) {
    // No character takes more than four bytes in any encoding.
    std::basic_string<To> working(from.size() * 4 / sizeof(To), 0);
    const From* source = from.data();
    To* target = working.data();
    if (converter(&source, source + from.size(), &target, target + working.size(), strictConversion) !=
        conversionOK)
        return false;
    // The converter has moved target past the last unit written, so the distance is the real
    // length. The buffer had room for the worst case, such as six UTF-16 units for three bytes.
    working.resize(static_cast<std::size_t>(target - working.data()));
    to = std::move(working);
    return true;
}

bool UTF8ToUTF16(const std::string& utf8, std::u16string& outUtf16) {
    return utfConvert(utf8, outUtf16, ConvertUTF8toUTF16);
}

bool UTF8ToUTF32(const std::string& utf8, std::u32string& outUtf32) {
    return utfConvert(utf8, outUtf32, ConvertUTF8toUTF32);
}

bool UTF16ToUTF8(const std::u16string& utf16, std::string& outUtf8) {
    return utfConvert(utf16, outUtf8, ConvertUTF16toUTF8);
}

bool UTF16ToUTF32(const std::u16string& utf16, std::u32string& outUtf32) {
    return utfConvert(utf16, outUtf32, ConvertUTF16toUTF32);
}

bool UTF32ToUTF8(const std::u32string& utf32, std::string& outUtf8) {
    return utfConvert(utf32, outUtf8, ConvertUTF32toUTF8);
}

bool UTF32ToUTF16(const std::u32string& utf32, std::u16string& outUtf16) {
    return utfConvert(utf32, outUtf16, ConvertUTF32toUTF16);
}

std::string getValidUTF8(const std::string& bytes) {
    const auto startsCharacter = [](char byte) { return (byte & 0xC0) != 0x80; };
    const char* const end = bytes.data() + bytes.size();
    std::string text;
    for (const char* position = bytes.data(); position != end;) {
        if (isLegalUTF8Sequence(position, end)) {
            const int length = getNumBytesForUTF8(*position);
            text.append(position, length);
            position += length;
        } else {
            text += "\uFFFD";
            // Skips the continuation bytes (10xxxxxx) after the bad byte, so one run gives a
            // single U+FFFD; starting at position + 1 guarantees progress. The bytes 41 80 80 42
            // become A, U+FFFD, B.
            position = std::find_if(position + 1, end, startsCharacter);
        }
    }
    return text;
}

std::int64_t getCharacterCountInUTF8String(const std::string& utf8) {
    return getUTF8StringLength(utf8.c_str());
}

std::vector<char16_t> getChar16VectorFromUTF16String(const std::u16string& utf16) {
    return {utf16.begin(), utf16.end()};
}

int getIndexOfLastNotChar16(const std::vector<char16_t>& units, char16_t c) {
    const auto last = std::find_if(units.rbegin(), units.rend(), [c](char16_t unit) { return unit != c; });
    // The difference counts the units up to and including the match: for {a, b, c, c} and c it is
    // 2, which gives index 1. Without a match it is 0, which gives -1.
    return static_cast<int>(units.rend() - last) - 1;
}

namespace {

struct Range {
    char32_t first;
    char32_t last;
};

template <std::size_t count>
bool isIn(const Range (&ranges)[count], char32_t ch) {
    return std::any_of(ranges, ranges + count, [ch](Range r) { return r.first <= ch && ch <= r.last; });
}

template <class Unit>
void trimEnd(std::vector<Unit>& units) {
    // base() points just behind the last unit that is not white space. For white space alone it is
    // begin(), and everything goes.
    const auto last = std::find_if_not(units.rbegin(), units.rend(), isUnicodeSpace);
    units.erase(last.base(), units.end());
}

} // namespace

bool isUnicodeSpace(char32_t ch) {
    static constexpr Range SPACES[] = {
        {0x0009, 0x000D}, {0x0020, 0x0020}, {0x0085, 0x0085}, {0x00A0, 0x00A0}, {0x1680, 0x1680},
        {0x2000, 0x200A}, {0x2028, 0x2029}, {0x202F, 0x202F}, {0x205F, 0x205F}, {0x3000, 0x3000},
    };
    return isIn(SPACES, ch);
}

bool isCJKUnicode(char32_t ch) {
    static constexpr Range CJK[] = {
        {0x2E80, 0x2FDF}, {0x2FF0, 0x9FBF}, {0xAC00, 0xD7AF},
        {0xF900, 0xFAFF}, {0xFE30, 0xFE4F}, {0x1F004, 0x1F682},
    };
    return isIn(CJK, ch);
}

bool isUnicodeNonBreaking(char32_t ch) {
    return ch == 0x00A0 || ch == 0x2007 || ch == 0x202F || ch == 0x2060;
}

void trimUTF16Vector(std::vector<char16_t>& units) {
    trimEnd(units);
}
void trimUTF32Vector(std::vector<char32_t>& units) {
    trimEnd(units);
}

void StringUTF8::replace(const std::string& utf8) {
    _chars.clear();
    const char* position = utf8.c_str();
    // A count of 0 for text that is not empty marks it as ill-formed. Checking the whole text
    // first lets the loop below take each length from the lead byte.
    if (*position && getUTF8StringLength(position) == 0) {
        log("Bad utf-8 set string: %s", position);
        return;
    }
    while (*position) {
        const int length = getNumBytesForUTF8(*position);
        _chars.push_back({std::string(position, static_cast<std::size_t>(length))});
        position += length;
    }
}

std::string StringUTF8::getAsCharSequence(std::size_t pos, std::size_t len) const {
    std::string text;
    // Comparing i - pos with len avoids pos + len, which could overflow with the default len.
    for (std::size_t i = pos; i < _chars.size() && i - pos < len; ++i)
        text += _chars[i].bytes;
    return text;
}

bool StringUTF8::deleteChar(std::size_t pos) {
    if (pos >= _chars.size())
        return false;
    _chars.erase(_chars.begin() + static_cast<std::ptrdiff_t>(pos));
    return true;
}

bool StringUTF8::insert(std::size_t pos, const StringUTF8& other) {
    if (pos > _chars.size())
        return false;
    const std::vector<CharUTF8> inserted = other._chars; // other may be this list
    _chars.insert(_chars.begin() + static_cast<std::ptrdiff_t>(pos), inserted.begin(), inserted.end());
    return true;
}

} // namespace StringUtils
} // namespace engine
