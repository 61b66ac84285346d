/*
 * Chooses which readouts the present settings show and gives each a centre point within the strip.
 * While cursors are active, one of three row builders lists columns of stacked readouts for the
 * power, waterfall or spectrum display, and spread() turns that row into coordinates. Without
 * cursors, the power display keeps its scales and trigger status at fixed places and the spectrum
 * shows nothing. A readout left without a place is one to hide.
 */
#include "analyser/scene/ReadoutLayout.h"

#include "analyser/state/StoredState.h"

#include <algorithm>
#include <vector>

namespace {

using Stack = std::vector<Readout>; // top first

struct Column {
    float width;
    Stack readouts;
};
using Row = std::vector<Column>;

// Works on its own copy. The stack may hold only readouts of values, since deltaOf() just steps to
// the next enumerator: {AT_TIME, AT_AMPLITUDE} becomes {DELTA_TIME, DELTA_AMPLITUDE}.
Stack deltasOf(Stack stack) {
    std::ranges::transform(stack, stack.begin(), deltaOf);
    return stack;
}

Row getPowerRow(const ReadoutLayout& layout, const CursorsDisplay& cursors) {
    // Time and amplitude share a column, so it must hold the wider of them; the column of
    // differences gets the same width.
    const float width = std::max(
        {layout.atTimeWidth, layout.deltaTimeWidth, layout.atAmplitudeWidth, layout.deltaAmplitudeWidth});
    const Stack values = cursors.verticalCursors ? Stack{AT_TIME, AT_AMPLITUDE} : Stack{AT_AMPLITUDE};
    return {{layout.amplitudeScaleWidth, {AMPLITUDE_SCALE}},
            {width, values},
            {layout.triggerStatusWidth, {TRIGGER_STATUS}},
            {width, deltasOf(values)},
            {layout.timeScaleWidth, {TIME_SCALE}}};
}

// A waterfall alone has no level to show: CursorReader writes its time into AT_AMPLITUDE and the
// frequency into AT_TIME.
Row getWaterfallRow(const ReadoutLayout& layout) {
    const float time = std::max(layout.atTimeWidth, layout.deltaTimeWidth);
    const float amplitude = std::max(layout.atAmplitudeWidth, layout.deltaAmplitudeWidth);
    return {
        {amplitude, {AT_AMPLITUDE}}, {time, {AT_TIME}}, {amplitude, {DELTA_AMPLITUDE}}, {time, {DELTA_TIME}}};
}

/// The values at the selected cursor, in columns from the left.
std::vector<Stack> getSpectrumValues(const StoredState& settings) {
    const SpectrumSettings& spectrum = settings.spectrumSettings;
    const bool withWaterfall = spectrum.displayMode == SpectrumSettings::MODE_BOTH;
    Stack traces;
    // The same test as in CursorReader::readTraces(), so the traces placed here are the ones that
    // get fresh texts.
    for (std::size_t slot = 0; slot < TRACE_READOUTS.size(); ++slot)
        if (SpectrumSettings::isLine(spectrum.displayWaveTypes[slot]))
            traces.push_back(TRACE_READOUTS[slot]);

    const bool vertical = settings.cursorsDisplay.verticalCursors;
    if (vertical && !traces.empty())
        return {withWaterfall ? Stack{AT_TIME, AT_TIME_2} : Stack{AT_TIME}, traces};
    // Without a trace to stack, each value gets a column of its own.
    std::vector<Stack> columns{Stack{vertical ? AT_TIME : AT_AMPLITUDE}};
    if (withWaterfall)
        columns.push_back({AT_TIME_2});
    return columns;
}

Row getSpectrumRow(const ReadoutLayout& layout, const StoredState& settings) {
    // The first readout decides for its whole stack, so no stack may be empty; getSpectrumValues()
    // adds the traces only if there are some.
    const auto isTime = [](const Stack& stack) { return stack[0] == AT_TIME || stack[0] == AT_TIME_2; };
    const std::vector<Stack> values = getSpectrumValues(settings);
    Row row;
    for (const Stack& stack : values)
        row.push_back({isTime(stack) ? layout.atTimeWidth : layout.atAmplitudeWidth, stack});
    for (const Stack& stack : values)
        row.push_back({isTime(stack) ? layout.deltaTimeWidth : layout.deltaAmplitudeWidth, deltasOf(stack)});
    return row;
}

/// With equal gaps between the columns and at both ends. A stack reaches from three quarters of the height
/// down to one quarter.
ReadoutLayout::Places spread(const Row& row, float width, float height) {
    float room = width;
    for (const Column& column : row)
        room -= column.width;
    // Three columns of 100 in a width of 500 leave 200 for four gaps of 50, which puts the centres
    // at 100, 250 and 400.
    const float gap = room / static_cast<float>(row.size() + 1);

    ReadoutLayout::Places places;
    float left = gap;
    for (const auto& [columnWidth, readouts] : row) {
        const auto last = static_cast<float>(readouts.size() - 1);
        for (std::size_t line = 0; line < readouts.size(); ++line) {
            // A single line stands at half height, which also avoids dividing by zero; three lines
            // stand at 0.75, 0.5 and 0.25.
            const float level = last == 0 ? 0.5f : 0.75f - 0.5f * static_cast<float>(line) / last;
            places[readouts[line]] = engine::Vec2(left + columnWidth / 2, level * height);
        }
        left += columnWidth + gap;
    }
    return places;
}

} // namespace

ReadoutLayout::Places ReadoutLayout::place(const StoredState& settings) const {
    const float width = strip.width - handleWidth;
    const bool spectrum = settings.commonSettings.spectrumMode;
    if (settings.cursorsDisplay.cursorsActive) {
        if (!spectrum)
            return spread(getPowerRow(*this, settings.cursorsDisplay), width, strip.height);
        const bool waterfall = settings.spectrumSettings.displayMode == SpectrumSettings::MODE_WATERFALL;
        return spread(waterfall ? getWaterfallRow(*this) : getSpectrumRow(*this, settings), width,
                      strip.height);
    }

    constexpr float MARGIN = 5;
    Places places;
    if (!spectrum) {
        places[AMPLITUDE_SCALE] = {MARGIN + amplitudeScaleWidth / 2, strip.height / 2};
        // Centred on the whole strip, whereas the time scale next to it keeps clear of the handle.
        places[TRIGGER_STATUS] = {strip.width / 2, strip.height / 2};
        places[TIME_SCALE] = {width - MARGIN - timeScaleWidth / 2, strip.height / 2};
    }
    return places;
}
