#pragma once

#include "analyser/state/FixedList.h"
#include "analyser/state/Shared.h"

#include <array>
#include <cmath>
#include <cstdint>
#include <string>

struct AccessPoint;

/// What the program knows and wants while it runs; nothing here is stored. Times are milliseconds since 1970.
struct MiscellaneousSettingsAndInfo {
    /// Layout class of menus, bars, alerts and labels; SCREEN_3 is the desktop.
    enum ScreenType : std::int32_t { SCREEN_0, SCREEN_1, SCREEN_2, SCREEN_3 };
    /// Sweeps and samples are taken in only in RUN and SINGLE_ARMED.
    enum RunMode : std::int32_t { RUN, PAUSED, SINGLE_ARMED, SINGLE_TAKEN };
    enum DataLoggingStage : std::int32_t { LOG_OFF, LOG_START_REQUESTED, LOG_RUNNING, LOG_STOP_REQUESTED };

    /// The access point under measurement. Main thread only.
    struct SSIDMeasureState {
        std::uint8_t ssidLength = 0;
        std::array<std::uint8_t, 6> bssid{}; // all zero: none is chosen, whatever the SSID
        std::array<std::uint8_t, 32> ssid{};

        bool isSet() const;
        std::string getSSID() const;
        void setBssidFromRaw(const unsigned char* sixBytes);
        void setSSID(const std::string& text);
        void setAccessPoint(const AccessPoint* accessPoint);
    };

    /// Puts the live data or a replay on show, from anew and with nothing paused: the newest
    /// DISPLAY_TIME_RANGE_SCALES_DEFAULT seconds that are live, or the beginning of a replay.
    void beginDisplay(bool isReplay, std::int64_t dataStart, std::int64_t dataEnd);
    /// Whether the run mode lets no new measurements in.
    bool isDataHeld() const;

    // Accessory and acquisition
    Shared<bool> isAccessoryConnected;
    Shared<bool> connecting;                   // attached, not yet accepted
    Shared<bool> isDemo;                       // the live data on show were played, not measured
    Shared<bool> inBackground;                 // no accessory is accepted
    Shared<bool> connectionChanged;            // request: forget the measured access point
    Shared<std::int32_t> acquisitionStatus{2}; // power trigger: 0 triggered, 1 none for 10 s, 2 none for 2 s
    Shared<RunMode> runMode;
    Shared<DataLoggingStage> dataLoggingStage;
    Shared<bool> ssidScanInProgress;
    Shared<float> batteryLevel{NAN}; // volts
    Shared<bool> alertShown;         // a low- or no-battery alert was shown
    Shared<bool> batteryAlertArmed;
    Shared<bool> ssidPowerError;         // request: the alert on the access-point engine
    Shared<bool> menuBarUpdateRequested; // request: re-skin the menu bar
    Shared<float> noiseFloor{NAN};       // dBm, displayed band
    Shared<float> rssiLimitLow{-100.0f}; // dBm at the edges of the spectrum plot, without attenuation
    Shared<float> rssiLimitHigh{-10.0f};

    // Access-point tables
    Shared<bool> ssidTableShown;
    Shared<bool> ssidUtilizationTableShown;
    Shared<bool> ssidUtilizationTableEditMode; // no ageing, no loading, no grading meanwhile
    Shared<bool> ssidTableReloadRequested;
    Shared<bool> ssidUtilizationTableReloadRequested;
    Shared<std::int32_t> receivedScanCount; // since the last clear
    Shared<bool> siteEvaluationRequested;   // report wanted as soon as the access point is graded
    SSIDMeasureState ssidMeasureState;

    // Display window: [displayEndTime - displayTimeRange, displayEndTime] of what there is
    Shared<std::int64_t> dataStartTime;
    Shared<std::int64_t> dataEndTime;
    Shared<std::int64_t> displayEndTime;
    Shared<std::int64_t> trimStartTime; // selection that the recording menu saves
    Shared<std::int64_t> trimEndTime;
    Shared<std::int64_t> displayTimeRange{60000};
    Shared<bool> trimStartFollowsDataStart{true};
    Shared<bool> trimEndFollowsDataEnd{true};
    Shared<bool> displayFollowsDataEnd{true};
    Shared<std::int32_t> isTimelinePaused;
    Shared<bool> isPlaybackMode;
    Shared<std::uint32_t> displayNumber; // counts what was put on show, so that latecomers see a change
    Shared<float> replayAttenuation;     // dB, as it was when the sweeps were recorded
    Shared<bool> showTrimGuides;

    // Views. Main thread only, but for powerViewFrozen
    ScreenType screenType = SCREEN_3;
    bool touchOwnedByView = false; // others refuse new touches
    bool multiTouchInProgress = false;
    bool isChannelGuidePopoverShown = false;
    Shared<bool> powerViewFrozen; // held power data is shown under the scales being chosen
    float frozenTriggerDelay = 0.0f;
    float previewTriggerDelay = 0.0f;
    std::int32_t frozenTimeScaleIndex = -1;
    std::int32_t previewTimeScaleIndex = -1;
    std::int32_t frozenAmplitudeScaleIndex = -1;
    std::int32_t previewAmplitudeScaleIndex = -1;
};

/// The channel picked in the channel guide, for an accessory that can sweep a section of the band.
struct ChannelZoom {
    bool channelZoomActive = false;
    float lowMHz = 0.0f;
    float highMHz = 0.0f;
    FixedList<std::uint16_t, 8> zoomChannels; // its 20 MHz channels; scans are limited to them
};
