#pragma once

#include <cstdint>
#include <string>

namespace engine {

enum class LanguageType : std::int32_t {
    OTHER, // English among them
    CHINESE,
    FRENCH,
    ITALIAN,
    GERMAN,
    SPANISH,
    DUTCH,
    RUSSIAN,
    KOREAN,
    JAPANESE,
    HUNGARIAN,
    PORTUGUESE,
    ARABIC,
    NORWEGIAN,
    POLISH,
    TURKISH,
    UKRAINIAN,
    ROMANIAN,
    BULGARIAN,
    BELARUSIAN,
};

namespace utils {

/// Takes "ja" as well as "ja_JP".
LanguageType getLanguageTypeByISO2(const std::string& code);

} // namespace utils
} // namespace engine
