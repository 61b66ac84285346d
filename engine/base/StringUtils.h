#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <string>
#include <vector>

namespace engine {

/// What functions return that give a string by reference and have none.
extern const std::string STD_STRING_EMPTY;

namespace StringUtils {

/// Formats like printf.
std::string format(const char* format, ...) __attribute__((format(printf, 1, 2)));

// Ill-formed text gives false and leaves the output alone.
bool UTF8ToUTF16(const std::string& utf8, std::u16string& outUtf16);
bool UTF8ToUTF32(const std::string& utf8, std::u32string& outUtf32);
bool UTF16ToUTF8(const std::u16string& utf16, std::string& outUtf8);
bool UTF16ToUTF32(const std::u16string& utf16, std::u32string& outUtf32);
bool UTF32ToUTF8(const std::u32string& utf32, std::string& outUtf8);
bool UTF32ToUTF16(const std::u32string& utf32, std::u16string& outUtf16);

/// The text with U+FFFD in place of what is ill-formed, as network names may be.
std::string getValidUTF8(const std::string& bytes);

/// 0 for ill-formed text.
std::int64_t getCharacterCountInUTF8String(const std::string& utf8);
std::vector<char16_t> getChar16VectorFromUTF16String(const std::u16string& utf16);
/// The index of the last unit that is not c, or -1.
int getIndexOfLastNotChar16(const std::vector<char16_t>& units, char16_t c);

bool isUnicodeSpace(char32_t ch);
bool isCJKUnicode(char32_t ch);
bool isUnicodeNonBreaking(char32_t ch);

// Remove the white space at the end.
void trimUTF16Vector(std::vector<char16_t>& units);
void trimUTF32Vector(std::vector<char32_t>& units);

/// A UTF-8 text as a list of its characters. Ill-formed text is logged and gives an empty list.
class StringUTF8 {
public:
    struct CharUTF8 {
        std::string bytes;

        bool isASCII() const { return bytes.size() == 1; }
    };

    StringUTF8() = default;
    explicit StringUTF8(const std::string& utf8) { replace(utf8); }

    void replace(const std::string& utf8);
    std::size_t length() const { return _chars.size(); }

    /// The text of at most len characters from pos on.
    std::string getAsCharSequence(std::size_t pos = 0,
                                  std::size_t len = std::numeric_limits<std::size_t>::max()) const;

    // False, and nothing changed, when there is no such position.
    bool deleteChar(std::size_t pos);
    bool insert(std::size_t pos, const std::string& utf8) { return insert(pos, StringUTF8(utf8)); }
    bool insert(std::size_t pos, const StringUTF8& other);

    std::vector<CharUTF8>& getString() { return _chars; }
    const std::vector<CharUTF8>& getString() const { return _chars; }

private:
    std::vector<CharUTF8> _chars;
};

} // namespace StringUtils
} // namespace engine
