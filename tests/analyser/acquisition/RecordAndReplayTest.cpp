#include "analyser/acquisition/Connection.h"
#include "analyser/acquisition/DemoAccessory.h"
#include "analyser/acquisition/PacketIntake.h"
#include "analyser/recording/MainSceneDataHelper.h"
#include "analyser/state/AccessPoint.h"
#include "tests/support/CleanState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>

namespace {

using testing::Pointwise;
using testing::SizeIs;

/// All that the views show.
struct Display {
    std::vector<std::vector<float>> sweeps;
    std::vector<std::string> accessPoints;
    float noiseFloor;
};

template <std::size_t N>
void append(const SpectrumHistory<float, N>& history, std::vector<std::vector<float>>& sweeps) {
    for (const auto& sweep : history.entries)
        sweeps.emplace_back(sweep.values.begin(), sweep.values.begin() + history.binCount);
}

Display getDisplay(const AppState& state) {
    Display display;
    append(state.spectrumSub1GHz.history, display.sweeps);
    append(state.spectrum2p4GHz.history, display.sweeps);
    append(state.spectrum5GHz.history, display.sweeps);
    append(state.spectrum6GHz.history, display.sweeps);
    for (const AccessPoint* accessPoint : state.accessPoints)
        display.accessPoints.push_back(AppState::string_format("%s %f %f %f", accessPoint->getSSID(),
                                                               accessPoint->rssi, accessPoint->channelLevel,
                                                               accessPoint->gradePercent));
    display.noiseFloor = state.misc.noiseFloor;
    return display;
}

/// The rows of the only data log, without their time.
std::vector<std::vector<float>> readLog() {
    std::vector<std::vector<float>> rows;
    for (const auto& file : std::filesystem::directory_iterator(AppState::getWritablePath())) {
        if (file.path().extension() != ".csv")
            continue;
        std::ifstream log(file.path());
        for (std::string line; std::getline(log, line);) {
            if (!std::isdigit(line[0]))
                continue;
            std::istringstream cells(line.substr(line.find(',') + 1));
            std::vector<float>& row = rows.emplace_back();
            for (std::string cell; std::getline(cells, cell, ',');)
                row.push_back(std::stof(cell));
        }
    }
    return rows;
}

struct Accessory {
    int product;
    std::size_t bins, loggedBins;
    bool hearsAccessPoints;
};

class RecordAndReplayTest : public testing::TestWithParam<int> {};

TEST_P(RecordAndReplayTest, ShowTheSame) {
    static constexpr Accessory ACCESSORIES[] = {
        {2, 100, 96, true},    {6, 256, 245, true},  {7, 256, 245, true}, {11, 256, 256, false},
        {11, 256, 256, false}, {10, 256, 245, true}, {12, 256, 245, true}};
    const Accessory& expected = ACCESSORIES[GetParam()];
    const CleanState clean;
    AppState& state = clean.state;
    state.demoState.hardware = DemoState::Hardware(GetParam());
    state.demoState.makeSignalTypeValid();
    state.misc.dataLoggingStage = MiscellaneousSettingsAndInfo::LOG_START_REQUESTED;

    MainSceneDataHelper loader;
    Connection connection([&loader] { loader.shouldReloadData(); });
    PacketIntake intake(connection);
    DemoAccessory accessory(connection, intake);
    constexpr std::int64_t BEGIN = 1000000;
    constexpr std::int64_t TWO_MINUTES = 120000;
    for (std::int64_t now = BEGIN; now < BEGIN + TWO_MINUTES; now += 50)
        accessory.pass(now);
    intake.endDataLogging();
    state.misc.displayEndTime = AppState::getTimestamp();
    loader.processData();

    const Display live = getDisplay(state);
    EXPECT_EQ(state.getAccessoryInfo().productId, expected.product);
    EXPECT_GT(live.sweeps.size(), 300u);
    EXPECT_THAT(live.sweeps, testing::Each(SizeIs(expected.bins)));
    EXPECT_EQ(live.accessPoints.size() > 5, expected.hearsAccessPoints);
    EXPECT_EQ(live.noiseFloor < -80, expected.hearsAccessPoints); // none is measured below 1 GHz

    const std::vector<std::vector<float>> rows = readLog();
    ASSERT_EQ(rows.size(), live.sweeps.size());
    for (std::size_t i = 0; i < rows.size(); ++i) {
        std::vector<float> logged = live.sweeps[i];
        logged.resize(expected.loggedBins);
        ASSERT_THAT(rows[i], Pointwise(testing::FloatNear(0.001f), logged)) << i;
    }

    const std::string path = clean.folder.path("saved.db");
    ASSERT_TRUE(
        state.liveDatabase->saveToDatabase(path, state.misc.dataStartTime, state.misc.displayEndTime));
    ASSERT_TRUE(state.playbackDatabase->openDatabase(path));
    state.setAccessoryInfo({});
    state.spectrumSettings.frequencyBand = SpectrumSettings::BAND_6GHZ;
    state.beginReplay(state.misc.dataStartTime, state.misc.displayEndTime);
    state.misc.displayEndTime = state.misc.dataEndTime;
    loader.processData();

    const Display replayed = getDisplay(state);
    EXPECT_EQ(state.getAccessoryInfo().productId, expected.product);
    EXPECT_EQ(replayed.sweeps, live.sweeps);
    EXPECT_EQ(replayed.accessPoints, live.accessPoints);
    EXPECT_THAT(replayed.noiseFloor, testing::NanSensitiveFloatEq(live.noiseFloor));
}

INSTANTIATE_TEST_SUITE_P(EveryAccessory, RecordAndReplayTest, testing::Range(0, 7));

} // namespace
