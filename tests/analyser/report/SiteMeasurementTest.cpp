/*
 * Checks how a measured access point and a given time become the figures, file name and date of a
 * site report. hear() adds networks to the shared state, the first being the measured one, and
 * name() gives that one an SSID before it has the report named.
 */
#include "analyser/report/SiteMeasurement.h"

#include "analyser/report/SiteInfo.h"
#include "analyser/state/AccessPoint.h"
#include "engine/base/StringUtils.h"
#include "tests/support/CleanState.h"

#include <gtest/gtest.h>

namespace {

struct SiteMeasurementTest : testing::Test, CleanState {
    // Member initialisers run before this body, so measured already refers to the network on
    // channel 6.
    SiteMeasurementTest() { state.misc.ssidMeasureState.setAccessPoint(&measured); }

    AccessPoint& hear(std::uint16_t channel) {
        AccessPoint& heard = *state.accessPoints.emplace_back(new AccessPoint);
        // The size after the insertion gives the networks of a test different addresses.
        heard.bssid[5] = static_cast<std::uint8_t>(state.accessPoints.size());
        heard.phyFlags = AccessPoint::PHY_G;
        heard.bandwidth = AccessPointBandWidth::Width20;
        heard.channel = channel;
        heard.rssi = -50;
        return heard;
    }

    SiteInfo name(const std::string& account, const std::string& ssid, int hour = 13) {
        measured.ssidLength = static_cast<std::uint8_t>(ssid.size());
        std::ranges::copy(ssid, measured.ssid.begin());
        SiteInfo site;
        site.accountName = account;
        std::tm time{};
        // tm counts years from 1900 and months from 0, so this is 4 March 2026.
        time.tm_year = 126, time.tm_mon = 2, time.tm_mday = 4, time.tm_hour = hour, time.tm_min = 5;
        nameSiteReport(site, state, time, "/reports/");
        return site;
    }

    AccessPoint& measured = hear(6);
};

TEST_F(SiteMeasurementTest, GivesTheFiguresOfAnAccessPointInTheDisplayedBand) {
    // Channel 6 is at 2437 MHz. Two others share it; 4 and 9 are 10 and 15 MHz away and overlap
    // its 20 MHz, while 10 and 1 are 20 and 25 MHz away and do not.
    for (const std::uint16_t channel : {6, 6, 4, 9, 10, 1})
        hear(channel);
    measured.channelLevel = -80;
    state.misc.noiseFloor = -95;
    SiteInfo site = measureSite(state);
    // -50 less the noise floor of -95 is 45; less the channel level of -80 it is 30.
    EXPECT_EQ(site.snr, 45);
    EXPECT_EQ(site.sinr, 30);
    EXPECT_EQ(site.frequency, 2437);
    EXPECT_EQ(site.coChannelCount, 2);
    EXPECT_EQ(site.adjacentChannelCount, 2);

    state.spectrumSettings.frequencyBand = SpectrumSettings::BAND_5GHZ;
    site = measureSite(state);
    EXPECT_EQ(site.rssi, -50);
    EXPECT_TRUE(std::isnan(site.snr) && std::isnan(site.frequency));
    EXPECT_EQ(site.coChannelCount, -1);
}

TEST_F(SiteMeasurementTest, NoSSIDOrAccountLeadsOutOfTheFolder) {
    const struct {
        std::string account, ssid, start;
    } cases[] = {
        {"", "Office", "Name_Office"},
        {"../..", "../a/%s%n", ".._.._.._a_%s%n"},
        {"A\\B", std::string(32, '\0'), "A_B_[HIDDEN]"},
        {"A", std::string("x\ny\0/z", 6), "A_x_y"},
    };
    // Slashes of both kinds and the line break become underscores, and a zero byte ends the SSID.
    for (const auto& [account, ssid, start] : cases)
        EXPECT_EQ(name(account, ssid).pdfPath, "/reports/" + start + "_2p4GHz_20260304_130500.pdf");

    std::string longAccount;
    for (int letter = 0; letter < 100; ++letter)
        longAccount += "語";
    // The account takes 300 bytes, three a letter, so it must be cut between letters to remain
    // valid UTF-8.
    const std::string file = name(longAccount, std::string(32, '\xFF')).fileName;
    EXPECT_LE(file.size(), 231u);
    EXPECT_TRUE(file.starts_with(" 語語") && file.ends_with("_130500.pdf"));
    EXPECT_EQ(engine::StringUtils::getValidUTF8(file), file);
}

TEST_F(SiteMeasurementTest, DatesByTheTwelveHourClock) {
    EXPECT_EQ(name("", "", 0).creationDate, "3/4/2026 12:05:00 AM");
    EXPECT_EQ(name("", "", 12).creationDate, "3/4/2026 12:05:00 PM");
    EXPECT_EQ(name("", "", 13).creationDate, "3/4/2026 1:05:00 PM");
}

} // namespace
