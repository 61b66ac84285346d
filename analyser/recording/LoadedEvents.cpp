#include "analyser/recording/LoadedEvents.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr std::size_t MOST_REPORT_BYTES = 16 << 20; // a real report has a few thousand

template <std::size_t N>
void add(SpectrumHistory<float, N>& history, const Database::EventRow& event,
         const Database::HardwareInfoRow::Calibration& calibration) {
    const std::size_t count = std::min(event.data.size(), N);
    std::array<float, N> levels;
    for (std::size_t bin = 0; bin < count; ++bin)
        levels[bin] = static_cast<float>(event.data[bin]) * calibration.multiplier + calibration.offset;
    std::fill(levels.begin() + count, levels.end(), NAN);
    history.addData(levels, static_cast<unsigned long long>(event.timestamp));
    history.binCount = static_cast<std::int32_t>(count);
}

} // namespace

void LoadedEvents::addSweep(const Database::EventRow& event, const RecordedSettings::Entry& recordedUnder) {
    const Database::SpectrumBand band = recordedUnder.appState.spectrumBand;
    const auto calibration = getCalibration(recordedUnder.hardware, band);
    switch (band) {
    case Database::SpectrumBand::Band2p4GHz:
        add(at2p4GHz, event, calibration);
        break;
    case Database::SpectrumBand::Band5GHz:
        add(at5GHz, event, calibration);
        break;
    case Database::SpectrumBand::Band6GHz:
        add(at6GHz, event, calibration);
        break;
    default:
        add(atSub1GHz, event, calibration);
    }
    holdWithin(MOST_SWEEP_BYTES, atSub1GHz, at2p4GHz, at5GHz, at6GHz);
}

void LoadedEvents::addReport(Database::EventRow event) {
    _reportBytes += event.data.size();
    reports.push_back(std::move(event));
    for (; _reportBytes > MOST_REPORT_BYTES; reports.pop_front())
        _reportBytes -= reports.front().data.size();
}

void LoadedEvents::clear() {
    *this = {};
    isClearDue = true;
}

bool LoadedEvents::hasSweeps() const {
    return !atSub1GHz.entries.empty() || !at2p4GHz.entries.empty() || !at5GHz.entries.empty() ||
           !at6GHz.entries.empty();
}
