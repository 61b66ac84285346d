/*
 * Derives the texts and the signal bar of the tables' columns from one access point. The functions
 * keep nothing between calls, so each cell can be filled on its own and in any order. Values that
 * have no text of their own give a placeholder such as "?" or "--", so a cell can be filled in any
 * case.
 */
#include "analyser/tables/ColumnTexts.h"

#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "analyser/views/accesspoints/AccessPointTexts.h"

#include <algorithm>
#include <utility>

using engine::Color3B;

namespace {

// The channel is passed separately so that an advised channel gets the same side as the present
// one. The side is added only to 40 MHz access points outside 6 GHz; with neither side known the
// number stands alone.
std::string getChannelText(const AccessPoint& accessPoint, int channel) {
    std::string text = std::to_string(channel);
    if (accessPoint.band == AccessPointBand::Band6GHz ||
        accessPoint.bandwidth != AccessPointBandWidth::Width40)
        return text;
    if (accessPoint.sideband == AccessPointSideband::Lower)
        text += AppState::getLocalizedString("SSID_BAND_LOWER");
    else if (accessPoint.sideband == AccessPointSideband::Upper)
        text += AppState::getLocalizedString("SSID_BAND_UPPER");
    return text;
}

/// 0 for a channel that the tables don't know.
int getCentreMHz(AccessPointBand band, int channel) {
    constexpr int CHANNEL_STEP = 5;
    if (band == AccessPointBand::Band5GHz)
        return 5000 + CHANNEL_STEP * channel;
    // Channel 6 gives 2407 + 30 = 2437, and on 5 GHz channel 36 gives 5180. Channel 14 is off the
    // raster, where the formula would give 2477.
    if (band != AccessPointBand::Band2p4GHz || channel < 1 || channel > 14)
        return 0;
    return channel == 14 ? 2484 : 2407 + CHANNEL_STEP * channel;
}

} // namespace

SignalBar getSignalBar(float rssi) {
    struct Mark {
        float level; // dBm
        float fill;
    };
    constexpr Mark WEAK{-90, 0.1f}, MEDIUM{-60, 0.5f}, STRONG{-30, 1};

    // Written as a negation so that a level that is not a number also ends here, and not in the
    // conversion to bytes below.
    if (!(rssi > WEAK.level))
        return {WEAK.fill * 100, Color3B::RED};
    if (rssi >= STRONG.level)
        return {STRONG.fill * 100, Color3B::GREEN};

    // Each half has its own straight line. At -75 dBm the way is 0.5, so the bar is 30% full and
    // its colour (255, 127, 0); at -45 dBm it is 75% and (127, 255, 0). At -60 dBm both halves
    // would give 50% and yellow, so there is no jump. The checks above keep the way between 0 and
    // 1, and so the bytes in range.
    const bool isLowerHalf = rssi <= MEDIUM.level;
    const Mark from = isLowerHalf ? WEAK : MEDIUM;
    const Mark to = isLowerHalf ? MEDIUM : STRONG;
    const float way = (rssi - from.level) / (to.level - from.level);
    const auto toByte = [](float fraction) { return static_cast<std::uint8_t>(fraction * 255); };
    return {(from.fill + (to.fill - from.fill) * way) * 100,
            isLowerHalf ? Color3B(255, toByte(way), 0) : Color3B(toByte(1 - way), 255, 0)};
}

std::string getLevelText(float rssi) {
    return AppState::string_format("%.0f dBm", rssi);
}

std::string getSecurityText(const AccessPoint& accessPoint) {
    constexpr std::array KEYS{"SSID_SECURITY_OPEN", "SSID_SECURITY_WPS", "SSID_SECURITY_WEP",
                              "SSID_SECURITY_WPA", "SSID_SECURITY_WPA2"}; // by AccessPointSecurity
    // The keys are looked up by the enum's value, so their order has to follow it. A value beyond
    // the list gives "?".
    const auto index = static_cast<std::size_t>(accessPoint.security);
    return index < KEYS.size() ? AppState::getLocalizedString(KEYS[index]) : "?";
}

bool isLocked(const AccessPoint& accessPoint) {
    // WPS alone does not tell whether the network is encrypted, so here the cipher decides.
    if (accessPoint.security == AccessPointSecurity::Wps)
        return accessPoint.cipher != AccessPointCipher::None;
    return accessPoint.security != AccessPointSecurity::Open;
}

std::string getModeText(const AccessPoint& accessPoint) {
    static constexpr std::pair<AccessPoint::PhyFlag, const char*> MODES[] = {
        {AccessPoint::PHY_A, "SSID_MODE_A"},   {AccessPoint::PHY_B, "SSID_MODE_B"},
        {AccessPoint::PHY_G, "SSID_MODE_G"},   {AccessPoint::PHY_N, "SSID_MODE_N"},
        {AccessPoint::PHY_AC, "SSID_MODE_AC"}, {AccessPoint::PHY_AX, "SSID_MODE_AX"}};
    std::string text;
    // The order of the list is the order in the text, whatever the flags' values are. Without any
    // known flag the text is empty.
    for (const auto& [flag, key] : MODES) {
        if (accessPoint.phyFlags & flag)
            text += (text.empty() ? "" : "/") + AppState::getLocalizedString(key);
    }
    return text;
}

std::string getChannelText(const AccessPoint& accessPoint) {
    return getChannelText(accessPoint, accessPoint.channel);
}

std::string getChannelAdviceText(const AccessPoint& accessPoint) {
    const int best = accessPoint.getBestOptimizedChannelFromHistory();
    if (best == accessPoint.channel)
        return getChannelText(accessPoint);
    return getChannelText(accessPoint) + "->" + (best == 0 ? "?" : getChannelText(accessPoint, best));
}

// Channel 6 on 2.4 GHz reads "2.437"; a channel without a known frequency reads "0.000".
std::string getFrequencyText(const AccessPoint& accessPoint) {
    const auto megahertz = static_cast<float>(getCentreMHz(accessPoint.band, accessPoint.channel));
    return AppState::string_format("%.3f", megahertz / 1000);
}

GradeColumns getGradeColumns(const AccessPoint& accessPoint) {
    if (!accessPoint.isGraded)
        return {"--", "--", "--"};
    // Limited before both texts are made, so they start from the same value: 104 reads "100%" and
    // gets the letter for 100.
    const float grade = std::clamp(accessPoint.gradePercent, 0.0f, 100.0f);
    const std::string percent = AppState::string_format("%.0f%%", grade);
    const std::string letter = getGradeText(grade).letter;
    return {percent, letter, letter + "(" + percent + ")"};
}
