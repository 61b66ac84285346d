/*
 * Grades Wi-Fi channels by how often their part of the spectrum was busy in the newest 100 sweeps.
 * calculateChannelUtilization picks the history of the displayed band, and calculate counts the
 * busy sweeps of each bin once, in an Occupancy. Later questions just add up those counts over a
 * span of frequencies: first for the channel statistics, then for the grade of each access point
 * in the band, and for the selected one also for the places it could move to. With fewer than 100
 * sweeps nothing is written, so earlier results stay.
 */
#include "analyser/recording/ChannelUtilization.h"

#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

using Settings = SpectrumSettings;
using Utilization = WifiChannelStatistics::Utilization;

constexpr std::size_t SWEEPS = 100;
constexpr float CHANNEL_STEP = 5.0f; // MHz

/// How often each bin was busy in the newest sweeps.
class Occupancy {
public:
    template <std::size_t N>
    Occupancy(const SpectrumHistory<float, N>& history, float threshold, FrequencyRange band, unsigned bins)
        : _band(band), _bins(bins), _busy(history.getBinCount()) {
        // The newest sweeps are at the end. There must be at least SWEEPS of them, which calculate
        // checks before it builds this.
        for (auto sweep = history.entries.end() - SWEEPS; sweep != history.entries.end(); ++sweep) {
            for (std::size_t bin = 0; bin < _busy.size(); ++bin)
                _busy[bin] += sweep->values[bin] >= threshold;
        }
    }

    Utilization measure(FrequencyRange span) const {
        const int end = static_cast<int>(_busy.size());
        const BinSpan bins = getBinSpan(_band, _bins, span);
        Utilization utilization;
        // Bins beyond the history are left out, so a span that juts out of the band is judged by
        // the part inside, and one wholly outside has no samples.
        for (int bin = std::clamp(bins.first, 0, end); bin < std::min(bins.last, end); ++bin) {
            utilization.samples += SWEEPS;
            utilization.busy += _busy[bin];
        }
        return utilization;
    }

private:
    const FrequencyRange _band;
    const unsigned _bins;
    std::vector<std::uint32_t> _busy;
};

/// Percent of the time in which the span was free; NaN for one without bins.
float getGrade(const Utilization& utilization) {
    // 975 busy samples of 3900 give 75.
    return 100.0f - 100.0f * static_cast<float>(utilization.busy) / static_cast<float>(utilization.samples);
}

/// The places that an access point can move to: primary channels at 2.4 GHz, blocks as wide as its own at 5.
const ChannelGuide& getPlaces(const AccessPoint& accessPoint, float width) {
    Settings::ChannelGuide guide;
    if (accessPoint.band == AccessPointBand::Band2p4GHz) {
        // A pair has its centre to one side of the primary channel, so the sideband picks the
        // guide. A pair with neither sideband is treated as a single channel.
        const bool isPair = width > 22;
        guide = isPair && accessPoint.sideband == AccessPointSideband::Lower
                    ? Settings::GUIDE_2P4GHZ_40MHZ_ABOVE
                : isPair && accessPoint.sideband == AccessPointSideband::Upper
                    ? Settings::GUIDE_2P4GHZ_40MHZ_BELOW
                    : Settings::GUIDE_2P4GHZ_20MHZ;
    } else {
        // Tested from the widest down, each limit belonging to the narrower guide: exactly 40 MHz
        // takes the 40 MHz blocks.
        guide = width > 80   ? Settings::GUIDE_5GHZ_160MHZ
                : width > 40 ? Settings::GUIDE_5GHZ_80MHZ
                : width > 20 ? Settings::GUIDE_5GHZ_40MHZ
                             : Settings::GUIDE_5GHZ_20MHZ;
    }
    return *ChannelGuide::find(guide);
}

/// The primary channel with which the access point would have the best grade; its own when none is better.
std::uint8_t findBestChannel(const AccessPoint& accessPoint, FrequencyRange span,
                             const Occupancy& occupancy) {
    const int channel = accessPoint.channel & 0xFF;
    const float width = span.high - span.low;
    const float centre = span.low + width / 2;
    const bool is2p4GHz = accessPoint.band == AccessPointBand::Band2p4GHz;
    // At 5 GHz the place is the number of the block's centre: 5210 MHz gives 210 / 5 = 42.
    const int place = is2p4GHz ? channel : static_cast<int>(std::lround((centre - 5000.0f) / CHANNEL_STEP));
    int best = channel;
    // One that uses two blocks apart from each other cannot move as a whole.
    if (std::abs(channel - place) * CHANNEL_STEP > width / 2)
        return static_cast<std::uint8_t>(best);

    float bestGrade = getGrade(occupancy.measure(span));
    const ChannelGuide& places = getPlaces(accessPoint, width);
    for (const unsigned short candidate : places.channels) {
        // The guide's centres are in thousandths of a MHz. The whole span is moved, so each place
        // is measured at the same width.
        const float shift = static_cast<float>(places.getCentre(candidate)) / 1000 - centre;
        const float grade = getGrade(occupancy.measure({span.low + shift, span.high + shift}));
        // An equal grade does not win, so the access point stays where it is on a tie. NaN fails
        // the comparison as well, which rules out places without bins.
        if (grade > bestGrade) {
            bestGrade = grade;
            // Keeps the primary's position within the block: from 36 in the block around 42, the
            // block around 58 gives 36 + 58 - 42 = 52. At 2.4 GHz place equals channel, and the
            // candidate itself is left.
            best = channel + candidate - place;
        }
    }
    return static_cast<std::uint8_t>(best);
}

void remember(AccessPoint& accessPoint, std::uint8_t channel) {
    auto& history = accessPoint.optimizedChannelHistory;
    if (history.push_back(channel))
        return;
    // When full, the oldest entry is turned to the end and overwritten: {1, 6, 11} and a new 3
    // become {6, 11, 3}.
    std::rotate(history.begin(), history.begin() + 1, history.end());
    history[history.size() - 1] = channel;
}

template <std::size_t N>
void calculate(AppState& state, const SpectrumHistory<float, N>& history) {
    if (history.entries.size() < SWEEPS)
        return;
    constexpr float ABOVE_NOISE = 10.0f; // dB
    const Settings::DisplayFrequencyBand displayed = state.spectrumSettings.frequencyBand;
    const std::size_t index = state.spectrumSettings.getBandIndex();
    const AccessoryInfo info = state.getAccessoryInfo();
    const float noiseFloor = state.misc.noiseFloor;
    // Until a noise floor is known, the lowest level of the band stands in for it. With a floor of
    // -95 a bin is busy from -85 up.
    const float quiet = std::isnan(noiseFloor) ? info.bandMinLevel[index] : noiseFloor;
    const Occupancy occupancy(history, quiet + ABOVE_NOISE, getBandRange(displayed, {}),
                              info.binsPerSweep[index]);

    WifiChannelStatistics& statistics = state.wifiChannelStatistics;
    const auto measureChannels = [&occupancy](auto& channels, Settings::ChannelGuide guideId) {
        const ChannelGuide& guide = *ChannelGuide::find(guideId);
        // Runs over the statistics, so the guide must have at least as many channels as they do.
        for (std::size_t i = 0; i < channels.size(); ++i) {
            const float centre = static_cast<float>(guide.getCentre(guide.channels[i])) / 1000;
            channels[i] = occupancy.measure({centre - 10, centre + 10});
        }
    };
    if (displayed == Settings::BAND_2P4GHZ)
        measureChannels(statistics.channels24, Settings::GUIDE_B); // the one with all 14
    else
        measureChannels(statistics.channels5, Settings::GUIDE_5GHZ_20MHZ);

    for (AccessPoint* accessPoint : state.accessPoints) {
        const bool isSelected = statistics.isSelected(accessPoint->bssid.data());
        // Done before the test of the band, so an access point that is no longer selected loses
        // its history even while the other band is displayed.
        if (!isSelected)
            accessPoint->optimizedChannelHistory.clear();
        if (!state.isInDisplayedBand(*accessPoint))
            continue;
        FrequencyRange span;
        const bool hasSpan = accessPoint->getAccessPointFrequencyBoundary(&span.low, &span.high);
        const float grade = hasSpan ? getGrade(occupancy.measure(span)) : NAN;
        // Without a boundary or without bins the grade is NaN. gradePercent then keeps its old
        // value, so isGraded has to be asked first.
        accessPoint->isGraded = !std::isnan(grade);
        if (!accessPoint->isGraded)
            continue;
        accessPoint->gradePercent = grade;
        if (isSelected)
            remember(*accessPoint, findBestChannel(*accessPoint, span, occupancy));
    }
}

} // namespace

BinSpan getBinSpan(FrequencyRange band, unsigned binsPerSweep, FrequencyRange span) {
    const float binsPerMHz = static_cast<float>(binsPerSweep) / (band.high - band.low);
    // Rounds inwards, to the bins from first up to but not including last. With 200 bins over 2400
    // to 2500 MHz, the span 2402.3 to 2422.3 gives 5 and 44.
    return {static_cast<int>(std::ceil(binsPerMHz * (span.low - band.low))),
            static_cast<int>(std::floor(binsPerMHz * (span.high - band.low)))};
}

unsigned getSweepsUntilGrading(AppState& state) {
    const std::size_t present =
        state.withSpectrumGroup(state.spectrumSettings.getBandIndex(),
                                [](const auto& group) { return group.history.sweepCount.get(); });
    // 30 sweeps leave 70 to wait for; the minimum keeps the unsigned difference from wrapping once
    // there are more than 100.
    return static_cast<unsigned>(SWEEPS - std::min(present, SWEEPS));
}

void calculateChannelUtilization(AppState& state) {
    if (state.spectrumSettings.frequencyBand == Settings::BAND_2P4GHZ)
        calculate(state, state.spectrum2p4GHz.history);
    else if (state.spectrumSettings.frequencyBand == Settings::BAND_5GHZ)
        calculate(state, state.spectrum5GHz.history);
}
