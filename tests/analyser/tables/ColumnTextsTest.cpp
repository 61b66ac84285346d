/*
 * Checks the texts, colours and flags that the table columns derive from an access point. The
 * cases are tables of inputs and results; a fresh access point belongs to each test, and its
 * fields are set before the column functions read it.
 */
#include "analyser/tables/ColumnTexts.h"

#include "analyser/state/AccessPoint.h"
#include "analyser/state/LanguageManager.h"
#include "tests/support/CleanState.h"

#include <gtest/gtest.h>

namespace {

using engine::Color3B;
using enum AccessPointBand;

struct ColumnTextsTest : testing::Test, CleanState {
    // The expected words are the English ones, so the language has to be loaded before a text is
    // asked for.
    ColumnTextsTest() { LanguageManager::getInstance()->load("localization/en.json"); }

    AccessPoint heard;
};

TEST_F(ColumnTextsTest, TheBarGrowsFromRedThroughYellowToGreen) {
    // The bar rises from 10 to 50 percent between -90 and -60 dBm and to 100 at -30. Halfway, at
    // -75, it stands at 30 and green at 127, half of 255 cut to a whole number. NAN is shown like
    // the weakest signal.
    const struct {
        float rssi, percent;
        Color3B color;
    } cases[] = {{-120, 10, {255, 0, 0}},  {-90, 10, {255, 0, 0}},   {-75, 30, {255, 127, 0}},
                 {-60, 50, {255, 255, 0}}, {-45, 75, {127, 255, 0}}, {-30, 100, {0, 255, 0}},
                 {5, 100, {0, 255, 0}},    {NAN, 10, {255, 0, 0}}};
    for (const auto& [rssi, percent, color] : cases) {
        EXPECT_NEAR(getSignalBar(rssi).percent, percent, 0.001f) << rssi;
        EXPECT_EQ(getSignalBar(rssi).color, color) << rssi;
    }
}

TEST_F(ColumnTextsTest, OnlyNetworksWithoutACipherAreUnlocked) {
    using enum AccessPointSecurity;
    // An open network stays unlocked whatever cipher it reports, and for WPS the cipher decides.
    // WEP and unknown kinds count as locked even without one.
    const struct {
        AccessPointSecurity security;
        AccessPointCipher cipher;
        const char* text;
        bool locked;
    } cases[] = {{Open, AccessPointCipher::Aes, "OPEN", false}, {Wps, AccessPointCipher::None, "WPS", false},
                 {Wps, AccessPointCipher::Aes, "WPS", true},    {Wep, AccessPointCipher::None, "WEP", true},
                 {Unknown, AccessPointCipher::None, "?", true}, {AccessPointSecurity{5}, {}, "?", true}};
    for (const auto& [security, cipher, text, locked] : cases) {
        heard.security = security;
        heard.cipher = cipher;
        EXPECT_EQ(getSecurityText(heard), text);
        EXPECT_EQ(isLocked(heard), locked) << text;
    }
}

TEST_F(ColumnTextsTest, ChannelsHaveASideOnlyInAPairAndAdviceOnlyWhenItDiffers) {
    using enum AccessPointSideband;
    // Each text joins channel, advice and frequency. A width of 20 leaves the side out, a missing
    // history gives "->?", and advice equal to the channel adds no arrow. Channels without a known
    // frequency read 0.000 and get no side, even at a width of 40.
    const struct {
        AccessPointBand band;
        std::uint16_t channel;
        int width;
        AccessPointSideband side;
        std::uint8_t best;
        const char* texts;
    } cases[] = {
        {Band2p4GHz, 6, 40, Lower, 0, "6L 6L->? 2.437"},     {Band2p4GHz, 6, 20, Lower, 6, "6 6 2.437"},
        {Band2p4GHz, 14, 20, None, 1, "14 14->1 2.484"},     {Band2p4GHz, 15, 40, None, 0, "15 15->? 0.000"},
        {Band5GHz, 40, 40, Upper, 48, "40U 40U->48U 5.200"}, {Band6GHz, 5, 40, Upper, 0, "5 5->? 0.000"}};
    for (const auto& [band, channel, width, side, best, texts] : cases) {
        // Starting afresh also empties the history, which would otherwise keep the advice of an
        // earlier case.
        heard = {};
        heard.band = band;
        heard.channel = channel;
        heard.bandwidth = AccessPointBandWidth{width};
        heard.sideband = side;
        if (best != 0)
            heard.optimizedChannelHistory.push_back(best);
        EXPECT_EQ(getChannelText(heard) + " " + getChannelAdviceText(heard) + " " + getFrequencyText(heard),
                  texts);
    }
}

TEST_F(ColumnTextsTest, TheLetterFollowsTheGradeBeforeItIsRounded) {
    EXPECT_EQ(getGradeColumns(heard).both, "--");
    heard.isGraded = true;
    // 89.6 is displayed as 90 percent but stays a B, because the letter is chosen from the
    // unrounded grade. Percentages are held between 0 and 100.
    for (const auto& [grade, text] :
         {std::pair(89.6f, "B(90%)"), {90, "A(90%)"}, {130, "A(100%)"}, {60, "D(60%)"}, {-5, "F(0%)"}}) {
        heard.gradePercent = grade;
        EXPECT_EQ(getGradeColumns(heard).both, text);
    }
}

} // namespace
