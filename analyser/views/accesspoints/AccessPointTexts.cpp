/*
 * Turns raw SSID bytes, BSSIDs and grade percentages into text that labels can show.
 */
#include "analyser/views/accesspoints/AccessPointTexts.h"

#include "analyser/state/AppState.h"
#include "analyser/state/MiddleEllipsis.h"
#include "engine/base/StringUtils.h"

#include <algorithm>

using engine::Color4B;

std::string getBssidText(const std::array<std::uint8_t, 6>& bssid) {
    return AppState::string_format("%02x:%02x:%02x:%02x:%02x:%02x", bssid[0], bssid[1], bssid[2], bssid[3],
                                   bssid[4], bssid[5]);
}

std::string getOneLineText(const std::string& bytes) {
    // Some networks hide behind a name of zeros, which would end every text that they are part of.
    std::string text = engine::StringUtils::getValidUTF8(bytes.substr(0, bytes.find('\0')));
    // The bytes are compared as unsigned: as signed ones, those from 0x80 up would count as below
    // a blank, and letters outside ASCII would be lost.
    std::ranges::replace_if(
        text, [](unsigned char c) { return c < ' ' || c == 0x7F; }, ' ');
    return text;
}

std::string getShortAccessPointName(const std::string& ssid, const std::array<std::uint8_t, 6>& bssid) {
    constexpr MiddleEllipsis ELLIPSIS{.limit = 25, .head = 11, .tail = 11};
    const std::string name = getOneLineText(ssid);
    // A BSSID in brackets has 17 + 2 = 19 characters and so fits the limit uncut.
    return name.empty() ? "[" + getBssidText(bssid) + "]" : ELLIPSIS.shorten(name);
}

GradeText getGradeText(float gradePercent) {
    static constexpr struct {
        float lowestPercent;
        const char* key;
        const Color4B* color;
    } PASSING_GRADES[] = {{90, "SSID_GRADE_A", &Color4B::GREEN},
                          {80, "SSID_GRADE_B", &Color4B::GREEN},
                          {70, "SSID_GRADE_C", &Color4B::YELLOW},
                          {60, "SSID_GRADE_D", &Color4B::RED}};
    // The first bound that is met wins, so the table has to run downwards: 85 misses 90, meets 80
    // and gives B. A NaN meets none and ends as F.
    for (const auto& grade : PASSING_GRADES) {
        if (gradePercent >= grade.lowestPercent)
            return {AppState::getLocalizedString(grade.key), *grade.color};
    }
    return {AppState::getLocalizedString("SSID_GRADE_F"), Color4B::RED};
}
