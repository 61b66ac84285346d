/*
 * Pins the byte images in which the settings records are stored, and what becomes of images that
 * are short, long or out of range. Most tests encode a record and compare it with bytes written
 * out by hand, then decode those bytes and encode them again, so that an error in either direction
 * shows. The later ones patch single bytes at fixed offsets, so a field that moves breaks them as
 * well as the users' stored settings.
 */
#include "analyser/state/Settings.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

namespace {

using Bytes = std::vector<std::uint8_t>;

template <class Record>
Record decode(const Bytes& bytes) {
    // The record starts with its factory values, and whatever the decoder does not fill in keeps
    // them. The tests of short and long images rest on this.
    Record record;
    decodeRecord(bytes.data(), bytes.size(), record);
    return record;
}

void putFloat(Bytes& bytes, std::size_t position, float value) {
    // Copies the bytes because a position in the image need not suit a float's alignment. The
    // caller must leave room for four bytes after the position.
    std::memcpy(bytes.data() + position, &value, sizeof value);
}

// The images are written down here as they lie in the users' preferences.

TEST(Settings, StoresCommonSettings) {
    CommonSettings settings;
    settings.externalAttenuation = -2.5f;
    settings.internalAttenuation = CommonSettings::Attenuation(3);
    settings.showDots = true;
    settings.spectrumMode = false;
    settings.units = CommonSettings::UNITS_WATT;
    // The first four bytes are -2.5f with the lowest byte first, 0xC0200000. A change of field
    // order or width shows here.
    const Bytes stored = {0x00, 0x00, 0x20, 0xC0, 3, 0, 0, 1, 0, 1, 1, 0};
    EXPECT_EQ(encodeRecord(settings), stored);
    EXPECT_EQ(encodeRecord(decode<CommonSettings>(stored)), stored);
}

TEST(Settings, StoresFactorySpectrumSettings) {
    // The offsets patched further down can be counted off here: the band lies at 4 to 7, the
    // region at 8, the first trace at 11, the decay hold at 16, the first peak count at 64 and the
    // refresh rate at 88.
    const Bytes stored = {
        2,    0,    0,    0,                                                    // display mode
        0,    0,    0,    0,    0,    1,    0,                                  // band, region, access points
        6,    0,    0,    0,    0,                                              // traces
        0x00, 0x00, 0x80, 0x3F, 0x00, 0x00, 0x00, 0x40, 0x00, 0x00, 0x80, 0x3F, // 1.0, 2.0, 1.0
        0,    0,    0,    0,    0,    0,    0,    0,                            // colour maps
        0x00, 0x00, 0xAA, 0xC2, 0x00, 0x00, 0x14, 0xC2, 0,    0,    0,    0,    // -85, -37
        63,   63,   213,  255,  0,    0,    0,    255,  255,  0,    255,  0,    255, 0, 255, // trace colours
        0,    5,    5,    5,    5,    5,    5,    5,    0,                                   // peaks
        3,    0,    0,    0,    8,    0,    0,    0,    13,   0,    0,    0,                 // channel guides
        1,    1,    3,    1,                          // measure, scaling, sorting
        0x00, 0x00, 0xF0, 0x41, 11,   1,    1,    0}; // 30 s, sorting, strip
    ASSERT_EQ(stored.size(), 96u);
    EXPECT_EQ(encodeRecord(SpectrumSettings()), stored);
    EXPECT_EQ(encodeRecord(decode<SpectrumSettings>(stored)), stored);
}

TEST(Settings, StoresFactoryPowerSettings) {
    // Bytes 4 to 7 hold the persistence of 2.0, byte 8 the time scale index 15, and bytes 33 and
    // 35 the trigger type and source B, which the test of foreign values overwrites.
    const Bytes stored = {0,    0,    0, 0, 0x00, 0x00, 0x00, 0x40, 15,  0,   0,   0,   0,   0,    0,
                          0,    0,    0, 0, 0,    0,    0,    0,    0,   1,   1,   0,   0,   0xE1, 0x7A,
                          0xF4, 0xC1, 1, 0, 0,    1,    1,    0,    255, 255, 255, 255, 255, 255};
    ASSERT_EQ(stored.size(), 44u);
    EXPECT_EQ(encodeRecord(PowerSettings()), stored);
    EXPECT_EQ(encodeRecord(decode<PowerSettings>(stored)), stored);
}

TEST(Settings, StoresTheSmallRecords) {
    PowerChannel channel{.active = true, .position = -2.0f, .color = {1, 2, 3}};
    EXPECT_EQ(encodeRecord(channel), (Bytes{1, 0, 0, 0, 0x00, 0x00, 0x00, 0xC0, 1, 2, 3, 0}));
    EXPECT_EQ(encodeRecord(DemoState()), (Bytes{6, 1, 1, 0}));

    CursorsDisplay cursors;
    cursors.selectedCursor = 1;
    cursors.cursorPositions = {0.5f, 1.0f};
    // The larger position is given first on purpose: the last eight bytes of the image must read
    // 0.0, then 1.0.
    cursors.setVerticallMeasurePosititions(1.0f, 0.0f);
    const Bytes stored = encodeRecord(cursors);
    ASSERT_EQ(stored.size(), 52u);
    EXPECT_EQ(Bytes(stored.begin(), stored.begin() + 20),
              (Bytes{0, 0, 1, 0, 0, 0, 0, 0, 0, 255, 0, 1, 0, 0, 0, 0x3F, 0, 0, 0x80, 0x3F}));
    EXPECT_EQ(Bytes(stored.begin() + 44, stored.end()), (Bytes{0, 0, 0, 0, 0, 0, 0x80, 0x3F}));
    EXPECT_EQ(encodeRecord(decode<CursorsDisplay>(stored)), stored);
}

TEST(Settings, ReadsShorterImagesAsFarAsTheyReach) {
    // Twelve bytes reach through the first trace at offset 11. The refresh rate at 88 lies beyond
    // them and so keeps its factory 30 seconds.
    const Bytes stored = {1, 0, 0, 0, 3, 0, 0, 0, 7, 0, 1, 1}; // ends inside the list of traces
    const auto settings = decode<SpectrumSettings>(stored);
    EXPECT_EQ(settings.displayMode, SpectrumSettings::MODE_WATERFALL);
    EXPECT_EQ(settings.frequencyBand, SpectrumSettings::BAND_6GHZ);
    EXPECT_EQ(settings.sub1GHzBand, SpectrumSettings::REGION_433MHZ);
    EXPECT_FALSE(settings.enableSSID);
    EXPECT_EQ(settings.displayWaveTypes[0], SpectrumSettings::WAVE_RAW);
    EXPECT_EQ(settings.ssidRefreshRate, 30.0f);

    // Six bytes hold only two of the four that make up the band. A number that is cut is not read
    // in part, so the band and all that is checked after it stay at the factory values.
    const auto cutInsideANumber = decode<SpectrumSettings>(Bytes(stored.begin(), stored.begin() + 6));
    EXPECT_EQ(cutInsideANumber.frequencyBand, SpectrumSettings::BAND_2P4GHZ);
    EXPECT_TRUE(cutInsideANumber.enableSSID);
}

TEST(Settings, IgnoresLongerImages) {
    // A demo image has four bytes. Were the first four of these five zeros read, the hardware
    // would become 0 instead of the factory 6, so a longer image must be dropped as a whole.
    EXPECT_EQ(encodeRecord(decode<DemoState>(Bytes(5, 0))), encodeRecord(DemoState()));
}

TEST(Settings, BringsForeignValuesWithinTheirLimits) {
    // Starting from a valid image leaves the patched fields as the only foreign ones. Unknown
    // modes, bands and regions return to the factory value, while a number beyond its range goes
    // to the nearest limit, as 1e9 seconds becomes 120.
    Bytes spectrum = encodeRecord(SpectrumSettings());
    spectrum[0] = 3;
    spectrum[7] = 0xFF; // a negative band
    spectrum[8] = 8;
    spectrum[64] = 200;
    // NAN compares false with both limits, so a plain range check would let it through; it must
    // become the factory 1.0.
    putFloat(spectrum, 16, NAN);
    putFloat(spectrum, 88, 1e9f);
    const auto spectrumSettings = decode<SpectrumSettings>(spectrum);
    EXPECT_EQ(spectrumSettings.displayMode, SpectrumSettings::MODE_BOTH);
    EXPECT_EQ(spectrumSettings.frequencyBand, SpectrumSettings::BAND_2P4GHZ);
    EXPECT_EQ(spectrumSettings.sub1GHzBand, SpectrumSettings::REGION_USA);
    EXPECT_EQ(spectrumSettings.peakCounts[0], 5);
    EXPECT_EQ(spectrumSettings.decayHold, 1.0f);
    EXPECT_EQ(spectrumSettings.ssidRefreshRate, 120.0f);

    Bytes power = encodeRecord(PowerSettings());
    power[0] = 2;
    power[8] = 200; // depends on the accessory: kept
    power[33] = power[35] = 4;
    // The persistence ends at its lower limit of 0.1, not at the factory 2.0.
    putFloat(power, 4, -1.0f);
    const auto powerSettings = decode<PowerSettings>(power);
    EXPECT_EQ(powerSettings.selectedChannelIndex, 0);
    EXPECT_EQ(powerSettings.timeScaleIndex, 200);
    EXPECT_EQ(powerSettings.digitalTriggerType, PowerSettings::TRIGGER_A);
    EXPECT_EQ(powerSettings.digitalSourceB, 1);
    EXPECT_EQ(powerSettings.persistence, 0.1f);

    Bytes cursors = encodeRecord(CursorsDisplay());
    cursors[11] = 9;
    // A cursor position ends at 1.0, so 7.0 is cut back to that.
    putFloat(cursors, 12, 7.0f);
    const auto cursorsDisplay = decode<CursorsDisplay>(cursors);
    EXPECT_EQ(cursorsDisplay.selectedCursor, 1);
    EXPECT_EQ(cursorsDisplay.cursorPositions[0], 1.0f);

    // With all bits set the attenuation is no known value, and the float in front of it is a NAN.
    EXPECT_EQ(decode<CommonSettings>(Bytes(12, 0xFF)).internalAttenuation, CommonSettings::ATTENUATION_0DB);
    EXPECT_EQ(decode<DemoState>({7, 1, 1, 1}).hardware, DemoState::DEMO_HDWR_SKARVO_6E);
}

TEST(Settings, GivesEachDemoHardwareASignalItCanHear) {
    struct Case {
        int hardware, signal, expected;
    };
    // Naming the type in the first row is enough for the compiler to deduce the list's element
    // type. Hardware 7 lies past the last known one, and its signal is left as it is.
    for (const auto& [hardware, signal, expected] : {Case{0, 3, 3},
                                                     {1, 4, 1},
                                                     {2, 2, 1},
                                                     {3, 1, 4},
                                                     {3, 9, 9},
                                                     {4, 9, 10},
                                                     {4, 11, 11},
                                                     {5, 0, 0},
                                                     {6, 200, 1},
                                                     {7, 200, 200}}) {
        DemoState demo;
        demo.hardware = DemoState::Hardware(hardware);
        demo.signalType = DemoState::SignalType(signal);
        // The result tells whether the signal had to change. Hardware 4 turns signal 9 into 10 and
        // returns true, but keeps 11 and returns false.
        EXPECT_EQ(demo.makeSignalTypeValid(), signal != expected) << hardware << " " << signal;
        EXPECT_EQ(demo.signalType, expected) << hardware << " " << signal;
    }
}

} // namespace
