/*
 * Compares the wording that ReportTexts makes from a SiteInfo, without drawing a page. Each test
 * changes a few fields of the sample and constructs ReportTexts anew, since the texts are made
 * from the site it is given. figures is read as rows of a left and a right entry. The expected
 * strings are English, so the constructor loads that language first.
 */
#include "analyser/report/ReportTexts.h"

#include "analyser/state/LanguageManager.h"
#include "tests/analyser/report/SampleSite.h"
#include "tests/support/CleanState.h"

#include <gtest/gtest.h>

namespace {

using engine::Color3B;

struct ReportTextsTest : testing::Test, CleanState {
    ReportTextsTest() { LanguageManager::getInstance()->load("localization/en.json"); }

    SiteInfo site = makeSampleSite();
};

TEST_F(ReportTextsTest, WordsTheSignalsStrength) {
    // The values stand on the limits and just beyond them: -70 is already good, -85 is still good,
    // -100 is still fair and -100.1 is poor.
    for (const auto& [rssi, text] : {std::pair(-69.9f, "-69.9 dBm (strong)"),
                                     {-70, "-70.0 dBm (good)"},
                                     {-85, "-85.0 dBm (good)"},
                                     {-100, "-100.0 dBm (fair)"},
                                     {-100.1f, "-100.1 dBm (poor)"}}) {
        site.rssi = rssi;
        EXPECT_EQ(ReportTexts(site).figures[0][0].value, text);
    }
}

TEST_F(ReportTextsTest, ColoursTheGrade) {
    const Color3B green(25, 176, 0), amber(247, 186, 0), red(181, 23, 0);
    // 79.99 stays a C, so the letter follows the percentage before any rounding. No comparison
    // with NAN as a limit holds, and it comes out as the lowest grade.
    const std::tuple<float, const char*, Color3B> cases[] = {{90, "A", green},     {80, "B", green},
                                                             {79.99f, "C", amber}, {70, "C", amber},
                                                             {60, "D", red},       {NAN, "F", red}};
    for (const auto& [percent, letter, color] : cases) {
        site.gradePercent = percent;
        EXPECT_EQ(ReportTexts(site).grade, letter);
        EXPECT_EQ(ReportTexts(site).gradeColor, color) << letter;
    }
}

TEST_F(ReportTextsTest, TellsTheBandByTheChannel) {
    // An unknown frequency drops the brackets but not the band. Channel 0 empties both texts, even
    // though 2437 would name a band.
    const std::tuple<int, float, const char*> cases[] = {
        {14, 2484, "14 (2.484 GHz)|2.4 GHz"}, {36, NAN, "36|5 GHz"}, {0, 2437, "|"}};
    for (const auto& [channel, frequency, text] : cases) {
        site.channel = channel;
        site.frequency = frequency;
        const ReportTexts texts(site);
        EXPECT_EQ(texts.figures[0][1].value + "|" + texts.figures[1][1].value, text);
    }
}

TEST_F(ReportTextsTest, WhatIsUnknownIsMarkedWhenAnAccessoryWouldKnowIt) {
    const auto describe = [](bool internal) {
        SiteInfo unknown;
        unknown.internalSSID = internal;
        unknown.maxDataRate = 0;
        const ReportTexts texts(unknown);
        // Joins the grade, the rows of figures and the start of the footnote into one string, so
        // one comparison covers them all. Eleven characters reach to the end of "* Available", and
        // an empty footnote stays empty.
        std::string all = texts.grade;
        for (const auto& [left, right] : texts.figures)
            all += "|" + left.value + "," + right.value;
        return all + "|" + texts.footnote.substr(0, 11);
    };
    EXPECT_EQ(describe(false), "--|--,|--,|--,--|--,--| ,--|");
    EXPECT_EQ(describe(true), "--*|-- *,|-- *,|-- *,-- *|-- *,--| ,-- *|* Available");
}

TEST_F(ReportTextsTest, AnySsidGivesOneLineOfText) {
    // Zero bytes count as a hidden name just as no bytes do. A line break becomes a blank, and the
    // lone byte E3, which is not valid UTF-8, becomes U+FFFD. The literal is split because "\xE3b"
    // would be read as one longer escape.
    const std::pair<std::string, std::string> cases[] = {{"", "(hidden)"},
                                                         {std::string(32, '\0'), "(hidden)"},
                                                         {"../a/%s%n", "../a/%s%n"},
                                                         {"a\n\xE3"
                                                          "b",
                                                          "a \uFFFDb"}};
    for (const auto& [ssid, name] : cases) {
        site.ssid = ssid;
        EXPECT_EQ(ReportTexts(site).network, "SSID: " + name + "   BSSID: 00:1a:2b:3c:4d:5e");
    }
}

} // namespace
