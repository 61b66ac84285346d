/*
 * Runs a MainSceneDataHelper over real database files and checks what its passes leave in the
 * shared AppState: sweep histories, heat maps, access points, accessory and settings. The fixture
 * begins as a replay; tests put rows into the recording, move the end of the display with show(),
 * which runs one processData() pass, and then read the state. Tests of the live display call
 * beginLiveDisplay() and record through the live database instead. As the state is one object for
 * the whole process, the fixture has to restore it after each test.
 */
#include "analyser/recording/MainSceneDataHelper.h"

#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "engine/base/Clock.h"
#include "tests/analyser/recording/RecordingFile.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <numeric>
#include <thread>

namespace {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsNan;

// addEvent() and show() add this to their times and getTimes() takes it off again, so the tests
// deal in small offsets.
constexpr std::int64_t START = 1000000; // of the recording, ms

// Writes the bytes as an SQL blob literal, high half first: {20, 255} becomes x'14FF', and no
// bytes at all become x'', an empty blob rather than NULL.
std::string toHex(const std::vector<std::uint8_t>& bytes) {
    std::string text;
    for (const std::uint8_t byte : bytes)
        text += {"0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    return "x'" + text + "'";
}

/// Replays a recording of a tri-band accessory with a 2.4 GHz range from -100 to 17.5 dBm in steps of 0.5.
class MainSceneDataHelperTest : public testing::Test {
protected:
    // The accessory is set only while the file is created and then taken away, so a product or
    // calibration seen later must have come from the recording. Events are deleted so that a test
    // finds just the rows it adds.
    MainSceneDataHelperTest() {
        state.setAccessoryInfo(makeAccessory());
        DatabaseController controller;
        controller.createDatabase(path);
        controller.closeDatabase();
        RecordingFile(path).run("DELETE FROM EVENTS");
        state.setAccessoryInfo({});

        playback.openDatabase(path);
        state.beginReplay(START, START);
    }
    // Both databases are closed here, before the members go and the temporary folder with them.
    // The data is cleared under a lock whose block ends before the remaining state is reset.
    ~MainSceneDataHelperTest() override {
        playback.closeDatabase();
        state.liveDatabase->closeDatabase();
        state.beginLiveDisplay();
        {
            AppState::DataLock lock;
            state.clearAllData(false);
        }
        state.misc = {};
        state.reset();
        state.setAccessoryInfo({});
    }

    // A calibration holds the dB per code, the level of code 0 and the lowest code of the range.
    // At 2.4 GHz code 20 is -110 + 20 * 0.5 = -100 dBm and code 255 is 17.5 dBm; at 5 GHz codes 30
    // to 255 give -90 to 135 dBm. Sub-1 GHz gets none, which some tests rely on.
    static AccessoryInfo makeAccessory() {
        AccessoryInfo info;
        info.setProduct(12);
        info.setBandCalibration(AccessoryInfo::INDEX_2P4GHZ, {0.5f, -110.0f, 20});
        info.setBandCalibration(AccessoryInfo::INDEX_5GHZ, {1.0f, -120.0f, 30});
        return info;
    }

    // The data is pasted into the statement as SQL, so it must be a literal such as NULL or the
    // result of toHex(). Settings row 1 is already in the new file.
    void addEvent(std::int64_t time, int type, const std::string& data, int appStateId = 1) {
        RecordingFile(path).run("INSERT INTO EVENTS VALUES (NULL, " + std::to_string(START + time) + ", " +
                                std::to_string(type) + ", " + std::to_string(appStateId) + ", " + data + ")");
    }
    void addSweep(std::int64_t time, const std::vector<std::uint8_t>& codes, int appStateId = 1) {
        addEvent(time, Database::EVENT_RSSI_DATA, toHex(codes), appStateId);
    }
    // Takes all that follows the table name, so a column list may come before VALUES. The first
    // row a test adds gets number 2, the next 3, and these are the numbers to pass as appStateId.
    void addSettings(const std::string& values) {
        RecordingFile(path).run("INSERT INTO APP_STATE " + values);
    }

    // Runs a single pass with the display ending at this offset. A smaller offset than before
    // moves the replay back.
    void show(std::int64_t end) {
        state.misc.displayEndTime = START + end;
        loader.processData();
    }
    // Keeps the order and the duplicates of the history, so comparing the result also shows sweeps
    // loaded twice or out of order.
    std::vector<std::int64_t> getTimes() const {
        std::vector<std::int64_t> times;
        for (const auto& sweep : state.spectrum2p4GHz.history.entries)
            times.push_back(static_cast<std::int64_t>(sweep.timestamp) - START);
        return times;
    }

    AppState& state = *AppState::sharedInstance();
    TemporaryFolder folder;
    // Must stay below the folder, from which it is initialised.
    const std::string path = folder.path("recording.db");
    DatabaseController& playback = *state.playbackDatabase;
    MainSceneDataHelper loader;
};

TEST_F(MainSceneDataHelperTest, LoadsEachSweepOfTheWindowOnce) {
    for (const int time : {0, 1000, 2000})
        addSweep(time, {20, 21, 255});
    EXPECT_TRUE(loader.getShouldReloadData());
    show(1500);
    EXPECT_FALSE(loader.getShouldReloadData());
    EXPECT_THAT(getTimes(), ElementsAre(0, 1000));
    const auto& history = state.spectrum2p4GHz.history;
    EXPECT_EQ(history.binCount, 3);
    // Reads one value past the three bins: values beyond binCount are NaN, not 0, which would be a
    // valid level.
    EXPECT_THAT(std::vector(history.entries[0].values.begin(), history.entries[0].values.begin() + 4),
                ElementsAre(-100, -99.5f, 17.5f, IsNan()));
    show(2000);
    // Resuming strictly after the last time loaded would miss this sweep, and resuming at that
    // time without care would load the earlier one twice.
    addSweep(2000, {20}); // in the same millisecond, after the pass
    show(2000);
    show(2500);
    EXPECT_THAT(getTimes(), ElementsAre(0, 1000, 2000, 2000));
    loader.shouldReloadData();
    show(2500);
    EXPECT_THAT(getTimes(), ElementsAre(0, 1000, 2000, 2000));
    // So far ahead that the older sweeps leave the window; going back must then fetch them from
    // the file again.
    addSweep(400000, {20});
    show(400500);
    EXPECT_THAT(getTimes(), ElementsAre(400000));
    show(1500); // back
    EXPECT_THAT(getTimes(), ElementsAre(0, 1000));
}

TEST_F(MainSceneDataHelperTest, SortsSweepsByTheSettingsTheyWereRecordedUnder) {
    const char* const others =
        "(hardware_id, internal_atten_index, external_atten, display_mode, spectrum_band)";
    // These become rows 2 to 5. The first two lead to 6 GHz and Sub-1 GHz, the third is from the
    // power application and the fourth has another hardware_id. Row 77, used below, does not
    // exist.
    addSettings(others +
                std::string(" VALUES (1, 0, 0, 1, 10), (1, 0, 0, 1, 8), (1, 0, 0, 0, 0), (9, 0, 0, 1, 0)"));
    addSweep(0, std::vector<std::uint8_t>(256, 20));
    // A sweep that is too long is dropped whole, not cut to 256 bins; the empty one at 2 ms leaves
    // no entry either.
    addSweep(3, std::vector<std::uint8_t>(257, 20)); // more than the band can hold
    for (const int appStateId : {2, 3, 4, 5, 77})
        addSweep(1, {20}, appStateId);
    addSweep(2, {});
    show(100);
    EXPECT_THAT(getTimes(), ElementsAre(0));
    EXPECT_EQ(state.spectrum2p4GHz.history.binCount, 256);
    EXPECT_THAT(state.spectrum5GHz.history.entries, IsEmpty());
    ASSERT_EQ(state.spectrum6GHz.history.entries.size(), 1u);
    EXPECT_EQ(state.spectrum6GHz.history.entries[0].values[0], -100); // as coded for 5 GHz
    ASSERT_EQ(state.spectrumSub1GHz.history.entries.size(), 1u);
    EXPECT_THAT(state.spectrumSub1GHz.heatMap.counts, testing::Contains(1)); // though it has no calibration
}

TEST_F(MainSceneDataHelperTest, ForgetsWhatCameBeforeAClearedDisplay) {
    addSweep(0, {20});
    show(0);
    // This sweep and the clearing fall into the same pass, while the one at 0 was loaded by an
    // earlier pass. Both have to go.
    addSweep(1000, {20});
    addEvent(1500, Database::EVENT_CLEAR_WAVEFORM, "NULL");
    addSweep(2000, {20});
    show(2000);
    EXPECT_THAT(getTimes(), ElementsAre(2000));
}

TEST_F(MainSceneDataHelperTest, ForgetsTheTracesOfAnotherRecording) {
    addSweep(0, {20});
    show(0);
    SpectrumData<float, 256>& traces = state.spectrum2p4GHz.data;
    // Serves as a marker: a reload of the same recording must leave it alone, and opening another
    // one must set it back to 0.
    traces.binCount = 1; // as the view leaves them
    loader.shouldReloadData();
    show(0);
    EXPECT_EQ(traces.binCount, 1u);

    const std::string other = folder.path("other.db");
    ASSERT_TRUE(playback.saveToDatabase(other, -1, -1));
    playback.closeDatabase();
    ASSERT_TRUE(playback.openDatabase(other));
    state.beginReplay(START, START);
    show(0);
    EXPECT_EQ(traces.binCount, 0u);
    EXPECT_THAT(getTimes(), ElementsAre(0));
}

TEST_F(MainSceneDataHelperTest, TakesOverTheRecordedAccessoryAndSettings) {
    // A value of the live display, which the replay overrides with 3.5 and beginLiveDisplay() must
    // bring back at the end.
    state.commonSettings.externalAttenuation = 10.0f;
    addEvent(0, Database::EVENT_APP_STATE_CHANGED, "NULL");
    // Rows 2 and 3, given by position: the fourth value is the external attenuation, the fifth the
    // display mode and the sixth the band.
    addSettings("VALUES (NULL, 1, 0, 3.5, 1, 7, -1, -1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0),"
                "(NULL, 1, 0, 3.5, 0, 1, 9, 0, 0.5, 1, 1, -20, 0, 2, 1, 1, 200, 0)");
    addEvent(1000, Database::EVENT_APP_STATE_CHANGED, "NULL", 2);
    addEvent(2000, Database::EVENT_APP_STATE_CHANGED, "NULL", 3);

    show(0);
    const AccessoryInfo info = state.getAccessoryInfo();
    EXPECT_EQ(info.productId, 12);
    EXPECT_TRUE(info.supports5GHz && info.ssidCapabilityFlags[AccessoryInfo::INDEX_5GHZ]);
    EXPECT_THAT(info.sweepPeriod, ElementsAre(0.25f, 0.25f, 1.25f, 1.75f));
    // One row per code from 30 to 255, so 255 - 30 + 1 = 226. The 6 GHz band has no calibration of
    // its own and takes that of 5 GHz, hence its maximum of -120 + 255 = 135.
    EXPECT_EQ(info.heatMapRows[AccessoryInfo::INDEX_5GHZ], 226u);
    EXPECT_EQ(info.bandMaxLevel[AccessoryInfo::INDEX_6GHZ], 135);
    EXPECT_THAT(info.bandMinLevel[AccessoryInfo::INDEX_SUB1GHZ], IsNan());
    EXPECT_EQ(state.misc.rssiLimitLow, -100);

    show(1000);
    EXPECT_EQ(state.getAttenuation(), 3.5f);
    EXPECT_EQ(state.spectrumSettings.frequencyBand, SpectrumSettings::BAND_SUB1GHZ);
    EXPECT_EQ(state.spectrumSettings.sub1GHzBand, SpectrumSettings::REGION_SINGAPORE);

    show(2000); // recorded in the power application, from where no menu would lead out
    EXPECT_TRUE(state.commonSettings.spectrumMode);
    EXPECT_EQ(state.getAttenuation(), 3.5f);

    state.beginLiveDisplay();
    EXPECT_EQ(state.spectrumSettings.frequencyBand, SpectrumSettings::BAND_2P4GHZ);
    EXPECT_EQ(state.getAccessoryInfo().productId, 0);
    EXPECT_EQ(state.commonSettings.externalAttenuation, 10);
}

TEST_F(MainSceneDataHelperTest, ReplaysTheLastTakeOfEachMoment) {
    struct Case {
        const char* clock;
        std::vector<std::int64_t> recorded;
        std::vector<std::int64_t> shown;
    };
    // Times are listed in the order of writing. Where the clock goes back, a new take begins and
    // replaces what older takes hold between its first and last time. In "is set back and stops
    // soon" the second take spans 1500 to 2500, so 2000 is dropped but 3000 stays. Two equal times
    // in a row are no step back, and both are kept.
    const Case cases[] = {
        {"runs", {0, 1000, 2000, 2000, 3000}, {0, 1000, 2000, 2000, 3000}},
        {"leaps ahead", {0, 1000, 8000, 9000}, {0, 1000, 8000, 9000}},
        {"is set back", {0, 1000, 2000, 3000, 1500, 2500, 3500}, {0, 1000, 1500, 2500, 3500}},
        {"is set back and stops soon", {0, 1000, 2000, 3000, 1500, 2500}, {0, 1000, 1500, 2500, 3000}},
        {"is set back beyond the beginning", {5000, 6000, 1000, 2000}, {1000, 2000, 5000, 6000}},
        {"leaps ahead and returns", {0, 1000, 9000, 2000, 3000}, {0, 1000, 2000, 3000, 9000}},
        {"is set back twice", {0, 1000, 2000, 3000, 1000, 2000, 1500}, {0, 1000, 1500, 2000, 3000}}};
    for (const auto& [clock, recorded, shown] : cases) {
        SCOPED_TRACE(clock);
        RecordingFile(path).run("DELETE FROM EVENTS");
        for (const std::int64_t time : recorded)
            addSweep(time, {20});
        state.beginReplay(START, START);
        // Loading in steps of 300 ms and the single reload below must agree, though the steps meet
        // a take before they have seen its end.
        for (int time = 0; time <= 10000; time += 300) // as it plays
            show(time);
        EXPECT_EQ(getTimes(), shown);
        loader.shouldReloadData();
        show(10000);
        EXPECT_EQ(getTimes(), shown);
    }
}

TEST_F(MainSceneDataHelperTest, ShowsEachLiveSweepOnceWhateverTheClockDoes) {
    // Steps of the clock in ms. The 40 sweeps before the step span 4 s, so -150 and -2000 land
    // among them, -600000 well before them, and the last two leave a gap.
    for (const std::int64_t step : {0, -150, -2000, -600000, 2000, 250000}) {
        SCOPED_TRACE(step);
        std::int64_t now = 1'000'000'000'000;
        engine::utils::holdTimeInMilliseconds(now);
        state.beginLiveDisplay();
        state.misc.dataStartTime = 0;
        state.setAccessoryInfo(makeAccessory());
        // The previous round still has the file of this name open.
        state.liveDatabase->closeDatabase();
        ASSERT_TRUE(state.liveDatabase->createDatabase(folder.path("history.db")));
        int recorded = 0;
        // Moves the held clock, the end of the display and now together, then runs one pass.
        const auto passAt = [&](std::int64_t time) {
            engine::utils::holdTimeInMilliseconds(state.misc.displayEndTime = now = time);
            loader.processData();
        };
        // Records one sweep every 100 ms, each followed by a pass. Its only level carries its
        // number, -100 + n, from which getNumbers() gets n back.
        const auto sweepFor = [&](int count) {
            for (const int end = recorded + count; recorded < end; passAt(now + 100)) {
                const float level = -100.0f + static_cast<float>(recorded++);
                state.liveDatabase->addRssiDataEvent(&level, 1, Database::SpectrumBand::Band2p4GHz);
            }
        };
        const auto getNumbers = [&] {
            std::vector<int> numbers;
            for (const auto& sweep : state.spectrum2p4GHz.history.entries)
                numbers.push_back(static_cast<int>(sweep.values[0] + 100));
            return numbers;
        };
        sweepFor(40);
        engine::utils::holdTimeInMilliseconds(now += step);
        sweepFor(3);
        const std::vector<int> shown = getNumbers();
        // 60 passes cover 6 s, enough to run through the old times again after a step of -2000.
        // Sweeps already dealt with must neither return nor vanish.
        for (int pass = 0; pass < 60; ++pass) // times that were recorded before the step come again
            passAt(now + 100);
        EXPECT_EQ(getNumbers(), shown);
        sweepFor(10);
        // With less_equal the order must be strictly rising, so a repeated number fails too.
        EXPECT_TRUE(std::ranges::is_sorted(getNumbers(), std::less_equal()));
        const std::vector<int> numbers = getNumbers();
        ASSERT_GE(numbers.size(), 13u);
        // 3 + 10 sweeps follow the step and the first 40 are numbered 0 to 39, so the 13th from
        // the end has to be 40. How many of the older ones remain is left open.
        EXPECT_EQ(numbers.end()[-13], 40) << "the first sweep after the step";
    }
    engine::utils::holdTimeInMilliseconds(0);
}

TEST_F(MainSceneDataHelperTest, ShowsLiveSweepsOnTheAxisOfTheirRegion) {
    state.beginLiveDisplay();
    state.misc.dataStartTime = 0;
    state.setAccessoryInfo(makeAccessory());
    state.spectrumSettings.frequencyBand = SpectrumSettings::BAND_SUB1GHZ;
    ASSERT_TRUE(state.liveDatabase->createDatabase(folder.path("history.db")));
    const float sweep[256] = {};
    state.liveDatabase->addRssiDataEvent(sweep, 256, Database::SpectrumBand::FirstSub1GHz);
    // Taken after recording, so that the sweep does not lie beyond the end of the display.
    state.misc.displayEndTime = AppState::getTimestamp();
    for (const auto& [region, count] :
         {std::pair(SpectrumSettings::REGION_USA, 1u), {SpectrumSettings::REGION_EUROPE, 0u}}) {
        // The sweep's band fits the axis of the first region only. For the other the history must
        // be empty after the reload, not drawn on the wrong frequencies.
        state.spectrumSettings.sub1GHzBand = region;
        loader.shouldReloadData();
        loader.processData();
        EXPECT_EQ(state.spectrumSub1GHz.history.sweepCount, count);
    }
}

TEST_F(MainSceneDataHelperTest, CountsTheLevelsOfTheNewestFiftySweeps) {
    // The newest fifty are sweeps 10 to 59: in the first bin ten have code 0 and forty have code
    // 100. Rows count from code 20, so code 100 is in row 80 and code 255 in row 235, the last of
    // 236. Code 0 lies below the range and is counted in row 0.
    for (int i = 0; i < 60; ++i)
        addSweep(i, {static_cast<std::uint8_t>(i < 20 ? 0 : 100), 0, 255});
    show(100);
    const SpectrumHeatMapData& map = state.spectrum2p4GHz.heatMap;
    EXPECT_EQ(map.rows, 236u);
    EXPECT_EQ(map.columns, 3u);
    EXPECT_EQ(map.counts[map.index(0, 0)], 10);  // weaker than the range
    EXPECT_EQ(map.counts[map.index(80, 0)], 40); // -60 dBm
    EXPECT_EQ(map.counts[map.index(0, 1)], 50);
    EXPECT_EQ(map.counts[map.index(235, 2)], 50);
    EXPECT_EQ(std::accumulate(map.counts.begin(), map.counts.end(), 0), 150);
    EXPECT_TRUE(map.updated);
    EXPECT_EQ(state.misc.rssiLimitHigh, 17.5f); // follows the data up to the range
}

TEST_F(MainSceneDataHelperTest, MeasuresTheNoiseFloorWhereTheBandIsStill) {
    AccessPoint accessPoint;
    accessPoint.bssid = {1};
    accessPoint.channel = 6;
    accessPoint.phyFlags = AccessPoint::PHY_G;
    accessPoint.rssi = -40.0f;
    ASSERT_TRUE(playback.isOpen());
    std::vector<std::uint8_t> codes(256, 30); // -95 dBm
    std::fill(codes.begin() + 70, codes.begin() + 120, 50);
    DatabaseController writer;
    writer.openDatabase(path);
    writer.addAccessPointsReceivedEvent({&accessPoint});
    writer.closeDatabase();
    // The writer stamped the event with its own time and settings. There is no WHERE, so this has
    // to run before the sweeps are added, or they would all move to START as well.
    RecordingFile(path).run("UPDATE EVENTS SET appstate_index = 1, timestamp = " + std::to_string(START));
    for (int i = 0; i < 4; ++i) {
        // Bin 0 swings between -100 and -10 dBm and is left out of the average. That leaves 205
        // bins at -95 and 50 at -85, about -93.04 dBm.
        codes[0] = i % 2 ? 20 : 200; // not still
        addSweep(i, codes);
    }
    show(100);
    EXPECT_NEAR(state.misc.noiseFloor, (205 * -95.0f + 50 * -85.0f) / 255, 0.01f);
    ASSERT_EQ(state.accessPoints.size(), 1u);
    EXPECT_EQ(state.accessPoints[0]->channelLevel, -85); // bins 70 to 120 are its 20 MHz

    // Now each bin swings between -100 and -90 dBm. With no still bin left the floor becomes NaN
    // instead of keeping its last value.
    for (int i = 0; i < 50; ++i)
        addSweep(200 + i, std::vector<std::uint8_t>(256, i % 2 ? 20 : 40));
    show(300);
    EXPECT_THAT(state.misc.noiseFloor.get(), IsNan());
}

TEST_F(MainSceneDataHelperTest, MergesTheReportsOfThreeMinutes) {
    // Only the byte at index 4 differs between reports; it comes back as bssid[0] in getNames().
    // The resize fills the rest with zeros.
    const auto addReport = [this](std::int64_t time, std::uint8_t name, int appStateId = 1) {
        std::vector<std::uint8_t> report{0, 1, 0, 1, name};
        report.resize(4 + 68);
        addEvent(time, Database::EVENT_SSID_DATA, toHex(report), appStateId);
    };
    const auto getNames = [this] {
        std::vector<int> names;
        for (const AccessPoint* accessPoint : state.accessPoints)
            names.push_back(accessPoint->bssid[0]);
        return names;
    };
    addSettings("(hardware_id, internal_atten_index, external_atten, display_mode) VALUES (1, 0, 0, 0)");
    addReport(0, 1);
    addReport(30000, 2);
    addReport(100000, 2);
    addReport(100000, 3, 2); // in the power application
    // Three minutes back is 20000, so the report at 0 is too old. Those at 30000 and 100000 merge
    // into one access point, seen twice and carrying the later time.
    show(200000);
    EXPECT_THAT(getNames(), ElementsAre(2));
    EXPECT_EQ(state.accessPoints[0]->seenCount, 2);
    EXPECT_EQ(state.accessPoints[0]->timestamp, START + 100000);
    EXPECT_TRUE(state.misc.ssidTableReloadRequested);

    // While the table is edited the list stands still, so access point 4 appears only once editing
    // has ended and a reload was asked for.
    state.misc.ssidUtilizationTableEditMode = true;
    addReport(210000, 4);
    show(220000);
    EXPECT_THAT(getNames(), ElementsAre(2));
    state.misc.ssidUtilizationTableEditMode = false;
    loader.shouldReloadData();
    show(220000);
    EXPECT_THAT(getNames(), ElementsAre(2, 4));
    loader.shouldReloadData();
    show(900000);
    EXPECT_THAT(getNames(), IsEmpty());
}

// The acquisition records, views look on, and a recording is opened and left, all at once.
TEST_F(MainSceneDataHelperTest, SharesTheStateWithOtherThreads) {
    constexpr unsigned SWEEPS = 300;
    addSweep(0, {20});
    state.setAccessoryInfo(AccessoryInfo());
    state.beginLiveDisplay();
    ASSERT_TRUE(state.liveDatabase->createDatabase(folder.path("history.db")));
    std::atomic<bool> isOver = false;
    std::thread recorder([this] {
        const float sweep[256] = {};
        for (unsigned i = 0; i < SWEEPS; ++i) {
            AppState::DataLock lock({AppState::SPECTRUM_DATA});
            state.liveDatabase->addRssiDataEvent(sweep, 256, Database::SpectrumBand::Band2p4GHz);
        }
    });
    std::thread dataProcessing([&] {
        while (!isOver)
            loader.processData();
    });
    // The last round has an odd number and so ends in the live display, without which the wait for
    // the live sweeps below could not finish.
    for (int i = 0; i < 20; ++i) {
        if (i % 2 == 0)
            state.beginReplay(START, START);
        else
            state.beginLiveDisplay();
        loader.shouldReloadData();
        AppState::DataLock lock;
        state.getMaxRssiInData();
    }
    recorder.join();
    // Set once the recorder is done, so that the window takes in its last sweep. The processing
    // thread must keep running until the count is reached, hence isOver comes after the wait.
    state.misc.displayEndTime = AppState::getTimestamp();
    while (state.spectrum2p4GHz.history.sweepCount != SWEEPS)
        std::this_thread::yield();
    isOver = true;
    dataProcessing.join();
}

} // namespace
