/*
 * Holds the parts of the trace code that do not depend on the number of bins: counting sweeps in a
 * time, collecting peaks, and reading levels between bins.
 */
#include "analyser/views/spectrum/SpectrumTraces.h"

#include <cmath>

std::size_t TraceTiming::countSweeps(float time, std::size_t available) const {
    const float sweeps = time / sweepPeriod;
    // With a period of 0.1, a time of 0.45 covers 4 sweeps. The limit is applied before the
    // conversion, so a huge quotient cannot overflow.
    return sweeps > 1 ? static_cast<std::size_t>(std::min(sweeps, static_cast<float>(available))) : 1;
}

PeakList findPeaks(std::span<const float> levels) {
    PeakList peaks;
    for (std::size_t bin = 0; bin < levels.size(); ++bin)
        insertPeak(peaks, bin, levels[bin]);
    return peaks;
}

SpectrumTraces::Reading SpectrumTraces::read(float fraction) const {
    if (getBinCount() == 0) {
        Reading nothing{};
        nothing.levels.fill(NAN);
        return nothing;
    }
    const std::size_t lastBin = getBinCount() - 1;
    // With 11 bins, a fraction of 0.25 gives place 2.5, halfway between bins 2 and 3. At the right
    // edge both neighbours are the last bin.
    const float place = fraction > 0 ? std::min(fraction, 1.0f) * static_cast<float>(lastBin) : 0;
    Reading reading{static_cast<std::size_t>(place), {}};
    const std::size_t nextBin = std::min(reading.bin + 1, lastBin);
    for (std::size_t kind = 0; kind < KINDS; ++kind)
        reading.levels[kind] =
            std::lerp(levels[kind][reading.bin], levels[kind][nextBin], place - std::floor(place));
    return reading;
}
