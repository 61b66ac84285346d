#pragma once

#include <cstdint>

/// The times along the track of the replay bar. The track ends with the data and begins a round time before.
class TimeLine {
public:
    TimeLine(std::int64_t dataStart, std::int64_t dataEnd, float left, float width);

    /// The shortest display time range that is longer than so many milliseconds, or -1.
    static long long getTimeScaleGreater(long long milliseconds);

    std::int64_t start() const { return _start; }
    std::int64_t end() const { return _end; }
    /// A later time than the end is where the end is.
    float x(std::int64_t time) const;
    std::int64_t t(float x) const;

    /// One that ends up to a point's time earlier, and so moves on by whole points while the data grow.
    TimeLine inWholePoints() const;

private:
    std::int64_t _start;
    std::int64_t _end;
    float _left;
    float _width;
};
