/*
 * Copies what the state knows of the measured access point into a SiteInfo. measureSite returns
 * early when the access point is not heard or its band is not displayed, and the fields not
 * reached keep the values that stand for unknown. nameSiteReport comes second, because it builds
 * the file name from the account name that measureSite stored.
 */
#include "analyser/report/SiteMeasurement.h"

#include "analyser/report/SiteInfo.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "engine/base/StringUtils.h"

#include <algorithm>

namespace {

constexpr std::size_t LONGEST_FILE_NAME = 230; // bytes; leaves room for the name it is first written under

void countNeighbours(SiteInfo& site, const AccessPoint& measured, const std::vector<AccessPoint*>& all) {
    site.coChannelCount = site.adjacentChannelCount = 0;
    float low, high;
    if (!measured.getAccessPointFrequencyBoundary(&low, &high))
        return;
    site.frequency = (low + high) / 2;
    for (const AccessPoint* other : all) {
        float otherLow, otherHigh;
        if (*other == measured || !other->getAccessPointFrequencyBoundary(&otherLow, &otherHigh) ||
            otherLow >= high || otherHigh <= low)
            continue;
        // A span lying wholly inside the other, either way round, shares the channel; a partial
        // overlap is adjacent. Against 2427 to 2447 MHz, 2427 to 2437 is nested, 2437 to 2457 is
        // adjacent, and 2447 to 2467 only touches and was skipped above.
        const bool nested = (otherLow >= low && otherHigh <= high) || (otherLow <= low && otherHigh >= high);
        ++(nested ? site.coChannelCount : site.adjacentChannelCount);
    }
}

std::string getSSID(const AppState& state, const AccessPoint* heard) {
    // When the access point is not heard, the name chosen for the measurement stands in.
    return heard ? heard->getSSID() : state.misc.ssidMeasureState.getSSID();
}

std::string toFileNamePart(const std::string& text, const char* whenEmpty) {
    // Text ends at its first zero byte; without one, find gives npos and substr keeps it whole.
    std::string part = engine::StringUtils::getValidUTF8(text.substr(0, text.find('\0')));
    // Only ASCII bytes are replaced, so longer UTF-8 sequences stay intact. The unsigned parameter
    // matters: as signed chars their bytes would be negative and count as control characters.
    std::ranges::replace_if(
        part, [](unsigned char c) { return c == '/' || c == '\\' || c < ' ' || c == 0x7F; }, '_');
    return part.empty() ? whenEmpty : part;
}

} // namespace

SiteInfo measureSite(const AppState& state) {
    const AccessPoint* measured = state.findMeasuredAccessPoint();
    SiteInfo site;
    site.accountName = state.accountState.accountName;
    site.accountAddress = state.accountState.accountAddress;
    site.bssid = state.misc.ssidMeasureState.bssid;
    site.internalSSID = !state.misc.isAccessoryConnected && state.demoState.internalSSID;
    site.accessPointFound = measured != nullptr;
    site.ssid = getSSID(state, measured);
    // The default is the largest number; 0 is what marks the rate as unknown.
    site.maxDataRate = 0;
    if (!measured)
        return site;

    site.rssi = measured->rssi;
    if (!state.isInDisplayedBand(*measured))
        return site;
    // A level of -60 dBm over a noise floor of -95 gives 35 dB.
    site.snr = measured->rssi - state.misc.noiseFloor;
    site.sinr = measured->rssi - measured->channelLevel;
    site.graded = measured->isGraded;
    site.gradePercent = measured->gradePercent;
    site.channel = measured->channel;
    // Negative rates become 0, thus unknown, where a bare cast would wrap to a huge number.
    site.maxDataRate = static_cast<std::uint32_t>(std::max(measured->maxDataRate, 0));
    countNeighbours(site, *measured, state.accessPoints);
    return site;
}

void nameSiteReport(SiteInfo& site, const AppState& state, const std::tm& time, const std::string& folder) {
    const int year = time.tm_year + 1900;
    const int month = time.tm_mon + 1;
    // The hour is turned to a 12-hour clock: 0 gives 12, 12 stays 12 and 13 gives 1.
    site.creationDate = AppState::string_format("%d/%d/%d %d:%.2d:%.2d %s", month, time.tm_mday, year,
                                                (time.tm_hour + 11) % 12 + 1, time.tm_min, time.tm_sec,
                                                time.tm_hour < 12 ? "AM" : "PM");

    const AccessPoint* measured = state.findMeasuredAccessPoint();
    const bool above2p4GHz = measured && (measured->band == AccessPointBand::Band5GHz ||
                                          measured->band == AccessPointBand::Band6GHz);
    const std::string tail = AppState::string_format(
        "_%s_%s_%d%.2d%.2d_%.2d%.2d%.2d.pdf", toFileNamePart(getSSID(state, measured), "[HIDDEN]"),
        above2p4GHz ? "5GHz" : "2p4GHz", year, month, time.tm_mday, time.tm_hour, time.tm_min, time.tm_sec);
    std::string account = toFileNamePart(site.accountName, "Name");
    // Only the account gives way, by whole characters, so the time and the extension survive. With
    // a tail of 50 bytes it may keep up to 180.
    while (!account.empty() && account.size() + tail.size() > LONGEST_FILE_NAME)
        account = AppState::getUTF8Substring(account, 0, AppState::getUTF8StringSize(account) - 1);

    // The folder has to end in its own separator, as none is added.
    site.pdfPath = folder + account + tail;
    site.fileName = " " + account + tail;
}
