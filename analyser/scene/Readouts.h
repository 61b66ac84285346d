#pragma once

#include "analyser/state/Settings.h"
#include "engine/math/Color.h"
#include "engine/math/Size.h"

#include <array>
#include <string>

class AppState;

/// The texts that stand where the bar was. Each difference of two cursors follows the selected cursor's
/// value.
enum Readout {
    AMPLITUDE_SCALE,
    TIME_SCALE,
    TRIGGER_STATUS,
    AT_TIME, // along the horizontal axis: a frequency in the spectrum
    DELTA_TIME,
    AT_TIME_2, // the waterfall's time while it shows below the spectrum
    DELTA_TIME_2,
    AT_AMPLITUDE, // of the first trace, a horizontal cursor, or the time of a waterfall alone
    DELTA_AMPLITUDE,
    AT_AMPLITUDE_2,
    DELTA_AMPLITUDE_2,
    AT_AMPLITUDE_3,
    DELTA_AMPLITUDE_3,
    READOUT_COUNT
};

constexpr Readout deltaOf(Readout at) {
    return static_cast<Readout>(at + 1);
}

/// For each trace of the spectrum.
constexpr std::array<Readout, 3> TRACE_READOUTS{AT_AMPLITUDE, AT_AMPLITUDE_2, AT_AMPLITUDE_3};

/// What the readouts say. One that the present settings give no meaning keeps what it said last.
struct Readouts {
    struct Entry {
        std::string text;
        engine::Color3B color;
    };

    Readouts();

    /// The plot's size is in points: cursors are read in steps of a thousandth of its width.
    void update(AppState& state, const engine::Size& plot);

    std::array<Entry, READOUT_COUNT> entries;
};
