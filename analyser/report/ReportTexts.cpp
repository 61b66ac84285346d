/*
 * Turns a measured site into finished strings and one colour. The constructor runs top to bottom
 * and leans on the small helpers, which settle how an unknown value reads: NaN, a negative count,
 * a channel below 1 or a data rate of 0 becomes a placeholder or an empty text, not a number.
 * Fixed words come from localize by key, and numbers go through toDecimal. The network's name and
 * the account's texts pass through getOneLineText before they are joined to anything.
 */
#include "analyser/report/ReportTexts.h"

#include "analyser/report/SiteInfo.h"
#include "analyser/state/AppState.h"
#include "analyser/views/accesspoints/AccessPointTexts.h"

#include <cmath>

using engine::Color3B;

namespace {

const std::string NO_VALUE = "--";

std::string localize(const char* key) {
    return AppState::getLocalizedString(key);
}

std::string toDecimal(float value, unsigned decimals) {
    return AppState::getStringFromFloatWithPrecision(value, decimals);
}

/// With the footnote's mark where an accessory would have known the value.
std::string getPlaceholder(const SiteInfo& site) {
    // The star belongs to the footnote, which the constructor sets under the same condition;
    // change the two together.
    return site.internalSSID ? NO_VALUE + " *" : NO_VALUE;
}

// Exactly 80 is still green and exactly 70 still amber. NaN fails both comparisons and comes out
// red, so ask site.graded first, as the constructor does.
Color3B getGradeColor(float percent) {
    if (percent >= 80)
        return {25, 176, 0};
    return percent >= 70 ? Color3B(247, 186, 0) : Color3B(181, 23, 0);
}

// The localized format must take the name first and then the six address bytes. A name that is
// empty after getOneLineText gives way to the text for a hidden network.
std::string getNetworkLine(const SiteInfo& site) {
    const std::string name = getOneLineText(site.ssid);
    const auto& bssid = site.bssid;
    return AppState::string_format(localize("SITE_EVALUATION_SSID"),
                                   name.empty() ? localize("SITE_EVALUATION_SSID_HIDDEN") : name, bssid[0],
                                   bssid[1], bssid[2], bssid[3], bssid[4], bssid[5]);
}

std::string getValue(const SiteInfo& site, float value, const char* unit) {
    return std::isnan(value) ? getPlaceholder(site) : toDecimal(value, 1) + unit;
}

// The limits differ in kind: -70 itself is no longer strong, while -85 is still good and -100
// still fair.
const char* getStrengthKey(float rssi) {
    if (rssi > -70)
        return "SITE_EVALUATION_RSSI_TEXT_STRONG";
    if (rssi >= -85)
        return "SITE_EVALUATION_RSSI_TEXT_GOOD";
    return rssi >= -100 ? "SITE_EVALUATION_RSSI_TEXT_FAIR" : "SITE_EVALUATION_RSSI_TEXT_BAD";
}

std::string getStrength(const SiteInfo& site) {
    // NaN has to be caught before getStrengthKey, where it would fail every comparison and be
    // called bad.
    if (std::isnan(site.rssi))
        return getPlaceholder(site);
    return AppState::string_format(localize(getStrengthKey(site.rssi)), getValue(site, site.rssi, " dBm "));
}

std::string getChannel(const SiteInfo& site) {
    if (site.channel < 1)
        return "";
    // Channel 6 at 2437 MHz reads "6 (2.437 GHz)"; without a known frequency only the number
    // remains.
    const std::string number = std::to_string(site.channel);
    return std::isnan(site.frequency) ? number
                                      : number + " (" + toDecimal(site.frequency / 1000, 3) + " GHz)";
}

std::string getBand(int channel) {
    constexpr int LAST_2P4GHZ_CHANNEL = 14;
    if (channel < 1)
        return "";
    return channel <= LAST_2P4GHZ_CHANNEL ? "2.4 GHz" : "5 GHz";
}

// Zero is a real count and is printed; only negative numbers mean unknown.
std::string getCount(int count, const std::string& whenUnknown) {
    return count < 0 ? whenUnknown : std::to_string(count);
}

std::string getDataRate(const SiteInfo& site) {
    if (site.maxDataRate == 0)
        return getPlaceholder(site);
    // From kbit/s: 866700 becomes "866.7 Mbps".
    return toDecimal(static_cast<float>(site.maxDataRate) / 1000, 1) + " Mbps";
}

ReportTexts::Figure makeFigure(const char* key, std::string value) {
    // The blank ends the label because ScreenPainter joins label and value with nothing between
    // them.
    return {localize(key) + " ", std::move(value)};
}

std::string makeAccountLine(const char* key, const std::string& value) {
    return localize(key) + " " + getOneLineText(value);
}

} // namespace

ReportTexts::ReportTexts(const SiteInfo& site) {
    title = localize("SITE_EVALUATION_TITLE");
    grade = site.graded ? getGradeText(site.gradePercent).letter : NO_VALUE + (site.internalSSID ? "*" : "");
    gradeColor = site.graded ? getGradeColor(site.gradePercent) : Color3B::BLACK;
    network = getNetworkLine(site);

    // Reuses the letter in grade, which therefore has to be set first.
    const std::string gradeValue =
        site.graded ? grade + " (" + toDecimal(site.gradePercent, 0) + "%)" : getPlaceholder(site);
    figures[0] = {makeFigure("SITE_EVALUATION_RSSI", getStrength(site)),
                  makeFigure("SITE_EVALUATION_CHANNEL", getChannel(site))};
    figures[1] = {makeFigure("SITE_EVALUATION_SNR", getValue(site, site.snr, " dB ")),
                  makeFigure("SITE_EVALUATION_BAND", getBand(site.channel))};
    figures[2] = {makeFigure("SITE_EVALUATION_SINR", getValue(site, site.sinr, " dB ")),
                  makeFigure("SITE_EVALUATION_CO_CHANNEL_INTERFERENCE",
                             getCount(site.coChannelCount, getPlaceholder(site)))};
    figures[3] = {
        makeFigure("SITE_EVALUATION_UTILIZATION_GRADE", gradeValue),
        makeFigure("SITE_EVALUATION_ADJACENT_CHANNELS", getCount(site.adjacentChannelCount, NO_VALUE))};
    // The left cell holds blanks so that the data rate keeps its place in the right column.
    figures[4] = {Figure{" ", " "}, makeFigure("SITE_EVALUATION_MAX_DATA_RATE", getDataRate(site))};

    // Otherwise the footnote stays empty, and the painter then leaves out its block and the gaps
    // around it.
    if (site.internalSSID)
        footnote = localize("SITE_EVALUATION_FOOTNOTE");
    screenshotHeading = localize("SITE_EVALUATION_SCREENSHOT");
    accountLines = {makeAccountLine("SITE_EVALUATION_ACCOUNT", site.accountName),
                    makeAccountLine("SITE_EVALUATION_ADDRESS", site.accountAddress),
                    makeAccountLine("SITE_EVALUATION_CREATED_DATE", site.creationDate)};
}
