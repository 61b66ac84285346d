/*
 * Puts loaded sweeps into the histories of the bands and derives from them the heat maps, the
 * upper level limit, the noise floor and the mean level in the channel of each access point.
 * showSweeps() takes its own lock, fits the state to the recording, replaces or extends the
 * histories, and then holds them within their memory bound. calculateNoiseFloor() runs later in
 * the pass, under the caller's lock, on the histories that showSweeps() has left. Heat map and
 * noise floor look at the newest sweeps alone, so their cost does not grow with the display
 * window.
 */
#include "analyser/recording/MainSceneDataHelper.h"

#include "analyser/recording/ChannelUtilization.h"
#include "analyser/recording/LoadedEvents.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <utility>

namespace {

constexpr std::size_t NEWEST_SWEEPS = 50; // heat map and noise floor look at these

/// Calls a function with the levels of each of the newest sweeps; returns how many there were.
template <std::size_t N, class Function>
std::size_t forNewestSweeps(const SpectrumHistory<float, N>& history, Function function) {
    const auto& entries = history.entries;
    const std::size_t count = std::min(entries.size(), NEWEST_SWEEPS);
    // The newest are at the end: of 120 entries those from index 70 on are visited, of 20 entries
    // all.
    for (auto sweep = entries.end() - static_cast<std::ptrdiff_t>(count); sweep != entries.end(); ++sweep)
        function(sweep->values);
    return count;
}

// Counts how often each bin was at each level. The map is built anew each time, so sweeps that are
// no longer among the newest drop out without being subtracted.
template <std::size_t N>
void updateHeatMap(SpectrumGroup<N>& group, const AccessoryInfo& info, AccessoryInfo::BandIndex bandIndex) {
    SpectrumHeatMapData& map = group.heatMap;
    const float lowest = info.bandMinLevel[bandIndex];
    // The lowest level belongs to row 0 and the highest to the last row. With 51 rows from -100 to
    // 0 dB there is half a row per dB, and -40 dB gives 30.5 after rounding is prepared, which is
    // cut to row 30.
    const float lastRow = static_cast<float>(info.heatMapRows[bandIndex]) - 1.0f;
    const float rowsPerDb = lastRow / (info.bandMaxLevel[bandIndex] - lowest);
    const std::size_t bins = group.history.getBinCount();
    map.changeDimension(info.heatMapRows[bandIndex], static_cast<std::uint32_t>(bins), 0);
    map.resetDataToValue(0);
    forNewestSweeps(group.history, [&](const std::array<float, N>& levels) {
        for (std::size_t bin = 0; bin < bins; ++bin) {
            // Without a calibration a level has no place; it counts in the first row.
            const float row = rowsPerDb * (levels[bin] - lowest) + 0.5f;
            // Limited before the cast, since converting NaN or a float out of range to an integer
            // is undefined, and the index must stay within the map. A band whose lowest and
            // highest levels are equal ends up in row 0 as well, as its scale is not finite.
            const float held = std::isfinite(row) ? std::clamp(row, 0.0f, lastRow) : 0.0f;
            ++map.counts[map.index(static_cast<std::size_t>(held), bin)];
        }
    });
    map.updated = true;
    map.countsAreCumulative = false;
    group.waterfall.needsRedraw = true;
}

/// Adds the loaded sweeps to those on show, or puts them in their place.
template <std::size_t N>
void show(SpectrumHistory<float, N>& loaded, bool reload, const AccessoryInfo& info,
          AccessoryInfo::BandIndex bandIndex, SpectrumGroup<N>& group) {
    SpectrumHistory<float, N>& history = group.history;
    // A reload also replaces the history of a band for which nothing was loaded, which empties it
    // and its heat map. Without a reload such a band is left as it is.
    if (reload) {
        history.exchange(loaded); // whose memory is given back outside the lock
    } else if (loaded.entries.empty()) {
        return;
    } else {
        for (const auto& sweep : loaded.entries)
            history.addData(sweep.values, sweep.timestamp);
        // One bin count serves the whole history, so that of the sweeps just added takes over.
        history.binCount = loaded.binCount;
    }
    updateHeatMap(group, info, bandIndex);
}

/// What the newest sweeps of a band have in common.
struct Background {
    std::vector<float> levels; // mean of each bin; empty without sweeps
    float noiseFloor = NAN;    // of the bins that keep still
};

// Goes over the sweeps twice, for the means and then for the deviations from them. A bin is still
// when its standard deviation is below STILL: -95 and -97 dB deviate by 1 and count, -90 and -50
// deviate by 20 and do not, so that transmissions that come and go do not raise the floor. The
// means are of the dB values themselves, not of power.
template <std::size_t N>
Background measureBackground(const SpectrumHistory<float, N>& history) {
    constexpr float STILL = 2.5f; // dB
    Background background;
    if (history.entries.empty())
        return background;
    std::vector<float>& means = background.levels;
    means.resize(history.getBinCount());
    std::vector<float> squares(means.size());
    const auto count = static_cast<float>(forNewestSweeps(history, [&](const std::array<float, N>& levels) {
        for (std::size_t bin = 0; bin < means.size(); ++bin)
            means[bin] += levels[bin];
    }));
    for (float& mean : means)
        mean /= count;
    forNewestSweeps(history, [&](const std::array<float, N>& levels) {
        for (std::size_t bin = 0; bin < means.size(); ++bin)
            squares[bin] += (means[bin] - levels[bin]) * (means[bin] - levels[bin]);
    });

    float sum = 0.0f;
    int stillBins = 0;
    for (std::size_t bin = 0; bin < means.size(); ++bin) {
        if (std::sqrt(squares[bin] / count) < STILL) {
            sum += means[bin];
            ++stillBins;
        }
    }
    // When no bin keeps still the floor remains NAN, but the means are returned all the same.
    if (stillBins > 0)
        background.noiseFloor = sum / static_cast<float>(stillBins);
    return background;
}

} // namespace

bool MainSceneDataHelper::showSweeps(const Display& display, bool reload, LoadedEvents& loaded) const {
    AppState& state = *AppState::sharedInstance();
    // Both locks are needed, as applySettings() expects its caller to hold them.
    AppState::DataLock lock({AppState::SPECTRUM_DATA, AppState::ACCESS_POINT_DATA});
    if (isOver(display))
        return false;
    // A replay takes on the accessory and settings of the recording. This has to come before
    // getAccessoryInfo() below, whose levels and row counts scale the heat maps.
    if (display.isReplay && loaded.settings) {
        if (reload)
            state.setAccessoryInfo(makeAccessoryInfo(loaded.settings->hardware));
        applySettings(*loaded.settings, state);
    }
    if (reload)
        state.resetRssiLimits();

    // Done even when nothing new was loaded, so that old sweeps leave as the window moves on.
    const auto oldest = static_cast<unsigned long long>(display.start);
    state.forEachSpectrumGroup([&](auto& group) {
        group.history.removeBefore(oldest);
        if (loaded.isClearDue)
            group.data.clearData();
    });
    if (!reload && !loaded.hasSweeps())
        return true;
    const AccessoryInfo info = state.getAccessoryInfo();
    show(loaded.atSub1GHz, reload, info, AccessoryInfo::INDEX_SUB1GHZ, state.spectrumSub1GHz);
    show(loaded.at2p4GHz, reload, info, AccessoryInfo::INDEX_2P4GHZ, state.spectrum2p4GHz);
    show(loaded.at5GHz, reload, info, AccessoryInfo::INDEX_5GHZ, state.spectrum5GHz);
    show(loaded.at6GHz, reload, info, AccessoryInfo::INDEX_6GHZ, state.spectrum6GHz);
    // Passes that only add would let the histories grow, so the bound for all bands together is
    // applied again here.
    holdWithin(LoadedEvents::MOST_SWEEP_BYTES, state.spectrumSub1GHz.history, state.spectrum2p4GHz.history,
               state.spectrum5GHz.history, state.spectrum6GHz.history);

    // With scaling, a default of -30, a highest level of -12 and a headroom of, say, 5 give -7.
    // Levels below the default minus the headroom do not lower the limit.
    Shared<float>& top = state.misc.rssiLimitHigh;
    if (state.spectrumSettings.enableRssiScaling)
        top = std::max(state.getDefaultMaxRssiLimit(), state.getMaxRssiInData() + AppState::RSSI_HEADROOM);
    // Applies without scaling too, so that a limit set earlier stays within what the state allows
    // now.
    top = std::min(top.get(), state.getMaxRssiLimit());
    return true;
}

void MainSceneDataHelper::calculateNoiseFloor() {
    AppState& state = *AppState::sharedInstance();
    const SpectrumSettings::DisplayFrequencyBand band = state.spectrumSettings.frequencyBand;
    if (band == SpectrumSettings::BAND_SUB1GHZ)
        return;
    const std::size_t index = state.spectrumSettings.getBandIndex();
    const Background background =
        state.withSpectrumGroup(index, [](const auto& group) { return measureBackground(group.history); });
    const std::vector<float>& levels = background.levels;
    // Without sweeps the last noise floor and channel levels stay.
    if (levels.empty())
        return;
    state.misc.noiseFloor = background.noiseFloor;

    const unsigned binsPerSweep = state.getAccessoryInfo().binsPerSweep[index];
    for (AccessPoint* accessPoint : state.accessPoints) {
        // Reset first, so that an access point that is skipped below does not keep a level from an
        // earlier pass.
        accessPoint->channelLevel = NAN;
        FrequencyRange span;
        if (!state.isInDisplayedBand(*accessPoint) ||
            !accessPoint->getAccessPointFrequencyBoundary(&span.low, &span.high))
            continue;
        const BinSpan bins = getBinSpan(getBandRange(band, {}), binsPerSweep, span);
        // The last bin is exclusive and is cut to the bins that were measured: a span from 120 to
        // 140 over 128 levels averages bins 120 to 127. A span that starts outside them leaves the
        // level at NAN, which also avoids dividing by zero.
        const int last = std::min(bins.last, static_cast<int>(levels.size()));
        if (bins.first >= 0 && bins.first < last)
            accessPoint->channelLevel =
                std::accumulate(levels.begin() + bins.first, levels.begin() + last, 0.0f) /
                static_cast<float>(last - bins.first);
    }
}
