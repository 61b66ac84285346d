/*
 * Parses points, sizes and rectangles written in braces. A rectangle is cut into two pairs, each
 * read by pairFromString, whose empty result the public functions turn into a zero value. Text
 * outside the outermost braces is ignored.
 */
#include "engine/math/GeometryFromString.h"

#include "engine/base/TextToNumber.h"
#include "engine/math/Rect.h"

#include <optional>

namespace engine {

/// Reads the first "{number,number}"; the numbers may stand between blanks.
static std::optional<Vec2> pairFromString(const std::string& text) {
    const std::size_t open = text.find('{');
    const std::size_t close = text.find('}');
    if (open == std::string::npos || close == std::string::npos || close < open)
        return std::nullopt;

    const std::string inner = text.substr(open + 1, close - open - 1);
    const std::size_t comma = inner.find(',');
    // Both halves must be non-empty; what counts as a number is left to utils::atof.
    const bool isPair = comma != std::string::npos && comma > 0 && comma + 1 < inner.size();
    if (!isPair || inner.find(',', comma + 1) != std::string::npos || inner.find('{') != std::string::npos)
        return std::nullopt;

    return Vec2(static_cast<float>(utils::atof(inner.substr(0, comma).c_str())),
                static_cast<float>(utils::atof(inner.substr(comma + 1).c_str())));
}

Vec2 PointFromString(const std::string& text) {
    return pairFromString(text).value_or(Vec2::ZERO);
}

Size SizeFromString(const std::string& text) {
    return PointFromString(text);
}

Rect RectFromString(const std::string& text) {
    const std::size_t open = text.find('{');
    std::size_t close = text.find('}');
    // Moves on to the third closing brace, the last one in "{{1,2},{3,4}}". The test for npos must
    // come before each search, as npos + 1 wraps to 0 and would start again at the front.
    for (int i = 0; i < 2 && close != std::string::npos; ++i)
        close = text.find('}', close + 1);
    if (open == std::string::npos || close == std::string::npos || close < open)
        return Rect::ZERO;

    const std::string inner = text.substr(open + 1, close - open - 1);
    const std::size_t endOfPoint = inner.find('}');
    // Starting from the end of the point skips the comma inside it.
    const std::size_t comma = inner.find(',', endOfPoint);
    if (endOfPoint == std::string::npos || comma == std::string::npos)
        return Rect::ZERO;

    const auto origin = pairFromString(inner.substr(0, comma));
    const auto size = pairFromString(inner.substr(comma + 1));
    return origin && size ? Rect(*origin, *size) : Rect::ZERO;
}

} // namespace engine
