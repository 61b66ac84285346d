#pragma once

#include <cstdint>
#include <vector>

/// Where in a recording the events of a time lie, whatever the clock did while they were written. The file
/// has no index on the time; this one holds the earliest and the latest time of each block of events.
class TimeIndex {
public:
    struct IdRange {
        std::int64_t first;
        std::int64_t last;
    };

    void clear() { _blocks.clear(); }
    /// Events come in the order of their ids. An id that comes again means that the events from there on were
    /// taken back.
    void add(std::int64_t id, std::int64_t time);
    /// All events of the time range are gone for good.
    void remove(std::int64_t from, std::int64_t to);
    /// Ascending, and holding every event of the time range among a few others.
    std::vector<IdRange> findIds(std::int64_t from, std::int64_t to) const;

private:
    struct Block {
        IdRange ids;
        std::int64_t earliest;
        std::int64_t latest;
        int count;
    };

    std::vector<Block> _blocks;
};
