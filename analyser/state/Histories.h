#pragma once

#include "analyser/state/Settings.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <ranges>
#include <utility>
#include <vector>

/// One find: a bin, or an age with 0 the newest.
struct PeakData {
    std::int32_t index = -1;
    float value = NAN; // dBm

    void clear() { set(-1, NAN); }
    void set(int newIndex, float newValue) {
        index = newIndex;
        value = newValue;
    }
};

/// The strongest finds, strongest first; empty entries follow.
using PeakList = std::array<PeakData, 5>;

/// The sweeps of a band, oldest first. Only its operations change the entries. A sweep is known by its
/// number: clocks step, and several sweeps can share a millisecond.
template <class T, std::size_t N>
struct SpectrumHistory {
    struct Array {
        std::array<T, N> values; // dBm; NaN beyond the valid bins
        unsigned long long timestamp = 0;
        T maximum = -INFINITY; // the strongest value
    };

    std::deque<Array> entries;
    std::uint64_t firstNumber = 0;    // of the oldest sweep; no two sweeps ever have the same
    std::int32_t binCount = -1;       // valid bins of the newest sweep; -1: all
    std::int32_t maxEntries = 216010; // 0 or less: no limit
    bool hasNewData = false;          // entries changed since the traces were derived
    Shared<std::uint32_t> sweepCount; // size of entries, for those who don't hold the lock

    bool addData(const std::array<T, N>& values, unsigned long long timestamp) {
        if (maxEntries > 0 && entries.size() >= static_cast<std::size_t>(maxEntries))
            removeOldest();
        T maximum = -INFINITY;
        for (const T value : values)
            maximum = std::max(maximum, value); // a NaN never wins here
        entries.push_back({values, timestamp, maximum});
        while (!_maxima.empty() && _maxima.back() < maximum)
            _maxima.pop_back();
        _maxima.push_back(maximum);
        changed();
        return true;
    }

    void clear() {
        SpectrumHistory none;
        none.maxEntries = maxEntries;
        exchange(none);
    }

    /// The other sweeps take the place of these, which the other history gets. Whoever has seen these finds a
    /// gap in the numbers.
    void exchange(SpectrumHistory& other) {
        other.firstNumber = getEndNumber() + 1;
        std::swap(*this, other);
        changed();
    }

    void removeBefore(unsigned long long timestamp) {
        while (!entries.empty() && entries.front().timestamp < timestamp)
            removeOldest();
    }

    void removeOldest() {
        if (entries.front().maximum == _maxima.front())
            _maxima.pop_front();
        entries.pop_front();
        ++firstNumber;
        sweepCount = static_cast<std::uint32_t>(entries.size());
    }

    /// The number that the next sweep will have.
    std::uint64_t getEndNumber() const { return firstNumber + entries.size(); }
    /// Those that have come since the end had this number.
    auto getSweepsFrom(std::uint64_t number) const {
        const auto seen = std::max(number, firstNumber) - firstNumber;
        return std::ranges::subrange(entries.begin() + static_cast<std::ptrdiff_t>(seen), entries.end());
    }

    /// The oldest sweep that is not older than the time.
    auto findFirstFrom(std::int64_t time) const {
        return std::partition_point(entries.begin(), entries.end(), [time](const Array& sweep) {
            return static_cast<std::int64_t>(sweep.timestamp) < time;
        });
    }

    std::size_t getBinCount() const { return binCount < 0 ? N : static_cast<std::size_t>(binCount); }

    /// The strongest value of all entries; minus infinity without any.
    T getMaximum() const { return _maxima.empty() ? T(-INFINITY) : _maxima.front(); }

private:
    void changed() {
        hasNewData = true;
        sweepCount = static_cast<std::uint32_t>(entries.size());
    }

    std::deque<T> _maxima; // the entries' maxima that no later one exceeds
};

/// Removes the oldest sweeps of all these histories until the rest take no more memory than that.
template <class... Histories>
void holdWithin(std::size_t bytes, Histories&... histories) {
    const auto getBytes = [](const auto& history) {
        return history.entries.size() * sizeof(history.entries.front());
    };
    const auto getStart = [](const auto& history) {
        return history.entries.empty() ? ULLONG_MAX : history.entries.front().timestamp;
    };
    while ((getBytes(histories) + ...) > bytes) {
        const unsigned long long oldest = std::min({getStart(histories)...});
        const auto removeOldest = [&](auto& history) {
            if (getStart(history) == oldest)
                history.removeOldest();
        };
        (removeOldest(histories), ...);
    }
}

/// What the spectrum view derives from the sweeps of a band.
template <class T, std::size_t N>
struct SpectrumData {
    std::array<T, N> rawTrace{};
    std::array<T, N> decayTrace{};
    std::array<T, N> maxHoldTrace{};
    std::array<T, N> minHoldTrace{};
    std::array<T, N> averageTrace{};
    std::uint32_t binCount = 0; // valid bins of all traces; 0: the next sweep starts them anew
    std::array<PeakList, SpectrumSettings::KINDS> peaks;
    bool hasNewData = false; // traces wait to be drawn

    void clearData() {
        binCount = 0;
        peaks = {};
        hasNewData = false;
    }
};

/// How many of the newest sweeps had each bin at each level. Row 0 is the weakest level.
struct SpectrumHeatMapData {
    std::vector<std::uint16_t> counts;
    std::int32_t resetValue = 0;
    std::uint32_t columns = 0; // one for each bin
    std::uint32_t rows = 0;
    bool updated = false;             // the grid changed, textures wait
    bool countsAreCumulative = false; // the counts already hold running sums

    std::size_t index(std::size_t row, std::size_t column) const { return column + row * columns; }
    /// At most 256 rows and 1024 columns.
    void changeDimension(std::uint32_t newRows, std::uint32_t newColumns, std::uint16_t fill);
    void resetDataToValue(int value);
    /// Sums each column from the last row down to row 0.
    void calculateCumilativeSum();
    void clear();
    /// Asks for new textures without new counts.
    void requestRedraw();
};

struct SpectrumWaterfallData {
    bool needsRedraw = true;
};

/// All that is kept of one band.
template <std::size_t N>
struct SpectrumGroup {
    SpectrumHistory<float, N> history;
    SpectrumData<float, N> data;
    SpectrumData<float, 2 * N> wideData;
    SpectrumHeatMapData heatMap;
    SpectrumWaterfallData waterfall;

    void clear() {
        history.clear();
        data.clearData();
        heatMap.clear();
        waterfall.needsRedraw = true;
    }

    /// Has the views draw everything again, as after a resize.
    void markChanged() {
        data.hasNewData = true;
        heatMap.requestRedraw();
        waterfall.needsRedraw = true;
    }
};

/// Live power samples in dBm; the vertices that the power view makes of them are x and y in turn.
template <class T>
struct PowerHistory {
    static constexpr std::size_t MAX_SWEEPS = 1000;

    std::vector<std::vector<T>> history; // one triggered sweep each, oldest first
    std::vector<std::vector<T>> processedHistory;
    std::vector<T> alpha; // opacity of each processed sweep
    std::vector<T> rollingHistory;
    std::vector<T> processedRollingHistory;
    bool hasNewData = false;
    std::uint64_t firstSweepNumber = 0; // of the oldest sweep; no two sweeps ever have the same

    bool addData(const std::vector<T>& block) {
        history.push_back(block);
        // Nothing else bounds the list while no frame is drawn.
        if (history.size() > MAX_SWEEPS)
            removeOldest(1);
        hasNewData = true;
        return true;
    }

    void removeOldest(std::size_t count) {
        removeFirst(history, count);
        removeFirst(processedHistory, count);
        removeFirst(alpha, count);
        firstSweepNumber += count;
    }

    bool addRollingData(const std::vector<T>& samples) {
        if (samples.empty())
            return false;
        rollingHistory.insert(rollingHistory.end(), samples.begin(), samples.end());
        hasNewData = true;
        return true;
    }

    void clear() {
        const std::uint64_t nextNumber = firstSweepNumber + history.size();
        *this = {};
        firstSweepNumber = nextNumber;
        hasNewData = true;
    }

private:
    template <class List>
    static void removeFirst(List& list, std::size_t count) {
        list.erase(list.begin(), list.begin() + std::min(count, list.size()));
    }
};

/// A captured power trace.
template <class T>
struct ReferencePowerHistory {
    std::vector<std::vector<T>> history;
    std::vector<std::vector<T>> processedHistory;
    std::vector<T> alpha;
    std::vector<T> rollingHistory;
    std::vector<T> processedRollingHistory;
    std::uint32_t maxRollPointsNeeded = 0; // samples that filled the width at capture
    std::int32_t timeScaleIndex = -1;      // scales at capture
    std::int32_t amplitudeScaleIndex = -1;
    bool isValid = false;

    void clear() { *this = {}; }

    /// Keeps the newest sweep alone when there are several.
    void copyFromPowerHistory(const PowerHistory<T>& source, int timeScale, int amplitudeScale,
                              unsigned samplesPerSweep) {
        history = source.history;
        processedHistory = source.processedHistory;
        alpha = source.alpha;
        rollingHistory = source.rollingHistory;
        processedRollingHistory = source.processedRollingHistory;
        if (alpha.size() > 1) {
            dropOlderSweeps(history);
            dropOlderSweeps(processedHistory);
            alpha = {alpha.back()};
        }
        maxRollPointsNeeded = samplesPerSweep;
        timeScaleIndex = timeScale;
        amplitudeScaleIndex = amplitudeScale;
        isValid = true;
    }

private:
    void dropOlderSweeps(std::vector<std::vector<T>>& sweeps) {
        if (!sweeps.empty())
            sweeps.erase(sweeps.begin(), sweeps.begin() + std::min(alpha.size(), sweeps.size()) - 1);
    }
};

/// Results for the power readouts, one for each PowerSettings::MeasureType; NaN: not measured.
struct PowerMeasureData {
    PowerMeasureData() { clear(); }
    void clear() { values.fill(NAN); }

    std::array<float, 23> values;
};

/// Levels under the cursors, for each kind of line; in the power application only the first pair counts.
struct CursorMeasuredValues {
    CursorMeasuredValues();
    void clear() { *this = {}; }

    std::array<Shared<std::int32_t>, 2> cursorSampleIndex;
    Shared<std::int32_t> cursorSampleCount;
    std::array<std::array<Shared<float>, 2>, SpectrumSettings::KINDS> cursorValue;   // dBm
    std::array<std::array<Shared<float>, 2>, SpectrumSettings::KINDS> cursorScreenY; // points
    /// Along horizontal cursor 0, vertical 0, horizontal 1, vertical 1.
    std::array<PeakList, 4> waterfallPeaks;
};

/// How busy each Wi-Fi channel is, and the access points whose channel the user wants optimised.
struct WifiChannelStatistics {
    using Bssid = std::array<std::uint8_t, 6>;
    struct Utilization {
        std::uint32_t samples = 0; // bin values looked at
        std::uint32_t busy = 0;    // of these above the threshold
    };

    std::array<Bssid, 20> selected{};         // all zero: a free slot
    std::array<Utilization, 14> channels24{}; // 2.4 GHz channels 1 to 14
    std::array<Utilization, 25> channels5{};  // 5 GHz channels in the order of their 20 MHz guide

    /// Zeroes the counters; the selection stays.
    void clear();
    bool addBssidToSelectedList(const unsigned char* bssid);
    bool removeBssidFromSelectedList(const unsigned char* bssid);
    bool isSelected(const unsigned char* bssid) const;
};
