/*
 * Narrows a time range down to the ids that can hold its events, without reading them. Consecutive
 * ids are gathered by add into blocks that keep only their earliest and latest time, and findIds
 * returns the blocks that touch the range. Beside them runs a list of takes, which add and
 * followClock lengthen as long as time does not go back. isReplaced asks that list whether a later
 * take covers the same moment.
 */
#include "analyser/recording/TimeIndex.h"

#include <algorithm>

namespace {

// Smaller blocks take longer to search, larger ones longer to read.
constexpr int BLOCK_SIZE = 128;

// Clocks are seldom set. A recording with more steps than this makes no sense, and must not cost time.
constexpr std::size_t MOST_TAKES = 64;

} // namespace

void TimeIndex::clear() {
    _blocks.clear();
    _takes.clear();
}

void TimeIndex::add(std::int64_t id, std::int64_t time) {
    while (!_blocks.empty() && _blocks.back().ids.first >= id)
        _blocks.pop_back();
    // An id that falls back into the middle of a full block still goes on in that block. Its times
    // only widen, so findIds may return too much, not too little.
    if (_blocks.empty() || (_blocks.back().count >= BLOCK_SIZE && _blocks.back().ids.last < id))
        _blocks.push_back({{id, id}, time, time, 0});
    Block& block = _blocks.back();
    block.ids.last = id;
    block.earliest = std::min(block.earliest, time);
    block.latest = std::max(block.latest, time);
    ++block.count;
    extendTake(id, time);
}

void TimeIndex::followClock(std::int64_t time) {
    extendTake(_blocks.empty() ? 0 : _blocks.back().ids.last + 1, time);
}

void TimeIndex::extendTake(std::int64_t nextId, std::int64_t time) {
    if (!_takes.empty() && time >= _takes.back().end) {
        _takes.back().end = time;
        return;
    }
    if (_takes.size() == MOST_TAKES)
        _takes.erase(_takes.begin());
    _takes.push_back({nextId, time, time});
    ++_takeCount;
}

void TimeIndex::remove(std::int64_t from, std::int64_t to) {
    std::erase_if(_blocks, [=](const Block& block) { return block.earliest >= from && block.latest <= to; });
}

std::vector<TimeIndex::IdRange> TimeIndex::findIds(std::int64_t from, std::int64_t to) const {
    std::vector<IdRange> ranges;
    bool isContinued = false;
    for (const Block& block : _blocks) {
        const bool isWanted = block.latest >= from && block.earliest <= to;
        if (isWanted && isContinued)
            ranges.back().last = block.ids.last;
        else if (isWanted)
            ranges.push_back(block.ids);
        isContinued = isWanted;
    }
    return ranges;
}

bool TimeIndex::isReplaced(std::int64_t id, std::int64_t time) const {
    return std::any_of(_takes.begin(), _takes.end(), [=](const Take& take) {
        // With ids 1 to 10 at times 100 to 109 and then id 11 at 105, id 6 is replaced, but id 7
        // at 106 is not until the clock gets there.
        return take.firstId > id && take.begin <= time && time <= take.end;
    });
}
