/*
 * Converts between times in milliseconds and positions on a track whose right end is the end of
 * the data.
 */
#include "analyser/menus/bar/TimeLine.h"

#include "analyser/state/AppState.h"

#include <algorithm>

TimeLine::TimeLine(std::int64_t dataStart, std::int64_t dataEnd, float left, float width)
    : _end(dataEnd), _left(left), _width(width) {
    constexpr std::int64_t SIX_HOURS = 6 * 3600 * 1000;
    const long long scale = getTimeScaleGreater(dataEnd - dataStart);
    // Data too long for any scale get a track of at least six hours, so the length is never 0 and
    // x can divide by it.
    _start = scale > 0 ? dataEnd - scale : std::min(dataStart, dataEnd - SIX_HOURS);
}

long long TimeLine::getTimeScaleGreater(long long milliseconds) {
    const auto& scales = AppState::DISPLAY_TIME_RANGE_SCALES;
    const auto greater = std::upper_bound(scales.begin(), scales.end(), milliseconds / 1000);
    return milliseconds < 0 || greater == scales.end() ? -1 : *greater * 1000LL;
}

float TimeLine::x(std::int64_t time) const {
    return _left + _width * (static_cast<double>(std::min(time, _end) - _start) / (_end - _start));
}

std::int64_t TimeLine::t(float x) const {
    if (_width <= 0)
        return _end;
    return _start + static_cast<std::int64_t>((_end - _start) * (static_cast<double>(x - _left) / _width));
}

TimeLine TimeLine::inWholePoints() const {
    const double timeOfPoint = static_cast<double>(_end - _start) / std::max(_width, 1.0f);
    TimeLine line = *this;
    // With 60000 ms on 400 points, a point is 150 ms: an end of 100070 goes back by 20 to 100050.
    // The start moves equally, which keeps the length.
    line._end -= _end % std::max<std::int64_t>(static_cast<std::int64_t>(timeOfPoint), 1);
    line._start -= _end - line._end;
    return line;
}
