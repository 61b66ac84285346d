#include "tests/analyser/CarelessUser.h"

#include "tests/analyser/Damage.h"
#include "tests/support/RunningProgram.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <unistd.h>

// A long run, best under a sanitizer:
//   CARELESS_SEED=7 CARELESS_MINUTES=30 analyser_tests --gtest_filter='CarelessUserTest.*'

namespace {

using Clock = std::chrono::steady_clock;

enum Sitting { FROM_THE_FACTORY, AS_IT_WAS_LEFT, ON_DAMAGED_SETTINGS, SITTING_COUNT };

constexpr int ACTIONS_OF_A_BRIEF_SITTING = 40;
constexpr int ACTIONS_OF_A_LONG_SITTING = 400;
constexpr int ACTIONS_BETWEEN_RESTS = 60;
constexpr unsigned SECONDS_OF_A_HANG = 120;

unsigned readNumber(const char* variable, unsigned otherwise) {
    const char* text = std::getenv(variable);
    return text ? static_cast<unsigned>(std::stoul(text)) : otherwise;
}

/// No finger is down between two actions. A view that thinks otherwise locks the others out.
void checkNoGestureIsLeft(RunningProgram& program) {
    const MiscellaneousSettingsAndInfo& misc = program.state.misc;
    ASSERT_FALSE(misc.touchOwnedByView);
    ASSERT_FALSE(misc.multiTouchInProgress);
}

using Stage = RunningProgram::Stage;

/// Where a sound connection stays under the present settings.
Stage getWorkingStage(AppState& state) {
    const AccessoryInfo accessory = state.getAccessoryInfo();
    if (!state.misc.isAccessoryConnected)
        return Stage::Streaming;
    if (accessory.polledData)
        return Stage::SendDataRequests;
    // Only sweeps and access points count as first data.
    if (!state.commonSettings.spectrumMode && accessory.supportPower)
        return Stage::WaitFirstData;
    return Stage::Streaming;
}

bool areDataExpected(const AppState& state) {
    // Damaged settings can leave all scans to a scanner of the host, which has none.
    const SpectrumSettings& spectrum = state.spectrumSettings;
    return !state.misc.isPlaybackMode && state.misc.runMode == MiscellaneousSettingsAndInfo::RUN &&
           !(spectrum.enableSSID && spectrum.enableInternalSSID && spectrum.ssidRefreshRate == 0.0f);
}

/// Unless it was stopped, the accessory or the demo delivers again, whatever was broken off before.
void checkConnectionRecovers(RunningProgram& program) {
    Stage stage{};
    ASSERT_TRUE(program.waitUntil([&] {
        stage = program.getAccessoryCommunicationDelegate()->getCommunicationStage();
        // Asked each time, since a file picker that is still fading out may yet begin a replay.
        return !areDataExpected(program.state) || stage == Stage::Streaming ||
               stage == getWorkingStage(program.state);
    })) << "stage "
        << static_cast<int>(stage);
}

class CarelessUserTest : public testing::Test {
protected:
    // Where no launcher is found, no link opens a browser.
    void SetUp() override { setenv("PATH", std::getenv("TEST_HOME"), 1); }
    void TearDown() override {
        alarm(0);
        setenv("PATH", _path.c_str(), 1);
    }

    /// From start to end of the program, which comes in the middle of whatever is going on.
    void sit(Sitting sitting, int actions, Dice& dice) {
        if (sitting == ON_DAMAGED_SETTINGS)
            damageStoredSettings(dice);
        RunningProgram program(sitting == FROM_THE_FACTORY ? RunningProgram::FIRST_START
                                                           : RunningProgram::RESTART);
        CarelessUser user(program, dice.bits());
        for (int action = 0; action < actions; ++action) {
            alarm(SECONDS_OF_A_HANG);
            user.act();
            ASSERT_NO_FATAL_FAILURE(checkNoGestureIsLeft(program)) << "after action " << action;
            if (action % ACTIONS_BETWEEN_RESTS == ACTIONS_BETWEEN_RESTS / 2) {
                ASSERT_NO_FATAL_FAILURE(checkConnectionRecovers(program)) << "after action " << action;
            }
        }
        popoversSeen.insert(user.getPopoversSeen().begin(), user.getPopoversSeen().end());
    }

    std::set<std::string> popoversSeen;

private:
    const std::string _path = std::getenv("PATH");
};

} // namespace

// A crash, an assertion, a sanitizer's report or the alarm fails it.
TEST_F(CarelessUserTest, BreaksNothing) {
    const unsigned seed = readNumber("CARELESS_SEED", 1);
    const std::chrono::minutes length(readNumber("CARELESS_MINUTES", 0));
    const int actions = length.count() > 0 ? ACTIONS_OF_A_LONG_SITTING : ACTIONS_OF_A_BRIEF_SITTING;
    const Clock::time_point end = Clock::now() + length;

    Dice dice(seed);
    for (int count = 0; !HasFailure() && (count < SITTING_COUNT || Clock::now() < end); ++count) {
        std::fprintf(stderr, "Careless user, seed %u: %d actions so far\n", seed, count * actions);
        sit(Sitting((seed + count) % SITTING_COUNT), actions, dice);
    }
    std::fprintf(stderr, "Careless user, seed %u: came by %s\n", seed,
                 testing::PrintToString(popoversSeen).c_str());
    EXPECT_GE(popoversSeen.size(), 2u) << "the clicks reach nothing";
}
