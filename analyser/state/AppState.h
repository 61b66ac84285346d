#pragma once

#include "analyser/state/AccessPoint.h"
#include "analyser/state/AccessoryInfo.h"
#include "analyser/state/FormatText.h"
#include "analyser/state/Histories.h"
#include "analyser/state/MiscellaneousSettingsAndInfo.h"
#include "analyser/state/StoredState.h"
#include "engine/math/Color.h"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

class DatabaseController;

/// Everything that the program knows: settings, what is going on, and the data that all views show.
///
/// All data have one of three locks, named here in the order in which they are taken.
class AppState : public StoredState {
public:
    enum DataMutex {
        SPECTRUM_DATA,     // the spectrum groups and the reference power history
        ACCESS_POINT_DATA, // the access points and the channel statistics
        POWER_DATA         // the power history and its measurements
    };

    /// Holds what is named, in any order, until its end; everything when nothing is. Whoever holds one
    /// lock may take only later ones.
    class DataLock {
    public:
        DataLock(std::initializer_list<DataMutex> mutexes = {SPECTRUM_DATA, ACCESS_POINT_DATA, POWER_DATA});

    private:
        std::array<std::unique_lock<std::mutex>, 3> _locks;
    };

    static const std::string DESKTOP_FOLDER;
    static const std::string FONT_REGULAR;
    static const std::string FONT_BOLD;
    static const std::string SITE_EVAL_SCREENSHOT_NAME;
    static const engine::Color3B CURSORS_SPECTRUM_COLOR;
    static const engine::Color3B CURSORS_WATERFALL_HORZ_COLOR;
    static constexpr std::array<unsigned, 11> DISPLAY_TIME_RANGE_SCALES{
        60, 120, 180, 300, 600, 900, 1800, 2700, 3600, 7200, 10800}; // seconds
    static constexpr std::array<unsigned, 11> DISPLAY_TIME_RANGE_SCALES_DIVISIONS{6, 4, 6, 5, 5, 5,
                                                                                  6, 6, 6, 8, 6};
    static constexpr unsigned DISPLAY_TIME_RANGE_SCALES_DEFAULT = 300;
    static constexpr float RSSI_HEADROOM = 2.0f; // dB above the strongest level

    /// Made on first use, on the main thread, and never deleted.
    static AppState* sharedInstance();

    // Files, time, texts
    static std::int64_t getTimestamp(); // milliseconds since 1970 UTC
    /// The user's own files and nothing else; ends in "/".
    static std::string getWritablePath();
    static std::string getWritableTempPath();
    static std::string getLocalizedString(const std::string& key);
    /// Like printf, but a format that does not fit its arguments comes back as it is: formats are translated.
    template <class... Arguments>
    static std::string string_format(const std::string& format, const Arguments&... arguments) {
        return formatText(format, {FormatArgument(arguments)...});
    }
    static std::size_t getUTF8StringSize(const std::string& text);
    static std::string getUTF8Substring(const std::string& text, std::size_t start, std::size_t count);
    static std::string getTimeDurationString(long long seconds);

    // Numbers and units
    static std::string getStringFromFloatWithPrecision(float value, unsigned decimals);
    static std::string getStringWithEngrUnitsFromFloatWithPrecision(float value, unsigned decimals);
    static std::string getStringWith3SigEngrUnitsFromFloat(float value, bool truncate);
    static float dBm2mW(float dBm);
    static float mW2dBm(float mW);

    // Levels of the displayed band, in dBm
    float getAttenuation(); // dB added to every displayed level
    float getDefaultMinRssiLimit();
    float getDefaultMaxRssiLimit();
    float getMaxRssiLimit();
    float getMaxRssiInData(); // caller holds SPECTRUM_DATA and ACCESS_POINT_DATA
    void resetRssiLimits();
    /// Makes room above the level, as far as the band's range goes.
    void raiseRssiLimit(float level);

    // Power and time scales
    bool isRollingMode();
    float getPowerTimePerDivision();      // seconds
    float getPowerAmplitudePerDivision(); // dB
    bool incrementPowerTimeScale();
    bool decrementPowerTimeScale();
    bool incrementPowerAmplitudeScale();
    bool decrementPowerAmplitudeScale();
    static unsigned getDisplayTimeScaleSmallest(); // seconds
    static unsigned getDisplayTimeScaleLargest();
    static unsigned getDisplayTimeScaleNextSmallest(unsigned seconds);
    static unsigned getDisplayTimeScaleNextLargest(unsigned seconds);

    // Access points; caller holds ACCESS_POINT_DATA
    bool isInDisplayedBand(const AccessPoint& accessPoint) const;
    /// Takes the records over and leaves the list empty.
    void addAccessPointsToAppStateList(std::vector<AccessPoint*>* list, bool keepTimestamps);
    void sortAccessPointsUsingCriteria(SpectrumSettings::SSIDSortCriteria criteria,
                                       SpectrumSettings::SSIDSortOrder order);
    void clearSpectrumSSIDData();
    void removeAccessPointsBefore(std::int64_t cutoff);
    /// Null when it is not among those heard.
    const AccessPoint* findMeasuredAccessPoint() const;

    /// The same for a caller that does not hold it.
    std::optional<AccessPoint> copyMeasuredAccessPoint() const;

    // Every band; caller holds SPECTRUM_DATA
    template <class Function>
    void forEachSpectrumGroup(Function function) {
        function(spectrumSub1GHz);
        function(spectrum2p4GHz);
        function(spectrum5GHz);
        function(spectrum6GHz);
    }
    /// Calls a function with the SpectrumGroup of one band; their types differ.
    template <class Function>
    decltype(auto) withSpectrumGroup(std::size_t bandIndex, Function&& function) {
        switch (bandIndex) {
        case AccessoryInfo::INDEX_SUB1GHZ:
            return function(spectrumSub1GHz);
        case AccessoryInfo::INDEX_5GHZ:
            return function(spectrum5GHz);
        case AccessoryInfo::INDEX_6GHZ:
            return function(spectrum6GHz);
        default:
            return function(spectrum2p4GHz);
        }
    }
    void requestWaterfallRedraw();

    // What is on show. These take every lock themselves
    /// Begins the live display anew, whatever was on show, looked back at or paused. Every change of the
    /// application or the band by the user ends with this.
    void beginLiveDisplay();
    /// The same for the power application. False, and nothing changed, when the accessory measures no power.
    bool beginPowerDisplay();
    /// Has no effect in the spectrum application, to which an accessory may just have turned the display.
    void setRunMode(MiscellaneousSettingsAndInfo::RunMode runMode);
    /// The accessory and the band are those of the recording until the live display begins again.
    void beginReplay(std::int64_t start, std::int64_t end);
    /// The same for the accessory that was just recognised. A display that it merely goes on with stays as it
    /// is, and so does a replay.
    void showPresentAccessory(bool isRecordingNew);

    // Clearing
    /// Caller holds SPECTRUM_DATA, and ACCESS_POINT_DATA unless keepSSID.
    void clearSpectrumData(bool keepSSID);
    /// Caller holds every lock.
    void clearAllData(bool keepSSID);

    // Configuration: slot 0 is the program's, 1 to 3 are the user's. Caller holds every lock
    void reset();
    bool saveConfig(int slot);
    /// False, and nothing changed, when the slot holds no configuration.
    bool loadConfig(int slot);

    void recordFirstHardwareConnect();
    bool hasFirstHardwareConnectRecord();
    void recordFirstDemoRun();
    std::uint32_t getFirstHardwareConnect(); // seconds since 1970; 0: never
    std::uint32_t getFirstDemoRun();
    std::string getInstallationUUID();

    // Channel guides
    static std::vector<unsigned short> getChannelsFromChannelGuide(SpectrumSettings::ChannelGuide guide);
    static int getNumRowsForChannelGuide(SpectrumSettings::ChannelGuide guide);
    /// Edges in kHz; 0 and 0 for a channel that the guide does not have.
    static void getChannelFrequencyBoundary(SpectrumSettings::ChannelGuide guide, unsigned short channel,
                                            float* low, float* high);
    /// The 20 MHz channels inside a channel of the guide.
    static std::vector<unsigned short>
    getPrimaryWifiChannelsFromChannelGuide(SpectrumSettings::ChannelGuide guide, unsigned short channel);

    /// Copies, since both records change as a whole under other threads' eyes: ask once for each operation.
    AccessoryInfo getAccessoryInfo();
    void setAccessoryInfo(const AccessoryInfo& info);
    ChannelZoom getChannelZoom();
    void setChannelZoom(const ChannelZoom& zoom);

    MiscellaneousSettingsAndInfo misc;
    AnalyticsState_v7 analyticsState;
    CursorMeasuredValues cursorMeasuredValues;

    SpectrumGroup<256> spectrumSub1GHz;
    SpectrumGroup<256> spectrum2p4GHz;
    SpectrumGroup<512> spectrum5GHz;
    SpectrumGroup<768> spectrum6GHz;
    PowerHistory<float> powerHistory;
    PowerMeasureData powerMeasureData;
    std::vector<AccessPoint*> accessPoints; // owned, in the order of the last sort
    WifiChannelStatistics wifiChannelStatistics;

    DatabaseController* const liveDatabase; // the recorder
    DatabaseController* const playbackDatabase;

private:
    /// What a replay puts aside.
    struct LiveView {
        AccessoryInfo accessory;
        SpectrumSettings::DisplayFrequencyBand band;
        SpectrumSettings::DisplaySub1GHzBand region;
        std::int64_t dataStart;
    };

    AppState();

    std::array<std::mutex, 3> _dataMutexes;
    std::mutex _recordsMutex; // guards the next two; innermost
    AccessoryInfo _accessoryInfo;
    ChannelZoom _channelZoom;
    std::optional<LiveView> _interrupted; // during a replay; every lock
};
