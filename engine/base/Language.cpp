/*
 * Maps a language code to the engine's enum by comparing its beginning with a fixed table of
 * two-letter prefixes.
 */
#include "engine/base/Language.h"

#include <utility>

namespace engine::utils {

LanguageType getLanguageTypeByISO2(const std::string& code) {
    // The prefixes are all different and equally long, so at most one can match and their order
    // does not matter.
    static constexpr std::pair<const char*, LanguageType> LANGUAGES[] = {
        {"zh", LanguageType::CHINESE},    {"ja", LanguageType::JAPANESE}, {"fr", LanguageType::FRENCH},
        {"it", LanguageType::ITALIAN},    {"de", LanguageType::GERMAN},   {"es", LanguageType::SPANISH},
        {"nl", LanguageType::DUTCH},      {"ru", LanguageType::RUSSIAN},  {"hu", LanguageType::HUNGARIAN},
        {"pt", LanguageType::PORTUGUESE}, {"ko", LanguageType::KOREAN},   {"ar", LanguageType::ARABIC},
        {"nb", LanguageType::NORWEGIAN},  {"pl", LanguageType::POLISH},   {"tr", LanguageType::TURKISH},
        {"uk", LanguageType::UKRAINIAN},  {"ro", LanguageType::ROMANIAN}, {"bg", LanguageType::BULGARIAN},
        {"be", LanguageType::BELARUSIAN},
    };
    // Case counts: "de_AT" yields GERMAN, while "DE" and "en" match nothing and yield OTHER.
    for (const auto& [prefix, language] : LANGUAGES)
        if (code.starts_with(prefix))
            return language;
    return LanguageType::OTHER;
}

} // namespace engine::utils
