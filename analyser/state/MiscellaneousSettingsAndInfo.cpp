/*
 * Resets the display window when live data or a replay comes on show, and keeps the BSSID and SSID
 * of the access point under measurement. The two are set together from an access point, and a null
 * one clears both.
 */
#include "analyser/state/MiscellaneousSettingsAndInfo.h"

#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"

#include <algorithm>

bool MiscellaneousSettingsAndInfo::SSIDMeasureState::isSet() const {
    return bssid != decltype(bssid){};
}

std::string MiscellaneousSettingsAndInfo::SSIDMeasureState::getSSID() const {
    // The length is a public field, so it is held to the 32 bytes that exist.
    return std::string(ssid.begin(), ssid.begin() + std::min<std::size_t>(ssidLength, ssid.size()));
}

void MiscellaneousSettingsAndInfo::SSIDMeasureState::setBssidFromRaw(const unsigned char* sixBytes) {
    if (sixBytes)
        std::copy_n(sixBytes, bssid.size(), bssid.begin());
    else
        bssid = {};
}

void MiscellaneousSettingsAndInfo::SSIDMeasureState::setSSID(const std::string& text) {
    ssidLength = static_cast<std::uint8_t>(std::min(text.size(), ssid.size()));
    // Clearing first leaves no rest of a longer earlier name behind the new one.
    ssid = {};
    std::copy_n(text.begin(), ssidLength, ssid.begin());
}

void MiscellaneousSettingsAndInfo::SSIDMeasureState::setAccessPoint(const AccessPoint* accessPoint) {
    setBssidFromRaw(accessPoint ? accessPoint->bssid.data() : nullptr);
    setSSID(accessPoint ? accessPoint->getSSID() : "");
}

void MiscellaneousSettingsAndInfo::beginDisplay(bool isReplay, std::int64_t dataStart, std::int64_t dataEnd) {
    dataStartTime = trimStartTime = dataStart;
    dataEndTime = trimEndTime = dataEnd;
    // A replay starts with the window's end at its first moment.
    displayEndTime = isReplay ? dataStart : dataEnd;
    displayTimeRange = AppState::DISPLAY_TIME_RANGE_SCALES_DEFAULT * 1000;
    trimStartFollowsDataStart = trimEndFollowsDataEnd = true;
    displayFollowsDataEnd = !isReplay;
    isTimelinePaused = 0;
    runMode = RUN;
    isPlaybackMode = isReplay;
    // Raised last, when the other fields already describe the new data.
    displayNumber++;
}

bool MiscellaneousSettingsAndInfo::isDataHeld() const {
    // Read once, so that both comparisons judge the same value.
    const RunMode mode = runMode;
    return mode == PAUSED || mode == SINGLE_TAKEN;
}
