#pragma once

namespace engine {

enum ConversionResult {
    conversionOK,
    sourceExhausted, ///< the source ends inside a character
    targetExhausted, ///< the target has no room for the next character
    sourceIllegal
};

/// Lenient conversion lets surrogates without a partner pass and replaces values that are no character.
enum ConversionFlags { strictConversion, lenientConversion };

// Each converts as much as it can and leaves both start pointers behind what it converted.
ConversionResult ConvertUTF8toUTF16(const char** sourceStart, const char* sourceEnd, char16_t** targetStart,
                                    char16_t* targetEnd, ConversionFlags flags);
ConversionResult ConvertUTF8toUTF32(const char** sourceStart, const char* sourceEnd, char32_t** targetStart,
                                    char32_t* targetEnd, ConversionFlags flags);
ConversionResult ConvertUTF16toUTF8(const char16_t** sourceStart, const char16_t* sourceEnd,
                                    char** targetStart, char* targetEnd, ConversionFlags flags);
ConversionResult ConvertUTF16toUTF32(const char16_t** sourceStart, const char16_t* sourceEnd,
                                     char32_t** targetStart, char32_t* targetEnd, ConversionFlags flags);
ConversionResult ConvertUTF32toUTF8(const char32_t** sourceStart, const char32_t* sourceEnd,
                                    char** targetStart, char* targetEnd, ConversionFlags flags);
ConversionResult ConvertUTF32toUTF16(const char32_t** sourceStart, const char32_t* sourceEnd,
                                     char16_t** targetStart, char16_t* targetEnd, ConversionFlags flags);

/// Whether a whole, well-formed character starts at the source.
bool isLegalUTF8Sequence(const char* source, const char* end);
/// Leaves the source on the first bad character.
bool isLegalUTF8String(const char** source, const char* end);
/// How long a character is by its first byte, from 1 to 6.
int getNumBytesForUTF8(char leadByte);
/// The number of characters; 0 for ill-formed text.
int getUTF8StringLength(const char* text);

} // namespace engine
