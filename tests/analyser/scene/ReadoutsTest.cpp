/*
 * Checks the texts of the cursor and scale readouts, and the places where they stand. A test sets
 * cursors, units and measured values in the shared state; say() then updates the readouts from
 * that state and the plot size and returns one text, and sayPair() adds the matching difference.
 * The layout is checked apart from the texts, on fixed sizes.
 */
#include "analyser/scene/Readouts.h"

#include "analyser/scene/ReadoutLayout.h"
#include "tests/support/CleanState.h"

#include <gtest/gtest.h>

namespace {

using enum SpectrumSettings::DisplayWaveType;

struct ReadoutsTest : testing::Test, CleanState {
    ReadoutsTest() {
        cursors.cursorsActive = true;
        state.spectrumSettings.displayWaveTypes = {Shared(WAVE_RAW), Shared(WAVE_HEAT_MAP),
                                                   Shared(WAVE_MAX_HOLD)};
    }

    std::string say(Readout readout) {
        // Updating before each read means a test may change the state at any time without a call
        // of its own.
        readouts.update(state, plot);
        return readouts.entries[readout].text;
    }
    std::string sayPair(Readout at) { return say(at) + " | " + say(deltaOf(at)); }

    void measure(int kind, float first, float second) {
        state.cursorMeasuredValues.cursorValue[kind] = {Shared(first), Shared(second)};
    }
    void usePowerMeter() {
        AccessoryInfo accessory;
        // One scale of 0.001 s per division is enough for the time axis, which spans ten
        // divisions.
        accessory.powerTimeScales.push_back(0.001f);
        state.setAccessoryInfo(accessory);
        state.commonSettings.spectrumMode = false;
    }

    CursorsDisplay& cursors = state.cursorsDisplay;
    engine::Size plot{1000, 800};
    Readouts readouts;
};

TEST_F(ReadoutsTest, ReadTheSpectrumAndTheWaterfall) {
    measure(0, -60, -72.5f);
    EXPECT_EQ(sayPair(AT_TIME), "@Hz: 2425 MHz | ΔHz: 50.0 MHz");
    // Time runs back from the top: a cursor at a quarter of 60 s reads 45 s, and the other is 30 s
    // away.
    EXPECT_EQ(sayPair(AT_TIME_2), "@t: 45.0 s | Δt: 30.0 s");
    EXPECT_EQ(sayPair(AT_AMPLITUDE), "@dBm:-60.0dBm | ΔdBm:12.5dB");
    // No value was measured for the third trace, so dashes stand in for the number.
    EXPECT_EQ(sayPair(AT_AMPLITUDE_3), "@dBm:--dBm | ΔdBm:--dB");

    cursors.selectedCursor = 1;
    state.spectrumSettings.frequencyBand = SpectrumSettings::BAND_6GHZ;
    state.spectrumSettings.displayMode = SpectrumSettings::MODE_WATERFALL;
    state.misc.displayTimeRange = 600000;
    // The second cursor is now selected, at three quarters: 5925 + 0.75 * 1200 = 6825 MHz.
    EXPECT_EQ(sayPair(AT_TIME), "@Hz: 6825 MHz | ΔHz: 600 MHz");
    EXPECT_EQ(sayPair(AT_AMPLITUDE), "@t: 150 s | Δt: 300 s");
}

TEST_F(ReadoutsTest, LevelsIncludeTheAttenuationAtBothKindsOfCursor) {
    state.commonSettings.externalAttenuation = 20;
    measure(0, -77.5f, -32.5f); // where the horizontal cursors lie
    for (const bool vertical : {true, false}) {
        cursors.verticalCursors = vertical;
        state.commonSettings.units = CommonSettings::UNITS_DBM;
        // With 20 dB added, -77.5 becomes -57.5 and -32.5 becomes -12.5, so the difference remains
        // 45 dB.
        EXPECT_EQ(sayPair(AT_AMPLITUDE), "@dBm:-57.5dBm | ΔdBm:45.0dB");
        state.commonSettings.units = CommonSettings::UNITS_WATT;
        EXPECT_EQ(say(AT_AMPLITUDE), "@W:1.78 nW");
        // In watts the powers themselves are subtracted: 56.2 μW less 1.78 nW still rounds to 56.2
        // μW.
        EXPECT_EQ(say(DELTA_AMPLITUDE), vertical ? "Ws:56.2 μW" : "ΔW:56.2 μW");
    }
}

TEST_F(ReadoutsTest, ReadThePowerMetersTimeAxisInEveryUnit) {
    usePowerMeter();
    EXPECT_EQ(say(AMPLITUDE_SCALE), "A:5.00dB/div");
    EXPECT_EQ(say(TIME_SCALE), "T:1 msec/div");

    using enum CursorsDisplay::UnitType;
    // Zero time is the middle of the plot, so 0.25 is a quarter of 10 ms before it, -2.50 ms, and
    // option 1 gives the inverse, 400 Hz. With the reference from 0.25 to 0.75 as one turn, 0.375
    // is 90°. Cursors at one place give an infinite frequency, and a reference of almost no width
    // gives dashes.
    const struct {
        CursorsDisplay::UnitType unit;
        std::uint8_t option;
        std::array<float, 2> positions, reference;
        const char* text;
    } cases[] = {
        {UNIT_BASE, 0, {0.25f, 0.75f}, {}, "@t: -2.50 ms | Δt: 5.00 ms"},
        {UNIT_BASE, 1, {0.25f, 0.75f}, {}, "@t: 400 Hz | Δt: 200 Hz"},
        {UNIT_BASE, 1, {0.5f, 0.5f}, {}, "@t: 0.00 Hz | Δt: ∞Hz"},
        {UNIT_PHASE, 0, {0.25f, 0.75f}, {}, "@t:-180.00° | Δt:360.00°"},
        {UNIT_PHASE, 1, {0.375f, 0.5f}, {0.25f, 0.75f}, "@t:90.00° | Δt:90.00°"},
        {UNIT_RATIO, 1, {0.5f, 1.0f}, {0.25f, 0.75f}, "@t:50.00% | Δt:100.00%"},
        {UNIT_RATIO, 1, {0.25f, 0.75f}, {0.5f, 0.5001f}, "@t:--% | Δt:--%"},
    };
    for (const auto& test : cases) {
        cursors.verticalUnitType = test.unit;
        cursors.verticalUnitOption = test.option;
        cursors.cursorPositions = test.positions;
        cursors.verticalMeasurePositions = test.reference;
        EXPECT_EQ(sayPair(AT_TIME), test.text);
    }
}

TEST_F(ReadoutsTest, ReadThePowerMetersLevelAxisAgainstTheMeasuredTrace) {
    usePowerMeter();
    cursors.verticalCursors = false;
    state.powerSettings.selectedChannelIndex = 1;
    state.referenceChannel.position = 100;
    // Half the height is four of eight divisions, and at 5 dB each that makes 20 dB.
    EXPECT_EQ(sayPair(AT_AMPLITUDE), "@dBm:-35.00dBm | ΔdBm:20.00dB");
    cursors.horizontalUnitType = CursorsDisplay::UNIT_RATIO;
    EXPECT_EQ(sayPair(AT_AMPLITUDE), "@dBm:25.00% | ΔdBm:50.00%");

    plot.height = 576; // rounding makes it 799 whole steps, and a fraction
    cursors.horizontalCursorPositions = {0.2501f, 0.7502f};
    // Without rounding to a step of the trace these would read 25.01% and 50.01%.
    EXPECT_EQ(sayPair(AT_AMPLITUDE), "@dBm:25.00% | ΔdBm:50.00%");
}

TEST_F(ReadoutsTest, StandInEvenColumnsWithTheTracesStacked) {
    const ReadoutLayout layout{{930, 80}, 30, 90, 90, 50, 100, 100, 100, 100};
    ReadoutLayout::Places places = layout.place(state);
    // Two rows share the height of 80, centred at 60 and 20, while a readout alone in its column
    // stands at 40.
    EXPECT_EQ(places[AT_TIME], engine::Vec2(150, 60));
    EXPECT_EQ(places[AT_TIME_2], engine::Vec2(150, 20));
    EXPECT_EQ(places[AT_AMPLITUDE_3], engine::Vec2(350, 20));
    EXPECT_EQ(places[DELTA_AMPLITUDE], engine::Vec2(750, 60));
    // The second trace is a heat map, which has no level to read, so it gets no place.
    EXPECT_FALSE(places[AT_AMPLITUDE_2] || places[TRIGGER_STATUS]);

    cursors.cursorsActive = false;
    // Without cursors no readout is placed in the spectrum, but the power meter still shows its
    // scales.
    EXPECT_EQ(layout.place(state), ReadoutLayout::Places{});
    usePowerMeter();
    places = layout.place(state);
    EXPECT_EQ(places[TIME_SCALE], engine::Vec2(850, 40));
    EXPECT_FALSE(places[AT_TIME]);
}

} // namespace
