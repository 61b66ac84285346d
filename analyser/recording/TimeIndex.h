#pragma once

#include <cstdint>
#include <vector>

/// Where in a recording the events of a time lie, whatever the clock did while they were written. The file
/// has no index on the time; this one holds the earliest and the latest time of each block of events.
///
/// Each time the clock is set back a new take begins, and takes the place of what already bore its times. So
/// every moment has the events of one take, and those of all takes follow each other in time.
class TimeIndex {
public:
    struct IdRange {
        std::int64_t first;
        std::int64_t last;
    };

    void clear();
    /// Events come in the order of their ids. An id that comes again means that the events from there on were
    /// taken back.
    void add(std::int64_t id, std::int64_t time);
    /// The recording is being made, and its clock shows this time.
    void followClock(std::int64_t time);
    /// All events of the time range are gone for good.
    void remove(std::int64_t from, std::int64_t to);
    /// Ascending, and holding every event of the time range among a few others.
    std::vector<IdRange> findIds(std::int64_t from, std::int64_t to) const;

    bool isReplaced(std::int64_t id, std::int64_t time) const;
    /// Grows whenever the clock was set back.
    std::uint64_t getTakeCount() const { return _takeCount; }

private:
    struct Block {
        IdRange ids;
        std::int64_t earliest;
        std::int64_t latest;
        int count;
    };
    struct Take {
        std::int64_t firstId;
        std::int64_t begin; // times
        std::int64_t end;
    };

    void extendTake(std::int64_t nextId, std::int64_t time);

    std::vector<Block> _blocks;
    std::vector<Take> _takes; // the last ones
    std::uint64_t _takeCount = 0;
};
