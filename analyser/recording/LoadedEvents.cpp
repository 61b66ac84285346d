/*
 * Turns recorded events into what can be shown: a sweep becomes a row of levels in the history of
 * its band, while a report is queued unchanged. Both kinds are held within a limit of bytes.
 * Clearing replaces the whole object and leaves isClearDue set.
 */
#include "analyser/recording/LoadedEvents.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr std::size_t MOST_REPORT_BYTES = 16 << 20; // a real report has a few thousand

/// False for a sweep that is longer than its band can hold.
template <std::size_t N>
bool add(SpectrumHistory<float, N>& history, const Database::EventRow& event,
         const Database::HardwareInfoRow::Calibration& calibration) {
    const std::size_t count = event.data.size();
    if (count > N)
        return false;
    std::array<float, N> levels;
    // With a multiplier of 0.5 and an offset of -130, a byte of 100 becomes -80.
    for (std::size_t bin = 0; bin < count; ++bin)
        levels[bin] = static_cast<float>(event.data[bin]) * calibration.multiplier + calibration.offset;
    // Bins behind the end of a short sweep have no level, and zero would pass for one.
    std::fill(levels.begin() + count, levels.end(), NAN);
    history.addData(levels, static_cast<unsigned long long>(event.timestamp));
    history.binCount = static_cast<std::int32_t>(count);
    return true;
}

} // namespace

void LoadedEvents::addSweep(const Database::EventRow& event, const RecordedSettings::Entry& recordedUnder) {
    const Database::SpectrumBand band = recordedUnder.appState.spectrumBand;
    const auto addTo = [&, calibration = getCalibration(recordedUnder.hardware, band)](auto& history) {
        hasRefused |= !add(history, event, calibration);
    };
    // A band with any other index is ignored, without setting hasRefused.
    switch (getBand(band).index) {
    case AccessoryInfo::INDEX_SUB1GHZ:
        addTo(atSub1GHz);
        break;
    case AccessoryInfo::INDEX_2P4GHZ:
        addTo(at2p4GHz);
        break;
    case AccessoryInfo::INDEX_5GHZ:
        addTo(at5GHz);
        break;
    case AccessoryInfo::INDEX_6GHZ:
        addTo(at6GHz);
    }
    holdWithin(MOST_SWEEP_BYTES, atSub1GHz, at2p4GHz, at5GHz, at6GHz);
}

void LoadedEvents::addReport(Database::EventRow event) {
    _reportBytes += event.data.size();
    reports.push_back(std::move(event));
    // Drops the oldest first; a report that exceeds the limit alone goes as well.
    for (; _reportBytes > MOST_REPORT_BYTES; reports.pop_front())
        _reportBytes -= reports.front().data.size();
}

void LoadedEvents::clear() {
    *this = {};
    // Must follow the assignment, which overwrites every member.
    isClearDue = true;
}

bool LoadedEvents::hasSweeps() const {
    return !atSub1GHz.entries.empty() || !at2p4GHz.entries.empty() || !at5GHz.entries.empty() ||
           !at6GHz.entries.empty();
}
