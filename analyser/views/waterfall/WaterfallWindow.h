#pragma once

#include <algorithm>
#include <cstdint>

/// The display window cut into the rows of a waterfall. Rows are numbered from an origin, so that their
/// boundaries stay where they are while the window slides. Times are in milliseconds.
struct WaterfallWindow {
    static constexpr std::int64_t SHORTEST_INTERVAL = 50;

    /// Gives each row two pixels of a plot, which has some.
    static std::int64_t getInterval(std::int64_t range, double pixelsHigh) {
        return std::max(SHORTEST_INTERVAL,
                        static_cast<std::int64_t>(2 * static_cast<double>(range) / pixelsHigh));
    }

    std::int64_t getFirstRow() const { return (std::max(start, origin) - origin) / interval; }
    /// The row that is not complete yet. None is on show when this is the first.
    std::int64_t getEndRow() const { return std::max(getFirstRow(), (end - origin) / interval); }
    std::int64_t getRowStart(std::int64_t row) const { return origin + row * interval; }
    /// What lies less than an interval before the first row counts to it.
    std::int64_t getRowAt(std::int64_t time) const {
        return getFirstRow() + (time - getRowStart(getFirstRow())) / interval;
    }

    std::int64_t origin = 0;
    std::int64_t interval = SHORTEST_INTERVAL;
    std::int64_t start = 0;
    std::int64_t end = 0;
};
