#include "analyser/recording/TimeIndex.h"

#include <algorithm>

namespace {

// Smaller blocks take longer to search, larger ones longer to read.
constexpr int BLOCK_SIZE = 128;

} // namespace

void TimeIndex::add(std::int64_t id, std::int64_t time) {
    while (!_blocks.empty() && _blocks.back().ids.first >= id)
        _blocks.pop_back();
    if (_blocks.empty() || (_blocks.back().count >= BLOCK_SIZE && _blocks.back().ids.last < id))
        _blocks.push_back({{id, id}, time, time, 0});
    Block& block = _blocks.back();
    block.ids.last = id;
    block.earliest = std::min(block.earliest, time);
    block.latest = std::max(block.latest, time);
    ++block.count;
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
