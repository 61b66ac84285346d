/*
 * Parses a decimal number the same way under any locale, after cutting the text to a bounded
 * length and precision.
 */
#include "engine/base/TextToNumber.h"

#include <algorithm>
#include <clocale>
#include <cstdlib>
#include <cstring>
#include <string>

namespace engine::utils {

double atof(const char* text) {
    if (!text)
        return 0;
    constexpr std::size_t LONGEST = 255;
    constexpr std::size_t DECIMALS = 7;
    std::string number(text, strnlen(text, LONGEST));
    const std::size_t point = number.find('.');
    if (point != std::string::npos) {
        // Only digits are dropped, so an exponent survives: "1.123456789e3" is read as
        // 1.1234567e3.
        const std::size_t firstDropped = point + 1 + DECIMALS;
        const std::size_t end = std::min(number.find_first_not_of("0123456789", point + 1), number.size());
        if (end > firstDropped)
            number.erase(firstDropped, end - firstDropped);
    }
    // Created once and kept for all calls; plain strtod would follow the program's locale.
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    return strtod_l(number.c_str(), nullptr, plain);
}

} // namespace engine::utils
