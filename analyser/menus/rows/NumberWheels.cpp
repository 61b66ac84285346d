/*
 * Puts a number on four wheels and reads it back. makePicker() sets the wheels by toRows and, on
 * commit, turns the chosen rows into a number by toValue; getRows() and getNumber() are such a
 * pair in plain hundredths. The order of the rows is that of the enum Wheel, and the columns have
 * to follow it.
 */
#include "analyser/menus/rows/NumberWheels.h"

#include "analyser/state/AppState.h"

#include <cmath>

namespace {

constexpr unsigned MINUS = 0;
constexpr unsigned PLUS = 1;
constexpr unsigned LAST_DIGITS = 99;

Picker::Column makeColumn(const std::vector<const char*>& texts) {
    Picker::Column column;
    for (const char* text : texts)
        column.push_back({text});
    return column;
}

Picker::Column makeDigitColumn(const char* end) {
    Picker::Column column;
    for (unsigned row = 0; row <= LAST_DIGITS; ++row)
        column.push_back({AppState::string_format("%02u%s", row, end)});
    return column;
}

} // namespace

Picker::Rows NumberWheels::getRows(float number, unsigned unit) {
    const unsigned sign = number < 0.0f ? MINUS : PLUS;
    // Half a hundredth turns the cuts below into rounding: 1.237 becomes 1.242, which gives the
    // rows 1 and 24.
    const float rounded = std::fabs(number) + 0.005f;
    // Negated so that NaN, which fails every comparison, also ends at 99.99 like infinity.
    if (!(rounded <= 99.99f))
        return {sign, LAST_DIGITS, LAST_DIGITS, unit};
    const float whole = std::trunc(rounded);
    return {sign, static_cast<unsigned>(whole), static_cast<unsigned>((rounded - whole) * 100.0f), unit};
}

float NumberWheels::getNumber(const Picker::Rows& rows) {
    // A missing sign row therefore reads as MINUS.
    const auto get = [&](std::size_t wheel) { return wheel < rows.size() ? rows[wheel] : 0; };
    // In integers, which have no minus zero.
    const int hundredths = static_cast<int>(100 * get(WHOLE) + get(HUNDREDTHS));
    // The rows 0, 1 and 24 make 124 hundredths and come back as -1.24.
    return static_cast<float>(get(SIGN) == MINUS ? -hundredths : hundredths) / 100.0f;
}

Picker NumberWheels::makePicker(float value, std::function<void(float)> store) const {
    // Kept in the closure as well, since only a comparison with it tells whether the user moved a
    // wheel.
    const Picker::Rows preset = toRows(value);
    return {{makeColumn(signs), makeDigitColumn(afterWholePart), makeDigitColumn(""), makeColumn(units)},
            preset,
            [value, preset, toValue = toValue, store = std::move(store)](const Picker::Rows& rows) {
                // toValue was copied into the closure, so the picker does not need this object
                // when it closes.
                const float chosen = toValue(rows);
                store(rows == preset || !std::isfinite(chosen) ? value : chosen);
            }};
}
