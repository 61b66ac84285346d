/*
 * Turns cursor positions, measured levels and scales into the texts and colours of the readouts.
 * Readouts::update() writes the scales and trigger status of the power display, then lets a
 * short-lived CursorReader overwrite the entries that the cursors concern. Cursor positions are
 * fractions of the plot's sides; most are cut to whole steps by an Axis before they become
 * frequencies, times, levels or ratios. Levels pass through writeLevels(), which adds the
 * attenuation and picks the unit.
 */
#include "analyser/scene/Readouts.h"

#include "analyser/state/AppState.h"
#include "analyser/state/ChannelGuide.h"
#include "analyser/state/ColorMap.h"
#include "analyser/state/LevelTexts.h"

#include <algorithm>
#include <cmath>

using engine::Color3B;

namespace {

using Pair = std::array<float, 2>;
using Entries = std::array<Readouts::Entry, READOUT_COUNT>;

// Stands for a value that is NaN or infinite, such as a ratio to a reference pair of no length.
// The unit is still appended by the caller.
const std::string UNKNOWN = "--";

std::string fixed(float value, unsigned decimals) {
    return std::isfinite(value) ? AppState::getStringFromFloatWithPrecision(value, decimals) : UNKNOWN;
}

std::string withPrefix(float value, unsigned decimals) {
    return std::isfinite(value) ? AppState::getStringWithEngrUnitsFromFloatWithPrecision(value, decimals)
                                : UNKNOWN;
}

std::string threeDigits(float value) {
    return std::isfinite(value) ? AppState::getStringWith3SigEngrUnitsFromFloat(value, false) : UNKNOWN;
}

/// One side of the plot, read in whole steps.
struct Axis {
    /// The fraction of the side that a distance in points makes.
    float read(float points) const {
        const float step = length / steps;
        // Cuts toward zero, so opposite distances give opposite fractions. With a length of 500
        // and 1000 steps, 123.7 points are 247 whole steps of 0.5, which makes 0.247. The length
        // must not be zero.
        return step * std::trunc(points / step) / length;
    }
    // The distance is cut once as a whole, not at each end, so it can differ by a step from the
    // difference of two at() readings.
    float between(float from, float to) const { return read(to * length - from * length); }
    float at(float position) const { return between(0, position); }

    float length;
    float steps;
};

// Both are multiples of some whole. The first has a sign and belongs to the selected cursor; the
// second is the distance between the cursors and is never negative.
struct Measure {
    float at;
    float delta;
};

void writeScales(Entries& entries, AppState& state) {
    const AccessoryInfo accessory = state.getAccessoryInfo();
    entries[AMPLITUDE_SCALE].text = "A:" + fixed(accessory.getPowerLevelPerDivision(), 2) + "dB/div";
    // NAN makes the text "T:--sec/div" when there are no time scales to choose from.
    const float time = accessory.powerTimeScales.empty() ? NAN : state.getPowerTimePerDivision();
    entries[TIME_SCALE].text = "T:" + withPrefix(time, 0) + "sec/div";
}

std::string getTriggerStatus(AppState& state) {
    if (state.isRollingMode())
        return "";
    const int status = state.misc.acquisitionStatus;
    if (status == 0)
        return AppState::getLocalizedString("MAIN_SCENE_LABEL_TRIGGERED");
    // Status 1 counts as an automatic trigger only in auto mode; otherwise it reads as uncertain,
    // like any other status but 0.
    return AppState::getLocalizedString(status == 1 && state.powerSettings.autoMode
                                            ? "MAIN_SCENE_LABEL_AUTO_TRIGGER"
                                            : "MAIN_SCENE_LABEL_UNCERTAIN_TRIGGER");
}

/// Turns the positions of the cursors into the texts of their readouts.
class CursorReader {
public:
    CursorReader(Entries& entries, AppState& state, const engine::Size& plot)
        : _entries(entries), _state(state), _x{plot.width, 1000}, _y{plot.height, 800} {}

    void readSpectrum() {
        const SpectrumSettings::DisplayMode mode = _state.spectrumSettings.displayMode;
        readFrequency();
        // The waterfall row has no level, so AT_AMPLITUDE is free for the time. With both plots
        // shown, the level needs that entry and the time goes to AT_TIME_2.
        if (mode == SpectrumSettings::MODE_WATERFALL)
            return readWaterfallTime(AT_AMPLITUDE);
        if (mode == SpectrumSettings::MODE_BOTH)
            readWaterfallTime(AT_TIME_2);

        if (_cursors.verticalCursors)
            return readTraces();
        // The entry may still have the colour of a trace or of the waterfall's cursors.
        paint(AT_AMPLITUDE, AppState::CURSORS_SPECTRUM_COLOR);
        readLevelAxis(_state.misc.rssiLimitLow, _state.misc.rssiLimitHigh, 0, 1);
    }

    void readPower() {
        const PowerChannel& channel =
            _state.powerSettings.selectedChannelIndex == 1 ? _state.referenceChannel : _state.powerChannel;
        paint(AT_AMPLITUDE, channel.color);
        paint(AT_TIME, channel.color);
        if (_cursors.verticalCursors) {
            readTrace(AT_AMPLITUDE, 0, 2);
            readTimeAxis();
        } else if (_cursors.horizontalUnitType == CursorsDisplay::UNIT_RATIO) {
            readLevelRatio();
        } else if (_cursors.horizontalUnitType == CursorsDisplay::UNIT_BASE) {
            const AccessoryInfo accessory = _state.getAccessoryInfo();
            readLevelAxis(accessory.powerMinLevel, accessory.powerMaxLevel, channel.position, 2);
        }
    }

private:
    // Expects the readout of a value; its difference is the enumerator that follows.
    void write(Readout at, std::string atText, std::string deltaText) {
        _entries[at].text = std::move(atText);
        _entries[deltaOf(at)].text = std::move(deltaText);
    }

    void paint(Readout at, const Color3B& color) { _entries[at].color = _entries[deltaOf(at)].color = color; }

    void readFrequency() {
        const SpectrumSettings& settings = _state.spectrumSettings;
        const FrequencyRange band = getBandRange(settings.frequencyBand, settings.sub1GHzBand);
        // The band's limits are in MHz. From 2400 to 2500, a cursor at 0.2504 is cut to 0.25 and
        // reads 2.425 GHz.
        const float span = (band.high - band.low) * 1e6f;
        const Pair& x = _cursors.cursorPositions;
        write(AT_TIME, "@Hz: " + threeDigits(band.low * 1e6f + _x.at(x[_selected]) * span) + "Hz",
              "ΔHz: " + threeDigits(std::fabs(_x.between(x[0], x[1])) * span) + "Hz");
        paint(AT_TIME, AppState::CURSORS_SPECTRUM_COLOR);
    }

    void readWaterfallTime(Readout at) {
        const float range = std::clamp<float>(static_cast<float>(_state.misc.displayTimeRange) / 1000,
                                              AppState::getDisplayTimeScaleSmallest(),
                                              AppState::getDisplayTimeScaleLargest());
        const Pair& y = _cursors.waterfallCursorPositions;
        // Time zero is at the top edge, and the range is reached at the bottom: with 10 seconds, a
        // cursor at 0.8 reads 2 seconds. These positions are not cut to steps.
        write(at, "@t: " + threeDigits(range * (1 - y[_selected])) + "s",
              "Δt: " + threeDigits(range * std::fabs(y[1] - y[0])) + "s");
        paint(at, AppState::CURSORS_WATERFALL_HORZ_COLOR);
    }

    void readTraces() {
        const SpectrumSettings& settings = _state.spectrumSettings;
        for (std::size_t slot = 0; slot < TRACE_READOUTS.size(); ++slot) {
            const SpectrumSettings::DisplayWaveType type = settings.displayWaveTypes[slot];
            // A skipped slot does not move the others up: the second slot's trace keeps
            // AT_AMPLITUDE_2 even if the first is no line.
            if (!SpectrumSettings::isLine(type))
                continue;
            const std::size_t kind = SpectrumSettings::getKind(type);
            paint(TRACE_READOUTS[slot], lightenForText(settings.waveColors[kind]));
            readTrace(TRACE_READOUTS[slot], kind, 1);
        }
    }

    void readTrace(Readout at, std::size_t kind, unsigned decimals) {
        // These are levels already measured at the two cursors, so only the attenuation and the
        // unit remain to be applied.
        const auto& levels = _state.cursorMeasuredValues.cursorValue[kind];
        writeLevels(at, {levels[0], levels[1]}, decimals, "Ws:");
    }

    /// The trace is drawn higher by its offset, in points.
    void readLevelAxis(float low, float high, float offset, unsigned decimals) {
        Pair levels = _cursors.horizontalCursorPositions;
        // The offset is taken off in points before the cut to steps. In a plot 400 high from -100
        // to 0, a cursor at 0.75 is at 300 points and gives -25; with an offset of 40 it gives
        // -35.
        for (float& level : levels)
            level = low + (high - low) * _y.read(level * _y.length - offset);
        writeLevels(AT_AMPLITUDE, levels, decimals, "ΔW:");
    }

    void writeLevels(Readout at, const Pair& levels, unsigned decimals, const char* deltaOfWatts) {
        // The attenuation must be added while the levels are logarithmic. It cancels out of a
        // difference in dB, but it scales one in watts, which is why watts are subtracted after
        // the conversion.
        const float attenuation = _state.getAttenuation();
        const float level = levels[_selected] + attenuation;
        const float other = levels[1 - _selected] + attenuation;
        if (_inWatts)
            write(at, "@W:" + threeDigits(toWatts(level)) + "W",
                  deltaOfWatts + threeDigits(std::fabs(toWatts(other) - toWatts(level))) + "W");
        else
            write(at, "@dBm:" + fixed(level, decimals) + "dBm",
                  "ΔdBm:" + fixed(std::fabs(other - level), decimals) + "dB");
    }

    /// In lengths of the reference pair, from its first cursor.
    Measure measureAgainst(const Pair& reference, const Axis& axis, const Pair& cursors) const {
        // With a reference from 0.2 to 0.6, a selected cursor at 0.8 and the other at 0.4, the
        // position is 1.5 and the distance 1. A reference shorter than one step makes the unit
        // zero, and the result then shows as "--".
        const float unit = axis.between(reference[0], reference[1]);
        return {axis.between(reference[0], cursors[_selected]) / unit,
                std::fabs(axis.between(cursors[0], cursors[1]) / unit)};
    }

    void readLevelRatio() {
        const Pair& y = _cursors.horizontalCursorPositions;
        const Measure ratio = _cursors.horizontalUnitOption == 1
                                  ? measureAgainst(_cursors.horizontalMeasurePositions, _y, y)
                                  : Measure{_y.at(y[_selected]), std::fabs(_y.between(y[0], y[1]))};
        const std::string unit = _inWatts ? "W:" : "dBm:";
        write(AT_AMPLITUDE, "@" + unit + fixed(ratio.at * 100, 2) + "%",
              "Δ" + unit + fixed(ratio.delta * 100, 2) + "%");
    }

    void readTimeAxis() {
        switch (_cursors.verticalUnitType) {
        case CursorsDisplay::UNIT_BASE:
            return readTime();
        case CursorsDisplay::UNIT_PHASE:
            return readTimeRatio(360, "°");
        case CursorsDisplay::UNIT_RATIO:
            return readTimeRatio(100, "%");
        }
    }

    /// Without a reference pair the plot runs from minus one whole to plus one.
    void readTimeRatio(float whole, const char* unit) {
        const Pair& x = _cursors.cursorPositions;
        const Measure ratio =
            _cursors.verticalUnitOption == 1
                ? measureAgainst(_cursors.verticalMeasurePositions, _x, x)
                : Measure{2 * _x.at(x[_selected]) - 1, 2 * std::fabs(_x.between(x[0], x[1]))};
        write(AT_TIME, "@t:" + fixed(ratio.at * whole, 2) + unit,
              "Δt:" + fixed(ratio.delta * whole, 2) + unit);
    }

    void readTime() {
        const float perDivision = _state.getPowerTimePerDivision();
        // The fallback of 1 keeps the division below defined when there is no time per division.
        const float width = perDivision > 0 ? AccessoryInfo::POWER_TIME_DIVISIONS * perDivision : 1;
        // The trigger's place as a fraction of the width: the middle without delay, further left
        // with a positive one, and at most the right edge. With a width of 10 ms and a delay of 2
        // ms it is at 0.3, so a cursor near 0.7 reads about 4 ms.
        const float trigger = std::min(0.5f - _state.powerSettings.triggerDelay / width, 1.0f);
        const Pair& x = _cursors.cursorPositions;
        const float time = _x.between(trigger, x[_selected]) * width;
        // Both cursors are measured from the trigger and then subtracted, so the difference agrees
        // with the two times they would read.
        const float delta = std::fabs(_x.between(trigger, x[1 - _selected]) * width - time);
        // Option 1 shows reciprocals: 4 ms become 250 Hz. Zero is caught first, as 0 for the
        // position and "∞" for the difference.
        if (_cursors.verticalUnitOption == 1)
            write(AT_TIME, "@t: " + threeDigits(time == 0 ? 0 : std::fabs(1 / time)) + "Hz",
                  "Δt: " + (delta == 0 ? "∞" : threeDigits(1 / delta)) + "Hz");
        else
            write(AT_TIME, "@t: " + threeDigits(time) + "s", "Δt: " + threeDigits(delta) + "s");
    }

    Entries& _entries;
    AppState& _state;
    const Axis _x;
    const Axis _y;
    // This and the next two are initialised from members above them, so the order of declaration
    // matters.
    const CursorsDisplay& _cursors = _state.cursorsDisplay;
    // Any selection but 0 counts as the second cursor, which keeps the index within a Pair.
    const std::size_t _selected = _cursors.selectedCursor != 0;
    const bool _inWatts = _state.commonSettings.units != CommonSettings::UNITS_DBM;
};

} // namespace

// These texts serve until the first update; ReadoutStrip also creates its labels from them. The
// colours of the scales and the trigger status stay as set here, since update() paints only the
// cursors' readouts.
Readouts::Readouts() {
    entries[AMPLITUDE_SCALE] = {"A:10.00dB/div", Color3B::WHITE};
    entries[TIME_SCALE] = {"Hz:10.00GHz/div", Color3B::WHITE};
    entries[TRIGGER_STATUS] = {"TRIG?", Color3B(0, 255, 255)};
    for (const Readout at : {AT_TIME, AT_TIME_2}) {
        entries[at] = {"@Hz: 2500 MHz", Color3B::RED};
        entries[deltaOf(at)] = {"ΔHz: 2500 MHz", Color3B::RED};
    }
    const Color3B colors[] = {Color3B::ORANGE, Color3B::MAGENTA, Color3B::YELLOW};
    for (std::size_t slot = 0; slot < TRACE_READOUTS.size(); ++slot) {
        entries[TRACE_READOUTS[slot]] = {"@dBm: -100.00dBm", colors[slot]};
        entries[deltaOf(TRACE_READOUTS[slot])] = {"ΔdBm: -100.00dBm", colors[slot]};
    }
}

void Readouts::update(AppState& state, const engine::Size& plot) {
    const bool spectrum = state.commonSettings.spectrumMode;
    if (!spectrum) {
        writeScales(entries, state);
        entries[TRIGGER_STATUS].text = getTriggerStatus(state);
    }
    // The scales above are wanted without cursors too, so this check comes after them. A plot
    // without size would make the steps of an Axis zero.
    if (!state.cursorsDisplay.cursorsActive || plot.width <= 0 || plot.height <= 0)
        return;
    CursorReader reader(entries, state, plot);
    if (spectrum)
        reader.readSpectrum();
    else
        reader.readPower();
}
