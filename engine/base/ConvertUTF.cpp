/*
 * Converts text between UTF-8, UTF-16 and UTF-32 and checks UTF-8. The public conversions share
 * one template, which reads a character, checks it and writes it; the pointer types choose the
 * overloads of read and write. The caller's source and target pointers move on only past
 * characters that are dealt with, so after an early return they show where to go on. The flags
 * decide whether faulty characters stop or mark the conversion, or are let through or replaced.
 */
#include "engine/base/ConvertUTF.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <type_traits>

namespace engine {

namespace {

constexpr char32_t LAST_CHARACTER = 0x10FFFF;
constexpr char32_t REPLACEMENT = 0xFFFD;

bool isHighSurrogate(char32_t ch) {
    return ch >= 0xD800 && ch <= 0xDBFF;
}
bool isLowSurrogate(char32_t ch) {
    return ch >= 0xDC00 && ch <= 0xDFFF;
}
bool isSurrogate(char32_t ch) {
    return isHighSurrogate(ch) || isLowSurrogate(ch);
}

/// Rules out overlong forms, surrogates and what lies above the last character.
bool isLegalUTF8(const char* source, int length) {
    const auto byte = [&](int i) { return static_cast<std::uint8_t>(source[i]); };
    const std::uint8_t lead = byte(0);
    // A stray continuation byte such as 0x80 also comes with length 1 and fails here.
    if (length == 1)
        return lead < 0x80;
    // 0xC0 and 0xC1 could only begin overlong forms of ASCII, and leads above 0xF4 would exceed
    // the last character. This also rules out lengths of 5 and 6.
    if (lead < 0xC2 || lead > 0xF4)
        return false;
    // Four leads narrow the second byte. After 0xE0 or 0xF0 a lower one would make a character
    // that fits a shorter form; after 0xED a higher one would make a surrogate, and after 0xF4 a
    // character above 0x10FFFF.
    const std::uint8_t lowest = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    const std::uint8_t highest = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    return byte(1) >= lowest && byte(1) <= highest &&
           std::all_of(source + 2, source + length, [](char c) { return (c & 0xC0) == 0x80; });
}

// Each reads one character and steps behind it, unless the result is not conversionOK.

ConversionResult read(const char*& source, const char* end, ConversionFlags, char32_t& ch) {
    const int length = getNumBytesForUTF8(*source);
    // Has to come before the check of the bytes, which reads the whole length. The source stays at
    // the cut-off character, so the caller can add the rest and try again.
    if (length > end - source)
        return sourceExhausted;
    if (!isLegalUTF8(source, length))
        return sourceIllegal;
    ch = static_cast<std::uint8_t>(*source);
    // Strips the length marks from the lead byte: for length 3 the mask is 0x0F. The bytes E2 82
    // AC then build up as 0x2, 0x82 and 0x20AC.
    if (length > 1)
        ch &= 0x7F >> length;
    for (int i = 1; i < length; ++i)
        ch = ch << 6 | (source[i] & 0x3F);
    source += length;
    return conversionOK;
}

ConversionResult read(const char16_t*& source, const char16_t* end, ConversionFlags flags, char32_t& ch) {
    ch = *source;
    if (isHighSurrogate(ch)) {
        // The other half may still be to come, so this counts as cut off and not as illegal,
        // whatever the flags.
        if (source + 1 == end)
            return sourceExhausted;
        if (isLowSurrogate(source[1])) {
            // Each half carries 10 bits above 0x10000: D83D DE00 gives 0xF400 + 0x200 + 0x10000 =
            // 0x1F600.
            ch = ((ch - 0xD800) << 10) + (source[1] - 0xDC00) + 0x10000;
            source += 2;
            return conversionOK;
        }
    }
    // A surrogate without its partner. Unless the flags are strict, it passes as a character of
    // its own.
    if (isSurrogate(ch) && flags == strictConversion)
        return sourceIllegal;
    ++source;
    return conversionOK;
}

ConversionResult read(const char32_t*& source, const char32_t*, ConversionFlags flags, char32_t& ch) {
    ch = *source;
    if (isSurrogate(ch) && flags == strictConversion)
        return sourceIllegal;
    ++source;
    return conversionOK;
}

// Each writes one character and steps behind it; false when there is no room.

bool write(char32_t ch, char*& target, const char* end) {
    const int length = ch < 0x80 ? 1 : ch < 0x800 ? 2 : ch < 0x10000 ? 3 : 4;
    if (end - target < length)
        return false;
    // Fills from the back, six bits at a time, so that what is left of ch belongs in the lead
    // byte. 0x20AC writes AC, then 82, and leaves 2 for the lead E2.
    for (int i = length - 1; i > 0; --i, ch >>= 6)
        target[i] = static_cast<char>(0x80 | (ch & 0x3F));
    constexpr char32_t LENGTH_MARKS[] = {0, 0, 0xC0, 0xE0, 0xF0};
    target[0] = static_cast<char>(LENGTH_MARKS[length] | ch);
    target += length;
    return true;
}

bool write(char32_t ch, char16_t*& target, const char16_t* end) {
    const int length = ch < 0x10000 ? 1 : 2;
    if (end - target < length)
        return false;
    if (length == 2) {
        *target++ = static_cast<char16_t>(0xD800 + ((ch - 0x10000) >> 10));
        // The first half took the upper 10 bits, this one takes the lower: 0x1F600 becomes D83D
        // DE00.
        ch = 0xDC00 + ((ch - 0x10000) & 0x3FF);
    }
    *target++ = static_cast<char16_t>(ch);
    return true;
}

bool write(char32_t ch, char32_t*& target, const char32_t* end) {
    if (target == end)
        return false;
    *target++ = ch;
    return true;
}

template <class From, class To>
ConversionResult convert(const From** sourceStart, const From* sourceEnd, To** targetStart, To* targetEnd,
                         ConversionFlags flags) {
    constexpr bool toUTF16 = std::is_same_v<To, char16_t>;
    ConversionResult result = conversionOK;
    while (*sourceStart < sourceEnd) {
        // Reading moves a copy, so the caller's pointer stays before the character until it has
        // been written.
        const From* next = *sourceStart;
        char32_t ch;
        const ConversionResult reading = read(next, sourceEnd, flags, ch);
        if (reading != conversionOK)
            return reading;
        // Only UTF-32 input can get here, as legal UTF-8 and surrogate pairs end at 0x10FFFF.
        // Towards UTF-16 strict flags leave the character out and report it, others replace it
        // silently; the other targets get the replacement and the report.
        if (ch > LAST_CHARACTER) {
            // Reported in the end only: what follows is converted still.
            if (!toUTF16 || flags == strictConversion)
                result = sourceIllegal;
            if (toUTF16 && flags == strictConversion) {
                *sourceStart = next;
                continue;
            }
            ch = REPLACEMENT;
        } else if (toUTF16 && isSurrogate(ch)) {
            // In UTF-16 a lone surrogate could join its neighbour into a different character. It
            // comes from UTF-32 without strict flags, as strict reading has refused it already.
            ch = REPLACEMENT;
        }
        if (!write(ch, *targetStart, targetEnd))
            return targetExhausted;
        *sourceStart = next;
    }
    return result;
}

} // namespace

ConversionResult ConvertUTF8toUTF16(const char** sourceStart, const char* sourceEnd, char16_t** targetStart,
                                    char16_t* targetEnd, ConversionFlags flags) {
    return convert(sourceStart, sourceEnd, targetStart, targetEnd, flags);
}

ConversionResult ConvertUTF8toUTF32(const char** sourceStart, const char* sourceEnd, char32_t** targetStart,
                                    char32_t* targetEnd, ConversionFlags flags) {
    return convert(sourceStart, sourceEnd, targetStart, targetEnd, flags);
}

ConversionResult ConvertUTF16toUTF8(const char16_t** sourceStart, const char16_t* sourceEnd,
                                    char** targetStart, char* targetEnd, ConversionFlags flags) {
    return convert(sourceStart, sourceEnd, targetStart, targetEnd, flags);
}

ConversionResult ConvertUTF16toUTF32(const char16_t** sourceStart, const char16_t* sourceEnd,
                                     char32_t** targetStart, char32_t* targetEnd, ConversionFlags flags) {
    return convert(sourceStart, sourceEnd, targetStart, targetEnd, flags);
}

ConversionResult ConvertUTF32toUTF8(const char32_t** sourceStart, const char32_t* sourceEnd,
                                    char** targetStart, char* targetEnd, ConversionFlags flags) {
    return convert(sourceStart, sourceEnd, targetStart, targetEnd, flags);
}

ConversionResult ConvertUTF32toUTF16(const char32_t** sourceStart, const char32_t* sourceEnd,
                                     char16_t** targetStart, char16_t* targetEnd, ConversionFlags flags) {
    return convert(sourceStart, sourceEnd, targetStart, targetEnd, flags);
}

bool isLegalUTF8Sequence(const char* source, const char* end) {
    // Must come first, since the length is read from the first byte.
    if (source >= end)
        return false;
    const int length = getNumBytesForUTF8(*source);
    return length <= end - source && isLegalUTF8(source, length);
}

// Leaves the source at the first illegal or cut-off sequence, or at the end if there is none.
// Empty text is legal.
bool isLegalUTF8String(const char** source, const char* end) {
    while (isLegalUTF8Sequence(*source, end))
        *source += getNumBytesForUTF8(**source);
    return *source == end;
}

int getNumBytesForUTF8(char leadByte) {
    // The ones at the top of a lead byte give its length: 0xE2 is 11100010, so 3. ASCII has none
    // and is raised to 1; 0xFF has 8 and is cut to 6. The result doesn't say that the byte is
    // legal.
    return std::clamp(std::countl_one(static_cast<std::uint8_t>(leadByte)), 1, 6);
}

// Counts the bytes that begin a character: the four bytes 61 E2 82 AC are 2 characters. Illegal
// text gives 0, just as empty text does.
int getUTF8StringLength(const char* text) {
    const char* source = text;
    if (!isLegalUTF8String(&source, text + std::strlen(text)))
        return 0;
    return static_cast<int>(std::count_if(text, source, [](char c) { return (c & 0xC0) != 0x80; }));
}

} // namespace engine
