/*
 * Implements the heat map's grid, the reset of the cursor readings and the list of selected access
 * points. The grid holds raw counts until calculateCumilativeSum turns them into running sums in
 * place, and countsAreCumulative tells which of the two it holds. The selection is a fixed set of
 * slots in which an all-zero BSSID means free, so adding, removing and asking all refuse that
 * address.
 */
#include "analyser/state/Histories.h"

void SpectrumHeatMapData::changeDimension(std::uint32_t newRows, std::uint32_t newColumns,
                                          std::uint16_t fill) {
    rows = std::min(newRows, 256u);
    columns = std::min(newColumns, 1024u);
    // The fill reaches added elements only; older counts keep their place in the flat vector, not
    // their row and column.
    counts.resize(std::size_t{rows} * columns, fill);
}

void SpectrumHeatMapData::resetDataToValue(int value) {
    const auto byte = static_cast<std::uint8_t>(value);
    // Repeats the low byte in both halves, as memset would: 1 fills in 257, not 1.
    std::fill(counts.begin(), counts.end(), static_cast<std::uint16_t>(byte << 8 | byte));
    resetValue = 0;
}

void SpectrumHeatMapData::calculateCumilativeSum() {
    // Going downwards adds totals that are already complete: 1, 2, 3 from row 0 on becomes 6, 5,
    // 3. A second pass would sum the sums.
    for (std::size_t row = rows; row-- > 1;) {
        for (std::size_t column = 0; column < columns; ++column)
            counts[index(row - 1, column)] += counts[index(row, column)];
    }
}

void SpectrumHeatMapData::clear() {
    counts.clear();
    columns = rows = 0;
    countsAreCumulative = false;
    updated = true;
}

void SpectrumHeatMapData::requestRedraw() {
    // New counts that wait already are raw; the others were summed when they were drawn.
    if (!updated)
        countsAreCumulative = true;
    updated = true;
}

// clear() assigns a new object, so the NaNs set here also mark cleared readings.
CursorMeasuredValues::CursorMeasuredValues() {
    for (auto& pair : cursorValue)
        pair[0] = pair[1] = NAN;
}

void WifiChannelStatistics::clear() {
    channels24 = {};
    channels5 = {};
}

namespace {

/// The first slot that holds the BSSID, which may be the empty one; null when there is none.
template <class Slots>
auto findSlot(Slots& slots, const WifiChannelStatistics::Bssid& bssid) {
    const auto slot = std::find(slots.begin(), slots.end(), bssid);
    return slot == slots.end() ? nullptr : &*slot;
}

constexpr WifiChannelStatistics::Bssid FREE{};

WifiChannelStatistics::Bssid toBssid(const unsigned char* bytes) {
    WifiChannelStatistics::Bssid bssid;
    std::copy_n(bytes, bssid.size(), bssid.begin());
    return bssid;
}

} // namespace

bool WifiChannelStatistics::addBssidToSelectedList(const unsigned char* bytes) {
    const Bssid bssid = toBssid(bytes);
    Bssid* slot = findSlot(selected, FREE);
    // A null slot means that all 20 are taken.
    if (bssid == FREE || !slot)
        return false;
    *slot = bssid;
    return true;
}

bool WifiChannelStatistics::removeBssidFromSelectedList(const unsigned char* bytes) {
    const Bssid bssid = toBssid(bytes);
    Bssid* slot = findSlot(selected, bssid);
    if (bssid == FREE || !slot)
        return false;
    *slot = FREE;
    return true;
}

bool WifiChannelStatistics::isSelected(const unsigned char* bytes) const {
    const Bssid bssid = toBssid(bytes);
    // Without the first test, a zero address would match a free slot and count as selected.
    return bssid != FREE && findSlot(selected, bssid);
}
