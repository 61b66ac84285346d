/*
 * Supplies the time, the folders, translated texts and the formatting of numbers. The functions
 * use no data members of AppState, so they need none of its data locks. Text functions find UTF-8
 * characters by their lead bytes; unit functions choose a prefix by magnitude, scale the value and
 * format it through string_format.
 */
#include "analyser/state/AppState.h"
#include "analyser/state/LanguageManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <algorithm>
#include <cmath>
#include <span>

std::int64_t AppState::getTimestamp() {
    return engine::utils::getTimeInMilliseconds();
}

namespace {

std::string makeFolder(const std::string& path) {
    // A failure is only logged, and the path is returned all the same, so callers learn of it when
    // they use a file there.
    if (!engine::FileUtils::getInstance()->createDirectory(path))
        engine::log("The folder %s cannot be made", path.c_str());
    return path;
}

} // namespace

std::string AppState::getWritablePath() {
    return makeFolder(engine::FileUtils::getInstance()->getWritablePath() + DESKTOP_FOLDER + "/");
}

std::string AppState::getWritableTempPath() {
    return makeFolder(getWritablePath() + "TEMP/");
}

std::string AppState::getLocalizedString(const std::string& key) {
    return LanguageManager::getInstance()->getStringForKey(key);
}

// UTF-8

namespace {

bool isLeadByte(char c) {
    const auto byte = static_cast<unsigned char>(c);
    // Leaves out the continuation bytes 0x80 to 0xBF, so a character of several bytes counts once.
    return byte < 0x80 || (byte >= 0xC0 && byte <= 0xF7);
}

/// Where the character with this number begins; the end of the text when it has fewer.
std::size_t findCharacter(const std::string& text, std::size_t from, std::size_t number) {
    std::size_t position = from;
    for (; position < text.size() && text[position]; ++position) {
        if (isLeadByte(text[position]) && number-- == 0)
            break;
    }
    return position;
}

} // namespace

std::size_t AppState::getUTF8StringSize(const std::string& text) {
    const std::size_t end = std::min(text.find('\0'), text.size());
    return static_cast<std::size_t>(std::count_if(text.begin(), text.begin() + end, isLeadByte));
}

std::string AppState::getUTF8Substring(const std::string& text, std::size_t start, std::size_t count) {
    // A start beyond the end gives the text's end and so an empty result. The second search counts
    // from the first character taken.
    const std::size_t first = findCharacter(text, 0, start);
    return text.substr(first, findCharacter(text, first, count) - first);
}

// Numbers

std::string AppState::getTimeDurationString(long long seconds) {
    if (seconds < 0)
        return "--:--";
    std::string text;
    const auto append = [&text](long long number, const char* unit) {
        if (number > 0)
            text += (text.empty() ? "" : " ") + std::to_string(number) + unit;
    };
    // Parts that are zero are left out: 3725 gives "1hr 2m 5s" and 3605 gives "1hr 5s".
    append(seconds / 3600, "hr");
    append(seconds / 60 % 60, "m");
    append(seconds % 60, "s");
    return text.empty() ? "0s" : text;
}

std::string AppState::getStringFromFloatWithPrecision(float value, unsigned decimals) {
    return string_format("%.*f", decimals, value);
}

namespace {

struct Prefix {
    float limit; // it serves magnitudes below
    float factor;
    const char* text;
};

/// In single precision throughout: 1e-6f must not count as a little less than 1e-6.
const Prefix& findPrefix(float value, std::span<const Prefix> prefixes) {
    static constexpr Prefix NONE{0.0f, 1.0f, ""};
    // Zero would otherwise fall below the first limit and get the smallest prefix. Infinite values
    // and those that are not numbers match no limit and also end up without a prefix.
    if (value == 0.0f)
        return NONE;
    const auto found = std::find_if(prefixes.begin(), prefixes.end(), [value](const Prefix& prefix) {
        return std::fabs(value) < prefix.limit;
    });
    return found == prefixes.end() ? NONE : *found;
}

} // namespace

std::string AppState::getStringWithEngrUnitsFromFloatWithPrecision(float value, unsigned decimals) {
    static constexpr Prefix PREFIXES[] = {
        {1e-12f, 1e15f, "f"},    {1e-9f, 1e12f, "p"}, {1e-6f, 1e9f, "n"},
        {1e-3f, 1e6f, "\u00B5"}, {1.0f, 1e3f, "m"},   {1e3f, 1.0f, ""},
        {1e6f, 1e-3f, "k"},      {1e9f, 1e-6f, "M"},  {INFINITY, 1e-9f, "G"}};
    // The limits are exclusive: 999 has no prefix, while 1000 becomes 1 with "k".
    const Prefix& prefix = findPrefix(value, PREFIXES);
    return string_format("%.*f %s", decimals, value * prefix.factor, prefix.text);
}

std::string AppState::getStringWith3SigEngrUnitsFromFloat(float value, bool truncate) {
    static constexpr Prefix PREFIXES[] = {{1e-12f, 1e15f, "f"},    {1e-9f, 1e12f, "p"},   {1e-6f, 1e9f, "n"},
                                          {1e-3f, 1e6f, "\u03BC"}, {1.0f, 1e3f, "m"},     {1e3f, 1.0f, ""},
                                          {1e6f, 1e-3f, "k"},      {INFINITY, 1e-6f, "M"}};
    const Prefix& prefix = findPrefix(value, PREFIXES);
    float scaled = value * prefix.factor + 0.0f; // a zero has no sign
    // Three significant digits: 1.234 takes two decimals, 12.39 one and 123.9 none. Truncating
    // turns 12.39 into 123 / 10 = 12.3, where plain formatting would round to 12.4.
    const int decimals = std::fabs(scaled) >= 100.0f ? 0 : std::fabs(scaled) >= 10.0f ? 1 : 2;
    if (truncate) {
        const float step = std::pow(10.0f, static_cast<float>(decimals));
        scaled = std::trunc(scaled * step) / step;
    }
    return string_format("%.*f %s", decimals, scaled, prefix.text);
}

float AppState::dBm2mW(float dBm) {
    return std::pow(10.0f, dBm / 10.0f);
}

float AppState::mW2dBm(float mW) {
    // The inverse of dBm2mW: 100 mW gives 20 dBm. Zero gives minus infinity, and a negative power
    // gives no number.
    return 10.0f * std::log10(mW);
}
