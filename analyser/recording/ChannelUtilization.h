#pragma once

#include "analyser/state/ChannelGuide.h"

class AppState;

/// Bins of a sweep, from first up to but not including last.
struct BinSpan {
    int first = 0;
    int last = 0;
};

/// The bins wholly inside a span, of a sweep that divides the band evenly. They can lie outside the sweep.
BinSpan getBinSpan(FrequencyRange band, unsigned binsPerSweep, FrequencyRange span);

/// How many more sweeps the displayed Wi-Fi band needs before it can be graded. Needs no lock.
unsigned getSweepsUntilGrading(AppState& state);

/// Measures how busy the Wi-Fi channels of the displayed band are, and grades its access points by it. Needs
/// 2.4 or 5 GHz and 100 sweeps. Caller holds SPECTRUM_DATA and ACCESS_POINT_DATA.
void calculateChannelUtilization(AppState& state);
