/*
 * Merges reported access points into the owned list, sorts that list and removes entries from it.
 * addAccessPointsToAppStateList takes over each reported record: one with a new address joins the
 * list, one with a known address overwrites its entry and is deleted. Pointers to entries
 * therefore stay valid from report to report, until removeAccessPointsBefore or
 * clearSpectrumSSIDData deletes them. Sorting picks a key function for the criterion and moves
 * only the pointers.
 */
#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "analyser/state/Band.h"

#include <algorithm>
#include <map>
#include <random>

namespace {

/// Bright enough for a black background.
engine::Color4B makeRandomColor() {
    // The generator is shared and has no lock of its own; it relies on the access point lock that
    // the caller of addAccessPointsToAppStateList holds.
    static std::minstd_rand random(std::random_device{}());
    std::uniform_int_distribution<int> component(0, 255);
    // Draws again until the sum suffices: (200, 30, 9) makes 239 and is rejected, (200, 30, 10)
    // passes. About one draw in seven fails.
    for (;;) {
        const int red = component(random), green = component(random), blue = component(random);
        if (red + green + blue >= 240)
            return engine::Color4B(red, green, blue, 255);
    }
}

using Bssid = decltype(AccessPoint::bssid);

/// For each address in a report, its entry in the list, or null.
std::map<Bssid, AccessPoint*> findEntries(const std::vector<AccessPoint*>& report,
                                          const std::vector<AccessPoint*>& list) {
    std::map<Bssid, AccessPoint*> entries;
    for (const AccessPoint* heard : report)
        entries[heard->bssid] = nullptr;
    for (AccessPoint* entry : list) {
        const auto wanted = entries.find(entry->bssid);
        if (wanted != entries.end())
            wanted->second = entry;
    }
    return entries;
}

} // namespace

bool AppState::isInDisplayedBand(const AccessPoint& accessPoint) const {
    return getBand(spectrumSettings.frequencyBand).accessPoints == accessPoint.band;
}

void AppState::addAccessPointsToAppStateList(std::vector<AccessPoint*>* list, bool keepTimestamps) {
    if (!list)
        return;
    const AccessoryInfo info = getAccessoryInfo();
    const std::int64_t now = getTimestamp();
    std::map<Bssid, AccessPoint*> entries = findEntries(*list, accessPoints);
    for (AccessPoint* heard : *list) {
        if (!keepTimestamps)
            heard->timestamp = now;
        if (isInDisplayedBand(*heard))
            raiseRssiLimit(heard->rssi);

        // A reference into the map, so that storing the new entry there lets a second record of
        // the same address in this report find it: the first is added with a count of 1, the
        // second raises it to 2 and is deleted.
        AccessPoint*& known = entries[heard->bssid];
        if (!known) {
            heard->seenCount = 1;
            heard->levelStart = info.bandMinLevel[getBand(heard->band).index];
            heard->levelDisplayed = heard->levelTarget = heard->rssi;
            heard->fadeIn = 0.0f;
            heard->color = makeRandomColor();
            accessPoints.push_back(heard);
            known = heard;
            continue;
        }
        AccessPoint& entry = *known;
        // The assignment below replaces every field, so what the entry has gathered over time is
        // first copied into the new record. A new field that must outlast a report has to be added
        // here.
        heard->seenCount = entry.seenCount + 1;
        heard->levelStart = entry.levelStart;
        heard->levelDisplayed = entry.levelDisplayed;
        heard->levelTarget = entry.levelTarget;
        heard->fadeIn = entry.fadeIn;
        heard->color = entry.color;
        heard->optimizedChannelHistory = entry.optimizedChannelHistory;
        // Assigning to the entry instead of exchanging pointers keeps its place in the list.
        entry = *heard;
        delete heard;
    }
    // Nothing is deleted here: the records that were new now belong to accessPoints, and the
    // others are already gone.
    list->clear();
}

namespace {

Bssid bssid(const AccessPoint& accessPoint) {
    return accessPoint.bssid;
}

std::string foldedSsid(const AccessPoint& accessPoint) {
    std::string text = accessPoint.getSSID();
    // Folds ASCII letters only; the bytes of other characters stay as they are and sort by value.
    for (char& c : text) {
        if (c >= 'A' && c <= 'Z')
            c += 'a' - 'A';
    }
    return text;
}

float level(const AccessPoint& accessPoint) {
    // Comparisons with a value that is not a number are false, which would break the consistent
    // order that std::stable_sort requires. Such entries count as the weakest.
    return std::isnan(accessPoint.rssi) ? -INFINITY : accessPoint.rssi;
}

int channel(const AccessPoint& accessPoint) {
    return accessPoint.channel;
}

std::string modes(const AccessPoint& accessPoint) {
    static constexpr std::pair<AccessPoint::PhyFlag, const char*> MODES[] = {
        {AccessPoint::PHY_A, "a/"}, {AccessPoint::PHY_B, "b/"},   {AccessPoint::PHY_G, "g/"},
        {AccessPoint::PHY_N, "n/"}, {AccessPoint::PHY_AC, "ac/"}, {AccessPoint::PHY_AX, "ax/"}};
    std::string text;
    // The order of the table decides the sorting, since the results compare as text: "a/n/ac/"
    // comes before "b/g/n/".
    for (const auto& [flag, name] : MODES) {
        if (accessPoint.phyFlags & flag)
            text += name;
    }
    return text;
}

int seenCount(const AccessPoint& accessPoint) {
    return accessPoint.seenCount;
}

/// Its place in the order open, WEP, WPA, WPA2, WPS, anything else.
long securityRank(const AccessPoint& accessPoint) {
    static constexpr AccessPointSecurity ORDER[] = {AccessPointSecurity::Open, AccessPointSecurity::Wep,
                                                    AccessPointSecurity::Wpa, AccessPointSecurity::Wpa2,
                                                    AccessPointSecurity::Wps};
    // A security type that is not in the table gives 5, one past the last place.
    return std::find(std::begin(ORDER), std::end(ORDER), accessPoint.security) - ORDER;
}

float grade(const AccessPoint& accessPoint) {
    return std::isnan(accessPoint.gradePercent) ? -INFINITY : accessPoint.gradePercent;
}

template <auto KEY>
bool isLess(const AccessPoint* a, const AccessPoint* b) {
    return KEY(*a) < KEY(*b);
}

using Comparison = bool (*)(const AccessPoint*, const AccessPoint*);

Comparison getComparison(SpectrumSettings::SSIDSortCriteria criteria) {
    switch (criteria) {
    case SpectrumSettings::SORT_NONE:
        break;
    case SpectrumSettings::SORT_BSSID:
        return isLess<bssid>;
    case SpectrumSettings::SORT_SSID:
        return isLess<foldedSsid>;
    case SpectrumSettings::SORT_RSSI:
        return isLess<level>;
    case SpectrumSettings::SORT_CHANNEL:
    case SpectrumSettings::SORT_FREQUENCY:
        return isLess<channel>;
    case SpectrumSettings::SORT_MODE:
        return isLess<modes>;
    case SpectrumSettings::SORT_COUNT:
        return isLess<seenCount>;
    case SpectrumSettings::SORT_SECURITY:
        return isLess<securityRank>;
    case SpectrumSettings::SORT_GRADE_PERCENT:
    case SpectrumSettings::SORT_GRADE:
        return isLess<grade>;
    }
    return nullptr;
}

} // namespace

void AppState::sortAccessPointsUsingCriteria(SpectrumSettings::SSIDSortCriteria criteria,
                                             SpectrumSettings::SSIDSortOrder order) {
    // Descending order sorts the reversed range with the same comparison, and so keeps ties in
    // place too: levels A -50, B -50, C -40 become C, A, B. Reversing an ascending result would
    // put B before A.
    const Comparison less = getComparison(criteria);
    if (!less)
        return;
    // Rows that tie must not change places each time a table is reloaded.
    if (order == SpectrumSettings::SORT_ASCENDING)
        std::stable_sort(accessPoints.begin(), accessPoints.end(), less);
    else
        std::stable_sort(accessPoints.rbegin(), accessPoints.rend(), less);
}

void AppState::clearSpectrumSSIDData() {
    for (const AccessPoint* accessPoint : accessPoints)
        delete accessPoint;
    accessPoints.clear();
    wifiChannelStatistics.clear();
    misc.receivedScanCount = 0;
    misc.ssidTableReloadRequested = true;
    misc.ssidUtilizationTableReloadRequested = true;
}

void AppState::removeAccessPointsBefore(std::int64_t cutoff) {
    // std::erase_if asks the predicate once for each element, so deleting inside it happens once.
    // An entry exactly at the cutoff stays.
    std::erase_if(accessPoints, [cutoff](AccessPoint* accessPoint) {
        const bool old = accessPoint->timestamp < cutoff;
        if (old)
            delete accessPoint;
        return old;
    });
}

const AccessPoint* AppState::findMeasuredAccessPoint() const {
    const auto found = std::ranges::find(accessPoints, misc.ssidMeasureState.bssid, &AccessPoint::bssid);
    return found == accessPoints.end() ? nullptr : *found;
}

std::optional<AccessPoint> AppState::copyMeasuredAccessPoint() const {
    // A thread that already holds this lock or POWER_DATA must not come here; the first would
    // deadlock, the second breaks the lock order. The result is copied before the lock ends.
    DataLock lock({ACCESS_POINT_DATA});
    const AccessPoint* measured = findMeasuredAccessPoint();
    return measured ? std::optional(*measured) : std::nullopt;
}
