/*
 * Checks the state that the whole program shares: how it formats numbers and texts, which levels
 * and time scales it derives from the accessory, and how it keeps the list of access points. The
 * tests work on the one shared instance, which the fixture brings back to a known start. Access
 * points come in as reports, are merged by their address into the list, and are then sorted, aged
 * or cleared there.
 */
#include "analyser/state/AppState.h"

#include "analyser/state/AccessPoint.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

namespace {

using testing::ElementsAre;

class AppStateTest : public testing::Test {
protected:
    // The instance outlives each test, so settings, data and accessory of the previous one have to
    // go first. The reference below is already bound when this body runs.
    AppStateTest() {
        state.reset();
        state.clearAllData(false);
        state.setAccessoryInfo({});
    }

    AppState& state = *AppState::sharedInstance();
};

TEST_F(AppStateTest, FormatsDurations) {
    // Parts that are zero are left out: 7260 = 2 * 3600 + 60 gives no seconds. Hours do not turn
    // into days, so 90061 begins with 25hr. A negative duration is shown as unknown.
    const std::pair<long long, const char*> cases[] = {
        {-1, "--:--"}, {0, "0s"},        {59, "59s"},      {60, "1m"},           {90, "1m 30s"},
        {3600, "1hr"}, {3605, "1hr 5s"}, {7260, "2hr 1m"}, {90061, "25hr 1m 1s"}};
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(AppState::getTimeDurationString(seconds), text);
}

TEST_F(AppStateTest, FormatsEngineeringUnits) {
    struct Case {
        float value;
        unsigned decimals;
        const char* text;
    };
    const Case cases[] = {{0.0015f, 2, "1.50 m"},
                          {0.0f, 2, "0.00 "},
                          {-90.0f, 0, "-90 "},
                          {0.001f, 2, "1.00 m"},
                          {AppState::dBm2mW(-30) * 0.001f, 2, "1.00 \u00B5"},
                          {5e-9f, 1, "5.0 n"},
                          {AppState::dBm2mW(-90) * 0.001f, 2, "1.00 p"},
                          {AppState::dBm2mW(-103) * 0.001f, 2, "50.12 f"},
                          {1000.0f, 1, "1.0 k"},
                          {-2.5e6f, 1, "-2.5 M"},
                          {3e9f, 0, "3 G"}};
    for (const auto& [value, decimals, text] : cases)
        EXPECT_EQ(AppState::getStringWithEngrUnitsFromFloatWithPrecision(value, decimals), text);
    EXPECT_EQ(AppState::getStringFromFloatWithPrecision(-3.14159f, 2), "-3.14");
}

TEST_F(AppStateTest, FormatsThreeSignificantDigits) {
    // The prefixes end at M here, so 2.45e9 gives 2450 M. Micro is U+03BC, while the function
    // tested above writes U+00B5; the two texts differ although they look alike.
    const std::pair<float, const char*> cases[] = {
        {2.45e9f, "2450 M"}, {60.0f, "60.0 "},        {180.0f, "180 "},
        {0.0f, "0.00 "},     {0.0001f, "100 \u03BC"}, {-1.5e-10f, "-150 p"},
        {-0.25f, "-250 m"},  {5200.0f, "5.20 k"},     {5e-14f, "50.0 f"}};
    for (const auto& [value, text] : cases)
        EXPECT_EQ(AppState::getStringWith3SigEngrUnitsFromFloat(value, false), text);
    EXPECT_EQ(AppState::getStringWith3SigEngrUnitsFromFloat(1.999f, false), "2.00 ");
    // The last argument cuts off the further digits instead of rounding them.
    EXPECT_EQ(AppState::getStringWith3SigEngrUnitsFromFloat(1.999f, true), "1.99 ");
}

TEST_F(AppStateTest, ConvertsPower) {
    EXPECT_FLOAT_EQ(AppState::dBm2mW(20), 100.0f);
    EXPECT_FLOAT_EQ(AppState::mW2dBm(0.01f), -20.0f);
    EXPECT_EQ(AppState::mW2dBm(0), -INFINITY);
    EXPECT_TRUE(std::isnan(AppState::dBm2mW(NAN)));
}

TEST_F(AppStateTest, CutsUtf8BetweenCharacters) {
    // Five characters of 1, 2, 3, 4 and 1 bytes, so that positions in bytes and in characters
    // differ.
    const std::string text = "aé日𝄞z";
    EXPECT_EQ(AppState::getUTF8StringSize(text), 5u);
    // Counting ends at the zero byte, although the string holds five bytes.
    EXPECT_EQ(AppState::getUTF8StringSize(std::string("ab\0cd", 5)), 2u);
    EXPECT_EQ(AppState::getUTF8Substring(text, 1, 2), "é日");
    EXPECT_EQ(AppState::getUTF8Substring(text, 3, 100), "𝄞z");
    EXPECT_EQ(AppState::getUTF8Substring(text, 0, 0), "");
    // A start behind the end gives an empty text, where std::string::substr would throw.
    EXPECT_EQ(AppState::getUTF8Substring(text, 9, 1), "");
}

TEST_F(AppStateTest, GivesTheLevelsOfTheDisplayedBand) {
    AccessoryInfo info;
    info.bandMinLevel = {-101, -102, -103, -104};
    info.bandMaxLevel = {-1, -2, -3, -4};
    info.attenuatorTable.push_back(0);
    info.attenuatorTable.push_back(10);
    state.setAccessoryInfo(info);
    // The displayed bands are numbered differently from the level arrays: band 0 reads entry 1,
    // band 1 entry 2, band 2 entry 0. The unknown band 9 falls back to the entry of band 0.
    const std::pair<int, int> minima[] = {{0, -102}, {1, -103}, {2, -101}, {3, -104}, {9, -102}};
    for (const auto& [band, minimum] : minima) {
        state.spectrumSettings.frequencyBand = SpectrumSettings::DisplayFrequencyBand(band);
        EXPECT_EQ(state.getDefaultMinRssiLimit(), minimum);
    }
    // Band 9 is still set from the loop, so this is the maximum of entry 1.
    EXPECT_EQ(state.getMaxRssiLimit(), -2);
    EXPECT_EQ(state.getDefaultMaxRssiLimit(), -77);

    state.commonSettings.externalAttenuation = 2.5f;
    // An index into the attenuator table: entry 1 adds 10 to the external 2.5. An index behind the
    // table adds nothing, and a demo ignores both parts.
    state.commonSettings.internalAttenuation = CommonSettings::Attenuation(1);
    state.misc.isDemo = true;
    EXPECT_EQ(state.getAttenuation(), 0);
    state.misc.isDemo = false;
    EXPECT_EQ(state.getAttenuation(), 12.5f);
    state.commonSettings.internalAttenuation = CommonSettings::Attenuation(2); // not in the table
    EXPECT_EQ(state.getAttenuation(), 2.5f);
}

TEST_F(AppStateTest, StepsThroughThePowerScales) {
    // Without any power scales there is nothing to step to, and the division is 0 instead of a
    // read from an empty list.
    EXPECT_FALSE(state.incrementPowerTimeScale());
    EXPECT_EQ(state.getPowerTimePerDivision(), 0);
    EXPECT_FALSE(state.isRollingMode());

    AccessoryInfo info;
    for (const float scale : {1.0f, 0.1f, 0.01f})
        info.powerTimeScales.push_back(scale);
    // Indexes below this limit roll, which here is index 0 alone.
    info.rollingTimeScaleLimit = 1;
    state.setAccessoryInfo(info);
    // An index behind the end counts as the last one, 2. Stepping down must start from there and
    // reach 1, not 14.
    state.powerSettings.timeScaleIndex = 15; // of another accessory
    EXPECT_EQ(state.getPowerTimePerDivision(), 0.01f);
    EXPECT_FALSE(state.incrementPowerTimeScale());
    EXPECT_TRUE(state.decrementPowerTimeScale());
    EXPECT_EQ(state.powerSettings.timeScaleIndex, 1);
    EXPECT_FALSE(state.isRollingMode());
    EXPECT_TRUE(state.decrementPowerTimeScale());
    EXPECT_TRUE(state.isRollingMode());
    EXPECT_FALSE(state.decrementPowerTimeScale());
}

TEST_F(AppStateTest, FindsTheNeighbouringTimeRanges) {
    // Each row holds the seconds, the next smaller and the next larger range. A value that is
    // itself a range skips to its neighbours; at the ends, 60 and 10800, it stays where it is.
    const std::array<unsigned, 3> cases[] = {{300, 180, 600},      {60, 60, 120},         {70, 60, 120},
                                             {10800, 7200, 10800}, {20000, 10800, 10800}, {0, 60, 60}};
    for (const auto& [seconds, smaller, larger] : cases) {
        EXPECT_EQ(AppState::getDisplayTimeScaleNextSmallest(seconds), smaller);
        EXPECT_EQ(AppState::getDisplayTimeScaleNextLargest(seconds), larger);
    }
}

// Access points

AccessPoint* hear(int id, const char* name, float rssi, std::int64_t timestamp = 5) {
    // The caller owns the result until it goes into the list of the state. The name must fit into
    // the ssid array and is copied without a closing zero, as its length is kept separately.
    auto* accessPoint = new AccessPoint;
    accessPoint->bssid = {2, 0, 0, 0, 0, static_cast<std::uint8_t>(id)};
    accessPoint->ssidLength = static_cast<std::uint8_t>(strlen(name));
    std::copy_n(name, accessPoint->ssidLength, accessPoint->ssid.begin());
    accessPoint->rssi = rssi;
    accessPoint->timestamp = timestamp;
    return accessPoint;
}

TEST_F(AppStateTest, MergesWhatIsHeardAgain) {
    // Low enough that the level of -60 has to raise it, to -58.
    state.misc.rssiLimitHigh = -70.0f;
    std::vector<AccessPoint*> report = {hear(1, "old name", -60), hear(2, "other", -80)};
    state.addAccessPointsToAppStateList(&report, true);
    EXPECT_TRUE(report.empty());
    ASSERT_EQ(state.accessPoints.size(), 2u);
    // Stays valid only because merging updates the object in the list instead of replacing it.
    AccessPoint& first = *state.accessPoints[0];
    EXPECT_EQ(first.seenCount, 1);
    EXPECT_EQ(first.timestamp, 5);
    EXPECT_EQ(first.levelStart, -90);
    EXPECT_EQ(first.levelTarget, -60);
    EXPECT_GE(first.color.r + first.color.g + first.color.b, 240);
    EXPECT_EQ(state.misc.rssiLimitHigh, -58);

    const engine::Color4B color = first.color;
    first.isGraded = true;
    first.optimizedChannelHistory.push_back(6);
    // Passing true above kept the timestamp of the report; false replaces it with the current
    // time. Name and level come from the new report, while colour and channel history belong to
    // the listed object and survive.
    report = {hear(1, "new name", 5)};
    state.addAccessPointsToAppStateList(&report, false);
    ASSERT_EQ(state.accessPoints.size(), 2u);
    EXPECT_EQ(first.getSSID(), "new name");
    EXPECT_EQ(first.seenCount, 2);
    EXPECT_GT(first.timestamp, 5);
    EXPECT_EQ(first.color, color);
    EXPECT_EQ(first.levelTarget, -60); // the outline moves from here
    EXPECT_EQ(first.optimizedChannelHistory.size(), 1u);
    EXPECT_FALSE(first.isGraded);
    EXPECT_EQ(state.misc.rssiLimitHigh, state.getMaxRssiLimit());
}

TEST_F(AppStateTest, MergesWhatOneReportNamesTwice) {
    // The second entry must find the first one, which has only just been added by the same call.
    std::vector<AccessPoint*> report = {hear(1, "first", -60), hear(1, "second", -80)};
    state.addAccessPointsToAppStateList(&report, true);
    ASSERT_EQ(state.accessPoints.size(), 1u);
    EXPECT_EQ(state.accessPoints[0]->getSSID(), "second");
}

TEST_F(AppStateTest, SortsAccessPoints) {
    using Settings = SpectrumSettings;
    // NaN compares false with everything, so a plain comparison would give the sort no valid
    // order. It has to count as the weakest level, which puts access point 1 first.
    std::vector<AccessPoint*> report = {hear(3, "beta", -50), hear(1, "Alpha", NAN),
                                        hear(2, "alphabet", -70)};
    report[0]->phyFlags = AccessPoint::PHY_N;
    report[1]->phyFlags = AccessPoint::PHY_N | AccessPoint::PHY_B;
    report[2]->phyFlags = AccessPoint::PHY_AX;
    report[0]->security = AccessPointSecurity::Wps;
    report[1]->security = AccessPointSecurity::Wpa2;
    report[2]->security = AccessPointSecurity::Open;
    report[0]->channel = 36;
    report[1]->channel = 6;
    report[2]->channel = 11;
    state.addAccessPointsToAppStateList(&report, true);

    const auto order = [this] {
        std::vector<int> ids;
        for (const AccessPoint* accessPoint : state.accessPoints)
            ids.push_back(accessPoint->bssid[5]);
        return ids;
    };
    // Ascending by mode begins with AX, then N with B, then N alone. Ascending by security begins
    // with Open and ends with Wps.
    const std::pair<Settings::SSIDSortCriteria, std::vector<int>> cases[] = {
        {Settings::SORT_BSSID, {1, 2, 3}}, {Settings::SORT_SSID, {1, 2, 3}},
        {Settings::SORT_RSSI, {1, 2, 3}},  {Settings::SORT_CHANNEL, {1, 2, 3}},
        {Settings::SORT_MODE, {2, 1, 3}},  {Settings::SORT_SECURITY, {2, 1, 3}},
    };
    for (const auto& [criteria, ascending] : cases) {
        state.sortAccessPointsUsingCriteria(criteria, Settings::SORT_ASCENDING);
        EXPECT_EQ(order(), ascending) << int(criteria);
        state.sortAccessPointsUsingCriteria(criteria, Settings::SORT_DESCENDING);
        // No two access points tie in any criterion, so descending is the exact reverse.
        EXPECT_EQ(order(), std::vector<int>(ascending.rbegin(), ascending.rend())) << int(criteria);
    }
    const std::vector<int> before = order();
    for (const int criteria : {0, 9, 12, 255})
        state.sortAccessPointsUsingCriteria(Settings::SSIDSortCriteria(criteria), Settings::SORT_ASCENDING);
    EXPECT_EQ(order(), before);
}

TEST_F(AppStateTest, LeavesAccessPointsThatTieInTheirOrder) {
    // Library sorts often handle short lists by insertion, which keeps ties in order by chance; 40
    // entries make an unstable sort likely to show. Descending must not be done by reversing the
    // ascending list, as that would turn the ties round.
    for (int id = 0; id < 40; ++id)
        state.accessPoints.push_back(hear(id, "", -50));
    const std::vector<AccessPoint*> before = state.accessPoints;
    for (const auto order : {SpectrumSettings::SORT_ASCENDING, SpectrumSettings::SORT_DESCENDING}) {
        state.sortAccessPointsUsingCriteria(SpectrumSettings::SORT_RSSI, order);
        EXPECT_EQ(state.accessPoints, before);
    }
}

TEST_F(AppStateTest, ForgetsOldAccessPoints) {
    std::vector<AccessPoint*> report = {hear(1, "", -50, 10), hear(2, "", -50, 20)};
    state.addAccessPointsToAppStateList(&report, true);
    // The limit itself is still new enough: 10 goes, 20 stays.
    state.removeAccessPointsBefore(20);
    ASSERT_EQ(state.accessPoints.size(), 1u);
    EXPECT_EQ(state.accessPoints[0]->timestamp, 20);
}

TEST_F(AppStateTest, ClearsTheSpectrumWithoutTheAccessPoints) {
    std::vector<AccessPoint*> report = {hear(1, "", -40)};
    state.addAccessPointsToAppStateList(&report, true);
    std::array<float, 256> sweep;
    sweep.fill(-60);
    state.spectrum2p4GHz.history.addData(sweep, 1);
    // The access point at -40 counts as data too and beats the sweep at -60.
    EXPECT_EQ(state.getMaxRssiInData(), -40);

    state.clearSpectrumData(true);
    EXPECT_TRUE(state.spectrum2p4GHz.history.entries.empty());
    EXPECT_EQ(state.accessPoints.size(), 1u);
    state.clearSpectrumData(false);
    EXPECT_TRUE(state.accessPoints.empty());
    EXPECT_TRUE(state.misc.ssidTableReloadRequested);
    // With neither sweeps nor access points left, the maximum is that of nothing.
    EXPECT_EQ(state.getMaxRssiInData(), -INFINITY);
}

TEST_F(AppStateTest, PausesNothingInTheSpectrumApplication) {
    for (const bool isSpectrum : {true, false}) {
        state.commonSettings.spectrumMode = isSpectrum;
        // In spectrum mode the request to pause must not hold the data.
        state.setRunMode(MiscellaneousSettingsAndInfo::PAUSED);
        EXPECT_EQ(state.misc.isDataHeld(), !isSpectrum);
    }
    state.beginLiveDisplay();
}

TEST_F(AppStateTest, LocksWithoutDeadlockInAnyOrder) {
    int counter = 0;
    const auto count = [&counter](AppState::DataMutex first, AppState::DataMutex second) {
        for (int i = 0; i < 200; ++i) {
            // The two threads name the same mutexes in opposite order. If they were taken as
            // listed, each thread could hold one and wait for the other, and the test would hang
            // rather than fail. The counter is a plain int, so the sum of 400 also relies on the
            // locks excluding each other.
            AppState::DataLock lock({first, second});
            ++counter;
        }
    };
    std::thread other(count, AppState::POWER_DATA, AppState::SPECTRUM_DATA);
    count(AppState::SPECTRUM_DATA, AppState::POWER_DATA);
    other.join();
    EXPECT_EQ(counter, 400);
}

} // namespace
