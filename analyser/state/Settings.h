#pragma once

#include "analyser/state/Shared.h"
#include "engine/math/Color.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

struct CommonSettings {
    /// Step n takes 4n dB.
    enum Attenuation : std::uint8_t { ATTENUATION_0DB = 0, ATTENUATION_28DB = 7 };
    /// Every value but UNITS_DBM reads as watts.
    enum Units : std::uint8_t { UNITS_DBM, UNITS_WATT };

    Shared<float> externalAttenuation; // dB
    Shared<Attenuation> internalAttenuation;
    Shared<bool> showDots;
    Shared<bool> spectrumMode{true}; // the spectrum application; clear: the power application
    Shared<Units> units;
    Shared<bool> showXYLegends{true};
};

struct SpectrumSettings {
    enum DisplayMode : std::uint8_t { MODE_SPECTRUM, MODE_WATERFALL, MODE_BOTH };
    enum DisplayFrequencyBand : std::int32_t { BAND_2P4GHZ, BAND_5GHZ, BAND_SUB1GHZ, BAND_6GHZ };
    enum DisplaySub1GHzBand : std::uint8_t {
        REGION_USA,
        REGION_CHINA,
        REGION_EUROPE,
        REGION_JAPAN,
        REGION_KOREA,
        REGION_SINGAPORE,
        REGION_315MHZ,
        REGION_433MHZ
    };
    enum DisplayWaveType : std::uint8_t {
        WAVE_NONE,
        WAVE_RAW,
        WAVE_DECAY,
        WAVE_AVERAGE,
        WAVE_MAX_HOLD,
        WAVE_MIN_HOLD,
        WAVE_HEAT_MAP
    };
    /// Every other value is a gray scale.
    enum ColorMapType : std::int32_t { COLOR_RAINBOW, COLOR_FIRE, COLOR_XRAY, COLOR_GREEN };
    enum ChannelGuide : std::int32_t {
        GUIDE_NONE,
        GUIDE_B,
        GUIDE_G,
        GUIDE_2P4GHZ_20MHZ,
        GUIDE_2P4GHZ_40MHZ_BELOW,
        GUIDE_2P4GHZ_40MHZ_ABOVE,
        GUIDE_ZIGBEE,
        GUIDE_CUSTOM,
        GUIDE_5GHZ_20MHZ,
        GUIDE_5GHZ_40MHZ,
        GUIDE_5GHZ_80MHZ,
        GUIDE_5GHZ_160MHZ,
        GUIDE_6E_80MHZ,
        GUIDE_6E_160MHZ
    };
    enum SSIDSortCriteria : std::uint8_t {
        SORT_NONE,
        SORT_BSSID,
        SORT_SSID,
        SORT_RSSI,
        SORT_CHANNEL,
        SORT_MODE,
        SORT_FREQUENCY,
        SORT_COUNT,
        SORT_SECURITY,
        SORT_GRADE_PERCENT = 10,
        SORT_GRADE
    };
    enum SSIDSortOrder : std::uint8_t { SORT_ASCENDING, SORT_DESCENDING };

    /// The kinds that are drawn as a line. Only those have levels, a colour and peaks, in lists of so many.
    static constexpr std::size_t KINDS = WAVE_MIN_HOLD - WAVE_RAW + 1;

    SpectrumSettings();

    static bool isLine(DisplayWaveType type) { return type >= WAVE_RAW && type <= WAVE_MIN_HOLD; }
    /// The place of a line in the lists of KINDS.
    static std::size_t getKind(DisplayWaveType type) { return type - WAVE_RAW; }
    /// The displayed band's place in the lists of AccessoryInfo.
    std::size_t getBandIndex() const;

    Shared<DisplayMode> displayMode{MODE_BOTH};
    Shared<DisplayFrequencyBand> frequencyBand;
    Shared<DisplaySub1GHzBand> sub1GHzBand;
    Shared<bool> enableSSID{true};   // access points are scanned and shown
    Shared<bool> enableInternalSSID; // access points come from the host's own scanner
    std::array<Shared<DisplayWaveType>, 3> displayWaveTypes;
    Shared<float> decayHold{1.0f};         // seconds
    Shared<float> decayRate{2.0f};         // dB
    Shared<float> averageTimePeriod{1.0f}; // seconds
    Shared<ColorMapType> spectrumColorMap;
    Shared<ColorMapType> waterfallColorMap;
    Shared<float> waterfallThresholdLow{-85.0f};  // dBm, never above the high one
    Shared<float> waterfallThresholdHigh{-37.0f}; // dBm
    std::array<engine::Color3B, KINDS> waveColors;
    Shared<DisplayWaveType> peakOnTopWaveType;          // its peak markers hang from the top edge
    std::array<Shared<std::uint8_t>, KINDS> peakCounts; // 0 to 5
    Shared<std::uint8_t> horizontalCursorPeakCount{std::uint8_t{5}};
    Shared<std::uint8_t> verticalCursorPeakCount{std::uint8_t{5}};
    Shared<ChannelGuide> channelGuide2p4GHz{GUIDE_2P4GHZ_20MHZ};
    Shared<ChannelGuide> channelGuide5GHz{GUIDE_5GHZ_20MHZ};
    Shared<ChannelGuide> channelGuide6E{GUIDE_6E_160MHZ};
    Shared<bool> enableSsidMeasure{true}; // a tap on an access point measures it
    Shared<bool> enableRssiScaling{true}; // the top of the level axis follows the data
    Shared<SSIDSortCriteria> ssidSortCriteria{SORT_RSSI};
    Shared<SSIDSortOrder> ssidSortOrder{SORT_DESCENDING};
    Shared<float> ssidRefreshRate{30.0f}; // seconds between scans, 0 to 120; 0 scans all the time
    Shared<SSIDSortCriteria> utilizationSortCriteria{SORT_GRADE};
    Shared<SSIDSortOrder> utilizationSortOrder{SORT_DESCENDING};
    Shared<bool> channelGuideExpanded{true};
};

struct PowerSettings {
    enum DigitalTriggerType : std::uint8_t { TRIGGER_A, TRIGGER_A_AND_B, TRIGGER_A_OR_B, TRIGGER_A_THEN_B };
    enum MeasureType : std::uint8_t {
        MEASURE_PERIOD,
        MEASURE_FREQUENCY,
        MEASURE_DELAY,
        MEASURE_RISE_TIME,
        MEASURE_FALL_TIME,
        MEASURE_POS_DUTY_CYCLE,
        MEASURE_NEG_DUTY_CYCLE,
        MEASURE_POS_PULSE_WIDTH,
        MEASURE_NEG_PULSE_WIDTH,
        MEASURE_BURST_WIDTH,
        MEASURE_PHASE,
        MEASURE_POS_OVERSHOOT,
        MEASURE_NEG_OVERSHOOT,
        MEASURE_PEAK_TO_PEAK,
        MEASURE_AMPLITUDE,
        MEASURE_HIGH,
        MEASURE_LOW,
        MEASURE_MAX,
        MEASURE_MIN,
        MEASURE_MEAN,
        MEASURE_CYCLE_MEAN,
        MEASURE_RMS,
        MEASURE_CYCLE_RMS,
        MEASURE_NONE = 255
    };

    PowerSettings();

    Shared<std::int32_t> selectedChannelIndex; // what the cursors measure: 0 live, 1 reference
    Shared<float> persistence{2.0f};           // seconds in which an old sweep fades, 0.1 to 20
    Shared<std::int32_t> timeScaleIndex{15};   // into the accessory's lists; hold it within them
    Shared<std::int32_t> amplitudeScaleIndex;
    Shared<float> triggerDelay;   // seconds from the trigger to the middle of the screen
    Shared<float> triggerHoldoff; // seconds
    Shared<bool> autoMode{true};
    Shared<bool> analogTriggerMode{true};      // level trigger; clear: digital
    Shared<float> analogTriggerLevel{-30.56f}; // dBm as displayed, that is with the attenuation
    Shared<bool> analogTriggerRising{true};
    Shared<DigitalTriggerType> digitalTriggerType;
    Shared<std::uint8_t> digitalSourceA; // 0 to 3, shown as D1 to D4
    Shared<std::uint8_t> digitalSourceB{std::uint8_t{1}};
    Shared<bool> digitalSourceASlopeRising{true};
    Shared<bool> digitalSourceBSlopeRising;
    std::array<Shared<MeasureType>, 6> measureTypes;
};

/// Look of a power trace. Main thread only.
struct PowerChannel {
    bool active = true;
    float position = 0.0f; // points
    engine::Color3B color = engine::Color3B(255, 255, 255);
};

/// Measurement cursors; positions are fractions of the plot from its left or bottom edge. Main thread only.
struct CursorsDisplay {
    enum UnitType : std::uint8_t { UNIT_BASE, UNIT_PHASE, UNIT_RATIO };

    void setVerticallMeasurePosititions(float a, float b);
    void setHorizontalMeasurePosititions(float a, float b);

    bool cursorsActive = false;
    std::uint8_t cursorsTracking = 0; // 1: both cursors of a pair move together
    bool verticalCursors = true;      // the vertical pair is the active one
    bool horizontalCursors = false;   // always the opposite
    UnitType verticalUnitType = UNIT_BASE;
    std::uint8_t verticalUnitOption = 0; // 0 against the whole plot, 1 against the measure positions
    UnitType horizontalUnitType = UNIT_BASE;
    std::uint8_t horizontalUnitOption = 0;
    engine::Color3B cursorColor = engine::Color3B(0, 255, 0);
    std::uint8_t selectedCursor = 0;
    std::array<float, 2> cursorPositions{0.25f, 0.75f};            // vertical cursors
    std::array<float, 2> horizontalCursorPositions{0.25f, 0.75f};  // of a spectrum or power plot
    std::array<float, 2> waterfallCursorPositions{0.25f, 0.75f};   // time cursors of a waterfall
    std::array<float, 2> horizontalMeasurePositions{0.25f, 0.75f}; // lower first
    std::array<float, 2> verticalMeasurePositions{0.25f, 0.75f};   // lower first
};

/// The simulated accessory that plays while none is connected.
struct DemoState {
    enum Hardware : std::uint8_t {
        DEMO_HDWR_SKARVO,
        DEMO_HDWR_SKARVO_PRO,
        DEMO_HDWR_SKARVO_Tarsel,
        DEMO_HDWR_SKARVO_900MHZ,
        DEMO_HDWR_SKARVO_433MHZ,
        DEMO_HDWR_SKARVO_Tarsel_V2,
        DEMO_HDWR_SKARVO_6E
    };
    enum SignalType : std::uint8_t {
        SIGNAL_NONE,
        SIGNAL_WIFI,
        SIGNAL_DECT,
        SIGNAL_DSSS,
        SIGNAL_900MHZ_USA,
        SIGNAL_900MHZ_CHINA,
        SIGNAL_900MHZ_EUROPE,
        SIGNAL_900MHZ_JAPAN,
        SIGNAL_900MHZ_KOREA,
        SIGNAL_900MHZ_SINGAPORE,
        SIGNAL_315MHZ,
        SIGNAL_433MHZ
    };

    /// What the paths of the hardware's recorded packets begin with.
    const char* getPackets() const;
    /// Gives the hardware a signal that it can hear; true when the signal had to change.
    bool makeSignalTypeValid();

    Shared<Hardware> hardware{DEMO_HDWR_SKARVO_6E};
    Shared<SignalType> signalType{SIGNAL_WIFI};
    Shared<bool> wifiSSID{true}; // access points are replayed with the Wi-Fi signal
    Shared<bool> internalSSID;   // access points come from the host's scanner; never survives a restart
};

/// Name and address on the report. Main thread only.
struct AccountState {
    std::string accountName;
    std::string accountAddress;
};

/// Usage counters since start-up.
struct AnalyticsState_v7 {
    Shared<std::uint16_t> uiActionCount;
    Shared<std::uint16_t> singleShotCount;
    Shared<std::uint16_t> screenshotCount;
    Shared<std::uint16_t> configLoadCount;
    Shared<std::uint16_t> configSaveCount;
    Shared<std::uint16_t> dataLogStartCount;
    Shared<std::uint16_t> dataLogEmailCount;
    Shared<std::uint16_t> clearCount;
    Shared<std::uint16_t> referenceGrabCount;
};

/// The stored form of CommonSettings, SpectrumSettings, PowerSettings, PowerChannel, CursorsDisplay and
/// DemoState: the same bytes on every machine.
template <class Record>
std::vector<std::uint8_t> encodeRecord(const Record& record);

/// Fields that an older, shorter image lacks, and values that make no sense, stay as they are in the record.
/// An image longer than today's is ignored.
template <class Record>
void decodeRecord(const std::uint8_t* bytes, std::size_t size, Record& record);
